// PAZARSATINAL: the buy dialog of the older stall layout. It shows the price, asks for a yes and then for the amount,
// as far as the layout has panels for these steps. QelPazarGosterHud checks and sends the purchase.
//
//   dialog.Prepare(itemId, count, price, slot, priceType);
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace engine {
class InputField;
}

class PAZARSATINAL : public Component {
 public:
  Ref<Node> fiyatYeri;    // shows the price
  Ref<Node> satinAlYeri;  // asks for a yes
  Ref<Node> amountPanel;
  Ref<InputField> amountText;

  void Prepare(uint32_t itemId, int32_t count, uint32_t price, uint8_t slot, uint8_t priceType);
  void SatinAlBasla();
  void OnConfirm() { BuyNow(); }
  void BuyNow();
  void OnAmountConfirm();
  void satinAl(int32_t amount) const;
  void CloseAll();

  static void Fields(FieldList&);

 private:
  void ShowStep(Node& panel, void (PAZARSATINAL::*next)(), bool cancelOptional = false);
  void WritePrice(const Node& panel, std::string_view holder) const;

  uint32_t _itemId = 0;
  uint8_t _stallSlot = 0;
  uint32_t _price = 0;
  uint8_t _priceType = 3;
  int32_t _maxAmount = 1;
};
