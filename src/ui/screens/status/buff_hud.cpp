/*
 * Shows the active buffs, then the flash bonuses, in a row of tiles that are built once and
 * reused. Bind makes the strip and has Refresh called when buffs or flashes change; Refresh
 * decides what the tiles hold, and Update rewrites the times in between. Tile i stands for buff i
 * of the runtime's list, so a tap looks its buff up again by index. The handle drags the strip,
 * whose place comes from the saved layout.
 */
#include "ui/screens/status/buff_hud.h"

#include "boot/pack.h"
#include "boot/ui_fonts.h"
#include "engine/base/text.h"
#include "model/skills/skill_database.h"
#include "net/records/ingress_state.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/ui_icons.h"
#include "ui/mobile/free_drag.h"
#include "ui/screens/hotkeys/hud_layout_edit.h"
#include "world/units/buff_runtime.h"

namespace {

constexpr float kPitch = 36, kHandleWidth = 22;
constexpr Vec2 kHome{-181, -44};  // beside the column of badge and notices, below the shortcuts
constexpr Color kBuffGround{0.08f, 0.07f, 0.05f, 0.85f}, kCurseGround{0.42f, 0.05f, 0.05f, 0.92f};
constexpr Color kCurseTint{1, 0.62f, 0.62f};
constexpr Look kTime{.text = {1, 0.95f, 0.55f}, .size = 12, .style = FontStyle::Bold, .align = Align::LowerRight};
constexpr Look kCancel{.color = {0.75f, 0.12f, 0.1f, 0.95f}, .text = kWhite, .size = 12, .style = FontStyle::Bold};
constexpr Place kTimePlace{.min = {0, 0}, .max = {1, 0.45f}, .pivot = Vec2(0.5f)};

struct FlashLook {
  std::string_view caption;
  Color tint;
};
// By type, from 1.
constexpr FlashLook kFlashLooks[] = {
    {"DC", {0.12f, 0.28f, 0.62f, 0.95f}},
    {"EXP", {0.55f, 0.42f, 0.08f, 0.95f}},
    {"WAR", {0.55f, 0.12f, 0.1f, 0.95f}},
};

// A view and not a copy, empty before the runtime exists. Fetch it anew instead of storing it, as
// a change of the buffs may leave an old view dangling.
std::span<const QelBuffEntry> Buffs() {
  const auto* runtime = QelBuffRuntime::Instance();
  return runtime ? runtime->Active() : std::span<const QelBuffEntry>();
}

}  // namespace

// Rounds up, so a running buff does not read 0: 0.3 gives "1s", 59.2 gives "60s", 60 gives "1m"
// and 61 gives "2m".
std::string QelBuffHud::FormatRemain(float seconds) {
  return seconds >= 60 ? fmt::format("{:.0f}m", std::ceil(seconds / 60)) : fmt::format("{:.0f}s", std::ceil(seconds));
}

// May be called again for a strip that exists. A damaged one is destroyed first, and the build
// after it relies on _root reading as empty once its node is gone. The last Refresh shows buffs
// that began before the subscription.
void QelBuffHud::Bind(Node& canvas) {
  QelIngressState::Current().FlashChanged.Set(*this, &QelBuffHud::Refresh);
  if (_root && !StripIsSound()) Destroy(_root->node());
  if (!_root) Build(canvas);
  QelBuffRuntime::Ensure().Changed.Set(*this, &QelBuffHud::Refresh);
  Refresh();
}

// Accepts a handle pinned to the left edge, as BuildHandle makes it, and turns down one anchored
// in the right half. The slots are tested too, because Refresh writes to them without checking.
bool QelBuffHud::StripIsSound() const {
  const auto handle = _root->node().Child("Handle");
  return handle && handle->rect && handle->rect->AnchorMin().x <= 0.5f &&
         std::ranges::all_of(_slots, [](const Slot& slot) { return bool(slot.ground); });
}

void QelBuffHud::Build(Node& canvas) {
  const Panel strip = Panel(canvas, *this).AddGroup("BuffHud", Pinned({1, 1}, kHome, kHandleWidth, kPitch));
  // Set before the handle and the layout: BuildHandle makes it the drag target, and
  // ReloadForCharacter does nothing without it.
  _root = *strip.node().rect;
  strip.node().Need<HudPart>();
  QelUiFonts::EnsureScope(&strip.node(), 12, 12);  // larger letters would hide the icons
  BuildHandle(strip);
  ReloadForCharacter();
  for (size_t index = 0; index < MaxSlots; ++index) _slots[index] = BuildSlot(strip, index);
  strip.node().SetLayerBelow(canvas.layer);
}

void QelBuffHud::ReloadForCharacter() {
  // The strip goes back to kHome before the layout is applied, so a character with no saved place
  // does not inherit the last one's.
  if (_root) QelHudLayout::Apply(QelHudLayout::Load(), QelHudLayout::BuffList, &_root->SetPos(kHome));
}

void QelBuffHud::BuildHandle(const Panel& strip) {
  Place place = Pinned({0, 0.5f}, {kHandleWidth / 2, 0}, kHandleWidth, kPitch);
  // With the pivot in the centre, the mirroring below turns the handle in its place instead of
  // swinging it over the strip's edge.
  place.pivot = Vec2(0.5f);
  Node& handle = strip.AddBox("Handle", place, {.color = {0.12f, 0.1f, 0.08f, 0.85f}}).node();
  handle.rect->SetScale({-1, 1});
  // Without the picture, the plain dark box stays as the handle.
  if (auto sprite = QelPack::Load<Sprite>("UI/QelmExport/SagUstYeni/art/BuffLast")) {
    Image& image = *handle.Get<Image>();
    image.sprite = std::move(sprite);
    image.color = kWhite;
    image.kind = Image::Kind::Simple;
    image.keepAspect = true;
  }
  auto& drag = handle.Add<QelFreeDrag>();
  drag.WidgetId = QelHudLayout::BuffList;
  drag.Target = _root;
}

QelBuffHud::Slot QelBuffHud::BuildSlot(const Panel& strip, size_t index) {
  // Tiles are 34 wide on a pitch of 36, after the handle: tile 2 starts at 22 + 72 = 94.
  const Place place = Pinned({0, 0.5f}, {kHandleWidth + kPitch * float(index), 0}, 34, 34);
  Node& node = strip
                   .AddButton(fmt::format("B{}", index), place, "", look::Framed(kBuffGround),
                              [this, index] { OnSlotClick(index); })
                   .node();
  const Panel tile(node, *this);
  Slot slot;
  slot.ground = node.Get<Image>();
  slot.art = tile.AddImage("Icon", Stretched(2, 2, 2, 2));
  slot.time = tile.AddLabel("Time", kTimePlace, "", kTime);
  slot.cancel =
      tile.AddButton("X", Pinned({1, 1}, {0, 0}, 16, 16), "X", kCancel, [this, index] { OnCancel(index); }).node();
  node.SetActive(false);
  return slot;
}

void QelBuffHud::Update() { TickTimes(); }

void QelBuffHud::Refresh() {
  if (!_root) return;
  QelSkillDatabase::EnsureLoaded();
  const auto buffs = Buffs();
  // A selection whose buff has ended is dropped; otherwise the cancel button would appear unasked
  // if the same skill came back.
  if (_selected && !std::ranges::count(buffs, *_selected, &QelBuffEntry::SkillId)) _selected.reset();
  size_t used = 0;
  for (; used < std::min(buffs.size(), MaxSlots); ++used) {
    ShowBuff(_slots[used], buffs[used]);
    _slots[used].cancel->SetActive(buffs[used].SkillId == _selected && !buffs[used].IsDebuff);
  }
  // Flashes take the tiles that the buffs leave, so with 11 buffs none is shown.
  for (uint8_t type : {QelIngressState::FlashDc, QelIngressState::FlashExp, QelIngressState::FlashWar})
    if (used < MaxSlots && QelIngressState::Current().FlashActive(type)) ShowFlash(_slots[used++], type);
  for (size_t index = 0; index < MaxSlots; ++index) _slots[index].ground->node().SetActive(index < used);
  // Three tiles give 3 * 36 + 22 = 130. With none in use the handle's 22 remain.
  _root->SetSize({float(used) * kPitch + kHandleWidth, kPitch});
  TickTimes();
}

// The tile may have held a flash before, so the place and alignment of its text are set back. The
// stored -1 matches no remaining time from 0 up, which makes TickTimes write the text afresh.
void QelBuffHud::ShowBuff(Slot& slot, const QelBuffEntry& buff) {
  slot.ground->color = buff.IsDebuff ? kCurseGround : kBuffGround;
  QelUiIcons::Put(*slot.art, QelUiIcons::GetSkillIcon(QelUiIcons::SkillIconId(buff.SkillId)));
  slot.art->color = buff.IsDebuff ? kCurseTint : kWhite;
  kTimePlace.Put(*slot.time->node().rect);
  slot.time->align = Align::LowerRight;
  slot.shownSeconds = -1;
}

// A flash has neither picture nor countdown: its caption fills the tile, with the bonus below it
// unless that is 0. The type must be 1 to 3, since it indexes the table once 1 is taken off.
void QelBuffHud::ShowFlash(Slot& slot, uint8_t type) {
  const FlashLook& flash = kFlashLooks[type - 1];
  const uint32_t bonus = QelIngressState::Current().Flashes[type].Bonus;
  slot.ground->color = flash.tint;
  QelUiIcons::Put(*slot.art, nullptr);
  slot.cancel->SetActive(false);
  Stretched().Put(*slot.time->node().rect);
  slot.time->align = Align::Center;
  slot.time->Set(bonus != 0 ? fmt::format("{}\n{}", flash.caption, bonus) : std::string(flash.caption));
}

void QelBuffHud::TickTimes() {
  if (!_root) return;
  const auto buffs = Buffs();
  for (size_t index = 0; index < std::min(buffs.size(), MaxSlots); ++index) {
    const float left = buffs[index].Remaining();
    // Rounding up alone would miss the step from minutes to seconds: 60.0 and 59.9 both give 60,
    // yet their texts are "1m" and "60s". With the whole part added they give 120 and 119.
    const int seconds = ToInt(std::ceil(left)) + ToInt(left);  // changes whenever the text may
    if (std::exchange(_slots[index].shownSeconds, seconds) != seconds) _slots[index].time->Set(FormatRemain(left));
  }
}

void QelBuffHud::OnSlotClick(size_t index) {
  // A tap on a flash tile ends here, since flashes come after the buffs. For a buff, a second tap
  // clears the selection.
  if (index >= Buffs().size()) return;
  const uint32_t skill = Buffs()[index].SkillId;
  _selected = _selected == skill ? std::nullopt : std::optional(skill);
  Refresh();
}

void QelBuffHud::OnCancel(size_t index) {
  if (index >= Buffs().size()) return;
  // Cleared first, so that a Refresh set off by the cancelling no longer finds it. The index test
  // has shown that there are buffs, and so that the runtime exists.
  _selected.reset();
  QelBuffRuntime::Instance()->CancelSkill(Buffs()[index].SkillId);
}
