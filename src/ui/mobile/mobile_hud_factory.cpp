/*
 * Makes the pieces of the touch HUD: the hotkey cluster with its edit banner, the stick, the
 * channel label, the quest tracker and the pills. TryInstantiate takes a piece from a packed
 * template, while the Build functions put one together from nodes. ReapplySprites chooses sprites
 * by node name, so the names given in the Build functions must agree with the table in ArtFor.
 * Slots and attack button share one centre, from which DefaultSlotPos works out the fan.
 */
#include "ui/mobile/mobile_hud_factory.h"

#include "boot/pack.h"
#include "engine/assets/template.h"
#include "ui/core/kit/text_look.h"
#include "ui/mobile/export_art.h"
#include "ui/mobile/hud_place.h"
#include "ui/screens/hotkeys/hud_art.h"
#include "ui/screens/hotkeys/hud_layout_edit.h"

using namespace ExportArt;

namespace {

constexpr Vec2 kLowerLeft{0, 0}, kLowerRight{1, 0}, kUpperLeft{0, 1}, kUpperRight{1, 1}, kRight{1, 0.5f};
// Measured from the cluster's lower right corner. The attack button sits here and DefaultSlotPos
// fans the slots around it, so both move together.
constexpr Vec2 kAttackCentre{-128, 136};
constexpr int kSlots = 8, kSlotsShown = 5;
constexpr Color kPlateText{1, 0.93f, 0.7f}, kPillText{1, 0.92f, 0.62f};

// Its middle lies at `pos` from a corner of the parent.
constexpr Place Around(Vec2 corner, Vec2 pos, Vec2 size) { return {corner, corner, Vec2(0.5f), pos, size}; }

constexpr Place Inset(float by) { return Stretched(by, by, by, by); }

Image& AddDecoration(const Panel& parent, std::string_view name, const Place& place, std::shared_ptr<Sprite> sprite,
                     Color color = kWhite) {
  Image& image = AddImage(parent, name, place, std::move(sprite));
  image.color = color;
  image.hit = false;
  return image;
}

Panel AddButton(const Panel& parent, std::string_view name, const Place& place, std::shared_ptr<Sprite> sprite) {
  return Inside(MakeButton(AddImage(parent, name, place, std::move(sprite))));
}

Panel AddDisc(const Panel& parent, std::string_view name, Vec2 pos, float size, std::shared_ptr<Sprite> sprite) {
  const Panel button = AddButton(parent, name, Around(kLowerRight, pos, Vec2(size)), std::move(sprite));
  button.node().Get<Image>()->keepAspect = true;
  return button;
}

void AddRoundButton(const Panel& parent, std::string_view name, std::string_view label, Vec2 pos, float size) {
  // Discs above 50 get the larger letter: 72 gives 20, while 44 and 48 give 16.
  AddDisc(parent, name, pos, size, QelHudArt::Frame())
      .AddLabel("L", Inset(0), label, look::Bold(size > 50 ? 20 : 16, kWhite));
}

void MakeRadial(Image& image) {
  image.kind = Image::Kind::Filled;
  image.fillFrom = Image::FillFrom::Around;
}

void AddSlot(const Panel& cluster, int index) {
  // Laid out for five: index 4 already has the full share of 1, and 5 to 7 are clamped to it, so
  // these three start hidden on slot 4's spot.
  const Vec2 pos = QelMobileHudFactory::DefaultSlotPos(index, kSlotsShown);
  const Panel slot = AddDisc(cluster, fmt::format("Hotkey_{}", index), pos, 78, QelHudArt::Frame());
  AddDecoration(slot, "Well", Inset(8), QelHudArt::Well());
  const Panel mask = slot.AddGroup("Mask", Inset(12));
  // The round clip goes on a group of its own, so it cuts the icon but not the cooldown or the
  // labels.
  mask.node().Add<ClipRect>().round = true;
  mask.AddImage("Icon", Inset(0));
  Image& cooldown = AddDecoration(slot, "Cool", Inset(12), QelHudArt::White(), kBlack.WithAlpha(0.55f));
  MakeRadial(cooldown);
  // Nothing is covered until a cooldown sets the fill.
  cooldown.fill = 0;
  slot.AddLabel("Key", Around(kUpperLeft, {14, -12}, {22, 16}), std::to_string(index + 1),
                look::Bold(12, {1, 0.92f, 0.55f}));
  slot.AddLabel("Count", Pinned(kLowerRight, {-8, 6}, 36, 16), "", look::Bold(13, kWhite, Align::Right));
  slot.node().SetActive(index < kSlotsShown);
}

void AddPageBadge(const Panel& cluster, Vec2 pos) {
  Image& badge = AddDecoration(cluster, "Page", Around(kLowerRight, pos, {48, 48}), QelHudArt::Diamond());
  Inside(badge).AddLabel("Label", Inset(0), "1", look::Bold(16, kWhite));
}

void AddStickLabel(const Panel& stick, std::string_view letter, Vec2 pos) {
  Text& label = stick.AddLabel(letter, Centred(28, 28, pos), letter, look::Bold(18, {1, 0.92f, 0.7f, 0.85f}));
  // The stick's letters go without the outline that the label brings. The dereference needs it to
  // exist, so a look without one must not be used here.
  Destroy(*label.node().Get<Outline>());
}

// The stack sets its children's width and height, so they are added with an empty place and state
// their wishes through a LayoutItem.
void StackChildren(const Panel& parent, float spacing, Insets padding = {}) {
  auto& stack = parent.node().Add<Stack>();
  stack.spacing = spacing;
  stack.padding = padding;
  stack.controlWidth = stack.controlHeight = stack.expandWidth = true;
}

void AddTrackerLine(const Panel& row, std::string_view name, float height, const Look& look) {
  Text& line = row.AddLabel(name, {}, "", look);
  line.cut = true;
  line.node().Add<LayoutItem>().preferred.y = height;
}

void AddTrackerRow(const Panel& list, int index) {
  const Panel row = AddButton(list, fmt::format("Row{}", index), {}, QelHudArt::White());
  row.node().SetActive(false);
  row.node().Get<Image>()->color = {0.1f, 0.09f, 0.08f, 0.82f};
  auto& item = row.node().Add<LayoutItem>();
  item.minimum.y = item.preferred.y = 40;
  StackChildren(row, 1, {.left = 8, .bottom = 4, .right = 6, .top = 4});
  AddTrackerLine(row, "Title", 16, look::Bold(12, {0.95f, 0.93f, 0.88f}, Align::Left));
  AddTrackerLine(row, "Progress", 14, {.text = {0.78f, 0.82f, 0.7f}, .size = 11, .align = Align::Left});
}

void AddTrackerPanel(const Panel& root) {
  constexpr int kRows = 5;
  Image& ground = AddImage(root, "Panel", Inset(0), QelHudArt::White());
  ground.color = {0.06f, 0.05f, 0.04f, 0.72f};
  const Panel panel = Inside(ground);
  StackChildren(panel, 4, {.left = 8, .bottom = 8, .right = 8, .top = 6});
  const Panel header = panel.AddGroup("Header", {});
  header.node().Add<LayoutItem>().preferred.y = 22;
  header.AddLabel("Title", Inset(0), "QUESTS", look::Bold(13, {0.92f, 0.84f, 0.55f}, Align::Left));
  const Panel list = panel.AddGroup("List", {});
  StackChildren(list, 3);
  // The list takes the height left by the header: 280 less 14 padding, 22 header and 4 spacing is
  // 240. Five rows of 40 with four gaps of 3 need 212.
  list.node().Add<LayoutItem>().flexible.y = 1;
  for (int index = 0; index < kRows; ++index) AddTrackerRow(list, index);
}

struct Art {
  std::vector<std::string_view> names;
  std::shared_ptr<Sprite> (*sprite)();
  bool keepAspect = false;
};

const Art* ArtFor(std::string_view name) {
  constexpr std::string_view kAnySlot = "Hotkey_";
  static const Art kArt[] = {
      {{"Attack"}, QelHudArt::Attack, true},
      {{"Well"}, QelHudArt::Well},
      {{"Mask", "Knob"}, QelHudArt::Mask},
      {{"Page"}, QelHudArt::Diamond},
      {{"Cool"}, QelHudArt::White},
      {{"Invite", "Option", "Exit", "Done", "Reset"}, QelHudArt::Pill},
      {{"ServerChannelHud", "EditBanner"}, QelHudArt::Plate},
      {{kAnySlot, "Prev", "Next", "AddSlot", "Settings", "Joystick", "TargetBtn"}, QelHudArt::Frame, true},
  };
  // Slots are numbered, so Hotkey_3 is cut to the prefix to match the one entry for them all. A
  // name outside the table gives null, and ReapplySprites leaves that image alone.
  if (name.starts_with(kAnySlot)) name = kAnySlot;
  for (const Art& art : kArt)
    if (std::ranges::count(art.names, name)) return &art;
  return nullptr;
}

}  // namespace

Ref<Node> QelMobileHudFactory::TryInstantiate(std::string_view name, Node& canvas) {
  const auto source = QelPack::Load<Template>(fmt::format("UI/Mobile/{}", name));
  // Null lets the caller fall back on the matching Build function.
  if (!source) return nullptr;
  Node& piece = source->Make(&canvas);
  piece.SetName(name);
  piece.layer = canvas.layer;
  return piece;
}

void QelMobileHudFactory::ReapplySprites(Node& root) {
  root.Each<Image>([](Image& image) {
    const Art* art = ArtFor(image.node().Name());
    if (!art) return;
    image.sprite = art->sprite();
    // Can turn the flag on but never off, so an aspect setting from the template survives.
    image.keepAspect |= art->keepAspect;
    if (image.node().Named("Cool")) MakeRadial(image);
  });
}

Node& QelMobileHudFactory::BuildHotkeyHud(Node& canvas) {
  constexpr float kColumn = -430;
  constexpr Place kCluster = Pinned(kLowerRight, kClusterHome, 460, 340);
  const Panel root = Inside(canvas).AddGroup("HotkeyHud", Inset(0));
  const Panel cluster = Inside(AddDecoration(root, "SkillCluster", kCluster, nullptr, kClear));
  AddDisc(cluster, "Attack", kAttackCentre, 110, QelHudArt::Attack());
  for (int index = 0; index < kSlots; ++index) AddSlot(cluster, index);
  AddRoundButton(cluster, "Prev", "<", {kColumn, 48}, 44);
  AddRoundButton(cluster, "Next", ">", {kColumn, 148}, 44);
  AddPageBadge(cluster, {kColumn, 98});
  AddRoundButton(cluster, "AddSlot", "+", {kColumn, 210}, 44);
  AddRoundButton(cluster, "Settings", "⚙", kSettingsHome, 48);
  BuildEditBanner(root.node());
  return root.node();
}

Node& QelMobileHudFactory::BuildEditBanner(Node& parent) {
  constexpr std::pair<std::string_view, std::string_view> kFromTheRight[] = {
      {"Done", "Bitti"},         {"Reset", "Sıfırla"},    {"HotkeyPlus", "Skill+"},
      {"HotkeyMinus", "Skill-"}, {"StickPlus", "Stick+"}, {"StickMinus", "Stick-"},
  };
  constexpr Place kBanner = Pinned({0.5f, 1}, {0, -80}, 720, 44);  // below the bar with which the editing ends
  constexpr float kPitch = 80;
  const Panel banner = Inside(AddImage(Inside(parent), "EditBanner", kBanner, QelHudArt::Plate()));
  banner.node().SetActive(false);
  // The caption takes two lines in the room that the buttons leave.
  banner.AddParagraph("L", Stretched(16, 0, 490, 0), "HUD düzenle — widget sürükle · + slot ekle",
                      look::Bold(14, kPlateText, Align::Left));
  // Goes leftwards from the right edge: 76 wide with a pitch of 80 leaves gaps of 4. The sixth
  // button ends 484 from the edge, just short of the 490 kept free by the caption.
  Vec2 pos{-8, 0};
  for (const auto& [name, label] : kFromTheRight) {
    const Panel button = AddButton(banner, name, Pinned(kRight, pos, 76, 30), QelHudArt::Pill());
    button.AddLabel("L", Inset(0), label, look::Bold(12, kPillText));
    pos.x -= kPitch;
  }
  return banner.node();
}

Node& QelMobileHudFactory::BuildMobileTouch(Node& canvas) {
  // The letters' boxes are 28 wide, so at 72 they cover 58 to 86 from the centre. That is outside
  // the resting knob's 42 and within the ring's 98.
  constexpr float kReach = 72;
  const Panel root = Inside(canvas).AddGroup("MobileTouch", Inset(0));
  Image& ring = AddImage(root, "Joystick", Around(kLowerLeft, kStickHome, {196, 196}), QelHudArt::Frame());
  ring.keepAspect = true;
  const Panel stick = Inside(ring);
  AddDecoration(stick, "Well", Inset(14), QelHudArt::Well());
  AddDecoration(stick, "Knob", Centred(84, 84), QelHudArt::Mask(), {0.92f, 0.78f, 0.38f, 0.95f});
  AddStickLabel(stick, "W", {0, kReach});
  AddStickLabel(stick, "A", {-kReach, 0});
  AddStickLabel(stick, "S", {0, -kReach});
  AddStickLabel(stick, "D", {kReach, 0});
  AddRoundButton(root, "TargetBtn", "Z", kTargetHome, 72);
  return root.node();
}

Node& QelMobileHudFactory::BuildServerChannel(Node& canvas) {
  constexpr Place kBar = Pinned(kUpperRight, {-14, -12}, 280, 42);
  const Panel bar = Inside(AddDecoration(Inside(canvas), "ServerChannelHud", kBar, QelHudArt::Plate()));
  bar.AddLabel("Label", Stretched(14, 4, 14, 4), "Server   ·   Channel 1", look::Bold(15, kPlateText, Align::Right));
  return bar.node();
}

Node& QelMobileHudFactory::BuildQuestTracker(Node& canvas) {
  // Anchor at upper left and pivot at upper right put the button outside the tracker, 4 from its
  // edge. As a child of the root and not of Panel, it remains when Panel is hidden.
  constexpr Place kBeside{.min = kUpperLeft, .max = kUpperLeft, .pivot = kUpperRight, .pos = {-4, 0}, .size = {32, 32}};
  const Panel root = Inside(canvas).AddGroup("QuestTracker", Pinned(kUpperRight, {-10, -90}, 280, 280));
  root.node().layer = canvas.layer;
  const Panel toggle = AddButton(root, "ToggleBtn", kBeside, QelHudArt::White());
  toggle.node().Get<Image>()->color = {0.08f, 0.07f, 0.05f, 0.85f};
  toggle.AddLabel("Label", Inset(0), "◎", {.text = {0.95f, 0.88f, 0.55f}, .size = 18});
  AddTrackerPanel(root);
  return root.node();
}

Node& QelMobileHudFactory::BuildPill(Node& parent, std::string_view label, float y) {
  // The label doubles as the node's name, by which ArtFor finds the pill sprite for Invite, Option
  // and Exit. A label missing from its table keeps the sprite set here.
  const Panel pill = AddButton(Inside(parent), label, Pinned(kRight, {0, y}, 112, 34), QelHudArt::Pill());
  pill.AddLabel("L", Inset(0), label, look::Bold(13, kPillText));
  return pill.node();
}

Vec2 QelMobileHudFactory::DefaultSlotPos(int index, int visibleCount, float scale) {
  constexpr float kFirstDegrees = 70, kFanDegrees = 160, kRadius = 158;
  // A single slot goes to the middle of the fan, which also avoids dividing by zero.
  const float share = visibleCount < 2 ? 0.5f : float(index) / float(std::min(visibleCount, kSlots) - 1);
  // The fan runs from 70 to 230 degrees, anticlockwise from the right. With five slots, index 2
  // has share 0.5 and 150 degrees, so with a radius of 158 it lies 137 left of and 79 above the
  // attack button's centre, at about -265, 215.
  const float angle = glm::radians(kFirstDegrees + kFanDegrees * std::clamp(share, 0.f, 1.f));
  const float radius = kRadius * std::clamp(scale, QelHudLayout::MinScale, QelHudLayout::MaxScale);
  return kAttackCentre + radius * Vec2(std::cos(angle), std::sin(angle));
}

void QelMobileHudFactory::MakeDraggable(Node& element, std::string_view widgetId, UiRect* target) {
  auto& drag = element.Need<QelHudWidgetDrag>();
  drag.WidgetId = widgetId;
  // Without a target the element moves itself; with one it is the handle for another rect.
  drag.Target = target ? target : element.rect;
}
