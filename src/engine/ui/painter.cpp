/*
 * Turns the running canvases into quads for drawing and into a list of areas that can be hit.
 * Paint puts the canvases in order; PaintCanvas, Walk and Visit go down each tree and hand on an
 * Area with the place, the clip, the fading and whether hits count. Show sets _place, _clip,
 * _color and _white for one graphic and lets it draw itself, and Textured, Sliced, Piece and
 * Letters read them, so these are meant to be called from within its Draw.
 */
#include "engine/ui/painter.h"

#include "engine/base/clock.h"
#include "engine/platform/device.h"
#include "engine/scene/node.h"
#include "engine/ui/glyph_atlas.h"

namespace engine {

namespace {

bool Running(const UiPart* part) { return part && part->Running(); }
// The white spot of the glyph atlas. What has no texture is drawn with it, in the same way as
// letters.
Vec2 White() { return Vec2(GlyphAtlas::kWhite * GlyphAtlas::Get().Texel()); }

}  // namespace

// Back in the unit square of the graphic the test is the same however it is turned. The far edges
// don't belong to it, so of two that touch only one is hit.
bool UiHit::Contains(Vec2 pixels) const {
  Vec2 p = square.Back(pixels);
  return p.x >= 0 && p.y >= 0 && p.x < 1 && p.y < 1 && clip->Contains(pixels);
}

UiPainter& UiPainter::Get() {
  // Not deleted, so it can still be used while other statics are destroyed at the end.
  static auto& painter = *new UiPainter;
  return painter;
}

void UiPainter::Paint() {
  static std::vector<Canvas*> layers;
  layers.clear();
  All<Canvas>([](Canvas& c) {
    // An inner canvas without an order of its own is painted by Walk as part of the tree around
    // it.
    if (c.Running() && (c.IsRoot() || (c.ownOrder && c.Root()->Running()))) layers.push_back(&c);
  });
  std::ranges::sort(layers,
                    [](auto* a, auto* b) { return std::pair(a->order, a->_shown) < std::pair(b->order, b->_shown); });
  for (int round = 0; round < 2; ++round) {  // once more when the glyph atlas ran full and started anew
    // Quads made before the atlas started anew point to letters that are no longer there, so all
    // is collected again. After the second round it stops in any case.
    uint32_t version = GlyphAtlas::Get().Version();
    _quads.Clear();
    _hits.clear();
    _clips.clear();
    // The first clip is the whole screen, and each canvas begins with it. Areas and hits keep
    // pointers into this list, so its elements must stay where they are while it grows.
    _clips.push_back({Vec2(0), Device::ScreenSize()});
    for (Canvas* canvas : layers) PaintCanvas(*canvas);
    if (version == GlyphAtlas::Get().Version()) break;
  }
}

// An inner canvas takes over the fading of the groups around it, but not their clips: it lies above them.
void UiPainter::PaintCanvas(Canvas& canvas) {
  Area area{canvas.node().rect->Place(), &_clips.front()};
  // Starts at the parent, as Visit deals with a group on the canvas itself. Two groups of 0.5 and
  // 0.8 give 0.4. One with ignoreAbove still counts, but ends the search.
  for (Node* n = canvas.node().Parent(); n; n = n->Parent()) {
    auto* group = n->rect ? n->rect->Part<CanvasGroup>() : nullptr;
    if (!Running(group)) continue;
    area.alpha *= group->alpha;
    area.hits &= group->blocksHits;
    if (group->ignoreAbove) break;
  }
  Visit(canvas.node(), area);
}

// An inactive node hides all below it. One without a rect passes on its parent's area unchanged.
void UiPainter::Walk(Node& node, const Area& above) {
  if (!node.Active()) return;
  if (!node.rect) {
    for (Node* child : node.Children()) Walk(*child, above);
    return;
  }
  auto* canvas = static_cast<Canvas*>(node.rect->_parts[UiPart::kCanvas]);
  if (Running(canvas) && canvas->ownOrder) return;  // painted in its turn
  // A copy for this node: what Visit changes in it reaches the children but not the siblings.
  Area area{node.rect->PlaceIn(above.place), above.clip, above.alpha, above.hits};
  Visit(node, area);
}

// The group and the clip are applied before the graphic, so they hold for the node's own graphic
// too. The children come after it and thus lie above it, the later ones above the earlier.
void UiPainter::Visit(Node& node, Area& area) {
  const auto& parts = node.rect->_parts;
  if (auto* canvas = static_cast<Canvas*>(parts[UiPart::kCanvas]); Running(canvas)) area.hits &= canvas->takesHits;
  if (auto* group = static_cast<CanvasGroup*>(parts[UiPart::kGroup]); Running(group)) {
    // Under 0.5 a group of 0.8 gives 0.4, with ignoreAbove 0.8. Such a group also sets aside what
    // was said about hits above it.
    area.alpha = group->alpha * (group->ignoreAbove ? 1 : area.alpha);
    area.hits = group->blocksHits && (group->ignoreAbove || area.hits);
  }
  if (auto* clip = static_cast<ClipRect*>(parts[UiPart::kClip]); Running(clip)) {
    area.clip = Narrow(*area.clip, area.place, clip->round);
    // Nothing of the subtree could be seen, so it is neither drawn nor entered for hits.
    if (area.clip->min.x >= area.clip->max.x || area.clip->min.y >= area.clip->max.y) return;
  }
  if (auto* graphic = static_cast<Graphic*>(parts[UiPart::kGraphic]); Running(graphic)) Show(*graphic, area);
  for (Node* child : node.Children()) Walk(*child, area);
}

void UiPainter::Show(Graphic& graphic, const Area& area) {
  const Rect& local = area.place.local;
  const Plane& p = area.place.toScreen;
  if (p.Flat()) return;
  if (graphic.hit && area.hits && local.size.x > 0 && local.size.y > 0) {
    // Before the test of the alpha: a graphic that can't be seen still takes hits.
    _hits.push_back({graphic, {p.x * local.size.x, p.y * local.size.y, p(local.pos)}, area.clip});
    // The time starts anew if the graphic was missing in the frame before: last entered in frame
    // 98 and now in 100, it does; in 99, it goes on. A second round in the same frame changes
    // nothing.
    if (std::exchange(graphic._lastHit, Clock::Frame()) < Clock::Frame() - 1) graphic._hitSince = Clock::Real();
  }
  constexpr float kUnseen = 1.f / 512;
  const Color &own = graphic.color, &tint = graphic._tint;
  // The tint and the fading without the graphic's own colour, for letters that bring a colour of
  // their own.
  _white = {tint.r, tint.g, tint.b, own.a * tint.a * area.alpha};
  if (_white.a < kUnseen) return;
  _place = area.place;
  _clip = area.clip;
  // The rims are drawn first and so lie under the graphic. Without followAlpha a rim fades with
  // the groups but not with the graphic; yet when the graphic is too faint to be drawn, its rims
  // are left out too.
  for (auto* part = graphic.node().rect->_parts[UiPart::kOutline]; part; part = part->_next) {
    auto& outline = static_cast<Outline&>(*part);
    if (!outline.Running()) continue;
    _color = outline.color;
    _color.a *= outline.followAlpha ? _white.a : area.alpha;
    graphic.DrawRim(*this, outline);
  }
  _color = {own.r * tint.r, own.g * tint.g, own.b * tint.b, _white.a};
  graphic.Draw(*this);
}

const UiClip* UiPainter::Narrow(const UiClip& outer, const UiPlace& place, bool round) {
  const Plane& p = place.toScreen;
  // Half of each side as a vector in pixels. The sum of their absolute values reaches to the edge
  // of the upright box around: a square of 100 turned by 45 degrees has a reach of about 70.7 each
  // way.
  Vec2 half = place.local.size * 0.5f, x = p.x * half.x, y = p.y * half.y, center = p(place.local.Center());
  Vec2 reach = glm::abs(x) + glm::abs(y);  // of the box around it, when it is turned
  // Begins as a copy, so a plain clip inside a round one keeps the circle.
  UiClip clip = outer;
  clip.min = glm::max(outer.min, Snap(center - reach));
  clip.max = glm::min(outer.max, Snap(center + reach));
  if (round) {
    clip.round = true;
    clip.circle = {x, y, center};
  }
  return &_clips.emplace_back(clip);
}

// Holds for the rest of this drawing: Show sets the clip anew for the next graphic, and Again puts
// back the earlier one.
void UiPainter::CutRound() { _clip = Narrow(*_clip, _place, true); }

// Draws the graphic once more, moved by an offset in its own units, in whatever _color is set. The
// place and the clip are put back, since Draw may have narrowed the clip through CutRound.
void UiPainter::Again(Graphic& graphic, Vec2 offset) {
  UiPlace place = _place;
  const UiClip* clip = _clip;
  _place.toScreen.at = _place.toScreen(offset);
  graphic.Draw(*this);
  _place = place;
  _clip = clip;
}

UiQuads::Ink UiPainter::InkFor(const Texture* texture, Vec2 uvMin, Vec2 uvMax) const {
  // Coordinates beyond 0 to 1 mean that the texture is repeated, which needs another kind of ink.
  bool whole =
      std::min({uvMin.x, uvMin.y, uvMax.x, uvMax.y}) >= 0 && std::max({uvMin.x, uvMin.y, uvMax.x, uvMax.y}) <= 1;
  if (!texture) return {nullptr, Pack(_color), kLetters, _clip};
  return {texture, Pack(_color), (whole ? kWhole : kRepeated) | (texture->IsTarget() ? kTarget : 0), _clip};
}

// Edges come to lie between pixels: sharp, and without gaps between neighbours. Nothing becomes thinner than a pixel.
void UiPainter::Textured(const Texture* texture, const Rect& at, const Rect& uv) {
  if (at.size.x <= 0 || at.size.y <= 0) return;
  const Plane& p = _place.toScreen;
  Vec2 uvMin = texture ? uv.pos : White(), uvMax = texture ? uv.Max() : White();
  // Turned boxes go out as four corners, and their edges are not moved onto pixel borders.
  if (!p.Straight()) {
    Vec2 a = at.pos, b = at.Max();
    return Piece(texture,
                 std::array<UiQuads::Vertex, 4>{
                     {{a, uvMin}, {{a.x, b.y}, {uvMin.x, uvMax.y}}, {b, uvMax}, {{b.x, a.y}, {uvMax.x, uvMin.y}}}});
  }
  Vec2 min = p(at.pos), max = p(at.Max());
  for (int i : {0, 1}) {
    // A mirrored box is put in order, and its texture coordinates change places too, so the
    // picture stays mirrored.
    if (min[i] > max[i]) {
      std::swap(min[i], max[i]);
      std::swap(uvMin[i], uvMax[i]);
    }
    min[i] = Snap(min[i]);
    // If both edges come to lie at 10, the box goes from 10 to 11.
    max[i] = std::max(Snap(max[i]), min[i] + 1);
  }
  _quads.AddBox(InkFor(texture, uvMin, uvMax), {min, uvMin}, {max, uvMax});
}

// The four steps are the grid lines in both directions: a corner takes its x from one step and its
// y from another, which makes nine boxes.
void UiPainter::Sliced(const Texture& texture, const std::array<UiQuads::Vertex, 4>& steps) {
  auto ink = InkFor(&texture, steps[0].uv, steps[3].uv);
  bool straight = _place.toScreen.Straight() && _place.toScreen.x.x > 0 && _place.toScreen.y.y > 0;
  std::array<UiQuads::Vertex, 4> s = steps;
  // Each line is moved to the pixels once, so neighbouring boxes share it and no gap opens.
  // Otherwise the steps stay in local units, and Textured brings each box to the screen.
  if (straight)
    for (auto& step : s) step.pos = Snap(_place.toScreen(step.pos));
  for (size_t y = 0; y < 3; ++y)
    for (size_t x = 0; x < 3; ++x) {
      UiQuads::Vertex min{{s[x].pos.x, s[y].pos.y}, {s[x].uv.x, s[y].uv.y}};
      UiQuads::Vertex max{{s[x + 1].pos.x, s[y + 1].pos.y}, {s[x + 1].uv.x, s[y + 1].uv.y}};
      if (straight)
        _quads.AddBox(ink, min, max);
      else
        Textured(&texture, {min.pos, max.pos - min.pos}, {min.uv, max.uv - min.uv});
    }
}

// Takes one to eight corners in local units; any beyond the eighth are dropped. Corner n / 2 lies
// opposite the first in a box, so the two show whether the texture is repeated.
void UiPainter::Piece(const Texture* texture, std::span<const UiQuads::Vertex> convex) {
  std::array<UiQuads::Vertex, 8> onScreen;
  size_t n = std::min(convex.size(), onScreen.size());
  for (size_t i = 0; i < n; ++i) onScreen[i] = {_place.toScreen(convex[i].pos), texture ? convex[i].uv : White()};
  _quads.AddPolygon(InkFor(texture, convex[0].uv, convex[n / 2].uv), std::span(onScreen).first(n));
}

// `scale` pixels a unit is what the letters were drawn for. At another scale, or turned, they are stretched.
void UiPainter::Letters(std::span<const UiLetter> letters, std::span<const UiLetterLine> lines,
                        std::span<const Color> tints, float scale) {
  // Place 0 is the graphic's own colour, and the given tints follow from 1; a letter's tint is a
  // place in this list. They are multiplied by _white, so they fade along but don't mix with the
  // graphic's colour.
  _tints.assign(1, Pack(_color));
  for (const Color& tint : tints) _tints.push_back(Pack(tint * _white));
  const Rect& local = _place.local;
  Vec2 corner(local.pos.x, local.Max().y);
  const Plane& p = _place.toScreen;
  // Only at exactly this scale does a letter's pixel fall on one of the screen.
  if (p.Straight() && p.x.x == scale && p.y.y == scale) {
    Vec2 start = p(corner);
    for (const UiLetterLine& line : lines) _quads.AddLetters(letters, line, start + line.start, _tints, *_clip);
    return;
  }
  // Turns the pixels the letters were laid out in back into local units, which p then brings to
  // the screen.
  float unit = 1 / scale, texel = GlyphAtlas::Get().Texel();
  for (const UiLetterLine& line : lines)
    for (const UiLetter& l : letters.subspan(line.first, line.last - line.first)) {
      // An entry without a place in the atlas is a plain bar, filled from the white spot.
      bool under = !l.u && !l.v;
      // x is in quarters of a pixel: 10 means 2.5 pixels, at a scale of 2 that is 1.25 units.
      Vec2 a = corner + (line.start + Vec2(float(l.x) / 4, l.y)) * unit, b = a + Vec2(l.width, l.height) * unit;
      Vec2 u0 = Vec2(l.u, l.v) * texel, u1 = u0 + Vec2(l.width, l.height) * texel;
      if (under) u0 = u1 = White();
      std::array<UiQuads::Vertex, 4> c{
          {{p(a), u0}, {p({a.x, b.y}), {u0.x, u1.y}}, {p(b), u1}, {p({b.x, a.y}), {u1.x, u0.y}}}};
      _quads.AddPolygon({nullptr, _tints[l.tint], kLetters, _clip}, c);
    }
}

}  // namespace engine
