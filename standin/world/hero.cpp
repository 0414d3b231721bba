/*
 * Derives a character's numbers from its level, attributes, items and boosts, and builds the
 * records by which others see it. Gear adds up the worn items and their sets afresh at each call,
 * and Raised, Mastery, attack, armour, resistances and the maxima build on it. Of these only the
 * maxima are stored, so CountMaxima has to run again after a change of gear, attributes or mana
 * boost. Places in the bag are sought as if the items on offer had already come back.
 */
#include "standin/world/hero.h"

#include "data/rows/craft_rows.h"
#include "data/rows/item_rows.h"
#include "model/items/bag_ops.h"
#include "model/items/item_database.h"
#include "model/items/item_sets.h"
#include "model/items/item_slot_map.h"
#include "standin/world/bag.h"

namespace {

using namespace QelInventoryLayout;
using namespace QelItemSlotMap;

// What others see of a character, in the order in which it travels.
constexpr std::array kShownWorn = {Upper, Lower, Head, Gloves, Shoes, Shoulder, HandRight, HandLeft};
// These follow the eight worn places in VisualEquips, so both orders decide in which entry a piece
// lands.
constexpr std::array kShownCostumes = {CospArrWings,  CospArrHelmet, CospArrGlove,    CospArrGlove2,
                                       CospArrBreast, CospArrFairy,  CospArrTalisman, CospArrExtra};

// valueOf may be a pointer to a member function, hence std::invoke. The 64-bit sum keeps large
// stacks from overflowing before the result is brought into 32 bits.
int32_t Sum(std::span<const QelItemData> items, auto valueOf) {
  int64_t sum = 0;
  for (const QelItemData& item : items)
    sum += static_cast<int64_t>(std::invoke(valueOf, QelItemDatabase::Resolve(item.ItemId))) * item.Count;
  return wire::Nearest<int32_t>(sum);
}

void Add(auto& sum, const auto& more) { std::ranges::transform(sum, more, sum.begin(), std::plus()); }

void AddVariant(Hero::Boost& boost, const TABLE_ITEM_EXTENSION& row) {
  boost.attack += row.byDamageFire + row.byDamageIce + row.byDamageThuner + row.byDamagePoison;
  boost.hpMax += row.siBonusHP;
  boost.mpMax += row.siBonusMSP;
  Add(boost.attributes, row.sBonusStats);
  Add(boost.resistances, row.sBonusResistance);
}

// Each bonus has its own class mask, so one set may raise a class's attack and leave its hit
// points alone.
void AddSet(Hero::Boost& boost, const SET_ITEM& row, uint16_t classId) {
  const auto add = [classId](int32_t& sum, int32_t more, const ClassMask& classes) {
    if (QelItemSets::CountsFor(classes, classId)) sum += more;
  };
  add(boost.attack, row.APBonus, row.APBonusClass);
  add(boost.armour, row.ACBonus, row.ACBonusClass);
  add(boost.hpMax, row.HPBonus, row.HPBonusClass);
  add(boost.mpMax, row.MPBonus, row.MPBonusClass);
  for (size_t i = 0; i < boost.attributes.size(); ++i)
    add(boost.attributes[i], row.sBonusStats[i], row.StatBonusClass[i]);
  for (size_t i = 0; i < boost.resistances.size(); ++i)
    add(boost.resistances[i], row.sBonusResistance[i], row.ResistanceBonusClass[i]);
}

// A weapon strikes harder with each point above what it asks for. Of two, the one that he masters better counts, and
// bare hands want strength.
int32_t Mastery(const Hero& hero) {
  const auto fromGear = hero.Gear().attributes;
  std::optional<int32_t> most;
  for (const uint8_t hand : {HandRight, HandLeft}) {
    const QelItemResolved weapon = QelItemDatabase::Resolve(hero.Equipped[hand].ItemId);
    // A thing that deals no damage is no weapon. One that asks for nothing still is, with 0
    // points, and so keeps bare strength from counting.
    if (!weapon.Ok() || weapon.Basic->SiDamage == 0) continue;
    int32_t points = 0;
    // With 80 of an attribute, 10 more from gear and a need of 60, this adds 30; falling short
    // adds 0 and takes nothing away.
    for (size_t i = 0; i < hero.Stat.size(); ++i)
      if (const int32_t need = weapon.Basic->Table->byNeedStats[i]; need > 0)
        points += std::max(hero.Stat[i] + fromGear[i] - need, 0);
    most = std::max(most, std::optional(points));
  }
  return most ? *most : hero.Raised(Hero::Strength);
}

}  // namespace

QelItemData NewItem(uint32_t itemId, int32_t count) {
  return {
      .ItemId = itemId, .Durability = std::max(QelItemDatabase::Resolve(itemId).MaxDurability(), 1), .Count = count};
}

// The maxima have to be counted before the hero is filled up to them. At level 10, ExpNext is 100
// * 10 * 10 = 10000.
void Hero::TakeLevel(uint8_t level) {
  Level = level;
  ExpNext = 100 * Level * Level;
  CountMaxima();
  Hp = HpMax;
  Mp = MpMax;
}

// Whoever gives one of a level's points to stamina gains forty hit points with it, and who gives the other two to its
// weapon's attribute gains one of attack.
void Hero::CountMaxima() {
  // At level 10, with stamina raised by 20 and no bonus from gear, hit points come to 144 + 360 +
  // 80 = 584.
  const Boost gear = Gear();
  HpMax = 144 + Level * 36 + Raised(Stamina) * 4 + gear.hpMax;
  MpMax = 150 + Level * 30 + Raised(MagicPower) * 3 + gear.mpMax + boost.mpMax;
  WeightMax = 200 + Raised(Strength);
  // A lower maximum cuts what is above it; a higher one heals nothing.
  Hp = std::min(Hp, HpMax);
  Mp = std::min(Mp, MpMax);
}

Hero::Boost Hero::Gear() const {
  Boost gear;
  std::set<uint8_t> sets;
  for (const QelItemData& worn : Equipped) {
    const QelItemResolved item = QelItemDatabase::Resolve(worn.ItemId);
    gear.attack += item.Damage();
    gear.armour += item.Defense();
    if (item.Ext) AddVariant(gear, *item.Ext->Table);
    sets.insert(QelItemSets::SetOf(worn.ItemId));
  }
  // The std::set holds each id once, so five pieces of one set bring a single bonus, chosen by how
  // many are worn.
  for (const uint8_t set : sets)
    if (const SET_ITEM* bonus = QelItemSets::BonusOf(set, QelItemSets::PiecesOf(set, Equipped)))
      AddSet(gear, *bonus, ClassId);
  return gear;
}

// Some of the crowd have no attributes at all.
int32_t Hero::Raised(Attribute which) const {
  // In the order of Attribute. Stamina of 75 with 5 from gear is raised by 75 + 5 - 60 = 20; below
  // the least it is 0, not negative.
  constexpr std::array kLeast = {50, 50, 60, 50, 50};
  return std::max(Stat[which] + Gear().attributes[which] - kLeast[which], 0);
}

int32_t Hero::Attack() const { return 1 + Gear().attack + Mastery(*this) / 2 + boost.attack; }
int32_t Hero::Armour() const { return Level + Gear().armour + Raised(Dexterity) + boost.armour; }

decltype(Hero::Boost::resistances) Hero::Resistances() const {
  auto resistances = Gear().resistances;
  const int32_t own = Raised(Intelligence);
  for (int32_t& each : resistances) each += own;
  return resistances;
}

// Tenths are added up over all three stores before the division, so 5 worn and 5 in the bag make 1
// and not 0.
int32_t Hero::Load() const {
  const auto weight = &QelItemResolved::WeightTenths;
  const int64_t tenths = int64_t{Sum(Equipped, weight)} + Sum(Inventory, weight) + Sum(MagicBags, weight);
  return wire::Nearest<int32_t>(tenths / 10);
}

std::optional<uint8_t> Hero::BagPlaceFor(uint32_t itemId, int32_t count) const {
  const auto bag = BagWithOffers();
  if (!bag) return {};
  auto place = BagOps::FirstSlotFor(*bag, itemId, QelItemDatabase::Resolve(itemId).IsStackable());
  // A stack of 32760 can't take 10 more, as 32770 is above kFullStack, so they need an empty
  // place.
  if (place && int64_t{(*bag)[*place].Count} + count > kFullStack) place = BagOps::FirstSlotFor(*bag, itemId, false);
  return place;
}

// Works on a copy of the bag. The offers are out of the real one, and without this their room
// would be given away before the trade ends.
std::optional<decltype(Hero::Inventory)> Hero::BagWithOffers() const {
  auto bag = Inventory;
  for (const auto& [place, item] : offers)
    if (!BagOps::PutBack(bag, place, item, QelItemDatabase::Resolve(item.ItemId).IsStackable())) return {};
  return bag;
}

QelCharSelectInfo Hero::ForList() const {
  QelCharSelectInfo info;
  if (Name.empty()) return info;
  info.Name = Name;
  info.Race = Race;
  info.ClassId = ClassId;
  info.Level = Level;
  std::tie(info.Face, info.HairR, info.HairG, info.HairB, info.Hair) = std::tie(Face, HairR, HairG, HairB, Hair);
  info.Zone = zone;
  info.CapeId = CapeId;
  for (size_t i = 0; const uint8_t slot : AllCharEquipToSlot)
    info.Equips[i++] = {Equipped[slot].ItemId, Equipped[slot].Durability};
  return info;
}

QelUserInfoPacket Hero::ForOthers(bool foe) const {
  QelUserInfoPacket info{.SocketId = SocketId, .IsTarget = foe, .PlayerId = PlayerId, .Name = Name, .Nation = Nation};
  std::tie(info.Level, info.Race, info.ClassId, info.Authority) = std::tie(Level, Race, ClassId, Authority);
  std::tie(info.X, info.Y, info.Z, info.Yaw) = std::tie(X, Y, Z, yaw);
  std::tie(info.Face, info.HairR, info.HairG, info.HairB, info.Hair) = std::tie(Face, HairR, HairG, HairB, Hair);
  std::tie(info.CapeType, info.CapeId, info.CapeColor) = std::tie(CapeType, CapeId, CapeColor);
  std::tie(info.TovriksRankSymbol, info.PersonalRankSymbol) = std::tie(TovriksSymbol, PersonalSymbol);
  std::tie(info.HidingHelmet, info.HidingMinerva) = std::tie(hideHelmet, hideCostume);
  info.Invisibility = hidden;
  info.ResHpType = Dead() ? Fallen : sits ? Sits : Stands;
  std::tie(info.TovriksId, info.TovriksName, info.Fame) = std::tie(TovriksId, TovriksName, TovrikDuty);
  std::tie(info.TovriksGrade, info.TovriksRank) = std::tie(TovriksGrade, TovriksRank);
  std::tie(info.Rank, info.IsChicken) = std::tie(Rank, IsChicken);
  info.AchieveCoverTitle = CoverTitle;
  std::tie(info.Tag, info.TagR, info.TagG, info.TagB, info.TagA) = std::tie(Tag, TagR, TagG, TagB, TagA);
  info.GenieStatus = hunts;
  info.NeedParty = seeksParty ? 2 : 1;
  if (stall) {
    info.MerchantState = stall->buys;
    info.MerchantPremium = stall->offline;
    info.MerchantItems = stall->Display();
  }
  auto shown = info.VisualEquips.begin();
  // The shoulder piece goes out blank but keeps its turn, or the hands after it would move up one
  // entry.
  for (const uint8_t slot : kShownWorn) *shown++ = slot == Shoulder ? QelItemData() : Equipped[slot];
  for (const uint8_t slot : kShownCostumes) *shown++ = Cospre[slot];
  return info;
}
