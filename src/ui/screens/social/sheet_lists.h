// What the character sheet shows in the parts that it borrows from the exported character window: the running quests,
// and the panel that founds a clan.
//
//   QelQelmExportSheetLists::ShowQuests(questPanel);
//   QelQelmExportSheetLists::WireCreateOn(createPanel);
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace QelQelmExportSheetLists {

inline constexpr std::string_view kQuestsPath = "CharacterInfoPanel/Quests";
inline constexpr std::string_view kCreatePath = "CharacterInfoPanel/GuildPanel/NpcGuildManagement/PanelCreate";

void ShowQuests(Node& exported);  // those that can be handed in first
void ClearSpawned();

void WireCreateOn(Node& createPanel);  // and shows it
void RequestClan();

}  // namespace QelQelmExportSheetLists
