// QelNpcOpenButtonHud: an "Open" button over each NPC nearby that has something to offer. A tap begins the talk.
#pragma once
#include "kit/singleton.h"
#include "kit/timing.h"
#include "ui/core/kit/panel.h"

class QelNpcUnit;
namespace engine {
class Camera;
}

class QelNpcOpenButtonHud : public Component, public Singleton<QelNpcOpenButtonHud> {
 public:
  static constexpr int kLateOrder = 9500;  // after the camera
  static constexpr float InteractRange = 11;
  static constexpr size_t CrowdOpenCap = 4;
  static constexpr double CenterRefresh = 0.4;

  void HideAll();
  void OnOpenClicked(int16_t serverId);

  void LateUpdate();
  void Destroyed();

 private:
  struct ButtonView {
    Ref<QelNpcUnit> follow;
    Ref<Node> root, button;
    Vec3 center{0};
    Every centerDue{CenterRefresh};
    bool seen = false;  // in this frame
  };
  struct Candidate {
    QelNpcUnit* unit;
    float distance;
  };

  void CollectCandidates(const Node& player, const Camera& camera);
  void ShowOpen(QelNpcUnit& unit, const Camera& camera);
  ButtonView& EnsureButton(QelNpcUnit& unit);

  Panel _overlay;
  std::map<int16_t, ButtonView> _buttons;  // by the NPC's server id
  std::vector<Candidate> _candidates;      // nearest first
};
