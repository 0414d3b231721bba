/*
 * Plays the assigned clip on layer 0 of the node's Animator while the component is enabled, after
 * silencing a ClipPlayer on the same node.
 */
#include "ui/screens/login/login_intro_anim.h"

#include "engine/assets/fields.h"
#include "engine/render/camera.h"
#include "engine/scene/node.h"

void QelLoginIntroAnim::Fields(FieldList& f) { f("clip", &QelLoginIntroAnim::clip); }

void QelLoginIntroAnim::Created() {
  if (auto other = node().Get<ClipPlayer>()) {
    // Both would pose the same model. Without a start clip the other has nothing to begin with by
    // itself.
    other->playOnStart.clear();
    other->SetEnabled(false);
  }
  _animator = node().Need<Animator>();
  _animator->culling = Culling::Always;
  _animator->SetEnabled(true);
}

void QelLoginIntroAnim::Enabled() {
  environment.fog = false;  // the world's would hide the backdrop
  if (!clip || !_animator) return;
  _animator->mixer.Set(0, clip, 0, 1, clip->length > 0.01f);
  _animator->mixer.SetWeight(0, 1);
}

void QelLoginIntroAnim::Disabled() {
  if (_animator) _animator->mixer.Clear(0);
}
