/*
 * Chooses and plays the poses of a body shown outside the world. A body that QelChrBody knows and
 * that isn't marked for the select scene breathes instead of taking the Selected and PreSelect
 * poses, and falls back to Dummy when its idle can't be had. All paths end in PlayState, which
 * refuses a missing state and keeps the last one played in _currentState.
 */
#include "world/avatar/body/chr_select_avatar.h"

#include "engine/assets/fields.h"
#include "engine/base/log.h"
#include "engine/render/renderer.h"
#include "model/zones/zone_catalog.h"
#include "world/avatar/body/chr_anim_load.h"
#include "world/avatar/body/chr_body.h"
#include "world/avatar/body/chr_body_mark.h"
#include "world/avatar/body/chr_clip_binder.h"

// For sources that add the component without knowing of fields.
template const FieldList& engine::detail::FieldsOfClass<QelChrSelectAvatar>();

void QelChrSelectAvatar::Fields(FieldList& f) {
  f("avatarId", &QelChrSelectAvatar::avatarId)("animator", &QelChrSelectAvatar::animator);
}

void QelChrSelectAvatar::Created() { ApplyRenderAlways(); }

void QelChrSelectAvatar::BindAvatarId(std::string_view id) {
  if (!id.empty()) avatarId = id;
}

void QelChrSelectAvatar::ApplyRenderAlways() {
  if (!animator) animator = node().Get<Animator>();
  if (animator) {
    animator->culling = Culling::Always;
    animator->speed = 1;
  }
  node().Each<Renderer>([](Renderer& renderer) { renderer.forcedOff = false; });
}

bool QelChrSelectAvatar::IsSelectScene() const {
  const auto mark = node().Get<QelChrBodyMark>();
  return mark && mark->SelectScene;
}

bool QelChrSelectAvatar::IsGameBody() const { return !IsSelectScene() && QelChrBody::IsNode(node()); }

void QelChrSelectAvatar::PlayDummy() { PlayPose("Dummy", false); }

void QelChrSelectAvatar::PlaySelected() {
  if (IsGameBody()) return PlayCreateIdle();
  PlayPose("Selected", true);
}

void QelChrSelectAvatar::PlayPreSelect() {
  if (IsGameBody()) return PlayCreateIdle();
  PlayPose("PreSelect", false);
}

void QelChrSelectAvatar::PlayPose(std::string_view state, bool restart) {
  const auto mark = node().Get<QelChrBodyMark>();
  // Clips are applied only while the binder isn't ready, so later poses skip this. IsSelectScene()
  // is true only with a mark present, which is why mark can be read without a test.
  if (IsSelectScene() && !QelChrClipBinder::Ready(animator))
    QelChrAnimLoad::Apply(animator, mark->AnimSet.empty() ? avatarId : mark->AnimSet);
  if (animator) animator->speed = 1;
  PlayState(state, restart);
}

void QelChrSelectAvatar::PlayCreateIdle() {
  constexpr std::string_view kPreview = "Preview_";
  std::string_view id = avatarId.empty() ? std::string_view(node().Name()) : avatarId;
  // Only an id taken from the node's name loses the prefix: "Preview_upc_el_ba" becomes
  // "upc_el_ba", while an avatarId is used as it stands.
  if (avatarId.empty() && id.starts_with(kPreview)) id.remove_prefix(kPreview.size());
  if (!QelChrAnimLoad::Apply(animator, QelZoneCatalog::AnimSetForAvatar(id)) || !HasState("ANI_BREATH"))
    return PlayDummy();
  animator->speed = 1;
  PlayState("ANI_BREATH", true);
}

void QelChrSelectAvatar::PlayState(std::string_view state, bool restart) {
  if (!animator) return;
  if (!HasState(state)) return LogWarning("[ChrAvatar] Missing state '{}' on {}", state, node().Name());
  // Asking again for the same pose doesn't set it back to its beginning, unless restart is given.
  if (!restart && state == _currentState) return;
  _currentState = state;
  QelChrClipBinder::Play(animator, state);
  animator->Evaluate(0);  // nobody sees it in another pose first
}

bool QelChrSelectAvatar::HasState(std::string_view state) const { return QelChrClipBinder::Has(animator, state); }

bool QelChrSelectAvatar::IsAnimationFinished(std::string_view state) const {
  // Without an animator the answer is yes, so a caller waiting for the end isn't held up. While
  // another state plays it is no; at 0.97 of the state it is still no, at 0.98 yes.
  return !animator ||
         (QelChrClipBinder::IsName(animator, state) && QelChrClipBinder::NormalizedTime(animator) >= 0.98f);
}
