/*
 * Asks for the unit price of one item and its currency. Ask stores the caller's toggles and
 * callback and opens the window; O K passes the price to the callback, while the currency reaches
 * the caller through the toggles it lent.
 */
#include "ui/screens/own_stall/merchant_price_dialog.h"

#include "engine/ui/input_field.h"
#include "kit/amount_text.h"
#include "ui/core/kit/text_look.h"
#include "ui/core/kit/window_frame.h"
#include "ui/screens/own_stall/own_stall_window.h"

namespace {

constexpr Look kPriceField{.sprite = look::kField.sprite,
                           .text = {0.92f, 0.28f, 0.22f, 1},
                           .size = 17,
                           .style = FontStyle::Bold,
                           .align = Align::Left};

}  // namespace

std::string_view StallCurrencyName(uint8_t priceType) {
  return priceType == PriceType::Balance ? "ZB" : priceType == PriceType::Cash ? "GC" : "VUVI";
}

MerchantPriceDialog::MerchantPriceDialog()
    : CodeWindow({.name = "MerchantPrice",
                  .place = Centred(340, 188),
                  .layer = {.order = 5100},
                  .frame = look::kFrame,
                  .inHud = true}) {}

void MerchantPriceDialog::Build(Panel window) {
  window.node().Get<WindowFrame>()->isQuestion = true;
  _title = window.AddLabel("Title", At(16, 12, 308, 22), "Birim fiyat", look::Sized(look::kCaption, 14));
  _title->smallest = 8;
  _price = window.AddInput("edit_price", At(16, 42, 308, 28), "", kPriceField);
  _price->content = InputField::Content::Amount;
  _price->limit = 14;
  _price->onChange.Add(*this, &MerchantPriceDialog::OnPriceEdited);
  // The toggles stand at x = 16, 110 and 204.
  for (float x = 16; const uint8_t type : {PriceType::Balance, PriceType::Cash, PriceType::Coins}) {
    _currencies->Add(window, {x, 84}, StallCurrencyName(type), type, 60);
    x += 94;
  }
  window.AddButton("price_ok", At(70, 140, 90, 28), "O K", look::kMainButton, [this] { ConfirmPrice(); });
  window.AddButton("price_cancel", At(180, 140, 90, 28), "Cancel", [this] { Close(); });
}

bool MerchantPriceDialog::Ask(std::string_view itemName, CurrencyToggles& currencies,
                              std::function<void(uint32_t)> onPrice) {
  // Build adds its toggles to this object, so the pointer is set before Open. It is kept without
  // ownership: the caller's object must outlive the dialog's use of it.
  _currencies = &currencies;
  if (!Open()) return false;
  _itemName = itemName;
  _onPrice = std::move(onPrice);
  PaintTitle();
  _price->SetSilently("1");
  _price->Focus();
  return true;
}

void MerchantPriceDialog::PaintTitle() {
  if (!_title) return;
  _title->Set(fmt::format("Birim fiyat: {} ({})", _itemName, StallCurrencyName(_currencies->Chosen())));
}

void MerchantPriceDialog::OnPriceEdited(const std::string& typed) {
  // A price above the maximum is replaced by the maximum while typing; the silent write does not
  // call this handler again.
  if (BoundedAmount(DigitsOnly(typed), kHighestPrice) == kHighestPrice)
    _price->SetSilently(std::to_string(kHighestPrice));
}

void MerchantPriceDialog::ConfirmPrice() {
  const uint32_t price = BoundedAmount(DigitsOnly(_price->Value()), kHighestPrice).value_or(0);
  // The callback is taken out before it runs, so it is called once at most, and an Ask from within
  // it can store a new one. Empty input or 0 is passed on as 1.
  const auto onPrice = std::exchange(_onPrice, nullptr);
  Close();
  if (onPrice) onPrice(std::max(price, 1u));
}
