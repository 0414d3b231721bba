#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"
#include "kit/singleton.h"

struct QelGenderResult;

// Changes a character's name, nation, class or body.
class QelChangeScreen : public Component, public Singleton<QelChangeScreen> {
 public:
  void HandleGender(const QelGenderResult& result);
  void HandleStore(uint8_t sub, uint8_t result);  // the cash shop's answer
};
