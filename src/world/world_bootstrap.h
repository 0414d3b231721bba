#pragma once
#include "kit/singleton.h"

struct QelEnterGameContext;

// Brings the character into the world.
class QelWorldBootstrap : public engine::Component, public Singleton<QelWorldBootstrap> {
 public:
  void EnterWorld(const QelEnterGameContext& context);
};
