/*
 * Translates the names found in content into properties and shader roles. A role says which
 * properties a shader lists, as a bit mask, which textures it binds, how it blends, and which
 * function packs a material's numbers into the two vectors that the program reads. Small constexpr
 * builders make the common roles, and the table spells out the rest. Lookups go by exact name; a
 * caller that finds no shader can fall back on a catch-all role kept outside the table.
 */
#include "engine/render/shader_table.h"

#include "engine/gpu/texture.h"
#include "engine/render/material.h"

namespace engine {

namespace {

using P = Property;

// Several names may lead to one property, so materials written for different shaders fill the same
// place. "_MainTex", "_BaseMap" and "baseColorTexture" all set the main texture. A name must stand
// here only once, as the search stops at the first match.
constexpr std::pair<std::string_view, P> kProperties[] = {
    {"_MainTex", P::MainTexture},
    {"baseColorTexture", P::MainTexture},
    {"_BaseMap", P::MainTexture},
    {"_Color", P::Color},
    {"baseColorFactor", P::Color},
    {"_BaseColor", P::Color},
    {"_Tint", P::Color},
    {"_TintColor", P::Color},
    {"_UVOffset", P::UvOffset},
    {"_Cutoff", P::Cutoff},
    {"_Mode", P::Mode},
    {"_SrcBlend", P::SourceBlend},
    {"_DstBlend", P::TargetBlend},
    {"_ZWrite", P::DepthWrite},
    {"_Cull", P::Cull},
    {"_MoveUV", P::MoveUv},
    {"_YawBillboard", P::YawBillboard},
    {"_Overlay", P::Overlay},
    {"_HasOverlay", P::HasOverlay},
    {"_EmissionTex", P::Emission},
    {"_HasEmission", P::HasEmission},
    {"_ShineColor", P::ShineColor},
    {"_ShineStrength", P::ShineStrength},
    {"_ShinePulse", P::ShinePulse},
    {"_ColorMap", P::ColorMap},
    {"_Splat0", P::ColorMap},
    {"_DetailTex", P::Detail},
    {"_Splat1", P::Detail},
    {"_DetailTiling", P::DetailTiling},
    {"_DetailContrast", P::DetailContrast},
    {"_ColorBoost", P::ColorBoost},
    {"_DebugMode", P::DebugMode},
    {"_Texture1", P::Atlas1},
    {"_Texture2", P::Atlas2},
    {"_TileMap", P::TileMap1},
    {"_TileMap2", P::TileMap2},
    {"_TileWorldSize", P::TileWorldSize},
    {"_TileUVSize", P::TileUvSize},
    {"_UseTileBlend", P::UseTileBlend},
    {"_GroundMode", P::GroundMode},
    {"_UseXYGround", P::UseXyGround},
    {"_BlendSharpness", P::BlendSharpness},
    {"_Shrink", P::Shrink},
    {"_MipBias", P::MipBias},
    {"_TileOrigin", P::TileOrigin},
    {"_sTerrain", P::Tiles},
    {"_sWeight1", P::TileWeights},
};

// Bit n stands for the property with the value n: MainTexture, Color and UvOffset are 0, 1 and 2
// and give 1 + 2 + 4 = 7. The 1 must be 64 bits wide, since properties go beyond 31. A 65th
// property would no longer fit.
constexpr uint64_t Set(std::initializer_list<P> properties) {
  uint64_t bits = 0;
  for (P p : properties) bits |= uint64_t(1) << uint64_t(p);
  return bits;
}

// The masks build on each other, so a property added here reaches the character, mobile, lit and
// glow shaders as well.
constexpr uint64_t kTextured = Set({P::MainTexture, P::Color, P::UvOffset});
constexpr uint64_t kCharacter = kTextured | Set({P::Cutoff});
constexpr uint64_t kMobile = kTextured | Set({P::Cutoff, P::Cull});
constexpr uint64_t kLit = kMobile | Set({P::Mode, P::SourceBlend, P::TargetBlend, P::DepthWrite});
constexpr uint64_t kGlow = kTextured | Set({P::SourceBlend, P::TargetBlend, P::DepthWrite, P::MoveUv, P::YawBillboard});
constexpr uint64_t kMix =
    Set({P::Atlas1, P::Atlas2, P::TileMap1, P::TileMap2, P::ColorMap, P::TileWorldSize, P::TileUvSize, P::UseTileBlend,
         P::GroundMode, P::UseXyGround, P::BlendSharpness, P::Shrink, P::MipBias, P::TileOrigin});

constexpr TextureSlot kMainTexture[] = {{P::MainTexture}};
constexpr TextureSlot kSkyTexture[] = {{P::MainTexture, TextureSlot::Map}};
constexpr TextureSlot kCloakTextures[] = {{P::MainTexture}, {P::Overlay}, {P::Emission}};
// The order is a contract with the shader: the first entry is its texture0, the second texture1.
// Swapping two lines would feed the wrong image to a sampler. Maps are marked as such so that a
// lower texture quality doesn't touch them.
constexpr TextureSlot kLayerTextures[] = {
    {P::MainTexture, TextureSlot::Map}, {P::TileWeights, TextureSlot::Map}, {P::Tiles, TextureSlot::Layers}};
constexpr TextureSlot kMixTextures[] = {{P::ColorMap, TextureSlot::Map},
                                        {P::Atlas1},
                                        {P::Atlas2},
                                        {P::TileMap1, TextureSlot::Map},
                                        {P::TileMap2, TextureSlot::Map}};
constexpr TextureSlot kColorMapTextures[] = {{P::ColorMap, TextureSlot::Map}, {P::Detail}};

ShaderValues CloakValues(const Material& m) { return {Vec4(m.Number(P::HasOverlay), m.Number(P::HasEmission), 0, 0)}; }

// The colour is scaled on the CPU, so the shader gets one finished value: red 1 with strength 2
// and pulse 0.5 arrives as 1. The pulse falls back to 1, which leaves the strength as it is.
ShaderValues ShineValues(const Material& m) {
  Color shine = m.Tint(P::ShineColor);
  return {Vec4(shine.r, shine.g, shine.b, 0) * m.Number(P::ShineStrength) * m.Number(P::ShinePulse, 1)};
}

// A tile of 4 metres, the fallback, gives 0.25 tiles per metre. The lower bound of 0.01 prevents a
// division by zero and caps the result at 100.
float TilesPerMetre(const Material& m) { return 1 / std::max(m.Number(P::TileWorldSize, 4), 0.01f); }

ShaderValues LayerValues(const Material& m) {
  const auto& layers = m.GetTexture(P::Tiles);
  // The second number is the index of the last layer, not their count: 8 layers give 7, and no
  // texture gives 0.
  return {Vec4(TilesPerMetre(m), layers ? layers->LayerCount() - 1 : 0, 0, 0)};
}

ShaderValues MixValues(const Material& m) {
  Vec4 origin = m.Vector(P::TileOrigin);
  // Without a second tile map there is nothing to blend with, so the material's own setting is
  // ignored.
  float blend = m.GetTexture(P::TileMap2) ? m.Number(P::UseTileBlend, 1) : 0;
  // The order of the components is fixed by the shader that reads them: first origin x and y,
  // tiles per metre and tile size in UV, then blend, sharpness, shrink and mip bias. Sharpness is
  // kept above 0.
  return {Vec4(origin.x, origin.y, TilesPerMetre(m), m.Number(P::TileUvSize, 1.f / 16)),
          Vec4(blend, std::max(m.Number(P::BlendSharpness, 0.35f), 0.001f), m.Number(P::Shrink, 0.001f),
               m.Number(P::MipBias))};
}

ShaderValues ColorMapValues(const Material& m) {
  // A missing detail texture turns the contrast to 0, whatever the material says.
  float contrast = m.GetTexture(P::Detail) ? m.Number(P::DetailContrast, 1) : 0;
  return {Vec4(m.Number(P::DetailTiling, 1), contrast, m.Number(P::ColorBoost, 1), m.Number(P::DebugMode))};
}

constexpr ShaderRole Solid(std::string_view name) {
  return {.name = name, .listed = kCharacter, .textures = kMainTexture};
}

// Unlike Solid, these can cut out by keyword and give way to the body that the camera follows. The
// caller chooses the mask, as the mobile shader lists no blend settings.
constexpr ShaderRole Lit(std::string_view name, uint64_t listed) {
  return {.name = name, .listed = listed, .textures = kMainTexture, .cutoutByKeyword = true, .givesWay = true};
}

// Blended, seen from both sides and without depth writes, so that such surfaces don't hide each
// other. Only those drawn by the Effect source give way, which leaves the water out.
constexpr ShaderRole Flat(std::string_view name, uint64_t listed = kTextured,
                          ShaderSource source = ShaderSource::Effect) {
  return {.name = name,
          .source = source,
          .listed = listed,
          .textures = kMainTexture,
          .blended = true,
          .depthWrite = false,
          .bothSides = true,
          .givesWay = source == ShaderSource::Effect};
}

constexpr ShaderRole Glow(std::string_view name, uint64_t listed = kGlow) {
  ShaderRole role = Flat(name, listed);
  role.additive = true;
  return role;
}

// Fields that an entry leaves out keep the defaults of ShaderRole: the Surface source, opaque,
// depth written, one side. "Qel/CharacterStealth" sets only blended, so it still writes depth,
// unlike the Flat roles. The names are what content refers to, so renaming one sends its materials
// to the unknown role.
constexpr ShaderRole kShaders[] = {
    Solid("Qel/Character"),
    Solid("Qel/CharacterPreview"),
    {.name = "Qel/CharacterStealth", .listed = kTextured, .textures = kMainTexture, .blended = true},
    {.name = "Custom/QEL_Cloak",
     .listed = kTextured | Set({P::Overlay, P::HasOverlay, P::Emission, P::HasEmission}),
     .textures = kCloakTextures,
     .values = CloakValues,
     .features = ShaderFeature::Cloak,
     .bothSides = true},
    {.name = "Qel/ItemShine",
     .listed = kCharacter | Set({P::ShineColor, P::ShineStrength, P::ShinePulse}),
     .textures = kMainTexture,
     .values = ShineValues,
     .features = ShaderFeature::Shine},
    Lit("Qel/MobileDiffuse", kMobile),
    Lit("Standard", kLit),
    Lit("Diffuse", kLit),
    Lit("Diffuse/Mobile", kLit),

    Glow("Qel/FxAdditive"),
    Glow("Particle/Additive"),
    Glow("Additive"),  // its older name
    Glow("Particle/Unlit"),
    Glow("AllIn1Vfx/AllIn1Vfx"),
    Glow("AllIn1Vfx/AllIn1VfxBuiltIn"),
    Flat("Qel/GenieRangeDecal"),
    Flat("Sprites/Default"),
    Flat("Unlit/Transparent"),
    Flat("Custom/Lake_Shader_Custom", kTextured | Set({P::MoveUv}), ShaderSource::Water),
    {.name = "Qel/Sky",
     .source = ShaderSource::Effect,
     .listed = kTextured | Set({P::MoveUv}),
     .textures = kSkyTexture,
     .features = ShaderFeature::Backdrop,
     .depthWrite = false,
     .bothSides = true},

    {.name = "Custom/Terrain_Shader_Custom",
     .source = ShaderSource::TerrainLayers,
     .listed = kTextured | Set({P::Tiles, P::TileWeights, P::TileWorldSize}),
     .textures = kLayerTextures,
     .values = LayerValues},
    {.name = "Custom/QEL_Mix",
     .source = ShaderSource::TerrainTiles,
     .listed = kMix,
     .textures = kMixTextures,
     .values = MixValues},
    {.name = "Qel/TerrainColormapDetail",
     .source = ShaderSource::TerrainColorMap,
     .listed = Set({P::ColorMap, P::Detail, P::DetailTiling, P::DetailContrast, P::ColorBoost, P::DebugMode}),
     .textures = kColorMapTextures,
     .values = ColorMapValues},
};

// It lists everything, so that a material keeps its values for the shader that it gets instead. Only effects get none:
// they are drawn as light, as most of them are.
constexpr uint64_t kAll = (uint64_t(1) << uint64_t(P::Unknown)) - 1;
// Unknown is the last property, with the value 39, so the mask above has the bits 0 to 38 set and
// not its own.
constexpr ShaderRole kUnknown = Glow("Unknown", kAll);

}  // namespace

Property FindProperty(std::string_view name) {
  for (auto& [known, property] : kProperties)
    if (known == name) return property;
  // Not an error: no role lists this property, so callers can take it as a name without a place.
  return P::Unknown;
}

// The result points into the constant table, so it stays valid for the whole program and needs no
// owner. The comparison is exact: "standard" doesn't find "Standard".
const ShaderRole* FindShader(std::string_view name) {
  auto found = std::ranges::find(kShaders, name, &ShaderRole::name);
  return found == std::end(kShaders) ? nullptr : found;
}

const ShaderRole& UnknownShader() { return kUnknown; }

}  // namespace engine
