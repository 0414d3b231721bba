/*
 * Puts an NPC's model below the player's node, hides the body's own parts and lets the model
 * follow the body's animation. Show sets it up; LateUpdate then keeps it true each frame by moving
 * new weapons into the model's hands, hiding new parts and matching the clip, until the time is
 * up. Hide undoes it and also runs at the start of Show and when the component is destroyed. The
 * body's animator and driver keep running unseen, since SyncAnim reads state and time from them.
 */
#include "skills/polymorph_view.h"

#include "data/game_database.h"
#include "data/game_database_loader.h"
#include "data/rows/zone_rows.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/physics/collider.h"
#include "fx/fx_bundle.h"
#include "skills/skill_transform.h"
#include "world/avatar/anim/player_anim_driver.h"
#include "world/avatar/body/chr_body.h"
#include "world/avatar/body/chr_body_mark.h"
#include "world/avatar/body/chr_clip_binder.h"
#include "world/avatar/body/look_override.h"
#include "world/avatar/dress/attachment_basics.h"
#include "world/avatar/dress/costume_plugs.h"
#include "world/avatar/remote/other_player.h"
#include "world/npc/npc_avatar_factory.h"
#include "world/npc/npc_catalog.h"
#include "world/npc/npc_looks.h"
#include "world/units/local_player.h"
#include "world/units/unit_bounds.h"

namespace {

constexpr Quat kUnturned{1, 0, 0, 0};
constexpr float kBlendSec = 0.05f, kShortestClip = 0.05f, kSlowest = 0.05f;
constexpr float kMostDrift = 0.2f;  // of a clip's length

// The player's own collider stays the one that is met.
void FreezeModel(Node& model) {
  model.Each<Collider>([](Collider& collider) { collider.SetEnabled(false); });
}

// A beast has joints of the same numbers, but its look names none of them as a hand.
bool HasHands(int32_t npcId) {
  const auto* db = QelGameDatabaseLoader::Db();
  const int32_t lookId = QelNpcCatalog::TryGetLookId(npcId, 0);
  const auto* look = db && lookId > 0 ? db->m_UPCLooksArray.Find(uint32_t(lookId)) : nullptr;
  // A look that can't be found counts as having hands; one that is found needs at least one joint
  // number above 0.
  return !look || look->bJointRightHand > 0 || look->bJointLeftHand > 0;
}

// An effect switches its own renderers in every frame, and takes them along into its pool.
bool IsEffectPart(const Renderer& part) { return bool(part.node().Above<QelFxBundle>()); }

// A weapon's glow plane and effect hull only mark a place, and are never drawn.
bool IsEffectMarker(const Renderer& part) {
  // The node with the plug itself is exempt, whatever its name, so a weapon isn't taken for a
  // marker.
  return !part.node().Get<QelHandPlug>() &&
         (ContainsFold(part.node().Name(), "_fx") || ContainsFold(part.node().Name(), "Fx Mesh"));
}

}  // namespace

void QelPolymorphView::Show(int32_t npcId, int32_t sizePercent, float durationSec) {
  // Brings the weapons and the body's look back first, so that a second Show starts from the
  // player's own state and not from the last model.
  Hide();
  _driver = node().Get<QelPlayerAnimDriver>();
  // Has to be fetched before Spawn: the model goes below the same node, and its animator could be
  // found instead.
  _bodyAnim = node().Below<Animator>();
  _model = Spawn(npcId);
  // Nothing has been hidden yet at this point, so without a model the player keeps his body.
  if (!_model) return LogWarning("[Skill] Transform model missing npc={}", npcId);

  _model->SetName("Polymorph");
  _model->SetPos(Vec3(0));
  _model->SetRot(kUnturned);
  // 150 gives a scale of 1.5; anything below 1 gives the model's full size.
  _model->SetScale(Vec3(sizePercent >= 1 ? float(sizePercent) / 100 : 1));
  FreezeModel(*_model);
  Dress::HideCollisionSkin(*_model);
  _polyAnim = _model->Below<Animator>();
  if (_polyAnim) _polyAnim->culling = Culling::Always;
  _until = durationSec >= 1 ? Clock::Game() + durationSec : 0;
  _hasHands = HasHands(npcId);

  // Comes before the hiding: weapons in the model's hands lie within the model, and Replaces
  // passes over those.
  AttachWeapons();
  // The function holds `this`, so the layer must not outlive the component; Hide clears it, also
  // on destruction.
  LookOverride::Set(node(), LookOverride::Layer::Transformation, [this](LookOverride::Edit& edit) {
    node().Each<Renderer>([&](Renderer& part) {
      if (Replaces(part)) edit.SetEnabled(part, false);
    });
    edit.SwitchOffWorn(node(), [this](const Node& worn) { return &worn == _model.get() || Dress::IsEmblem(worn); });
  });
}

// The weapons have to leave before the model is destroyed, as they hang below its joints and would
// go with it. With nothing shown there is nothing to return or destroy, so it can be called at any
// time.
void QelPolymorphView::Hide() {
  ReturnWeapons();
  LookOverride::Clear(node(), LookOverride::Layer::Transformation);
  if (_model) Destroy(*_model);
  _played.clear();
  _until = 0;
}

// An avatar character is tried first. The NPC's look is used if there is none or if it can't be
// spawned; null means that both ways failed.
Ref<Node> QelPolymorphView::Spawn(int32_t npcId) {
  if (const std::string character = QelNpcCatalog::TryGetAvatarChrId(npcId); !character.empty())
    if (const Ref<Node> model = QelNpcAvatarFactory::Spawn(character, Vec3(0), kUnturned, &node())) return model;
  const int32_t lookId = QelNpcCatalog::TryGetLookId(npcId, 0);
  return lookId >= 1 ? QelNpcLookFactory::TrySpawn(lookId, Vec3(0), kUnturned, &node()) : nullptr;
}

void QelPolymorphView::LateUpdate() {
  if (!_model) return;
  if (_until > 0 && Clock::Game() >= _until) return Expire();
  // Before HideNewParts, so that a weapon drawn since the last frame is in the model's hand and
  // isn't hidden with the body.
  AttachWeapons();
  HideNewParts();
  SyncAnim();
}

void QelPolymorphView::Expire() {
  if (node().Get<QelLocalPlayer>()) QelSkillTransform::ClearLocal();
  Hide();
  if (auto player = node().Get<QelOtherPlayer>()) player->RefreshViewOptions();  // his parts may be merged again
}

// ---- Weapons and body

void QelPolymorphView::AttachWeapons() {
  if (!_hasHands) return;
  constexpr int kRightHand = 12, kLeftHand = 7;
  const auto mark = node().Get<QelChrBodyMark>();
  // The body's own mark knows its hand joints; the fixed numbers serve when there is no mark. The
  // same numbers are looked up in the model.
  const int right = mark ? mark->RightHand : kRightHand;
  const int left = mark ? mark->LeftHand : kLeftHand;
  node().Each<QelHandPlug>([&](QelHandPlug& plug) {
    Node& weapon = plug.node();
    // This runs every frame. A weapon moved earlier is skipped, or its place in the model would be
    // noted as its home.
    if (weapon.IsWithin(*_model)) return;
    const Ref<Node> hand = QelChrBody::FindJoint(*_model, plug.Right ? right : left);
    if (!hand) return;
    // Noted before SetParent, since place, turn and scale are relative to the old parent and are
    // needed to put it back.
    _weapons.push_back({weapon, weapon.Parent(), weapon.Pos(), weapon.Rot(), weapon.Scale()});
    const LookOverride::Lifted lifted(node());
    weapon.SetParent(hand.get());
    weapon.SetPos(Vec3(0));
    weapon.SetRot(kUnturned);
    weapon.SetScale(Vec3(1));
    weapon.Each<Renderer>([](Renderer& part) {
      if (!IsEffectPart(part) && !IsEffectMarker(part)) part.SetEnabled(true);
    });
  });
}

void QelPolymorphView::ReturnWeapons() {
  // The list is emptied before the loop, so each entry is used once. A weapon or parent that has
  // gone meanwhile is passed over.
  for (const HeldWeapon& held : std::exchange(_weapons, {})) {
    if (!held.Plug || !held.Parent) continue;
    held.Plug->SetParent(held.Parent.get());
    held.Plug->SetPos(held.LocalPos);
    held.Plug->SetRot(held.LocalRot);
    held.Plug->SetScale(held.LocalScale);
  }
}

// A weapon for which the model has no hand goes with the body: it would float in the air.
bool QelPolymorphView::Replaces(const Renderer& part) const {
  // Parts that are already off don't count, so HideNewParts refreshes the look when something has
  // been switched on and not in every frame.
  return _model && part.IsEnabled() && !part.node().IsWithin(*_model) && !IsNameplatePart(part) && !IsEffectPart(part);
}

void QelPolymorphView::HideNewParts() {
  bool shows = false;
  node().Each<Renderer>([&](Renderer& part) { shows = shows || Replaces(part); });
  if (shows) LookOverride::Refresh(node());
}

// ---- Animation

void QelPolymorphView::SyncAnim() {
  QelChrClipBinder* clips = QelChrClipBinder::Of(_polyAnim);
  if (!clips) return;
  std::string_view state = _driver ? std::string_view(_driver->CurrentState()) : "";
  float time = QelChrClipBinder::NormalizedTime(_bodyAnim);
  // A model without the body's clip walks if the state's name contains WALK or RUN, and otherwise
  // breathes. Time 0 also turns off the drift correction below, as the two clips have nothing in
  // common.
  if (!clips->HasState(state)) {
    const bool moves = ContainsFold(state, "WALK") || ContainsFold(state, "RUN");
    state = moves && clips->HasState("ANI_WALK") ? "ANI_WALK" : "ANI_BREATH";
    time = 0;
  }
  if (!clips->HasState(state)) return;

  const float speed = FittedSpeed(state);
  clips->SetClipSpeed(speed);
  _polyAnim->speed = 1;
  _polyAnim->SetEnabled(true);  // binding the body's clips anew switches off every other animator below it
  if (state != _played) {
    // A new state is blended in at the body's time, so the steps of both fall together.
    clips->PlayState(state, kBlendSec, time, speed);
    _played = state;
  } else if (time > 0 && std::abs(clips->CurrentNormalizedTime() - time) > kMostDrift) {
    // The same clip has drifted: with the body at 0.50 and the model at 0.75 the gap is 0.25, and
    // the model jumps back without blending. Smaller gaps are left alone, as correcting each would
    // make it jerk.
    clips->PlayState(state, 0, time, speed);
  }
}

// At this speed the model's clip lasts as long as the body's.
float QelPolymorphView::FittedSpeed(std::string_view state) const {
  // A body clip of 2 seconds at speed 1 and a model clip of 3 give 1.5. If either is missing or
  // hardly has a length, the body's speed is used as it is, which also avoids dividing by zero.
  const QelChrClipBinder* body = QelChrClipBinder::Of(_bodyAnim);
  float speed = body ? body->CurrentPlaybackSpeed() : 1;
  const float bodyLength = _driver ? QelChrClipBinder::ClipLength(_bodyAnim, _driver->CurrentState(), 0) : 0;
  const float modelLength = QelChrClipBinder::ClipLength(_polyAnim, state, 0);
  if (bodyLength > kShortestClip && modelLength > kShortestClip) speed *= modelLength / bodyLength;
  return std::max(speed, kSlowest);
}
