/*
 * Connects the skill slots of the touch controls to the hotkey bar and lays them out round the
 * attack button. Wire comes first: it finds the parts by name, spreads the starting slots,
 * remembers the defaults, and then makes the extra slots and applies the saved layout. ShowPage
 * gives the views of one page followed by the extra slots, which are shared by all pages. A change
 * in the number of extra slots goes through SetExtraCount, which stores it and builds them all
 * anew.
 */
#include "ui/screens/hotkeys/combat_controls.h"

#include "boot/settings.h"
#include "engine/platform/prefs.h"
#include "engine/ui/canvas.h"
#include "ui/core/kit/code_window.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/panel.h"
#include "ui/core/kit/pixel_box.h"
#include "ui/core/safe_area.h"
#include "ui/mobile/ornate_hud.h"
#include "ui/screens/chat/chat_hud.h"
#include "ui/screens/hotkeys/combat_press.h"
#include "ui/screens/hotkeys/hotkey_drop_zone.h"
#include "ui/screens/hotkeys/hotkey_hud.h"
#include "ui/screens/hotkeys/hotkey_slot_view.h"

namespace {

constexpr std::string_view kExtraCountKey = "QelControlsExtra";
constexpr float kStartFanDeg[CombatControls::kSlots] = {176, 144, 112, 82};
constexpr int kPlaces = 4 * CombatControls::kSlots;               // for extra slots
constexpr float kFirstExtraRing = 1.55f, kExtraRingStep = 0.52f;  // times the radius of the starting fan
constexpr float kExtraSlotSize = 50;
constexpr float kUnseenAlpha = 0.02f;
constexpr float kChat = 900, kCameraButton = 92;
constexpr float kTopBars = 142;  // in units of the HUD's canvas, whose scale the player sets, too
constexpr std::string_view kUnusedControls[] = {"NovaJoystick", "NovaJoystick_Type2", "SpectatorEnableButton",
                                                "SpectatorDisableButton", "MineButton"};

// The image is too faint to see, but it has to be there and enabled for the slot to have an area
// that can be pressed.
void EnsureSkillHit(Node& slot) {
  auto& image = slot.Need<Image>();
  image.SetEnabled(true);
  image.color = kWhite.WithAlpha(kUnseenAlpha);
  slot.Need<Button>();
}

// Only graphics whose node has a button of its own keep taking presses. Icons and frames lying
// over the slot would otherwise catch them.
void DisableChildRaycasts(Node& slot) {
  slot.Each<Graphic>([](Graphic& graphic) {
    graphic.hit = graphic.node().Get<Button>() && !ControlsLayout::IsMoveHandle(graphic.node());
  });
}

void PrepareSlotButton(Button& button) {
  button.interactable = true;
  button.look.kind = ButtonLook::Kind::None;
  if (auto image = button.node().Get<Image>()) {
    image->SetEnabled(true);
    // Only raises the alpha: an image at 0.8 stays as it is, and one at 0 gets 0.02.
    image->color.a = std::max(image->color.a, kUnseenAlpha);
    button.target = image;
  }
  if (auto group = button.node().Get<CanvasGroup>())
    group->blocksHits = group->interactable = group->ignoreAbove = true;
}

}  // namespace

// The defaults are remembered after the fan is spread and before anything saved is applied.
void CombatControls::Wire(QelHotkeyHud& bar) {
  _bar = bar;
  if (auto attack = node().Find("R", Case::Ignore)) _attack = attack->rect;
  _extraHolder = node().Find("SkillBarsEk", Case::Ignore);
  // A stored count outside the range is brought back into it, since RebuildExtraSlots makes as
  // many slots as this says.
  _extraCount = std::clamp(Prefs::Int(kExtraCountKey), 0, kMaxExtraSlots);
  CombatButtons::Wire(node());
  WirePageSelector();
  WirePages();
  SpreadStartingSkills();
  for (std::string_view name : kUnusedControls)
    if (auto unused = node().Find(name, Case::Ignore)) unused->SetActive(false);
  _layout.RememberDefaults(node());
  // Measured before there are extra slots and before saved places are applied, so the reach is
  // that of the default controls. LoadLayout needs it for the scale.
  MeasureReach();
  RebuildExtraSlots();
  LoadLayout();
}

void CombatControls::WirePageSelector() {
  auto selector = node().Find("PAGE", Case::Ignore);
  if (!selector) return;
  if (auto left = QelSafeArea::Find(*selector, "Left"))
    OnClick(NeedControl(*left).node(), *_bar, &QelHotkeyHud::PagePrev);
  if (auto right = QelSafeArea::Find(*selector, "Right"))
    OnClick(NeedControl(*right).node(), *_bar, &QelHotkeyHud::PageNext);
}

void CombatControls::WirePages() {
  auto bars = node().Find("SkillBars", Case::Ignore);
  // A missing bar, page or slot is passed over and its entry stays null, so users of _pages and
  // _skills check for that.
  for (size_t page = 0; bars && page < kPages; ++page) {
    _pages[page] = QelSafeArea::Find(*bars, fmt::format("Slot{}", page + 1));
    for (size_t slot = 0; _pages[page] && slot < kSlots; ++slot)
      if (auto skill = QelSafeArea::Find(*_pages[page], fmt::format("Skill{}", slot)))
        _skills[page][slot] = WireSkillSlot(*skill, int(slot));
  }
}

// The order counts: EnsureSkillHit gives the slot its button before DisableChildRaycasts looks for
// buttons, or the slot's own image would stop taking presses. Positions below kSlots are those of
// a page, and extra slots follow from kSlots on.
HotkeySlotView& CombatControls::WireSkillSlot(Node& slot, int position) {
  slot.SetActive(true);
  EnsureSkillHit(slot);
  HotkeySlotView& view = HotkeySlotView::OfControls(slot);
  DisableChildRaycasts(slot);
  slot.Each<Button>([&](Button& button) {
    if (ControlsLayout::IsMoveHandle(button.node())) return;
    PrepareSlotButton(button);
    HotkeyDropZone::Add(button.node(), *_bar, position);
  });
  return view;
}

void CombatControls::SpreadStartingSkills() {
  if (!_pages[0] || !_pages[0]->rect || !_attack) return;
  for (size_t slot = 0; slot < kSlots; ++slot) {
    // The first page's rectangle serves for all pages, so a slot stays in its place when the page
    // is turned.
    const Vec2 pos = ControlsLayout::FanAnchored(*_pages[0]->rect, _attack.get(), kStartFanDeg[slot], {1, 0}, 1);
    for (auto& page : _skills)
      if (page[slot]) page[slot]->node().rect->SetPos(pos);
  }
}

std::vector<Ref<HotkeySlotView>> CombatControls::ShowPage(int page) {
  for (int other = 0; other < kPages; ++other)
    if (auto& object = _pages[size_t(other)]) object->SetActive(other == page);
  const auto& skills = _skills.at(size_t(page));
  std::vector<Ref<HotkeySlotView>> views(skills.begin(), skills.end());
  views.insert(views.end(), _extraSlots.begin(), _extraSlots.end());
  // Extra slots that couldn't be made are filled up with nulls, so the length depends on the count
  // alone. The page must be below kPages, as at throws otherwise.
  views.resize(size_t(kSlots + _extraCount));
  return views;
}

// ---- Extra slots

UiRect* CombatControls::AddExtraSlot() {
  if (_extraCount >= kMaxExtraSlots) return nullptr;
  SetExtraCount(_extraCount + 1);
  // None is made when the holder or the first skill slot is missing.
  if (_extraSlots.empty()) return nullptr;
  // A new one lies round the attack button, which the player may move later.
  UiRect* slot = _extraSlots.back()->node().rect;
  MoveToFreePlace(*slot);
  ControlsLayout::SavePlace(*slot);
  return slot;
}

// Another control may have been moved to its place, or added there when the chat was larger.
void CombatControls::MoveToFreePlace(UiRect& slot) {
  // A slot that is free already isn't moved. When every place is taken, it stays at the last one
  // tried.
  for (int place = 0; place < kPlaces && LiesOnAnother(slot); ++place)
    ControlsLayout::KeepInsideCanvas(slot.SetPos(ExtraSlotPosition(place)));
}

// All of them are round. Those on the other pages count, too.
bool CombatControls::LiesOnAnother(const UiRect& slot) {
  const PixelBox own = PixelBox::Of(slot);
  const auto editor = node().Find("ControlsEditor", Case::Ignore);
  bool covered = false;
  node().Each<Button>([&](const Button& button) {
    // ActiveSelf asks for the node's own state, so a button under a hidden page still counts.
    if (!button.node().ActiveSelf() || button.node().IsWithin(slot.node())) return;
    if (editor && button.node().IsWithin(*editor)) return;
    const PixelBox other = PixelBox::Of(*button.node().rect);
    const Vec2 apart = (own.min + own.max - other.min - other.max) / 2.f;
    // Two circles overlap when their centres are closer than the sum of their radii, which is half
    // the sum of the widths: for widths of 50 and 90, closer than 70. Circles that just touch
    // don't count.
    covered |= glm::length(apart) < (own.max.x - own.min.x + other.max.x - other.min.x) / 2;
  });
  return covered;
}

void CombatControls::RemoveExtraSlot() {
  if (_extraCount > 0) SetExtraCount(_extraCount - 1);
}

void CombatControls::SetExtraCount(int count) {
  _extraCount = count;
  Prefs::SetInt(kExtraCountKey, count);
  Prefs::Save();
  RebuildExtraSlots();
  // The views are new after a rebuild, so the bar has to fill in their icons again.
  _bar->RefreshIcons();
}

void CombatControls::RebuildExtraSlots() {
  // The list is emptied before the nodes are destroyed, so it holds no dead slots if the next line
  // returns.
  for (auto& slot : std::exchange(_extraSlots, {}))
    if (slot) Destroy(slot->node());
  if (!_extraHolder || _extraCount == 0 || !_skills[0][0]) return;
  _extraHolder->SetActive(true);
  for (int index = 0; index < _extraCount; ++index) MakeExtraSlot(_skills[0][0]->node(), index);
  QelOrnateHud::SquareSkillSlots(*_extraHolder);  // a new one looks as it will at the next start
  KeepExtraSlotsInside();
}

// The default is remembered between placing the slot on its ring and loading its saved place. The
// other way round, a reset would bring back the place to which the player had moved it.
void CombatControls::MakeExtraSlot(Node& pattern, int index) {
  Node& slot = Copy(pattern, _extraHolder.get());
  slot.SetName(fmt::format("ExtraSkill{}", index));
  Centred(kExtraSlotSize, kExtraSlotSize, ExtraSlotPosition(index)).Put(*slot.rect);
  slot.rect->SetScale(Vec2(1));
  _extraSlots.push_back(WireSkillSlot(slot, kSlots + index));
  _layout.RememberDefault(*slot.rect);
  ControlsLayout::Load(*slot.rect);
}

// On a tablet some places on the rings lie on the chat.
Vec2 CombatControls::ExtraSlotPosition(int index) const {
  if (!_extraHolder->rect) return Vec2(0);
  // Counts only places off the chat: if place 0 lies on it and 1 and 2 don't, index 1 gets place
  // 2. When too few are free, the chat is ignored.
  for (int place = 0, free = 0; place < kPlaces; ++place)
    if (const Vec2 pos = PlaceOnRings(place); !IsOnChat(pos) && free++ == index) return pos;
  return PlaceOnRings(index);
}

// The division chooses the ring and the remainder the angle. Place kSlots + 1 lies on the second
// ring, at 1.55 + 0.52 = 2.07 times the radius and 144 degrees.
Vec2 CombatControls::PlaceOnRings(int place) const {
  const float ring = kFirstExtraRing + kExtraRingStep * float(place / kSlots);
  return ControlsLayout::FanAnchored(*_extraHolder->rect, _attack.get(), kStartFanDeg[place % kSlots], Vec2(0.5f),
                                     ring);
}

bool CombatControls::IsOnChat(Vec2 extraSlot) const {
  constexpr float kRadius = 41;  // with its frame
  const auto* chat = QelChatHud::Instance();
  if (!chat || !chat->Root()) return false;
  const UiRect& space = *_extraHolder->rect;
  // The comparison is made on the screen, where both canvases can be measured alike; that is why
  // the radius is scaled, too.
  const Vec2 centre = space.ToScreen(space.Local().Center() + extraSlot);
  return PixelBox{centre, centre}.Overlaps(PixelBox::Of(*chat->Lines().rect), kRadius * space.WorldScale().x);
}

void CombatControls::KeepExtraSlotsInside() {
  if (_extraHolder) _extraHolder->SetIndex(-1);
  for (size_t index = 0; index < _extraSlots.size(); ++index) {
    UiRect& slot = *_extraSlots[index]->node().rect;
    // A slot that had to be pushed inside goes to its place on the rings instead of staying at the
    // edge, and that place is kept inside as well.
    if (!ControlsLayout::KeepInsideCanvas(slot)) continue;
    ControlsLayout::KeepInsideCanvas(slot.SetPos(ExtraSlotPosition(int(index))));
  }
}

// ---- The whole layout

// Of those in the lower right corner, as far as a phone's chat and top bars leave it free. Others may stand elsewhere.
void CombatControls::MeasureReach() {
  // This leaves 1920 - 900 = 1020 units to the left and 1080 - 142 - 92 = 846 upwards from the
  // corner. A graphic that reaches further in either direction is left out entirely, or it would
  // make all the controls smaller.
  constexpr Vec2 kCorner = Vec2(1920, 1080) - Vec2(kChat, kTopBars + kCameraButton);
  const PixelBox panel = PixelBox::Of(*node().rect);
  node().Each<Graphic>([&](const Graphic& graphic) {
    if (!graphic.node().Active() || graphic.color.a <= 0) return;
    const PixelBox part = PixelBox::Of(*graphic.node().rect);
    const Vec2 reach = Vec2(panel.max.x - part.min.x, part.max.y - panel.min.y) / node().rect->WorldScale();
    if (reach.x <= kCorner.x && reach.y <= kCorner.y) _reach = glm::max(_reach, reach);
  });
}

// The controls end where the chat and the camera's button are by default: what the player moves himself may lie over
// them, and doesn't make them smaller.
float CombatControls::FittingScale() const {
  // The player's setting is the upper limit, so fitting can only shrink the controls. kMinScale
  // holds even where they don't fit.
  const float wanted = std::clamp(QelSettings::ControlsScale, ControlsLayout::kMinScale, ControlsLayout::kMaxScale);
  const auto own = node().Above<Canvas>(), hud = hudCanvas ? hudCanvas->Above<Canvas>() : nullptr;
  if (!own || !hud) return wanted;
  // The bars are converted from the HUD's units to those of this canvas: with scales of 2 and 1
  // they take 284, and with the camera's button 376.
  const float top = kTopBars * hud->Scale() / own->Scale() + kCameraButton;
  const Vec2 largest = (node().Parent()->rect->Local().size - Vec2(kChat, top)) / _reach;
  return std::clamp(std::min(largest.x, largest.y), ControlsLayout::kMinScale, wanted);
}

void CombatControls::SetScale(float scale) {
  _scale = scale;
  for (std::string_view name : {"SkillBars", "Controls"})
    if (auto group = node().Find(name, Case::Ignore); group && group->rect) group->rect->SetScale(Vec2(scale));
}

void CombatControls::LoadLayout() {
  // Everything goes back to its default first, so a control without a saved place doesn't stay
  // where it was. The extra slots are checked last, when scale and places are settled.
  _layout.PutBack(node());
  SetScale(FittingScale());  // of two groups, which a layout may let the player move as well
  ControlsLayout::LoadAll(node());
  QelOrnateHud::SquareSkillSlots(node());
  KeepExtraSlotsInside();
}

void CombatControls::ResetLayout() {
  // The saved places are forgotten before LoadLayout runs, which would otherwise apply them again.
  _layout.Forget();
  SetExtraCount(0);
  LoadLayout();
}
