// Tells the windows that belong to a place that the server has moved the character.
#pragma once
#include "engine/scene/event.h"

enum class WorldMove : uint8_t { Warped, LeavingZone, ArrivedInZone };

inline engine::Event<WorldMove> OnWorldMoved;
