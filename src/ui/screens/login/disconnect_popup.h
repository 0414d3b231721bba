// QelDisconnectPopup: the connection to the game server is lost. The player connects again or quits, where that
// restores the game, and else signs in again.
#pragma once
#include "engine/scene/component.h"
#include "kit/engine.h"
#include "kit/singleton.h"

class QelDisconnectPopup : public Component, public Singleton<QelDisconnectPopup> {
 public:
  void Show(bool canReconnect);
  void Hide();

 private:
  void Build();
  void Reconnect();
  void Leave();

  Ref<Node> _layer, _reconnect, _quit;
  bool _built = false;  // also when the layout was missing
  bool _canReconnect = false;
};
