// Stands in for src/ui/screens/npc/npc_ui_controller.h until it is built.
#include "ui/screens/npc/npc_ui_controller.h"

#include "kit/unbuilt.h"
#include "world/ports.h"

// TalkToNpc is a free function, and the rest are members that take one kind of server reply each.
// None of them reads its packet, opens a screen or remembers which NPC was addressed, so the order
// of calls makes no difference to this code.
void TalkToNpc(int16_t, QelNpcUnit*) { Unbuilt("TalkToNpc"); }
void QelNpcUiController::HandleTradeNpc(const QelTradeNpcPacket&) { Unbuilt("QelNpcUiController::HandleTradeNpc"); }
void QelNpcUiController::HandleItemTrade(const QelItemTradeResultPacket&) {
  Unbuilt("QelNpcUiController::HandleItemTrade");
}
void QelNpcUiController::HandleSelectMsg(const QelSelectMsgPacket&) { Unbuilt("QelNpcUiController::HandleSelectMsg"); }
void QelNpcUiController::HandleWarehouse(const QelWarehousePacket&) { Unbuilt("QelNpcUiController::HandleWarehouse"); }
void QelNpcUiController::HandleQuest(const QelQuestPacket&) { Unbuilt("QelNpcUiController::HandleQuest"); }
void QelNpcUiController::HandleItemUpgrade(const QelItemUpgradePacket&) {
  Unbuilt("QelNpcUiController::HandleItemUpgrade");
}
// Both parameters are integers of different widths, and implicit conversion lets swapped arguments
// compile, so keep the order the same as in the declaration.
void QelNpcUiController::HandleClassChange(uint8_t, uint16_t) { Unbuilt("QelNpcUiController::HandleClassChange"); }
void QelNpcUiController::HandleAllPointChange(const QelAllPointChangePacket&) {
  Unbuilt("QelNpcUiController::HandleAllPointChange");
}
// The first and third arguments share the type uint8_t, so the compiler cannot catch a swap
// between them.
void QelNpcUiController::HandleAllSkillPtChange(uint8_t, uint32_t, uint8_t) {
  Unbuilt("QelNpcUiController::HandleAllSkillPtChange");
}
void QelNpcUiController::HandleNameChange(uint8_t, const std::string&) {
  Unbuilt("QelNpcUiController::HandleNameChange");
}
// QelLocalCommandScreens::HandleJobChange takes the same packet type, so the type alone does not
// decide which handler a packet belongs to.
void QelNpcUiController::HandleNationTransfer(const QelNationTransferPacket&) {
  Unbuilt("QelNpcUiController::HandleNationTransfer");
}
