// Blows, skills, and coming back to life.
#include "model/skills/skill_database.h"
#include "net/records/magic_packet.h"
#include "net/records/own_character_records.h"
#include "standin/server/feature.h"

namespace {

void WearWeapon(World& world, Hero& hero) {
  constexpr uint8_t kHand = QelInventoryLayout::HandRight;
  int32_t& left = hero.Equipped[kHand].Durability;
  if (left > 0) world.Tell(hero, QelPacket(Opcode::DurabilityChange, kHand, --left));
}

void OnAttack(World& world, Hero& hero, QelByteBuffer& in) {
  constexpr uint8_t kMelee = 1;
  const auto target = in.Get<int16_t>();
  const auto blow = [&](QelAttackResult result) {
    return QelPacket(Opcode::Attack, QelAttackPacket{kMelee, result, hero.SocketId, target});
  };
  if (!CanStrike(world, hero, target)) return world.Tell(hero, blow(QelAttackResult::Fail));
  Strike(world, hero, target, [&](bool kills) {
    world.TellZone(hero.zone, blow(kills ? QelAttackResult::TargetDead : QelAttackResult::Success));
  });
  WearWeapon(world, hero);
}

void OnTargetHp(World& world, Hero& hero, QelByteBuffer& in) {
  const auto target = in.Get<int16_t>();
  TellTargetHp(world, hero, target, in.Get<bool>());
}

void OnRevive(World& world, Hero& hero, QelByteBuffer& in) {
  const bool onTheSpot = in.Get<uint8_t>() == QelRegeneType::LifeStone;
  if (hero.Dead()) Revive(world, hero, onTheSpot ? hero.At() : world.ZoneOf(hero).Home());
}

// ---- Skills

constexpr size_t kOutcome = 3;  // the data word that holds a buff's seconds, or why a skill failed

QelPacket Echo(const QelMagicPacket& magic) { return QelPacket(Opcode::Magic, magic.Sub, magic); }

void Refuse(World& world, const Hero& hero, QelMagicPacket magic) {
  magic.Sub = QelMagicOpcode::Fail;
  magic.Data[kOutcome] = QelSkillFailMsg::NoEffect;
  world.Tell(hero, Echo(magic));
}

// It costs its mana, and hurts a foe as a blow does. What else it would do is left to the client's imagination.
void TakeEffect(World& world, Hero& hero, const QelSkillRow& skill, QelMagicPacket magic) {
  if (skill.iDuration > 0) wire::Fit(magic.Data[kOutcome], skill.iDuration);
  world.TellZone(hero.zone, Echo(magic));
  if (skill.iExhaustMSP > 0) SetMp(world, hero, hero.Mp - skill.iExhaustMSP);
  if (CanStrike(world, hero, magic.TargetId)) Strike(world, hero, magic.TargetId, [](bool) {});
}

void OnMagic(World& world, Hero& hero, QelByteBuffer& in) {
  const auto sub = in.Get<uint8_t>();
  auto magic = in.Get<QelMagicPacket>();
  std::tie(magic.Sub, magic.CasterId) = std::tie(sub, hero.SocketId);
  const QelSkillRow* skill = QelSkillDatabase::Find(magic.SkillId);
  const int32_t caster = hero.SocketId;
  if (sub == QelMagicOpcode::Cancel)
    return world.TellZone(hero.zone, QelPacket(Opcode::Magic, sub, magic.SkillId, caster));
  if (sub == QelMagicOpcode::Fail)
    return world.TellOthers(hero, Echo(magic));  // its caster would take it for a refusal
  if (sub < QelMagicOpcode::Casting || sub > QelMagicOpcode::Effecting) return;
  if (!skill || hero.Dead() || hero.Mp < skill->iExhaustMSP) return Refuse(world, hero, magic);
  if (sub == QelMagicOpcode::Effecting) return TakeEffect(world, hero, *skill, magic);
  world.TellZone(hero.zone, Echo(magic));
}

// ---- Commands

void Hp(World& world, Hero& hero, Words words) {
  if (hero.Dead()) throw std::runtime_error("it is dead; try revive");
  SetHp(world, hero, Number(words[1]));
}

void Mp(World& world, Hero& hero, Words words) { SetMp(world, hero, Number(words[1])); }

void Kill(World& world, Hero& hero, Words) { SetHp(world, hero, 0); }

void Wake(World& world, Hero& hero, Words) { Revive(world, hero, hero.At()); }

void Effect(World& world, Hero& hero, Words words) {
  world.TellZone(hero.zone, QelPacket(Opcode::Effect, hero.SocketId, Number<uint32_t>(words[1])));
}

const FeatureRegistration kCombat({
    .routes =
        {
            {Opcode::Attack, OnAttack},
            {Opcode::TargetHp, OnTargetHp},
            {Opcode::Regene, OnRevive},
            {Opcode::Magic, OnMagic},
        },
    .commands =
        {
            {"hp", "N", "what it has from now on", Hp},
            {"mp", "N", "what it has from now on", Mp},
            {"kill", "", "it dies", Kill},
            {"revive", "", "it lives again where it is", Wake},
            {"effect", "SKILL", "shows the skill's effect on it", Effect},
        },
});

}  // namespace
