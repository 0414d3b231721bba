// Where the hotkey bar stands and how large it is, and its share in arranging the whole HUD.
#include "boot/settings.h"
#include "engine/platform/prefs.h"
#include "ui/core/safe_area.h"
#include "ui/mobile/hud_place.h"
#include "ui/mobile/mobile_hud_factory.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/mobile/mobile_touch_controls.h"
#include "ui/screens/hotkeys/controls_editor.h"
#include "ui/screens/hotkeys/controls_layout.h"
#include "ui/screens/hotkeys/hotkey_hud.h"
#include "ui/screens/hotkeys/hud_layout_edit.h"
#include "ui/screens/hotkeys/panel_dodge.h"
#include "ui/screens/hotkeys/plain_hotkey_bar.h"

namespace {

constexpr float kRoomForSkillWindow = 180, kAttackSize = 110;

struct Widget {
  std::string_view id;
  UiRect* rect;  // none when the HUD lacks it
  Vec2 home;
};

UiRect* RectAt(const Node* parent, std::string_view path) {
  auto found = parent ? QelSafeArea::Find(*parent, path) : nullptr;
  return found ? found->rect : nullptr;
}

// Settings is looked up inside the cluster. The joystick, the target button and the channel
// display stand beside the root, hence the search from its parent. A widget that isn't found keeps
// its entry with a null rect, which ResetLayout skips.
std::vector<Widget> WidgetsAround(Node& root, UiRect& cluster, Vec2 clusterHome) {
  using namespace QelHudLayout;
  return {
      {.id = Cluster, .rect = &cluster, .home = clusterHome},
      {.id = CmdStrip, .rect = RectAt(&root, "CmdStrip"), .home = {-8, 0}},
      {.id = Settings, .rect = RectAt(&cluster.node(), "Settings"), .home = QelMobileHudFactory::kSettingsHome},
      {.id = Joystick, .rect = RectAt(root.Parent(), "MobileTouch/Joystick"), .home = QelMobileHudFactory::kStickHome},
      {.id = Target, .rect = RectAt(root.Parent(), "MobileTouch/TargetBtn"), .home = QelMobileHudFactory::kTargetHome},
      {.id = Channel, .rect = RectAt(root.Parent(), "ServerChannelHud"), .home = {-14, -12}},
  };
}

}  // namespace

// Falls back to the root's rect when the cluster is gone, and is null when there is neither.
Ref<UiRect> QelHotkeyHud::SkillCluster() const { return _cluster || !_root ? _cluster : Ref<UiRect>(_root->rect); }

void QelHotkeyHud::SetAttackVisible(bool visible) {
  if (_attack) _attack->SetActive(visible);
}

void QelHotkeyHud::ApplyControlsScale() {
  // The clamped value is what the prefs keep, so a setting out of range isn't written there.
  const float scale = std::clamp(QelSettings::ControlsScale, ControlsLayout::kMinScale, ControlsLayout::kMaxScale);
  Prefs::SetFloat("QelControlsScale", scale);
  if (_plainBar) _cluster->SetScale(Vec2(scale));  // the combat controls follow the setting by themselves
}

void QelHotkeyHud::ApplyControlSizes() {
  // The button is square: a saved scale of 1.5 makes it 165 by 165.
  if (_attack && _attack->rect) _attack->rect->SetSize(Vec2(kAttackSize * QelHudLayout::Load().attackScale));
}

void QelHotkeyHud::ApplyStickScale() {
  if (auto* touch = QelMobileTouchControls::Instance()) touch->ApplySavedScale(QelHudLayout::Load().joystickScale);
}

void QelHotkeyHud::BringToFront() {
  if (!_root) return;
  _root->SetIndex(-1);
  // Raising the bar would leave it over windows that are open, so these are raised again after it.
  QelMobilePanelLayout::RaiseOpenPanels(*_root);
}

// ---- Arranging the whole HUD

void QelHotkeyHud::ToggleLayoutEdit() {
  QelHudLayout::Editing = !QelHudLayout::Editing;
  if (_plainBar) _plainBar->Arrange();
  QelHudPlace::SetFinishVisible(QelHudLayout::Editing);
  // Runs on leaving the mode, when the widgets stand where the player has put them.
  if (!QelHudLayout::Editing) PersistWidgetLayout();
}

void QelHotkeyHud::PersistWidgetLayout() {
  if (!_root || !_cluster) return;
  // Starts from the saved file, because it also holds the attack and joystick scales, which would
  // fall back to their defaults if a fresh one were saved.
  QelHudLayoutFile file = QelHudLayout::Load();
  file.slotCount = VisibleSlots();
  for (const Widget& widget : WidgetsAround(*_root, *_cluster, _clusterHome))
    QelHudLayout::Capture(file, widget.id, widget.rect);
  QelHudLayout::Save(file);
}

// Ends one kind of editing at a call, the combat controls' own first. With neither under way it
// does nothing, so it can be called whenever a life ends.
void QelHotkeyHud::FinishLayout() {
  if (_editor && _editor->IsEditing())
    _editor->SetEditMode(false);
  else if (QelHudLayout::Editing)
    ToggleLayoutEdit();
}

void QelHotkeyHud::ResetLayout() {
  QelHudLayoutFile defaults;
  // The defaults must be saved before the calls below, since ApplyControlSizes and ApplyStickScale
  // read their scales back from the saved layout.
  QelHudLayout::Save(defaults);
  if (_root && _cluster)
    for (const Widget& widget : WidgetsAround(*_root, *_cluster, _clusterHome))
      if (widget.rect) widget.rect->SetPos(widget.home);
  if (_plainBar) _plainBar->Arrange();
  ApplyControlSizes();
  ApplyStickScale();
  QelHudPlace::RestoreDefaults();
}
