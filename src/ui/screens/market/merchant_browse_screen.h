// QelMerchantBrowseScreen: another player's selling stall as a plain list. A tap on a line asks whether to buy all that
// it offers.
// It serves where the packs lack the layout that selects QelPazarGosterHud.
//
//   QelMerchantBrowseScreen::Ensure().RequestOpen(ownerId);
#pragma once
#include "kit/singleton.h"
#include "net/records/in_flight.h"
#include "net/records/merchant_records.h"
#include "ui/core/kit/code_window.h"
#include "ui/screens/market/stall_visit.h"

class QelMerchantBrowseScreen : public CodeWindow, public Singleton<QelMerchantBrowseScreen> {
 public:
  using Base = CodeWindow;
  QelMerchantBrowseScreen();

  void RequestOpen(int16_t merchantSid);
  void CloseLocal(bool sendCancel);
  void Hide() { CloseLocal(false); }
  void HandleMerchantGone(int16_t sid);

  void Created();

 private:
  using CodeWindow::Open;  // only with a stall to show
  struct BrowseSlot {
    QelMerchantListItem ware;
    Ref<Text> label;
    bool Filled() const { return ware.ItemId != 0 && ware.Count != 0; }
  };

  void Build(Panel window) override;
  void Dismiss() override { CloseLocal(true); }
  void HandleList(int16_t result, int16_t owner, const std::vector<QelMerchantListItem>& wares,
                  const std::string& busyName);
  void RefreshLabels();
  bool Sells(size_t slot) const;
  void OnClickBuy(size_t slot);
  void Buy(size_t slot);
  void HandleBuy(const QelMerchantBuyResult&);

  std::array<BrowseSlot, 12> _slots;
  int16_t _merchantSid = 0;
  int16_t _listedSid = 0;  // whose wares the lines show
  InFlight<int16_t> _list{StallVisit::kListTimeoutSec, StallVisit::kSilent};
  InFlight<> _purchase;
  Ref<Text> _title;
  Ref<Text> _status;
};
