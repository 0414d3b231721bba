// The accounts and their characters, from the sample world's "accounts.json", and the bots of "bots.json".
#pragma once
#include "standin/world/hero.h"

struct Account {
  static constexpr size_t kPlaces = 4;

  std::string name, password = "sample";
  uint8_t nation = 0;                                // 0: not chosen yet
  uint8_t login = 1;                                 // the answer to its password
  uint8_t select = 1;                                // the answer to entering with a character
  std::array<Hero, kPlaces> heroes;                  // without a name: nobody there
  std::array<size_t, kPlaces> order = {0, 1, 2, 3};  // in the hall; the heroes stay put, since the world points at them

  Hero& At(size_t place) { return heroes[order[place]]; }
  Hero* Find(std::string_view hero);
};

std::deque<Account> LoadAccounts(const std::string& folder);
std::vector<Hero> LoadBots(const std::string& folder);
Hero MakeHero(const QelNewCharRequest& request, uint8_t nation);
