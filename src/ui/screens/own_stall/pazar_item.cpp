/*
 * Fills and wires the entries of the two lists, bag and stall. Each entry offers one move in two
 * ways, by the button of its tooltip or by a drag onto the other list. An entry of the bag hands
 * itself to PazarKurUI, which asks for price and amount, while one on the stall sends a cancel
 * request straight to QelSlavePazarHud. PazarItems only sums up what is on the stall.
 */
#include "ui/screens/own_stall/pazar_item.h"

#include "engine/assets/fields.h"
#include "kit/amount_text.h"
#include "ui/core/kit/find_element.h"
#include "ui/screens/market/pazar_slot_drag.h"
#include "ui/screens/market/pazar_tool_tip_hud.h"
#include "ui/screens/market/pazar_util.h"
#include "ui/screens/market/slave_pazar_hud.h"
#include "ui/screens/own_stall/pazar_kur_ui.h"

namespace {

struct Entry {
  uint32_t itemId = 0;
  int32_t count = 0;
  uint32_t price = 0;
  const char* action = "";
  Ref<Node> otherList;
};

template <class T>
void WireEntry(T& component, const Entry& entry, void (T::*move)()) {
  const auto button = QelmPazarUtil::SlotButton(component.node());
  if (!button) return;
  // The lists are rebuilt often, and a tooltip or drag can outlast its entry. The Ref then tests
  // false and the move is dropped.
  const auto act = [self = Ref(component), move] {
    if (self) (*self.*move)();
  };
  OnClick(button->node(), component,
          [=] { QelPazarToolTipHud::Show(entry.itemId, entry.price, entry.count, entry.action, act); });
  button->node().template Need<QelPazarSlotDrag>().Setup(entry.itemId, [=](PointerEvent& drop) {
    // A drop anywhere but on the other list does nothing.
    if (QelPazarSlotDrag::IsOver(entry.otherList, drop)) act();
  });
}

}  // namespace

void PazarItem::Fields(FieldList& f) {
  f("pazaraKoyPanel", &PazarItem::pazaraKoyPanel)("pazaraKoyAmontPanel", &PazarItem::pazaraKoyAmontPanel);
  f("pazarKoyButton", &PazarItem::pazarKoyButton)("pazardakiItemOrginal", &PazarItem::pazardakiItemOrginal);
  f("pazarFiyat", &PazarItem::pazarFiyat)("amontText", &PazarItem::amontText);
  f.Call<&PazarItem::toPazar>("toPazar").Call<&PazarItem::pazaraKoy>("pazaraKoy");
}

// Fills only the parts that are still unset, so a copied entry keeps its own panels and fields and
// borrows the template's for the rest.
void PazarItem::TakeMissingFrom(const PazarItem& original) {
  for (auto part : {&PazarItem::pazaraKoyPanel, &PazarItem::pazaraKoyAmontPanel, &PazarItem::pazarKoyButton,
                    &PazarItem::pazardakiItemOrginal})
    if (!(this->*part)) this->*part = original.*part;
  if (!pazarFiyat) pazarFiyat = original.pazarFiyat;
  if (!amontText) amontText = original.amontText;
}

void PazarItem::Init(PazarKurUI& owner, int bagSlot, const QelItemData& stack) {
  _owner = owner;
  bagIndex = bagSlot;
  item = stack;
  // A count of 0 is treated as a single item, so at least one can be offered.
  item.Count = std::max(item.Count, 1);
  QelmPazarUtil::FillSlotVisual(node(), item.ItemId, StackSize(item.Count));
  const Entry entry{
      .itemId = item.ItemId, .count = item.Count, .action = "Pazara Koy", .otherList = owner.MarketParent};
  WireEntry(*this, entry, &PazarItem::toPazar);
}

// Falls back on the nearest PazarKurUI above the node for an entry that Init never gave an owner.
Ref<PazarKurUI> PazarItem::Owner() const { return _owner ? _owner : node().Above<PazarKurUI>(); }

void PazarItem::toPazar() {
  if (auto owner = Owner()) owner->BeginPlace(*this);
}

void PazarItem::pazaraKoy() {
  if (auto owner = Owner()) owner->OnPriceOk();
}

void PazardakiItem::Fields(FieldList& f) { f.Call<&PazardakiItem::geriCek>("geriCek"); }

void PazardakiItem::Init(PazarKurUI& owner, int merchSlot, const SellingStall::MerchSlot& slot) {
  // The index is the stall slot, which geriCek later sends to the server.
  pazarItemi = {.index = merchSlot, .fiyat = slot.Price, .amont = slot.Count};
  QelmPazarUtil::FillSlotVisual(node(), slot.ItemId, Grouped(slot.Price));
  const Entry entry{.itemId = slot.ItemId,
                    .count = slot.Count,
                    .price = slot.Price,
                    .action = "Geri Çek",
                    .otherList = owner.InventoryParent};
  WireEntry(*this, entry, &PazardakiItem::geriCek);
}

void PazardakiItem::geriCek() {
  // The entry stays where it is for now; the slot is emptied only when the server agrees.
  if (auto* stall = QelSlavePazarHud::Instance()) stall->RequestCancel(uint8_t(pazarItemi.index));
}

void PazarItems::Add(const PazarItemi& item) {
  items.push_back(item);
  // Adds the price of one unit whatever the amount: ten at 500 each and one at 300 give 800.
  totalFiyat += item.fiyat;
}

void PazarItems::Clear() {
  items.clear();
  totalFiyat = 0;
}
