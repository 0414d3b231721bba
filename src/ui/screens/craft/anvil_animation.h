// AnvilAnimation: covers close over the anvil, a bar of frames tells success or failure, and the covers open again.
//
//   animation.BindAnvil(root);
//   co_await animation.CoUpgradeAnim(success);
//
// Whatever the layout lacks is skipped; the animation always ends.
#pragma once
#include "engine/scene/node.h"
#include "engine/scene/step.h"
#include "engine/ui/graphic.h"
#include "kit/engine.h"

class AnvilAnimation : public Component {
 public:
  static constexpr double FlipFlopDelay = 0.08;
  static constexpr float CoverDuration = 0.55f;

  void BindAnvil(Node& root);          // an exported layout
  void BindGroup(Node& root);          // a group of the HUD's layout
  void SetCoverVisible(bool visible);  // a group's covers, at their homes
  void HideAllFx();
  Step CoUpgradeAnim(bool success);

 private:
  struct Cover {
    Cover() = default;
    explicit Cover(Ref<Node> element);
    void Lift(float units) const;

    Ref<UiRect> rect;
    Vec2 home{0};
  };
  using Frames = std::vector<Ref<Node>>;
  struct Group {
    Cover single;
    Cover upper;
    Cover lower;
    Frames load;
    Frames success;
    Frames fail;
  };
  struct Anvil {
    Ref<Node> effect;
    Ref<Node> success;
    Ref<Node> fail;
    Cover upper;
    Cover lower;
  };

  void ShutGroupCovers(float share, float opacity);
  void OpenAnvilCovers(float share);
  Step CoGroupFx(bool success);
  Step CoMoveGroupCovers(bool close);
  Step CoAnvilFx(bool success);
  Step CoMoveAnvilCovers(bool close);
  Step CoPlayAnvilBar(bool success);

  bool _anvilSkin = false;
  Group _group;
  Anvil _anvil;
  std::vector<std::shared_ptr<Sprite>> _successBar;
  std::vector<std::shared_ptr<Sprite>> _failBar;
};
