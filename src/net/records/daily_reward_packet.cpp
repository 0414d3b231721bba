/*
 * Turns one message about daily rewards into a view. The first byte picks the reader: a calendar,
 * the answer to a claim, or a status push. A calendar is tried in today's layout first and, if its
 * count is too high, again from the start in the old one, where days have no numbers or states of
 * their own. The readers advance through a shared buffer, so the order of their reads is the
 * layout.
 */
#include "net/records/daily_reward_packet.h"

namespace {

constexpr uint32_t kRandomItem = 900004000;  // the items that it may become follow
constexpr uint16_t kMostDays = 28, kMostOldDays = 31;
constexpr size_t kOldRecord = 48;

// One of a day's two rewards.
struct Reward {
  uint32_t item = 0, count = 0;
  uint8_t missedPriceType = 0;
  uint32_t missedPrice = 0;

  // A reward takes 4 + 4 + 4 + 6 + 1 + 4 = 23 bytes, which ReadDay checks for; with the day's
  // index and state before it, these are the 25 in ReadCalendar. A change here changes both.
  void Fields(QelRecordIo& io) {
    io(item);
    io.Skip(4);
    int32_t amount = 0;
    io(amount);
    count = wire::Nearest<uint32_t>(amount);
    io.Skip(6);
    io(missedPriceType, missedPrice);
  }
};

void SkipRandomGroup(QelByteBuffer& body, uint32_t itemId) {
  if (itemId == kRandomItem) body.Rows(body.Opt<uint16_t>(), 16, [&] { body.Skip(16); });
}

// False when the message ended before the premium reward.
bool ReadDay(QelByteBuffer& body, QelDailyRewardDay& day) {
  Reward reward;
  body.Fields(day.DayIndex, day.DayState, reward);
  day.ItemA = reward.item;
  day.CountA = reward.count;
  day.MissedPriceType = reward.missedPriceType;
  day.MissedPrice = reward.missedPrice;
  SkipRandomGroup(body, day.ItemA);
  // The cut-off day stays in the list with its first reward, and ReadCalendar stops there.
  if (!body.Has(23)) return false;
  body.Fields(reward);
  day.ItemB = reward.item;
  day.CountB = reward.count;
  day.PremiumMissedPriceType = reward.missedPriceType;
  day.PremiumMissedPrice = reward.missedPrice;
  SkipRandomGroup(body, day.ItemB);
  return true;
}

std::optional<QelDailyRewardView> ReadCalendar(QelByteBuffer& body) {
  if (!body.Has(2)) return {};
  const auto count = body.Get<uint16_t>();
  // This also tells the layouts apart: an old message's bytes 30 and 2, read as one count, exceed
  // 28 in either byte order.
  if (count > kMostDays) return {};
  QelDailyRewardView view;
  for (bool whole = true; whole && view.Days.size() < count && body.Has(25);) {
    whole = ReadDay(body, view.Days.emplace_back());
    const QelDailyRewardDay& day = view.Days.back();
    if (whole && day.DayState == QelDailyRewardDay::Claimable) view.CurrentDay = day.DayIndex;
  }
  const auto claimable = std::ranges::find(view.Days, QelDailyRewardDay::Claimable, &QelDailyRewardDay::DayState);
  // A claimable day that was cut off was passed over in the loop and is found here.
  if (view.CurrentDay == 0 && claimable != view.Days.end()) view.CurrentDay = claimable->DayIndex;
  return view;
}

QelDailyRewardView ReadClaim(QelByteBuffer& body) {
  QelDailyRewardView view;
  view.Claim = true;
  view.ClaimResult = body.Opt<uint8_t>();
  switch (view.ClaimResult) {
    case 1: view.ClaimDayIndex = body.Opt<uint8_t>(); break;
    case 2:
    case 3: view.ClaimDetailByte = body.Opt<uint8_t>(); break;
    case 4: view.ClaimDetailU32 = body.Opt<uint32_t>(); break;
    case 5:
    case 6:
    case 7:
      if (body.Has(5)) body.Fields(view.ClaimDetailByte, view.ClaimDetailU32);
  }
  return view;
}

QelDailyRewardView ReadStatus(QelByteBuffer& body) {
  QelDailyRewardView view;
  view.StatusPush = true;
  // Keys 2 and 4 have a value byte, others none: 2, 9, 4, 5 skips the 9 and sets day 5.
  while (body.Has(2)) {
    const auto key = body.Get<uint8_t>();
    if (key == 2) body.Skip(1);
    if (key == 4) view.CurrentDay = body.Get<uint8_t>();
  }
  return view;
}

std::optional<QelDailyRewardView> ReadOld(QelByteBuffer body) {
  if (!body.Has(3) || body.Get<uint8_t>() != 1) return {};
  const auto count = body.Get<uint8_t>(), current = body.Get<uint8_t>();
  if (count < 1 || count > kMostOldDays || !body.Has(kOldRecord * count)) return {};
  QelDailyRewardView view;
  // With 30 days and current at 2, days 1 and 2 are received and day 3 is claimable; at 30 all are
  // received, and 0 says so.
  view.CurrentDay = current < count ? current + 1 : 0;
  for (uint8_t i = 0; i < count; ++i) {
    QelDailyRewardDay& day = view.Days.emplace_back();
    day.DayIndex = i + 1;
    day.DayState = i < current    ? QelDailyRewardDay::Received
                   : i == current ? QelDailyRewardDay::Claimable
                                  : QelDailyRewardDay::Upcoming;
    body.Fields(day.ItemA, day.CountA);
    body.Skip(17);
    body.Fields(day.ItemB, day.CountB);
    body.Skip(17);
  }
  return view;
}

}  // namespace

std::optional<QelDailyRewardView> QelDailyRewardPacket::TryRead(const QelByteBuffer& body) {
  QelByteBuffer rest = body.CloneForPeek();
  switch (rest.Opt<uint8_t>()) {
    case 1:
      if (auto view = ReadCalendar(rest)) return view;
      return ReadOld(body.CloneForPeek());
    case 2: return ReadClaim(rest);
    case 3: return ReadStatus(rest);
  }
  return {};
}
