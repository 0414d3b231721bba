// QelFxClipDriver: poses a part's model at a frame of one clip. Nothing moves it but that.
//
//   driver.Bind(animator, clip);
//   driver.SampleFrame(45);          // the pose after 1.5 s
#pragma once
#include "engine/render/animation.h"
#include "kit/engine.h"

class QelFxClipDriver {
 public:
  static constexpr float FramesPerSecond = 30;

  void Bind(Ref<Animator> animator, std::shared_ptr<Clip> clip) {
    _animator = clip ? animator : nullptr;
    if (!_animator) return;
    const bool repeat = clip->loop;
    _animator->SetEnabled(false);
    _animator->culling = Culling::Always;
    _animator->mixer.manual = true;
    _animator->mixer.Set(0, std::move(clip), 0, 1, repeat);
    _animator->mixer.SetWeight(0, 1);
  }

  bool IsValid() const { return bool(_animator); }

  void SampleFrame(float frame) {
    if (!_animator) return;
    _animator->mixer.SetTime(0, frame > 0 ? frame / FramesPerSecond : 0);
    _animator->Evaluate(0);
  }

 private:
  Ref<Animator> _animator;
};
