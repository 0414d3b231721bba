// QelSelectTargetMarker: shows which unit is the target: a ring under it, whose model tells what kind of unit it is,
// and a pointer at the own character's feet.
#pragma once
#include "engine/scene/component.h"
#include "kit/engine.h"

class QelLocalPlayer;
class QelTargetable;

class QelSelectTargetMarker : public Component {
 public:
  static QelSelectTargetMarker* Ensure(QelLocalPlayer* player);
  void Bind();

  void LateUpdate();
  void Destroyed();

 private:
  void Apply(QelTargetable*);
  void Hide();
  void MakePlayerEffect();
  void MakeRing(int kind);
  void FollowPlayer();
  void FollowTarget();

  Ref<QelTargetable> _bound;
  Ref<Node> _playerFx, _lookAt;
  Ref<Node> _targetRing, _ringMark;  // the mark above the ring faces the camera
  int _ringKind = -1;
};
