#pragma once
#include "engine/scene/component.h"
#include "kit/engine.h"

// On the root of every player's body: where it comes from, and which joints are its hands.
class QelChrBodyMark : public Component {
 public:
  std::string AvatarId, AnimSet, ClipFolder, GlbPath;
  bool SelectScene = false;
  std::string EquipVisualKey;                       // of what it was dressed in last
  int RightHand = 12, LeftHand = 7, LeftHand2 = 5;  // the last holds shields
  static void Fields(FieldList&);
};

// On whatever a hand holds.
class QelHandPlug : public Component {
 public:
  bool Right = false;
  static void Fields(FieldList&);
};
