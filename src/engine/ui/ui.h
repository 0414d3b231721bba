// The interface's part in a frame, in this order.
#pragma once

namespace engine::ui {

void Dispatch();                   // touches, mouse and keys, to the elements that the last drawn frame showed
void UpdateNow();                  // layout of every canvas; also for code that needs it right away
void Paint();                      // what Draw does before it talks to the graphics device
void Draw(int width, int height);  // over what the cameras have drawn

}  // namespace engine::ui
