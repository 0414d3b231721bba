/*
 * Builds GLSL programs from shared text, by kind of source and by feature bits, and keeps them in
 * a table so that a pair is compiled once. ProgramFor is the way in: Head turns the bits into
 * defines for both stages, kVertex and kFragment are common to all, and FragmentOf adds the
 * texture, lighting and main of the source. CompileNextProgram fills the same table ahead of need.
 * Block layouts and texture units have to agree with the header, as nothing here checks them.
 */
#include "engine/render/shaders.h"

#include "engine/render/mesh_buffers.h"

namespace engine {

namespace {

// The members follow ViewBlock and MaterialBlock in order: a vector added on one side only shifts
// all that come after it. The two vectors and two floats of Material take 40 bytes, which `unused`
// in the struct fills up to 48, a multiple of 16 as std140 wants it.
constexpr std::string_view kBlocks = R"(
layout(std140) uniform View {
  mat4 viewProjection, toShadowMap;
  vec4 eye, fogColor, fogSunward, sunward, fog, sky, side, ground, shadow, sight;
};
layout(std140) uniform Material {
  vec4 values[2];
  float blended, additive;
};
)";

// The normal's fourth component holds the object number as a fraction of 32767: in the first
// instance 3 / 32767 gives object 3, whose rows start at objects[15], with its colour in
// objects[18]. Skinning replaces only the three rows. The normal leaves with any length, so the
// shadow offset divides by it and the fragment stage normalizes. BACKDROP sets z to w, which the
// divide turns into the farthest depth.
constexpr std::string_view kVertex = R"(
layout(location = 0) in vec3 inPosition;
layout(location = 1) in vec4 inNormal;
layout(location = 2) in vec2 inUv;
layout(location = 3) in vec4 inColor;

// One draw call shows several instances of a mesh, or one whose vertices say to which object they belong. Each has three
// rows of its place in the world, its colour, and the offset of its texture with its cutoff and the texture's number.
// As an array of structs it would take much more memory, as drivers list their members one by one for each program.
layout(std140) uniform Objects { vec4 objects[OBJECTS * 5]; };

#ifdef SKINNED
layout(location = 4) in uvec4 inBone;
layout(location = 5) in vec4 inWeight;
layout(std140) uniform Bones { vec4 bones[BONES * 3]; };
#endif
out vec3 position;
out vec3 normal;
out vec2 uv;
out vec4 color;
flat out float cutoff;
flat out int image;
#ifdef SHADOWED
out vec3 inShadowMap;
#endif

void main() {
  int object = (gl_InstanceID + int(inNormal.w * 32767.0 + 0.5)) * 5;
  vec4 x = objects[object], y = objects[object + 1], z = objects[object + 2];
#ifdef SKINNED
  // Rounded weights miss a sum of 1 by a little, which tears a body that stands far from the origin.
  vec4 weight = inWeight / max(dot(inWeight, vec4(1.0)), 1e-6);
  x = y = z = vec4(0.0);
  for (int i = 0; i < 4; ++i) {
    int at = int(inBone[i]) * 3;
    x += bones[at] * weight[i];
    y += bones[at + 1] * weight[i];
    z += bones[at + 2] * weight[i];
  }
#endif
  vec4 from = vec4(inPosition, 1.0);
  position = vec3(dot(x, from), dot(y, from), dot(z, from));
  // Normals turn with the cofactors, so that a squeezed object is still lit from the right side.
  vec3 yz = cross(y.xyz, z.xyz);
  float handedness = dot(x.xyz, yz) < 0.0 ? -1.0 : 1.0;  // of a mirrored object
  normal = inNormal.xyz * mat3(yz, cross(z.xyz, x.xyz), cross(x.xyz, y.xyz)) * handedness;
  color = inColor * objects[object + 3];
  vec4 surface = objects[object + 4];
  uv = inUv + surface.xy;
  cutoff = surface.z;
  image = int(surface.w);
  gl_Position = viewProjection * vec4(position, 1.0);
#ifdef BACKDROP
  gl_Position.z = gl_Position.w;
#endif
#ifdef SHADOWED
  vec3 lifted = position + normal * (shadow.y / max(length(normal), 1e-20));
  inShadowMap = (toShadowMap * vec4(lifted, 1.0)).xyz * 0.5 + vec3(0.5, 0.5, 0.5 - shadow.z);
#endif
}
)";

// With fog from 50 metres, a factor of 0.01 and strength 1, the share at 100 metres is 0.5. With
// fog.w at 0.8, Melted keeps alpha up to that share and halves it at 0.9; at 1 it would divide by
// zero. HidesSubject measures as if at the body's distance: with the body 6 metres away, a point 2
// along and 0.5 aside counts as 1.5, within an opening of 5.8 to 7.5. Without a body `along` is 0
// and nothing gives way.
constexpr std::string_view kFragment = R"(
in vec3 position;
in vec3 normal;
in vec2 uv;
in vec4 color;
flat in float cutoff;
flat in int image;
out vec4 result;

float FogShare() {
#ifdef BACKDROP
  return 1.0 - color.a;
#else
  return clamp((distance(position, eye.xyz) - fog.x) * fog.y, 0.0, 1.0) * fog.z;
#endif
}

// Fog alone would leave a silhouette before the sky.
float Melted(float alpha) { return alpha * min((1.0 - FogShare()) / (1.0 - fog.w), 1.0); }

vec3 FogColor() {
  return fogColor.rgb + fogSunward.rgb * dot(normalize(position - eye.xyz), sunward.xyz);
}

#ifdef GIVES_WAY
// What is solid gives way between the eye and the body that the camera follows. The nearer to the eye it is, the wider
// is the opening: a wall there would fill the screen. At its rim more and more pixels stay, and so does the foot of a
// wall, so that one sees where it stands.
bool HidesSubject() {
  vec3 fromEye = position - eye.xyz;
  vec3 off = fromEye - sight.xyz * sight.w;
  bool before = min(dot(off, sight.xyz), dot(off.xz, sight.xz)) < -0.35 && off.y > -0.5;
  before = before && dot(off.xz, sight.xz) < 0.1;  // a wall behind the body hides nothing of it
  float along = dot(fromEye, sight.xyz);
  before = before && along > 0.0;
  float aside = length(fromEye - sight.xyz * along) * sight.w / along;  // in metres where the body stands
  float dither = fract(dot(gl_FragCoord.xy, vec2(0.7548777, 0.5698403)));
  return before && aside < mix(1.3, 3.0, dither) + 3.0 * max(sight.w / along - 1.5, 0.0);
}
#endif
)";

// The neighbours of a pixel that decide about its mip level lie in the same triangle, and so in the same texture.
constexpr std::string_view kMainTexture = R"(
uniform sampler2D texture0;
#ifdef SEVERAL_TEXTURES
uniform sampler2D texture1, texture2, texture3, texture4, texture5, texture6, texture7;

vec4 MainTexture() {
  switch (image) {
    case 1: return texture(texture1, uv);
    case 2: return texture(texture2, uv);
    case 3: return texture(texture3, uv);
    case 4: return texture(texture4, uv);
    case 5: return texture(texture5, uv);
    case 6: return texture(texture6, uv);
    case 7: return texture(texture7, uv);
    default: return texture(texture0, uv);
  }
}
#else
vec4 MainTexture() { return texture(texture0, uv); }
#endif
)";

// A shadow is full up to 0.375 from the middle of its map and gone at 0.5; at 0.45 it keeps 0.4.
// In full shadow the light's factor is 1 - 1.35 = -0.35, which takes away from the ambient light,
// while toLight.w = 0 spares a light without a map. Compressed leaves light up to 1 as it is and
// turns 2 into 2 * (0.3 + 0.4) = 1.4, by one factor for all channels to keep the hue.
constexpr std::string_view kLighting = R"(
layout(std140) uniform Lights { vec4 toLight[4], lightColor[4]; };

#ifdef SHADOWED
uniform highp sampler2DShadow shadowMap;
in vec3 inShadowMap;

// Shadows fade out towards the border of their map, so that they never appear at once.
float ShadowShare() {
  float inside = clamp((0.5 - length(inShadowMap.xy - 0.5)) * 8.0, 0.0, 1.0) * step(inShadowMap.z, 1.0);
  return (1.0 - texture(shadowMap, inShadowMap)) * inside * shadow.x;
}
#else
float ShadowShare() { return 0.0; }
#endif

// Three-colour ambient light, and direct light that wraps a little past the terminator. A shadow takes more
// than its share of the direct light, as what hides the sun also hides some of the sky.
vec3 Diffuse(vec3 n) {
  vec3 ambient = mix(side.rgb, n.y > 0.0 ? sky.rgb : ground.rgb, abs(n.y));
  vec3 light = mix(ambient, vec3(dot(ambient, vec3(0.3, 0.5, 0.2))), 0.4);
  float shaded = ShadowShare();
  for (int i = 0; i < LIGHTS; ++i) {
    float wrapped = clamp((dot(n, toLight[i].xyz) + 0.3) / 1.3, 0.0, 1.0);
    light += lightColor[i].rgb * (wrapped * wrapped * 0.75 * (1.0 - 1.35 * shaded * toLight[i].w));
  }
  return light;
}

// Light that is brighter than white is compressed instead of clipped.
vec3 Compressed(vec3 light) {
  float brightest = max(max(light.r, 1.0), max(light.g, light.b));
  return light * (0.6 / brightest + 0.4);
}
)";

// The cutoff is tested before the overlay is mixed in, so the overlay can't change the holes. The
// rim passes through Compressed, while emission and shine are added afterwards at full strength.
// With `blended` at 0 the texture's alpha doesn't count. CLOAK declares texture1 and texture2
// itself, so it can't be combined with SEVERAL_TEXTURES, which declares them too.
constexpr std::string_view kSurface = R"(
#ifdef CLOAK
uniform sampler2D texture1, texture2;  // overlay, emission
#endif

void main() {
  vec4 base = MainTexture() * color;
#ifdef CUTOUT
  if (base.a < cutoff) discard;
#endif
#ifdef GIVES_WAY
  if (HidesSubject()) discard;
#endif
#ifdef CLOAK
  vec4 over = texture(texture1, uv);
  base.rgb = mix(base.rgb, over.rgb, over.a * values[0].x);
#endif
  // Leaves are lit like the crown they belong to, from both sides.
  vec3 n = normalize(normal) * (gl_FrontFacing || cutoff > 0.0 ? 1.0 : -1.0);
  float grazing = 1.0 - abs(dot(n, normalize(eye.xyz - position)));
  vec3 rim = sky.rgb * (grazing * grazing * grazing * 0.35);
  vec3 lit = base.rgb * Compressed(Diffuse(n) + rim);
#ifdef CLOAK
  lit += texture(texture2, uv).rgb * values[0].y;
#endif
#ifdef SHINE
  lit += values[0].rgb * (0.25 + 0.75 * grazing * grazing);
#endif
  result = vec4(mix(lit, FogColor(), FogShare()), Melted(mix(1.0, base.a, blended)));
}
)";

// Unlit. With `additive` at 1 no fog colour is mixed in, only black: at a share of 0.5 a value of
// 0.8 becomes 0.4. Only the sign of the last dot product counts, so the normal needs no
// normalizing.
constexpr std::string_view kEffect = R"(
void main() {
  vec4 base = MainTexture() * color;
  result = vec4(mix(base.rgb, FogColor() * (1.0 - additive), FogShare()), Melted(mix(1.0, base.a, blended)));
#ifdef GIVES_WAY
  // A lit window. From inside its house no wall can be seen, and it would hang in the air.
  if (HidesSubject() || dot(normal, eye.xyz - position) < 0.0) discard;
#endif
}
)";

// The cutout test is the same as in kSurface, so that a shadow has the holes of what casts it.
constexpr std::string_view kDepth = R"(
void main() {
#ifdef CUTOUT
  if (MainTexture().a * color.a < cutoff) discard;
#endif
}
)";

// At speed 1.13 the 200 pi seconds of the clock are 113 whole turns, so its restart doesn't show;
// 1.135 would jump by half a turn. The normal comes from the slope alone, so the surface is taken
// to face up. Ripples are halved at 25 metres. The share of the reflection grows from 0.06 seen
// head-on to 0.76 at a grazing angle, and alpha grows with it.
constexpr std::string_view kWater = R"(
uniform sampler2D texture0;

// The slope of one wave. Its speed is a multiple of 0.01, as the clock starts again after 200 pi seconds.
vec2 Wave(vec2 at, vec2 number, float speed) {
  return normalize(number) * cos(dot(at, number) + eye.w * speed);
}

void main() {
  vec3 toEye = eye.xyz - position;
  float away = length(toEye);
  toEye /= away;
  vec2 at = position.xz + sin(position.zx * vec2(0.23, 0.17)) * 3.0;  // straight crests would look woven
  vec2 swell = Wave(at, vec2(0.55, 0.31), 0.9) + Wave(at, vec2(-0.37, 0.83), 1.13);
  vec2 bent = at + swell * 0.6;
  vec2 ripples = Wave(bent, vec2(2.3, -1.1), 1.9) + Wave(bent, vec2(1.3, 3.7), 2.41) + Wave(bent, vec2(-5.3, 2.9), 3.1);
  vec2 slope = swell * 0.035 + ripples * (0.05 / (1.0 + away * 0.04));  // far ripples would flicker
  vec3 n = normalize(vec3(slope.x, 1.0, slope.y));

  vec4 base = texture(texture0, uv + slope * 0.05) * color;
  vec3 mirrored = reflect(-toEye, n);
  vec3 reflection = mix(fogColor.rgb * 1.1, sky.rgb, clamp(mirrored.y * 2.5, 0.0, 1.0));
  float grazing = 1.0 - clamp(dot(n, toEye), 0.0, 1.0);
  float fresnel = 0.06 + 0.7 * grazing * grazing * grazing * grazing;
  float glitter = pow(max(dot(mirrored, toLight[0].xyz), 0.0), 120.0) * (1.0 - ShadowShare());
  vec3 lit = mix(base.rgb * Compressed(Diffuse(n)), reflection, fresnel) + lightColor[0].rgb * glitter * 0.7;
  float alpha = min(base.a * (1.0 + fresnel + glitter), 1.0);
  result = vec4(mix(lit, FogColor(), FogShare()), Melted(alpha));
}
)";

// The three terrain sources each define Ground(); uv runs from 0 to 1 across the terrain.
constexpr std::string_view kTerrainMain = R"(
void main() {
  vec3 lit = Ground() * color.rgb * Compressed(Diffuse(normalize(normal)));
  result = vec4(mix(lit, FogColor(), FogShare()), Melted(1.0));
}
)";

// Layer 0 takes what the four weights leave of 1. Weights 0.5 and 0.3 for layers 1 and 2 leave it
// 0.2, so layer 2 gets (0.3 - 0.2) / (0.8 - 0.4) = 0.25 before relief. Where second and third are
// equal the share is 0, which hides their change of places. Rank has to set third, second and
// first in this order, as each step reads old values that the next ones overwrite.
constexpr std::string_view kTerrainLayers = R"(
uniform sampler2D texture0, texture1;    // tint, weights of the layers 1 to 4
uniform mediump sampler2DArray texture2;  // the layers, last one first

// Keeps the three largest weights in order; x is a weight and y its layer.
void Rank(vec2 entry, inout vec2 first, inout vec2 second, inout float third) {
  third = max(third, min(entry.x, second.x));
  second = entry.x > first.x ? first : entry.x > second.x ? entry : second;
  first = entry.x > first.x ? entry : first;
}

// Only the two strongest layers are read. Taking the third weight off both keeps the blend free of seams.
vec3 Ground() {
  vec4 weights = textureLod(texture1, uv, 0.0);
  vec2 first = vec2(max(1.0 - dot(weights, vec4(1.0)), 0.0), 0.0);
  vec2 second = vec2(0.0);
  float third = 0.0;
  for (int i = 0; i < 4; ++i) Rank(vec2(weights[i], float(i + 1)), first, second, third);
  vec2 tile = position.xz * values[0].x;
  vec4 a = texture(texture2, vec3(tile, values[0].y - first.y));
  vec4 b = texture(texture2, vec3(tile, values[0].y - second.y));
  float share = (second.x - third) / max(first.x + second.x - 2.0 * third, 1e-4);
  share += (b.a - a.a) * share * (1.0 - share) * 2.0;  // where two meet, the higher relief shows first
  return mix(a.rgb, b.rgb, smoothstep(0.15, 0.85, share)) * textureLod(texture0, uv, 0.0).rgb;
}
)";

// Rows are counted from the high end of v: with size 0.25 there are 4 tiles across, and index 6
// gives column 2, row 1 and the corner (0.5, 0.5). values[1].z keeps samples off the tile's edge,
// where filtering would bring in its neighbour. The mip level comes from `cell`, as fract jumps at
// the borders: 4 texels a pixel give level 2 before the bias, and 3 is the limit.
constexpr std::string_view kTerrainTiles = R"(
uniform sampler2D texture0, texture1, texture2, texture3, texture4;  // colour map, two atlases, their index maps

vec3 Tile(sampler2D atlas, sampler2D indices, vec2 cell) {
  float size = values[0].w;
  float across = floor(1.0 / size + 0.5);
  ivec2 texel = clamp(ivec2(floor(cell)), ivec2(0), textureSize(indices, 0) - 1);
  float index = floor(texelFetch(indices, texel, 0).r * 255.0 + 0.5);
  vec2 corner = vec2(mod(index, across), across - 1.0 - floor(index / across)) * size;
  vec2 within = mix(vec2(values[1].z), vec2(size - values[1].z), fract(cell));
  float footprint = max(length(dFdx(cell)), length(dFdy(cell))) * size * float(textureSize(atlas, 0).x);
  return textureLod(atlas, corner + within, clamp(log2(footprint) + values[1].w, 0.0, 3.0)).rgb;
}

vec3 Ground() {
  vec2 cell = (position.xz - values[0].xy) * values[0].z;
  float cover = textureLod(texture4, cell / vec2(textureSize(texture4, 0)), 0.0).g;
  float share = smoothstep(0.5 - values[1].y, 0.5 + values[1].y, cover) * values[1].x;
  return mix(Tile(texture1, texture3, cell), Tile(texture2, texture4, cell), share) * texture(texture0, uv).rgb;
}
)";

// A detail of 0.5 leaves the map unchanged; 0.75 at strength 0.5 brightens it 1.25 times.
// values[0].w picks a view of single ingredients, and a number without a case, such as 0, gives
// the full picture.
constexpr std::string_view kTerrainColorMap = R"(
uniform sampler2D texture0, texture1;  // colour map, detail

vec3 Ground() {
  vec2 tile = uv * values[0].x;
  vec3 map = texture(texture0, uv).rgb * values[0].z;
  vec3 detail = texture(texture1, tile).rgb;
  vec3 both = map * mix(vec3(1.0), detail * 2.0, values[0].y);
  switch (int(values[0].w)) {
    case 1: return map;
    case 2: return detail;
    case 3: return vec3(fract(tile), 0.0);
    case 4: return vec3(uv, 0.0);
    case 5: return any(lessThan(fract(tile), vec2(0.03))) ? vec3(1.0, 1.0, 0.2) : both;
    case 6: return vec3(fract(position.x / 128.0), 0.0, fract(position.z / 128.0));
  }
  return both;
}
)";

// SeveralLights shows only in LIGHTS. Another feature that the sources test with #ifdef needs a
// row here, or its code stays out.
std::string Head(unsigned features) {
  constexpr std::pair<unsigned, const char*> kNames[] = {
      {ShaderFeature::Skinned, "SKINNED"},
      {ShaderFeature::Cutout, "CUTOUT"},
      {ShaderFeature::Cloak, "CLOAK"},
      {ShaderFeature::Shine, "SHINE"},
      {ShaderFeature::Shadowed, "SHADOWED"},
      {ShaderFeature::Backdrop, "BACKDROP"},
      {ShaderFeature::SeveralTextures, "SEVERAL_TEXTURES"},
      {ShaderFeature::GivesWay, "GIVES_WAY"},
  };
  std::string head;
  for (auto [bit, name] : kNames)
    if (features & bit) head += fmt::format("#define {}\n", name);
  return head + fmt::format("#define LIGHTS {}\n#define BONES {}\n#define OBJECTS {}\n{}",
                            features & ShaderFeature::SeveralLights ? 4 : 1, MeshBuffers::kMostBones,
                            MeshBuffers::kMostObjects, kBlocks);
}

// GLSL wants a function declared before its use, so MainTexture and the lighting go before the
// bodies that call them, and Ground() before kTerrainMain.
std::string FragmentOf(ShaderSource source) {
  auto lit = [](std::string_view body, std::string_view end = "") {
    return fmt::format("{}{}{}", kLighting, body, end);
  };
  switch (source) {
    case ShaderSource::Surface: return std::string(kMainTexture) + lit(kSurface);
    case ShaderSource::Water: return lit(kWater);
    case ShaderSource::TerrainLayers: return lit(kTerrainLayers, kTerrainMain);
    case ShaderSource::TerrainTiles: return lit(kTerrainTiles, kTerrainMain);
    case ShaderSource::TerrainColorMap: return lit(kTerrainColorMap, kTerrainMain);
    case ShaderSource::Depth: return fmt::format("{}{}", kMainTexture, kDepth);
    default: return fmt::format("{}{}", kMainTexture, kEffect);
  }
}

// Each source has a row of ShaderFeature::Count places. `features` has to stay below Count, or it
// would land in the row of the next source.
std::unique_ptr<GpuProgram>& PlaceFor(ShaderSource source, unsigned features) {
  static std::array<std::unique_ptr<GpuProgram>, size_t(ShaderFeature::Count) * size_t(ShaderSource::Count)> programs;
  return programs[size_t(source) * ShaderFeature::Count + features];
}

// What bodies, their clothes and the things around them are drawn with, in the world and in windows that show them, and
// what may come to stand before the own body.
std::vector<std::pair<ShaderSource, unsigned>> ProgramsOfACrowd() {
  using namespace ShaderFeature;
  constexpr unsigned kSurfaces[] = {0, Skinned, Cutout, Skinned | Cutout, Cloak, Skinned | Cloak};
  constexpr unsigned kMergedBody = Skinned | Cutout | SeveralTextures;
  std::vector<std::pair<ShaderSource, unsigned>> programs{{ShaderSource::Effect, 0},
                                                          {ShaderSource::Effect, SeveralTextures},
                                                          {ShaderSource::Surface, kMergedBody},
                                                          {ShaderSource::Surface, kMergedBody | Shadowed}};
  // Shadowed and SeveralLights are alternatives here, so the 6 surfaces make 18 programs.
  for (const unsigned lighting : {0u, unsigned(Shadowed), unsigned(SeveralLights)})
    for (const unsigned surface : kSurfaces) programs.emplace_back(ShaderSource::Surface, surface | lighting);
  constexpr unsigned kScenery[] = {0, Shadowed, Cutout, Cutout | Shadowed};
  for (const unsigned surface : kScenery) programs.emplace_back(ShaderSource::Surface, surface | GivesWay);
  programs.emplace_back(ShaderSource::Effect, GivesWay);
  constexpr unsigned kCasters[] = {0, Skinned, Cutout, Skinned | Cutout, kMergedBody};
  for (const unsigned caster : kCasters) programs.emplace_back(ShaderSource::Depth, caster);
  return programs;
}

}  // namespace

// Compiles at most one program a call, in the order of the list, and skips those that ProgramFor
// has already made.
bool CompileNextProgram() {
  for (const auto& [source, features] : ProgramsOfACrowd())
    if (!PlaceFor(source, features)) {
      ProgramFor(source, features);
      return true;
    }
  return false;
}

GpuProgram& ProgramFor(ShaderSource source, unsigned features) {
  auto& program = PlaceFor(source, features);
  if (program) return *program;
  std::string head = Head(features);
  program = std::make_unique<GpuProgram>(fmt::format("world {}/{}", int(source), features), head + std::string(kVertex),
                                         head + std::string(kFragment) + FragmentOf(source));
  // OpenGL sets sampler units on the program in use, and they stay with it, so once is enough.
  // Some names are missing in some programs: Effect has no Lights, and Bones exists only with
  // Skinned.
  program->Use();
  program->SetBlock("View", BlockBinding::View);
  program->SetBlock("Lights", BlockBinding::Lights);
  program->SetBlock("Material", BlockBinding::Material);
  program->SetBlock("Objects", BlockBinding::Objects);
  program->SetBlock("Bones", BlockBinding::Bones);
  for (int unit = 0; unit < ShaderRole::kMostTextures; ++unit) program->Set(fmt::format("texture{}", unit), unit);
  // Samplers of different types may not share a unit in a draw, so the shadow map can't stay at 0
  // beside texture0.
  program->Set("shadowMap", kShadowMapUnit);
  return *program;
}

}  // namespace engine
