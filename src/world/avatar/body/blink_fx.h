// QelBlinkFx: a body under spawn protection pulses between faint and nearly opaque.
//
//   QelBlinkFx::Apply(body, value);            // the value of the server's state change
//   if (QelBlinkFx::LocalBlinking()) Refuse();
#pragma once
#include "engine/scene/component.h"
#include "kit/engine.h"

namespace engine {
class Material;
}

class QelBlinkFx : public Component {
 public:
  static constexpr float PulsePeriodSec = 0.9f, AlphaMin = 0.22f, AlphaMax = 0.85f, SafetyTimeoutSec = 60;
  static constexpr uint8_t AbnormalNormal = 1, AbnormalBlinking = 4, AbnormalChaosNormal = 7;

  static bool LocalBlinking() { return bool(_local); }
  static void ApplyLocal(uint32_t value);
  static void Apply(Node& body, uint32_t value);
  static QelBlinkFx& Begin(Node& body);  // starts anew when it blinks already
  static void Stop(Node& body);

  void Update();
  void Destroyed();

 private:
  void Restart();
  void SetAlpha(float alpha);

  static inline Ref<QelBlinkFx> _local;
  std::vector<std::shared_ptr<Material>> _blink;
  double _startedAt = 0;
};
