// ZurBuyPanel: one offer of the cash shop, to buy, to give away or to put into the basket.
//
//   _buy = ZurBuyPanel::Build(window, _order);
//   _buy->Open(storeId);
#pragma once
#include "kit/timing.h"
#include "ui/core/kit/panel.h"
#include "ui/screens/store/zur_wares.h"

class ZurBuyPanel : public Component {
 public:
  static ZurBuyPanel& Build(const Panel& window, ZurOrder& order);  // hidden. The order outlives it

  void Open(uint32_t storeId);  // nothing when there is no such offer
  void Hide() { node().SetActive(false); }
  void FollowCatalog();  // an offer that has changed is not left standing

 private:
  void BuildCard(const Panel& card);
  void SetQty(int64_t quantity);
  void ConfirmBuy();
  void AddCurrentToBasket();

  Ref<TexImage> _icon;
  Ref<Text> _name, _description, _price, _quantity;
  Ref<InputField> _gift;
  ZurOrder* _order = nullptr;
  QelZurItemInfo _shown;
  int32_t _qty = 1;
  Countdown _justOpened;  // the second half of a double tap on a card must not pay
};
