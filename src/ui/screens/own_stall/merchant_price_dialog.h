// MerchantPriceDialog: asks what one unit of an item is to cost at the player's stall.
//
//   dialog.Ask("HP Potion", _currencies, [this](uint32_t price) { Send(price); });
#pragma once
#include "ui/core/kit/code_window.h"

class CurrencyToggles;

std::string_view StallCurrencyName(uint8_t priceType);

class MerchantPriceDialog : public CodeWindow {
 public:
  using Base = CodeWindow;
  MerchantPriceDialog();

  // The currencies must outlive the dialog, whose check boxes join them. False when it can't be shown.
  bool Ask(std::string_view itemName, CurrencyToggles&, std::function<void(uint32_t)> onPrice);
  void PaintTitle();

 private:
  void Build(Panel window) override;
  void Closed() override { _onPrice = nullptr; }
  void OnPriceEdited(const std::string& typed);
  void ConfirmPrice();

  CurrencyToggles* _currencies = nullptr;
  std::string _itemName;
  std::function<void(uint32_t)> _onPrice;
  Ref<Text> _title;
  Ref<InputField> _price;
};
