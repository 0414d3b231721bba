/*
 * Turns boxes, polygons and letters into quads of four vertices, cut to the clip's rectangle; of a
 * round clip the vertices only carry their place in the ellipse. A shape is cut first, then gets
 * its texture's number in the last batch, which may begin a new one, and only then takes room,
 * because Room counts quads to the last batch. Letters have no texture and join whichever batch is
 * last.
 */
#include "engine/ui/quads.h"

#include "engine/ui/glyph_atlas.h"

namespace engine {

namespace {

int16_t Quarters(float pixels) { return int16_t(Round(pixels * 4)); }

UiVertex MakeVertex(const UiQuads::Ink& ink, const UiQuads::Vertex& c) {
  UiVertex v{Quarters(c.pos.x), Quarters(c.pos.y), 0, 0, ink.color, ink.channel, c.uv};
  if (ink.clip->round) {
    // Anything beyond 1 would overflow the 16 bits once multiplied.
    Vec2 p = glm::clamp(ink.clip->circle.Back(c.pos), Vec2(-1), Vec2(1)) * 32767.f;
    v.roundX = int16_t(p.x);
    v.roundY = int16_t(p.y);
  }
  return v;
}

// Keeps the part of a convex polygon on one side of an edge of the clip: where sign * position reaches the limit.
void CutSide(std::vector<UiQuads::Vertex>& polygon, int axis, float sign, float limit) {
  static std::vector<UiQuads::Vertex> kept;
  kept.clear();
  for (size_t i = 0; i < polygon.size(); ++i) {
    const auto &a = polygon[i], &b = polygon[(i + 1) % polygon.size()];
    float da = a.pos[axis] * sign - limit, db = b.pos[axis] * sign - limit;
    if (da >= 0) kept.push_back(a);
    if ((da >= 0) != (db >= 0)) {
      // The signs differ, so the divisor isn't zero. From 2 to 10 with the limit 4, da = -2 and db
      // = 6 give t = 0.25, which is 4.
      float t = da / (da - db);
      kept.push_back({glm::mix(a.pos, b.pos, t), glm::mix(a.uv, b.uv, t)});
    }
  }
  polygon.swap(kept);
}

}  // namespace

bool UiClip::InCircle(Vec2 p) const {
  p = circle.Back(p);
  return glm::dot(p, p) <= 1;
}

uint32_t Pack(const Color& c) {
  // Without the clamp a channel would spill into its neighbour's byte; 0.5 becomes 128.
  auto byte = [](float v) { return uint32_t(glm::clamp(v, 0.f, 1.f) * 255 + 0.5f); };
  return byte(c.r) | byte(c.g) << 8 | byte(c.b) << 16 | byte(c.a) << 24;
}

void UiQuads::Clear() {
  _count = 0;
  _batches.clear();
}

// The vertices come uninitialised: the caller fills four for each quad, before the next call,
// which may move them all.
UiVertex* UiQuads::Room(size_t quads) {
  if (_count + quads > _room) {
    _room = std::max(_room * 2, _count + quads + 4096);
    auto larger = std::make_unique_for_overwrite<UiVertex[]>(_room * 4);
    std::copy_n(_vertices.get(), _count * 4, larger.get());
    _vertices = std::move(larger);
  }
  if (_batches.empty()) _batches.emplace_back();
  _batches.back().count += quads;
  return &_vertices[std::exchange(_count, _count + quads) * 4];
}

// Finds the texture among those of the last batch. A new one begins when that has no room for it.
void UiQuads::Number(Ink& ink) {
  if (!ink.texture) return;
  if (_batches.empty()) _batches.emplace_back();
  const auto& known = _batches.back();
  auto number = size_t(std::find(known.textures.begin(), known.textures.begin() + known.textureCount, ink.texture) -
                       known.textures.begin());
  // A texture that isn't found gives textureCount, the next free slot, so this means that others
  // hold all eight.
  if (number == UiBatch::kMostTextures) {
    _batches.push_back({.first = _count});
    number = 0;
  }
  UiBatch& batch = _batches.back();
  batch.textures[number] = ink.texture;
  batch.textureCount = std::max(batch.textureCount, number + 1);
  ink.channel |= uint32_t(number) * kNumber;
}

void UiQuads::AddBox(Ink ink, Vertex min, Vertex max) {
  const UiClip& clip = *ink.clip;
  Vec2 from = glm::max(min.pos, clip.min), to = glm::min(max.pos, clip.max);
  if (from.x >= to.x || from.y >= to.y) return;
  if (from != min.pos || to != max.pos) {
    Vec2 step = (max.uv - min.uv) / (max.pos - min.pos);
    // A copy, since max is reckoned from the old min too. A box from 0 to 100 with uv 0 to 1, cut
    // at 25, starts at uv 0.25.
    Vertex whole = min;
    min = {from, whole.uv + (from - whole.pos) * step};
    max = {to, whole.uv + (to - whole.pos) * step};
  }
  Number(ink);
  UiVertex* v = Room(1);
  v[0] = MakeVertex(ink, min);
  v[1] = MakeVertex(ink, {{min.pos.x, max.pos.y}, {min.uv.x, max.uv.y}});
  v[2] = MakeVertex(ink, max);
  v[3] = MakeVertex(ink, {{max.pos.x, min.pos.y}, {max.uv.x, min.uv.y}});
}

void UiQuads::AddPolygon(Ink ink, std::span<const Vertex> convex) {
  static std::vector<Vertex> p;
  p.assign(convex.begin(), convex.end());
  for (int axis : {0, 1}) {
    CutSide(p, axis, 1, ink.clip->min[axis]);
    CutSide(p, axis, -1, -ink.clip->max[axis]);
  }
  if (p.size() < 3) return;
  Number(ink);
  // Five corners give the quads 0 1 2 3 and 0 3 4 4.
  for (size_t i = 1; i + 1 < p.size(); i += 2) {  // a fan of quads; the last may be a triangle
    UiVertex* v = Room(1);
    v[0] = MakeVertex(ink, p[0]);
    for (size_t k = 0; k < 3; ++k) v[k + 1] = MakeVertex(ink, p[std::min(i + k, p.size() - 1)]);
  }
}

void UiQuads::AddLetters(std::span<const UiLetter> letters, const UiLetterLine& line, Vec2 start,
                         std::span<const uint32_t> colors, const UiClip& clip) {
  Vec2 min = start + line.ink.pos, max = start + line.ink.Max();
  if (max.x <= clip.min.x || max.y <= clip.min.y || min.x >= clip.max.x || min.y >= clip.max.y) return;
  // Such a line is written without cutting, so its ink must enclose all its letters. A round clip
  // needs MakeVertex for the place in the ellipse, hence AddBox.
  bool whole = !clip.round && min.x >= clip.min.x && min.y >= clip.min.y && max.x <= clip.max.x && max.y <= clip.max.y;
  float texel = GlyphAtlas::Get().Texel();
  int left = Round(start.x) * 4 + Round((start.x - Snap(start.x)) * 4), base = Round(start.y);
  letters = letters.subspan(line.first, line.last - line.first);
  UiVertex* v = whole ? Room(letters.size()) : nullptr;
  for (const UiLetter& l : letters) {
    // Whole pixels place the quad and the remaining quarters choose the atlas channel: a start of
    // 10.6 gives 42 quarters, pixel 10 and channel 2. The shift rounds down, so this also holds
    // left of the screen.
    int quarters = left + l.x, x = quarters >> 2, y = base + l.y;
    bool under = !l.u && !l.v;
    uint32_t channel = kLetters << (under ? 0 : (quarters & 3) * 8), color = colors[l.tint];
    Vec2 uv0 = Vec2(l.u, l.v) * texel, uv1 = Vec2(l.u + l.width, l.v + l.height) * texel;
    if (under) uv0 = uv1 = Vec2(GlyphAtlas::kWhite * texel);
    if (!whole) {
      AddBox({nullptr, color, channel, &clip}, {Vec2(x, y), uv0}, {Vec2(x + l.width, y + l.height), uv1});
      continue;
    }
    auto x0 = int16_t(x * 4), y0 = int16_t(y * 4), x1 = int16_t((x + l.width) * 4), y1 = int16_t((y + l.height) * 4);
    v[0] = {x0, y0, 0, 0, color, channel, uv0};
    v[1] = {x0, y1, 0, 0, color, channel, {uv0.x, uv1.y}};
    v[2] = {x1, y1, 0, 0, color, channel, uv1};
    v[3] = {x1, y0, 0, 0, color, channel, {uv1.x, uv0.y}};
    v += 4;
  }
}

}  // namespace engine
