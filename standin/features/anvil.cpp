// The anvil: upgrades of items and accessories, and their previews.
#include "engine/base/random.h"
#include "model/items/bag_ops.h"
#include "model/items/item_database.h"
#include "model/items/upgrade_catalog.h"
#include "net/records/chat_packet.h"
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"
#include "standin/world/bag.h"

namespace {

namespace Catalog = QelUpgradeCatalog;
using Answer = QelItemUpgradePacket;
using Scroll = QelUpgradeScrollType;

// The numbers go to the client as the result, and OnUpgrade counts on the first two being the ones
// where the upgrade took place. kSealed comes only from the anvil command.
enum Verdict : uint8_t { kBurned, kSucceeded, kNotNow, kTooPoor, kNoRecipe, kSealed };
// An order of this type is judged and answered, but takes neither items nor gold and rolls no
// dice.
constexpr uint8_t kPreview = 2;

// The dice start from a fixed seed, so a fresh one repeats the same run of rolls. A verdict in
// next goes before them and is used up by one roll.
struct Luck {
  std::optional<Verdict> next;
  Random dice{1};
};

// ReadOrder puts in the first pair even when it is empty, so front() is there for every order that
// it makes.
struct Order {
  Answer::Sub kind;
  uint8_t type = 0;
  int16_t npc = 0;
  std::vector<Answer::Placed> items;  // the item first

  uint32_t ItemId() const { return items.front().ItemId; }
  std::vector<uint32_t> Materials() const {
    std::vector<uint32_t> ids;
    for (const auto& material : std::span(items).subspan(1)) ids.push_back(material.ItemId);
    return ids;
  }
  bool IsProtected() const { return std::ranges::any_of(Materials(), Catalog::IsKarivdis); }
  bool Has(Scroll scroll) const { return std::ranges::count(Materials(), scroll, Catalog::GetScrollType); }
};

Order ReadOrder(Answer::Sub kind, QelByteBuffer& in) {
  // Braces evaluate from left to right, so the fields are read in the order in which they are
  // written here: type, then npc. With parentheses that order would not be certain.
  Order order{.kind = kind, .type = in.Get<uint8_t>(), .npc = in.Get<int16_t>()};
  // The number of pairs is fixed by the kind, and unused ones have the id 0. An item with two
  // materials in an ordinary upgrade is read as ten pairs, of which three are kept.
  for (int i = 0; i < (kind == Answer::UpgradeAccessory ? 5 : 10); ++i) {
    const Answer::Placed pair{in.Get<uint32_t>(), in.Get<int8_t>()};
    if (i == 0 || pair.ItemId) order.items.push_back(pair);
  }
  return order;
}

// Each lies where it is said to, and no place is named twice.
bool Owns(const Hero& hero, const Order& order) {
  return std::ranges::all_of(order.items, [&](const Answer::Placed& item) {
    // A negative place turns into a huge number here and fails the size check below. The count
    // stops one item from paying for two materials.
    const auto slot = size_t(item.BagPos);
    return item.ItemId && slot < hero.Inventory.size() && hero.Inventory[slot].ItemId == item.ItemId &&
           std::ranges::count(order.items, item.BagPos, &Answer::Placed::BagPos) == 1;
  });
}

// As its tooltip tells it: low, middle or high. Accessories and reverse items have scrolls of their own.
int16_t ClassOf(const Order& order) {
  enum : int16_t { High = 3, Reverse, Accessory = 8 };
  if (order.kind == Answer::UpgradeAccessory) return Accessory;
  const QelItemResolved item = QelItemDatabase::Resolve(order.ItemId());
  const QelItemExt variant = item.Ext.value_or(QelItemExt());
  if (QelItemGrade::IsReverse(variant.ByMagicOrRare)) return Reverse;
  // Held at 3, because 4 already means Reverse: a grade of 2 with a BySoulBind of 2 stays High.
  return std::min<int16_t>(Catalog::GradeOf(order.ItemId()) + variant.BySoulBind, High);
}

bool Exists(uint32_t variant) { return QelItemDatabase::Resolve(variant).Ext.has_value(); }

// 0 when these materials make nothing of the item.
uint32_t Outcome(const Order& order) {
  constexpr uint32_t kReverseVariant = 211;
  const bool turns = order.Has(Scroll::HighToRebirth);
  const bool reverseScroll = turns || order.Has(Scroll::RebirthClass);
  if (Catalog::DescribeSendError(order.ItemId(), order.Materials(), order.kind)) return 0;
  // A reverse scroll and a reverse order need each other; either one alone makes nothing.
  if (reverseScroll != (order.kind == Answer::UpgradeReverse)) return 0;
  for (const uint32_t material : order.Materials())
    if (!Catalog::ScrollMatchesItemClass(Catalog::GetScrollType(material), ClassOf(order))) return 0;
  // For the item 120050007, higher is 120050008; reverse drops the last three digits and adds 211,
  // which gives 120050211.
  const uint32_t higher = order.ItemId() + 1, reverse = order.ItemId() / 1000 * 1000 + kReverseVariant;
  if (turns) return !Exists(higher) && Exists(reverse) ? reverse : 0;  // only what is finished
  return Exists(higher) ? higher : 0;
}

// Grade 1 costs 20,000, or 10,000 for an accessory. A burned item costs the same as a successful
// one.
int32_t Price(const Order& order) {
  return (Catalog::GradeOf(order.ItemId()) + 1) * (order.kind == Answer::UpgradeAccessory ? 5'000 : 10'000);
}

// Safe up to +3; each level above costs some of the chance, and an extra material gives some back.
Verdict Roll(Luck& luck, const Order& order) {
  constexpr int kSafeLevel = 3, kRiskALevel = 12, kHelp = 20;
  if (luck.next) return *std::exchange(luck.next, std::nullopt);
  // From +5 to +6 the risk is (5 + 1 - 3) * 12 = 36 in 100, or 16 with an extra material. Up to +3
  // it is zero or less, so nothing burns; from +11 it is 108, which burns for certain without
  // help.
  const int risk = (QelItemDatabase::Resolve(order.ItemId()).ResolvePlus() + 1 - kSafeLevel) * kRiskALevel;
  const int help = std::ranges::any_of(order.Materials(), Catalog::IsExtraMaterial) ? kHelp : 0;
  return luck.dice.Below(100) < risk - help ? kBurned : kSucceeded;
}

Verdict Judge(World& world, Hero& hero, const Order& order) {
  if (hero.Dead() || !world.ZoneOf(hero).FindNpc(order.npc)) return kNotNow;
  if (!Owns(hero, order) || !Outcome(order)) return kNoRecipe;
  // Before the gold and the roll, so a preview needs no coins and doesn't use up a verdict set by
  // the command. An order that is too poor leaves it in place as well.
  if (order.type == kPreview) return kSucceeded;
  return hero.Gold < Price(order) ? kTooPoor : Roll(hero.State<Luck>(), order);
}

// The answer has no verdict for "failed, but kept", so the burned item is given back after it.
void Restore(World& world, Hero& hero, uint8_t slot, const QelItemData& item) {
  // Puts back the whole item as it was before the order; the materials stay used.
  hero.Inventory[slot] = item;
  TellPlace(world, hero, slot);
  const QelChatPacket line{
      .Type = QelChatType::WarSystem, .SenderId = -1, .Message = "Karivdis has restored your item from the ashes."};
  world.Tell(hero, QelPacket(Opcode::Chat, line));
}

// The client does the same to its own bag when it gets the answer.
void Forge(World& world, Hero& hero, const Order& order, Verdict verdict) {
  constexpr uint8_t kAnvilObject = 8;
  const auto slot = uint8_t(order.items.front().BagPos);
  // Copied before the loop, which takes one from each named place, the item's own included.
  const QelItemData before = hero.Inventory[slot];
  for (const auto& item : order.items) BagOps::TakeFrom(hero.Inventory[size_t(item.BagPos)], 1);
  // Outcome reads the order and not the bag, so it still works although the item has just been
  // taken.
  if (verdict == kSucceeded) hero.Inventory[slot] = NewItem(Outcome(order));
  if (verdict == kBurned && order.IsProtected()) Restore(world, hero, slot, before);
  SetGold(world, hero, hero.Gold - Price(order));
  TellWeight(world, hero);
  world.TellZone(hero.zone, QelPacket(Opcode::ObjectEvent, kAnvilObject, uint8_t(verdict), order.npc));
}

// The answer goes out before Forge, so that anything Forge tells about the bag, such as a restored
// item, reaches the client after its own change. On success the answer's first place names the
// item that is made, also for a preview.
template <Answer::Sub kind>
void OnUpgrade(World& world, Hero& hero, QelByteBuffer& in) {
  const Order order = ReadOrder(kind, in);
  const Verdict verdict = Judge(world, hero, order);
  Answer answer{.SubOpcode = kind, .UpgradeType = order.type, .Result = verdict, .Items = order.items};
  if (verdict == kSucceeded) answer.Items.front().ItemId = Outcome(order);
  world.Tell(hero, QelPacket(Opcode::ItemUpgrade, answer));
  // Only burned and succeeded pass; every other verdict leaves bag and gold as they were.
  if (order.type != kPreview && verdict <= kSucceeded) Forge(world, hero, order, verdict);
}

void SetNextVerdict(World&, Hero& hero, Words words) {
  static const std::map<std::string, Verdict> kVerdicts = {
      {"burn", kBurned}, {"success", kSucceeded}, {"busy", kNotNow}, {"sealed", kSealed}};
  const auto found = kVerdicts.find(words[1]);
  if (found == kVerdicts.end()) throw Wrong(words[1]);
  // Waits for the next real upgrade that is owned, possible and paid for. An unknown word throws
  // before this, so an earlier setting stays.
  hero.State<Luck>().next = found->second;
}

// Each kind has its own instance of OnUpgrade, as the kind decides how many pairs are read.
const FeatureRegistration kAnvil({
    .routes =
        {
            {Opcode::ItemUpgrade, Answer::Upgrade, OnUpgrade<Answer::Upgrade>},
            {Opcode::ItemUpgrade, Answer::UpgradeAccessory, OnUpgrade<Answer::UpgradeAccessory>},
            {Opcode::ItemUpgrade, Answer::UpgradeReverse, OnUpgrade<Answer::UpgradeReverse>},
        },
    .commands = {{"anvil", "success|burn|busy|sealed", "how its next upgrade ends", SetNextVerdict}},
});

}  // namespace
