#pragma once
#include "kit/singleton.h"

// The other players around.
class QelUserWorld : public engine::Component, public Singleton<QelUserWorld> {
 public:
  void HandleTag(int16_t socketId, const std::string& tag, uint8_t r, uint8_t g, uint8_t b, uint8_t a);
};
