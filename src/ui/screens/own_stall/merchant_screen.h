// QelMerchantScreen: the window in which the player fills a selling stall from the bag and opens it.
//
//   QelMerchantScreen::Ensure().BeginOpen();      // it appears when the server agrees
#pragma once
#include "kit/singleton.h"
#include "ui/core/kit/slot_cell.h"
#include "ui/screens/own_stall/own_stall_window.h"
#include "ui/screens/own_stall/selling_stall.h"

class MerchantPriceDialog;

class QelMerchantScreen : public OwnStallWindow,
                          public SellingStall,
                          public SlotHost,
                          public Singleton<QelMerchantScreen> {
 public:
  using Base = OwnStallWindow;
  static constexpr int BagSlots = 28;

  QelMerchantScreen();
  static void ApplyVisualScale();

  bool TryAddFromBag(int bagIndex);  // false: the stall takes nothing now
  void RequestCloseLive();

  void OnTap(SlotCell&, PointerEvent&) override;
  void Destroyed();

 private:
  void Build(Panel window) override;
  void BuildControls(const Panel& window);
  void Dismiss() override { AskToCloseDraft(); }
  void Refresh();

  void ShowSetUp() override;
  void HideSetUp() override;
  void SlotsChanged() override { Refresh(); }
  void AddRefused() override;
  void Added(int slot) override;
  void WentLive() override;
  void Sold(uint32_t itemId, const std::string& buyer) override;

  void PromptAddFromBag(int bagIndex);
  bool AskCount(const Placing& wholeStack);
  void AskPrice(const Placing&);
  void SendAdd(Placing, uint32_t price);
  void CloseQuestions();
  void OnClickInsert();

  std::vector<Ref<Node>> _stallCells, _bagCells;
  Ref<Text> _gold, _slaveHint;
  Ref<InputField> _advert;
  Ref<Toggle> _slave;
  CurrencyToggles _currencies;
  Ref<MerchantPriceDialog> _priceDialog;
  bool _asksCount = false;  // the quantity popup is up for this window
  Countdown _opensSoon;     // after a tap on "Kur" while an item was still on its way
};
