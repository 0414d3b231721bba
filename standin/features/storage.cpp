// The inn: its warehouse with pages and coins, and the vault that keys open and a password closes. A clan has such a
// warehouse too, which its members open from wherever they are.
#include "engine/base/clock.h"
#include "kit/pick.h"
#include "model/items/belongings_text.h"
#include "model/items/item_database.h"
#include "model/items/stack_rules.h"
#include "net/records/clan_records.h"
#include "net/records/vip_warehouse_packet.h"
#include "net/records/warehouse_packet.h"
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"
#include "standin/world/bag.h"

namespace {

using Vip = QelVipWarehousePacket;
using Slots = std::span<QelItemData>;

// Moves items and coins between a hero's bag and three stores: his own warehouse, the one his clan
// shares, and his vault. A request handler reads the record, finds out whether the store is open
// to this hero, changes both sides in one step and answers with a code that starts from the two
// values here. Item moves between bag and store end in MovePieces, coin moves in MoveCoins. The
// vault keeps a visit: OpenVault must have let the player in before items, keys or a new password
// are accepted. Which warehouse a request means depends on AtClanBank, which talking to an
// innkeeper or leaving the game resets.
enum Result : uint8_t { kRefused, kDone };
constexpr uint8_t kInnType = 31;

// The NPC's id comes from the client, so it proves nothing by itself: it must name an innkeeper in
// the hero's own zone, at most 15 away, and the hero must be alive.
bool IsAtInn(World& world, const Hero& hero, int16_t npcId) {
  constexpr float kReach = 15;
  const Npc* npc = world.ZoneOf(hero).FindNpc(npcId);
  return npc && npc->kind->type == kInnType && !hero.Dead() && FlatDistance(npc->at, hero.At()) <= kReach;
}

bool Stacks(uint32_t itemId) { return QelItemDatabase::Resolve(itemId).IsStackable(); }
// Turns an index from a request into a pointer, null when it is past the end. The callers rely on
// this instead of checking ranges themselves.
QelItemData* At(Slots slots, size_t index) { return index < slots.size() ? &slots[index] : nullptr; }
// Takes the null of At as "no". The item id is the one that the client believes to be there, so a
// request made from an outdated view is refused.
bool Holds(const QelItemData* slot, uint32_t itemId) { return slot && !slot->IsEmpty() && slot->ItemId == itemId; }

// The order in Fields is the order on the wire. A count may follow the record, but not after every
// kind of move, so the handlers read it themselves.
struct MoveRequest {
  int16_t npc = 0;
  uint32_t itemId = 0;
  uint8_t page = 0;
  uint8_t from = 0;
  uint8_t to = 0;
  void Fields(QelRecordIo& io) { io(npc, itemId, page, from, to); }
};

// A part of a bottle's charges gets a bottle of its own: only stacks take more in.
Result MovePieces(QelItemData* from, QelItemData* to, uint32_t itemId, int32_t count) {
  // This bound on the count also keeps the sum two lines below from overflowing.
  if (!Holds(from, itemId) || !to || count < 1 || count > StackRules::StackQty(*from)) return kRefused;
  // An occupied target takes more only of the same item, and only if that stacks.
  if (!to->IsEmpty() && !(to->ItemId == itemId && Stacks(itemId))) return kRefused;
  // Nothing has been changed up to here, so a refusal leaves both places as they were. The target
  // is then built before the source is reduced, because it is made from the source: 3 out of 10
  // adds 3 there and leaves 7 here.
  if (StackRules::StackQty(*to) + count > kLargestStack) return kRefused;
  *to = StackRules::AddVisibleStack(*to, *from, count);
  *from = StackRules::SetVisibleStack(*from, StackRules::StackQty(*from) - count);
  return kDone;
}

// ---- The warehouse

enum WarehouseRequest : uint8_t { kDeposit = 2, kWithdraw };
constexpr size_t kPageSize = 24;

// The pages lie one behind the other in a single array, and the coins belong to no page.
struct Warehouse {
  std::array<QelItemData, QelWarehousePacket::MaxSlots> cells;
  int32_t coins = 0;

  QelItemData* Cell(uint8_t page, uint8_t index) {
    // Page 2, index 5 is cell 2 * 24 + 5 = 53. Without the check of the index, page 0 with index
    // 30 would reach into page 1; a page that is too high is caught by At.
    return index < kPageSize ? At(cells, page * kPageSize + index) : nullptr;
  }
};

// Asking for a clan's bank creates an empty one the first time. Pointers to a bank stay valid
// while others are added, as a map does not move its elements.
std::map<uint16_t, Warehouse> clanBanks;  // by the clan's id

// Both kinds show in the same window, which asks for its contents again after each move.
struct AtClanBank {
  uint16_t clan = 0;  // none: at the own warehouse
};

// The clan noted at opening must still be the hero's clan, so who leaves or changes it loses the
// bank with the next request. No clan is 0 and gives null.
Warehouse* ClanBankOf(Hero& hero) {
  const uint16_t clan = hero.State<AtClanBank>().clan;
  return clan && clan == hero.TovriksId ? &clanBanks[clan] : nullptr;
}

// The one before the player, if it is open to him.
Warehouse* OpenWarehouse(World& world, Hero& hero, int16_t npcId) {
  // The clan's bank comes first and needs no NPC nearby. While it is open, the NPC's id in the
  // request has no effect.
  if (Warehouse* bank = ClanBankOf(hero)) return bank;
  return IsAtInn(world, hero, npcId) ? &hero.State<Warehouse>() : nullptr;
}

bool Greet(World& world, Hero& hero, const Npc& npc) {
  if (npc.kind->type != kInnType) return false;
  // Without this, OpenWarehouse would go on giving the clan's bank to a player who has walked up
  // to the innkeeper for his own things.
  hero.State<AtClanBank>() = {};
  world.Tell(hero, QelPacket(Opcode::Warehouse, QelWarehousePacket::AskToOpen));
  return true;
}

// A null warehouse gives a refusal without coins or items, so callers can pass on what they found
// without looking at it.
void TellContents(World& world, const Hero& hero, const Warehouse* warehouse) {
  QelWarehousePacket answer{.Opcode = QelWarehousePacket::Open, .Result = warehouse != nullptr};
  if (warehouse) {
    answer.InnCoins = warehouse->coins;
    std::ranges::transform(warehouse->cells, std::back_inserter(answer.Items), QelWarehouseItem::From);
  }
  world.Tell(hero, QelPacket(Opcode::Warehouse, answer));
}

void OnOpen(World& world, Hero& hero, QelByteBuffer& in) {
  TellContents(world, hero, OpenWarehouse(world, hero, in.Get<int16_t>()));
}

void OnOpenClanBank(World& world, Hero& hero, QelByteBuffer&) {
  // A hero without a clan notes 0 here, which closes any bank opened before and makes the answer a
  // refusal.
  hero.State<AtClanBank>().clan = hero.TovriksId;
  TellContents(world, hero, ClanBankOf(hero));
}

// The client does this sum itself, so it is told of no change of its gold.
Result MoveCoins(int32_t& from, int32_t& to, int32_t amount) {
  // An amount below 1 would move coins backwards or not at all. The sum is taken in 64 bits:
  // 2,000,000,000 and 200,000,000 more would not fit into the target, and is refused instead of
  // wrapping.
  if (amount < 1 || amount > from || int64_t{to} + amount > INT32_MAX) return kRefused;
  from -= amount;
  to += amount;
  return kDone;
}

// Coins travel as an item with the id kCoins, and then the cells in the request are ignored. The
// result is wider than Result because of the extra code for items stored elsewhere.
uint8_t Deposit(Hero& hero, Warehouse& warehouse, const MoveRequest& move, int32_t count) {
  constexpr uint8_t kStoredElsewhere = 2;
  if (move.itemId == kCoins) return MoveCoins(hero.Gold, warehouse.coins, count);
  QelItemData* cell = warehouse.Cell(move.page, move.to);
  const auto isElsewhere = [&](const QelItemData& other) { return &other != cell && other.ItemId == move.itemId; };
  // A stackable item is not spread over a second cell: if cell 3 holds some, a deposit into cell 9
  // is turned away and one into cell 3 is added. The target is told apart by its address. If it is
  // null, MovePieces refuses later.
  if (Stacks(move.itemId) && std::ranges::any_of(warehouse.cells, isElsewhere)) return kStoredElsewhere;
  return MovePieces(At(hero.Inventory, move.from), cell, move.itemId, count);
}

// Here the page belongs to the source, as the bag has none. The rule of one cell for each
// stackable item does not hold for the bag.
uint8_t Withdraw(Hero& hero, Warehouse& warehouse, const MoveRequest& move, int32_t count) {
  if (move.itemId == kCoins) return MoveCoins(warehouse.coins, hero.Gold, count);
  return MovePieces(warehouse.Cell(move.page, move.from), At(hero.Inventory, move.to), move.itemId, count);
}

template <WarehouseRequest request>
void OnTransfer(World& world, Hero& hero, QelByteBuffer& in) {
  const auto move = in.Get<MoveRequest>();
  const auto count = in.Get<int32_t>();
  // Stays like this when no warehouse is open to the hero, so that such a request is answered too.
  uint8_t result = kRefused;
  if (Warehouse* warehouse = OpenWarehouse(world, hero, move.npc))
    result = (request == kDeposit ? Deposit : Withdraw)(hero, *warehouse, move, count);
  world.Tell(hero, QelPacket(Opcode::Warehouse, request, result));
  TellWeight(world, hero);
}

// ---- The vault

constexpr int64_t kDay = 24 * 3600;
constexpr uint8_t kPasswordTries = 3;

// The slots, the end of access and the password outlast a visit; an empty password means that none
// is set.
struct Vault {
  // What ends when the player leaves the game.
  struct Visit {
    // Kept from the request to open, because the password arrives later without an NPC's id and
    // OpenVault checks the distance again.
    int16_t npc = 0;
    bool open = false;
    bool knowsPassword = false;
    uint8_t failures = 0;
  };

  std::array<QelItemData, Vip::SlotMax> slots;
  int64_t until = 0;
  std::string password;
  Visit visit;

  // Asked anew for each move, so access that runs out during a visit stops the moves though the
  // visit stays open.
  bool HasAccess() const { return Clock::Unix() < until; }
};

void Answer(World& world, const Hero& hero, Vip::Sub sub, uint8_t result) {
  world.Tell(hero, QelPacket(Opcode::VipStorage, sub, result));
}

// A key is broken in the open vault, so carrying one is enough to look inside.
void OpenVault(World& world, Hero& hero) {
  constexpr uint8_t kNoKey = 21;
  Vault& vault = hero.State<Vault>();
  if (!IsAtInn(world, hero, vault.visit.npc)) return Answer(world, hero, Vip::Open, kRefused);
  // With a key but no access left the vault opens for viewing, and OnVaultMove refuses until the
  // key is used.
  if (!vault.HasAccess() && CountInBag(hero, QelVipKeys::Vault30Day) == 0)
    return Answer(world, hero, Vip::Open, kNoKey);
  // Here kDone is no success: it asks the client for the password. OnEnterPassword then comes back
  // to this method with knowsPassword set.
  if (!vault.password.empty() && !vault.visit.knowsPassword) return Answer(world, hero, Vip::CheckPassword, kDone);
  vault.visit.open = true;
  Vip answer{.Opcode = Vip::Open, .Result = kDone, .PasswordSet = !vault.password.empty()};
  answer.Expiration = uint32_t(vault.until);
  std::ranges::transform(vault.slots, std::back_inserter(answer.Items), QelVipItem::From);
  world.Tell(hero, QelPacket(Opcode::VipStorage, answer));
}

void OnOpenVault(World& world, Hero& hero, QelByteBuffer& in) {
  hero.State<Vault>().visit.npc = in.Get<int16_t>();
  OpenVault(world, hero);
}

template <Vip::Sub sub>
void OnVaultMove(World& world, Hero& hero, QelByteBuffer& in) {
  // The two flags pick the containers. When they are equal, the move stays within the bag or
  // within the vault.
  const bool fromBag = sub == Vip::InvenToStorage || sub == Vip::InvenToInven;
  const bool toBag = sub == Vip::StorageToInven || sub == Vip::InvenToInven;
  const auto move = in.Get<MoveRequest>();
  // A move within one container carries no count on the wire, so none may be read.
  const int32_t count = fromBag == toBag ? 0 : in.Get<int32_t>();
  Vault& vault = hero.State<Vault>();
  QelItemData* from = At(fromBag ? Slots(hero.Inventory) : Slots(vault.slots), move.from);
  QelItemData* to = At(toBag ? Slots(hero.Inventory) : Slots(vault.slots), move.to);
  if (!vault.visit.open || !vault.HasAccess() || !IsAtInn(world, hero, move.npc) || !Holds(from, move.itemId) || !to)
    return Answer(world, hero, sub, kRefused);
  // Whole places are exchanged, so the target may be occupied by anything or be empty.
  if (fromBag == toBag) std::swap(*from, *to);
  Answer(world, hero, sub, fromBag == toBag ? kDone : MovePieces(from, to, move.itemId, count));
  TellWeight(world, hero);
}

void OnUseKey(World& world, Hero& hero, QelByteBuffer& in) {
  // These continue after kDone, so they run from 2 to 5.
  enum : uint8_t { kNotOpened = 2, kTooFar, kNoKey, kLongEnough };
  const auto use = in.Get<MoveRequest>();
  Vault& vault = hero.State<Vault>();
  QelItemData* key = At(hero.Inventory, use.from);
  const int64_t now = Clock::Unix();
  if (!vault.visit.open) return Answer(world, hero, Vip::UseKey, kNotOpened);
  if (!IsAtInn(world, hero, use.npc)) return Answer(world, hero, Vip::UseKey, kTooFar);
  if (!Holds(key, use.itemId) || !QelVipKeys::IsVipKey(use.itemId)) return Answer(world, hero, Vip::UseKey, kNoKey);
  // Exactly 29 days left still allows another key; one second more does not.
  if (vault.until - now > 29 * kDay) return Answer(world, hero, Vip::UseKey, kLongEnough);
  // Time left is kept: 10 days and a key for 30 make 40. Once access has lapsed, counting starts
  // from now, as it would otherwise start in the past and lose days.
  vault.until = std::max(vault.until, now) + QelVipKeys::DaysFor(use.itemId) * kDay;
  if (--key->Count < 1) *key = {};
  TellPlace(world, hero, use.from);
  world.Tell(hero, QelPacket(Opcode::VipStorage, Vip::UseKey, kDone, true, uint32_t(vault.until)));
}

// It is stricter than the client: no digit may come twice.
template <Vip::Sub sub>
void OnNewPassword(World& world, Hero& hero, QelByteBuffer& in) {
  const auto password = in.Get<std::string>();
  Vault& vault = hero.State<Vault>();
  // The set drops repeated characters: 1223 leaves three and is refused, 1234 leaves four.
  const bool sound = password.size() == 4 && std::set(password.begin(), password.end()).size() == 4;
  if (!vault.visit.open || !sound) return Answer(world, hero, sub, kRefused);
  vault.password = password;
  // The player is shut out until he has entered the new password, which opens the vault again.
  vault.visit.open = vault.visit.knowsPassword = false;
  Answer(world, hero, sub, kDone);
}

void OnRemovePassword(World& world, Hero& hero, QelByteBuffer&) {
  Vault& vault = hero.State<Vault>();
  const bool removed = vault.visit.open && !vault.password.empty();
  if (removed) vault.password.clear();
  // The bool becomes kRefused or kDone. The visit stays open.
  Answer(world, hero, Vip::CancelPassword, removed);
}

void OnEnterPassword(World& world, Hero& hero, QelByteBuffer& in) {
  constexpr uint8_t kWrong = 2;
  const auto password = in.Get<std::string>();
  Vault& vault = hero.State<Vault>();
  Vault::Visit& visit = vault.visit;
  // After three failures in one visit even the right password is refused.
  visit.knowsPassword = visit.failures < kPasswordTries && password == vault.password;
  if (visit.knowsPassword) {
    visit.failures = 0;
    return OpenVault(world, hero);
  }
  // Stops at 4, so that the byte can't wrap round to 0 and allow new tries. The third failure
  // makes it 3, which blocks; a further attempt makes it 4, and there it stays.
  if (visit.failures <= kPasswordTries) ++visit.failures;
  world.Tell(hero, QelPacket(Opcode::VipStorage, Vip::CheckPassword, kWrong, visit.failures));
}

void EndVisit(World&, Hero& hero) {
  hero.State<Vault>().visit = {};
  hero.State<AtClanBank>() = {};
}

// ---- Commands

std::string Stored(Server& server, Words) {
  Hero& hero = server.Subject();
  const Warehouse* bank = ClanBankOf(hero);
  // Unlike OpenWarehouse, this asks for no innkeeper nearby, so a test can look from anywhere.
  const Warehouse& warehouse = bank ? *bank : hero.State<Warehouse>();
  return fmt::format("inn={}{}", warehouse.coins, SlotsText("stored", warehouse.cells));
}

std::string InVault(Server& server, Words) {
  return "vault:" + SlotsText("slot", server.Subject().State<Vault>().slots);
}

void Store(World&, Hero& hero, Words words) {
  const auto itemId = Number<uint32_t>(words[2]);
  // The cell counts through all pages: 53 is page 2, index 5. It is the hero's own warehouse even
  // while his clan's is open.
  QelItemData* cell = At(hero.State<Warehouse>().cells, Number(words[1]));
  if (!cell) throw Wrong(words[1]);
  if (!QelItemDatabase::Resolve(itemId).Ok()) throw Wrong(words[2]);
  *cell = NewItem(itemId, Number(words[3]));
}

void FillStorage(World&, Hero& hero, Words) {
  constexpr uint32_t kDagger = 110050000;
  // Only empty places are filled; what was stored before stays.
  std::ranges::replace_if(hero.State<Warehouse>().cells, &QelItemData::IsEmpty, NewItem(kDagger));
  std::ranges::replace_if(hero.State<Vault>().slots, &QelItemData::IsEmpty, NewItem(kDagger));
}

void SetVaultDays(World& world, Hero& hero, Words words) {
  Vault& vault = hero.State<Vault>();
  const uint16_t days = Number(words[1]);
  // Counts from now and replaces what was left, whereas a key adds to it. The client is told only
  // when access ends.
  vault.until = days == 0 ? 0 : Clock::Unix() + days * kDay;
  if (days == 0) Answer(world, hero, Vip::Expired, kDone);
}

// OnTalk calls Greet through talkedTo. The vault's templated handlers are bound to the same
// sub-opcode as their route, since they repeat it in the answer.
const FeatureRegistration kStorage({
    .routes =
        {
            {Opcode::Warehouse, QelWarehousePacket::Open, OnOpen},
            {Opcode::Warehouse, kDeposit, OnTransfer<kDeposit>},
            {Opcode::Warehouse, kWithdraw, OnTransfer<kWithdraw>},
            {Opcode::Tovriks, QelTovriksOpcode::BankOpenReq, OnOpenClanBank},
            {Opcode::VipStorage, Vip::Open, OnOpenVault},
            {Opcode::VipStorage, Vip::InvenToStorage, OnVaultMove<Vip::InvenToStorage>},
            {Opcode::VipStorage, Vip::StorageToInven, OnVaultMove<Vip::StorageToInven>},
            {Opcode::VipStorage, Vip::StorageToStorage, OnVaultMove<Vip::StorageToStorage>},
            {Opcode::VipStorage, Vip::InvenToInven, OnVaultMove<Vip::InvenToInven>},
            {Opcode::VipStorage, Vip::UseKey, OnUseKey},
            {Opcode::VipStorage, Vip::SetPassword, OnNewPassword<Vip::SetPassword>},
            {Opcode::VipStorage, Vip::ChangePassword, OnNewPassword<Vip::ChangePassword>},
            {Opcode::VipStorage, Vip::CancelPassword, OnRemovePassword},
            {Opcode::VipStorage, Vip::CheckPassword, OnEnterPassword},
        },
    .commands =
        {
            {"stored", "", "the coins and items in its warehouse, or in its clan's where it has opened that", Stored},
            {"in-vault", "", "the items in its vault", InVault},
            {"store", "CELL ITEM COUNT", "into its warehouse, to be seen when that is opened next", Store},
            {"full-storage", "", "leaves no place in its warehouse and its vault", FillStorage},
            {"vault-days", "N", "how long its vault is open from now on; 0 ends that", SetVaultDays},
        },
    .left = EndVisit,
    .talkedTo = Greet,
});

}  // namespace
