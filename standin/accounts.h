// The accounts and their characters, from the sample world's "accounts.json".
#pragma once
#include "net/records/character_records.h"
#include "net/records/my_info_packet.h"

// A character as the server keeps it: the record that its player gets, and where it stands.
struct Hero : QelMyInfoPacket {
  uint8_t zone = 0;
  std::vector<uint8_t> hotkeys, genie;  // as its client saved them; none: never
  QelCharSelectInfo ForList() const;
};

struct Account {
  static constexpr size_t kPlaces = 4;

  std::string name, password = "sample";
  uint8_t nation = 0;                // 0: not chosen yet
  uint8_t login = 1;                 // the answer to its password
  uint8_t select = 1;                // the answer to entering with a character
  std::array<Hero, kPlaces> heroes;  // without a name: nobody there

  Hero* Find(std::string_view hero);
};

std::vector<Account> LoadAccounts(const std::string& file);
Hero MakeHero(const QelNewCharRequest& request, uint8_t nation);
