#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

// The button's first text says "OK". Layouts may have more, for other languages: those are hidden.
void NormalizeOkLabel(Node& button);
