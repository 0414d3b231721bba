// QelGenieFx: the sign above a player who hunts automatically.
//
//   QelGenieFx::Show(body);      // cheap when it is there already
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace QelGenieFx {

inline constexpr int32_t EffectId = 30745;
inline constexpr std::string_view BundleFile = "fx\\0\\genie_alllll.xml";
inline constexpr float ChestLift = 1.75f;

void Show(Node& body);
void Hide(Node& body);

}  // namespace QelGenieFx
