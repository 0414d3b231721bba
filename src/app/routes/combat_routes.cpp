/*
 * Connects the session's events about fighting, skills and buffs to the game world, the skill code
 * and the status windows. Several handlers first look for an object tied to the player's body,
 * such as the combat sync, and fall back to longer-lived state when it is absent. Deaths and
 * revivals can thus be handled before the body exists. Some buff events are passed through the
 * buff runtime's own queueing call, so that they keep their order behind earlier ones.
 */
#include "app/routes/routes.h"
#include "engine/base/log.h"
#include "fx/fx_mgr.h"
#include "model/skills/skill_database.h"
#include "model/units/targetable.h"
#include "net/records/ingress_state.h"
#include "net/records/magic_packet.h"
#include "net/records/own_character_records.h"
#include "net/records/target_hp_packet.h"
#include "net/wire/sub_opcodes.h"
#include "skills/magic_answers.h"
#include "skills/skill_director.h"
#include "skills/skill_pattern.h"
#include "skills/skill_transform.h"
#include "skills/skill_use.h"
#include "ui/screens/autohunt/genie_hud.h"
#include "ui/screens/status/target_bar_hud.h"
#include "world/npc/npc_world.h"
#include "world/ports.h"
#include "world/units/buff_runtime.h"
#include "world/units/combat_sync.h"
#include "world/units/local_player.h"
#include "world/units/unit_vitals.h"

namespace {

// The own socket id may not be known yet, which a negative value marks. With SocketId -1 and a
// death of 57, the id 57 is noted as unresolved and the death is still passed on as usual. The
// combat sync takes the whole job when present.
void TakeDeath(int16_t who) {
  const bool known = Player().SocketId >= 0;
  if (!known) Player().NoteUnresolvedDeath(who);
  if (auto combat = OfPlayer<QelCombatSync>()) return combat->HandleDead(who);
  // Without a combat sync, a death that cannot be matched to the own character is treated as that
  // of an NPC world unit. Only the own death gets past this line.
  if (!known || !IsSelf(who)) return QelNpcWorld::Ensure().HandleDead(who);
  // A repeated report does not mark the player dead twice, but the box is shown again.
  if (!Player().IsDead) Player().MarkDead();
  ShowDeathBox();
}

// The combat sync handles the revival entirely if it exists. Otherwise the death mark is cleared
// here, the body is moved and the death box is hidden.
void TakeRegene(const QelRegenePacket& point) {
  if (auto combat = OfPlayer<QelCombatSync>()) return combat->HandleRegene(point);
  Player().ClearDead();
  const Vec3 at(point.X, point.Y, point.Z);
  // With no body to move, the point is stashed in the ingress state instead of being lost.
  if (auto body = OfPlayer<QelLocalPlayer>())
    body->ApplyRegeneTeleport(at);
  else
    QelIngressState::Current().StashRegene(at);
  HideDeathBox();
}

// Does nothing for a unit that is not found or whose flag already matches, so the log holds real
// changes only. The last argument names the packet that caused the change.
void SetHostile(int16_t who, bool hostile, std::string_view from) {
  auto* unit = QelTargetable::FindByServerId(who);
  if (!unit || unit->ServerIsTarget() == hostile) return;
  LogInfo("[Target] sid={} isTarget={} from={}", who, hostile, from);
  unit->SetServerIsTarget(hostile);
}

void TakeTargetHp(const QelTargetHpPacket& points) {
  SetHostile(points.TargetId, points.IsTarget, "TargetHp");
  UnitVitals::Apply(points);
  ToWindow (&QelTargetBarHud::ShowReportedHp)(points);
}

void TakeAttack(const QelAttackPacket& attack) {
  if (auto combat = OfPlayer<QelCombatSync>()) combat->HandleAttack(attack);
}

// The answer is shown in either case. Without an instance of the skill code, effecting packets
// still go to the buff runtime, so a buff that starts then is tracked; other kinds end here.
void TakeMagic(const QelMagicPacket& magic) {
  auto* own = QelSkillUse::Instance();
  QelMagicAnswers::Show(magic);
  if (own)
    own->HandleMagicIncoming(magic);
  else if (magic.Sub == QelMagicOpcode::Effecting)
    QelBuffRuntime::Ensure().TrackEffect(magic);
}

// One skill is played on each unit hit, with no caster given. Ids without a unit are skipped, and
// an unknown skill plays nothing.
void TakeMagicRegion(uint32_t skillId, const std::vector<int16_t>& hit) {
  const QelSkillRow* skill = QelSkillDatabase::Find(skillId);
  for (const int16_t who : hit) {
    const auto unit = QelMagicAnswers::FindActor(who);
    if (skill && unit) QelSkillDirector::PlayTarget(*skill, nullptr, unit.get());
  }
}

// The unit is passed as both source and target, since the event names only one.
void TakeEffect(int16_t who, uint32_t skillId) {
  const auto unit = QelMagicAnswers::FindActor(who);
  const QelSkillRow* skill = QelSkillDatabase::Find(skillId);
  if (unit && skill) QelSkillDirector::PlayEffecting(*skill, unit.get(), unit.get());
}

// To the buffs of the own character, behind what was told of them before.
template <class F>
auto ToBuffs(F handle) {
  // The arguments arrive as references but are captured by copy, because the call may run after
  // this handler has returned and the packet's data is gone.
  return [handle]<class... A>(const A&... a) { QelBuffRuntime::Ensure().Hear([=] { handle(a...); }); };
}

}  // namespace

void SetCombatRoutes(QelNetSession& session) {
  QelGameEvents& on = session.Events;

  // Fighting.
  on.OnAttack.Set(session, TakeAttack);
  on.OnDead.Set(session, TakeDeath);
  on.OnRegene.Set(session, TakeRegene);
  on.OnTargetHp.Set(session, TakeTargetHp);
  // Each entry goes through the same check as the HP packet, so entries that change nothing cost
  // no log line.
  on.OnTargetFlags.Set(session, [](const std::vector<QelTargetFlag>& flags) {
    for (const QelTargetFlag& flag : flags) SetHostile(flag.SocketId, flag.Hostile, "HostileList");
  });
  // Is only logged; no target is changed.
  on.OnPartyLeaderTarget.Set(session, [](int16_t who) { LogInfo("[QelNet] Party leader target sid={}", who); });

  // The automatic hunt. It may go on from before the client was started.
  on.OnGenieStatus.Set(session, ToWindow(&QelGenieHud::OnStatus));

  // Skills.
  on.OnMagic.Set(session, TakeMagic);
  on.OnMagicFail.Set(session, ToLive(&QelSkillUse::HandleMagicFail));
  on.OnMagicRegion.Set(session, TakeMagicRegion);
  on.OnEffect.Set(session, TakeEffect);
  on.OnSkillPattern.Set(session, QelSkillPattern::Apply);
  on.OnDisguiseList.Set(session, QelSkillTransform::OpenList);
  on.OnDisguiseEnded.Set(session, ToBuffs(QelSkillTransform::ClearLocal));

  // Buffs.
  on.OnBuffDuration.Set(session,
                        [](uint32_t skillId, float seconds) { QelBuffRuntime::Ensure().Track(skillId, seconds); });
  // Extending, expiring and cancelling wait their turn through ToBuffs, whereas a new duration
  // above is tracked directly.
  on.OnBuffExtended.Set(session, ToBuffs(ToLive(&QelBuffRuntime::Extend)));
  on.OnBuffExpired.Set(session, ToBuffs(ToLive(&QelBuffRuntime::ExpireWire)));
  on.OnConnectionReset.Set(session, ToLive(&QelBuffRuntime::Clear));
  // Tells the runtime that the server ended the buff, as opposed to another origin.
  on.OnBuffCancelled.Set(session, ToBuffs([](uint32_t skillId) {
                           QelBuffRuntime::Ensure().CancelSkill(skillId, QelBuffRuntime::By::Server);
                         }));
}
