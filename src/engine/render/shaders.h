// The programs that draw the 3D world: few sources, compiled per set of features on first use.
#pragma once
#include "engine/gpu/gpu.h"
#include "engine/render/shader_table.h"

namespace engine {

namespace ShaderFeature {
enum : uint8_t { Skinned = 1, Cutout = 2, Cloak = 4, Shine = 8, Count = 16 };
}

// Where blocks and pictures are bound.
namespace Binding {
enum : uint8_t { View, Lights, Object, Bones };
enum : uint8_t { Picture, Overlay, Emission };
}  // namespace Binding

// The blocks as the programs read them.
struct ViewBlock {
  Mat4 viewProjection;
  Vec4 eye;
  Vec4 fogColor;
  Vec4 fog;  // start, 1 / length, strength
  Vec4 sky, side, ground;
};
struct LightsBlock {
  std::array<Vec4, 4> toLight;
  std::array<Vec4, 4> color;
};
struct ObjectBlock {
  std::array<Vec4, 3> world;  // rows
  Vec4 color;
  Vec4 uv;       // offset
  Vec4 options;  // cut-off, blended, fades to black in fog, -1 when the object is mirrored
  Vec4 extra;    // shine colour and strength; or has overlay, has emission
};

GpuProgram& ProgramFor(ShaderSource, unsigned features);

}  // namespace engine
