/*
 * Decides whom a skill of the own character is for and whether it reaches that far.
 * SkillTarget::Resolve turns the row's iTarget into the caster, a group, the selected unit or a
 * party member, and sends a chosen unit with a body through CheckValidDistance. Refusals are
 * reported where they arise, so callers just stop on an empty result. BodyCircle stands apart and
 * measures a unit from its colliders and visible parts.
 */
#include "skills/skill_target.h"

#include "data/rows/skill_rows.h"
#include "engine/base/text.h"
#include "engine/physics/collider.h"
#include "model/autohunt/genie_options.h"
#include "model/chat/msg_bus.h"
#include "model/items/item_database.h"
#include "model/skills/skill_kinds.h"
#include "model/skills/skill_soul.h"
#include "model/social/party_state.h"
#include "model/texts/ui_text.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "world/npc/npc_unit.h"
#include "world/npc/npc_visual.h"
#include "world/npc/npc_world.h"
#include "world/units/unit_bounds.h"

namespace {

using Pick = std::optional<SkillTarget>;

int16_t OwnId() { return QelPlayerState::Current().SocketId; }
float FlatRadius(const Box& box) { return std::max(box.Size().x, box.Size().z) / 2; }

Pick Refuse(std::string_view why) {
  QelMsgBus::SkillFail(why);
  return std::nullopt;
}

// The selected unit, when the server knows it.
QelTargetable* Selected() {
  QelTargetable* unit = QelTargetable::Current.get();
  return unit && unit->ServerId > 0 ? unit : nullptr;
}

// The id is kept when no unit is found. The body is then empty, and Resolve accepts the target
// without a distance check.
SkillTarget WithId(int16_t id) {
  const QelTargetable* unit = QelTargetable::FindByServerId(id);
  return {id, unit ? &unit->node() : nullptr};
}

bool IsPartyMember(int16_t id) { return id > 0 && QelPartyState::Current().FindIndex(id) >= 0; }

// These two give none when the choice is nobody, or the caster.
Pick OtherFriend() {
  // A living selected unit that is no server target settles the matter: if it is the caster, the
  // result is none and the party selection is not asked.
  if (const QelTargetable* unit = Selected(); unit && !unit->ServerIsTarget() && !unit->IsDead)
    return unit->ServerId == OwnId() ? Pick() : SkillTarget{unit->ServerId, unit->node()};
  const int16_t member = QelPartyState::Current().SelectedSocketId;
  return IsPartyMember(member) && member != OwnId() ? WithId(member) : Pick();
}

Pick OtherPartyMember() {
  int16_t member = QelPartyState::Current().SelectedSocketId;
  // The party selection comes first here, the reverse of OtherFriend; the selected unit is tried
  // when that gives no member.
  if (!IsPartyMember(member) && Selected()) member = Selected()->ServerId;
  return IsPartyMember(member) && member != OwnId() ? WithId(member) : Pick();
}

float ResolveRadius(const Node& unit) {
  const auto collider = unit.Below<Collider>();
  // The limits keep odd colliders from distorting the reach: one that is 10 wide has a radius of 5
  // and counts as 4.
  return collider ? std::clamp(FlatRadius(collider->Bounds()), 0.4f, 4.f) : 1;
}

// The right hand is asked first, and the first item known to the database decides. SiAttackRange
// is in tenths, so 25 becomes 2.5 metres; empty hands give 0.
float EquippedAttackRangeMeters() {
  for (const int hand : {QelInventoryLayout::HandRight, QelInventoryLayout::HandLeft}) {
    const QelItemData& held = QelPlayerState::Current().Equipped[size_t(hand)];
    if (held.IsEmpty()) continue;
    if (const QelItemResolved item = QelItemDatabase::Resolve(held.ItemId); item.Ok())
      return float(item.Basic->SiAttackRange) / 10;
  }
  return 0;
}

float TableReach(const QelSkillRow& skill) {
  // A bonus of 20 percent turns a distance of 10 into 12. A negative bonus is ignored.
  return float(skill.iValidDist) * (1 + float(std::max(QelSkillSoul::Bonus(skill).RangePercent, 0)) / 100);
}

bool IsBlowArrow(const QelSkillRow& skill) { return skill.dwID == 108575 || skill.dwID == 208575; }
bool HasFixedMeleeReach(uint8_t zone) { return zone == 85 || zone == 89; }

}  // namespace

Pick SkillTarget::Resolve(const QelSkillRow& skill, Node& caster) {
  const SkillTarget self{OwnId(), caster};
  const auto inReach = [&](SkillTarget other) {
    const bool near =
        !other.body || CheckValidDistance(skill, caster, other.body->WorldPos(), ResolveRadius(*other.body));
    return near ? other : Pick();
  };
  // The caster stands in when nobody else was chosen. A choice that is too far away stays a
  // refusal and does not turn into a cast on oneself.
  const auto elseSelf = [&](Pick other) { return other ? inReach(*other) : self; };

  if (skill.iTarget == MoralClanAll || skill.iTarget == MoralPartyAll) return SkillTarget{kNobody, caster};
  if (skill.IsSelfBuffSkill() || IsOnlyForSelf(skill) || skill.iTarget == MoralSelfArea) return self;
  const QelTargetable* unit = Selected();
  switch (skill.iTarget) {
    case MoralFriendWithMe: return elseSelf(OtherFriend());
    case MoralFriendOnly: {
      // Asked before OtherFriend, which would pass over a hostile selection and quietly take the
      // selected party member.
      if (QelTargetable::Current && QelTargetable::Current->ServerIsTarget())
        return Refuse("You cannot cast this on a hostile target.");
      const Pick other = OtherFriend();
      return other ? inReach(*other) : Refuse(QelText::SelectTargetFirst());
    }
    case MoralParty: return elseSelf(OtherPartyMember());
    case MoralEnemy:
    case MoralAreaEnemy:
      return unit && unit->IsHostile() ? inReach({unit->ServerId, unit->node()}) : Refuse(QelText::SelectTargetFirst());
    default: return unit ? inReach({unit->ServerId, unit->node()}) : self;
  }
}

bool SkillTarget::StillLiving(const QelSkillRow& skill) const {
  if (!IsHostileSkill(skill)) return true;
  const QelTargetable* unit = body ? body->Get<QelTargetable>().get() : nullptr;
  // The NPC world is searched by id when the body is gone or carries no QelTargetable. A target
  // found in neither way counts as no longer living.
  if (const auto* npcs = QelNpcWorld::Instance(); !unit && npcs) unit = npcs->FindTargetable(id);
  return unit && unit->IsHostile();
}

bool CheckValidDistance(const QelSkillRow& skill, const Node& caster, Vec3 point, float radius) {
  constexpr int32_t kReachesAnywhere = 113;
  constexpr float kFixedMeleeReach = 5;
  if ((skill.Table ? skill.Table->iAction : skill.iSelfAnimID2) == kReachesAnywhere) return true;
  const float distance = GroundDistance(caster.WorldPos(), point);
  const float slack = radius + 1;
  // With a distance of 10 and a radius of 0.5, the skill reaches 11.5 metres. Failing here is not
  // final: melee skills and shots may still reach by their weapon.
  if (skill.iValidDist > 0 && distance <= TableReach(skill) + slack) return true;
  if (IsMeleeSkill(skill)) {
    // In these zones a fixed five metres replaces the weapon's range, without any slack, and
    // failing it gives no message.
    if (HasFixedMeleeReach(QelPlayerState::Current().Zone)) return distance <= kFixedMeleeReach;
    if (distance <= (IsBlowArrow(skill) ? 0 : EquippedAttackRangeMeters()) + slack) return true;
  }
  // iAddDist is a percentage of weapon range and slack together: 40 metres with a slack of 1.5 at
  // 150 percent reach 62.25. At 0 the weapon adds no reach.
  if (IsShotSkill(skill) && distance <= (EquippedAttackRangeMeters() + slack) * float(skill.iAddDist) / 100)
    return true;
  if (!QelGenieOptions::Running) QelMsgBus::SkillFail(QelText::SkillFailTooFar());  // the hunt tries again by itself
  return false;
}

BodyCircle BodyCircle::Of(Node& unit) {
  constexpr float kWidestPart = 40, kLeastRadius = 0.6f;
  Box body;
  const auto join = [&](const Box& part) {
    const Vec3 size = part.Size();
    // Very wide parts would swell the circle far beyond the body, and nearly empty ones say
    // nothing about it, so both are left out.
    if (size.x <= kWidestPart && size.z <= kWidestPart && glm::dot(size, size) >= 0.01f) body.Add(part);
  };
  unit.Each<Collider>([&](Collider& collider) {
    if (collider.Running()) join(collider.Bounds());
  });
  unit.Each<Renderer>([&](Renderer& part) {
    if (IsParticles(part) || part.node().rect || IsNameplatePart(part)) return;
    // The collision skin counts even while its renderer is switched off.
    if (part.IsEnabled() || ContainsFold(part.node().Name(), QelNpcCollisionSkin::SkinName)) join(part.Bounds());
  });
  // With nothing to measure, the circle lies at the unit's position and keeps the default radius
  // of 1.
  if (body.Empty()) return {.centre = unit.WorldPos()};
  return {.centre = body.Center(), .radius = std::max(FlatRadius(body), kLeastRadius)};
}
