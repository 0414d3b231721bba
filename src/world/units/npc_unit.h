#pragma once
#include "engine/scene/component.h"

// A person or creature of the world that no player steers.
class QelNpcUnit : public engine::Component {};
