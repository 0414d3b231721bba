// SatisItem: one item for sale in the older stall layout. A tap shows its tooltip, which offers to buy it.
//
//   row.Need<SatisItem>().Init(slot, itemId, count, price, priceType);
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace engine {
class Button;
class Text;
}  // namespace engine
class PAZARSATINAL;

// That layout's own, simple tooltip.
class PazardakiItemTooltip : public Component {
 public:
  Ref<Node> tooltipPanel;
  Ref<Text> tooltipPanelHeader;
  Ref<Text> tooltipPanelText;
  Ref<Text> fiyatTXT;

  void showMyToolTip(uint32_t itemId, uint32_t price);
  void HideToolTip();
  static void Fields(FieldList&);
};

class SatisItem : public Component {
 public:
  Ref<Text> pazarFiyat;
  Ref<Button> showTitle;
  Ref<PazardakiItemTooltip> tt;
  Ref<PAZARSATINAL> satinAlScript;
  Ref<Node> satinAlPanel;
  Ref<Text> satinAlFiyatText;

  void Init(uint8_t slot, uint32_t itemId, int32_t count, uint32_t price, uint8_t priceType);
  void satinAl();
  static void Fields(FieldList&);

 private:
  void Buy() const;

  uint8_t _stallSlot = 0;
  uint32_t _itemId = 0;
  int32_t _count = 0;
  uint32_t _price = 0;
  uint8_t _priceType = 0;
};
