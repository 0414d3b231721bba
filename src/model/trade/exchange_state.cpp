/*
 * Keeps the state of one exchange with another player: its phase, the partner, both sides' offers
 * and who has decided. An own offer waits in PendingAdd until it is accepted; then its goods leave
 * the purse or bag and are recorded in Mine. From there they can be put back, which has to happen
 * before Begin or Clear empties the list. Code that changes this state calls Changed afterwards.
 */
#include "model/trade/exchange_state.h"

#include "model/items/bag_ops.h"
#include "model/items/item_database.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"

namespace {

std::string ResolveName(int16_t socketId) {
  const auto* unit = QelTargetable::FindByServerId(socketId);
  // A partner who isn't in sight or has no name yet shows as "#17"; NamePartner can replace that
  // later.
  return unit && !unit->DisplayName.empty() ? unit->DisplayName : fmt::format("#{}", socketId);
}

void Add(std::vector<QelExchangeOffer>& offers, const QelExchangeOffer& offer) {
  // Gold is kept as one entry, so 500 and then 200 make 700. Items stay separate even with equal
  // ids, because each remembers its own place in the bag.
  const auto gold = std::ranges::find_if(offers, &QelExchangeOffer::IsGold);
  if (offer.IsGold() && gold != offers.end())
    gold->Count += offer.Count;
  else
    offers.push_back(offer);
}

QelItemData* BagSlot(const QelExchangeOffer& offer) {
  auto& bag = QelPlayerState::Current().Inventory;
  // GoldPos must lie past the end of the bag: that is how gold, and items that never left, are
  // kept out of PutBack.
  return offer.BagPos < bag.size() ? &bag[offer.BagPos] : nullptr;
}

void TakeFromPlayer(QelExchangeOffer& offer) {
  auto& player = QelPlayerState::Current();
  if (offer.IsGold()) {
    if (player.Gold >= offer.Count) player.ApplyGold(player.Gold - offer.Count);
    return;
  }
  QelItemData* slot = BagSlot(offer);
  if (!slot || slot->IsEmpty() || slot->ItemId != offer.ItemId) {
    offer.BagPos = QelExchangeOffer::GoldPos;  // nothing has left the bag, so nothing comes back
    return;
  }
  // Copied before TakeFrom changes the slot. Offering 3 of a stack of 10 stores the item with a
  // count of 3, and that same count is taken, so what returns equals what left.
  offer.Item = *slot;
  offer.Item.Count = wire::Nearest<int32_t>(offer.Count);
  BagOps::TakeFrom(*slot, offer.Item.Count);
  player.Changed();
}

// Works on the bag it is given, which lets callers try places out on a copy. The result is the
// place where the item landed, or none.
std::optional<size_t> PutBack(std::span<QelItemData> bag, const QelExchangeOffer& offer) {
  if (!BagSlot(offer)) return {};
  return BagOps::PutBack(bag, offer.BagPos, offer.Item, QelItemDatabase::Resolve(offer.ItemId).IsStackable());
}

}  // namespace

QelExchangeState& QelExchangeState::Current() {
  static QelExchangeState state;
  return state;
}

void QelExchangeState::Begin(QelExchangePhase phase, int16_t partnerSid, const std::string& partnerName) {
  // Goods in Mine are not given back here; a caller who wants them back runs RestoreMineToPlayer
  // first.
  PendingAdd.Drop();
  Mine.clear();
  Theirs.clear();
  Phase = phase;
  PartnerSid = partnerSid;
  PartnerName = partnerName;
  IDecided = TheyDecided = false;
  Changed();
}

void QelExchangeState::BeginOutgoing(int16_t partnerSid, const std::string& partnerName) {
  Begin(QelExchangePhase::Asking, partnerSid, partnerName);
}

void QelExchangeState::MarkAsked() {
  Phase = QelExchangePhase::WaitingReply;
  Changed();
}

void QelExchangeState::BeginIncoming(int16_t partnerSid) {
  // Both checks need the old phase, which Begin overwrites.
  if (Phase == QelExchangePhase::WaitingReply) Replaced.Begin();
  if (Phase == QelExchangePhase::Trading) RestoreMineToPlayer();  // it is over, or nobody could ask
  Begin(QelExchangePhase::IncomingInvite, partnerSid, ResolveName(partnerSid));
  // Comes last, when the phase and the partner's name are already in place.
  InvitePrompt();
}

void QelExchangeState::EnterTrading() {
  Ending.Drop();
  EndedByBoth.Forget();
  Phase = QelExchangePhase::Trading;
  IDecided = TheyDecided = false;
  Changed();
}

void QelExchangeState::NamePartner() {
  const auto* unit = QelTargetable::FindByServerId(PartnerSid);
  // Leaves without Changed when there is nothing new, so it can be called repeatedly.
  if (!unit || unit->DisplayName.empty() || unit->DisplayName == PartnerName) return;
  PartnerName = unit->DisplayName;
  Changed();
}

void QelExchangeState::AcceptPending() {
  auto offer = PendingAdd.Take();
  if (!offer) return;
  // Must come before Add, which stores a copy: this fills in the item and may change its bag
  // position.
  TakeFromPlayer(*offer);
  Add(Mine, *offer);
  Changed();
}

void QelExchangeState::AddTheirs(const QelItemData& item) {
  constexpr size_t kMostOffers = 256;
  // Once 256 entries are reached, further offers are dropped, gold included.
  if (Phase != QelExchangePhase::Trading || Theirs.size() >= kMostOffers) return;
  Add(Theirs, {.ItemId = item.ItemId, .Count = wire::Nearest<uint32_t>(item.Count), .Item = item});
  Changed();
}

void QelExchangeState::MarkIDecided() {
  IDecided = true;
  Changed();
}

void QelExchangeState::MarkTheyDecided() {
  TheyDecided = true;
  Changed();
}

void QelExchangeState::RestoreMineToPlayer() {
  auto& player = QelPlayerState::Current();
  if (const auto gold = std::ranges::find_if(Mine, &QelExchangeOffer::IsGold); gold != Mine.end())
    player.ApplyGold(player.Gold + gold->Count);
  // Reads Mine, so the list is emptied only afterwards; a second call then finds nothing to give
  // back.
  player.Inventory = BagWithOffers();
  Mine.clear();
  player.Changed();
}

std::array<QelItemData, QelInventoryLayout::HaveMax> QelExchangeState::BagWithOffers() const {
  // A copy, so the player's bag stays as it is. Offers are placed one after another, each into the
  // bag as the earlier ones left it.
  auto bag = QelPlayerState::Current().Inventory;
  for (const QelExchangeOffer& offer : Mine) PutBack(bag, offer);
  return bag;
}

bool QelExchangeState::IsBeingOffered(int bagIndex) const {
  // While the outcome of an offer is in doubt, every slot counts as offered; otherwise just the
  // slot of the one under way.
  return PendingAdd.InDoubt() || (PendingAdd.Busy() && PendingAdd.Peek()->BagPos == bagIndex);
}

void QelExchangeState::BagArranged() {
  // After a rearrangement an offer's old slot may hold something else. Returning all offers to a
  // copy finds each one a new place, which is remembered for the real return; without one the old
  // position stays.
  auto bag = QelPlayerState::Current().Inventory;
  for (QelExchangeOffer& offer : Mine)
    if (const auto place = PutBack(bag, offer)) offer.BagPos = uint8_t(*place);
}

void QelExchangeState::Clear() { Begin(QelExchangePhase::None, QelSocketId::None, ""); }

void QelExchangeState::Receive(uint8_t bagPos, const QelItemData& item) {
  auto& bag = QelPlayerState::Current().Inventory;
  if (bagPos >= bag.size() || item.IsEmpty() || item.ItemId == QelExchangeOffer::GoldItemId) return;
  QelItemData& slot = bag[bagPos];
  // A slot that holds a different item is never overwritten.
  if (!slot.IsEmpty() && slot.ItemId != item.ItemId) return;
  // Added in 64 bits so that two large counts can't overflow. It must be worked out before an
  // empty slot takes over the item and its count, or that count would be added twice.
  const int64_t count = int64_t{slot.IsEmpty() ? 0 : slot.Count} + item.Count;
  if (slot.IsEmpty()) slot = item;
  // 7 and 5 make 12, and a sum of 0 is raised to 1.
  slot.Count = std::max(wire::Nearest<int32_t>(count), 1);
}
