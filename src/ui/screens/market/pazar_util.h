// Tools for the market windows that are made from templates. Whatever a layout lacks is skipped.
//
//   QelmPazarUtil::FillSlotVisual(row->Find("itemIcon"), itemId, "");
//   QelmPazarUtil::SetTextUnder(row, "itemPrice", QelmPazarUtil::PriceText(price, priceType));
//   QelmPazarUtil::WireButton(row, "Button", [this] { Buy(); });
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace engine {
class Button;
class TexImage;
struct Sprite;
}  // namespace engine

namespace QelmPazarUtil {

// By exact name, the root first, hidden ones too.
Ref<Node> FindNamed(Ref<Node> root, std::string_view name);
Ref<Button> FindButton(Ref<Node> root, std::string_view name);
Ref<Button> SlotButton(Ref<Node> slot);

// The action is all that the button does from now on. A missing button is logged unless it is optional.
bool WireButton(Ref<Node> root, std::string_view name, std::function<void()> action, bool optional = false);
void SetTextUnder(Ref<Node> root, std::string_view name, std::string_view text);

// A shown copy, which is added to the list that DestroyAll empties.
Node& Spawn(Node& original, Node& parent, std::string_view name, std::vector<Ref<Node>>& spawned);

std::string ItemName(uint32_t itemId);  // the id itself for an unknown item
int ItemPlus(uint32_t itemId);
std::shared_ptr<Sprite> ItemSprite(uint32_t itemId);
std::string PriceText(int64_t price, uint8_t priceType);  // "1,500,000 Vuvi"

// Icon, cover and label of a slot. Without a count text the label shows the item's upgrade level.
void FillSlotVisual(Ref<Node> slot, uint32_t itemId, std::string_view countText);
void PaintItemIcon(Ref<Node> area, uint32_t itemId);
TexImage* EnsureSlotRawIcon(Ref<Node> area);
void StretchIconToSlot(Ref<Node> node);

}  // namespace QelmPazarUtil
