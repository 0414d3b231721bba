// Wings, fairies, tattoos, talismans and emblems: models that hang from a body's back or from a joint of their choice.
//
//   Dress::AttachCosmeticPlug(body, bones, itemId, slot, Dress::Label::Wing);    // as "Plug_Cosp_Wing_<stem>"
//
// An item model gets its animation and effects. Items without one fall back on still models of four other kinds.
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace Dress {

namespace Label {
inline constexpr std::string_view Wing = "Wing";
inline constexpr std::string_view Fairy = "Fairy";
inline constexpr std::string_view Tattoo = "Tattoo";
inline constexpr std::string_view Talisman = "Talisman";
inline constexpr std::string_view Emblem = "Emblem";
inline constexpr std::string_view Pathos = "Pathos";
}  // namespace Label

void AttachCosmeticPlug(Node& body, const std::vector<Ref<Node>>& bones, uint32_t itemId, int slot,
                        std::string_view label);
void ClearCosprePlugs(Node& body);
bool IsEmblem(const Node& plug);  // its effect shines over the name, also when only that is left of its owner

}  // namespace Dress
