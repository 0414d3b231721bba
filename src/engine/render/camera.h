// Cameras, lights, and the look of the air.
#pragma once
#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "engine/scene/event.h"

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

  Vec3 WorldToScreen(Vec3) const;  // pixels of the target from the bottom left; z = metres in front
  Ray ScreenRay(Vec2 pixels) const;
  Vec2 TargetSize() const;
  Mat4 View() const;
  Mat4 Projection() const;

  static inline float renderScale = 1;  // of the world's picture on the screen; the interface is always sharp
  static Ref<Camera> Main();            // the first running one on an object tagged as main camera
  static inline Event<Camera&> beforeCull, afterRender;  // the pose is read after the first
  static void Fields(FieldList&);
};

// The sun and its kind. At most 4 light one object.
class Light : public Component {
 public:
  Color color = kWhite;
  float intensity = 1;
  uint32_t layers = ~0u;  // which objects it lights
  Color bakedColor = kWhite;
  float bakedIntensity = 0;  // of the light that is painted into the map; 0 = none is
  static void Fields(FieldList&);
};

struct Environment {
  Color skyLight{0.55f, 0.68f, 0.85f}, sideLight{0.42f, 0.45f, 0.48f}, groundLight{0.22f, 0.20f, 0.18f};
  float lightIntensity = 1.05f;
  bool fog = false;
  Color fogColor{0.72f, 0.73f, 0.70f};
  float fogStart = 50, fogEnd = 110;
};
extern Environment environment;

}  // namespace engine
