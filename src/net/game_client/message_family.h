// What every family of messages is written with. Only the sources of this folder include it: whoever includes
// game_client.h isn't compiled anew for a new message.
//
//   void QelGameClient::SendHome() { Send(Opcode::Home); }
//
//   static constexpr Route kRoutes[] = {{Opcode::NpcMove, Raise<&QelGameEvents::OnNpcMove>, "NpcMove parse failed: "}};
#pragma once
#include "net/game_client/game_client.h"
#include "net/wire/opcodes.h"
#include "net/wire/socket.h"
#include "net/wire/sub_opcodes.h"

// What is done with one kind of message. `failed` begins the warning when its body can't be read.
struct QelGameClient::Route {
  Opcode opcode{};
  void (*handle)(QelGameClient&, QelByteBuffer& body) = nullptr;
  const char* failed = nullptr;
};

// The handler of a message that is one record: reads it only when somebody listens. Bodies go on unread.
template <auto event>
void QelGameClient::Raise(QelGameClient& game, QelByteBuffer& body) {
  RaiseParsed(game.Events.*event, body);
}
template <class Record>
void QelGameClient::RaiseParsed(const engine::Event<const Record&>& event, QelByteBuffer& body) {
  if (event.Any()) event(body.Get<Record>());
}

// One request. Only exact wire types compile: a plain `int` says nothing about the width.
template <class... T>
void QelGameClient::Send(Opcode op, T&&... fields) {
  _socket->Send(QelPacket(op, std::forward<T>(fields)...));
}
// The same for what travels wrapped while the server hunts for the character.
template <class Sub, class... T>
void QelGameClient::SendHunting(Opcode op, Sub sub, T&&... fields) {
  if (GenieLive())
    Send(Opcode::Zever, QelGenieOpcode::UpdateRequest, sub, std::forward<T>(fields)...);
  else
    Send(op, std::forward<T>(fields)...);
}
// The same for a password or code, which stays out of the packet trace.
template <class... T>
void QelGameClient::SendSecret(Opcode op, T&&... fields) {
  QelPacket packet(op, std::forward<T>(fields)...);
  packet.HasSecret = true;
  _socket->Send(packet);
}
