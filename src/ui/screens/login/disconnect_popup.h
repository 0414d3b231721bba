// QelDisconnectPopup: the connection to the game server is lost. The player connects again, where that restores the
// game, or quits.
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

  Ref<Node> _layer, _reconnect, _quit;
  bool _built = false;  // also when the layout was missing
};
