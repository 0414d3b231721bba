// The ready-made models of NPCs and monsters, by look id.
//
//   if (QelNpcLookLibrary::Has(4101)) toad = QelNpcLookFactory::TrySpawn(4101, position, Yaw(90), &parent);
#pragma once
#include "engine/assets/template.h"
#include "kit/engine.h"

// Remembers what it has found and what it has missed.
namespace QelNpcLookLibrary {

bool Has(int32_t lookId);
bool Has(std::string_view lookKey);  // the id in decimal
std::shared_ptr<Template> LoadPrefab(int32_t lookId);
std::string LookAssetPath(int32_t lookId);

}  // namespace QelNpcLookLibrary

namespace QelNpcLookFactory {

Ref<Node> TrySpawn(int32_t lookId, Vec3 position, Quat rotation, Node* parent);  // playing its idle clip

}  // namespace QelNpcLookFactory
