/*
 * Shows the running offline stall as its title, remaining duration, twelve item cells and three
 * balances, and sends the request to close it. The contents are read from QelIngressState when the
 * window paints; no copy is kept here. Build makes the texts and cells and then subscribes to
 * SlaveChanged, which repaints an open window or hides it once the stall is offline. The close
 * button merely asks the server, so the window stays until that change arrives.
 */
#include "ui/screens/own_stall/slave_detail_hud.h"

#include "kit/amount_text.h"
#include "model/chat/msg_bus.h"
#include "net/game_client/game_client.h"
#include "net/records/ingress_state.h"
#include "net/session/net_session.h"
#include "ui/core/kit/text_look.h"
#include "ui/core/ui_slot_icon.h"

namespace {

constexpr uint8_t kBuys = 1;
// Fits the window width of 292: four columns end at 16 + 3 * 66 + 62 = 276, which leaves the same
// 16 on the right. The third row ends at 252, just above the money boxes at 258, so a change to
// count, pitch or size has to be checked against both.
constexpr SlotGrid kGrid{.prefix = "s", .count = 12, .columns = 4, .at = {16, 58}, .pitch = {66, 66}, .size = 62};

Text& AddMoneyBox(const Panel& window, std::string_view caption, float x) {
  constexpr Look kName{.color = kClear, .text = {0.95f, 0.78f, 0.35f, 1}, .size = 12};
  constexpr Look kAmount{.color = kClear, .text = {0.95f, 0.9f, 0.55f, 1}};
  const Panel box = window.AddBox(caption, At(x, 258, 80, 52), look::kList);
  box.AddLabel("Caption", At(2, 4, 76, 18), caption, kName);
  Text& value = box.AddLabel("Value", At(2, 22, 76, 26), "0", kAmount);
  value.smallest = 8;
  return value;
}

}  // namespace

// SlaveOnline is asked first because the type has no meaning here without a running stall. A type
// other than kBuys counts as selling.
OfflineStall RunningOfflineStall() {
  const QelIngressState& state = QelIngressState::Current();
  if (!state.SlaveOnline) return OfflineStall::None;
  return state.SlaveMerchantType == kBuys ? OfflineStall::Buying : OfflineStall::Selling;
}

QelSlaveDetailHud::QelSlaveDetailHud() : OwnStallWindow("SlaveDetail", Centred(292, 328)) {}

void QelSlaveDetailHud::Build(Panel window) {
  _title = window.AddLabel("Title", At(28, 8, 220, 20), "", look::Sized(look::kTitle, 13));
  window.AddButton("X", At(256, 5, 24, 24), "", look::kClose, [this] { Hide(); });
  _time = window.AddLabel("Time", At(16, 32, 160, 18), "", look::Sized(look::kLabel, 12));
  window.AddButton("Close", At(196, 30, 82, 22), "Close", look::Sized(look::kButton, 12), [this] { OnClose(); });
  AddSlots(window, kGrid, *this, 0);
  _cells = CellsOf(window, kGrid);
  _zb = AddMoneyBox(window, "ZB", 16);
  _gc = AddMoneyBox(window, "GC", 106);
  _vuvi = AddMoneyBox(window, "VUVI", 196);
  QelIngressState::Current().SlaveChanged.Set(*this, &QelSlaveDetailHud::OnSlaveChanged);
}

void QelSlaveDetailHud::Opened() {
  ApplyScale();
  Paint();
}

void QelSlaveDetailHud::Paint() {
  const QelIngressState& state = QelIngressState::Current();
  _title->Set(state.SlaveMerchantType == kBuys ? "Buying Slave Merchant" : "Selling Slave Merchant");
  _time->Set(FormatDuration(state.SlaveDuration));
  // Records are sorted into cells by their own slot number, not by their order in the list. Empty
  // ones and numbers from 12 up are dropped, and of two records for one slot the later wins. The
  // loop below then writes every cell, including those without a record.
  std::array<QelSlaveSlot, kGrid.count> shown;
  for (const QelSlaveSlot& slot : state.SlaveSlots)
    if (slot.Slot < shown.size() && slot.ItemId != 0) shown[slot.Slot] = slot;
  for (size_t i = 0; i < shown.size(); ++i) {
    QelUiSlotIcon::Set(*_cells[i], shown[i].ItemId);
    WriteSlotLabel(QelUiSlotIcon::EnsureCount(*_cells[i]), StackSize(shown[i].Count));
  }
  _zb->Set(Grouped(state.SlaveBalance));
  _gc->Set(Grouped(state.SlaveCash));
  _vuvi->Set(Grouped(state.SlaveGold));
}

void QelSlaveDetailHud::OnSlaveChanged() {
  if (!IsOpen()) return;
  if (QelIngressState::Current().SlaveOnline)
    Paint();
  else
    Hide();
}

void QelSlaveDetailHud::OnClose() {
  // Checked before the timer, so a tap without a connection gets its message and does not use up
  // the interval.
  auto* game = GameClient(Gate::Gameplay);
  if (!game) return QelMsgBus::System("Slave kapatılamadı.");
  if (!_closeRequests.Due(Clock::Real())) return;
  game->SendSlaveClose();
  QelMsgBus::System("Slave kapatılıyor.");
}

// The unit depends on the size: 48 gives 48 hours, while 5400 is taken as seconds and gives 1 hour
// 30 minutes. Leftover seconds are cut off, so 3659 reads as 1 hour.
std::string QelSlaveDetailHud::FormatDuration(uint32_t duration) {
  constexpr uint32_t kMostHours = 120;
  if (duration == 0) return "Time : 0";
  if (duration <= kMostHours) return fmt::format("Time : {} Hour(s)", duration);
  const uint32_t hours = duration / 3600;
  const uint32_t minutes = duration % 3600 / 60;
  if (hours == 0) return fmt::format("Time : {} Min", minutes);
  if (minutes == 0) return fmt::format("Time : {} Hour(s)", hours);
  return fmt::format("Time : {} Hour(s) {} Min", hours, minutes);
}
