// The shaders that content and code can name: what each lists and how it draws.
#pragma once
#include "engine/gpu/gpu.h"

namespace engine {

class Material;

// A place for a value; several names may mean one.
enum class Property : uint8_t {
  MainTexture,
  Color,
  UvOffset,
  Cutoff,
  Mode,
  SourceBlend,
  TargetBlend,
  DepthWrite,
  Cull,
  MoveUv,
  YawBillboard,
  Overlay,
  HasOverlay,
  Emission,
  HasEmission,
  ShineColor,
  ShineStrength,
  ShinePulse,
  // Terrain
  ColorMap,
  Detail,
  DetailTiling,
  DetailContrast,
  ColorBoost,
  DebugMode,
  Atlas1,
  Atlas2,
  TileMap1,
  TileMap2,
  TileWorldSize,
  TileUvSize,
  UseTileBlend,
  GroundMode,
  UseXyGround,
  BlendSharpness,
  Shrink,
  MipBias,
  TileOrigin,
  Tiles,
  TileWeights,
  Unknown  // no shader lists it
};

Property FindProperty(std::string_view name);

// Solid draws follow this order, so the terrain is shaded only where nothing stands on it.
enum class ShaderSource : uint8_t {
  Surface,
  Effect,
  Water,
  TerrainLayers,
  TerrainTiles,
  TerrainColorMap,
  Depth,
  Count
};

namespace ShaderFeature {
enum : uint16_t {
  Skinned = 1,
  Cutout = 2,
  Cloak = 4,
  Shine = 8,
  Shadowed = 16,
  SeveralLights = 32,
  Backdrop = 64,          // behind everything, and of haze as its vertices tell
  SeveralTextures = 128,  // each object says which of them is its main one
  GivesWay = 256,         // to the body that the camera follows, when it stands before that
  Count = 512
};
}

struct TextureSlot {
  enum Kind : uint8_t {
    Image,   // follows the texture quality
    Map,     // spans a terrain or holds numbers: always read at its full size
    Layers,  // squares stacked from top to bottom, read as a texture array; follow the texture quality too
  };
  Property property;
  Kind kind = Image;
};

using ShaderValues = std::array<Vec4, 2>;

struct ShaderRole {
  static constexpr int kMostTextures = 8;

  std::string_view name;
  ShaderSource source = ShaderSource::Surface;
  uint64_t listed = 0;                                // a bit for each property
  std::span<const TextureSlot> textures;              // the program's texture0, texture1 and so on
  ShaderValues (*values)(const Material&) = nullptr;  // the program's values[]
  unsigned features = 0;
  bool blended = false;
  bool depthWrite = true;
  bool bothSides = false;
  bool cutoutByKeyword = false;
  bool additive = false;
  bool givesWay = false;  // as the land and what stands on it; blended light never does

  bool Lists(Property p) const { return listed >> uint64_t(p) & 1; }
};

const ShaderRole* FindShader(std::string_view name);  // none when unknown
const ShaderRole& UnknownShader();                    // for all other names

}  // namespace engine
