#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"
#include "kit/singleton.h"

// Notices that run over the screen.
class QelNoticeAreaHud : public Component, public Singleton<QelNoticeAreaHud> {
 public:
  static void Push(const std::string& line);
};
