#pragma once
#include "engine/scene/component.h"

// Animates a decoration of a map.
class VertexManager : public engine::Component {};
