// QelMapShapeVisual: the object of an NPC that is really a piece of the map, such as the anvil.
//
//   if (QelNpcSpecial::IsAnvilProto(protoId, npcType, name))
//     anvil = QelMapShapeVisual::TrySpawn(QelMapShapeVisual::AnvilShape, mapId, position, rotation, &parent);
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace QelMapShapeVisual {

inline constexpr std::string_view AnvilShape = "obj_co_itemup";
inline constexpr std::string_view AnvilEventObject = "Event8_5001_obj_co_itemup";
inline constexpr float BindRadius = 32;

// The map's own object nearby, which stays the map's; else one built from the packs; else none.
Ref<Node> TrySpawn(std::string_view shapeStem, std::string_view mapId, Vec3 position, Quat rotation, Node* parent);
bool IsBoundMapShape(const Node&);
void EnsureRenderersEnabled(Node& root);

}  // namespace QelMapShapeVisual
