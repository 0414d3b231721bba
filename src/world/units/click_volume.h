// QelClickVolume: gives a unit the capsule that taps and rays hit, fitted to what is seen of it.
#pragma once
#include "engine/scene/node.h"

namespace QelClickVolume {

inline constexpr std::string_view ChildName = "ClickVolume";

void Ensure(engine::Node& unit);

}  // namespace QelClickVolume
