// QelBuyingViewHud: another player's buying stall. The player sells by dragging an item onto the slot that wants it.
//
//   QelBuyingViewHud::Ensure().RequestOpen(ownerId);
#pragma once
#include "kit/singleton.h"
#include "net/records/in_flight.h"
#include "ui/screens/market/stall_window.h"

class QelBuyingViewHud : public StallWindow, public Singleton<QelBuyingViewHud> {
 public:
  using Base = StallWindow;
  QelBuyingViewHud() : StallWindow("BuyingView", 5030) {}

  static void ApplyVisualScale();

  void RequestOpen(int16_t sid);
  void Close(bool tellServer);
  void Hide() { Close(false); }
  void HandleMerchantGone(int16_t sid);

  void Created();

 private:
  void Build(Panel window) override;
  void Dismiss() override { Close(true); }
  void OnTap(SlotCell&, PointerEvent&) override;
  std::shared_ptr<Texture> IconOf(const SlotCell&) override;
  void OnLift(SlotCell&) override { HideTip(); }
  void OnPut(SlotCell& from, SlotCell* to) override;

  void HandleList(int16_t sid, const std::vector<QelMerchantListItem>& wanted);
  void Sell(int bagSlot, int wantedSlot, const QelMerchantListItem& shown, int count);
  void HandleSell(uint8_t result);

  int16_t _sid = 0;
  bool _listed = false;  // the slots show this stall, and not the one before
  InFlight<> _sale;
};
