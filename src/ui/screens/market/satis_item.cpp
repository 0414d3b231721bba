/*
 * A tap on a row for sale opens the shared item tooltip, whose buy action leads back to the row.
 * Init stores the offer and paints the slot. satinAl clears whatever tooltip or panel is still up
 * and hands the stored offer to the tooltip, and Buy then goes through the purchase panel if the
 * row has one, or through the browsing window if not.
 */
#include "ui/screens/market/satis_item.h"

#include "engine/assets/fields.h"
#include "engine/platform/input.h"
#include "items/tooltip/item_tooltip_ui.h"
#include "kit/amount_text.h"
#include "model/items/item_database.h"
#include "model/texts/zarn_tables.h"
#include "net/records/merchant_records.h"
#include "ui/core/kit/find_element.h"
#include "ui/screens/market/pazar_goster_hud.h"
#include "ui/screens/market/pazar_satin_al.h"
#include "ui/screens/market/pazar_tool_tip_hud.h"
#include "ui/screens/market/pazar_util.h"

void PazardakiItemTooltip::Fields(FieldList& f) {
  using Tip = PazardakiItemTooltip;
  f("tooltipPanel", &Tip::tooltipPanel)("tooltipPanelHeader", &Tip::tooltipPanelHeader);
  f("tooltipPanelText", &Tip::tooltipPanelText)("fiyatTXT", &Tip::fiyatTXT);
  f.Call<&Tip::HideToolTip>("HideToolTip");
}

// Each part is optional, so a layout that lacks one still shows the rest. An item that doesn't
// resolve gets an empty description, which keeps the text of the item shown before from staying.
void PazardakiItemTooltip::showMyToolTip(uint32_t itemId, uint32_t price) {
  if (tooltipPanel) tooltipPanel->SetActive(true);
  if (tooltipPanelHeader) tooltipPanelHeader->Set(QelmPazarUtil::ItemName(itemId));
  if (fiyatTXT) fiyatTXT->Set(Grouped(price));
  if (!tooltipPanelText) return;
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  tooltipPanelText->rich = true;
  tooltipPanelText->Set(item.Ok() ? QelZarnTables::ToRichText(item.Basic->SzRemark) : "");
}

void PazardakiItemTooltip::HideToolTip() {
  if (tooltipPanel) tooltipPanel->SetActive(false);
}

void SatisItem::Fields(FieldList& f) {
  f("pazarFiyat", &SatisItem::pazarFiyat)("showTitle", &SatisItem::showTitle)("tt", &SatisItem::tt);
  f("satinAlScript", &SatisItem::satinAlScript)("satinAlPanel", &SatisItem::satinAlPanel);
  f("satinAlFiyatText", &SatisItem::satinAlFiyatText);
}

// Has to run before a tap can do anything, since satinAl returns on item id 0. showTitle is
// preferred as the tap target; a row with neither it nor a slot button can't be tapped.
void SatisItem::Init(uint8_t slot, uint32_t itemId, int32_t count, uint32_t price, uint8_t priceType) {
  _stallSlot = slot;
  _itemId = itemId;
  _count = count;
  _price = price;
  _priceType = priceType;
  QelmPazarUtil::FillSlotVisual(node(), itemId, StackSize(count));
  if (pazarFiyat) pazarFiyat->Set(QelmPazarUtil::PriceText(price, priceType));
  if (const auto button = showTitle ? showTitle : QelmPazarUtil::SlotButton(node()))
    OnClick(button->node(), *this, &SatisItem::satinAl);
}

void SatisItem::satinAl() {
  if (_itemId == 0) return;
  if (tt) tt->HideToolTip();
  QelPazarToolTipHud::Hide();
  if (satinAlScript) satinAlScript->CloseAll();
  auto* tooltip = QelItemTooltipUi::Instance();
  if (!tooltip) return;
  // The callback may run after the row is gone, hence the Ref that is tested before Buy.
  tooltip->ShowMerchant(_itemId, _price, QelMerchantCurrency::Label(_priceType), Input::MousePos(), [row = Ref(*this)] {
    if (row) row->Buy();
  });
}

void SatisItem::Buy() const {
  if (satinAlScript) {
    // BuyNow takes no arguments, so Prepare has to hand it the offer first.
    satinAlScript->Prepare(_itemId, _count, _price, _stallSlot, _priceType);
    satinAlScript->BuyNow();
  } else if (auto* window = QelPazarGosterHud::Instance()) {
    // Asks for the whole stored count; a count of 0 or less asks for one piece.
    window->RequestBuy(_itemId, wire::Nearest<uint16_t>(std::max(_count, 1)), _stallSlot);
  }
}
