/*
 * Turns the server's word on skills and blows into effects and movements on the bodies concerned.
 * Show drops what the own character's casting shows already, finds the skill's row, looks up both
 * bodies with FindActor and hands them to QelSkillDirector by stage: cast, flight or effect.
 * Movements are played for bodies other than the own one, as RemoteAnimOf returns null for that.
 * ShowHit works apart from this and picks its effect by the attacker's weapon.
 */
#include "skills/magic_answers.h"

#include "engine/base/random.h"
#include "fx/fx_ids.h"
#include "fx/fx_mgr.h"
#include "fx/fx_table.h"
#include "fx/weapon_glow_applier.h"
#include "model/skills/moral.h"
#include "model/skills/skill_database.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "net/records/magic_packet.h"
#include "net/wire/sub_opcodes.h"
#include "skills/skill_director.h"
#include "world/avatar/anim/player_anim_driver.h"
#include "world/avatar/remote/other_player.h"
#include "world/npc/npc_unit.h"
#include "world/npc/npc_world.h"
#include "world/units/buff_runtime.h"
#include "world/world_bootstrap.h"

namespace {

constexpr uint32_t kMelee = 1;  // a skill's table type
constexpr float kCombatStanceSeconds = 6;
constexpr float kShortestCast = 0.05f;

// The own weapons come from what is worn, another player's from his body. An attacker that is
// neither gives nothing, and ShowHit then falls back to blood.
std::optional<QelOtherPlayer::HeldItems> HandsOf(Node& attacker) {
  if (QelWorldBootstrap::OwnBody() == &attacker) {
    const auto& worn = QelPlayerState::Current().Equipped;
    return QelOtherPlayer::HeldItems{.right = uint32_t(worn[QelInventoryLayout::HandRight].ItemId),
                                     .left = uint32_t(worn[QelInventoryLayout::HandLeft].ItemId)};
  }
  const auto player = attacker.Above<QelOtherPlayer>();
  return player ? player->TryVisualHands() : std::nullopt;
}

int32_t WeaponHitFx(Ref<Node> attacker) {
  const auto hands = attacker ? HandsOf(*attacker) : std::nullopt;
  if (!hands) return 0;
  // The right hand goes first; the left one is asked if the right has no effect of its own.
  const int32_t right = QelWeaponGlowApplier::ResolveHitFx(hands->right);
  return right > 0 ? right : QelWeaponGlowApplier::ResolveHitFx(hands->left);
}

QelPlayerAnimDriver* RemoteAnimOf(Ref<Node> caster) {
  if (!caster || caster == QelWorldBootstrap::OwnBody()) return nullptr;
  const auto anim = caster->Get<QelPlayerAnimDriver>();
  return anim && anim->IsReady() ? anim.get() : nullptr;
}

// Leaves early for the own body, a missing one, or one whose driver isn't ready.
void PlayRemoteCastAnim(const QelSkillRow& skill, Ref<Node> caster, int fasterPercent) {
  QelPlayerAnimDriver* anim = RemoteAnimOf(caster);
  if (!anim) return;
  float seconds = skill.CastSeconds();
  // A cast of 2 seconds with 25 percent takes 1.5. Values outside 1 to 99 leave the time alone, so
  // it can't become zero or negative here.
  if (fasterPercent >= 1 && fasterPercent <= 99) seconds *= 1 - float(fasterPercent) / 100;
  if (!skill.IsTableType(kMelee))
    QelSkillDirector::PlayCastAnim(skill, anim, seconds);
  else if (seconds > kShortestCast)
    QelSkillDirector::PlayType1Act(skill, anim, seconds);
  anim->HoldRemoteCombat(kCombatStanceSeconds);
}

void PlayRemoteType1Act(const QelSkillRow& skill, Ref<Node> caster) {
  QelPlayerAnimDriver* anim = RemoteAnimOf(caster);
  // The movement may still be running from the Casting message; starting it again would make the
  // body strike twice.
  if (!anim || anim->IsStretchedCastPlaying(skill.dwID)) return;
  QelSkillDirector::PlayType1Act(skill, anim, skill.CastSeconds());
  anim->HoldRemoteCombat(kCombatStanceSeconds);
}

// The own character's casting shows the rest by itself.
bool LandsOnAnother(const QelMagicPacket& magic) {
  // An effect on oneself or on the ground, where the target is below 1, doesn't count.
  return magic.Sub == QelMagicOpcode::Effecting && magic.TargetId >= 1 && magic.TargetId != magic.CasterId;
}

}  // namespace

namespace QelMagicAnswers {

// Goes from the own character to the NPCs, then to the lookup by id, and last through every live
// unit, which finds one that the lookup missed. Ids of 0 and below belong to nobody and give null.
Ref<Node> FindActor(int16_t serverId) {
  if (serverId <= 0) return nullptr;
  if (serverId == QelPlayerState::Current().SocketId) return QelWorldBootstrap::OwnBody();
  const auto* npcs = QelNpcWorld::Instance();
  if (const QelNpcUnit* npc = npcs ? npcs->TryGet(serverId) : nullptr) return npc->node();
  if (const QelTargetable* unit = QelTargetable::FindByServerId(serverId)) return unit->node();
  for (const QelTargetable* unit : QelTargetable::Live())
    if (unit->ServerId == serverId) return unit->node();
  return nullptr;
}

void ShowHit(Ref<Node> attacker, Ref<Node> target) {
  static Random random;
  if (!target) return;
  int32_t fxId = WeaponHitFx(attacker);
  // Covers a missing weapon effect as well as one that isn't in the table, with either blood
  // effect equally likely.
  if (!QelFxTable::Find(fxId)) fxId = random.Below(2) ? QelFxIds::Blood : QelFxIds::BloodSecond;
  QelFxMgr::Ensure().TriggerBundleAt(fxId, target, 0, QelFxBundle::Chest(target));
}

void Show(const QelMagicPacket& magic) {
  const int16_t me = QelPlayerState::Current().SocketId;
  // With own id 12, Casting by 12 ends here, and so does Effecting by 12 on target -1. Effecting
  // by 12 on 30 goes on.
  if (me != 0 && magic.CasterId == me && !LandsOnAnother(magic)) return;
  QelSkillDatabase::EnsureLoaded();
  const QelSkillRow* skill = QelSkillDatabase::Find(magic.SkillId);
  if (!skill) return;
  // While the own id is 0 it can't be compared, so a skill cast on oneself counts as the own one.
  const bool onMe = magic.TargetId == me || (me == 0 && magic.CasterId == magic.TargetId);
  if (onMe && QelBuffRuntime::IsScrollBodyBuff(*skill)) return;

  const Ref<Node> caster = FindActor(magic.CasterId);
  Ref<Node> target = FindActor(magic.TargetId);
  // A target on the ground or one that isn't found has no body; the caster's stands in.
  if (!target) target = caster;
  // Other codes draw nothing.
  switch (magic.Sub) {
    case QelMagicOpcode::Casting:
      QelSkillDirector::PlayCastFx(*skill, caster.get());
      PlayRemoteCastAnim(*skill, caster, magic.FasterPercent());
      break;
    case QelMagicOpcode::Flying: QelSkillDirector::PlayFlying(*skill, caster.get(), target.get()); break;
    case QelMagicOpcode::Effecting: {
      // A negative target id or a region skill takes its place from the message; otherwise the
      // place stays empty and the target's body counts.
      const bool onGround = magic.TargetId < 0 || IsRegionMoral(skill->iTarget);
      const auto place = onGround ? std::optional(magic.Place()) : std::nullopt;
      QelSkillDirector::PlayEffecting(*skill, caster.get(), target.get(), place);
      if (skill->IsTableType(kMelee)) PlayRemoteType1Act(*skill, caster);
      break;
    }
  }
}

}  // namespace QelMagicAnswers
