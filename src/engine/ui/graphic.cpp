/*
 * Turns images into quads and triangles and hands them to the painter, which supplies the
 * element's rectangle. Image::Draw takes the first way that fits: sliced, plain, a sector, or a
 * quad cut from the left. Positions and texture shares are worked out side by side, so a piece of
 * the box always shows the matching piece of the picture. Without a sprite the texture is null and
 * the same paths draw a plain box.
 */
#include "engine/ui/graphic.h"

#include "engine/base/log.h"
#include "engine/gpu/texture.h"
#include "engine/scene/node.h"
#include "engine/ui/painter.h"

namespace engine {

namespace {

// The part of a texture in shares of its texture.
Rect UvOf(const Sprite& sprite) {
  // A part 64 pixels wide, starting at 128 in a texture of 256, gets position 0.5 and size 0.25.
  Vec2 texture(sprite.texture->Width(), sprite.texture->Height());
  return {sprite.rect.pos / texture, sprite.rect.size / texture};
}

// As large as the texture's shape allows, resting on the element's pivot.
Rect WithAspect(Rect box, Vec2 imageSize, Vec2 pivot) {
  if (imageSize.x <= 0 || imageSize.y <= 0) return box;
  // A square image in a box of 200 by 100 becomes 100 by 100. The 100 left over is shared out by
  // the pivot: at 0.5, half lies on the left.
  Vec2 fitted = imageSize * std::min(box.size.x / imageSize.x, box.size.y / imageSize.y);
  return {box.pos + (box.size - fitted) * pivot, fitted};
}

// Counter-clockwise from the top, as triangles around the middle.
void DrawSector(UiPainter& p, const Texture* texture, const Rect& box, const Rect& uv, float share) {
  // The sector is split at the box's corners, since a triangle reaching across one would cut it
  // off. A share of 0.5 gives three triangles, ending at 0.125, 0.375 and 0.5.
  constexpr float kCorners[] = {0.125f, 0.375f, 0.625f, 0.875f, 1};
  auto at = [&](float turn) {  // where a hand at that angle meets the edge
    float angle = turn * 2 * float(M_PI);
    Vec2 dir(-std::sin(angle), std::cos(angle));
    // Dividing by the longer side pushes the direction out to the edge of a square: a turn of
    // 0.125 gives (-1, 1), the top left corner.
    Vec2 edge = dir / std::max(std::abs(dir.x), std::abs(dir.y)) * 0.5f + 0.5f;
    return UiQuads::Vertex{box.pos + box.size * edge, uv.pos + uv.size * edge};
  };
  float from = 0;
  for (float corner : kCorners) {
    float to = std::min(corner, share);
    if (to <= from) break;
    p.Piece(texture, std::array{UiQuads::Vertex{box.Center(), uv.Center()}, at(from), at(to)});
    from = to;
  }
}

}  // namespace

Graphic::Graphic() : UiPart(kSlot) {
  // The cast relies on this slot holding nothing but graphics.
  auto* other = static_cast<Graphic*>(Next());
  if (other && other->Listed()) LogWarning("[Ui] \"{}\" has two graphics: only the newer one is drawn", node().Name());
}

void Graphic::DrawRim(UiPainter& p, const Outline& outline) {
  // The offset is mirrored to all four diagonals, so its signs don't matter.
  for (Vec2 side : {Vec2(1, 1), Vec2(1, -1), Vec2(-1, 1), Vec2(-1, -1)}) p.Again(*this, side * outline.offset);
}

void Image::Draw(UiPainter& p) {
  const Sprite* shown = _pressed ? _pressed.get() : sprite.get();
  const Texture* texture = shown ? shown->texture.get() : nullptr;
  Rect box = p.Place().local, uv = texture ? UvOf(*shown) : Rect{{0, 0}, {1, 1}};
  // Leaves before keepAspect is looked at, which therefore has no effect on sliced images with a
  // border.
  if (texture && kind == Kind::Sliced && shown->border != Vec4(0)) return DrawSliced(p, *shown, uv);
  if (texture && keepAspect) box = WithAspect(box, shown->rect.size, node().rect->Pivot());
  if (kind != Kind::Filled) return p.Textured(texture, box, uv);
  float share = glm::clamp(fill, 0.f, 1.f);
  if (fillFrom == FillFrom::Around && share < 1) return DrawSector(p, texture, box, uv, share);
  if (fillFrom == FillFrom::Left) {
    // Box and texture part shrink alike, so the picture is cut off and not squeezed.
    box.size.x *= share;
    uv.size.x *= share;
  }
  p.Textured(texture, box, uv);
}

// The corners keep their size, unless the element is smaller than both together.
void Image::DrawSliced(UiPainter& p, const Sprite& s, const Rect& uv) {
  const Rect& box = p.Place().local;
  Vec2 low(s.border.x, s.border.y), high(s.border.z, s.border.w), texel = uv.size / glm::max(s.rect.size, Vec2(1));
  // Units per border pixel. With borders of 20 and 20 and 2 pixels per unit, a box 100 wide gives
  // 0.5, so corners of 10 units; a box 10 wide gives 0.25, and two corners of 5 just fill it. The
  // texture offsets don't use this factor, so small corners are scaled down whole.
  Vec2 fit = glm::min(box.size * s.pixelsPerUnit / glm::max(low + high, Vec2(1e-3f)), Vec2(1)) / s.pixelsPerUnit;
  p.Sliced(*s.texture, {{{box.pos, uv.pos},
                         {box.pos + low * fit, uv.pos + low * texel},
                         {box.Max() - high * fit, uv.Max() - high * texel},
                         {box.Max(), uv.Max()}}});
}

void TexImage::Draw(UiPainter& p) {
  if (round) p.CutRound();
  p.Textured(texture.get(), p.Place().local, uv);
}

void Graphic::Fields(FieldList& f) { f("color", &Graphic::color)("hit", &Graphic::hit); }

void Image::Fields(FieldList& f) {
  // Called by hand, as static functions don't chain: otherwise colour and hit would be missing.
  Graphic::Fields(f);
  f("sprite", &Image::sprite)("keepAspect", &Image::keepAspect)("fill", &Image::fill);
  f.Enum("kind", &Image::kind, {"simple", "sliced", "filled"}).Enum("fillFrom", &Image::fillFrom, {"left", "around"});
}

void TexImage::Fields(FieldList& f) {
  Graphic::Fields(f);
  f("texture", &TexImage::texture)("uv", &TexImage::uv)("round", &TexImage::round);
}

void Outline::Fields(FieldList& f) {
  f("color", &Outline::color)("offset", &Outline::offset)("followAlpha", &Outline::followAlpha);
}

}  // namespace engine
