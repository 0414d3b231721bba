/*
 * Builds a window from exported pieces: a stacked background, a list with a scrollbar, a text area
 * and two answers. `Build` replaces an older window of the same name and adds the parts in turn
 * under one scaled root. Parts that a screen has to reach are marked with an id and a type, which
 * are separate from their node names.
 */
#include "ui/mobile/export_warp_factory.h"

#include "ui/core/safe_area.h"
#include "ui/core/ui_groups.h"
#include "ui/core/uif/ui_element.h"
#include "ui/mobile/export_art.h"

using namespace ExportArt;

namespace {

constexpr Color kGold = Rgb(0xF9E486), kGoldSoft = Rgb(0xFFD979);
// Applied to the root, so the 711.34 by 816.28 window appears about 455.9 by 523.1.
constexpr float kWindowScale = 0.6408536f;

std::shared_ptr<Sprite> Load(std::string_view name, Vec4 border = Vec4(0)) {
  return Whole(fmt::format("UI/QelmExport/TeleportGate/{}", name), border);
}

ExportSprite headerSprite([] { return Load("wh_header"); });
ExportSprite buttonSprite([] { return Load("ButtonNew", {10, 8.7f, 11, 9.7f}); });
ExportSprite pressedSprite([] { return Load("ButtonNewPushed", {55, 0, 55, 0}); });

struct Slice {
  std::string_view name;
  std::string_view texture;
  Place place;
  bool keepAspect = false;
};

constexpr Slice kBackground[] = {
    {"BG1", "wh_mid", Centred(1158.374f, 82.371f, {-3.857f, -160.1f})},
    {"BG2", "wh_mid", Centred(1158.374f, 339.21f, {-3.857f, -370.89f})},
    {"BG3", "wh_box", Centred(1158.374f, 231.9f, {-3.857f, -650}), true},
    {"BG4", "wh_mid", Centred(1158.374f, 270.138f, {-3.857f, -895.1667f})},
    {"BG5", "wh_bar", Centred(1160.71f, 103.914f, {-6, -1082.1772f})},
    {"BG6", "wh_bottom", Centred(1165.18f, 361.575f, {-8.236f, -1250.6f}), true},
    {"BG7", "wh_edge", Centred(1165.2f, 85.5f, {-8.2356f, -1167.8f}), true},
};

// The id need not match the node's name: the node "ok" is marked "Btn_Ok".
void Mark(Node& element, std::string_view id, std::string_view type) { element.Need<QelUiElement>().Set(id, type); }

Image& AddSlice(const Panel& parent, const Slice& slice) {
  Image& image = AddImage(parent, slice.name, slice.place, Load(slice.texture));
  image.keepAspect = slice.keepAspect;
  // A slice with art lets hits through. One whose texture didn't load takes them.
  image.hit = !image.sprite;
  return image;
}

void AddBackground(const Panel& root) {
  Image& header = AddSlice(root, {"BG", "wh_header", Centred(1433.45f, 238.0642f, {0, 349.2339f}), true});
  header.node().rect->SetScale(Vec2(0.5f));
  for (const Slice& slice : kBackground) AddSlice(Inside(header), slice);
}

// The anchors span the root's width, so `size.x` is added to that width, while `size.y` is the
// full height. With -190.7 the band is about 520.6 wide.
Panel AddBand(const Panel& root, std::string_view name, Vec2 pos, Vec2 size) {
  const Place across{.min = {0, 0.5f}, .max = {1, 0.5f}, .pivot = Vec2(0.5f), .pos = pos, .size = size};
  return Inside(AddColor(root, name, across, kBlack.WithAlpha(0.01f)));
}

void AddList(const Panel& root) {
  // Runs down the right edge, 14 wide and 4 in from it, and is 8 shorter than the list.
  constexpr Place kTrack{.min = {1, 0}, .max = {1, 1}, .pivot = {1, 0.5f}, .pos = {-4, 0}, .size = {14, -8}};
  const Panel list = AddBand(root, "TeleportAreas", {0.15005493f, 187.00522f}, {-190.7001f, 303.3895f});
  Mark(list.node(), "List_Infos", "list");
  const Panel track = Inside(AddColor(list, "Scrollbar", kTrack, {0.12f, 0.1f, 0.06f, 0.85f}));
  Image& handle = AddColor(track, "Handle", Stretched(2, 2, 2, 2), kGold);
  auto& bar = track.node().Add<Scrollbar>();
  bar.handle = *handle.node().rect;
  bar.target = handle;
  bar.SetShare(0.35f);
}

void AddAgreement(const Panel& root) {
  constexpr Look kLines{.text = kGoldSoft, .size = 24, .align = Align::UpperLeft};
  // The bands and the answers are placed to leave gaps: the list ends at about y = 35.3, this area
  // reaches from 10.6 to -195.7, and the buttons start at -214.4. Changing one height means
  // checking its neighbours.
  const Panel band = AddBand(root, "areaAciklama", {0.44351196f, -92.547745f}, {-174.9189f, 206.3856f});
  Mark(band.AddParagraph("Text_Agreement", Stretched(15, 10, 15, 10), "", kLines).node(), "Text_Agreement", "string");
}

void AddAnswer(const Panel& root, std::string_view name, std::string_view label, float x, std::string_view id) {
  Image& face = AddImage(root, name, Centred(231.4f, 62, {x, -245.4f}), buttonSprite.Get());
  // Uses the border given to `buttonSprite`, so the corners aren't stretched with the face.
  face.kind = Image::Kind::Sliced;
  MakeButton(face, pressedSprite.Get());
  Mark(face.node(), id, "button");
  Inside(face).AddLabel("Label", Stretched(), label, {.text = kGold, .size = 25, .style = FontStyle::Bold}).wrap = true;
}

}  // namespace

Ref<Node> QelQelmExportWarpFactory::Build(Node& canvas) {
  constexpr std::string_view kId = QelUiGroups::WarpQelmExport;
  // Checked before the older window is destroyed, so a failed build leaves that one in place.
  // Other missing textures don't stop the build.
  if (!headerSprite.Get() || !buttonSprite.Get()) return nullptr;
  if (const auto older = QelSafeArea::Find(canvas, kId); older && older->rect) Destroy(*older);
  // The group's id is also the root's name, by which the next call finds this window.
  const Panel root = AddRoot(canvas, kId, Centred(711.34f, 816.28f));
  root.node().rect->SetScale(Vec2(kWindowScale));
  Mark(root.node(), kId, "base");
  AddBackground(root);
  AddList(root);
  AddAgreement(root);
  AddAnswer(root, "ok", "O  K", -146.9f, "Btn_Ok");
  AddAnswer(root, "cancel", "Cancel", 149.2f, "Btn_Cancel");
  return root.node();
}
