// QelItemShine: the pulsing gold shine of reverse weapons and armour, the stronger the further they are upgraded.
//
//   QelItemShine::Apply(blade, itemId);
#pragma once
#include "engine/render/renderer.h"
#include "kit/engine.h"

struct QelItemResolved;

// The dresser calls these while the body's LookOverride is lifted.
namespace QelItemShine {

inline constexpr Color UniqueGold = Rgb(0xDCC77C);

bool ShouldShine(const QelItemResolved& item);
float StrengthForPlus(int32_t plus);
void Apply(Renderer& renderer, uint32_t itemId);  // clears it for items that don't shine
void Clear(Renderer& renderer);                   // ends the pulse; the materials are the dresser's to replace

}  // namespace QelItemShine

class QelItemShinePulse : public Component {
 public:
  static constexpr double Period = 1.8;  // seconds

  float BaseStrength = 0.4f;
  Color ShineColor = kWhite;

  void Bind(Renderer&, float strength, Color);
  void LateUpdate();

 private:
  Ref<Renderer> _renderer;
  MaterialList _materials;
};
