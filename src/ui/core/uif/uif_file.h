// What a layout file holds: a tree of elements on a design screen of 1024 x 768, its origin in the upper left, y
// pointing down.
#pragma once
#include "engine/base/math.h"
#include "kit/engine.h"

// Places are absolute on the design screen, not relative to the parent.
struct QelUifRegion {
  int32_t left = 0, top = 0, right = 0, bottom = 0, width = 0, height = 0;

  // Given, or else from edge to edge.
  Vec2 Size() const { return {Length(width, left, right), Length(height, top, bottom)}; }

 private:
  static float Length(int32_t given, int32_t from, int32_t to) {
    return given >= 1 ? float(given) : std::max(float(to) - float(from), 0.f);
  }
};

struct QelUifNode {
  std::string type, id;
  std::optional<QelUifRegion> region;
  int32_t style = 0;     // alignment of a "string"
  int32_t reserved = 0;  // of a button's images: which state they show; of a bar's: the filling
  std::string tooltip, texture;
  std::vector<float> uv;  // left, top, right, bottom; 0 to 1 from the texture's upper left
  float animFrame = 0;
  std::string text, font;
  int32_t fontHeight = 0, fontFlags = 0;  // flag 1: bold
  int64_t color = 0;                      // see QelUifColor
  std::vector<int32_t> clickRegion;
  std::vector<QelUifNode> children;  // later ones are drawn over earlier ones
};

struct QelUifFile {
  std::string source;
  int32_t formatVersion = 0;
  std::optional<QelUifNode> root;
};

namespace QelUifColor {

// From 0xAARRGGBB; no alpha at all means opaque.
constexpr Color FromD3d(int64_t argb) {
  int alpha = int(argb >> 24 & 255);
  return Rgb(uint32_t(argb), alpha ? float(alpha) / 255 : 1);
}

}  // namespace QelUifColor
