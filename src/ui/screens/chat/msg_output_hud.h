// QelMsgOutputHud: stands for the message window of older HUDs. The system's lines show in the chat window instead, so
// the game's interface switches this off as soon as it has made it.
#pragma once
#include "kit/singleton.h"
#include "model/chat/msg_bus.h"

class QelMsgOutputHud : public Component, public Singleton<QelMsgOutputHud> {
 public:
  void Hide() { QelMsgBus::OnMsgOutput.Drop(*this); }
};
