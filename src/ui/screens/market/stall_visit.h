// What all windows for another player's stall check and say.
//
//   if (auto* game = StallVisit::Begin(sid)) game->SendMerchantItemList(sid);
#pragma once

class QelGameClient;

namespace StallVisit {

inline constexpr size_t kSlots = 12;
inline constexpr int16_t kListed = 1;  // results of a request for the list
inline constexpr int16_t kBusy = -7;
inline constexpr float kListTimeoutSec = 2.5f;

inline constexpr const char* kOpening = "Opening stall…";
inline constexpr const char* kEmpty = "Stall is empty or closed.";
inline constexpr const char* kSilent = "Stall is closed or not responding.";
inline constexpr const char* kGone = "Merchant closed.";

QelGameClient* Begin(int16_t sid);  // none when that stall can't be visited; the player is told why
void SendCancel();                  // tells the server that the visit is over
std::string RefusalText(int16_t result, const std::string& busyName);
void RefreshInventory();

}  // namespace StallVisit
