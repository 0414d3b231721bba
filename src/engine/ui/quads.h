// UiQuads: the frame's vertices, cut to what may be seen. Positions are pixels from the bottom left.
#pragma once
#include "engine/ui/rect.h"

namespace engine {

class Texture;

// Where a quad's colours come from: textures that go on beyond their edges or not, and which of the batch's that is;
// else one channel of the glyph atlas.
constexpr uint32_t kRepeated = 0, kWhole = 1, kNumber = 1 << 8, kTarget = 1 << 16, kLetters = 0xFF;

struct UiVertex {
  int16_t x, y;            // quarters of a pixel
  int16_t roundX, roundY;  // place in the ellipse that cuts it off: 32767 = its rim
  uint32_t color;
  uint32_t channel;
  Vec2 uv;
};

// Quads that are drawn together. Letters and plain boxes need none of the textures.
struct UiBatch {
  static constexpr size_t kMostTextures = 8;
  size_t first = 0, count = 0;
  std::array<const Texture*, kMostTextures> textures{};
  size_t textureCount = 0;
};

// What may be seen: the inside of a rectangle and, when round, of an ellipse.
struct UiClip {
  Vec2 min, max;
  bool round = false;
  Plane circle{};  // the unit circle, on the screen
  bool Contains(Vec2 p) const {
    return p.x >= min.x && p.y >= min.y && p.x < max.x && p.y < max.y && (!round || InCircle(p));
  }
  bool InCircle(Vec2 p) const;
};

// A letter's texture in the glyph atlas; or, without a place there, the line under a letter.
struct UiLetter {
  int32_t x;                 // from its line's start, in quarters of a pixel
  int16_t y, width, height;  // y: of its lower edge, from the baseline
  int16_t u, v;
  uint16_t tint;  // 0 the text's colour, else one of its others
};

struct UiLetterLine {
  uint32_t first, last;  // letters
  Vec2 start;            // of the baseline, from the text's upper left
  Rect ink;              // around the letters, from the start
};

class UiQuads {
 public:
  struct Vertex {
    Vec2 pos, uv;
  };
  struct Ink {
    const Texture* texture;  // none: the glyph atlas
    uint32_t color, channel;
    const UiClip* clip;
  };

  void Clear();
  void AddBox(Ink, Vertex min, Vertex max);
  void AddPolygon(Ink, std::span<const Vertex> convex);
  void AddLetters(std::span<const UiLetter>, const UiLetterLine&, Vec2 start, std::span<const uint32_t> colors,
                  const UiClip&);

  std::span<const UiVertex> Vertices() const { return {_vertices.get(), _count * 4}; }
  std::span<const UiBatch> Batches() const { return _batches; }

 private:
  UiVertex* Room(size_t quads);
  void Number(Ink&);

  std::unique_ptr<UiVertex[]> _vertices;
  size_t _count = 0, _room = 0;
  std::vector<UiBatch> _batches;
};

// To the next whole number; far outside the screen all places are alike.
inline int Round(float v) { return int(std::min(std::max(-32000.f, v), 32000.f) + 32768.5f) - 32768; }
inline float Snap(float v) { return float(Round(v)); }
inline Vec2 Snap(Vec2 v) { return {Snap(v.x), Snap(v.y)}; }
uint32_t Pack(const Color&);

}  // namespace engine
