// QelNpcWander: lets an offline NPC stroll: two short walks, then one home, with a pause after each.
//
//   npc.Need<QelNpcWander>().Configure(npc.WorldPos(), 1, QelNpcWander::ActWander);
#pragma once
#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "kit/engine.h"

namespace engine {
class Animator;
}

class QelNpcWander : public Component {
 public:
  static constexpr int ActWander = 1;

  float walkSpeed = 2.5f;
  float standTime = 1;
  float turnSpeed = 540;
  float arriveDistance = 0.35f;
  float maxLeash = 100;

  void Configure(Vec3 spawn, float scale, int actType);
  void SetNear(bool near) { SetEnabled(near && _wanders); }  // one that was configured off stays off

  void Update();
  static void Fields(FieldList&);

 private:
  void Walk();
  void PickDestination();
  Vec2 RandomStep() const;
  void Play(std::span<const std::string_view> states);

  bool _wanders = true;
  Vec3 _spawn{0};
  Vec3 _dest{0};
  int _patternFrame = 0;  // walks since the last one home
  float _standTimer = 0;
  bool _moving = false;
  Ref<Animator> _anim;
};
