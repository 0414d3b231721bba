#pragma once
#include "engine/math.h"
#include "engine/node.h"

// What stands above a unit's head.
class QelNameplate : public engine::Component {
 public:
  static QelNameplate& Ensure(engine::Node& unit);

  void SetInfoString(const std::string& text, engine::Color color);  // a line of its own
  void ClearInfoString();
};
