/*
 * Frames panels and finds the pictures for windows built in code. DrawFrame and BindStretchFrame
 * both prefer the kit's sprite; without it the first places pieces for a fixed size, and the
 * second anchors them to the panel's sides under a host named "StretchFrame". Anchored pieces
 * follow the panel by themselves, but the number of pattern repeats doesn't, so
 * RefreshStretchFrame has to run after a resize. Slot and button pictures come from the skin
 * folder, with painted ones as the fallback.
 */
#include "ui/screens/inventory/desktop_frame.h"

#include "engine/assets/assets.h"
#include "ui/core/kit/panel.h"
#include "ui/core/safe_area.h"

namespace QelDesktopInventory {
namespace {

constexpr std::string_view kStretchFrame = "StretchFrame";
constexpr float kBand = 8;     // its thickness
constexpr float kRepeat = 24;  // the length of its pattern
constexpr float kCorner = 14;
constexpr Color kInnerLine{0.78f, 0.62f, 0.3f};

struct Side {
  const char* bar;
  const char* line;
  const char* fixedLine;
  Vec2 min, max;  // anchors

  bool Vertical() const { return min.x == max.x; }
  // The middle of the anchors, which lies on the side itself: (0.5, 1) for the top and (0, 0.5)
  // for the left.
  Vec2 Pivot() const { return (min + max) / 2.f; }
};
constexpr Side kSides[] = {
    {"SFTop", "SFInT", "FrameInT", {0, 1}, {1, 1}},
    {"SFBot", "SFInB", "FrameInB", {0, 0}, {1, 0}},
    {"SFLeft", "SFInL", "FrameInL", {0, 0}, {0, 1}},
    {"SFRight", "SFInR", "FrameInR", {1, 0}, {1, 1}},
};
constexpr Vec2 kCorners[] = {{0, 1}, {1, 1}, {0, 0}, {1, 0}};

template <class T>
T& AddPiece(Node& parent, std::string_view name, const Place& place) {
  auto& piece = Node::Create(name, &parent).Add<T>();
  place.Put(*piece.node().rect);
  piece.hit = false;
  return piece;
}

Node& AddHost(Node& panel) {
  Node& host = Node::Create(kStretchFrame, &panel);
  host.Add<UiRect>().Stretch();
  // The frame must not be given a place of its own by a layout on the panel. Index 0 then puts it
  // behind the panel's content.
  host.Add<LayoutItem>().ignore = true;
  host.SetIndex(0);
  return host;
}

std::shared_ptr<Sprite> KitFrame() {
  return LoadAsset<Sprite>(fmt::format("{}#{}", look::kSprites, look::kWindow.sprite));
}

void AddKitFrame(Node& panel) {
  auto& image = AddHost(panel).Add<Image>();
  image.sprite = KitFrame();
  // A sliced sprite stretches with its panel and has no bars, so RefreshStretchFrame finds nothing
  // to change in it.
  image.kind = Image::Kind::Sliced;
  image.hit = false;
}

Rect Tiled(const Side& side, float repeats) { return {.size = side.Vertical() ? Vec2(1, repeats) : Vec2(repeats, 1)}; }

TexImage& AddBar(Node& parent, std::string_view name, const Side& side, const Place& place) {
  auto& bar = AddPiece<TexImage>(parent, name, place);
  bar.texture = side.Vertical() ? EdgeV() : EdgeH();
  return bar;
}

void AddLine(Node& parent, std::string_view name, const Side& side) {
  // Points from the side to the middle of the panel: the top's pivot (0.5, 1) gives (0, -1), so
  // its line lies 8 below the edge. The negative size shortens the line by 8 at both ends, where
  // the neighbouring bands run.
  const Vec2 inwards = Vec2(1) - 2.f * side.Pivot();
  const Vec2 size = side.Vertical() ? Vec2(1, -2 * kBand) : Vec2(-2 * kBand, 1);
  AddPiece<Image>(parent, name, {side.min, side.max, side.Pivot(), inwards * kBand, size}).color = kInnerLine;
}

// `mirror` is 1 along the axes on which the picture is turned over.
void AddCorner(Node& parent, std::string_view name, const Place& place, Vec2 mirror) {
  auto& corner = AddPiece<TexImage>(parent, name, place);
  corner.texture = CornerTex();
  // On a mirrored axis the picture is read from 1 with size -1, which is backwards; on the other
  // it is read from 0 to 1.
  corner.uv = {.pos = mirror, .size = Vec2(1) - 2.f * mirror};
}

// A piece against a side or a corner of a panel that has this size.
Place Against(Vec2 where, Vec2 panel, Vec2 size) {
  // Anchors count upwards but At counts from the top, hence 1 - where.y. A 14 by 14 piece at {1,
  // 0} of a 400 by 300 panel lands at (386, 286).
  return At(where.x * (panel.x - size.x), (1 - where.y) * (panel.y - size.y), size.x, size.y);
}

void PatternFrame(Node& panel, Vec2 size) {
  for (const Side& side : kSides) {
    const Vec2 band = side.Vertical() ? Vec2(kBand, size.y) : Vec2(size.x, kBand);
    const float length = side.Vertical() ? size.y : size.x;
    // A bar 240 long shows the pattern 10 times. One shorter than 24 still shows it once,
    // squeezed.
    AddBar(panel, "FrameEdge", side, Against(side.Pivot(), size, band)).uv =
        Tiled(side, std::max(length / kRepeat, 1.f));
  }
  for (Vec2 corner : kCorners)
    AddCorner(panel, "FrameCorner", Against(corner, size, Vec2(kCorner)), {corner.x, 1 - corner.y});
  for (const Side& side : kSides) AddLine(panel, side.fixedLine, side);
}

void StretchFrame(Node& panel) {
  Node& host = AddHost(panel);
  for (const Side& side : kSides) {
    const Vec2 band = side.Vertical() ? Vec2(kBand, 0) : Vec2(0, kBand);
    AddBar(host, side.bar, side, {side.min, side.max, side.Pivot(), {0, 0}, band});
  }
  for (const Side& side : kSides) AddLine(host, side.line, side);
  for (int i = 0; Vec2 corner : kCorners)
    AddCorner(host, fmt::format("SFC{}", i++), Pinned(corner, {0, 0}, kCorner, kCorner), corner);
  // The bars have no repeats of their own until this call, which finds the new host by its name.
  RefreshStretchFrame(panel);
}

Art SkinOr(std::string_view name, Art (*paint)()) {
  const Art art = SkinArt(name);
  // The painter runs only if the skin lacks the picture.
  return art ? art : paint();
}

}  // namespace

void DrawFrame(Node& panel, float width, float height) {
  if (KitFrame())
    AddKitFrame(panel);
  else
    PatternFrame(panel, {width, height});
}

void BindStretchFrame(Node& panel) {
  // A host of this name means that the panel is framed. DrawFrame leaves one too when it uses the
  // kit's sprite.
  if (QelSafeArea::Find(panel, kStretchFrame)) return;
  if (KitFrame())
    AddKitFrame(panel);
  else
    StretchFrame(panel);
}

void RefreshStretchFrame(Node& panel) {
  const auto host = QelSafeArea::Find(panel, kStretchFrame);
  if (!host || !panel.rect) return;
  // A panel without a size yet counts as 1 by 1. At 480 by 240 the repeats are (20, 10): 20 for
  // the top and bottom, 10 for the left and right.
  const Vec2 repeats = glm::max(panel.rect->Local().size, Vec2(1)) / kRepeat;
  for (const Side& side : kSides) {
    const auto bar = host->Child(side.bar);
    if (const auto image = bar ? bar->Get<TexImage>() : nullptr)
      image->uv = Tiled(side, side.Vertical() ? repeats.y : repeats.x);
  }
}

Art LoadTex(std::string_view path) {
  if (Art texture = BuiltIn().Find<Texture>(path)) return texture;
  const auto sprite = BuiltIn().Find<Sprite>(path);
  return sprite ? sprite->texture : nullptr;
}

Art SkinArt(std::string_view name) { return LoadTex(fmt::format("UI/InventorySkin/{}", name)); }

Art SlotBagArt() { return SkinOr("slot_bag", BagFrame); }

Skin LoadSkin() {
  return {.Frame = SkinArt("frame"),
          .Equip = SkinOr("slot_equip", EquipFrame),
          .Bag = SlotBagArt(),
          .Trash = SkinOr("slot_trash", TrashArt),
          .Arrow = SkinOr("btn_arrow", ArrowButton),
          .Chest = SkinOr("btn_chest", ChestButton),
          .Arrange = SkinOr("btn_arrange", ArrangeButton),
          .Close = SkinOr("btn_close", CloseButton)};
}

}  // namespace QelDesktopInventory
