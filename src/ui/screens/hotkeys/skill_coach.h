// QelSkillCoach: leads a character through the editor of the combat controls, once. All but the control of the current
// step is dimmed and takes no touches; the editor reports what the player has done.
//
//   QelSkillCoach::TryBegin(hudCanvas, controlsPanel, "Brann");
//   QelSkillCoach::NotifyAdded();
#pragma once
#include "kit/singleton.h"
#include "model/units/player_state.h"
#include "net/records/game_scope.h"
#include "ui/core/kit/panel.h"

class QelSkillCoach : public Component, public Singleton<QelSkillCoach> {
 public:
  using Needs = UiRect;
  static constexpr int kLateOrder = 20000;  // after all that moves the controls

  static std::string PrefsKey(std::string_view character);
  static void TryBegin(Node& canvas, Node& controls, std::string_view character);

  // These do nothing while no coach runs.
  static void NotifyEdit(bool on);
  static void NotifyAdded() { Complete(Step::Add); }
  static void NotifyScaled() { Complete(Step::Scale); }
  static void NotifySaved() { Complete(Step::Save); }

  void Advance();
  void Finish();  // for good

  void LateUpdate();

 private:
  enum class Step : uint8_t { Edit, Add, Scale, Save, Close };

  static void Complete(Step);
  void Build(int order);
  void BuildBubble();
  void Enter(Step);
  Rect Hole() const;
  void PlaceDims(const Rect& hole);
  void PlaceRing(const Rect& hole);
  void PlaceBubble(const Rect& hole);

  Ref<Node> _controls;
  std::string _prefsKey;
  Step _step = Step::Edit;
  double _readyAt = 0;
  Ref<UiRect> _target;
  Ref<UiRect> _dimTop, _dimBottom, _dimLeft, _dimRight, _ring, _corners, _frame, _bubble;
  Ref<Text> _body;
  // It would dim the box to revive.
  EndsWith _life{GameScope::Life, [this] { node().SetActive(!QelPlayerState::Current().IsDead); }};
};
