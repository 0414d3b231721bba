/*
 * Builds the plain hotkey bar from the pack's layout, or from the factory's when there is none,
 * and keeps it in step with the layout file. Mount wires the slots and buttons once;
 * PlaceForCharacter then puts the movable parts in their saved places and calls Arrange, which
 * sizes and shows the slots. The buttons that add a slot or change a size write the file first and
 * then apply it by reading it again, so the file decides, not the members.
 */
#include "ui/screens/hotkeys/plain_hotkey_bar.h"

#include "ui/core/kit/drag_move.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/root/settings_hud.h"
#include "ui/core/safe_area.h"
#include "ui/mobile/mobile_hud_factory.h"
#include "ui/screens/hotkeys/combat_press.h"
#include "ui/screens/hotkeys/hotkey_drop_zone.h"
#include "ui/screens/hotkeys/hotkey_hud.h"
#include "ui/screens/hotkeys/hotkey_slot_view.h"
#include "ui/screens/hotkeys/hud_layout_edit.h"

namespace {

constexpr float kSlotSize = 78, kScaleStep = 0.1f;

template <class F>
void WireClick(Node& parent, std::string_view name, Component& owner, F action) {
  if (auto button = QelSafeArea::Find(parent, name)) OnClick(*button, owner, std::move(action));
}

template <class F>
void ChangeLayoutFile(F change) {
  QelHudLayoutFile file = QelHudLayout::Load();
  change(file);
  QelHudLayout::Save(file);
}

}  // namespace

Ref<PlainHotkeyBar> PlainHotkeyBar::Mount(Node& canvas, QelHotkeyHud& bar) {
  Ref<Node> root = QelMobileHudFactory::TryInstantiate("HotkeyHud", canvas);
  if (!root) root = QelMobileHudFactory::BuildHotkeyHud(canvas);
  root->layer = canvas.layer;
  auto cluster = QelSafeArea::Find(*root, "SkillCluster");
  if (!cluster || !cluster->rect) {
    // The root is already on the canvas, so it must go before the throw, or half a bar would stay
    // there.
    Destroy(*root);
    throw std::runtime_error("HotkeyHud missing SkillCluster");
  }
  auto& plain = root->Add<PlainHotkeyBar>();
  plain._bar = bar;
  plain._cluster = cluster;
  if (auto strip = QelSafeArea::Find(*root, "CmdStrip")) strip->SetActive(false);
  // Wire uses _bar and _cluster, so they are set first.
  plain.Wire();
  plain.EnsureEditBanner();
  return plain;
}

void PlainHotkeyBar::Wire() {
  QelMobileHudFactory::ReapplySprites(node());
  // A layout may lack some of the eight slots; their places stay empty, so an index in _slots is
  // still the number in the slot's name.
  _slots.resize(QelHudLayout::MaxSlots);
  for (size_t position = 0; position < _slots.size(); ++position)
    if (auto slot = QelSafeArea::Find(*_cluster, fmt::format("Hotkey_{}", position))) {
      _slots[position] = HotkeySlotView::OfPlainBar(*slot);
      HotkeyDropZone::Add(*slot, *_bar, int(position));
    }
  WireClick(*_cluster, "Attack", *this, CombatButtons::Attack);
  WireClick(*_cluster, "Prev", *this, [this] { _bar->PagePrev(); });
  WireClick(*_cluster, "Next", *this, [this] { _bar->PageNext(); });
  WireClick(*_cluster, "AddSlot", *this, [this] { AddVisibleSlot(); });
  WireClick(*_cluster, "Settings", *this, QelSettingsHud::Toggle);
  MakeMovable(*_cluster, QelHudLayout::Cluster);
  if (auto settings = QelSafeArea::Find(*_cluster, "Settings")) MakeMovable(*settings, QelHudLayout::Settings);
}

void PlainHotkeyBar::MakeMovable(Node& element, std::string_view widgetId) {
  QelMobileHudFactory::MakeDraggable(element, widgetId);
  // The id is only a view and must outlive the bar, as the constants in QelHudLayout do.
  _movables.push_back({.id = widgetId, .rect = *element.rect, .home = element.rect->Pos()});
}

void PlainHotkeyBar::EnsureEditBanner() {
  _editBanner = QelSafeArea::Find(node(), "EditBanner");
  if (!_editBanner) _editBanner = QelMobileHudFactory::BuildEditBanner(node());
  WireClick(*_editBanner, "Done", *this, [this] { _bar->ToggleLayoutEdit(); });
  WireClick(*_editBanner, "Reset", *this, [this] { _bar->ResetLayout(); });
  WireClick(*_editBanner, "HotkeyPlus", *this, [this] { NudgeHotkeyScale(kScaleStep); });
  WireClick(*_editBanner, "HotkeyMinus", *this, [this] { NudgeHotkeyScale(-kScaleStep); });
  WireClick(*_editBanner, "StickPlus", *this, [this] { NudgeStickScale(kScaleStep); });
  WireClick(*_editBanner, "StickMinus", *this, [this] { NudgeStickScale(-kScaleStep); });
}

std::vector<Ref<HotkeySlotView>> PlainHotkeyBar::VisibleSlots() const {
  // Gives nothing before the first Arrange, and may hold empty refs where the layout lacks a slot.
  return {_slots.begin(), _slots.begin() + _visibleSlots};
}

void PlainHotkeyBar::PlaceForCharacter() {
  const QelHudLayoutFile file = QelHudLayout::Load();
  for (const Movable& widget : _movables) {
    // Back home first: Apply leaves a widget alone when the file has no place for it, and it would
    // keep the last character's.
    widget.rect->SetPos(widget.home);
    QelHudLayout::Apply(file, widget.id, widget.rect.get());
  }
  KeepInParent(*_cluster->rect);  // it may have been saved on a wider screen
  Arrange();
}

void PlainHotkeyBar::Arrange() {
  const QelHudLayoutFile file = QelHudLayout::Load();
  const auto place = [&](int position) {
    return QelMobileHudFactory::DefaultSlotPos(position, _visibleSlots, file.hotkeyScale);
  };
  // The lambda above reads this member when it is called, so it must be set before the size is
  // worked out.
  _visibleSlots = file.slotCount;
  // At a scale of 1.6 a slot would be 124.8 wide; if the next one's place is only 90 away, it gets
  // 90.
  const float size = std::min(kSlotSize * file.hotkeyScale, glm::distance(place(0), place(1)));  // many have less room
  for (int position = 0; position < QelHudLayout::MaxSlots; ++position) {
    const auto& slot = _slots[size_t(position)];
    if (!slot || !slot->node().rect) continue;
    slot->node().SetActive(position < _visibleSlots);
    slot->node().rect->SetSize(Vec2(size)).SetPos(place(position));
  }
  // While editing, the button shows even with eight slots, and AddVisibleSlot then does nothing.
  if (auto add = QelSafeArea::Find(*_cluster, "AddSlot"))
    add->SetActive(_visibleSlots < QelHudLayout::MaxSlots || QelHudLayout::Editing);
  _editBanner->SetActive(QelHudLayout::Editing);
  _bar->RefreshIcons();
}

void PlainHotkeyBar::AddVisibleSlot() {
  if (_visibleSlots >= QelHudLayout::MaxSlots) return;
  ChangeLayoutFile([this](QelHudLayoutFile& file) { file.slotCount = _visibleSlots + 1; });
  Arrange();
}

void PlainHotkeyBar::NudgeHotkeyScale(float step) {
  // Save clamps each scale, so 1.55 and a step of 0.1 give 1.6.
  ChangeLayoutFile([step](QelHudLayoutFile& file) {
    file.hotkeyScale += step;
    file.attackScale += step;
  });
  Arrange();
  _bar->ApplyControlSizes();
}

void PlainHotkeyBar::NudgeStickScale(float step) {
  ChangeLayoutFile([step](QelHudLayoutFile& file) { file.joystickScale += step; });
  QelHotkeyHud::ApplyStickScale();
}
