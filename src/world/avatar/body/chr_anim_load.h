#pragma once
#include "engine/render/animation.h"
#include "kit/engine.h"

// Gives an animator the clips that belong to its body, or to a set of animations.
namespace QelChrAnimLoad {

bool SetExists(std::string_view animSet);
bool Apply(Ref<Animator>, std::string_view animSet);  // false when there are none

}  // namespace QelChrAnimLoad
