// QelTargetBarHud: what the player has selected, with its hit points and what can be done with it. It follows the
// selection by itself and asks the server for the points twice a second.
//
//   bar.Bind(hudCanvas);
//   bar.ShowReportedHp(answer);    // of any unit, selected or not
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"
#include "kit/singleton.h"

class QelTargetable;
class TargetFrame;
enum class TargetAction : uint8_t;
struct QelTargetHpPacket;

class QelTargetBarHud : public Component, public Singleton<QelTargetBarHud> {
 public:
  // The room that it has with its buttons, in heights of the screen: to each side of the middle, and from the top.
  static constexpr float kHalfWidth = 0.232f, kFoot = 0.365f;

  void Bind(Node& canvas);  // only the first call counts
  void ShowReportedHp(const QelTargetHpPacket& points);
  void Update();

 private:
  enum class Ghost : uint8_t { Trails, Snaps };

  void OnSelection(QelTargetable* target);
  void RequestHp();
  void SetHpRatio(float ratio, Ghost ghost);
  void DrainGhost();
  void RefreshUi();
  void RefreshHp();
  void RefreshActions();
  void OnAction(TargetAction action);

  Ref<TargetFrame> _frame;
  Ref<QelTargetable> _bound;
  std::optional<Color> _serverNameColor;
  float _hpRatio = 1, _ghostRatio = 1;
  double _refreshAt = 0;  // game time
};
