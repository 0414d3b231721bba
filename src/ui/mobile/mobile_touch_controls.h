// QelMobileTouchControls: the stick under the left thumb. It gives the local player his direction every frame, and
// tells the camera and the aiming of skills through TouchClaims which finger it has taken. A finger that slides forward
// onto the run button and lifts there locks the direction; a tap on that button stops.
//
//   QelMobileTouchControls::Ensure(&gameUi).Bind(hudCanvas);
//   QelMobileTouchControls::NudgeClearOf(panel.rect);     // in each frame, since a stick that is let go returns home
#pragma once
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"
#include "kit/engine.h"
#include "kit/singleton.h"

class QelMobileTouchControls : public Component, public Singleton<QelMobileTouchControls> {
 public:
  static constexpr int kUpdateOrder = -50;  // the player reads the stick in the same frame

  void Bind(Node& canvas);
  void ParkStick();
  void ToggleMoveLock();
  static void NudgeClearOf(const UiRect* cover);

  // These two concern only the plain layout, which serves when the packs have no other.
  void ApplySavedScale(float scale);
  void SetCombatButtonsVisible(bool visible);

  void BeginDrag(const PointerEvent&);
  void UpdateDrag(const PointerEvent&);
  void EndDrag(int finger, Vec2 screen);

  void Update();
  void Disabled();
  void Destroyed();

 private:
  static constexpr int kNoFinger = -1;  // also the id of the mouse's first button

  void WireMoveController();
  void FindRunButton();
  void WireArea();
  void WireRunLock();
  void BindLegacy(Node& canvas);
  void BindTargetButton(Node& canvas);

  void PollStick();
  bool PollTouches();
  void PollMouse();
  bool Takes(Vec2 screen, bool justPressed) const;
  void DriveFromScreen(int finger, Vec2 screen);
  void StartDrag(int finger);
  void Steer(Vec2 direction);
  void LockMove(Vec2 direction);
  void Release();
  void IgnoreFingersDown();
  void Publish() const;

  bool InsideStick(Vec2 screen) const;
  bool OverRunButton(Vec2 screen) const;
  bool BlocksCamera(int finger, Vec2 screen) const;

  bool KnobInRing() const;
  void PlaceKnob(Vec2 direction);
  void AlignHitToStick();
  void ShowStick(bool pressed);
  void ShowRunButton();
  void ApplyNudge(const UiRect* cover);
  void MoveClearOf(const UiRect& cover);

  Ref<Node> _root, _run;
  Ref<UiRect> _area, _back, _knob;
  Ref<Image> _runIcon;
  std::vector<Ref<Node>> _pressExtras;  // shown only while the stick is pressed
  bool _moveController = false;

  Vec2 _origin{0};     // of the drag, in the touch area
  Vec2 _touchMove{0};  // right and forward, at most 1 long
  bool _dragging = false, _moveLocked = false;
  int _fingerId = kNoFinger;
  std::vector<int> _ignoredFingers;  // were down when the lock changed, and still are
  std::optional<Vec2> _nudgedFrom;   // the cover's lower right corner, while the stick stands aside
};
