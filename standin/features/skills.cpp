// Skills: what they cost, whom they hurt or heal, and the buffs, curses and disguises that they leave for a while.
#include "data/rows/item_rows.h"
#include "kit/pick.h"
#include "model/items/item_database.h"
#include "model/items/stack_rules.h"
#include "model/skills/skill_database.h"
#include "model/skills/skill_kinds.h"
#include "net/records/magic_packet.h"
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"
#include "standin/world/bag.h"
#include "standin/world/fellows.h"

namespace {

// Carries a skill from the client's request to its effect. OnMagic checks that the skill is
// learned and hands it to TakeStep, which asks Rejection, then notes a casting, pays for a flight,
// or lets TakeEffect choose the targets and call Hurt or Help. What lasts goes through BeginBuff
// into the target's Caster state, from which CountBoost works out the bonuses; TickBuffs heals and
// ends buffs as time passes. The Cast command schedules the same steps and enters at TakeStep,
// past the check for learned skills.
constexpr size_t kOutcome = 3;            // the data word that holds a buff's seconds, or why a skill failed
constexpr int32_t kDisguiseSeconds = 60;  // when the table names none
constexpr double kPulseSeconds = 2;       // of healing over time
constexpr int32_t kHitPoints = 1, kMana = 2, kFeeds = 3, kHides = 1, kRevives = 3, kRepairs = 4;

// The skill points at a row of the skill table, and buffs are told apart by that address. Both
// times are on the clock of world.Now().
struct Buff {
  const QelSkillRow* skill = nullptr;
  double until = 0;
  double nextPulse = 0;
};

struct Caster {
  uint32_t casting = 0;       // the skill that it has begun
  std::set<uint32_t> flying;  // those that are paid, but haven't hit yet: the next one may begin before
  std::vector<Buff> buffs;
  // Set by the miss command and used up by the next skill that takes effect.
  bool missesNext = false;
  // Set by the reject command and used up by the next request that reaches Rejection.
  std::optional<int16_t> nextRejection;
};

QelPacket Echo(const QelMagicPacket& magic) { return QelPacket(Opcode::Magic, magic.Sub, magic); }

// Works on its own copy, so the caller's packet keeps its step and data.
QelMagicPacket With(QelMagicPacket magic, uint8_t sub, int32_t outcome) {
  magic.Sub = sub;
  wire::Fit(magic.Data[kOutcome], outcome);
  return magic;
}

// ---- Buffs

int32_t SecondsOf(const QelSkillRow& skill) {
  // A disguise whose duration is 0 lasts 60 seconds. For other skills 0 stays 0, which Hurt and
  // Help take to mean that nothing remains afterwards.
  return IsTransformSkill(skill) && skill.iDuration < 1 ? kDisguiseSeconds : skill.iDuration;
}

bool Hides(const QelSkillRow& skill) { return skill.IsTableType(9) && skill.iStateChange == kHides; }

// Adds up all buffs from nothing, so one that ends needn't be subtracted. This must run after each
// change to the list. Speeds multiply as percentages: 100 under skills of 120 and 50 becomes 60. A
// speed of 0 in the table means no change and is left out, or it would bring the hero to a halt.
void CountBoost(World& world, Hero& hero) {
  Hero::Boost boost;
  for (const Buff& buff : hero.State<Caster>().buffs) {
    boost.attack += buff.skill->iAttack;
    boost.armour += buff.skill->iAC;
    boost.mpMax += buff.skill->iMaxMP;
    if (buff.skill->iMoveSpeed > 0) boost.speed = boost.speed * buff.skill->iMoveSpeed / 100;
  }
  // The maxima depend on the new boost, so it is stored before they are counted. When the mana
  // bonus is the same as before, there is nothing more to do.
  const int32_t before = std::exchange(hero.boost, boost).mpMax;
  if (before == boost.mpMax) return;
  hero.CountMaxima();
  SetMp(world, hero, hero.Mp);
}

void BeginBuff(World& world, Hero& hero, const QelSkillRow& skill) {
  auto& buffs = hero.State<Caster>().buffs;
  // Casting the same skill again renews it instead of adding a second one, and a skill with a buff
  // type above 0 pushes out another of that type. Skills without a type stand side by side.
  std::erase_if(buffs, [&](const Buff& buff) {
    return buff.skill == &skill || (skill.iBuffType > 0 && buff.skill->iBuffType == skill.iBuffType);
  });
  buffs.push_back({.skill = &skill, .until = world.Now() + SecondsOf(skill), .nextPulse = world.Now() + kPulseSeconds});
  CountBoost(world, hero);
  if (Hides(skill)) SetHidden(world, hero, true);
}

// Tells the client only; taking the buff off the list is the caller's job. Hiding and disguises
// have endings of their own.
void EndBuff(World& world, Hero& hero, const QelSkillRow& skill) {
  constexpr uint8_t kDetectionEnded = 92, kHealingEnded = 100;
  if (Hides(skill)) return SetHidden(world, hero, false);
  if (IsTransformSkill(skill)) return world.Tell(hero, QelPacket(Opcode::Magic, QelMagicOpcode::CancelTransformation));
  // The later lines win: a healing skill replaces the buff type with its own code, and table type
  // 9 replaces either.
  uint8_t code = wire::Nearest<uint8_t>(skill.iBuffType);
  if (skill.IsDurationHeal()) code = kHealingEnded;
  if (skill.IsTableType(9)) code = kDetectionEnded;
  world.Tell(hero, QelPacket(Opcode::Magic, QelMagicOpcode::Type4BuffType, code));
}

// A client answers a cancel with another, so only the first is echoed.
void CancelBuff(World& world, Hero& hero, uint32_t skillId) {
  const QelSkillRow* skill = QelSkillDatabase::Find(skillId);
  // An unknown skill is null and matches no buff, so it leaves here too, and the skill can be used
  // without a check below.
  if (!std::erase_if(hero.State<Caster>().buffs, [&](const Buff& buff) { return buff.skill == skill; })) return;
  CountBoost(world, hero);
  const int32_t owner = hero.SocketId;
  world.TellZone(hero.zone, QelPacket(Opcode::Magic, QelMagicOpcode::Cancel, skillId, owner));
  if (Hides(*skill) || IsTransformSkill(*skill)) EndBuff(world, hero, *skill);
}

void TickBuffs(World& world) {
  for (Hero* hero : world.Heroes()) {
    auto& buffs = hero->State<Caster>().buffs;
    // Death ends all buffs at once, whatever time they had left.
    const auto over = [&](const Buff& buff) { return hero->Dead() || world.Now() >= buff.until; };
    for (Buff& buff : buffs) {
      // The buff stays on the list until the loop is done, so that erasing doesn't disturb the
      // walk through it.
      if (over(buff)) EndBuff(world, *hero, *buff.skill);
      // Being over doesn't stop a pulse that is due, only death does. A heal of 10 seconds thus
      // still gets its fifth pulse when it ends.
      if (!buff.skill->IsDurationHeal() || hero->Dead() || world.Now() < buff.nextPulse) continue;
      // Counted from the planned time rather than from now, so a late tick doesn't push back the
      // pulses after it.
      buff.nextPulse += kPulseSeconds;
      // The table gives the total: 100 over 10 seconds makes 100 * 2 / 10 = 20 a pulse.
      SetHp(world, *hero, hero->Hp + int32_t(buff.skill->iDuraDamage * kPulseSeconds / SecondsOf(*buff.skill)));
    }
    if (std::erase_if(buffs, over)) CountBoost(world, *hero);
  }
}

void ForgetBuffs(World& world, Hero& hero) {
  // Also drops a begun casting, the flights and whatever the miss and reject commands had set. It
  // comes before CountBoost, which then finds no buffs and resets the boost.
  hero.State<Caster>() = {};
  CountBoost(world, hero);
  hero.hidden = false;
}

// ---- Costs

// None when the skill uses up nothing, or nothing of it is in the bag.
QelItemData* StackFor(Hero& hero, const QelSkillRow& skill) {
  // The first matching stack is used. Without the test for dwExhaustItem, a skill that needs
  // nothing could match a slot whose ItemId is 0.
  const auto stack = std::ranges::find(hero.Inventory, skill.dwExhaustItem, &QelItemData::ItemId);
  return skill.dwExhaustItem && stack != hero.Inventory.end() ? &*stack : nullptr;
}

bool CanPay(Hero& hero, const QelSkillRow& skill) {
  const bool needsItem = IsItemSkill(skill) && skill.dwExhaustItem;  // the client counts arrows: some never run out
  return hero.Mp >= skill.iExhaustMSP && (!needsItem || StackFor(hero, skill));
}

void Pay(World& world, Hero& hero, const QelSkillRow& skill) {
  if (skill.iExhaustMSP > 0) SetMp(world, hero, hero.Mp - skill.iExhaustMSP);
  // Skills other than item skills pass CanPay without a stack, so none is no error here. A count
  // of 0 in the table still takes one piece.
  QelItemData* stack = StackFor(hero, skill);
  if (!stack) return;
  *stack = StackRules::SetVisibleStack(*stack, StackRules::StackQty(*stack) - std::max(skill.iExhaustItemCount1, 1));
  // The distance from the start of the bag is the slot's index.
  TellPlace(world, hero, uint8_t(stack - hero.Inventory.data()));
}

// ---- Effects

// What a spell adds to the blow: less when the foe resists its element.
int32_t ForceOf(World& world, const Hero& hero, const QelSkillRow& skill, int16_t target) {
  const Hero* foe = world.FindAround(hero, target);
  // An attribute of 0 wraps around to a huge index, fails the size check and so meets no
  // resistance.
  const auto element = size_t(skill.iAttribute - 1);
  const int32_t resistance = foe && element < foe->Resistances().size() ? foe->Resistances()[element] : 0;
  // Damage is negative in the table: -120 against a resistance of 20 gives 120 * 100 / 120 = 100.
  // A positive value adds nothing.
  return std::max(-skill.iStartDamage, 0) * 100 / (100 + resistance);
}

void Hurt(World& world, Hero& hero, const QelSkillRow& skill, int16_t target) {
  if (!CanStrike(world, hero, target)) return;
  // Whoever strikes comes out of hiding, even if the skill only leaves a curse.
  SetHidden(world, hero, false);
  if (const int32_t seconds = SecondsOf(skill); seconds > 0) {
    // The id belongs to a hero or to an NPC, and each keeps its curses in its own way. An NPC has
    // one per buff type, so a new one replaces the last.
    if (Hero* foe = world.FindAround(hero, target)) BeginBuff(world, *foe, skill);
    if (Npc* npc = world.ZoneOf(hero).FindNpc(target)) npc->curses[skill.iBuffType] = {&skill, world.Now() + seconds};
  }
  // A skill that is neither melee nor shot and has no damage only curses, and deals no blow.
  const bool wounds = IsMeleeSkill(skill) || IsShotSkill(skill) || skill.iStartDamage < 0;
  // The client tells each arrow that hits, but two on one string as one.
  const int32_t secondArrow = skill.iNumArrow == 2 ? hero.Attack() : 0;
  if (wounds)
    Strike(
        world, hero, target, [](bool) {}, ForceOf(world, hero, skill, target) + secondArrow);
}

void Repair(World& world, Hero& hero) {
  for (uint8_t slot = 0; slot < hero.Equipped.size(); ++slot) {
    const QelItemData& worn = hero.Equipped[slot];
    if (!worn.IsEmpty()) SetDurability(world, hero, slot, NewItem(worn.ItemId).Durability);
  }
}

void Help(World& world, Hero& whom, const QelSkillRow& skill) {
  // The dead can only be revived; healing, food and buffs pass them by.
  if (whom.Dead()) {
    if (skill.iType5 == kRevives) Revive(world, whom, whom.At());
    return;
  }
  if (skill.iStartDamage > 0 && skill.iDDType == kHitPoints) SetHp(world, whom, whom.Hp + skill.iStartDamage);
  if (skill.iStartDamage > 0 && skill.iDDType == kMana) SetMp(world, whom, whom.Mp + skill.iStartDamage);
  if (skill.iDDType == kFeeds) Feed(world, whom, skill.iStartDamage);
  if (skill.iType5 == kRepairs) Repair(world, whom);
  if (SecondsOf(skill) > 0) BeginBuff(world, whom, skill);
  if (skill.IsTableType(8)) world.Travel(whom, kTown);
}

// Takes in everyone within the radius: NPCs, both nations, the dead and the caster too. Sorting
// out who may be hurt or helped is left to the caller.
std::vector<int16_t> UnitsAround(World& world, const Hero& hero, Vec3 centre, int32_t radius) {
  const auto within = [&](Vec3 at) { return FlatDistance(at, centre) <= float(radius); };
  std::vector<int16_t> ids;
  for (const auto& [id, npc] : world.ZoneOf(hero).npcs)
    if (within(npc.at)) ids.push_back(id);
  for (const Hero* other : world.Heroes())
    if (other->zone == hero.zone && within(other->At())) ids.push_back(other->SocketId);
  return ids;
}

std::vector<int16_t> TargetsOf(World& world, Hero& hero, const QelSkillRow& skill, const QelMagicPacket& magic) {
  if (IsAreaSkill(skill)) return UnitsAround(world, hero, magic.Place(), skill.iRadius);
  const auto party = hero.State<PartySeat>().members;
  // A negative target means the caster himself. A party skill cast without a party also ends here,
  // with a single target.
  if (skill.iTarget != MoralPartyAll || !party) return {magic.TargetId < 0 ? hero.SocketId : magic.TargetId};
  // The caster comes first: a client that shows a blessing on him ends those that it has just shown on others.
  std::vector<int16_t> near{hero.SocketId};
  for (const Hero* member : *party) {
    const bool within = member->zone == hero.zone && FlatDistance(member->At(), hero.At()) <= float(skill.iRadius);
    if (member != &hero && !member->Dead() && within) near.push_back(member->SocketId);
  }
  return near;
}

void TakeEffect(World& world, Hero& hero, const QelSkillRow& skill, const QelMagicPacket& magic) {
  Caster& caster = hero.State<Caster>();
  // Taken out at once, so that it spoils this skill and not the one after it.
  const bool misses = std::exchange(caster.missesNext, false);
  const std::vector<int16_t> targets = TargetsOf(world, hero, skill, magic);
  QelMagicPacket effect =
      With(magic, QelMagicOpcode::Effecting, misses ? QelSkillFailMsg::AttackZero : SecondsOf(skill));
  // What a party gets is told for each member, or only the caster's client would show it.
  for (const int16_t target : skill.iTarget == MoralPartyAll ? targets : std::vector{magic.TargetId}) {
    // Only the target changes from one message to the next. A skill that isn't for a party is told
    // once, with the target that the client named, however many units it reaches.
    effect.TargetId = target;
    world.TellZone(hero.zone, Echo(effect));
  }
  // A skill that flew was paid for when it left. One that misses is paid for all the same.
  if (!caster.flying.contains(skill.dwID)) Pay(world, hero, skill);
  if (misses) return;

  for (const int16_t target : targets) {
    // Hurt asks CanStrike about each target itself. Help reaches only the caster and heroes who
    // aren't his foes; an NPC's id finds no hero, so nothing happens to it.
    if (IsHostileSkill(skill))
      Hurt(world, hero, skill, target);
    else if (Hero* whom = world.FindHero(target); whom && (whom == &hero || !world.Foes(hero, *whom)))
      Help(world, *whom, skill);
  }
}

// ---- Requests

bool NeedsCasting(const QelSkillRow& skill) {
  // Shots need a casting whatever their times say, other item skills never do.
  return IsShotSkill(skill) || (!IsItemSkill(skill) && skill.iCastTime > 0 && skill.iSelfAnimID1 >= 0);
}

bool HasFamiliar(const Hero& hero) {
  return QelItemDatabase::IsFamiliar(hero.Equipped[QelInventoryLayout::Shoulder].ItemId);
}

bool LacksBow(const Hero& hero, const QelSkillRow& skill) {
  if (!IsShotSkill(skill)) return false;
  const QelItemResolved held = QelItemDatabase::Resolve(hero.Equipped[QelInventoryLayout::HandLeft].ItemId);
  return !held.Ok() || held.Basic->ByAttachPoint != ItemSlot2HLeftHand;
}

// No value means that the step may go on. The order of the tests decides which code the client
// sees, and the null test has to come before the skill is used.
std::optional<int16_t> Rejection(Hero& hero, const QelSkillRow* skill, uint8_t step) {
  Caster& caster = hero.State<Caster>();
  if (caster.nextRejection) return std::exchange(caster.nextRejection, std::nullopt);
  if (!skill || hero.Dead()) return QelSkillFailMsg::NoEffect;
  // A skill in flight was checked and paid when it left, so its hit mustn't fail because the mana
  // is gone by now.
  if (step == QelMagicOpcode::Effecting && caster.flying.contains(skill->dwID)) return std::nullopt;
  const bool goesOn = step != QelMagicOpcode::Casting && NeedsCasting(*skill);
  // A skill that needs casting can't fly or hit unless it is the one begun last.
  if (goesOn && caster.casting != skill->dwID) return QelSkillFailMsg::Casting;
  if (LacksBow(hero, *skill)) return QelSkillFailMsg::EndCombo;
  if (!CanPay(hero, *skill) || (skill->iDDType == kFeeds && !HasFamiliar(hero))) return QelSkillFailMsg::NoEffect;
  return std::nullopt;
}

void TakeStep(World& world, Hero& hero, const QelMagicPacket& magic) {
  const QelSkillRow* skill = QelSkillDatabase::Find(magic.SkillId);
  // This also catches an unknown skill, so the pointer can be used freely below.
  if (const auto code = Rejection(hero, skill, magic.Sub))
    return world.Tell(hero, Echo(With(magic, QelMagicOpcode::Fail, *code)));
  Caster& caster = hero.State<Caster>();
  if (magic.Sub == QelMagicOpcode::Effecting) {
    TakeEffect(world, hero, *skill, magic);
    // The next skill may have begun while this one flew, and its casting must not be wiped out.
    if (caster.casting == skill->dwID) caster.casting = 0;
    return;
  }
  if (magic.Sub == QelMagicOpcode::Casting) {
    caster.casting = skill->dwID;
    caster.flying.erase(skill->dwID);  // the last one never landed
  } else {
    // Only flying is left here. The skill is entered as in flight and paid for now, and TakeEffect
    // sees from the entry that it owes nothing.
    caster.flying.insert(skill->dwID);
    Pay(world, hero, *skill);
  }
  world.TellZone(hero.zone, Echo(magic));
}

// As the skill book tells it: by the points in the skill's tree, or by the level when it is in none.
bool HasLearned(const Hero& hero, uint32_t skillId) {
  constexpr int kCategoryOfTab = 4;
  const QelSkillRow* skill = QelSkillDatabase::Find(skillId);
  const int tab = skill ? skill->TreeTab() : 0;
  // Tab 1 has its points in Skills[5], tab 2 in Skills[6]. An unknown skill counts as not learned.
  return skill && skill->iNeedLevel <= (tab > 0 ? hero.Skills[size_t(tab + kCategoryOfTab)] : hero.Level);
}

void OnMagic(World& world, Hero& hero, QelByteBuffer& in) {
  // The step comes ahead of the packet's own fields and is put into it afterwards.
  const auto sub = in.Get<uint8_t>();
  auto magic = in.Get<QelMagicPacket>();
  magic.Sub = sub;
  // Whatever caster the client names is overwritten, so it acts for its own hero only.
  magic.CasterId = hero.SocketId;
  switch (sub) {
    case QelMagicOpcode::Casting:
    case QelMagicOpcode::Flying:
    case QelMagicOpcode::Effecting:
      if (HasLearned(hero, magic.SkillId)) return TakeStep(world, hero, magic);
      return world.Tell(hero, Echo(With(magic, QelMagicOpcode::Fail, QelSkillFailMsg::Casting)));
    case QelMagicOpcode::Fail:
      // The client gave up the skill, so both its casting and its flight are forgotten. Another
      // casting that has begun since stays.
      if (Caster& caster = hero.State<Caster>(); caster.casting == magic.SkillId) caster.casting = 0;
      hero.State<Caster>().flying.erase(magic.SkillId);
      return world.TellOthers(hero, Echo(magic));  // its caster would take it for a rejection
    case QelMagicOpcode::Cancel: return CancelBuff(world, hero, magic.SkillId);
  }
}

// ---- Commands

// The requests that a client would send, each in its time.
void Cast(World& world, Hero& hero, Words words) {
  constexpr double kFlightLeadSeconds = 0.2;
  const QelSkillRow* skill = QelSkillDatabase::Find(Number<uint32_t>(words[1]));
  if (!skill) throw std::runtime_error("there is no such skill");
  QelMagicPacket magic{.SkillId = skill->dwID, .CasterId = hero.SocketId, .TargetId = Number<int16_t>(words[2])};
  if (IsAreaSkill(*skill)) {
    // The exchange looks up the named NPC and leaves -1 as the target, since an area skill goes by
    // place. Without such an NPC the hero's own place is used.
    const Npc* npc = world.ZoneOf(hero).FindNpc(std::exchange(magic.TargetId, int16_t{-1}));
    const Vec3 place = npc ? npc->at : hero.At();
    magic.Data = {int16_t(place.x), int16_t(place.y), int16_t(place.z)};
  }
  const auto send = [&](double delay, uint8_t step) {
    // The request holds the hero's id, not a reference, because he may have left before the delay
    // is over.
    world.After(delay, [&world, request = With(magic, step, 0)] {
      if (Hero* caster = world.FindHero(request.CasterId)) TakeStep(world, *caster, request);
    });
  };
  // With a cast of 1.5 seconds and a flight, Casting goes out at 0, Flying at 1.5 and Effecting at
  // 1.7. Without either, Effecting goes out at once.
  const double strike = NeedsCasting(*skill) ? skill->CastSeconds() : 0;
  const bool flies = skill->iFlyingFX > 0;
  if (NeedsCasting(*skill)) send(0, QelMagicOpcode::Casting);
  if (flies) send(strike, QelMagicOpcode::Flying);
  send(strike + (flies ? kFlightLeadSeconds : 0), QelMagicOpcode::Effecting);
}

// One of those near the watcher blesses himself.
void Bless(World& world, int16_t watcher) {
  constexpr uint32_t kBlessings[] = {106002, 106003, 106005, 108002, 112002};
  constexpr int32_t kNear = 12;
  const Hero* hero = world.FindHero(watcher);
  if (!hero) return;
  const auto around = UnitsAround(world, *hero, hero->At(), kNear);
  // The watcher stands at the centre and so is on the list himself, which gives Below something to
  // choose from. An NPC may be chosen as well.
  const int16_t caster = around[world.random.Below(int(around.size()))];
  const uint32_t skill = kBlessings[world.random.Below(std::ssize(kBlessings))];
  const QelMagicPacket magic{.SkillId = skill, .CasterId = caster, .TargetId = caster};
  // Only the message is sent: nobody gets a buff or pays for it. When the choice falls on the
  // watcher, nothing is shown that time.
  if (caster != watcher) world.TellZone(hero->zone, Echo(With(magic, QelMagicOpcode::Effecting, 0)));
}

void Blessings(World& world, Hero& hero, Words words) {
  const int perSecond = Number(words[1]);
  // With 4 a second for 2 seconds, 8 effects start a quarter of a second apart, from 0 to 1.75.
  // For 0 a second the loop doesn't run, so nothing is divided by it.
  for (int i = 0, count = perSecond * Number(words[2]); i < count; ++i)
    world.After(double(i) / perSecond, [&world, watcher = hero.SocketId] { Bless(world, watcher); });
}

void Miss(World&, Hero& hero, Words) { hero.State<Caster>().missesNext = true; }
void Reject(World&, Hero& hero, Words words) {
  // The code is typed without its sign: 3 is stored as -3.
  hero.State<Caster>().nextRejection = int16_t(-Number<uint8_t>(words[1]));
}

std::string TellBuffs(Server& server, Words) {
  std::set<uint32_t> skills;
  for (const Buff& buff : server.Subject().State<Caster>().buffs) skills.insert(buff.skill->dwID);
  return fmt::format("{}", fmt::join(skills, " "));
}

// The route names no step, so all requests about skills come to OnMagic, which reads the step
// itself.
const FeatureRegistration kSkills({
    .routes = {{Opcode::Magic, OnMagic}},
    .commands =
        {
            {"cast", "SKILL TARGET", "it casts at the unit with this id, or at that NPC's place", Cast},
            {"blessings", "PER_SECOND SECONDS", "those near it show so many effects", Blessings},
            {"buffs", "", "the skills that last on it", TellBuffs},
            {"miss", "", "its next skill misses", Miss},
            {"reject", "CODE", "its next request about a skill fails with minus this code", Reject},
        },
    .tick = TickBuffs,
    .left = ForgetBuffs,
});

}  // namespace
