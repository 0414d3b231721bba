#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"
#include "kit/singleton.h"

struct QelLetterMessage;

// The player's letters.
class QelLetterHud : public Component, public Singleton<QelLetterHud> {
 public:
  static void Accept(const QelLetterMessage& message);
};
