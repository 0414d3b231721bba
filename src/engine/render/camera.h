// Cameras, lights, and the environment: ambient light and fog.
//
//   Camera& camera = eye.Add<Camera>();
//   camera.target = RenderTexture::Make(512, 512);   // an Image can show it
//   sun.Add<Light>().shadows = true;
//   environment.fog = true;
#pragma once
#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "engine/scene/event.h"

namespace engine {

class RenderTexture;
struct Hit;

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
  Ref<Node> subject;                      // a body that it follows: what of the land would hide it is left out
  bool multisample = true;                // smooths edges on the screen, at a price

  Vec3 WorldToScreen(Vec3) const;  // pixels of the target from the bottom left; z = metres in front
  Ray ScreenRay(Vec2 pixels) const;
  bool SeesThrough(const Hit&) const;  // what a ray from here has met gives way to the subject
  Vec2 TargetSize() const;
  Mat4 View() const;
  Mat4 Projection() const;

  static Ref<Camera> Main();                             // the first running one on an object tagged as main camera
  static inline Event<Camera&> beforeCull, afterRender;  // the pose is read after the first
  static void Fields(FieldList&);
};

// Beside a camera that draws onto the screen: grades its image while that is stretched to the screen's size.
class PostEffect : public Component {
 public:
  float sharpen = 0;
  float sharpenClamp = 1;  // the most that sharpening may change a colour, as a share of it
  float saturation = 1;
  float contrast = 1;
  float brightness = 1;
  float dither = 0;
  float antiAlias = 0;  // how strongly hard edges are smoothed
  static void Fields(FieldList&);
};

// A directional light, shining along its object's +Z. At most 4 light one object.
class Light : public Component {
 public:
  Color color = kWhite;
  float intensity = 1;
  uint32_t layers = ~0u;  // which objects it lights
  bool shadows = false;   // only the first such light casts them, and only for cameras that draw onto the screen
  float shadowStrength = 1;
  float shadowBias = 0.04f;        // metres towards the light
  float shadowNormalBias = 0.35f;  // along the surface's normal, in filter widths of the shadow map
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
  static constexpr float kMeltsFrom = 0.75f;  // with so much fog before it, a thing begins to melt into the sky
};
extern Environment environment;

}  // namespace engine
