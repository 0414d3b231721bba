// Combining, dismantling, and the exchange of chaotic pieces.
#include "engine/base/random.h"
#include "model/items/bag_ops.h"
#include "model/items/item_database.h"
#include "model/items/mix_fit.h"
#include "net/records/item_upgrade_packet.h"
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"
#include "standin/world/actions.h"
#include "standin/world/bag.h"

namespace {

namespace Tables = QelItemCraftTables;
using Answer = QelItemUpgradePacket;

// Kept for each hero. The two commands at the end of the file set the first two fields, and each
// setting serves once before it is cleared.
struct Luck {
  bool mixFails = false;
  uint32_t nextDrop = 0;
  // Dismantling and the drawing of pieces share these dice, so a roll for one moves the other on
  // as well.
  Random dice{1};
};

// A claim by the client about its bag. It proves nothing until LiesIn has compared it with the
// inventory.
struct Pick {
  uint8_t slot = 0;
  uint32_t itemId = 0;
  int32_t count = 1;

  // Item 0 and counts below 1 never match, and the slot is checked before it is used as an index.
  // A stack of 5 satisfies a claim of 3.
  bool LiesIn(const Hero& hero) const {
    return itemId && count > 0 && slot < hero.Inventory.size() && hero.Inventory[slot].ItemId == itemId &&
           hero.Inventory[slot].Count >= count;
  }
};

// Takes the pick without checking it; the callers have made sure through LiesIn that the slot
// holds enough.
void Spend(World& world, Hero& hero, const Pick& pick) {
  BagOps::TakeFrom(hero.Inventory[pick.slot], pick.count);
  TellPlace(world, hero, pick.slot);
}

// When there is no bag to count, the answer is 0, which the exchange of pieces then reports as a
// full bag.
int FreeSlots(const Hero& hero) {
  const auto bag = hero.BagWithOffers();
  return bag ? int(std::ranges::count_if(*bag, &QelItemData::IsEmpty)) : 0;
}

// ---- Combining

enum MixResult : uint8_t { kNoRecipe, kMixed, kMixFailed, kMixTooPoor, kMixNoRoom };
constexpr int32_t kMixPrice = 2500;

// Turns the picks into materials, fits them to a recipe, and follows its exchange group to the
// first result listed there. Failure at any of these steps yields nothing, which JudgeMix calls
// kNoRecipe.
std::optional<Tables::CraftStack> ProductOf(const Hero& hero, std::span<const Pick> picks) {
  std::vector<Tables::CraftStack> materials;
  for (const Pick& pick : picks) {
    // A slot may be named once. Two picks of 3 from a stack of 5 would each pass LiesIn, though
    // together they need 6.
    if (!pick.LiesIn(hero) || std::ranges::count(picks, pick.slot, &Pick::slot) > 1) return std::nullopt;
    materials.push_back({pick.itemId, pick.count});
  }
  const auto recipes = Tables::AllRecipes();
  const auto recipe = FitToRecipe(materials, recipes).recipe;
  const auto exchange = recipe ? Tables::TryExchange(recipes[*recipe].ExchangeGroupId) : std::nullopt;
  return exchange && !exchange->Results.empty() ? std::optional(exchange->Results.front()) : std::nullopt;
}

// The order decides which refusal the client sees. The spoiling flag is read and cleared last, so
// an attempt refused for another reason does not use it up. Room is judged while the materials are
// still in the bag.
MixResult JudgeMix(Hero& hero, const std::optional<Tables::CraftStack>& product) {
  if (!product) return kNoRecipe;
  if (hero.Gold < kMixPrice) return kMixTooPoor;
  if (!hero.BagPlaceFor(product->ItemId)) return kMixNoRoom;
  return std::exchange(hero.State<Luck>().mixFails, false) ? kMixFailed : kMixed;
}

void OnMix(World& world, Hero& hero, QelByteBuffer& in) {
  in.Skip(sizeof(int16_t) + sizeof(uint32_t) + sizeof(uint8_t));  // the NPC and a shadow piece, which changes nothing
  std::vector<Pick> picks(in.Get<uint8_t>());
  // Braces evaluate from left to right, so the slot, the item and the count are read in that
  // order.
  for (Pick& pick : picks) pick = {in.Get<uint8_t>(), in.Get<uint32_t>(), in.Get<int32_t>()};
  const auto product = ProductOf(hero, picks);
  Answer answer{.SubOpcode = Answer::Mix, .Result = JudgeMix(hero, product), .ReqCoins = kMixPrice};
  // A failed mix costs the gold too, but the materials stay in the bag.
  if (answer.Result == kMixed || answer.Result == kMixFailed) SetGold(world, hero, hero.Gold - kMixPrice);
  if (answer.Result == kMixed) {
    for (const Pick& pick : picks) Spend(world, hero, pick);
    Award(world, hero, {product->ItemId, product->Count});
    answer.MixItemId = product->ItemId;
  }
  world.Tell(hero, QelPacket(Opcode::ItemUpgrade, answer));
}

// ---- Dismantling

enum CrashResult : uint16_t { kNotThere, kCrashed, kCrashNoRoom, kUnbreakable = 4 };

// The client changes its own bag by the answer.
Answer Dismantle(Hero& hero, const Pick& source) {
  Answer answer{.SubOpcode = Answer::Crash, .CrashSrcItemId = source.itemId, .CrashSrcPos = source.slot};
  if (!source.LiesIn(hero)) return answer;
  // An item without a basic record is treated as having the grade of a default one.
  const auto grade = QelItemDatabase::Resolve(source.itemId).Basic.value_or(QelItemBasic()).ByGrade;
  const Tables::CrashPool pool = Tables::CrashItemsForRate(grade);
  // Each roll may need a slot of its own, so a pool that gives 3 items asks for 3 free slots, not
  // counting the one that the source might leave empty.
  answer.CrashResult = FreeSlots(hero) < int(pool.CrashItemCount) ? kCrashNoRoom : kCrashed;
  // This overrides the verdict on room, and it keeps the roll below from choosing among zero
  // items.
  if (pool.ItemIds.empty()) answer.CrashResult = kUnbreakable;
  if (answer.CrashResult != kCrashed) return answer;
  BagOps::TakeFrom(hero.Inventory[source.slot], 1);
  Random& dice = hero.State<Luck>().dice;
  for (uint32_t i = 0; i < pool.CrashItemCount; ++i) {
    // The rolls do not depend on what came before, so the same item can turn up more than once.
    const uint32_t itemId = pool.ItemIds[size_t(dice.Below(int(pool.ItemIds.size())))];
    const int32_t count = dice.Between(1, 3);
    // The answer lists what really found a slot, since the client fills its own bag from this
    // list.
    if (const auto slot = Stow(hero, itemId, count)) answer.CrashItems.push_back({itemId, *slot, count});
  }
  return answer;
}

void OnCrash(World& world, Hero& hero, QelByteBuffer& in) {
  // The item comes before the slot on the wire, but Pick declares them the other way round. It has
  // to be read in a statement of its own.
  const auto itemId = in.Get<uint32_t>();
  const Pick source{.slot = in.Get<uint8_t>(), .itemId = itemId};
  in.Skip(sizeof(int16_t));
  world.Tell(hero, QelPacket(Opcode::ItemUpgrade, Dismantle(hero, source)));
  // Dismantle sends nothing itself, so the weight is told here, after the bag has changed.
  TellWeight(world, hero);
}

// The client opens his window by itself; a dialogue would only cover it.
bool IsSalvager(World&, Hero&, const Npc& npc) {
  constexpr uint16_t kOrrec = 31524;
  return npc.kind->id == kOrrec;
}

// ---- Chaotic pieces

enum PieceResult : uint8_t { kFailed, kExchanged, kPieceTooPoor = 5, kBagFull = 7 };
constexpr int32_t kPiecePrice = 100;
// The percentages add up to 100, which DrawDrop relies on. The same table goes to the client as
// the list of drops and sets the price of those sold at once.
const std::vector<QelPieceChangeItem> kDrops = {
    {.ItemId = 140010000, .Percent = 25, .Price = 15},  {.ItemId = 140020000, .Percent = 25, .Price = 20},
    {.ItemId = 145010000, .Percent = 15, .Price = 10},  {.ItemId = 145020000, .Percent = 15, .Price = 15},
    {.ItemId = 145030000, .Percent = 10, .Price = 60},  {.ItemId = 379221000, .Percent = 6, .Price = 1250},
    {.ItemId = 700002000, .Percent = 3, .Price = 5000}, {.ItemId = 145050000, .Percent = 1, .Price = 225},
};

bool IsPiece(uint32_t itemId) {
  constexpr uint32_t kPieceEffect = 251;
  return QelItemDatabase::Resolve(itemId).Basic.value_or(QelItemBasic()).DwEffectID2 == kPieceEffect;
}

// A drop set by command comes first and is cleared by the reading. If its id is not in the table,
// the dice decide after all.
const QelPieceChangeItem& DrawDrop(Luck& luck) {
  const auto chosen = std::ranges::find(kDrops, std::exchange(luck.nextDrop, 0), &QelPieceChangeItem::ItemId);
  if (chosen != kDrops.end()) return *chosen;
  // Each drop takes its percentage off the roll, and the one that brings it below 0 wins. A roll
  // of 52 goes to 27, 2 and -13, so the third drop is chosen.
  int roll = luck.dice.Below(100);
  for (const QelPieceChangeItem& drop : kDrops)
    if ((roll -= drop.Percent) < 0) return drop;
  return kDrops.front();
}

void OnPieceList(World& world, Hero& hero, QelByteBuffer& in) {
  enum : uint8_t { kFound = 1, kUnknown };
  const uint8_t result = IsPiece(in.Get<uint32_t>()) ? kFound : kUnknown;
  world.Tell(hero, QelPacket(Opcode::ItemUpgrade,
                             Answer{.SubOpcode = Answer::PieceChangeList, .Result = result, .PieceList = kDrops}));
}

// The client's count was read as 16 bits, so the price reaches at most 65535 * 100 = 6553500 and
// fits an int.
uint8_t JudgePieces(World& world, const Hero& hero, const Pick& pieces, uint8_t destination) {
  if (!IsPiece(pieces.itemId) || !pieces.LiesIn(hero)) return kFailed;
  if (hero.Gold < kPiecePrice * pieces.count) return kPieceTooPoor;
  if (destination != 0) {
    TellNotice(world, hero, "The generator delivers into your bag only.");
    return kFailed;
  }
  // Equal drops are awarded together, so no more slots are asked for than there are kinds: 3
  // pieces need 3, and 50 need 8.
  return FreeSlots(hero) < std::min(pieces.count, int(kDrops.size())) ? kBagFull : kExchanged;
}

void ExchangePieces(World& world, Hero& hero, const Pick& pieces, std::span<const uint32_t> forSale) {
  // Sales can lift the sum past 32 bits, so it is kept in 64 and narrowed when the gold is set.
  int64_t gold = hero.Gold - kPiecePrice * pieces.count;
  std::map<uint32_t, int32_t> won;
  for (int i = 0; i < pieces.count; ++i) {
    const QelPieceChangeItem& drop = DrawDrop(hero.State<Luck>());
    if (std::ranges::count(forSale, drop.ItemId))
      gold += drop.Price;
    else
      ++won[drop.ItemId];
  }
  // The pieces leave before the winnings arrive, so a slot they empty can be used again.
  Spend(world, hero, pieces);
  for (const auto& [itemId, count] : won) Award(world, hero, {itemId, count});
  SetGold(world, hero, wire::Nearest<int32_t>(gold));
}

// The verdict is put into the answer first, then the exchange is carried out if it was granted,
// and the answer goes out last. ReqCoins names the full price even in a refusal.
void OnPieceChange(World& world, Hero& hero, QelByteBuffer& in) {
  in.Skip(sizeof(int16_t));
  const auto itemId = in.Get<uint32_t>();
  const auto [slot, destination] = in.Get<std::array<uint8_t, 2>>();
  const Pick pieces{.slot = slot, .itemId = itemId, .count = in.Get<uint16_t>()};
  std::vector<uint32_t> forSale(in.Get<uint16_t>());
  for (uint32_t& id : forSale) id = in.Get<uint32_t>();
  const Answer answer{.SubOpcode = Answer::PieceChange,
                      .ReqCoins = uint32_t(kPiecePrice * pieces.count),
                      .PieceChangeOp = JudgePieces(world, hero, pieces, destination)};
  if (answer.PieceChangeOp == kExchanged) ExchangePieces(world, hero, pieces, forSale);
  world.Tell(hero, QelPacket(Opcode::ItemUpgrade, answer));
}

// ---- Commands

void SpoilMix(World&, Hero& hero, Words) { hero.State<Luck>().mixFails = true; }
// The id is not checked here; DrawDrop passes over one that its table lacks.
void SetNextDrop(World&, Hero& hero, Words words) { hero.State<Luck>().nextDrop = Number<uint32_t>(words[1]); }

const FeatureRegistration kCrafts({
    .routes =
        {
            {Opcode::ItemUpgrade, Answer::Mix, OnMix},
            {Opcode::ItemUpgrade, Answer::Crash, OnCrash},
            {Opcode::ItemUpgrade, Answer::PieceChangeList, OnPieceList},
            {Opcode::ItemUpgrade, Answer::PieceChange, OnPieceChange},
        },
    .commands =
        {
            {"mix-fails", "", "its next combination does", SpoilMix},
            {"piece-gives", "ITEM", "what its next chaotic piece turns into", SetNextDrop},
        },
    .talkedTo = IsSalvager,
});

}  // namespace
