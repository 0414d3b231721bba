#pragma once
#include "net/records/character_records.h"

// A game server in the login server's list.
struct QelServerInfo {
  std::string Ip;  // or a host name
  uint16_t Port = 0;
  std::string Name;
  uint16_t Id = 0;
  std::string RizadKing, RizadNotice, VuziKing, VuziNotice;  // each nation's king and what he has to say
  uint8_t MultiCount = 1, Type = 0;
  void Fields(QelRecordIo& io) {
    io(Ip, Port, Name, Id, RizadKing, RizadNotice, VuziKing, VuziNotice, MultiCount, Type);
  }
};

// One of the news that come with it.
struct QelLoginNewsItem {
  std::string Title, Message;
};

// Who is signed in, and where.
struct QelAccountSession {
  std::string Account;
  std::string HashedPassword;  // the plain one is never kept
  int16_t PremiumHours = 0;
  uint8_t Nation = 0;  // 0: not chosen yet
  uint8_t Vozezu = 0;
  std::optional<QelServerInfo> SelectedServer;
  std::vector<QelCharSelectInfo> Characters;
};
