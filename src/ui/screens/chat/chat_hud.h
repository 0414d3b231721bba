#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"
#include "kit/singleton.h"

struct QelChatPacket;

// The chat window.
class QelChatHud : public Component, public Singleton<QelChatHud> {
 public:
  static void Accept(const QelChatPacket& line);             // kept until there is a window
  static void ClearEarly();                                  // drops what was kept
  static void DeliverSlavePrivate(const std::string& text);  // a notice to the offline stall, as a private line
  void ApplyChatTargetResult(bool found, const std::string& name);
};
