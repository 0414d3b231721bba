/*
 * Draws one slot of the hotkey bar: its icon, cooldown, item count and low mana sign. OfControls
 * or OfPlainBar first gathers the parts from a node that is already laid out, and the drawing code
 * passes over those it lacks. Show then clears what the last cell left and works out which item,
 * cooldown skill and mana cost to follow. Tick compares these with the player's state and must run
 * again and again to keep the slot current. The last count and tenths are remembered, so texts are
 * set just when they change.
 */
#include "ui/screens/hotkeys/hotkey_slot_view.h"

#include "engine/base/text.h"
#include "kit/amount_text.h"
#include "model/items/consumables.h"
#include "model/items/item_database.h"
#include "model/skills/skill_class_gate.h"
#include "model/skills/skill_cooldowns.h"
#include "model/skills/skill_database.h"
#include "model/units/player_state.h"
#include "ui/core/kit/optional_element.h"
#include "ui/core/kit/panel.h"
#include "ui/core/safe_area.h"
#include "ui/core/ui_icons.h"
#include "ui/mobile/ornate_hud.h"
#include "ui/screens/hotkeys/hud_art.h"

namespace {

// A rest of up to 0.02 s counts as ready. The other two keep the span that Show sets above zero,
// as TickCooldown divides by it.
constexpr float kReadySec = 0.02f, kShortestSweepSec = 0.35f, kUnknownSweepSec = 0.5f;
constexpr float kUsedUpAlpha = 0.35f;
constexpr float kSmallestSide = 8, kFallbackSide = 72;
constexpr Color kSweepColor{0.12f, 0.04f, 0.04f, 0.75f}, kLowManaColor{0.08f, 0.08f, 0.1f, 0.82f};
constexpr Look kCount{.text = {1, 0.92f, 0.25f}, .size = 18, .style = FontStyle::Bold, .align = Align::LowerRight};
constexpr Look kLowMana{.text = {0.92f, 0.92f, 0.94f}, .size = 14, .style = FontStyle::Bold};

void StretchIn(Node& parent, Node& element) {
  element.SetParent(&parent);
  element.Need<UiRect>().Stretch().SetScale(Vec2(1));
}

Ref<TexImage> FindIcon(Node& slot) {
  Ref<TexImage> icon;
  slot.Each<TexImage>([&](TexImage& image) {
    if (!icon && image.node().Named("Icon")) icon = image;
  });
  return icon;
}

// The last one that is enabled, else the last one.
Ref<Text> FindOverlayText(Node& slot, std::string_view overlayName) {
  Ref<Text> found;
  if (auto overlay = slot.Find(overlayName, Case::Ignore))
    overlay->Each<Text>([&](Text& text) {
      // An enabled text always replaces the one found so far, a disabled one does so only if that
      // is disabled too. An enabled text followed by a disabled one thus stays, while of two
      // disabled ones the second is taken.
      if (!found || text.IsEnabled() || !found->IsEnabled()) found = text;
    });
  return found;
}

// Clears the image but leaves its node active, because the icon below it must still be seen.
// Without hits it can't catch taps either.
void MakeUnseen(Ref<Node> element) {
  if (auto image = PartOf<Image>(element)) {
    image->color = kClear;
    image->hit = false;
  }
}

void PrepareIcon(Node& slot) {
  if (auto older = QelSafeArea::Find(slot, "Cool")) older->SetActive(false);
  if (auto seconds = slot.Find("CooldownOverlay", Case::Ignore); seconds && seconds->Parent() != &slot)
    seconds->SetParent(&slot);  // they stand over the icon, wherever the layout has them
  auto holder = QelSafeArea::Find(slot, "SkillIc");
  if (holder) {
    MakeUnseen(holder);
    MakeUnseen(QelSafeArea::Find(*holder, "SkillIcon"));
    Ref<TexImage> icon = FindIcon(slot);
    if (!icon) {
      icon = Node::Create("Icon", holder.get()).Add<TexImage>();
      // Clear until Show gives it a texture, so an empty slot shows no blank square.
      icon->color = kClear;
    }
    StretchIn(*holder, icon->node());
    icon->hit = false;
  }
  QelOrnateHud::FitSkillIcon(slot);
  if (auto frame = holder ? QelSafeArea::Find(*holder, "SlotSkillbar") : nullptr) frame->SetIndex(-1);
}

Ref<Image> PrepareSweep(Node& slot) {
  auto sweep = slot.Find("CooldownCircle", Case::Ignore);
  if (!sweep) {
    sweep = Node::Create("CooldownCircle", &slot).Add<Image>().node();
    auto holder = QelSafeArea::Find(slot, "SkillIc");
    StretchIn(holder ? *holder : slot, *sweep);
  }
  // An icon well takes the sweep over from whatever parent it had, so that it covers the same area
  // as the icon.
  if (auto well = QelSafeArea::Find(slot, "IconWell"); well && well != sweep->Parent()) StretchIn(*well, *sweep);
  sweep->SetIndex(-1);
  // The index orders only siblings, so a parent made for the cooldown has to be moved as well.
  if (ContainsFold(sweep->Parent()->Name(), "Cooldown")) sweep->Parent()->SetIndex(-1);
  auto image = sweep->Get<Image>();
  // A node of that name may have no image. The view then works without a sweep.
  if (!image) return nullptr;
  image->SetEnabled(true);
  image->hit = false;
  image->color = kSweepColor;
  image->kind = Image::Kind::Filled;
  image->fillFrom = Image::FillFrom::Around;
  image->fill = 0;
  sweep->SetActive(true);
  return image;
}

// The slot's own text of that name, styled anew.
Text& EnsureText(Node& parent, std::string_view name, const Place& place, const Look& look, Color rim, float width) {
  // An existing text is reused, since ShowItem asks for the count each time and would otherwise
  // pile up copies.
  auto there = QelSafeArea::Find(parent, name);
  Node& element = there ? *there : Node::Create(name, &parent);
  auto& text = element.Need<Text>();
  place.Put(*element.rect);
  element.rect->SetScale(Vec2(1));
  text.color = look.text;
  text.size = look.size;
  text.style = look.style;
  text.align = look.align;
  text.hit = text.cut = false;
  auto& outline = element.Need<Outline>();
  outline.color = rim;
  outline.offset = {width, -width};
  return text;
}

Node& MakeLowMana(Node& slot) {
  auto& disc = Node::Create("LowMana", &slot).Add<Image>();
  disc.sprite = QelHudArt::Disc();
  disc.color = kLowManaColor;
  disc.hit = false;
  EnsureText(disc.node(), "Text", Stretched(4, 4, 4, 4), kLowMana, kBlack.WithAlpha(0.9f), 1).Set("Low Mana");
  return disc.node();
}

// Takes the first size whose longer side is at least 8, as a slot may not be laid out yet. With a
// local size of 0 by 0 and a Size() of 90 by 84 it gives 90; when both are too small, 72.
float LongerSide(const UiRect& slot) {
  for (Vec2 size : {slot.Local().size, slot.Size()})
    if (const float side = std::max(size.x, size.y); side >= kSmallestSide) return side;
  return kFallbackSide;
}

}  // namespace

HotkeySlotView& HotkeySlotView::OfControls(Node& slot) {
  auto& view = slot.Need<HotkeySlotView>();
  PrepareIcon(slot);
  view._ofControls = true;
  // After PrepareIcon, which may have just made the icon.
  view._icon = FindIcon(slot);
  view._sweep = PrepareSweep(slot);
  view._seconds = FindOverlayText(slot, "CooldownOverlay");
  if (view._seconds) view._seconds->SetEnabled(true);
  view._count = PartOf<Text>(QelSafeArea::Find(slot, "StackCount"));  // a copy of another slot has these two
  view._lowMana = QelSafeArea::Find(slot, "LowMana");
  // The layout's own amounts are hidden for good, because ShowItem writes the count into
  // StackCount.
  for (auto authored : {FindOverlayText(slot, "AmountOverlay"), PartOf<Text>(QelSafeArea::Find(slot, "Count"))})
    if (authored) authored->node().SetActive(false);
  view.Show({});
  return view;
}

HotkeySlotView& HotkeySlotView::OfPlainBar(Node& slot) {
  auto& view = slot.Need<HotkeySlotView>();
  if (auto mask = PartOf<Image>(QelSafeArea::Find(slot, "Mask"))) {
    mask->sprite = QelHudArt::Mask();
    // The image goes unseen while the round clipping stays, so the icon is cut to a disc.
    MakeUnseen(mask->node());
    mask->node().Need<ClipRect>().round = true;
  }
  view._icon = PartOf<TexImage>(QelSafeArea::Find(slot, "Mask/Icon"));
  view._sweep = PartOf<Image>(QelSafeArea::Find(slot, "Cool"));
  view._count = PartOf<Text>(QelSafeArea::Find(slot, "Count"));
  return view;
}

// False for each slot of the plain bar, so QelHotkeyHud::SlotAt finds slots of the combat controls
// only.
bool HotkeySlotView::Contains(Vec2 screen) const { return _ofControls && node().rect->Contains(screen); }

void HotkeySlotView::Show(const HotkeyCell& cell) {
  _itemId = _cooldownSkill = 0;
  _manaCost = 0;
  // -1 can't be a real count or time, so the Tick below writes both afresh even if the new cell
  // has the same numbers as the last.
  _shownTenths = _shownCount = -1;
  ShowIcon(nullptr);
  if (_count && !cell.IsItem()) _count->node().SetActive(false);
  if (cell.IsItem()) ShowItem(cell.id);
  if (cell.IsSkill()) ShowSkill(cell.id);
  const QelSkillRow* cooling = _cooldownSkill ? QelSkillDatabase::Find(_cooldownSkill) : nullptr;
  // A skill with a recast of 0.1 s gets a span of 0.35 s, one of 8 s keeps its 8.
  _cooldownSpan = cooling ? std::max(cooling->RecastSeconds(), kShortestSweepSec) : kUnknownSweepSec;
  Tick();
}

void HotkeySlotView::ShowItem(uint32_t itemId) {
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  _itemId = itemId;
  // An item cools down through the skill it sets off, so from here on it is timed like a skill.
  _cooldownSkill = QelConsumables::ResolveConsumableSkillId(item);
  ShowIcon(QelUiIcons::GetItemIcon(item.Basic ? item.IconId() : itemId));
  if (!_ofControls) return;
  if (auto authored = node().Find("AmountOverlay", Case::Ignore)) authored->SetActive(false);
  _count = EnsureText(node(), "StackCount", Pinned({1, 0}, {2, -2}, 64, 24), kCount, kBlack.WithAlpha(0.95f), 1.2f);
  _count->wrap = false;
  _count->node().SetActive(true);
  _count->node().SetIndex(-1);
}

void HotkeySlotView::ShowSkill(uint32_t skillId) {
  // A skill the class gate refuses leaves the slot looking empty, without cooldown or mana cost.
  if (!QelSkillClassGate::AllowedOnBar(skillId)) return;
  const QelSkillRow* skill = QelSkillDatabase::Find(skillId);
  _cooldownSkill = skillId;
  _manaCost = skill ? skill->iExhaustMSP : 0;
  // The cooldown and the mana cost are set by now and go on being followed. Just the icon is
  // withheld.
  if (skill && QelSkillClassGate::IsCommanderSkill(*skill) &&
      !QelSkillClassGate::IsWarCommander(QelPlayerState::Current()))
    return;
  ShowIcon(QelUiIcons::GetSkillIcon(QelUiIcons::SkillIconId(skillId)));
}

void HotkeySlotView::ShowIcon(std::shared_ptr<Texture> texture) {
  if (!_icon) return;
  _icon->color = texture ? kWhite : kClear;
  // Must come before the texture is moved away in the next line.
  _icon->uv = QelUiIcons::CenterUv(texture);
  _icon->texture = std::move(texture);
  _icon->SetEnabled(true);
}

void HotkeySlotView::Tick() {
  const QelPlayerState& player = QelPlayerState::Current();
  TickCooldown();
  if (_itemId) ShowCount(std::max(player.CountInventoryItem(_itemId), 0));
  if (_ofControls) SetLowMana(_manaCost > 0 && player.Mp < _manaCost);
}

void HotkeySlotView::TickCooldown() {
  float left = _cooldownSkill ? QelSkillCooldowns::Remaining(_cooldownSkill) : 0;
  if (left <= kReadySec) left = 0;
  // The share of the span that is left: 2 s of 8 fill a quarter. It is capped at a full circle, as
  // the rest can be longer than the span.
  if (_sweep) _sweep->fill = std::min(left / _cooldownSpan, 1.f);
  if (!_seconds) return;
  _seconds->node().SetActive(left > 0);
  const int tenths = int(std::lround(left * 10));
  // Below ten seconds one decimal is shown, from there on none: 9.4 stays 9.4, and 12.3 becomes
  // 12.
  if (std::exchange(_shownTenths, tenths) != tenths) _seconds->Set(fmt::format("{:.{}f}", left, left < 10 ? 1 : 0));
}

void HotkeySlotView::ShowCount(int count) {
  if (std::exchange(_shownCount, count) == count) return;
  // An item that has run out keeps its place on the bar and is merely dimmed. ShowIcon makes the
  // icon white again, and the count of -1 set in Show has the dimming worked out anew.
  if (_icon && _icon->texture) _icon->color = kWhite.WithAlpha(count > 0 ? 1 : kUsedUpAlpha);
  if (_count && _ofControls) _count->Set(Grouped(count));
}

void HotkeySlotView::SetLowMana(bool low) {
  // A disc that was never made counts as hidden, so it is created the first time mana runs short
  // and not before.
  if (low == (_lowMana && _lowMana->ActiveSelf())) return;
  if (!_lowMana) _lowMana = MakeLowMana(node());
  _lowMana->SetActive(low);
  // Measured each time the disc appears or goes, because the slot may have been resized meanwhile.
  _lowMana->Need<UiRect>().SetSize(Vec2(LongerSide(*node().rect)));
  _lowMana->SetIndex(-1);
}
