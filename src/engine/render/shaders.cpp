#include "engine/render/shaders.h"

#include "engine/render/mesh_buffers.h"

namespace engine {

namespace {

constexpr std::string_view kBlocks = R"(
layout(std140) uniform View {
  mat4 viewProjection;
  vec4 eye, fogColor, fog, sky, side, ground;
};
layout(std140) uniform Object {
  vec4 world[3];
  vec4 tint, uvOffset, options, extra;
};
)";

constexpr std::string_view kVertex = R"(
layout(location = 0) in vec3 inPosition;
layout(location = 1) in vec4 inNormal;
layout(location = 2) in vec2 inUv;
layout(location = 3) in vec4 inColor;
#ifdef SKINNED
layout(location = 4) in uvec4 inBone;
layout(location = 5) in vec4 inWeight;
layout(std140) uniform Bones { vec4 bones[BONES * 3]; };
#endif
out vec3 position;
out vec3 normal;
out vec2 uv;
out vec4 color;

void main() {
  vec4 x = world[0], y = world[1], z = world[2];
#ifdef SKINNED
  x = y = z = vec4(0.0);
  for (int i = 0; i < 4; ++i) {
    int at = int(inBone[i]) * 3;
    x += bones[at] * inWeight[i];
    y += bones[at + 1] * inWeight[i];
    z += bones[at + 2] * inWeight[i];
  }
#endif
  vec4 from = vec4(inPosition, 1.0);
  position = vec3(dot(x, from), dot(y, from), dot(z, from));
  // Normals turn with the cofactors, so that a squeezed object is still lit from the right side.
  normal = vec3(dot(cross(y.xyz, z.xyz), inNormal.xyz), dot(cross(z.xyz, x.xyz), inNormal.xyz), dot(cross(x.xyz, y.xyz), inNormal.xyz)) * options.w;
  uv = inUv + uvOffset.xy;
  color = inColor * tint;
  gl_Position = viewProjection * vec4(position, 1.0);
}
)";

constexpr std::string_view kFragment = R"(
uniform sampler2D picture;
in vec3 position;
in vec3 normal;
in vec2 uv;
in vec4 color;
out vec4 result;

float FogShare() {
  return clamp((distance(position, eye.xyz) - fog.x) * fog.y, 0.0, 1.0) * fog.z;
}
)";

constexpr std::string_view kSurface = R"(
layout(std140) uniform Lights { vec4 toLight[4], lightColor[4]; };
#ifdef CLOAK
uniform sampler2D overlay, emission;
#endif

// Light wraps softly round the edge between day and night, the sky colours what turns away from the eye,
// and what is brighter than white is eased down, not cut.
vec3 Shade(vec3 n, vec3 toEye) {
  vec3 environment = mix(side.rgb, n.y > 0.0 ? sky.rgb : ground.rgb, abs(n.y));
  vec3 light = mix(air, vec3(dot(air, vec3(0.3, 0.5, 0.2))), 0.4);
  for (int i = 0; i < 4; ++i) {
    float wrapped = clamp((dot(n, toLight[i].xyz) + 0.3) / 1.3, 0.0, 1.0);
    light += lightColor[i].rgb * wrapped * wrapped * 0.75;
  }
  float edge = 1.0 - abs(dot(n, toEye));
  light += sky.rgb * edge * edge * edge * 0.35;
  float brightest = max(light.r, max(light.g, light.b));
  return brightest > 1.0 ? light * (0.6 + brightest * 0.4) / brightest : light;
}

void main() {
  vec4 base = texture(picture, uv) * color;
#ifdef CUTOUT
  if (base.a < options.x) discard;
#endif
  vec3 n = normalize(normal) * (gl_FrontFacing ? 1.0 : -1.0);
#ifdef CLOAK
  vec4 over = texture(overlay, uv);
  base.rgb = mix(base.rgb, over.rgb, over.a * extra.x);
#endif
  vec3 toEye = normalize(eye.xyz - position);
  vec3 lit = base.rgb * Shade(n, toEye);
#ifdef CLOAK
  lit += texture(emission, uv).rgb * extra.y;
#endif
#ifdef SHINE
  float grazing = 1.0 - abs(dot(n, toEye));
  lit += extra.rgb * (0.25 + 0.75 * grazing * grazing);
#endif
  result = vec4(mix(lit, fogColor.rgb, FogShare()), mix(1.0, base.a, options.y));
}
)";

constexpr std::string_view kEffect = R"(
void main() {
  vec4 base = texture(picture, uv) * color;
  float fogged = FogShare();
  result = vec4(mix(base.rgb, fogColor.rgb * (1.0 - options.z), fogged), mix(1.0, base.a, options.y));
}
)";

std::string Head(unsigned features) {
  std::string head;
  for (auto [bit, name] : {std::pair(ShaderFeature::Skinned, "SKINNED"), std::pair(ShaderFeature::Cutout, "CUTOUT"),
                           std::pair(ShaderFeature::Cloak, "CLOAK"), std::pair(ShaderFeature::Shine, "SHINE")})
    if (features & bit) head += fmt::format("#define {}\n", name);
  return head + fmt::format("#define BONES {}\n{}", MeshBuffers::kMostBones, kBlocks);
}

}  // namespace

GpuProgram& ProgramFor(ShaderSource source, unsigned features) {
  static std::array<std::unique_ptr<GpuProgram>, size_t(ShaderFeature::Count) * 3> programs;
  auto& program = programs[size_t(source) * ShaderFeature::Count + features];
  if (program) return *program;
  std::string head = Head(features);
  bool lit = source != ShaderSource::Effect;
  program = std::make_unique<GpuProgram>(lit ? "surface" : "effect", head + std::string(kVertex),
                                         head + std::string(kFragment) + std::string(lit ? kSurface : kEffect));
  program->Use();
  program->SetBlock("View", Binding::View);
  program->SetBlock("Lights", Binding::Lights);
  program->SetBlock("Object", Binding::Object);
  program->SetBlock("Bones", Binding::Bones);
  program->Set("picture", Binding::Picture);
  program->Set("overlay", Binding::Overlay);
  program->Set("emission", Binding::Emission);
  return *program;
}

}  // namespace engine
