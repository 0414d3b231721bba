#include "engine/render/shader_table.h"

#include "engine/base/text.h"

namespace engine {

namespace {

using P = Property;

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

constexpr uint64_t Set(std::initializer_list<P> properties) {
  uint64_t bits = 0;
  for (P p : properties) bits |= uint64_t(1) << uint64_t(p);
  return bits;
}

constexpr uint64_t kPicture = Set({P::MainTexture, P::Color, P::UvOffset});
constexpr uint64_t kCharacter = kPicture | Set({P::Cutoff});
constexpr uint64_t kMobile = kPicture | Set({P::Cutoff, P::Cull});
constexpr uint64_t kLit = kMobile | Set({P::Mode, P::SourceBlend, P::TargetBlend, P::DepthWrite});
constexpr uint64_t kGlow = kPicture | Set({P::SourceBlend, P::TargetBlend, P::DepthWrite, P::MoveUv, P::YawBillboard});
constexpr uint64_t kMix =
    Set({P::Atlas1, P::Atlas2, P::TileMap1, P::TileMap2, P::ColorMap, P::TileWorldSize, P::TileUvSize, P::UseTileBlend,
         P::GroundMode, P::UseXyGround, P::BlendSharpness, P::Shrink, P::MipBias, P::TileOrigin});

constexpr ShaderRole Solid(std::string_view name, uint64_t listed) { return {name, ShaderSource::Surface, listed}; }
constexpr ShaderRole Lit(std::string_view name, uint64_t listed) {
  return {.name = name, .source = ShaderSource::Surface, .listed = listed, .cutoutByKeyword = true};
}
constexpr ShaderRole Glow(std::string_view name) {
  return {name, ShaderSource::Effect, kGlow, true, false, true, false, true};
}
constexpr ShaderRole Flat(std::string_view name) { return {name, ShaderSource::Effect, kPicture, true, false, true}; }
constexpr ShaderRole Ground(std::string_view name, uint64_t listed) { return {name, ShaderSource::Ground, listed}; }

constexpr ShaderRole kShaders[] = {
    Solid("Qel/Character", kCharacter),
    Solid("Qel/CharacterPreview", kCharacter),
    {"Qel/CharacterStealth", ShaderSource::Surface, kPicture, true},
    {"Custom/QEL_Cloak", ShaderSource::Surface,
     kPicture | Set({P::Overlay, P::HasOverlay, P::Emission, P::HasEmission}), false, true, true},
    Solid("Qel/ItemShine", kCharacter | Set({P::ShineColor, P::ShineStrength, P::ShinePulse})),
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
    Flat("Custom/Lake_Shader_Custom"),

    Ground("Custom/Terrain_Shader_Custom", kPicture | Set({P::Tiles, P::TileWeights})),
    Ground("Custom/QEL_Mix", kMix),
    Ground("Qel/TerrainColormapDetail",
           Set({P::ColorMap, P::Detail, P::DetailTiling, P::DetailContrast, P::ColorBoost, P::DebugMode})),
};

constexpr ShaderRole kError{"Error", ShaderSource::Effect, 0, false, true, true};

}  // namespace

Property FindProperty(std::string_view name) {
  for (auto& [known, property] : kProperties)
    if (known == name) return property;
  return P::Unknown;
}

const ShaderRole* FindShader(std::string_view name) {
  auto found = std::ranges::find(kShaders, name, &ShaderRole::name);
  return found == std::end(kShaders) ? nullptr : found;
}

const ShaderRole& ErrorShader() { return kError; }

}  // namespace engine
