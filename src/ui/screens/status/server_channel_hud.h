#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"
#include "kit/singleton.h"

// Server and channel at the top of the screen, with the notices below.
class QelServerChannelHud : public Component, public Singleton<QelServerChannelHud> {
 public:
  void Refresh();
  void SetChannel(uint32_t number);  // from 1
  void SetServerClock(const std::string& clock);
  static void Deliver(uint8_t action, const std::string& title,
                      const std::string& message);  // kept until there is a bar
};
