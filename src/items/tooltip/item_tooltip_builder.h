// Turns an item into the coloured lines of its tooltip. Requirements are measured against the own character.
//
//   auto lines = QelItemTooltipBuilder::Build(TooltipItem::Of(slot, true));
//   auto lines = QelItemTooltipBuilder::Build({.itemId = reward});
#pragma once
#include "engine/base/math.h"
#include "kit/engine.h"
#include "net/records/item_data.h"

struct QelItemBasic;
struct QelItemResolved;
namespace engine {
class Texture;
}

struct QelTooltipLine {
  std::string Text;
  engine::Color Color = kWhite;
  bool Center = false;  // only without an icon
  std::shared_ptr<Texture> Icon;
  bool RichText = false;
};
using TooltipLines = std::vector<QelTooltipLine>;

struct TooltipItem {
  uint32_t itemId = 0;
  int durability = -1;  // below 0: not known
  int count = 1;
  std::array<uint16_t, QelItemData::SoulCount> souls{};
  bool showSet = false;

  static TooltipItem Of(const QelItemData& item, bool showSet = false) {
    return {item.ItemId, item.Durability, item.Count, item.Soul, showSet};
  }
};

namespace QelItemTooltipBuilder {

inline constexpr Color White = kWhite, Red = Rgb(0xFF3C3C), Green = Rgb(0x80FF00), Gold = Rgb(0xDCC77C),
                       Ivory = Rgb(0xC87CC7), Dim = {0.55f, 0.55f, 0.55f};

TooltipLines Build(const TooltipItem&);
TooltipLines BuildShop(uint32_t itemId, int64_t goldOnHand = -1);  // below 0: the own character's gold
void AppendSet(TooltipLines&, const QelItemBasic&);                // nothing for an item that is no piece of a set

}  // namespace QelItemTooltipBuilder

// Pathos gloves add attack or defence for one class.
namespace QelPathosTip {

std::optional<std::string> TryDescribe(const QelItemResolved&);  // "Attack Power (Rogue) Boosted"
std::optional<std::string> TryShort(uint32_t itemId);            // "R ATK+"

}  // namespace QelPathosTip
