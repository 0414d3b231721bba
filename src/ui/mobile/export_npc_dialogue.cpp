/*
 * Builds the window in which an NPC speaks: a frame with scrolling text, a dark well for buttons
 * below it and a footer. Ensure removes an older window, checks the sprites that can't be missing
 * and leaves the rest to Build, which returns the new window hidden. Buttons are made separately,
 * one at a time, by MakeNamedButton. The art sits in ExportSprites shared by the whole file, each
 * loaded when first wanted.
 */
#include "ui/mobile/export_npc_dialogue.h"

#include "engine/base/log.h"
#include "ui/core/safe_area.h"
#include "ui/mobile/export_art.h"

using namespace ExportArt;
namespace dialogue = QelQelmExportNpcDialogue;

namespace {

constexpr std::string_view kSpriteFolder = "UI/QelmExport/NpcDialogue/sprites";
constexpr std::string_view kAtlas = "UI/QelmExport/NpcDialogue/art/ui_quest_us";

// A sprite of that name wins over the atlas's rectangle.
std::shared_ptr<Sprite> LoadQuest(int number, Rect slice) {
  // For number 4 the name is ui_quest_us.DXT_4. It is looked for in the sprite folder, then in the
  // atlas, and only then is the rectangle cut out.
  const std::string name = fmt::format("ui_quest_us.DXT_{}", number);
  auto sprite = Named(kSpriteFolder, name);
  if (!sprite) sprite = Named(fmt::format("{}.DXT", kAtlas), name);
  return sprite ? sprite : PartOfAtlas(kAtlas, slice);
}

// These globals load nothing while the program starts; the first Get does. The lambdas can't
// capture, since ExportSprite keeps a plain function pointer.
ExportSprite frameSprite([] { return LoadQuest(0, {{0, 263}, {362, 249}}); });
ExportSprite footerSprite([] { return LoadQuest(8, {{0, 201}, {362, 57}}); });
ExportSprite buttonSprite([] { return LoadQuest(4, {{0, 162}, {354, 33}}); });
ExportSprite upSprite([] { return LoadQuest(10, {{331, 142}, {17, 17}}); });
ExportSprite downSprite([] { return LoadQuest(11, {{331, 124}, {17, 17}}); });
ExportSprite thumbSprite([] { return LoadQuest(9, {{331, 106}, {17, 18}}); });
ExportSprite closeSprite([] {
  const auto named = Named(kSpriteFolder, "EXIT-UI");
  return named ? named : Whole("UI/QelmExport/NpcDialogue/art/EXIT-UI");
});
ExportSprite menuSprite([] {
  auto frame =
      Part("UI/QelmExport/NpcDialogue/art/msgMenu", {{15.08f, 2.06f}, {613.85f, 416.86f}}, {175, 108, 175, 104});
  // At 2 pixels a unit the left and right borders, 175 each, take 175 units together.
  if (frame) frame->pixelsPerUnit = 2;  // else its corners leave no room for the edges between them
  return frame;
});

constexpr Vec2 kTop{0.5f, 1}, kBottom{0.5f, 0}, kMiddle{0.5f, 0.5f};
constexpr Color kBlackboard{0.02f, 0.02f, 0.02f};
// Also the side of the square arrows and the width taken off the text, so these change together.
constexpr float kBarWidth = 17;

Text& AddText(const Panel& parent, std::string_view name, const Place& place, std::string_view words,
              const Look& look) {
  Text& text = parent.AddLabel(name, place, words, look);
  text.wrap = true;
  return text;
}

ScrollView& AddScrolling(const Panel& viewport, Node& content) {
  constexpr float kWheel = 24;
  viewport.node().Add<ClipRect>();
  auto& scroll = viewport.node().Add<ScrollView>();
  scroll.content = *content.rect;
  scroll.wheel = kWheel;
  return scroll;
}

// The arrows are only images.
void AddArrow(const Panel& parent, std::string_view name, ExportSprite& art, Vec2 corner, float y) {
  const Place place{corner, corner, kMiddle, {-kBarWidth / 2, y}, Vec2(kBarWidth)};
  if (const auto sprite = art.Get()) AddImage(parent, name, place, sprite);
}

Scrollbar& AddScrollbar(const Panel& parent) {
  // A negative size is taken off the parent's: in a parent 200 high the track is 200 - 34 = 166,
  // centred, which leaves 17 for an arrow at either end.
  constexpr Place kTrack{.min = {1, 0}, .max = {1, 1}, .pivot = {1, 0.5f}, .size = {kBarWidth, -2 * kBarWidth}};
  constexpr Place kHandle{.min = kBottom, .max = kTop, .pivot = kMiddle, .size = {kBarWidth, -4}};
  AddArrow(parent, "ScrollUp", upSprite, {1, 1}, -kBarWidth / 2);
  AddArrow(parent, "ScrollDown", downSprite, {1, 0}, kBarWidth / 2);
  const Panel track = Inside(AddColor(parent, "Scrollbar Vertical", kTrack, kClear));
  Image& handle = AddImage(track.AddGroup("Sliding Area", Stretched()), "Handle", kHandle, thumbSprite.Get());
  handle.keepAspect = true;
  auto& bar = track.node().Add<Scrollbar>();
  bar.handle = *handle.node().rect;
  bar.target = handle;
  bar.onlyWhenNeeded = true;
  return bar;
}

void AddSpeech(const Panel& panel) {
  // The lines end before the scroll bar.
  constexpr Place kText{.min = {0, 1}, .max = {1, 1}, .pivot = {0, 1}, .pos = {5, 0}, .size = {-kBarWidth, 20}};
  constexpr Place kFrame = Pinned(kTop, {0, 0}, dialogue::FrameWidth, dialogue::FrameHeight);
  Image& frame = AddImage(panel, "Window (Quest Log)", kFrame, frameSprite.Get());
  frame.keepAspect = true;
  const Panel speech = Inside(frame).AddGroup("Aciklama", Stretched(16, 36, 16, 20));
  // It is clear but takes touches, so that a finger can scroll the text itself.
  const Panel view = Inside(AddColor(speech, "Scroll View Content", Stretched(4, 2, 4, 4), kClear));
  Text& text = AddText(view, "TextWelcome", kText, "Welcome", {.text = dialogue::Welcome, .align = Align::UpperLeft});
  // The height follows the wrapped lines, and with it how far the view can scroll.
  text.node().Add<Fitter>().height = true;
  // The bar belongs to `speech` and not to the view, whose ClipRect and scrolling are meant for
  // the text alone.
  AddScrolling(view, text.node()).bar = AddScrollbar(speech);
}

void AddWell(const Panel& panel) {
  constexpr Vec2 kCell{dialogue::ButtonWidth, dialogue::ButtonHeight};
  constexpr Place kWell = Pinned(kTop, {0, -dialogue::FrameHeight}, 292, dialogue::WellHeight);
  Image& ground = AddColor(panel, "WindowWell", kWell, kBlackboard);
  ground.hit = false;
  Node& buttons = Inside(ground).AddGroup("PanelButtons", Pinned(kTop, {0, -4}, kCell.x, kCell.y)).node();
  auto& grid = buttons.Add<Grid>();
  grid.cell = kCell;
  grid.align = kTop;
  auto& fitter = buttons.Add<Fitter>();
  fitter.width = fitter.height = true;
  // The view is switched off here, but the ClipRect that AddScrolling put beside it still cuts off
  // what leaves the well.
  AddScrolling(Inside(ground), buttons).SetEnabled(false);
}

Node& Build(Node& canvas) {
  // Frame, well and footer follow each other without a gap: the well hangs at -FrameHeight and the
  // footer sits on the lower edge, so the window has to be as high as their sum.
  constexpr float kHeight = dialogue::FrameHeight + dialogue::WellHeight + dialogue::FooterHeight;
  constexpr Place kFooter = Pinned(kBottom, {0, 0}, dialogue::FrameWidth, dialogue::FooterHeight);
  constexpr Place kClose{.min = {1, 1}, .max = {1, 1}, .pivot = kMiddle, .pos = {-8, 6}, .size = {35.7f, 35.7f}};
  const Panel root = AddRoot(canvas, dialogue::RootName, Centred(dialogue::WindowWidth, kHeight));
  const Panel panel = Inside(AddColor(root, "NpcDialoguePanel", Stretched(), kClear));
  AddColor(panel, "Backplate", Stretched(8, 8, 8, 12), kBlackboard);
  AddSpeech(panel);
  AddWell(panel);
  AddImage(panel, "WindowFooter", kFooter, footerSprite.Get()).keepAspect = true;
  MakeButton(AddImage(panel, "Button (Legacy)", kClose, closeSprite.Get()));
  return root.node();
}

}  // namespace

Ref<Node> dialogue::Ensure(Node& canvas) {
  // Removed before the art is checked, so when a sprite is missing no window is left. A later call
  // tries the loading again.
  if (const auto older = QelSafeArea::Find(canvas, RootName)) Destroy(*older);
  if (frameSprite.Get() && buttonSprite.Get() && footerSprite.Get()) return Build(canvas);
  LogError("[NpcDialogue] Missing ui_quest_us.DXT_0 / DXT_4 / DXT_8 sprites");
  return nullptr;
}

engine::Button& dialogue::MakeNamedButton(Node& parent, std::string_view name, std::string_view label) {
  constexpr float kIndent = 19.3486f;
  Image& face = AddImage(Inside(parent), name, Centred(ButtonWidth, ButtonHeight), buttonSprite.Get());
  auto& button = MakeButton(face);
  button.look.highlighted = kWhite;
  button.look.pressed = Rgb(0xABABAB);
  AddText(Inside(face), "Text", Stretched(kIndent), label, {.text = ButtonText, .size = 12, .align = Align::Left});
  // Stays hidden until the caller switches it on.
  face.node().SetActive(false);
  return button;
}

// Null as long as the art can't be loaded.
std::shared_ptr<Sprite> dialogue::Button() { return buttonSprite.Get(); }

std::shared_ptr<Sprite> dialogue::MsgMenu() { return menuSprite.Get(); }
