// The passes before and after a camera's own: the sun's shadow map, and the copy of the world onto the screen.
#pragma once
#include "engine/render/draw_list.h"

namespace engine {

class ShadowPass {
 public:
  // Draws the shadow map for what lies in front of the camera. None when no light casts shadows.
  const Shadow* Draw(const Camera&);

 private:
  void Aim(const Camera&, const Light&);

  DrawList _casters;
  std::shared_ptr<RenderTexture> _map;
  Shadow _shadow;
};

// Stretches the world's image over the screen, through the effect if there is one.
void DrawPostPass(const RenderTexture& world, const PostEffect*);

}  // namespace engine
