// Pathos gloves: a glow around both wrists, coloured by the item's resource and growing with its plus level.
//
//   if (Dress::PathosResource(itemId)) Dress::AttachPathosGlow(body, bones, itemId);
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace Dress {

uint32_t PathosResource(uint32_t itemId);  // 0 for items without such a glow
std::vector<std::string_view> PathosEffects(uint32_t resource, int plus, bool rightHand);  // the colour's comes first
void AttachPathosGlow(Node& body, const std::vector<Ref<Node>>& bones, uint32_t itemId);

}  // namespace Dress

// Turns a part of the glow to the camera. The templates of the effects carry it.
class QelPathosBillboard : public Component {
 public:
  void LateUpdate();

 private:
  Quat _lastRotation{1, 0, 0, 0};
};
