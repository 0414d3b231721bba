// What the player asks of the server in a trade with another player. Each does nothing in a phase where it has no
// place.
//
//   QelExchangeActions::RequestTargetOrSelected();
//   QelExchangeActions::OfferGold(1500);
#pragma once

struct QelItemData;

namespace QelExchangeActions {

void RequestTargetOrSelected();
void Withdraw();
void GoOn();  // every frame: what had to wait until the server has ended a trade
void AnswerInvite(bool accept);

bool IsOfferOpen();                                           // the trade runs, and the player has not decided
bool TryOfferFromBag(int bagIndex, const QelItemData& item);  // asks how many of a stack; false when refused
void OfferGold(uint32_t amount);
void SendOffer(uint8_t bagPos, uint32_t itemId, uint32_t count);

}  // namespace QelExchangeActions
