#include "standin/world/hero.h"

#include "model/items/bag_ops.h"
#include "model/items/item_database.h"
#include "model/items/item_slot_map.h"
#include "standin/world/bag.h"

namespace {

using namespace QelInventoryLayout;
using namespace QelItemSlotMap;

// What others see of a character, in the order in which it travels.
constexpr std::array kShownWorn = {Upper, Lower, Head, Gloves, Shoes, Shoulder, HandRight, HandLeft};
constexpr std::array kShownCostumes = {CospArrWings,  CospArrHelmet, CospArrGlove,    CospArrGlove2,
                                       CospArrBreast, CospArrFairy,  CospArrTalisman, CospArrExtra};

int32_t Sum(std::span<const QelItemData> items, auto valueOf) {
  int64_t sum = 0;
  for (const QelItemData& item : items)
    sum += static_cast<int64_t>(std::invoke(valueOf, QelItemDatabase::Resolve(item.ItemId))) * item.Count;
  return wire::Nearest<int32_t>(sum);
}

}  // namespace

QelItemData NewItem(uint32_t itemId, int32_t count) {
  return {
      .ItemId = itemId, .Durability = std::max(QelItemDatabase::Resolve(itemId).MaxDurability(), 1), .Count = count};
}

void Hero::TakeLevel(uint8_t level) {
  Level = level;
  HpMax = Hp = 200 + Level * 40;
  MpMax = Mp = 150 + Level * 30 + boost.mpMax;
  ExpNext = 100 * Level * Level;
}

int32_t Hero::Attack() const { return Level + Sum(Equipped, &QelItemResolved::Damage) + boost.attack; }
int32_t Hero::Armour() const { return Level + Sum(Equipped, &QelItemResolved::Defense) + boost.armour; }

int32_t Hero::Load() const {
  const auto weight = &QelItemResolved::WeightTenths;
  const int64_t tenths = int64_t{Sum(Equipped, weight)} + Sum(Inventory, weight) + Sum(MagicBags, weight);
  return wire::Nearest<int32_t>(tenths / 10);
}

std::optional<uint8_t> Hero::BagPlaceFor(uint32_t itemId, int32_t count) const {
  const auto bag = BagWithOffers();
  if (!bag) return {};
  auto place = BagOps::FirstSlotFor(*bag, itemId, QelItemDatabase::Resolve(itemId).IsStackable());
  if (place && int64_t{(*bag)[*place].Count} + count > kFullStack) place = BagOps::FirstSlotFor(*bag, itemId, false);
  return place;
}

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
  for (const uint8_t slot : kShownWorn) *shown++ = slot == Shoulder ? QelItemData() : Equipped[slot];
  for (const uint8_t slot : kShownCostumes) *shown++ = Cospre[slot];
  return info;
}
