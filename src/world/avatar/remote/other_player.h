#pragma once
#include "engine/component.h"

// The body of another player.
class QelOtherPlayer : public engine::Component {};
