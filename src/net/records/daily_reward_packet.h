#pragma once
#include "net/wire/byte_buffer.h"

struct QelDailyRewardDay {
  enum State : uint8_t { Upcoming, Received, Claimable, Missed };

  uint8_t DayIndex = 0;  // from 1
  uint8_t DayState = Upcoming;
  uint32_t ItemA = 0, CountA = 0;  // the day's reward
  uint32_t ItemB = 0, CountB = 0;  // the one for premium players
  uint8_t MissedPriceType = 0;     // what a missed one costs
  uint32_t MissedPrice = 0;
  uint8_t PremiumMissedPriceType = 0;
  uint32_t PremiumMissedPrice = 0;

  uint8_t Status() const { return DayState; }
  bool operator==(const QelDailyRewardDay&) const = default;
};

struct QelDailyRewardView {
  bool Claim = false;    // the answer to a claim
  bool Unknown = false;  // the message could not be read
  uint8_t ClaimResult = 0, ClaimDayIndex = 0, ClaimDetailByte = 0;
  uint32_t ClaimDetailU32 = 0;
  uint8_t CurrentDay = 0;   // to be claimed now; 0: none known
  bool StatusPush = false;  // ask for the calendar again
  std::vector<QelDailyRewardDay> Days;
};

// Reads the calendar of daily rewards, or what came of a claim, in today's layout or an older one.
namespace QelDailyRewardPacket {
std::optional<QelDailyRewardView> TryRead(const QelByteBuffer& body);
}
