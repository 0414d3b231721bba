// Shows items in the slots of a layout. These are areas with short ids, and a window with two panels has each id
// twice: the band and the side tell which one is meant.
//
//   QelUiSlotIcon::Set(window, "3", item.ItemId, QelUiSlotIcon::Band::Upper);
//   if (auto area = QelUiSlotIcon::FindArea(window, "3", QelUiSlotIcon::Band::Upper))
//     QelUiSlotIcon::WriteMarks(*area, item.ItemId, QelUiSlotIcon::MarkCount(item.ItemId, item.Count, item.Durability));
#pragma once
#include "engine/scene/node.h"
#include "engine/ui/text.h"
#include "kit/engine.h"

namespace QelUiSlotIcon {

enum class Band : uint8_t { Upper, Lower, Any };
enum class Side : uint8_t { Any, Left, Right };

Ref<Node> FindArea(Node& root, std::string_view id, Band, Side = Side::Any);

// The icon and the cover, not the marks. Item 0 empties the slot.
void Set(Node& root, std::string_view id, uint32_t itemId, Band, Side = Side::Any);
void Set(Node& area, uint32_t itemId);

// The parts of a slot, made when it lacks them. A child of that name that is no text gives none.
TexImage& EnsureIcon(Node& area);
Text* EnsurePlus(Node& area);
Text* EnsureCount(Node& area);

int MarkCount(uint32_t itemId, int count, int durability);  // 0 when there is nothing to show
void WriteMarks(Node& area, uint32_t itemId, int stackCount);

}  // namespace QelUiSlotIcon
