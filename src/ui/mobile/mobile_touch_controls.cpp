/*
 * Turns a finger, the mouse or a locked direction into the local player's movement, and moves the
 * stick's pictures along with it. Bind picks the move controller or else the plain layout and
 * wires its parts. From then on a touch starts in TakeFinger or TakeSlidingFinger, goes through
 * Steer while it is held, and ends in LetGo, which locks the direction or releases it. _finger,
 * _moveLocked and _touchMove hold that state; they are set before the pictures are refreshed and
 * before Publish, since both read them.
 */
#include "ui/mobile/mobile_touch_controls.h"

#include "boot/device_log.h"
#include "engine/platform/input.h"
#include "model/units/player_state.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/panel.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/safe_area.h"
#include "ui/core/touch_claims.h"
#include "ui/mobile/export_overlay.h"
#include "ui/mobile/mobile_hud_factory.h"
#include "ui/mobile/ornate_hud.h"
#include "ui/screens/hotkeys/hud_layout_edit.h"
#include "world/units/local_player.h"

namespace {

constexpr Vec2 ParkBack{276, 590}, ParkKnob{276, 588};
constexpr float kRingSize = 220, kRange = 100;
constexpr float kHitMargin = 24;  // a thumb is thick
// The first two are compared with squared lengths: 0.008 is a push of about 0.09, and 0.04 one of
// 0.2. The third is compared with the forward part alone.
constexpr float kActiveSquared = 0.008f, kLockSquared = 0.04f, kRunShownFrom = 0.55f;
constexpr Color kLockedColor{1, 0.82f, 0.35f, 1};
constexpr std::string_view kLegacyLayout = "MobileTouch";

class QelJoystickZone : public PointerComponent {
 public:
  Ref<QelMobileTouchControls> Owner;

  void OnPointerDown(PointerEvent& e) {
    if (!Owner || QelHudLayout::Editing || e.button != PointerButton::Left) return;
    QelDeviceLog::Line("move down");
    Owner->TakeFinger(e.id, e.pos);
  }
};

class QelRunLockButton : public PointerComponent {
 public:
  Ref<QelMobileTouchControls> Owner;

  void OnPointerDown(PointerEvent&) {
    if (Owner) Owner->ToggleMoveLock();
  }
};

float Squared(Vec2 v) { return glm::dot(v, v); }
// (3, 4) becomes (0.6, 0.8), while a shorter push keeps its length, so half a push stays half.
// Zero never gets to normalize, which would divide by it.
Vec2 AtMostOne(Vec2 v) { return Squared(v) > 1 ? glm::normalize(v) : v; }
bool Lifted(const Touch& touch) { return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled; }

Ref<UiRect> RectOf(Ref<Node> element) { return element ? element->rect : nullptr; }

Place FromBottomLeft(Vec2 pos, float size) {
  return {.min = Vec2(0), .max = Vec2(0), .pivot = Vec2(0.5f), .pos = pos, .size = Vec2(size)};
}

Node& MakeLegacyLayout(Node& canvas) {
  const auto authored = QelMobileHudFactory::TryInstantiate(kLegacyLayout, canvas);
  return authored ? *authored : QelMobileHudFactory::BuildMobileTouch(canvas);
}

// In pixels.
struct Edges {
  float left, bottom, right, top;
};

Edges EdgesOf(const UiRect& rect) {
  const auto corners = rect.Corners();
  return {.left = corners[0].x, .bottom = corners[0].y, .right = corners[2].x, .top = corners[2].y};
}

Vec2 LowerRight(const UiRect& rect) { return {EdgesOf(rect).right, EdgesOf(rect).bottom}; }

// The pad widens the first rectangle: with its right edge at 100 and a pad of 10, a second one
// beginning at 109 overlaps and one at 110 doesn't.
bool WorldOverlaps(const UiRect& first, const UiRect& second, float pad) {
  const Edges a = EdgesOf(first), b = EdgesOf(second);
  return b.left < a.right + pad && b.right > a.left - pad && b.bottom < a.top + pad && b.top > a.bottom - pad;
}

void Shift(UiRect& rect, Vec2 pixels) { rect.SetWorldPos(rect.WorldPos() + pixels); }

}  // namespace

// ---- Binding

void QelMobileTouchControls::Bind(Node& canvas) {
  if (_root) return ParkStick();
  _root = QelQelmExportMoveController::Ensure(canvas);
  _moveController = bool(_root);
  QelPlayerState::Current().Died.Set(*this, &QelMobileTouchControls::Disabled);
  if (_moveController)
    WireMoveController();
  else
    BindLegacy(canvas);
  if (_root) BindTargetButton(canvas);
}

// The order matters: the parts are found first, then all pictures stop taking touches, and after
// that the area and the run button are switched on again. ApplyMove may hang the run button and
// the knob into the ring, so WireRunLock follows it to bring the button to the front there.
void QelMobileTouchControls::WireMoveController() {
  _area = RectOf(_root->Find("JoystickArea", Case::Ignore));
  _back = RectOf(_root->Find("JoystickBack", Case::Ignore));
  _knob = RectOf(_root->Find("MobileJoystick", Case::Ignore));
  FindRunButton();
  for (std::string_view name : {"Arrows", "Center", "Handle"})
    if (auto extra = _root->Find(name, Case::Ignore)) _pressExtras.push_back(extra);
  // Pictures may lie anywhere around the stick: only its area and the run button take touches.
  _root->Each<Graphic>([](Graphic& graphic) { graphic.hit = false; });
  if (_area) WireArea();
  ParkStick();
  QelOrnateHud::ApplyMove(*_root);
  for (const auto& part : {_back, _knob})
    if (part) part->node().Need<HudPart>();
  if (_run) WireRunLock();
  AlignHitToStick();
  const auto found = [](Ref<UiRect> rect) { return rect ? "True" : "False"; };
  QelDeviceLog::Line(fmt::format("move area={} back={} knob={}", found(_area), found(_back), found(_knob)));
}

void QelMobileTouchControls::FindRunButton() {
  _run = QelOrnateHud::FindRun(*_root);
  if (auto icon = _run ? QelSafeArea::Find(*_run, "Image") : nullptr) _runIcon = icon->Get<Image>();
}

void QelMobileTouchControls::WireArea() {
  _area->node().Need<QelJoystickZone>().Owner = *this;
  auto& image = _area->node().Need<Image>();
  if (auto ring = _back ? _back->node().Get<Image>() : nullptr; ring && !image.sprite) image.sprite = ring->sprite;
  image.hit = true;
  image.color = kWhite.WithAlpha(0.04f);
  _area->node().SetIndex(0);  // under the ring, whose run button takes its own touches
}

void QelMobileTouchControls::WireRunLock() {
  _run->SetActive(false);
  if (auto image = _run->Get<Image>()) {
    image->hit = true;
    if (image->color.a < 0.2f) image->color = kWhite;
  }
  _run->Need<QelRunLockButton>().Owner = *this;
  _run->SetIndex(-1);
}

void QelMobileTouchControls::BindLegacy(Node& canvas) {
  _root = MakeLegacyLayout(canvas);
  // Area and ring are one element here, so AlignHitToStick has nothing to do and leaves it the
  // size the layout gave.
  _area = _back = RectOf(QelSafeArea::Find(*_root, "Joystick"));
  if (!_area) return;
  _knob = RectOf(QelSafeArea::Find(_area->node(), "Knob"));
  _area->node().Need<QelJoystickZone>().Owner = *this;
}

// The combat buttons have their own target button; only without them the plain layout's is needed.
void QelMobileTouchControls::BindTargetButton(Node& canvas) {
  const bool needed = !QelSafeArea::Find(canvas.Parent() ? *canvas.Parent() : canvas, "Controls");
  auto layout = QelSafeArea::Find(canvas, kLegacyLayout);
  if (!layout && needed) layout = MakeLegacyLayout(canvas);
  if (!layout) return;
  // With the move controller and the combat buttons the plain layout is hidden whole; with the
  // controller alone, just its stick is. Without the controller the stick stays, and the target
  // button goes if the combat buttons are there. With neither, all of it stays.
  if (_moveController && !needed) return layout->SetActive(false);
  if (auto stick = QelSafeArea::Find(*layout, "Joystick"); stick && _moveController) stick->SetActive(false);
  auto button = QelSafeArea::Find(*layout, "TargetBtn");
  if (!button) return;
  if (!needed) return Destroy(*button);
  OnClick(*button, *this, [] {
    if (auto* player = QelLocalPlayer::Find(); player && !QelHudLayout::Editing) player->SelectNearestEnemy();
  });
  QelHudLayout::Apply(QelHudLayout::Load(), QelHudLayout::Target, button->rect);
  QelMobileHudFactory::MakeDraggable(*button, QelHudLayout::Target);
}

void QelMobileTouchControls::ApplySavedScale(float scale) {
  if (_moveController || !_back) return;
  const Vec2 uniform(std::clamp(scale, QelHudLayout::MinScale, QelHudLayout::MaxScale));
  _back->SetScale(uniform);
  if (_knob) _knob->SetScale(uniform);
}

void QelMobileTouchControls::SetCombatButtonsVisible(bool visible) {
  if (!_root) return;
  auto canvas = _root->Parent() ? QelSafeArea::Find(*_root->Parent(), "HudCanvas") : nullptr;
  auto layout = canvas ? QelSafeArea::Find(*canvas, kLegacyLayout) : nullptr;
  if (!layout) layout = _root->Find(kLegacyLayout);
  if (!layout) return;
  for (std::string_view name : {"TargetBtn", "AttackBtn"})
    if (auto button = QelSafeArea::Find(*layout, name)) button->SetActive(visible);
}

// ---- Steering

void QelMobileTouchControls::Update() {
  FollowFinger();
  // Also without a finger, so that a locked direction reaches the player each frame.
  Publish();
}

void QelMobileTouchControls::Disabled() {
  if (_finger) Release();
}

void QelMobileTouchControls::Destroyed() {
  TouchClaims::stick = {};
  if (auto* player = QelLocalPlayer::Find()) player->SetTouchMove(Vec2(0));
}

void QelMobileTouchControls::Publish() const {
  // The mouse has a negative id too, so a finger of -1 doesn't tell that nothing is held; held
  // does. A locked direction is active without being held.
  TouchClaims::stick = {.held = bool(_finger),
                        .active = _finger || _moveLocked || Squared(_touchMove) > kActiveSquared,
                        .finger = _finger.value_or(-1)};
  if (auto* player = QelLocalPlayer::Find()) player->SetTouchMove(_touchMove);
}

void QelMobileTouchControls::TakeFinger(int finger, Vec2 screen) {
  if (_finger || !_back) return;
  _finger = finger;
  _moveLocked = false;
  // The ring must move before the direction is measured from it: it comes to lie under the finger,
  // so the press itself gives no push.
  if (_moveController) _back->SetWorldPos(screen);  // the plain one stays where the player has put it
  Steer(_back->ToLocal(screen) / kRange);
}

// Pointer events tell of a drag only once it has come some way.
void QelMobileTouchControls::FollowFinger() {
  if (!_finger) return TakeSlidingFinger();
  if (*_finger < 0) {
    const Vec2 mouse = Input::MousePos();
    return Input::MouseDown(0) ? Steer(_back->ToLocal(mouse) / kRange) : LetGo(mouse);
  }
  const auto touch = std::ranges::find(Input::Touches(), *_finger, &Touch::finger);
  // No place is known to test against the run button, so this way of ending can't lock the
  // direction.
  if (touch == Input::Touches().end()) return Release();  // its end was missed
  Lifted(*touch) ? LetGo(touch->pos) : Steer(_back->ToLocal(touch->pos) / kRange);
}

// A thumb that has come down on the world beside the stick.
void QelMobileTouchControls::TakeSlidingFinger() {
  if (!_area || !_back || QelHudLayout::Editing) return;
  for (const Touch& touch : Input::Touches()) {
    if (touch.phase != TouchPhase::Moved || !_area->Contains(touch.pos)) continue;
    if (ui::IsOver(touch.finger) || TouchClaims::Aims(touch.finger)) continue;
    const auto hits = ui::HitAll(touch.pos);
    // The area must be the topmost thing under the finger; a window or button over it keeps the
    // touch.
    if (hits.empty() || hits.front() != &_area->node()) continue;
    // Unlike in TakeFinger the ring stays where it is, so a finger 50 units to its right steers at
    // half strength at once.
    _finger = touch.finger;
    _moveLocked = false;
    return Steer(_back->ToLocal(touch.pos) / kRange);
  }
}

void QelMobileTouchControls::LetGo(Vec2 screen) {
  if (OverRunButton(screen) && Squared(_touchMove) > kLockSquared)
    LockMove(_touchMove);
  else
    Release();
}

void QelMobileTouchControls::ToggleMoveLock() {
  if (QelHudLayout::Editing) return;
  if (_moveLocked)
    Release();
  else
    LockMove(Squared(_touchMove) > kLockSquared ? _touchMove : Vec2(0, 1));
}

void QelMobileTouchControls::Steer(Vec2 direction) {
  _touchMove = AtMostOne(direction);
  PlaceKnob(_touchMove);
  ShowStick(true);
  Publish();
}

// The finger is given up before Steer, so the stick is free for a new one, whose TakeFinger undoes
// the lock.
void QelMobileTouchControls::LockMove(Vec2 direction) {
  _finger.reset();
  _moveLocked = true;
  Steer(direction);
}

void QelMobileTouchControls::Release() {
  _finger.reset();
  _moveLocked = false;
  _touchMove = Vec2(0);
  ParkStick();
  Publish();
}

bool QelMobileTouchControls::OverRunButton(Vec2 screen) const {
  return _run && _run->Active() && _run->rect && _run->rect->Contains(screen);
}

// ---- What is shown

void QelMobileTouchControls::ParkStick() {
  if (_back && _moveController) FromBottomLeft(ParkBack, kRingSize).Put(*_back);
  // The stick is home again, so the next NudgeClearOf has to measure afresh.
  _nudgedFrom.reset();
  if (KnobInRing()) {
    Centred(QelOrnateHud::kKnobSize, QelOrnateHud::kKnobSize).Put(*_knob);
    _knob->SetScale(Vec2(1));
  } else if (_knob) {
    FromBottomLeft(_back ? ParkBack : ParkKnob, QelOrnateHud::kKnobSize).Put(*_knob);
  }
  ShowStick(false);
  AlignHitToStick();
}

bool QelMobileTouchControls::KnobInRing() const { return _knob && _back && _knob->node().Parent() == &_back->node(); }

// A knob inside the ring takes the travel as its position, (0.6, 0.8) giving (60, 80); one that
// hangs elsewhere is measured from another parent and goes by way of the screen.
void QelMobileTouchControls::PlaceKnob(Vec2 direction) {
  const Vec2 travel = direction * kRange;
  if (KnobInRing())
    _knob->SetPos(travel);
  else if (_knob)
    _knob->SetWorldPos(_back->ToScreen(travel));
}

void QelMobileTouchControls::AlignHitToStick() {
  if (!_area || !_back || _area == _back) return;
  Vec2 size = _back->Local().size;
  if (std::min(size.x, size.y) < 8) size = _back->Size();
  // A ring of 220 gets 268, with the margin on both sides; one of 150 would get 198 and is raised
  // to 220.
  size = glm::max(size + 2 * kHitMargin, Vec2(kRingSize));
  _area->SetPivot(Vec2(0.5f)).SetLength(Axis::X, size.x).SetLength(Axis::Y, size.y).SetWorldPos(_back->WorldPos());
}

void QelMobileTouchControls::ShowStick(bool pressed) {
  for (auto& part : {_back, _knob}) {
    if (!part) continue;
    part->node().SetActive(true);
    if (auto image = part->node().Get<Image>()) image->SetEnabled(true);
  }
  for (auto& extra : _pressExtras)
    if (extra) extra->SetActive(pressed);
  if (_run) ShowRunButton();
}

void QelMobileTouchControls::ShowRunButton() {
  // A held push of (0.6, 0.8) shows the button, (0.9, 0.3) doesn't. A locked one keeps it visible,
  // since a tap on it is what stops the player.
  _run->SetActive(_moveLocked || (_finger && _touchMove.y >= kRunShownFrom));
  if (auto image = _run->Get<Image>()) image->color = _moveLocked ? kLockedColor : kWhite;
  const auto* player = QelLocalPlayer::Find();
  if (_runIcon) _runIcon->SetEnabled(_moveLocked || !player || player->IsRunning());
}

// ---- Standing aside

void QelMobileTouchControls::NudgeClearOf(const UiRect* cover) {
  if (auto* live = Instance()) live->ApplyNudge(cover);
}

void QelMobileTouchControls::ApplyNudge(const UiRect* cover) {
  constexpr float kLeastMovement = 24, kNear = 10;
  if (!_back || !_moveController || _finger) return;
  const bool covered = cover && cover->node().Active();
  QelQelmExportMoveController::SetAboveGenie(covered);
  // A cover that has moved by less than 24 since the last nudge changes nothing, so the stick
  // doesn't tremble along with it.
  if (covered && _nudgedFrom && glm::distance(LowerRight(*cover), *_nudgedFrom) < kLeastMovement) return;
  // Back home first, since the overlap is to be judged there. From its moved place the ring would
  // look clear and would go back and forth by turns.
  if (_nudgedFrom) _back->SetPos(ParkBack);
  const bool inTheWay = covered && WorldOverlaps(*_back, *cover, kNear);
  if (!inTheWay && !_nudgedFrom) return;
  if (inTheWay) MoveClearOf(*cover);
  _nudgedFrom = inTheWay ? std::optional(LowerRight(*cover)) : std::nullopt;
  PlaceKnob(_touchMove);
  AlignHitToStick();
}

// Below it, as far as there is room; else to its right.
void QelMobileTouchControls::MoveClearOf(const UiRect& cover) {
  constexpr float kGap = 18, kStillNear = 6;
  constexpr float kFloorGap = 90;  // the command bar lies there
  // With the cover's bottom at 250 the ring's top goes to 232, and a ring 220 high ends at 12. The
  // floor, 90 above a parent that begins at 0, lifts it by 78. Its top is then at 310, over the
  // cover again, so it also moves to the cover's right.
  Shift(*_back, {0, EdgesOf(cover).bottom - kGap - EdgesOf(*_back).top});
  if (auto parent = RectOf(_back->node().Parent()))
    Shift(*_back, {0, std::max(EdgesOf(*parent).bottom + kFloorGap - EdgesOf(*_back).bottom, 0.f)});
  if (WorldOverlaps(*_back, cover, kStillNear)) Shift(*_back, {EdgesOf(cover).right + kGap - EdgesOf(*_back).left, 0});
}
