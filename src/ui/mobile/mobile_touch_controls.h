// QelMobileTouchControls: the stick under the left thumb. It gives the local player his direction every frame. A finger
// that comes down on it or slides onto it keeps it wherever it goes; one that lifts on the run button locks the
// direction, and a tap on that button stops.
//
//   QelMobileTouchControls::Ensure(&gameUi).Bind(hudCanvas);
//   QelMobileTouchControls::NudgeClearOf(panel.rect);     // in each frame, since a stick that is let go returns home
#pragma once
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"
#include "kit/engine.h"
#include "kit/singleton.h"
#include "net/records/game_scope.h"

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

  void TakeFinger(int finger, Vec2 screen);

  void Update();
  void Disabled();
  void Destroyed();

 private:
  void WireMoveController();
  void FindRunButton();
  void WireArea();
  void WireRunLock();
  void BindLegacy(Node& canvas);
  void BindTargetButton(Node& canvas);

  void FollowFinger();
  void TakeSlidingFinger();
  void Steer(Vec2 direction);
  void LetGo(Vec2 screen);
  void LockMove(Vec2 direction);
  void Release();
  void Publish() const;
  bool OverRunButton(Vec2 screen) const;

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

  Vec2 _touchMove{0};          // right and forward, at most 1 long
  std::optional<int> _finger;  // or the mouse's button, that is on the stick
  bool _moveLocked = false;
  // It doesn't run on behind a gate, nor from where the character lives again.
  EndsWith _life{GameScope::Life, [this] {
                   if (_moveLocked) Release();
                 }};
  std::optional<Vec2> _nudgedFrom;  // the cover's lower right corner, while the stick stands aside
};
