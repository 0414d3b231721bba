// The shaders that content and code can name: what each lists and how it draws.
#pragma once
#include "engine/gpu/gpu.h"

namespace engine {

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
  // Ground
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

enum class ShaderSource : uint8_t { Surface, Effect, Ground };

struct ShaderRole {
  std::string_view name;
  ShaderSource source;
  uint64_t listed;  // a bit for each property
  bool blended = false, depthWrite = true, bothSides = false, cutoutByKeyword = false, additive = false;

  bool Lists(Property p) const { return listed >> uint64_t(p) & 1; }
};

const ShaderRole* FindShader(std::string_view name);  // none when unknown
const ShaderRole& ErrorShader();                      // plain magenta

}  // namespace engine
