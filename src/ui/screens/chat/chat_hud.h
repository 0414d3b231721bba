#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"
#include "kit/singleton.h"

struct QelChatPacket;

// The chat window.
class QelChatHud : public Component, public Singleton<QelChatHud> {
 public:
  static void Accept(const QelChatPacket& line);  // kept until there is a window
  void ApplyChatTargetResult(bool found, const std::string& name);
};
