// The player's trade with another player, from the first question to the end. What the player offers leaves the bag
// when the server accepts the offer, and comes back when the trade ends without an exchange. Until then nothing new
// gets its place.
#pragma once
#include "engine/scene/event.h"
#include "kit/engine.h"
#include "net/records/in_flight.h"
#include "net/records/inventory_layout.h"
#include "net/records/item_data.h"
#include "net/wire/socket_id.h"

// Asking: the player has chosen a partner, who is asked once the server has ended the last trade.
enum class QelExchangePhase : uint8_t { None, WaitingReply, IncomingInvite, Trading, Asking };

struct QelExchangeOffer {
  static constexpr uint32_t GoldItemId = kCoinsItemId;
  static constexpr uint8_t GoldPos = 255;

  uint8_t BagPos = GoldPos;  // where an own item lay
  uint32_t ItemId = 0;
  uint32_t Count = 1;     // of gold, the coins
  QelItemData Item = {};  // with this count

  bool IsGold() const { return ItemId == GoldItemId; }
};

struct QelExchangeState {
  static QelExchangeState& Current();

  Event<> Changed;
  Event<> InvitePrompt;  // somebody asks

  QelExchangePhase Phase = QelExchangePhase::None;
  int16_t PartnerSid = QelSocketId::None;
  std::string PartnerName;
  bool IDecided = false, TheyDecided = false;
  std::vector<QelExchangeOffer> Mine, Theirs;  // gold is one offer, however often some is added
  InFlight<QelExchangeOffer> PendingAdd;

  // The player's word that ends a trade. Until it is answered, what the server says is about that trade, and not about
  // the next one. A server that knows of no trade may not answer.
  static constexpr double kEndingSeconds = 5;
  InFlight<> Ending{kEndingSeconds, ""};
  // The player's own request, when another player's has taken its place. The server still refuses it.
  InFlight<> Replaced{kEndingSeconds, ""};
  // When both have ended a trade at the same time, the server may answer each of them to both. The second answer isn't
  // about the next request. It is on its way already: what comes later is.
  InFlight<> EndedByBoth{1, ""};

  bool IsActive() const { return Phase != QelExchangePhase::None; }

  void BeginOutgoing(int16_t partnerSid, const std::string& partnerName);
  void BeginIncoming(int16_t partnerSid);
  void MarkAsked();
  void EnterTrading();
  void NamePartner();    // who asks while the world is loading can't be seen yet
  void AcceptPending();  // the server has: out of the bag, into the own offers
  // Ignored until the trade runs: it is still of the last one.
  void AddTheirs(const QelItemData& item);
  void MarkIDecided();
  void MarkTheyDecided();
  void RestoreMineToPlayer();  // raises nothing here: Clear follows
  void Clear();
  // The bag as it would be if nothing came of the trade: whoever looks for a free slot looks here.
  std::array<QelItemData, QelInventoryLayout::HaveMax> BagWithOffers() const;
  bool IsBeingOffered(int bagIndex) const;  // the server hasn't answered yet, so nothing else may use that slot
  void BagArranged();                       // the offers' places are others now

  static void Receive(uint8_t bagPos, const QelItemData& item);  // into the player's bag; raises nothing

 private:
  void Begin(QelExchangePhase phase, int16_t partnerSid, const std::string& partnerName);
  EndsWith _connection{GameScope::Connection, [this] { Clear(); }};  // the next one brings the bag as it is
};
