#include "model/trade/exchange_state.h"

#include "model/units/player_state.h"
#include "model/units/targetable.h"

namespace {

std::string ResolveName(int16_t socketId) {
  const auto* unit = QelTargetable::FindByServerId(socketId);
  return unit && !unit->DisplayName.empty() ? unit->DisplayName : fmt::format("#{}", socketId);
}

void Add(std::vector<QelExchangeOffer>& offers, const QelExchangeOffer& offer) {
  const auto gold = std::ranges::find_if(offers, &QelExchangeOffer::IsGold);
  if (offer.IsGold() && gold != offers.end())
    gold->Count += offer.Count;
  else
    offers.push_back(offer);
}

QelItemData* BagSlot(const QelExchangeOffer& offer) {
  auto& bag = QelPlayerState::Current().Inventory;
  return offer.BagPos < bag.size() ? &bag[offer.BagPos] : nullptr;
}

void TakeFromPlayer(QelExchangeOffer& offer) {
  auto& player = QelPlayerState::Current();
  if (offer.IsGold()) {
    if (player.Gold >= offer.Count) player.ApplyGold(player.Gold - offer.Count);
    return;
  }
  QelItemData* slot = BagSlot(offer);
  if (!slot || slot->IsEmpty() || slot->ItemId != offer.ItemId) return;
  offer.Taken = *slot;
  if (slot->Count > static_cast<int64_t>(offer.Count))
    slot->Count -= static_cast<int32_t>(offer.Count);
  else
    *slot = {};
  player.Changed();
}

void GiveBack(const QelExchangeOffer& offer) {
  constexpr int64_t kFullStack = 32767;
  QelItemData* slot = BagSlot(offer);
  if (!slot || offer.Taken.IsEmpty()) return;
  if (!slot->IsEmpty() && slot->ItemId != offer.ItemId) return;  // something else lies there now
  const int64_t left = slot->IsEmpty() ? 0 : slot->Count, most = std::max<int64_t>(kFullStack, offer.Taken.Count);
  if (slot->IsEmpty()) *slot = offer.Taken;
  slot->Count = static_cast<int32_t>(std::clamp<int64_t>(left + offer.Count, 1, most));
}

}  // namespace

QelExchangeState& QelExchangeState::Current() {
  static QelExchangeState state;
  return state;
}

void QelExchangeState::Begin(QelExchangePhase phase, int16_t partnerSid, const std::string& partnerName) {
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
  if (Phase == QelExchangePhase::WaitingReply) Replaced.Begin();
  if (Phase == QelExchangePhase::Trading) RestoreMineToPlayer();  // it is over, or nobody could ask
  Begin(QelExchangePhase::IncomingInvite, partnerSid, ResolveName(partnerSid));
  InvitePrompt();
}

void QelExchangeState::EnterTrading() {
  Ending.Drop();
  EndedByBoth.Forget();
  Phase = QelExchangePhase::Trading;
  IDecided = TheyDecided = false;
  Changed();
}

void QelExchangeState::SetPartnerName(const std::string& name) {
  if (name.empty()) return;
  PartnerName = name;
  Changed();
}

void QelExchangeState::AcceptPending() {
  auto offer = PendingAdd.Take();
  if (!offer) return;
  TakeFromPlayer(*offer);
  Add(Mine, *offer);
  Changed();
}

void QelExchangeState::AddTheirs(uint32_t itemId, uint32_t count, uint16_t durability) {
  constexpr size_t kMostOffers = 256;
  if (Phase != QelExchangePhase::Trading || Theirs.size() >= kMostOffers) return;
  Add(Theirs, {.ItemId = itemId, .Count = count, .Durability = durability});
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
  for (auto offer = Mine.rbegin(); offer != Mine.rend(); ++offer) {  // a stack offered in parts grows back as it shrank
    if (offer->IsGold())
      player.ApplyGold(player.Gold + offer->Count);
    else
      GiveBack(*offer);
  }
  player.Changed();
}

void QelExchangeState::Clear() { Begin(QelExchangePhase::None, QelSocketId::None, ""); }

void QelExchangeState::Receive(uint8_t bagPos, const QelItemData& item) {
  auto& bag = QelPlayerState::Current().Inventory;
  if (bagPos >= bag.size() || item.IsEmpty() || item.ItemId == QelExchangeOffer::GoldItemId) return;
  QelItemData& slot = bag[bagPos];
  if (!slot.IsEmpty() && slot.ItemId != item.ItemId) return;
  const int64_t count = int64_t{slot.IsEmpty() ? 0 : slot.Count} + item.Count;
  if (slot.IsEmpty()) slot = item;
  slot.Count = std::max(wire::Nearest<int32_t>(count), 1);
}
