/*
 * Leads a purchase from the price to a yes and then to the amount. Prepare stores the ware, and
 * each panel's button opens the next step until satinAl passes the stored item and slot to
 * QelPazarGosterHud. A missing panel shortens this path.
 */
#include "ui/screens/market/pazar_satin_al.h"

#include "engine/assets/fields.h"
#include "engine/base/text.h"
#include "kit/amount_text.h"
#include "model/chat/msg_bus.h"
#include "net/wire/byte_buffer.h"
#include "ui/core/kit/optional_element.h"
#include "ui/screens/market/pazar_goster_hud.h"
#include "ui/screens/market/pazar_util.h"

void PAZARSATINAL::Fields(FieldList& f) {
  f("fiyatYeri", &PAZARSATINAL::fiyatYeri)("satinAlYeri", &PAZARSATINAL::satinAlYeri);
  f("amountPanel", &PAZARSATINAL::amountPanel)("amountText", &PAZARSATINAL::amountText);
}

void PAZARSATINAL::Prepare(uint32_t itemId, int32_t count, uint32_t price, uint8_t slot, uint8_t priceType) {
  _itemId = itemId;
  _stallSlot = slot;
  _price = price;
  _priceType = priceType;
  // At least 1, which also keeps the range of the clamp in satinAl valid.
  _maxAmount = std::max(count, 1);
  if (!fiyatYeri) return SatinAlBasla();
  ShowStep(*fiyatYeri, &PAZARSATINAL::SatinAlBasla, true);
  QelmPazarUtil::SetTextUnder(fiyatYeri, "title", QelmPazarUtil::ItemName(itemId));
  WritePrice(*fiyatYeri, "Image");
}

void PAZARSATINAL::SatinAlBasla() {
  SetActive(fiyatYeri, false);
  if (!satinAlYeri) return satinAl(_maxAmount);
  ShowStep(*satinAlYeri, &PAZARSATINAL::OnConfirm);
  WritePrice(*satinAlYeri, "FiyatGöstergesi");
}

void PAZARSATINAL::BuyNow() {
  SetActive(fiyatYeri, false);
  SetActive(satinAlYeri, false);
  if (_maxAmount < 2 || !amountPanel) return satinAl(1);
  ShowStep(*amountPanel, &PAZARSATINAL::OnAmountConfirm);
  if (amountText) amountText->Set(std::to_string(_maxAmount));
}

void PAZARSATINAL::OnAmountConfirm() {
  // Text that can't be read as a number counts as 0. With _maxAmount 20, both 0 and 21 bring the
  // message, and the panel stays open for another try.
  const int32_t amount = amountText ? Parse<int32_t>(DigitsOnly(amountText->Value())).value_or(0) : _maxAmount;
  if (amount < 1 || amount > _maxAmount) return QelMsgBus::System(fmt::format("Amount must be 1-{}.", _maxAmount));
  SetActive(amountPanel, false);
  satinAl(amount);
}

void PAZARSATINAL::satinAl(int32_t amount) const {
  auto* window = QelPazarGosterHud::Instance();
  if (_itemId == 0 || !window) return;
  // Callers may pass an amount that nobody checked: with _maxAmount 20, 0 becomes 1 and 50 becomes
  // 20.
  window->RequestBuy(_itemId, wire::Nearest<uint16_t>(std::clamp(amount, 1, _maxAmount)), _stallSlot);
}

void PAZARSATINAL::CloseAll() {
  for (const Ref<Node>& panel : {fiyatYeri, satinAlYeri, amountPanel}) SetActive(panel, false);
}

// WireButton replaces the earlier action, so showing a panel repeatedly still runs the next step
// once per click.
void PAZARSATINAL::ShowStep(Node& panel, void (PAZARSATINAL::*next)(), bool cancelOptional) {
  panel.SetActive(true);
  QelmPazarUtil::WireButton(panel, "SatınAl", [dialog = Ref(*this), next] {
    if (dialog) std::invoke(next, *dialog);
  });
  const auto cancel = [shown = Ref(panel)] { SetActive(shown, false); };
  QelmPazarUtil::WireButton(panel, "Cancel", cancel, cancelOptional);
}

void PAZARSATINAL::WritePrice(const Node& panel, std::string_view holder) const {
  SetText(PartBelow<Text>(panel.Find(holder)), QelmPazarUtil::PriceText(_price, _priceType));
}
