// QelBdwScreenHud: stands between the server and the window of the border war's queue, which it makes when a signup
// opens.
//
//   QelBdwScreenHud::Ensure(&root);      // it listens from now on
#pragma once
#include "kit/engine.h"
#include "kit/singleton.h"
#include "net/records/game_scope.h"

class BDWScreen;

class QelBdwScreenHud : public Component, public Singleton<QelBdwScreenHud> {
 public:
  void SendJoin();
  void SendDisband();
  void Hide();
  void CatchUp();  // with a signup that opened while the game was being entered

  void Created();

 private:
  void HandleTempleEvent(int16_t eventId, uint16_t remainSeconds);
  void HandleJoinResult(bool isJoin, uint8_t result, int16_t eventId);
  void HandleCounter(uint16_t eventId, uint16_t rizad, uint16_t varevad);
  bool EnsureUi();

  Ref<Node> _root;
  Ref<BDWScreen> _ui;
  // A new connection doesn't know which event the button means.
  EndsWith _connection{GameScope::Connection, [this] { Hide(); }};
};
