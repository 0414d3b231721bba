// QelFxWeaponGlow: a looping effect, fitted to the invisible plane that a weapon model carries.
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

class QelFxBundle;

class QelFxWeaponGlow : public Component {
 public:
  static QelFxBundle* AttachLoopToPlane(Node& plane, std::string_view stem, Node* boundsRoot, float fitBoost);
  void ReleaseFx();
};
