// QelQuestAutoHud: a small panel that counts the kills of the automatic quest, and the popup with its reward. The
// player moves it by its title and sizes it by its corner.
//
//   if (auto* panel = QelQuestAutoHud::Instance()) panel->Toggle();
#pragma once
#include "kit/singleton.h"
#include "ui/core/kit/panel.h"

class QelQuestAutoHud : public Component, public Singleton<QelQuestAutoHud> {
 public:
  void Bind(Node& canvas);
  void Toggle();
  void ShowProgress();
  void Refresh();
  void ShowReward();
  void HideReward();
  void ResizeBy(Vec2 pixels);
  void SaveLayout();

  void LateUpdate();

 private:
  bool Build();
  void BuildPanel(const Panel& canvas);
  void BuildRewardPopup(const Panel& canvas);
  void FillRewardRows();

  Ref<Node> _canvas, _root, _reward;
  Ref<Text> _title, _body, _rewardStatus;
  Panel _rewardRows;
  Vec2 _room{0};            // which it has its place in
  bool _userClosed = true;  // it doesn't show itself before the player has asked for it
  std::string _announced;   // the completed quest whose reward was shown last
};
