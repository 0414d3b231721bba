// PazarKurUI: the bag and the stall side by side on the exported layout of QelSlavePazarHud, which has the slots.
//
//   + PazarKurUI InventoryParent=/SlavePazar/Bag MarketParent=/SlavePazar/Stall slotOrginal=/SlavePazar/PazarItem
#pragma once
#include "engine/ui/controls.h"
#include "engine/ui/input_field.h"
#include "ui/screens/own_stall/selling_stall.h"

class PazarItem;
class PazarItems;

class PazarKurUI : public Component {
 public:
  Ref<Node> InventoryParent, MarketParent;
  Ref<PazarItems> pazardakiItemler;
  Ref<Button> pazariAc;
  Ref<Node> slotOrginal;
  Ref<Node> hata, OneSlaveMerchantOneMeter, AlreadySlaveMerchant, magicAnvil;  // panels that are only hidden

  void refresh();
  void BeginPlace(PazarItem&);
  void OnPriceOk();
  void OnAmountOk();
  void PazariAcClicked();
  void CloseMySlaveMerchant();
  void TeleportToMySlaveMerchant();
  void DoNothing() {}

  void Enabled();
  static void Fields(FieldList&);

 private:
  void RebuildInventory(const SellingStall&);
  void RebuildMarket(const SellingStall&);
  void Ask(Node& panel, InputField* field, std::string_view preset, void (PazarKurUI::*onOk)());
  void DropPlacing();
  void SendPendingAdd();

  std::vector<Ref<Node>> _invSpawned, _marketSpawned;
  Ref<PazarItem> _placing;
  Ref<Node> _question;  // the panel that is up
  SellingStall::Placing _pending;
};
