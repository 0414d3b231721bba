// The programs that draw the 3D world: few sources, compiled per set of features on first use.
#pragma once
#include "engine/gpu/gpu.h"
#include "engine/render/shader_table.h"

namespace engine {

namespace BlockBinding {
enum : uint8_t { View, Lights, Material, Objects, Bones };
}
inline constexpr int kShadowMapUnit = ShaderRole::kMostTextures;  // a role's own textures take the units before it

// The uniform blocks as the programs read them.
struct ViewBlock {
  Mat4 viewProjection{1};
  Mat4 toShadowMap{1};
  Vec4 eye{0};  // w: seconds
  Vec4 fogColor{0};
  Vec4 fogSunward{0};  // what is added to its colour towards the sun, and taken away on the other side
  Vec4 sunward{0};
  Vec4 fog{0};  // start, 1 / length, strength, the share from which on things melt
  Vec4 sky{0};
  Vec4 side{0};
  Vec4 ground{0};
  Vec4 shadow{0};  // strength, offset along the normal in metres, depth bias
  Vec4 sight{0};   // the direction of the body that the camera follows, and how far it is; 0 without one
};
struct LightsBlock {
  std::array<Vec4, 4> toLight;  // w: 1 for the light that the shadow map belongs to
  std::array<Vec4, 4> color;
};
struct MaterialBlock {
  ShaderValues values{};
  float blended = 0;
  float additive = 0;  // fades to black in fog
  Vec2 unused{0};
  bool operator==(const MaterialBlock&) const = default;
};
struct ObjectBlock {          // one of the objects of a draw call
  std::array<Vec4, 3> world;  // rows
  Vec4 color;
  Vec2 uv;  // offset
  float cutoff = 0;
  float image = 0;  // which of several textures
};

GpuProgram& ProgramFor(ShaderSource, unsigned features);

// Compiles one of those that a crowd needs, so that none holds up a frame when people arrive. False: all are there.
bool CompileNextProgram();

}  // namespace engine
