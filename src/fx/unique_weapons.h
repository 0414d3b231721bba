// QelUniqueWeaponPrefabs: weapons and wings that come as complete models, with effects of their own.
//
//   if (auto model = QelUniqueWeaponPrefabs::TryLoad(stem)) {
//     Node& weapon = QelUniqueWeaponPrefabs::InstantiateOnSocket(*model, hand, "Plug_RH_" + stem);
//     QelUniqueWeaponPrefabs::PrepareAllIn1Fx(weapon);
//   }
#pragma once
#include "engine/assets/template.h"
#include "engine/render/renderer.h"
#include "kit/engine.h"

// On the root of a unique weapon that somebody holds.
class QelUniqueWeaponMarker : public Component {
 public:
  bool AppliedElement = false;
};

namespace QelUniqueWeaponPrefabs {

inline constexpr std::string_view ResourceFolder = "Items/Unique";
inline constexpr std::string_view WingFolder = "Items/Wings";

std::shared_ptr<Template> TryLoad(std::string_view stem);
std::shared_ptr<Template> TryLoadWing(std::string_view stem);
std::shared_ptr<Template> TryLoadWingByPrefix(std::string_view prefix);  // the template's name is its stem
Node& InstantiateOnSocket(const Template& model, Node& socket, std::string_view name);

void ApplyQelCharacterMaterials(Node& root);  // wings are lit like the body that wears them
bool ApplyElementFx(Node& root);              // switches the model's own element effects off; whether one is on
void PrepareAllIn1Fx(Node& root);
void ApplyWeaponShine(Node& root, std::string_view stem, uint32_t itemId);

Ref<MeshRenderer> FindWeaponMesh(Node& plug);
bool HasActiveElementFx(const Node& plug);
bool IsUniquePlug(const Node& plug);

}  // namespace QelUniqueWeaponPrefabs
