/*
 * Plays a step sound when the walk or run clip passes a footfall, by comparing the marks passed
 * now with those of the frame before.
 */
#include "world/avatar/anim/footfalls.h"

#include "fx/audio_mgr.h"
#include "fx/footsteps.h"
#include "world/avatar/body/chr_body_mark.h"
#include "world/avatar/body/chr_clip_binder.h"

namespace {

// Where in a cycle of the clip a foot comes down.
constexpr float kRunning[] = {0.08f, 0.40f, 0.72f};
constexpr float kWalking[] = {0.12f, 0.62f};

// Running at time 0.45 has passed 0.08 and 0.40, so the result is binary 011, or 3.
int Passed(std::span<const float> footfalls, float normalizedTime) {
  int marks = 0;
  for (size_t i = 0; i < footfalls.size(); ++i)
    if (normalizedTime >= footfalls[i]) marks |= 1 << i;
  return marks;
}

}  // namespace

void QelFootfalls::LateUpdate() {
  if (!_clips) _clips = node().Get<QelChrClipBinder>();
  const std::string_view state = _clips->Current();
  const bool runs = state == "ANI_RUN";
  if (!runs && state != "ANI_WALK" && state != "ANI_WALK_BACKWARD") {
    _marks = 0;
    return;
  }
  const float time = _clips->CurrentNormalizedTime();
  const int marks = runs ? Passed(kRunning, time) : Passed(kWalking, time);
  const int before = std::exchange(_marks, marks);
  // Only a newly set bit sounds; bits that clear as the cycle starts again are no step.
  if (!(marks & ~before)) return;
  const auto mark = node().Above<QelChrBodyMark>();
  QelAudioMgr::Play(QelFootsteps::Next(mark ? mark->AvatarId : "", runs, _sound), node().WorldPos());
}
