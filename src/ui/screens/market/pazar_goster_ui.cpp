/*
 * Fills the older stall window from the wares it is given and from the player's own bag. Populate
 * stores the wares in an array whose index is the stall slot, and refresh then destroys the
 * earlier copies and spawns new ones from the two templates. Each ware's row is told its slot, so
 * the index must stay the same from the list to the row. Closing and whispering go to
 * QelPazarGosterHud, which knows the merchant.
 */
#include "ui/screens/market/pazar_goster_ui.h"

#include "engine/assets/fields.h"
#include "kit/amount_text.h"
#include "model/units/player_state.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/optional_element.h"
#include "ui/screens/market/pazar_goster_hud.h"
#include "ui/screens/market/pazar_satin_al.h"
#include "ui/screens/market/pazar_tool_tip_hud.h"
#include "ui/screens/market/pazar_util.h"
#include "ui/screens/market/satis_item.h"

void PazarGosterUI::Fields(FieldList& f) {
  f("InventoryParent", &PazarGosterUI::InventoryParent)("MarketParent", &PazarGosterUI::MarketParent);
  f("slotOrginal", &PazarGosterUI::slotOrginal)("pazarItemOrginal", &PazarGosterUI::pazarItemOrginal);
  f("afkMerchantClose", &PazarGosterUI::afkMerchantClose);
  f.Call<&PazarGosterUI::closeMerchant>("closeMerchant");
  f.Call<&PazarGosterUI::PMToSlaveMerchantOwner>("PMToSlaveMerchantOwner");
  f.Call<&PazarGosterUI::AmountGir>("AmountGir");
  f.Call<&PazarGosterUI::buttonAyarla>("buttonAyarla");
}

void PazarGosterUI::Enabled() {
  constexpr float kScale = 0.5f;
  if (node().rect) node().rect->SetScale(Vec2(kScale));
  HideExtraTips();
  // The Ref is checked at the click, so a click that comes after this component is gone does
  // nothing.
  QelmPazarUtil::WireButton(node(), "PazarCancel", [screen = Ref(*this)] {
    if (screen) screen->closeMerchant();
  });
  if (const auto close = afkMerchantClose ? afkMerchantClose->Below<Button>() : nullptr)
    OnClick(close->node(), *this, &PazarGosterUI::closeMerchant);
}

void PazarGosterUI::HideExtraTips() {
  if (const auto tip = node().Find("PazarItemToolTip")) tip->SetActive(false);
  CloseBuyDialog();
  QelPazarToolTipHud::Hide();
}

void PazarGosterUI::CloseBuyDialog() const {
  if (const auto dialog = node().Get<PAZARSATINAL>()) dialog->CloseAll();
}

void PazarGosterUI::Populate(std::span<const QelMerchantListItem> items) {
  // Emptied first, so that a shorter list leaves no old wares behind: after 5 wares, slots 5 to 11
  // are empty. Of a longer list only the first 12 are kept.
  _items = {};
  std::ranges::copy(items.first(std::min(items.size(), _items.size())), _items.begin());
  refresh();
}

void PazarGosterUI::refresh() {
  RebuildMarket();
  RebuildInventory();
  // An open dialog still holds the slot, price and amount from before the refresh, so it is
  // closed.
  CloseBuyDialog();
}

// The pointer leads into _items, so the next Populate changes what it points to.
const QelMerchantListItem* PazarGosterUI::TryGetItem(size_t slot) const {
  return slot < _items.size() && _items[slot].ItemId != 0 ? &_items[slot] : nullptr;
}

void PazarGosterUI::RebuildMarket() {
  // This comes before the check below, so old rows vanish even when the template is gone.
  DestroyAll(_marketSpawned);
  if (!MarketParent || !pazarItemOrginal) return;
  for (uint8_t slot = 0; slot < _items.size(); ++slot) {
    const QelMerchantListItem* ware = TryGetItem(slot);
    // Gaps are skipped without renumbering: wares in slots 0 and 2 become Satis_0 and Satis_2.
    if (!ware || ware->Count == 0) continue;
    Node& copy = QelmPazarUtil::Spawn(*pazarItemOrginal, *MarketParent, fmt::format("Satis_{}", slot), _marketSpawned);
    auto& row = copy.Need<SatisItem>();
    CopyTemplateRefs(row);
    row.Init(slot, ware->ItemId, ware->Count, ware->Price, ware->PriceType);
  }
}

// Only references that the copy lacks are taken from the template.
void PazarGosterUI::CopyTemplateRefs(SatisItem& copy) const {
  const auto source = pazarItemOrginal->Get<SatisItem>();
  if (!source) return;
  if (!copy.tt) copy.tt = source->tt;
  if (!copy.satinAlScript) copy.satinAlScript = source->satinAlScript;
  if (!copy.satinAlPanel) copy.satinAlPanel = source->satinAlPanel;
  if (!copy.satinAlFiyatText) copy.satinAlFiyatText = source->satinAlFiyatText;
}

void PazarGosterUI::RebuildInventory() {
  DestroyAll(_invSpawned);
  if (!InventoryParent || !slotOrginal) return;
  const auto& bag = QelPlayerState::Current().Inventory;
  for (size_t i = 0; i < bag.size(); ++i) {
    if (bag[i].IsEmpty()) continue;
    Node& copy = QelmPazarUtil::Spawn(*slotOrginal, *InventoryParent, fmt::format("Bag_{}", i), _invSpawned);
    copy.Need<UiRect>().SetScale(Vec2(1)).SetAnchors({0, 1}, {0, 1}).SetPivot(Vec2(0.5f));
    QelmPazarUtil::FillSlotVisual(copy, bag[i].ItemId, StackSize(bag[i].Count));
  }
}

void PazarGosterUI::closeMerchant() {
  if (auto* window = QelPazarGosterHud::Instance()) window->Close(true);
}

void PazarGosterUI::PMToSlaveMerchantOwner() {
  const auto* window = QelPazarGosterHud::Instance();
  QelPazarGosterHud::WhisperTo(window ? window->OwnerName() : "");
}
