/*
 * Tells whether an animation set is in the pack, and binds clips to an animator, where a body's
 * own clips go before the shared set of the given name.
 */
#include "world/avatar/body/chr_anim_load.h"

#include "boot/pack.h"
#include "world/avatar/body/chr_body.h"
#include "world/avatar/body/chr_body_mark.h"
#include "world/avatar/body/chr_clip_binder.h"

bool QelChrAnimLoad::SetExists(std::string_view animSet) {
  if (animSet.empty()) return false;
  return QelPack::Load<Template>(fmt::format("Chr/Anims/{}/AnimRig", animSet)) ||
         QelPack::Load<TextAsset>(fmt::format("Chr/Anims/{}/skeleton", animSet));
}

bool QelChrAnimLoad::Apply(Ref<Animator> animator, std::string_view animSet) {
  if (!animator) return false;
  auto& binder = animator->node().Need<QelChrClipBinder>();
  if (animSet.empty()) animSet = "upc_ka_at";
  const auto mark = animator->node().Above<QelChrBodyMark>();
  // Without a mark the list stays empty, so the branches below that read the mark are reached only
  // when there is one.
  auto own = mark ? QelChrBody::LoadClipsFor(*mark) : QelChrBody::Clips();
  if (own.empty())
    binder.Bind(animSet);
  else if (mark->SelectScene)
    binder.BindSelectClips(std::move(own));
  else
    binder.BindNodeClips(mark->AnimSet.empty() ? animSet : mark->AnimSet, std::move(own));
  animator->SetEnabled(true);
  // False means that no clips were bound, though the animator is enabled even then.
  return !binder.AllClips().empty();
}
