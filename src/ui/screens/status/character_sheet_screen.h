#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"
#include "kit/singleton.h"

// The own character in numbers.
class QelCharacterSheetScreen : public Component, public Singleton<QelCharacterSheetScreen> {
 public:
  void Refresh();
};
