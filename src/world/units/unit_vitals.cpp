/*
 * Brings a report of a unit's hit points to whatever knows that unit: the NPC, the target, both or
 * neither. Apply reads the old points first, because storing overwrites them, and then tells the
 * player of the difference.
 */
#include "world/units/unit_vitals.h"

#include "model/chat/msg_bus.h"
#include "model/texts/ui_text.h"
#include "model/units/targetable.h"
#include "net/records/target_hp_packet.h"
#include "world/npc/npc_unit.h"
#include "world/npc/npc_world.h"
#include "world/units/user_world.h"

namespace {

// The target's points go before the NPC's. A maximum of 0 means that none were reported yet, and
// the result 0 then stands for unknown.
int32_t KnownHp(const QelTargetable* target, const QelNpcUnit* npc) {
  if (target && target->HpMax > 0) return target->Hp;
  return npc && npc->HpMax > 0 ? npc->Hp : 0;
}

// Friendly NPCs may be reported without any points, and live all the same.
void StoreOnNpc(const QelTargetHpPacket& points, QelNpcUnit& npc, bool friendly) {
  if (!friendly || points.Hp > 0) return npc.SetHp(points.Hp, points.HpMax);
  npc.Hp = 0;
  npc.HpMax = std::max(points.HpMax, 1);
}

void StoreOnTarget(const QelTargetHpPacket& points, QelTargetable& target) {
  // Neutral NPCs do not count as dead at zero points.
  const bool dead = points.Hp < 1 && !target.IsNeutralNpc();
  if (auto* players = QelUserWorld::Instance(); players && target.IsPlayer) players->HandleLife(points.TargetId, !dead);
  target.Hp = points.Hp;
  // At least 1, so that KnownHp takes the points as known next time.
  target.HpMax = std::max(points.HpMax, 1);
  // A later report with points left does not undo death here.
  target.IsDead |= dead;
  if (dead && QelTargetable::Current == &target) QelTargetable::Clear();
}

void TellChange(const QelTargetHpPacket& points, int32_t before, const std::string& name) {
  int64_t change = points.HpChange;
  // When the server names no change, it is worked out: 500 before and 380 now give -120, told as
  // 120 damage. Unknown earlier points and echoes give no message of this kind.
  if (!change && before > 0 && !points.Echo) change = int64_t(points.Hp) - before;
  if (change < 0)
    QelMsgBus::TargetDamage(QelText::Line(QelText::IdReceivedDamage, "{0} received {1} damage", name, -change));
  if (change > 0) QelMsgBus::HpRecover(QelText::Line(QelText::IdReceivedHp, "{0} received {1} HP", name, change));
}

}  // namespace

void UnitVitals::Apply(const QelTargetHpPacket& points) {
  const QelNpcWorld* npcs = QelNpcWorld::Instance();
  QelNpcUnit* npc = npcs ? npcs->TryGet(points.TargetId) : nullptr;
  QelTargetable* target = QelTargetable::FindByServerId(points.TargetId);
  const int32_t before = KnownHp(target, npc);
  const bool named = target && !target->DisplayName.empty();
  // A unit without a name, or one not found as a target, is called by its id, such as #1234.
  const std::string name = named ? target->DisplayName : fmt::format("#{}", points.TargetId);
  if (npc) StoreOnNpc(points, *npc, target && target->IsNeutralNpc());
  if (target) StoreOnTarget(points, *target);
  TellChange(points, before, name);
}
