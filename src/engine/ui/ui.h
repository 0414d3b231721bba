// The interface's steps in a frame: Dispatch, UpdateNow (layout), Draw.
#pragma once
#include "engine/ui/layout.h"

namespace engine::ui {

void Dispatch();                   // touches, mouse and keys, to the elements that the last drawn frame showed
void Paint();                      // what Draw does before it talks to the graphics device
void Draw(int width, int height);  // over what the cameras have drawn

}  // namespace engine::ui
