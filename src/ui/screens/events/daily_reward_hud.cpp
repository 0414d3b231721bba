/*
 * Shows the calendar of daily rewards, lets the player claim a day or buy back a missed one, then
 * shows the gain in a small second window. Opening asks the server for the days; the answer
 * arrives in OnPacket, which keeps it in _days and has Fill lay out the grid. The buttons of a day
 * lead to Claim, directly or after a question, and _claim holds the day until OnClaimAnswer takes
 * it out. What a claim brought is looked up in the stored _days.
 */
#include "ui/screens/events/daily_reward_hud.h"

#include "engine/platform/prefs.h"
#include "items/service/item_service.h"
#include "kit/amount_text.h"
#include "model/chat/msg_bus.h"
#include "model/items/item_database.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/core/kit/text_look.h"
#include "ui/core/question.h"
#include "ui/core/ui_icons.h"
#include "ui/screens/market/pazar_util.h"

namespace {

using Day = QelDailyRewardDay;
using QelmPazarUtil::PriceText;

constexpr std::string_view PrefsHideGain = "QelDailyReward.HideGainPopup";
constexpr uint8_t kClaimed = 1;

constexpr float kWidth = 960, kHeight = 580, kGridHeight = 528;
constexpr int kColumns = 7;
// The pitch is 936 / 7 = 133.7 and a cell is 127.7 wide. Fill starts at x = 15, so the last cell
// ends at 15 + 936 - 6 = 945 and leaves 15 on the right as well.
constexpr float kColumnPitch = (kWidth - 24) / kColumns, kCellWidth = kColumnPitch - 6;
constexpr float kSmallestSlot = 40, kLargestSlot = 50;

constexpr Color kExpected{0.62f, 0.58f, 0.5f}, kReceive{0.55f, 0.86f, 0.42f};
constexpr Color kMissed{0.78f, 0.38f, 0.28f}, kCheckGreen{0.35f, 0.92f, 0.32f}, kMarkRed{0.95f, 0.28f, 0.22f};
constexpr Color kDimIcon{0.45f, 0.45f, 0.45f};

constexpr Look kClaimButton = look::Framed({0.16f, 0.22f, 0.12f}, look::Bold(12, kReceive));

// The code decides which detail counts: 2 and 3 read the byte, 4 to 7 the 32-bit number. Code 2
// with a byte of 60 gives "Required level: 60"; a code not listed gets the general text.
std::string RefusalText(const QelDailyRewardView& answer) {
  switch (answer.ClaimResult) {
    case 2: return fmt::format("Required level: {}", answer.ClaimDetailByte);
    case 3: return fmt::format("Required rebirth level: {}", answer.ClaimDetailByte);
    case 4: return fmt::format("Required NP: {}", Grouped(answer.ClaimDetailU32));
    case 5:
    case 6:
    case 7: return fmt::format("Insufficient funds ({}).", Grouped(answer.ClaimDetailU32));
    default: return "Daily reward failed.";
  }
}

void AskForDays() {
  if (auto* game = GameClient(Gate::Connected)) game->SendDailyRewardOpen();
}

struct Reward {
  uint32_t itemId = 0;
  uint32_t count = 0;
  bool premium = false;
};

// Its labels are smaller than the rules for fonts would let them be.
void AddReward(const Panel& cell, float x, float size, const Reward& reward, bool past) {
  // An id of 0 means no reward. The caller sets x, so the other slot keeps its place.
  if (reward.itemId == 0) return;
  const Panel slot = cell.AddBox("Slot", At(x, 24, size, size), look::kSlot);
  TexImage& icon = slot.AddImage("Icon", Stretched(4, 4, 4, 4));
  QelUiIcons::Put(icon, QelItemService::Icon(reward.itemId));
  icon.color = past ? kDimIcon : kWhite;
  if (reward.premium)
    slot.AddLabel("Premium", At(0, 0, size, 12), "Premium", look::Bold(9, look::kGold)).managed = false;
  if (reward.count <= 1) return;
  const Look corner = look::Bold(13, kWhite, Align::LowerRight);
  slot.AddLabel("Count", Stretched(2, 0, 3, 1), Grouped(reward.count), corner).managed = false;
}

}  // namespace

// ---- The gain

DailyRewardGain::DailyRewardGain()
    : CodeWindow({.name = "DailyRewardGain", .place = Centred(380, 150), .layer = {.order = 900}, .inHud = true}) {}

void DailyRewardGain::Build(Panel window) {
  window.AddLabel("Title", At(0, 8, 380, 22), "Reward", look::Bold(15, kWhite));
  window.AddButton("GainClose", At(346, 4, 30, 30), "", look::kClose, [this] { Close(); });
  const Panel box = window.AddBox("Box", At(16, 34, 348, 58), look::kList);
  _icon = box.AddImage("Icon", At(6, 6, 46, 46));
  _name = box.AddLabel("Name", At(58, 4, 280, 24), "", look::Bold(13, kWhite, Align::Left));
  box.AddBox("Line", At(58, 28, 280, 1), {.color = {0.35f, 0.32f, 0.28f, 0.8f}});
  _count = box.AddLabel("Count", At(58, 30, 280, 22), "", look::Bold(14, kWhite));
  window.AddCheckbox("DontShow", At(16, 102, 30, 30), [](bool on) {
    // Stored as 1 or 0 and saved at once; Show reads the key before it opens the window.
    Prefs::SetInt(PrefsHideGain, on);
    Prefs::Save();
  });
  window.AddLabel("Caption", At(54, 106, 120, 22), "Dont show", look::Bold(12, kWhite, Align::Left));
}

void DailyRewardGain::Show(uint32_t itemId, uint32_t count) {
  // Tested from left to right, so Open is reached only for a non-zero item the player wants to
  // see. It must come before the lines below, which fill the icon and labels that Build creates.
  if (Prefs::Int(PrefsHideGain) != 0 || itemId == 0 || !Open()) return;
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  QelUiIcons::Put(*_icon, QelItemService::Icon(itemId));
  _name->Set(item.Ok() ? item.DisplayName() : fmt::format("Item {}", itemId));
  _count->Set(Grouped(std::max(count, 1u)));
}

// ---- The calendar

QelDailyRewardHud::QelDailyRewardHud()
    : CodeWindow({.name = "DailyReward",
                  .place = Centred(kWidth, kHeight),
                  .layer = {.order = 280},
                  .frame = look::kWindow,
                  .inHud = true}) {}

void QelDailyRewardHud::Created() {
  _gain = node().Need<DailyRewardGain>();
  // Listens from creation on, not from opening, so answers still get through while the window is
  // closed.
  GameEvents().OnDailyReward.Set(*this, &QelDailyRewardHud::OnPacket);
}

void QelDailyRewardHud::Hide() {
  auto* hud = Instance();
  if (!hud) return;
  hud->Close();
  if (hud->_gain) hud->_gain->Close();
}

void QelDailyRewardHud::Build(Panel window) {
  window.AddLabel("Title", At(80, 12, 800, 28), "Daily Reward", look::Bold(18, look::kGold));
  // Hide rather than Close, so that the gain goes too.
  window.AddButton("Close", At(916, 6, 36, 36), "", look::kClose, Hide);
  _grid = window.AddGroup("Grid", At(0, 44, kWidth, kGridHeight));
  _notePlate = window.AddBox("Note", At(290, 248, 380, 50), look::kTip).node();
  _note = Panel(*_notePlate, *this).AddLabel("Text", Stretched(), "", look::Bold(15, look::kTextColor));
}

void QelDailyRewardHud::Opened() {
  ShowNote("Loading...");
  AskForDays();
}

// It lies over the days of the last list.
void QelDailyRewardHud::ShowNote(std::string_view text) {
  _notePlate->SetActive(!text.empty());
  _note->Set(text);
}

void QelDailyRewardHud::Fill() {
  ShowNote(_days.empty() ? "No daily reward." : "");
  // Rounds up to whole rows, at least one, so that an empty list doesn't divide by zero below. 30
  // days give (30 + 6) / 7 = 5 rows, a pitch of 520 / 5 = 104 and cells 98 high.
  const int rows = std::max((int(_days.size()) + kColumns - 1) / kColumns, 1);
  const float pitch = (kGridHeight - 8) / float(rows);
  _grid.Fill(_days, "", [&](const Panel& grid, const Day& day, int i) {
    const Place place =
        At(float(i % kColumns) * kColumnPitch + 15, float(i / kColumns) * pitch + 4, kCellWidth, pitch - 6);
    // A DayIndex of 0 falls back on the place in the list, counted from 1. This number is shown
    // and also sent with a claim.
    AddDay(grid.AddBox("Day", place, look::kList), day, day.DayIndex != 0 ? day.DayIndex : uint8_t(i + 1));
  });
}

void QelDailyRewardHud::AddDay(const Panel& cell, const Day& day, uint8_t number) {
  const bool received = day.DayState == Day::Received;
  const bool missed = day.DayState == Day::Missed;
  cell.AddLabel("Number", At(2, 4, kCellWidth - 4, 16), fmt::format("Day {}", number), look::Bold(12, look::kGold));
  const float height = cell.node().rect->Size().y;
  // Four rows make cells 124 high, where 52 is cut to 50; five rows make them 98 high, where 26 is
  // raised to 40.
  const float slot = std::clamp(height - 72, kSmallestSlot, kLargestSlot);
  AddReward(cell, 18, slot, {.itemId = day.ItemA, .count = day.CountA}, received || missed);
  AddReward(cell, 22 + slot, slot, {.itemId = day.ItemB, .count = day.CountB, .premium = true}, received || missed);
  if (received) cell.AddLabel("Mark", At(2, 16, 18, 18), "✓", look::Bold(15, kCheckGreen));
  if (missed) cell.AddLabel("Mark", At(2, 16, 18, 18), "✕", look::Bold(15, kMarkRed));

  // 32 is the 24 above the slots plus 8 around the status. Five rows leave 98 - 40 - 32 = 26; four
  // leave 42, held to 38.
  const float roomBelowRewards = height - slot - 32;
  const Place status = Pinned({0.5f, 0}, {0, 4}, kCellWidth - 8, std::clamp(roomBelowRewards, 22.f, 38.f));
  // A missed day gets a button only if one of its two prices is set, and a state not tested here
  // reads as Expected. The recover handler copies the day, because OnPacket replaces _days.
  if (day.DayState == Day::Claimable)
    cell.AddButton("Receive", status, "Receive", kClaimButton, [this, number] { Claim(number); });
  else if (missed && (day.MissedPrice != 0 || day.PremiumMissedPrice != 0))
    cell.AddButton("Receive", status, "Recover", kClaimButton, [this, day, number] { AskToRecover(day, number); });
  else if (missed)
    cell.AddLabel("Status", status, "Missed", look::Bold(12, kMissed));
  else if (received)
    cell.AddLabel("Status", status, "Received", look::Bold(12, kReceive));
  else
    cell.AddLabel("Status", status, "Expected", look::Bold(12, kExpected));
}

// The calendar may move on before the answer, and with it the price.
void QelDailyRewardHud::AskToRecover(const Day& day, uint8_t number) {
  // The premium price is quoted only when MissedPrice is 0; each price has its own type.
  const std::string price = day.MissedPrice != 0 ? PriceText(day.MissedPrice, day.MissedPriceType)
                                                 : PriceText(day.PremiumMissedPrice, day.PremiumMissedPriceType);
  // The handler runs after this call has ended, so it holds a Ref it can test and its own copy of
  // the day. If _days no longer has an equal day by then, nothing is sent.
  QelQuestion::Ask(fmt::format("Recover day {} for {}?", number, price), [self = Ref(*this), day, number] {
    if (self && std::ranges::count(self->_days, day)) self->Claim(number);
  });
}

// One claim at a time: while _claim is busy, further taps do nothing. Receive and Recover both end
// here, and only the day's number is sent, no price.
void QelDailyRewardHud::Claim(uint8_t day) {
  auto* game = GameClient(Gate::Connected);
  if (!game || _claim.Busy()) return;
  _claim.Begin(day);
  game->SendDailyRewardClaim(day);
}

// ---- The server's answers

void QelDailyRewardHud::OnPacket(const QelDailyRewardView& view) {
  if (view.Claim) return OnClaimAnswer(view);
  if (view.StatusPush) {
    // The push itself fills nothing; it makes an open window ask for the list again.
    if (IsOpen()) AskForDays();
    return;
  }
  // Stored before both tests below, so a list that comes while the window is closed, or that is
  // marked Unknown, replaces the old days too.
  _days = view.Days;
  if (!IsOpen()) return;
  if (view.Unknown) return ShowNote("Reward list could not be read.");
  Fill();
}

void QelDailyRewardHud::OnClaimAnswer(const QelDailyRewardView& answer) {
  // Taken out before the result is looked at, so that a refusal ends the pending claim as well. A
  // refusal with no day pending gives no message.
  const auto day = _claim.Take();
  if (answer.ClaimResult != kClaimed) {
    if (day) QelMsgBus::System(RefusalText(answer));
    return;
  }
  // Only the calendar closes, and _days outlives it, so the gain can still be looked up there.
  Close();
  ShowGainPopupForDay(answer.ClaimDayIndex != 0 ? answer.ClaimDayIndex : day.value_or(0));
}

// Without a number, the last day that could be claimed is meant.
void QelDailyRewardHud::ShowGainPopupForDay(uint8_t number) {
  const Day* claimed = nullptr;
  for (const Day& day : _days) {
    // An equal DayIndex ends the search; claimable days replace one another until the list ends.
    if (day.DayIndex == number || (number == 0 && day.DayState == Day::Claimable)) claimed = &day;
    if (day.DayIndex == number) break;
  }
  if (claimed) _gain->Show(claimed->ItemA, claimed->CountA);
}
