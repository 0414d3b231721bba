// QelNpcTradingScreen: the shop of an NPC as the player usually sees it, on the exported layout.
//
//   shop->Open(sellingGroup, npcSid);
//   shop->SetSlotSellPrices(prices);
#pragma once
#include "kit/singleton.h"
#include "net/records/game_scope.h"
#include "ui/core/uif/uif_builder.h"
#include "ui/screens/shop/npc_trading_view.h"
#include "ui/screens/shop/shop_window.h"
#include "ui/screens/trade/bag_pick.h"

class QelNpcTradingScreen : public ShopWindow, public Singleton<QelNpcTradingScreen> {
 public:
  using Base = ShopWindow;
  QelNpcTradingScreen() : ShopWindow({.dragsAtOnce = true, .dropsThrough = true}) {}

  void Bind(const QelUifBuilder::BuildResult& index, Node& canvas);
  void Open(uint32_t sellingGroup, int16_t npcSid);
  void SetSlotSellPrices(std::span<const uint32_t> prices);  // of one piece: the worn items, then the bag
  void Hide();

  bool TrySellFromBag(int bag, const QelItemData& item);
  void OnTradeResult(const QelItemTradeResultPacket& result);
  int32_t QuoteSell(int bag, int count) const;

  void Created();

 private:
  struct Quote {
    uint32_t itemId = 0;  // what lay in the slot when the price came
    uint32_t price = 0;
  };

  Node* Root() const override { return _root.get(); }
  void BeginBuy(Ware ware, int preferredBag) override;
  void BeginSell(int bag) override;
  bool MayDrag(ShopSlot slot) const override;
  bool MarksBagSlots() const override { return _multiSell && _multiSell->IsOn(); }

  void WireSlots();
  void WireControls();
  void Wire(Ref<Node> within, std::string_view name, std::function<void()> action);
  void RefreshWares();
  void RefreshBag();
  void KeepQuotes(std::span<const uint32_t> bagPrices);
  int64_t ValueOf(std::span<const BagPick> picks) const;

  void ToggleMark(const BagPick& pick);
  void SellMarked();
  void ConfirmSale(const std::vector<BagPick>& picks);
  void Answer();
  void HideDialogs();

  int16_t ResolveNpc(int16_t given);
  void SendBuy(uint32_t itemId, int count, int preferredBag);
  void SendSell(std::span<const BagPick> picks);
  void ApplySuccess(const QelItemTradeResultPacket& result);

  Ref<Node> _root;
  NpcTradingView _view;
  Ref<Toggle> _multiSell;
  uint32_t _sellingGroup = 0;
  int16_t _npcSid = 0;
  std::array<Quote, BagSlots> _quotes;
  std::vector<BagPick> _multiSelected;  // in the order in which they were marked
  std::function<void()> _onOk;          // of the dialog that is open
};
