// QelLoginIntroAnim: one clip in an endless loop, on the model it sits on.
#pragma once
#include "engine/render/animation.h"
#include "kit/engine.h"

class QelLoginIntroAnim : public Component {
 public:
  std::shared_ptr<Clip> clip;

  void Created();
  void Enabled();
  void Disabled();
  static void Fields(FieldList&);

 private:
  Ref<Animator> _animator;
};
