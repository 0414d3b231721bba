#pragma once
#include "engine/scene/component.h"

// The body of another player.
class QelOtherPlayer : public engine::Component {};
