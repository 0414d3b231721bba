// PazarGosterUI: the older layout of another player's selling stall, with a copy of a template for each ware and for
// each item of the bag. Its requests go through QelPazarGosterHud.
//
//   layout.Get<PazarGosterUI>()->Populate(wares);
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"
#include "net/records/merchant_records.h"

class SatisItem;

class PazarGosterUI : public Component {
 public:
  Ref<Node> InventoryParent;
  Ref<Node> MarketParent;
  Ref<Node> slotOrginal;       // the template of the bag's items
  Ref<Node> pazarItemOrginal;  // that of the wares
  Ref<Node> afkMerchantClose;

  void Populate(std::span<const QelMerchantListItem> items);
  void refresh();
  const QelMerchantListItem* TryGetItem(size_t slot) const;
  void HideExtraTips();
  void closeMerchant();
  void PMToSlaveMerchantOwner();

  // Layouts may name these two.
  void AmountGir(std::string) {}
  void buttonAyarla() {}

  void Enabled();
  static void Fields(FieldList&);

 private:
  void RebuildMarket();
  void RebuildInventory();
  void CopyTemplateRefs(SatisItem& copy) const;
  void CloseBuyDialog() const;

  std::array<QelMerchantListItem, 12> _items;
  std::vector<Ref<Node>> _marketSpawned;
  std::vector<Ref<Node>> _invSpawned;
};
