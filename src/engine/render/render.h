// The 3D world's steps in the frame. The loop calls them.
#pragma once

namespace engine {

namespace Scene3d {

void Animate();     // poses final from here on
void Draw();        // every camera in its order, into its target or onto the screen; without one the screen turns black
int DrawnFrames();  // how often Draw ran

}  // namespace Scene3d

void RegisterScene3d();  // makes its component classes known to files

}  // namespace engine
