// The picture over an item's icon that tells its class: magic, unique, upgraded and so on.
//
//   QelItemCover::Apply(slotArea, item.ItemId);      // 0 takes it away
#pragma once
#include "engine/gpu/texture.h"
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace QelItemCover {

void Apply(Node& area, uint32_t itemId);
std::shared_ptr<Texture> TextureFor(uint32_t itemId);
std::string_view FileFor(uint8_t attrib, uint8_t needRace);  // empty for a class without a cover

// Brings a slot's count and upgrade level in front of whatever was laid over its icon.
void RaiseLabels(Node& area);

}  // namespace QelItemCover
