/*
 * Moves, wears, arranges and destroys the player's items. The Try functions check a request and
 * pass it to QueueMove. With a game client the move is remembered and sent, and the slots change
 * once HandleMoveResult hears that it was accepted; without one, Commit runs at once. Destroying
 * works the other way round: the slot is emptied first and the server is told afterwards. Places
 * are named by a SlotRef, a container with an index, which looks up the data anew at each use. A
 * true result therefore means that a request was taken up, not that the item has arrived.
 */
#include "items/service/item_service.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "fx/audio_mgr.h"
#include "items/service/pet_loot.h"
#include "items/service/taken_items.h"
#include "kit/pick.h"
#include "model/chat/msg_bus.h"
#include "model/items/consumables.h"
#include "model/items/item_database.h"
#include "model/items/item_slot_map.h"
#include "model/items/item_wear_check.h"
#include "model/trade/exchange_state.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/records/in_flight.h"
#include "net/records/ingress_state.h"
#include "net/session/net_session.h"
#include "ui/core/ui_icons.h"
#include "world/world_bootstrap.h"

using namespace QelItemSlotMap;
using enum SlotRef::Container;

namespace {

constexpr int kFamiliarSlot = QelInventoryLayout::Shoulder;
constexpr uint8_t kMagicBagAttach = 25;
constexpr uint8_t kDistrictBag = 2;  // as the request to destroy counts them
constexpr double kLockNoticeSeconds = 1.2;

struct Route {
  SlotRef::Container from, to;
  QelItemMoveDir direction;
};
// QueueMove takes its direction from this table and counts on a match, so a new kind of move needs
// its pair of containers here first.
constexpr Route kRoutes[] = {
    {Bag, Equipped, QelItemMoveDir::InvenToSlot},     {Equipped, Bag, QelItemMoveDir::SlotToInven},
    {Bag, Bag, QelItemMoveDir::InvenToInven},         {Equipped, Equipped, QelItemMoveDir::SlotToSlot},
    {Bag, Costume, QelItemMoveDir::InvenToCosp},      {Costume, Bag, QelItemMoveDir::CospToInven},
    {Bag, MagicBag, QelItemMoveDir::InvenToMbag},     {MagicBag, Bag, QelItemMoveDir::MbagToInven},
    {MagicBag, MagicBag, QelItemMoveDir::MbagToMbag}, {Bag, Pet, QelItemMoveDir::InvenToPet},
    {Pet, Bag, QelItemMoveDir::PetToInven},
};

// FreesHand marks the extra move that empties the opposite hand; it plays no sound, so that
// equipping one weapon isn't heard twice.
enum class Purpose : uint8_t { Asked, FreesHand };

struct PendingMove {
  SlotRef from, to;
  QelItemMoveDir direction;
  uint32_t itemId;
  Purpose purpose;

  // True if either end is worn, since taking something off changes the body as much as putting it
  // on.
  bool ChangesLooks() const {
    const auto worn = [](SlotRef slot) { return slot.container == Equipped || slot.container == Costume; };
    return worn(from) || worn(to);
  }
};

// The server's answer brings a result but neither item nor slots, so what was asked has to be kept
// here until then.
InFlight<PendingMove> moves{5, "The server has not moved your items."};
InFlight<> arranging;
InFlight<QelItemPick> destroying{1, ""};

QelPlayerState& Player() { return QelPlayerState::Current(); }

// Also one that has lost its connection: only a game that never had a server changes items by itself.
QelGameClient* SessionClient() {
  auto* session = QelNetSession::Instance();
  return session && session->useNetwork ? session->Game() : nullptr;
}

// The server counts costume places in another order, which CospOrder translates. The familiar's
// single place has a fixed number, and the other containers send their index as it is.
uint8_t WirePosition(SlotRef slot) {
  if (slot.container == Pet) return QelPetLoot::WirePos;
  return slot.container == Costume ? QelInventoryLayout::CospOrder[size_t(slot.index)] : uint8_t(slot.index);
}

void Write(SlotRef slot, const QelItemData& item) {
  if (slot.container == Pet)
    QelPetLoot::SetItem(item);
  else
    *slot.Slot() = item;
}

// What lies there now, as on the server: loot or a potion may have changed the slots since the move was sent.
void Exchange(SlotRef one, SlotRef other) {
  // Both are copied before either is written. Otherwise the first write would overwrite the second
  // item, and one of the two would end up in both slots.
  const QelItemData first = *one.Slot();
  const QelItemData second = *other.Slot();
  Write(other, first);
  Write(one, second);
  // -1 stands for an end of the move that lies outside the bag.
  const auto inBag = [](SlotRef slot) { return slot.container == Bag ? slot.index : -1; };
  TakenItems::BagSlotsExchanged(inBag(one), inBag(other));
}

void Commit(const PendingMove& move) {
  using enum QelItemMoveDir;
  const uint32_t itemId = move.itemId;
  // The slots may show the new state before the answer comes, and a second exchange would undo it.
  // That is the case when the item lies at its target and no longer at its source. If both ends
  // hold the same id this can't be told, and they are exchanged.
  const bool toldAlready = move.to.Slot()->ItemId == itemId && move.from.Slot()->ItemId != itemId;
  if (!toldAlready) Exchange(move.from, move.to);
  // Runs after the exchange: a move to an empty place clears the bag slot it came from, while a
  // swap with another item clears none.
  for (const SlotRef& slot : {move.from, move.to})
    if (slot.container == Bag && !slot.Item()) QelItemService::OnBagSlotCleared(slot.index);
  // Two ways lead to automatic looting: wearing a looter from the bag in the shoulder slot, or
  // putting the loot item into the familiar's slot.
  const bool wornLooter =
      move.to == SlotRef{Equipped, kFamiliarSlot} && move.direction == InvenToSlot && QelPetLoot::IsAutoLootId(itemId);
  if (wornLooter || (move.direction == InvenToPet && itemId == QelPetLoot::AutoLootItemId))
    QelPetLoot::RequestAutoLoot();
  if (move.purpose == Purpose::Asked) QelItemService::PlayInvSound(itemId);
  Player().Changed();
  if (move.ChangesLooks()) QelItemService::RefreshAppearance();
}

// Always true: a move that the class-pick event locks has told the player so.
bool QueueMove(SlotRef from, SlotRef to, Purpose purpose = Purpose::Asked) {
  if (QelItemService::BlocksMadClassChange()) return true;
  const Route& route = *std::ranges::find_if(
      kRoutes, [&](const Route& each) { return each.from == from.container && each.to == to.container; });
  // The id is noted now, because the source slot may hold something else by the time Commit runs.
  const PendingMove move{
      .from = from, .to = to, .direction = route.direction, .itemId = from.Slot()->ItemId, .purpose = purpose};
  if (QelGameClient* client = SessionClient()) {
    moves.BeginAnother(move);  // a weapon for both hands needs two
    client->SendItemMove(uint8_t(move.direction), move.itemId, WirePosition(from), WirePosition(to));
  } else {
    Commit(move);
  }
  return true;
}

bool Refuse(std::string_view text) {
  QelMsgBus::System(text);
  return false;
}

constexpr std::string_view kWrongPlace = "That item doesn't belong there.";

// The target must exist but may be occupied, in which case the two items change places. The source
// must hold something.
bool CanMove(SlotRef from, SlotRef to) { return from != to && from.Item() && to.Slot(); }
// Refuse returns false, so a busy queue both tells the player and stops the caller.
bool NoneUnderWay() { return !QelItemService::MoveBusy() || Refuse("Another item is still being moved."); }
bool QueueUnlessBusy(SlotRef from, SlotRef to) { return NoneUnderWay() && QueueMove(from, to); }

QelItemResolved ResolveAt(SlotRef slot) {
  return slot.Item() ? QelItemDatabase::Resolve(slot.Item()->ItemId) : QelItemResolved();
}

// An item that isn't in the tables fits nowhere.
bool FitsEquipSlot(const QelItemResolved& item, int slot) {
  return item.Ok() && CanPlaceInEquipSlot(item.Basic->ByAttachPoint, slot);
}

// The reason goes to the log; the player reads the same short text each time.
bool RefuseBagFull(std::string_view cannot) {
  LogWarning("[Item] Bag full — cannot {}", cannot);
  return Refuse("Your bag is full.");
}

// A weapon for both hands needs the other one empty. False when the bag has no room for what it holds.
bool FreeOppositeHand(const QelItemBasic& item, int bagIndex, int equipSlot) {
  const int other = OppositeHandToClear(item.ByAttachPoint, equipSlot, Player().Equipped);
  // A negative slot means that no other hand has to be emptied.
  if (other < 0) return true;
  const int free = QelItemService::FindEmptyBagSlot(bagIndex);
  if (free < 0) return RefuseBagFull("free opposite hand for equip");
  const SlotRef hand{Equipped, other};
  // Queued before the weapon's own move, so the hand is empty when the weapon follows.
  if (hand.Item()) QueueMove(hand, {Bag, free}, Purpose::FreesHand);
  return true;
}

// Changes the player's own data and tells the server nothing; that is left to the caller.
void EmptyBagSlot(int bagIndex) {
  *SlotRef{Bag, bagIndex}.Slot() = {};
  QelItemService::OnBagSlotCleared(bagIndex);
  Player().Changed();
}

bool MoveIntoMagicBag(SlotRef from, SlotRef to) {
  if (!CanMove(from, to)) return false;
  // The bag that covers the target place must be worn, or the item would go where there is no room
  // for it.
  if (!QelItemService::HasMagicBagFor(to.index)) return Refuse("You need a magic bag for that slot.");
  return QueueUnlessBusy(from, to);
}

}  // namespace

QelItemData* SlotRef::Slot() const {
  const auto at = [this](std::span<QelItemData> slots) {
    // An index out of range gives null, and CanMove then refuses. So the -1 of a full bag can be
    // passed on as a target without harm.
    return index >= 0 && size_t(index) < slots.size() ? &slots[size_t(index)] : nullptr;
  };
  switch (container) {
    case Equipped: return at(Player().Equipped);
    case Bag: return at(Player().Inventory);
    case Costume: return at(Player().Cospre);
    case MagicBag: return at(Player().MagicBags);
    // There is one such slot, so the index plays no part.
    case Pet: return &QelPetLoot::Item;
  }
  return nullptr;
}

QelItemData* SlotRef::Item() const {
  QelItemData* slot = Slot();
  return slot && !slot->IsEmpty() ? slot : nullptr;
}

// ---- The queue

bool QelItemService::MoveBusy() { return moves.Busy() || arranging.Busy(); }

void QelItemService::HandleMoveResult(uint8_t result) {
  const auto move = moves.Take();
  // An answer to which no move belongs is dropped.
  if (!move) return;
  LogInfo("[ItemMove] result={} refresh={}", result, move->ChangesLooks() ? "True" : "False");
  // A refusal needs no undoing, since the slots weren't touched when the move was sent.
  if (result)
    Commit(*move);
  else if (move->direction == QelItemMoveDir::InvenToPet)
    QelMsgBus::System("Familiar must be summoned before Automatic Looting can be equipped.");
  else
    QelMsgBus::System("Item move rejected by server.");
}

// Forgotten moves are not committed: the slots stay as they are.
void QelItemService::ResetPendingMoves() {
  moves.Forget();
  arranging.Forget();
  QelPetLoot::Clear();
}

bool QelItemService::BlocksMadClassChange() {
  // Minus infinity lets the first notice through at once. Further tries within 1.2 seconds are
  // still blocked, but silently.
  static double lastNotice = -INFINITY;
  if (!QelIngressState::Current().MadClassGearLocked) return false;
  if (Clock::Real() - lastNotice > kLockNoticeSeconds) {
    lastNotice = Clock::Real();
    QelMsgBus::System("Mad Class items are locked.");
  }
  return true;
}

void QelItemService::RequestArrange() {
  QelGameClient* client = SessionClient();
  // The lock is asked first, so its notice appears even if there is no server to arrange anything.
  if (BlocksMadClassChange() || !client || arranging.Busy()) return;
  arranging.Begin();
  client->SendItemArrange();
}

void QelItemService::HandleArranged(bool done) {
  // Taken off after a failure too, because MoveBusy counts an arrangement under way and would go
  // on refusing moves.
  arranging.Take();
  if (!done) return;
  TakenItems::BagTold();
  QelExchangeState::Current().BagArranged();
}

// ---- Equipment

bool QelItemService::TryEquipFromBag(int bagIndex) {
  const QelItemResolved item = ResolveAt({Bag, bagIndex});
  if (!item.Ok()) return false;
  // Loot items skip the choice of a slot below, as they have a fixed place.
  if (QelPetLoot::IsLootItem(item.ItemId)) return TryMoveBagToEquip(bagIndex, kFamiliarSlot);
  const bool costume = IsCospreItem(item);
  // A costume tries its costume place first and falls back on an ordinary slot. Other items go the
  // opposite way and try the costume places last, so the refusal comes after both have failed.
  if (costume && TryEquipCospFromBag(bagIndex)) return true;
  const int slot = ResolveEquipSlot(item.Basic->ByAttachPoint, Player().Equipped);
  if (slot >= 0 && FitsEquipSlot(item, slot)) return TryMoveBagToEquip(bagIndex, slot);
  if (!costume && TryEquipCospFromBag(bagIndex)) return true;
  LogWarning("[Item] Cannot equip item {} — attach {}", item.ItemId, item.Basic->ByAttachPoint);
  return Refuse("That item can't be worn.");
}

bool QelItemService::TryMoveBagToEquip(int bagIndex, int equipSlot) {
  const SlotRef from{Bag, bagIndex};
  if (!CanMove(from, {Equipped, equipSlot})) return false;
  const QelItemResolved item = ResolveAt(from);
  // The wanted slot gives way for a loot item: wherever it is dropped, it goes to the familiar's
  // slot.
  if (QelPetLoot::IsLootItem(from.Item()->ItemId))
    equipSlot = kFamiliarSlot;
  else if (!FitsEquipSlot(item, equipSlot))
    return Refuse(kWrongPlace);
  if (item.Ok() && !QelItemWearCheck::CanEquip(item, Player(), true)) return false;
  // This has to come before FreeOppositeHand, which may queue a move itself. Asked afterwards, the
  // check would find that move and refuse the weapon.
  if (!NoneUnderWay()) return false;
  if (item.Ok() && !FreeOppositeHand(*item.Basic, bagIndex, equipSlot)) return false;
  return QueueMove(from, {Equipped, equipSlot});
}

bool QelItemService::TryUnequipToBag(int equipSlot) {
  if (!SlotRef{Equipped, equipSlot}.Item()) return false;
  const int free = FindEmptyBagSlot();
  return free < 0 ? RefuseBagFull("unequip") : TryMoveEquipToBag(equipSlot, free);
}

bool QelItemService::TryMoveEquipToBag(int equipSlot, int bagIndex) {
  const SlotRef from{Equipped, equipSlot};
  const SlotRef to{Bag, bagIndex};
  if (!CanMove(from, to) || !NoneUnderWay()) return false;
  // An item in the target slot would be put on in exchange, so it has to pass the same tests as
  // one that is equipped directly.
  if (to.Item()) {
    const QelItemResolved other = ResolveAt(to);
    if (!FitsEquipSlot(other, equipSlot)) return Refuse("The item there can't be worn in its place.");
    if (!QelItemWearCheck::CanEquip(other, Player(), true)) return false;
  }
  return QueueMove(from, to);
}

bool QelItemService::TryMoveEquipToEquip(int srcSlot, int dstSlot) {
  const SlotRef from{Equipped, srcSlot};
  const SlotRef to{Equipped, dstSlot};
  if (!CanMove(from, to)) return false;
  if (!FitsEquipSlot(ResolveAt(from), dstSlot)) return Refuse(kWrongPlace);
  // In a swap both items must fit: the one lying at the target goes back to the source slot.
  if (to.Item() && !FitsEquipSlot(ResolveAt(to), srcSlot)) return Refuse(kWrongPlace);
  return QueueUnlessBusy(from, to);
}

// ---- Costumes

bool QelItemService::TryEquipCospFromBag(int bagIndex) {
  const QelItemResolved item = ResolveAt({Bag, bagIndex});
  return item.Ok() && TryMoveBagToCosp(bagIndex, ResolveCospIndex(InferVisualAttach(item), Player().Cospre));
}

bool QelItemService::TryMoveBagToCosp(int bagIndex, int cospIndex) {
  const SlotRef from{Bag, bagIndex};
  const SlotRef to{Costume, cospIndex};
  if (!CanMove(from, to)) return false;
  const QelItemResolved item = ResolveAt(from);
  if (!item.Ok() || !CanPlaceInCospSlot(InferVisualAttach(item), cospIndex)) return Refuse(kWrongPlace);
  if (!NoneUnderWay()) return false;
  // Other costume places may swap, but a magic bag's place must be empty. A swap would take the
  // old bag off, which TryMoveCospToBag refuses as well.
  if (IsCospBagIndex(cospIndex) && to.Item()) return Refuse("That magic bag slot is already in use.");
  return QueueMove(from, to);
}

// With a full bag the target is -1, so this fails without a message, unlike TryUnequipToBag.
bool QelItemService::TryUnequipCospToBag(int cospIndex) { return TryMoveCospToBag(cospIndex, FindEmptyBagSlot()); }

bool QelItemService::TryMoveCospToBag(int cospIndex, int bagIndex) {
  const SlotRef from{Costume, cospIndex};
  const SlotRef to{Bag, bagIndex};
  if (!CanMove(from, to)) return false;
  if (IsCospBagIndex(cospIndex)) return Refuse("Magic bags cannot be unequipped.");
  return QueueUnlessBusy(from, to);
}

// ---- Bags

bool QelItemService::TryMoveBag(int src, int dst) {
  // Two occupied slots are exchanged, even if both hold the same item; nothing is merged here.
  return CanMove({Bag, src}, {Bag, dst}) && QueueUnlessBusy({Bag, src}, {Bag, dst});
}

bool QelItemService::TryMoveBagToMbag(int bagIndex, int mbagIndex) {
  return MoveIntoMagicBag({Bag, bagIndex}, {MagicBag, mbagIndex});
}

bool QelItemService::TryMoveMbagToMbag(int src, int dst) { return MoveIntoMagicBag({MagicBag, src}, {MagicBag, dst}); }

bool QelItemService::TryUnequipMbagToBag(int mbagIndex) { return TryMoveMbagToBag(mbagIndex, FindEmptyBagSlot()); }

bool QelItemService::TryMoveMbagToBag(int mbagIndex, int bagIndex) {
  return CanMove({MagicBag, mbagIndex}, {Bag, bagIndex}) && QueueUnlessBusy({MagicBag, mbagIndex}, {Bag, bagIndex});
}

bool QelItemService::TryDestroyBag(int bagIndex) {
  // A lock shows its own notice, so it ends in a plain false here.
  QelItemData* item = BlocksMadClassChange() ? nullptr : SlotRef{Bag, bagIndex}.Item();
  if (!item) return false;
  // The request names the item by its bag slot, so nothing may be on its way that could put
  // another item there.
  if (moves.Awaited() || arranging.Awaited() || QelExchangeState::Current().IsBeingOffered(bagIndex))
    return Refuse("Wait until your items lie in their places.");
  // Copied now, because emptying the slot wipes the data that the pointer leads to.
  const uint32_t itemId = item->ItemId;
  EmptyBagSlot(bagIndex);
  if (QelGameClient* client = SessionClient()) {
    destroying.BeginAnother({itemId, int8_t(bagIndex)});
    client->SendItemRemove(kDistrictBag, uint8_t(bagIndex), itemId);
  }
  return true;
}

bool QelItemService::IsDestroying() { return destroying.Awaited(); }

// What the server has told of the stack since it was asked had been added before, and is gone too.
void QelItemService::HandleDestroyed(uint8_t result) {
  const auto destroyed = destroying.Take();
  if (!destroyed || !result) return;
  TakenItems::BagSlotTold(destroyed->BagPos);
  const QelItemResolved there = ResolveAt({Bag, destroyed->BagPos});
  // Compares the id first, so that a different item that has come to lie there since is kept.
  if (there.ItemId == destroyed->ItemId && there.IsStackable()) EmptyBagSlot(destroyed->BagPos);
}

// ---- The familiar's loot slot

bool QelItemService::TryMoveBagToPet(int bagIndex) {
  const SlotRef from{Bag, bagIndex};
  if (!from.Item() || !QelPetLoot::IsLootItem(from.Item()->ItemId)) return false;
  // The loot slot is of use only with a familiar, so one must be worn before anything goes in.
  if (!QelPetLoot::FamiliarInPetSlot(Player())) return Refuse("Equip a familiar in the pet slot first.");
  return QueueUnlessBusy(from, {Pet});
}

bool QelItemService::TryUnequipPetToBag() {
  if (QelPetLoot::Item.IsEmpty()) return false;
  const int free = FindEmptyBagSlot();
  return free < 0 ? RefuseBagFull("unequip pet loot") : TryMovePetToBag(free);
}

bool QelItemService::TryMovePetToBag(int bagIndex) {
  const SlotRef to{Bag, bagIndex};
  // If the bag slot is occupied, its item would land in the familiar's slot, so it must be a loot
  // item too.
  if (!CanMove({Pet}, to) || (to.Item() && !QelPetLoot::IsLootItem(to.Item()->ItemId))) return false;
  return QueueUnlessBusy({Pet}, to);
}

// ---- Questions

int QelItemService::FindEmptyBagSlot(int skip) {
  // Searches the bag as the exchange presents it with its offers, not the bare inventory. The slot
  // passed as skip is never returned, and -1 means that there is no room.
  const auto bag = QelExchangeState::Current().BagWithOffers();
  for (int index = 0; index < std::ssize(bag); ++index)
    if (index != skip && bag[index].IsEmpty()) return index;
  return -1;
}

bool QelItemService::HasMagicBagFor(int mbagIndex) {
  // Places below MbagMax belong to the first magic bag, and those from MbagMax on to the second.
  return SlotRef{Costume, mbagIndex < QelInventoryLayout::MbagMax ? CospArrBag1 : CospArrBag2}.Item();
}

bool QelItemService::IsCospreItem(const QelItemResolved& item) {
  if (!item.Ok()) return false;
  // The tables' own marks decide first; the name is the last resort. Consumables have to be ruled
  // out in between, since some have a word from the list in their name.
  if (item.Basic->ByClass == KindCospre || item.Basic->ByAttachPoint > 99 || IsMagicBagItem(item)) return true;
  if (QelConsumables::IsUsableConsumable(item)) return false;  // "Fairy HP Potion"
  return ContainsAny(item.Basic->SzName, {"pathos", "valkyr", "walkr", "wing", "kanat", "fairy", "cospre", "costume"});
}

bool QelItemService::IsMagicBagItem(const QelItemResolved& item) {
  return item.Ok() && item.Basic->ByAttachPoint == kMagicBagAttach;
}

std::shared_ptr<Texture> QelItemService::Icon(uint32_t itemId) { return QelUiIcons::OfItem(itemId); }

void QelItemService::PlayInvSound(uint32_t itemId) {
  // Id 0 counts as coins too, and for coins no item is looked up.
  const bool coins = itemId == 0 || itemId == kCoinsItemId;
  QelAudioMgr::Ensure().PlayInventoryForItem(coins ? std::nullopt : QelItemDatabase::Resolve(itemId).Basic, coins);
}

void QelItemService::RefreshAppearance() {
  // Without a world there is no body to dress, and the call does nothing.
  if (auto* world = QelWorldBootstrap::Instance()) world->RefreshPlayerEquipment();
}
