// QelPolymorphView: shows an NPC's model in place of a player's body. The model takes the weapons, and moves as the
// hidden body does.
//
//   body.Need<QelPolymorphView>().Show(wolfId, 100, 60);
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

class QelHandPlug;
class QelPlayerAnimDriver;
namespace engine {
class Animator;
class Renderer;
}  // namespace engine

class QelPolymorphView : public Component {
 public:
  void Show(int32_t npcId, int32_t sizePercent, float durationSec);  // below a second it has no end
  void Hide();
  void Expire();  // hides it, and tells whoever has to know
  bool Shown() const { return bool(_model); }

  void LateUpdate();
  void Destroyed() { Hide(); }

 private:
  struct HeldWeapon {
    Ref<Node> Plug;
    Ref<Node> Parent;
    Vec3 LocalPos{0};
    Quat LocalRot{1, 0, 0, 0};
    Vec3 LocalScale{1};
  };

  Ref<Node> Spawn(int32_t npcId);
  void AttachWeapons();
  void ReturnWeapons();
  bool Replaces(const Renderer&) const;
  void HideNewParts();
  void SyncAnim();
  float FittedSpeed(std::string_view state) const;

  Ref<Node> _model;
  bool _hasHands = false;  // the model
  Ref<Animator> _polyAnim;
  Ref<Animator> _bodyAnim;
  Ref<QelPlayerAnimDriver> _driver;
  std::string _played;
  double _until = 0;  // game time; 0: no end
  std::vector<HeldWeapon> _weapons;
};
