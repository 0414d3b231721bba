/*
 * Runs the mode in which the combat controls are moved and scaled. SetEditMode is the one switch:
 * it sets the shared flag QelHudLayout::Editing, the canvas order, the menu and the move handles,
 * and Wire ends by calling it with false. Inside the mode, pressing a handle selects its parent
 * for the slider, and every release or slider change is written at once through ControlsLayout.
 * Update reloads the layout when the screen or the fitting scale changes, and LateUpdate keeps
 * EDIT in view during play.
 */
#include "ui/screens/hotkeys/controls_editor.h"

#include "engine/ui/canvas.h"
#include "model/chat/msg_bus.h"
#include "ui/core/kit/drag_move.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/panel.h"
#include "ui/core/kit/pixel_box.h"
#include "ui/core/safe_area.h"
#include "ui/core/uif/uif_builder.h"
#include "ui/mobile/export_overlay.h"
#include "ui/mobile/hud_place.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/screens/hotkeys/combat_controls.h"
#include "ui/screens/hotkeys/combat_press.h"
#include "ui/screens/hotkeys/hud_art.h"
#include "ui/screens/hotkeys/hud_layout_edit.h"
#include "ui/screens/hotkeys/panel_dodge.h"
#include "ui/screens/hotkeys/skill_coach.h"

namespace {

constexpr Place kEditPlace{.min = {0.5f, 1}, .max = {0.5f, 1}, .pivot = {0.5f, 0}, .pos = {0, 16}, .size = {96, 96}};
constexpr Color kEditingTint{1, 0.84f, 0.42f}, kWellColor{0.09f, 0.06f, 0.04f, 0.96f}, kEditText{1, 0.9f, 0.52f};
constexpr Color kEditHighlighted{1, 0.94f, 0.72f}, kEditPressed{0.82f, 0.66f, 0.28f};

// The layout's own part of that name, or a new one.
template <class T>
T& EnsureEditPart(Node& parent, std::string_view name, const Place& place) {
  auto there = QelSafeArea::Find(parent, name);
  T& graphic = (there ? *there : Node::Create(name, &parent)).template Need<T>();
  place.Put(*graphic.node().rect);
  graphic.hit = false;
  return graphic;
}

void PaintRound(Image& image, std::shared_ptr<Sprite> sprite, Color color) {
  image.sprite = std::move(sprite);
  image.color = color;
  image.kind = Image::Kind::Simple;
  image.keepAspect = true;
}

void WriteEditCaption(Text& caption) {
  caption.Set("EDIT");
  caption.style = FontStyle::Bold;
  caption.size = 18;
  caption.align = Align::Center;
  caption.color = kEditText;
  caption.wrap = caption.cut = false;
  QelUifBuilder::EnsureTextOutline(caption);
}

}  // namespace

void ControlsMoveHandle::OnPointerDown(PointerEvent&) {
  if (editor) editor->SelectEditTarget(*node().Parent()->rect);
}

void ControlsEditor::Wire(CombatControls& controls) {
  _controls = controls;
  _editor = node().Find("ControlsEditor", Case::Ignore);
  _menu = _editor ? _editor->Find("Menu", Case::Ignore) : nullptr;
  if (_menu) WireMenu();
  // Must be read before SetEditMode first runs, because that changes the canvas order and later
  // returns to this value.
  _order = node().Above<Canvas>()->order;
  EnsureEditButton();
  SetEditMode(false);
}

void ControlsEditor::WireMenu() {
  using Action = void (ControlsEditor::*)();
  static constexpr std::pair<std::string_view, Action> kButtons[] = {{"Add", &ControlsEditor::AddExtraSlot},
                                                                     {"remove", &ControlsEditor::RemoveExtraSlot},
                                                                     {"reset", &ControlsEditor::Reset},
                                                                     {"Save", &ControlsEditor::Save},
                                                                     {"close", &ControlsEditor::Close}};
  for (auto [name, action] : kButtons)
    if (auto button = QelSafeArea::Find(*_menu, name)) OnClick(NeedControl(*button).node(), *this, action);
  if (auto element = QelSafeArea::Find(*_menu, "Slider")) _slider = element->Get<Slider>();
  if (!_slider) return;
  _slider->min = ControlsLayout::kMinScale;
  _slider->max = ControlsLayout::kMaxScale;
  _slider->whole = false;
  _slider->SetSilently(1);
  // Listeners of an earlier wiring are dropped, or each move of the slider would be handled more
  // than once.
  _slider->onChange.Clear();
  _slider->onChange.Add(*this, &ControlsEditor::OnSelectedScale);
}

void ControlsEditor::EnsureEditButton() {
  auto selector = node().Find("PAGE", Case::Ignore);
  if (!selector) return;
  _editFrame = EnsureEditPart<Image>(*selector, "EditControls", kEditPlace);
  Node& element = _editFrame->node();
  element.rect->SetScale(Vec2(1));
  PaintRound(*_editFrame, QelHudArt::Frame(), kWhite);
  PaintRound(EnsureEditPart<Image>(element, "Well", Centred(66, 66)), QelHudArt::Well(), kWellColor);
  WriteEditCaption(EnsureEditPart<Text>(element, "Text", Stretched(8, 8, 8, 10)));
  auto& button = element.Need<Button>();
  button.target = _editFrame;
  button.look.normal = kWhite;
  button.look.highlighted = kEditHighlighted;
  button.look.pressed = kEditPressed;
  button.look.fade = 0.06f;
  OnClick(
      element, *this, [this] { SetEditMode(!_editMode); }, Tap::Make);
}

void ControlsEditor::SetEditMode(bool on) {
  PanelDodge::Of(node()).Suspend(on);
  _editMode = QelHudLayout::Editing = on;
  _pushed = Vec2(0);  // from here on its place is the player's
  if (_editor) _editor->SetActive(on);
  if (_menu) _menu->SetActive(on);
  // A control that is dropped on the menu lies over it, so that it can be taken again.
  const auto menuLayer = on && _menu ? _menu->Above<Canvas>() : nullptr;
  // With the menu on layer 10 and the controls on 5, they rise to 11; controls already on 20 stay
  // there. EDIT then goes at least one above the result.
  const int order = menuLayer ? std::max(menuLayer->order + 1, _order) : _order;
  node().Above<Canvas>()->order = order;
  if (_editFrame)  // whatever lies over it could never be moved away
    QelMobilePanelLayout::RaiseOverlay(*_editFrame->node().rect,
                                       std::max(order + 1, QelQelmExportControls::kAboveAllControls));
  if (!on) _selected = nullptr;
  // Reads _editMode, so it has to come after that has been set.
  SetMoveHandles();
  if (_editFrame) _editFrame->color = on ? kEditingTint : kWhite;
  QelSkillCoach::NotifyEdit(on);
  QelHudPlace::SetFinishVisible(QelHudLayout::Editing);
}

// The player may unfold or turn the phone, or choose other sizes. While the controls make room for a window, some are
// outside the screen.
void ControlsEditor::Update() {
  // The exchange hands back the size seen in the last frame and stores the present one, so a
  // change of screen is noticed in one frame only.
  const bool sameScreen = std::exchange(_screen, Device::ScreenSize()) == Device::ScreenSize();
  if (sameScreen && _controls->FittingScale() == _controls->Scale()) return;
  PanelDodge::Of(node()).AtHome([this] { _controls->LoadLayout(); });
  // A push measured before the reload must not be subtracted from the place that the reload has
  // set.
  _pushed = Vec2(0);
}

// EDIT hangs on the page selector, which may have been dragged to the edge of this screen or of a larger one.
void ControlsEditor::LateUpdate() {
  constexpr float kTopBars = 0.22f;  // of the height: they would cover it
  const auto canvas = _editMode || !_editFrame ? nullptr : node().Above<Canvas>();
  if (!canvas) return;
  PixelBox screen = PixelBox::Of(*canvas->Root()->node().rect);
  // On a canvas 1000 pixels high that starts at 0, EDIT may reach up to 780. With its top edge at
  // 800, the selector goes down by 20.
  screen.max.y -= kTopBars * (screen.max.y - screen.min.y);
  UiRect& selector = *_editFrame->node().Parent()->rect;
  selector.SetPos(selector.Pos() - _pushed);
  const Vec2 own = selector.Pos();
  const PixelBox edit = PixelBox::Of(*_editFrame->node().rect);
  // The first term is positive where EDIT sticks out past the lower bounds, the second negative
  // where it passes the upper ones; both are 0 when it fits.
  const Vec2 back = glm::max(screen.min - edit.min, 0.f) + glm::min(screen.max - edit.max, 0.f);
  if (back != Vec2(0)) selector.SetWorldPos(selector.WorldPos() + back);
  // Taken from Pos instead of keeping `back`, which is in screen pixels, while the push is undone
  // in the units of Pos.
  _pushed = selector.Pos() - own;
}

// EDIT lies over whatever is dropped on it, so it is a handle itself, and moves away with the page selector.
void ControlsEditor::SetMoveHandles() {
  // Switched off first, and on again by LetMove only in edit mode and if the page selector has a
  // handle. In play a finger on EDIT therefore drags nothing.
  if (_editFrame) _editFrame->node().Need<DragMove>().SetEnabled(false);
  for (Node* handle : ControlsLayout::MoveHandles(node())) {
    handle->SetActive(_editMode);
    if (!_editMode || !handle->Parent()->rect) continue;
    handle->SetIndex(-1);
    if (auto image = handle->Get<Image>()) {
      image->SetEnabled(true);
      image->hit = true;
    }
    handle->Need<ControlsMoveHandle>().editor = *this;
    LetMove(*handle, *handle->Parent()->rect);
    if (_editFrame && _editFrame->node().Parent() == handle->Parent())
      LetMove(_editFrame->node(), *handle->Parent()->rect);
  }
}

void ControlsEditor::LetMove(Node& handle, UiRect& control) {
  auto& drag = handle.Need<DragMove>();
  drag.SetEnabled(true);
  drag.target = control;
  // The drag may leave the control anywhere. A place whose centre is off the screen is saved as
  // well, and ControlsLayout::Load refuses it later.
  drag.keepInside = false;
  // SetMoveHandles comes through here again after every added or removed slot, so the handler is
  // set, not added, to save once per release.
  drag.onReleased.Set(*this, [control = drag.target] { ControlsLayout::SavePlace(*control); });
}

void ControlsEditor::SelectEditTarget(UiRect& control) {
  _selected = control;
  // Silent, because a change that is heard runs OnSelectedScale. Merely touching a control of
  // scale 2.5 would then shrink it to 2 and save that.
  if (_slider) _slider->SetSilently(std::clamp(control.Scale().x, _slider->min, _slider->max));
}

// Without a selected control the slider changes nothing, though the coach still hears of it. The
// one value goes to both axes.
void ControlsEditor::OnSelectedScale(float scale) {
  QelSkillCoach::NotifyScaled();
  if (!_selected) return;
  _selected->SetScale(Vec2(std::clamp(scale, ControlsLayout::kMinScale, ControlsLayout::kMaxScale)));
  ControlsLayout::SaveScale(*_selected);
}

void ControlsEditor::AddExtraSlot() {
  if (UiRect* slot = _controls->AddExtraSlot()) {
    // The handles are collected afresh, which is how the new slot's handle is shown and tied to
    // its own parent.
    SetMoveHandles();
    SelectEditTarget(*slot);
  } else {
    QelMsgBus::System("This page is full.");
  }
  QelSkillCoach::NotifyAdded();
}

void ControlsEditor::RemoveExtraSlot() {
  _controls->RemoveExtraSlot();
  SetMoveHandles();
}

void ControlsEditor::Reset() {
  // The slider goes back to 1 with nothing selected, so it has no effect until a handle is pressed
  // again.
  _selected = nullptr;
  if (_slider) _slider->SetSilently(1);
  _controls->ResetLayout();
}

// Each change has been saved when it was made.
void ControlsEditor::Save() { QelSkillCoach::NotifySaved(); }
