// Which cape a player shows, and how it gets onto his back.
//
//   look.capeId = Dress::PickWornCapeId(look, zone, inClan);
//   if (look.capeId != Dress::kNoCape) Dress::AttachTableCape(body, bones, avatarId, look, inClan);
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace QelPlayerEquipApplier {
struct CapeColor;
struct ClanLook;
}  // namespace QelPlayerEquipApplier

namespace Dress {

using QelPlayerEquipApplier::CapeColor;
using QelPlayerEquipApplier::ClanLook;

inline constexpr int16_t kNoCape = -2;
inline constexpr uint8_t kPersonalCape = 1;  // as the cape type; all others are capes of clans

// Novices and some zones have a cape of the nation instead of the own, and a clan's cape needs the clan's grade.
int16_t PickWornCapeId(const ClanLook& look, int zoneId, bool inClan);
std::string ResolveCloakStem(int modelFamily, std::string_view avatarId);  // empty for none

void AttachTableCape(Node& body, const std::vector<Ref<Node>>& bones, std::string_view avatarId, const ClanLook& look,
                     bool gradeCheck);
void AttachChaosCape(Node& body, const std::vector<Ref<Node>>& bones, std::string_view avatarId, CapeColor color);
bool BelongsToCape(const Node& node);  // a cape, or the capsule that it has put on the body

}  // namespace Dress
