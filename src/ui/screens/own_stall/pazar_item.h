// The entries of the exported stall layout: an item of the bag, and one on the stall. A tap shows its tooltip, whose
// button moves it to the other list, as a drag does.
//
//   Copy(*slotOrginal, InventoryParent.get())->Need<PazarItem>().Init(*this, bagIndex, item);
#pragma once
#include "engine/scene/node.h"
#include "engine/ui/input_field.h"
#include "ui/screens/own_stall/selling_stall.h"

class PazarKurUI;

class PazarItem : public Component {
 public:
  Ref<Node> pazaraKoyPanel, pazaraKoyAmontPanel;  // ask for the price and the amount
  Ref<Node> pazarKoyButton;
  Ref<InputField> pazarFiyat, amontText;
  Ref<Node> pazardakiItemOrginal;  // the template of the stall's entries

  int bagIndex = 0;
  QelItemData item;

  void TakeMissingFrom(const PazarItem& original);
  void Init(PazarKurUI& owner, int bagSlot, const QelItemData& stack);
  void toPazar();
  void pazaraKoy();
  static void Fields(FieldList&);

 private:
  Ref<PazarKurUI> Owner() const;
  Ref<PazarKurUI> _owner;
};

struct PazarItemi {
  int32_t index = 0;  // stall slot
  int64_t fiyat = 0;
  int32_t amont = 0;
};

class PazardakiItem : public Component {
 public:
  PazarItemi pazarItemi;

  void Init(PazarKurUI& owner, int merchSlot, const SellingStall::MerchSlot&);
  void geriCek();
  static void Fields(FieldList&);
};

// What is on the stall, with the sum of the unit prices.
class PazarItems : public Component {
 public:
  std::vector<PazarItemi> items;
  int64_t totalFiyat = 0;

  void Add(const PazarItemi&);
  void Clear();
};
