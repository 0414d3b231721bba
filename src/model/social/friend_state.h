#pragma once
#include "engine/scene/event.h"
#include "kit/engine.h"
#include "net/records/game_scope.h"
#include "net/wire/byte_buffer.h"
#include "net/wire/socket_id.h"

struct QelFriendEntry {
  std::string Name;
  int16_t SocketId = QelSocketId::None;
  uint8_t Status = 0;  // 0: offline
  bool Online() const { return Status != 0; }
  bool InParty() const { return Status == 3; }
  void Fields(QelRecordIo& io);
};

// The player's friends, in the server's order, and the page of them that is shown.
struct QelFriendState {
  static constexpr int PageSize = 10;

  static QelFriendState& Current();

  Event<> Changed;
  std::vector<QelFriendEntry> Friends;
  int Page = 1;

  std::vector<std::string> Names() const;
  int PageCount() const;  // at least 1
  void SetPage(int page);
  void Clear();

  // The server's messages.
  void ApplyReport(QelByteBuffer& body, bool replace);  // all friends, or news of some
  void Upsert(const QelFriendEntry& entry);
  void Remove(std::string_view name);

 private:
  void Put(const QelFriendEntry& entry);
  EndsWith _character{GameScope::Character, [this] { Clear(); }};
};
