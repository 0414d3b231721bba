// What the automatic hunt counts in the own character's bag and gear, and what it uses of them.
//
//   if (HuntSupplies::NeedsRepair()) HuntSupplies::UseMagicHammer();
#pragma once

class QelGenieOptions;

namespace HuntSupplies {

// Why the hunt has to end in town, for the player to read; empty while it may go on.
std::string_view TownReason(const QelGenieOptions& options, bool sawParty);
bool InParty();  // with at least one other

std::optional<int> FamiliarSatisfaction();  // none without a familiar
bool NeedsRepair();

// True when a request has gone out.
bool UseItemOrSkill(uint32_t id);
bool UseMagicHammer();

}  // namespace HuntSupplies
