// Cameras, lights, and the look of the air.
#pragma once
#include "engine/component.h"
#include "engine/event.h"
#include "engine/math.h"

namespace engine {

class RenderTexture;

struct Ray {
  Vec3 from{0}, dir{0, 0, 1};
};

class Camera : public Component {
 public:
  enum class Clear { Color, Depth };

  int order = 0;                                                // lower draws first
  uint32_t layers = ~0u;                                        // which objects it sees
  float fov = 60, nearClip = 0.3f, farClip = 1000, aspect = 0;  // aspect 0 = the target's
  Clear clear = Clear::Color;
  Color background = kBlack;
  std::shared_ptr<RenderTexture> target;  // none: the screen

  Vec3 WorldToScreen(Vec3) const;  // pixels from the bottom left; z = metres in front
  Ray ScreenRay(Vec2 pixels) const;
  Mat4 View() const, Projection() const;

  static Ref<Camera> Main();                             // the first enabled one on an object tagged as main camera
  static inline Event<Camera&> beforeCull, afterRender;  // the pose is read after the first
  static void Fields(FieldList&);
};

// The sun and its kind. At most 4 light one object.
class Light : public Component {
 public:
  Color color = kWhite;
  float intensity = 1;
  uint32_t layers = ~0u;  // which objects it lights
  static void Fields(FieldList&);
};

struct Air {
  Color skyLight{0.62f, 0.64f, 0.66f}, sideLight{0.52f, 0.51f, 0.48f}, groundLight{0.36f, 0.33f, 0.29f};
  bool fog = false;
  Color fogColor{0.72f, 0.73f, 0.70f};
  float fogStart = 50, fogEnd = 110;
};
extern Air air;

}  // namespace engine
