/*
 * The rules of fights, levels and belongings, each change told to the players who should see it.
 * They set the new value on the Hero or Npc first and build the packet from it, so callers should
 * use them instead of writing the fields. Strike hands over to StrikeNpc or StrikeHero, which
 * announce the blow, take the points and deal with a death: a slain monster leaves a chest and
 * experience, a slain player loyalty. Experience can lead on through SetLevel to TellRatings.
 */
#include "standin/world/actions.h"

#include "model/items/item_database.h"
#include "model/skills/skill_row.h"
#include "net/records/chat_packet.h"
#include "net/records/item_change_records.h"
#include "net/records/own_character_records.h"
#include "net/records/target_hp_packet.h"
#include "net/wire/opcodes.h"
#include "net/wire/request_codes.h"
#include "net/wire/sub_opcodes.h"
#include "standin/server/feature.h"
#include "standin/world/bag.h"
#include "standin/world/fellows.h"

namespace {

constexpr uint8_t kTopLevel = 83;

// Armour of 100 halves a blow and 300 quarters it: 200 * 100 / (100 + 100) = 100. However strong
// the armour, 1 point is left.
int32_t Damage(const Hero& hero, int32_t bonus, int32_t armour) {
  return std::max((hero.Attack() + bonus) * 100 / (100 + armour), 1);
}

// The packet carries the new totals, not the points gained.
void GainLoyalty(World& world, Hero& hero, int32_t points) {
  QelLoyaltyChangePacket change;
  change.Loyalty = hero.Loyalty += points;
  change.LoyaltyMonthly = hero.LoyaltyMonthly += points;
  world.Tell(hero, QelPacket(Opcode::LoyaltyChange, change));
}

void DropChest(World& world, Zone& zone, const Npc& npc) {
  // A copy, since the list belongs to the kind and the next lines cut it down for this one death.
  auto drops = npc.kind->drops;
  const int slain = zone.slain[npc.kind->id]++;
  // The count is taken before this death is added, so the first of a kind in a zone drops its
  // whole list. With every = 3 an item falls at the 1st, 4th and 7th death.
  std::erase_if(drops, [slain](const Creature::Drop& drop) { return slain % drop.every != 0; });
  // Added after the sifting, so coins fall each time, and always in the first slot.
  if (npc.kind->coins > 0) drops.insert(drops.begin(), {kCoins, npc.kind->coins});
  if (drops.empty()) return;
  QelBundleOpenPacket chest{.Ok = 1, .BundleId = world.NextChestId()};
  for (uint16_t slot = 0; slot < drops.size(); ++slot)
    chest.Items.at(slot) = {slot, drops[slot].item, NewItem(drops[slot].item).Durability, drops[slot].count};
  zone.chests[chest.BundleId] = chest;
  constexpr double kChestSeconds = 20;  // a little longer than clients show it
  // The zone is held by reference and must outlive the timer; the id is copied, as the chest here
  // is gone by then.
  world.After(kChestSeconds, [&zone, id = chest.BundleId] { zone.chests.erase(id); });
  // Players learn only that a chest lies there and whose it was. What is in it stays in
  // zone.chests.
  world.TellZone(
      zone.id, QelPacket(Opcode::ItemBundleDrop, QelBundleOpcode::Dropped, QelItemDropPacket{npc.id, chest.BundleId}));
}

void StrikeNpc(World& world, Hero& hero, Npc& npc, const std::function<void(bool)>& announce, int32_t bonus) {
  const int32_t armour = npc.kind->armour + npc.Cursed(&QelSkillRow::iAC, world.Now());
  // No more than is left: a blow of 50 at 30 hp takes 30. So hp never falls below 0, and the
  // change told is the true loss.
  const int32_t damage = std::min(Damage(hero, bonus, armour), npc.hp);
  npc.hp -= damage;
  // The first to strike stays its foe, whoever strikes later.
  if (!npc.foe) npc.foe = hero.SocketId;
  // Filled up before the announcement, so the blow is not told as deadly and the function ends
  // before chest and experience.
  if (npc.Dead() && npc.kind->immortal) npc.hp = npc.kind->hp;
  announce(npc.Dead());
  TellTargetHp(world, hero, npc.id, false, -damage);
  if (!npc.Dead()) return;
  world.TellZone(hero.zone, QelPacket(Opcode::Dead, npc.id));
  DropChest(world, world.ZoneOf(hero), npc);
  const auto gain = [&world](Hero& member, int32_t exp) { GainExp(world, member, exp); };
  // The members get their shares through gain, and what ShareWithParty returns is left for the
  // hero.
  gain(hero, ShareWithParty(world, hero, npc.kind->exp, gain));
  for (const Feature& feature : Features())
    if (feature.killed) feature.killed(world, hero, npc);
}

void StrikeHero(World& world, Hero& hero, Hero& foe, const std::function<void(bool)>& announce, int32_t bonus) {
  const int32_t damage = std::min(Damage(hero, bonus, foe.Armour()), foe.Hp);
  // Told before the points are taken, so death has to be foreseen: damage is capped at foe.Hp, and
  // being equal to it means the foe dies.
  announce(damage == foe.Hp);
  SetHp(world, foe, foe.Hp - damage, hero.Name);
  TellTargetHp(world, hero, foe.SocketId, false, -damage);
  if (foe.Dead()) GainLoyalty(world, hero, kLoyaltyAKill);
}

}  // namespace

// ---- Life and level

void SetHp(World& world, Hero& hero, int32_t hp, const std::string& attacker) {
  const int32_t before = std::exchange(hero.Hp, std::clamp(hp, 0, hero.HpMax));
  // The last field is the loss alone; healing gives 0 there.
  world.Tell(hero, QelPacket(Opcode::HpChange,
                             QelHpMpChangePacket{hero.HpMax, hero.Hp, attacker, std::max(before - hero.Hp, 0)}));
  // Only the step from alive to dead is told. Setting a dead hero to 0 again sends no second Dead.
  if (hero.Dead() && before > 0) world.TellZone(hero.zone, QelPacket(Opcode::Dead, hero.SocketId));
}

void SetMp(World& world, Hero& hero, int32_t mp) {
  hero.Mp = std::clamp(mp, 0, hero.MpMax);
  world.Tell(hero, QelPacket(Opcode::MspChange, QelHpMpChangePacket{hero.MpMax, hero.Mp}));
}

void Revive(World& world, Hero& hero, Vec3 place) {
  hero.sits = false;
  world.Tell(hero, QelPacket(Opcode::Regene, QelRegenePacket{place.x, place.y, place.z}));
  SetHp(world, hero, hero.HpMax);
  // The hero itself learns of it by the Regene packet. The others still see it lying and need the
  // stance.
  world.TellOthers(hero, QelPacket(Opcode::StateChange, hero.SocketId, Hero::kStanceChange, uint32_t{Hero::Stands}));
  world.Put(hero, place);
}

void GainExp(World& world, Hero& hero, int32_t exp) {
  hero.Exp += exp;
  // One gain may be worth several levels. If 100 and then 150 are needed, 300 points give two
  // levels and leave 50. At the top level the points just add up.
  while (hero.Exp >= hero.ExpNext && hero.Level < kTopLevel) {
    // Taken off before SetLevel, which changes ExpNext and sends Exp to the player.
    hero.Exp -= hero.ExpNext;
    SetLevel(world, hero, hero.Level + 1);
  }
  world.Tell(hero, QelPacket(Opcode::ExpChange, QelExpChangePacket{QelExpChangeOpcode::Change, hero.Exp}));
}

void SetLevel(World& world, Hero& hero, uint8_t level) {
  level = std::clamp<uint8_t>(level, 1, kTopLevel);
  // A fall in level takes no points back: from 10 to 12 brings two levels' worth, from 12 to 10
  // none. It must be worked out before TakeLevel replaces the old level.
  const int gained = std::max(level - hero.Level, 0);
  const bool dead = hero.Dead();
  wire::Fit(hero.BonusPoints, hero.BonusPoints + gained * Hero::kStatPointsALevel);
  wire::Fit(hero.Skills[0], hero.Skills[0] + gained * Hero::kSkillPointsALevel);
  hero.TakeLevel(level);
  // A new level must not bring the dead back to life.
  if (dead) hero.Hp = 0;
  world.TellOthers(
      hero, QelPacket(Opcode::LevelChange, QelLevelChangePacket{QelLevelChangeOpcode::Change, hero.SocketId, level}));
  world.Tell(hero, QelPacket(Opcode::LevelChange,
                             QelLevelChangePacket{QelLevelChangeOpcode::Change, hero.SocketId, level, true,
                                                  hero.BonusPoints, hero.Skills[0], hero.ExpNext, hero.Exp, hero.HpMax,
                                                  hero.Hp, hero.MpMax, hero.Mp, hero.WeightMax, hero.Weight}));
  TellRatings(world, hero);
}

// Attack and defence travel only in the answer to a move, so one comes unasked when they are new. They are those
// without the skills that last: these come and go so often that one would be taken for the answer to a move under way.
void TellRatings(World& world, Hero& hero) {
  hero.CountMaxima();
  QelItemMoveResult result{.Op = QelItemMoveResult::Move, .Result = 1, .HasStats = true, .MaxWeight = hero.WeightMax};
  std::tie(result.HpMaxInt, result.MpMaxInt) = std::tie(hero.HpMax, hero.MpMax);
  // Attack() and Armour() count the lasting skills in, so their part is taken off again.
  result.AttackInt = hero.Attack() - hero.boost.attack;
  result.GuardInt = hero.Armour() - hero.boost.armour;
  std::ranges::copy(hero.Gear().attributes, result.StatDelta.begin());
  result.Resistance = hero.Resistances();
  world.Tell(hero, QelPacket(Opcode::ItemMove, result));
}

// ---- Fights

bool CanStrike(World& world, const Hero& hero, int16_t target) {
  if (hero.Dead()) return false;
  // One id serves for both, and monsters are looked up first. If an Npc is found, it alone
  // decides.
  if (const Npc* npc = world.ZoneOf(hero).FindNpc(target)) return npc->kind->monster && !npc->Dead();
  const Hero* other = world.FindAround(hero, target);
  return other && world.Foes(hero, *other) && !other->Dead();
}

// Does not ask CanStrike, so the caller has to. If the target is gone, nothing happens and
// announce is not called.
void Strike(World& world, Hero& hero, int16_t target, const std::function<void(bool)>& announce, int32_t bonus) {
  if (Npc* npc = world.ZoneOf(hero).FindNpc(target)) return StrikeNpc(world, hero, *npc, announce, bonus);
  if (Hero* foe = world.FindAround(hero, target)) StrikeHero(world, hero, *foe, announce, bonus);
}

QelPacket BlowOf(int16_t attacker, int16_t target, QelAttackResult result) {
  constexpr uint8_t kMelee = 1;
  return QelPacket(Opcode::Attack, QelAttackPacket{kMelee, result, attacker, target});
}

void SetHidden(World& world, Hero& hero, bool hidden) {
  constexpr uint8_t kInvisibilityChange = 7, kStealthEnded = 91;
  // Without a change nobody is told, so callers may set the same state again.
  if (std::exchange(hero.hidden, hidden) == hidden) return;
  world.TellZone(hero.zone, QelPacket(Opcode::StateChange, hero.SocketId, kInvisibilityChange, uint32_t{hidden}));
  if (!hidden) world.Tell(hero, QelPacket(Opcode::Magic, QelMagicOpcode::Type4BuffType, kStealthEnded));
}

void SetHunting(World& world, Hero& hero, bool hunts) {
  if (std::exchange(hero.hunts, hunts) == hunts) return;
  world.TellZone(hero.zone, QelPacket(Opcode::Zever, QelGenieOpcode::InfoRequest, QelGenieOpcode::Activated,
                                      hero.SocketId, hunts));
}

void TellTargetHp(World& world, const Hero& hero, int16_t target, bool echo, int32_t change) {
  QelTargetHpPacket points{.TargetId = target, .Echo = echo, .HpChange = change, .HpVisible = true};
  if (const Npc* npc = world.ZoneOf(hero).FindNpc(target)) {
    std::tie(points.HpMax, points.Hp, points.IsTarget) = std::tie(npc->kind->hp, npc->hp, npc->kind->monster);
  } else if (const Hero* other = target == hero.SocketId ? &hero : world.FindAround(hero, target)) {
    // A tuple and not a tie, since the result of Foes is no variable that a tie could refer to.
    std::tie(points.HpMax, points.Hp, points.IsTarget) = std::tuple(other->HpMax, other->Hp, world.Foes(hero, *other));
  } else {
    return;
  }
  world.Tell(hero, QelPacket(Opcode::TargetHp, QelTargetHpMessage{QelTargetHpOpcode::Damage, points}));
}

// ---- Belongings

void SetGold(World& world, Hero& hero, int32_t gold) {
  enum : uint8_t { Lost = 2, Gained };  // 1 would be a stall's payout
  const int32_t change = gold - std::exchange(hero.Gold, gold);
  world.Tell(hero,
             QelPacket(Opcode::GoldChange, QelGoldChangePacket{change < 0 ? Lost : Gained, 0, std::abs(change), gold}));
}

// Tells nobody. The caller has to send the new count and the weight, as Give does.
std::optional<uint8_t> Stow(Hero& hero, uint32_t itemId, int32_t count) {
  const auto place = hero.BagPlaceFor(itemId, count);
  if (place) hero.Inventory[*place] = NewItem(itemId, wire::Nearest<int16_t>(hero.Inventory[*place].Count + count));
  return place;
}

bool Give(World& world, Hero& hero, uint32_t itemId, int32_t count) {
  constexpr uint8_t kBag = 1;
  if (itemId == kCoins) {
    // Added up in 64 bits, so the sum can't overflow before it is brought into range.
    SetGold(world, hero, wire::Nearest<int32_t>(int64_t{hero.Gold} + count));
    return true;
  }
  // What stacks goes into one place as a whole, the rest one by one into places of their own.
  const int32_t inOnePlace = QelItemDatabase::Resolve(itemId).IsStackable() ? count : 1;
  std::vector<QelItemCountChangeEntry> changes;
  for (; count > 0; count -= inOnePlace) {
    const auto place = Stow(hero, itemId, inOnePlace);
    if (!place) break;
    changes.push_back({kBag, *place, itemId, true, hero.Inventory[*place]});
  }
  world.Tell(hero, QelPacket(Opcode::ItemCountChange, ListOf<uint8_t>(changes)));
  TellWeight(world, hero);
  // False when the bag was full too early, but what found room stays. Of three swords with two
  // free places, two are kept and told, and count is still 1.
  return count <= 0;
}

void Feed(World& world, Hero& hero, int32_t points) {
  constexpr int32_t kFull = 100;
  QelItemData& familiar = hero.Equipped[QelInventoryLayout::Shoulder];
  if (!QelItemDatabase::IsFamiliar(familiar.ItemId)) return;
  // A familiar without such a record counts as full, so feeding it -5 leaves 95.
  QelItemSpecialInfo info = familiar.Special ? *familiar.Special : QelItemSpecialInfo{.Satisfaction = kFull};
  info.Satisfaction = uint16_t(std::clamp(info.Satisfaction + points, 0, kFull));
  familiar.SpecialId = 1;
  // The record is shared and const, so a changed copy takes its place and whoever holds the old
  // one sees no change.
  familiar.Special = std::make_shared<const QelItemSpecialInfo>(info);
  TellWorn(world, hero, QelInventoryLayout::Shoulder);
}

void TellWeight(World& world, Hero& hero) {
  // The exchange stores the new weight and gives back the old one, so a packet goes out only when
  // they differ.
  if (std::exchange(hero.Weight, hero.Load()) != hero.Load())
    world.Tell(hero, QelPacket(Opcode::ItemWeightChange, QelWeightChangePacket{hero.Weight}));
}

void TellPremium(World& world, const Hero& hero) {
  constexpr uint8_t kNone = 0, kOne = 1, kType = 1;
  world.Tell(hero, hero.premiumHours == 0
                       ? QelPacket(Opcode::Premium, QelPremiumOpcode::Normal, kNone, kNone)
                       : QelPacket(Opcode::Premium, QelPremiumOpcode::Normal, kOne, kType, hero.premiumHours, kType));
}

void TellCharacter(World& world, const Hero& hero) {
  // The hero itself is the packet: what the other functions set in its fields is what is sent
  // here.
  world.Tell(hero, QelPacket(Opcode::MyInfo, static_cast<const QelMyInfoPacket&>(hero)));
  TellPremium(world, hero);
}

void TellNotice(World& world, const Hero& hero, const std::string& text) {
  world.Tell(hero,
             QelPacket(Opcode::Chat, QelChatPacket{.Type = QelChatType::Notice, .SenderId = -1, .Message = text}));
}
