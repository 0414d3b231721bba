// QelFootfalls: the sound of a player's steps. It sits beside the clips of the body, which tell where in a cycle a foot
// comes down.
//
//   binder.node().Need<QelFootfalls>();
#pragma once
#include "engine/scene/component.h"
#include "kit/engine.h"

class QelChrClipBinder;

class QelFootfalls : public Component {
 public:
  using Needs = QelChrClipBinder;

  void LateUpdate();

 private:
  Ref<QelChrClipBinder> _clips;
  uint32_t _sound = 0;  // which of the sounds comes next
  int _marks = 0;       // one bit for each footfall that the clip has passed in this cycle
};
