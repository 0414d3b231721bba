// QelSprintFx: a trail of pale blue motes behind a character's feet.
//
//   QelSprintFx::Attach(body, 3);      // for three seconds
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

class QelSprintFx : public Component {
 public:
  static void Attach(Node& player, float seconds);  // replaces the one it has
  static void Detach(Node& player);
};
