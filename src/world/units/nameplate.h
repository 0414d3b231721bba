#pragma once
#include "engine/base/math.h"
#include "engine/scene/node.h"

// What stands above a unit's head.
class QelNameplate : public engine::Component {
 public:
  static QelNameplate& Ensure(engine::Node& unit);

  // Of anybody in sight.
  static void PushSymbols(int16_t socketId, int16_t tovriksSymbol, int16_t personalSymbol);
  static void PushDuty(int16_t socketId, uint8_t duty);  // in its clan
  static void ShowSpeech(int16_t socketId, const std::string& name, const std::string& message);

  void SetInfoString(const std::string& text, engine::Color color);  // a line of its own
  void ClearInfoString();
};
