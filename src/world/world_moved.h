// Tells the windows that belong to a place that the server has moved the character. What ends when it leaves a zone or
// a map is in net/records/game_scope.h.
#pragma once
#include "engine/scene/event.h"

enum class WorldMove : uint8_t { Warped, ArrivedInZone };

inline engine::Event<WorldMove> OnWorldMoved;
