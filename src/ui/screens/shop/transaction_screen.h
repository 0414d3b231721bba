// QelTransactionScreen: the shop of an NPC on the HUD's own layout, and its repairs. For repairs it stays hidden: the
// inventory hands it the items that the player taps.
//
//   shop->Open(sellingGroup, npcSid, true);
//   if (shop->IsRepairMode()) shop->TryRepairFromBag(slot, item);
#pragma once
#include "kit/singleton.h"
#include "ui/core/kit/layout_screen.h"
#include "ui/screens/shop/repair_order.h"
#include "ui/screens/shop/repair_quotes.h"
#include "ui/screens/shop/shop_window.h"

struct BagPick;

class QelTransactionScreen : public ShopWindow, public Singleton<QelTransactionScreen> {
 public:
  using Base = ShopWindow;
  QelTransactionScreen() : ShopWindow({.tipOnHover = true}) {}

  void Bind(const QelUifBuilder::BuildResult& index);
  void Open(uint32_t sellingGroup, int16_t npcSid, bool repair);
  void Hide();

  bool TrySellFromBag(int bag, const QelItemData& item);
  void OnTradeResult(const QelItemTradeResultPacket& result);

  bool IsRepairMode() const { return _repair; }
  bool TryRepairFromBag(int bag, const QelItemData& item) { return PromptRepair({RepairOrder::InBag, bag, item}); }
  bool TryRepairFromEquip(int slot, const QelItemData& item) { return PromptRepair({RepairOrder::Worn, slot, item}); }
  void ConfirmRepair(const RepairOrder& order);
  void ApplyRepairResult(bool done);

  void Created();

 private:
  Node* Root() const override { return _window.Root(); }
  void BeginBuy(Ware ware, int preferredBag) override;
  void BeginSell(int bag) override;

  void WireSlots(Node& root);
  void Turn(int by);
  void Refresh();
  void RefreshSlots(Node& root);
  void SendBuy(Ware ware, int preferredBag, int count);
  void SendSell(const BagPick& pick, int wanted);
  void ApplySuccess(const QelItemTradeResultPacket& result);
  void ReportFailure(uint8_t code);
  bool PromptRepair(const RepairOrder& order);

  LayoutScreen _window;
  uint32_t _sellingGroup = 0;
  int16_t _npcSid = 0;
  bool _repair = false;
  RepairQuotes _repairQuotes;
  InFlight<RepairOrder> _repairing;  // goes on when the player leaves: the item is repaired all the same
};
