/*
 * Describes a clip by its length and looping alone, with no strikes and the default blend.
 */
#include "world/avatar/body/anim_timing.h"

#include "engine/render/animation.h"
#include "kit/engine.h"

QelClipMeta QelClipMeta::ForClip(const Clip& clip) {
  return {clip.length, 0, 0, QelAnimTiming::DefaultBlend, clip.loop};
}
