#pragma once
#include "engine/component.h"

// A person or creature of the world that no player steers.
class QelNpcUnit : public engine::Component {};
