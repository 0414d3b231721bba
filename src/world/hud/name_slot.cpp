/*
 * Binds the nameplate layout components to named fields and makes the npc plate's button start a
 * talk. BindHost ties a plate to its npc, finds the button and wires its click to OpenNpc, which
 * checks the npc and the session before passing the request to the npc UI. Without a host the
 * button can be wired, but a click does nothing.
 */
#include "world/hud/name_slot.h"

#include "engine/ui/controls.h"
#include "net/session/net_session.h"
#include "ui/core/world_open_button.h"
#include "ui/screens/npc/npc_ui_controller.h"
#include "world/npc/npc_unit.h"

// Each string is the name under which its member is registered, so renaming the member alone
// leaves that name as it was.
void NameSlot::Fields(FieldList& f) {
  using Slot = NameSlot;
  f("IsimName", &Slot::IsimName)("SeekingPartyText", &Slot::SeekingPartyText);
  f("TagText", &Slot::TagText)("ClanName", &Slot::ClanName);
  f("MessageIn", &Slot::MessageIn)("ClanOwner", &Slot::ClanOwner);
  f("PartyOwner", &Slot::PartyOwner)("SeekingParty", &Slot::SeekingParty);
  f("Civciv", &Slot::Civciv)("Tag", &Slot::Tag);
  f("clan", &Slot::clan)("Message", &Slot::Message);
  f("commander", &Slot::commander)("HPMPBAR", &Slot::HPMPBAR);
  f("ClanOwnerRect", &Slot::ClanOwnerRect)("ClanNameRect", &Slot::ClanNameRect);
  f("partyLeaderSelected", &Slot::partyLeaderSelected)("symbol", &Slot::symbol);
  f("ClanSymbol", &Slot::ClanSymbol)("HPMini", &Slot::HPMini);
  f("MPMini", &Slot::MPMini)("player", &Slot::player);
  f("localPlayer", &Slot::localPlayer)("nameManager", &Slot::nameManager);
  f("playerName", &Slot::playerName)("Pos", &Slot::Pos);
  f("SymbolsGeneral", &Slot::SymbolsGeneral)("SymbolsMonthly", &Slot::SymbolsMonthly);
  f("MineMaxFark", &Slot::MineMaxFark)("symbolLoaded", &Slot::symbolLoaded);
  f("ForceUpdateLayouts", &Slot::ForceUpdateLayouts)("ForceUpdateNamePlate", &Slot::ForceUpdateNamePlate);
  f("MonsterColor", &Slot::MonsterColor)("NPCColor", &Slot::NPCColor);
  f("CommanderColor", &Slot::CommanderColor)("AllyColor", &Slot::AllyColor);
  f("PartyColor", &Slot::PartyColor)("EnemyColor", &Slot::EnemyColor);
  f("MyColor", &Slot::MyColor)("AllyKummandColor", &Slot::AllyKummandColor);
  f("CivcivColor", &Slot::CivcivColor);
}

void NameSlot_Npc::BindHost(Node& host) {
  constexpr std::string_view kButton = "OpenButton";
  _host = host;
  // A button that is already assigned is kept. Otherwise a child with the exact name is tried
  // first, then a wider search that ignores case.
  if (!NpcOpenButton) NpcOpenButton = node().Child(kButton);
  if (!NpcOpenButton) NpcOpenButton = node().Find(kButton, Case::Ignore);
  // Wired again here because Created may have run before the button was known.
  WireOpenButton();
}

void NameSlot_Npc::WireOpenButton() {
  const auto button = NpcOpenButton ? NpcOpenButton->Get<Button>() : nullptr;
  // A plate without a button, or whose node lacks a Button component, is simply left unwired.
  if (!button) return;
  button->onClick.Set(*this, &NameSlot_Npc::OpenNpc);
  QelWorldOpenButton::StyleExisting(*NpcOpenButton, "Open", QelWorldOpenButton::Tone::Red);
}

void NameSlot_Npc::OpenNpc() {
  const auto unit = _host ? _host->Get<QelNpcUnit>() : nullptr;
  // The host may have gone since binding, an id of 0 or below is not sent, and there must be a
  // client in gameplay.
  if (!unit || unit->ServerId <= 0 || !GameClient(Gate::Gameplay)) return;
  if (auto* npcs = QelNpcUiController::Instance()) npcs->BeginNpcInteraction(unit->ServerId, unit.get());
}

void NameSlot_Npc::Fields(FieldList& f) {
  using Slot = NameSlot_Npc;
  // The host is not among these fields, so it has to come from BindHost.
  f("IsimName", &Slot::IsimName)("NpcOpenButton", &Slot::NpcOpenButton);
  f("player", &Slot::player)("localPlayer", &Slot::localPlayer);
  f("nameManager", &Slot::nameManager)("playerName", &Slot::playerName);
  f("Pos", &Slot::Pos)("MineMaxFark", &Slot::MineMaxFark);
  f("MonsterColor", &Slot::MonsterColor)("NPCColor", &Slot::NPCColor);
  f("ForceUpdateLayouts", &Slot::ForceUpdateLayouts)("ForceUpdateNamePlate", &Slot::ForceUpdateNamePlate);
  // Registered as a call, so it can also be reached by name and not only through the wired click.
  f.Call<&Slot::OpenNpc>("OpenNpc");
}
