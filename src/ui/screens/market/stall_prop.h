// The counter of a market stall. Whatever the packs lack, something stands there: at worst a block.
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

// A new one before the keeper, at whose feet the parent lies.
Node& BuildStallProp(Node& parent, bool buying, bool slaveVariant);
