#include "engine/log.h"
#include "kit/engine.h"
#include "net/game_client/game_client.h"
#include "net/records/ingress_state.h"
#include "net/records/quest_packet.h"

namespace {

constexpr uint8_t kAchieveLoad = 4;
constexpr uint8_t kMadClass = 15, kMadClassSelect = 2;

}  // namespace

QelGameClient::Routes QelGameClient::DialogueRoutes() {
  static constexpr Route kRoutes[] = {
      {Opcode::Quest, Raise<&QelGameEvents::OnQuest>, "[QelGame] Quest parse failed: "},
  };
  return kRoutes;
}

void QelGameClient::SendNpcEvent(int16_t npcServerId, int32_t questId, int8_t unknown) {
  LogInfo("[QelGame] Send NpcEvent sid={} questId={}", npcServerId, questId);
  Send(Opcode::NpcEvent, unknown, npcServerId, questId);
}

void QelGameClient::SendClientEvent(int16_t npcServerId) {
  LogInfo("[QelGame] ClientEvent sid={} → NpcEvent (ZARN)", npcServerId);
  SendNpcEvent(npcServerId);
}

void QelGameClient::SendSelectMsg(uint8_t menuIndex, const std::string& luaFilename, int8_t selectedReward) {
  LogInfo("[QelGame] SendSelectMsg index={} reward={} lua='{}'", menuIndex, selectedReward, luaFilename);
  Send(Opcode::QuestSelect, menuIndex, selectedReward);
}

void QelGameClient::SendQuest(uint8_t opcode, uint32_t questHelperId) {
  if (opcode == QelQuestOpcode::ReturnAcceptState) return;
  if (opcode == QelQuestOpcode::CheckEvent) opcode = QelQuestOpcode::NpcMenus;
  LogInfo("[QelGame] SendQuest op={} helper={}", opcode, questHelperId);
  Send(Opcode::Quest, opcode, questHelperId);
}

void QelGameClient::SendQuestAutoDaily() { Send(Opcode::Quest, QelQuestOpcode::QuestAuto, uint8_t{1}); }
void QelGameClient::SendQuestAutoSelect(uint16_t questNum) { Send(Opcode::Quest, QelQuestOpcode::QuestAuto, uint8_t{2}, questNum); }
void QelGameClient::SendAchieveLoad() { Send(Opcode::Achieve, kAchieveLoad); }

void QelGameClient::SendMadClassSelect(uint32_t charDataId) {
  LogInfo("[QelGame] SendMadClassSelect id={}", charDataId);
  QelIngressState::Current().MadClassPendingId = charDataId;
  Send(Opcode::MapEvent, kMadClass, kMadClassSelect, charDataId);
}

void QelGameClient::SendSkillHotkeyLoad() { Send(Opcode::SkillHotkey, QelSkillHotkeyOpcode::Load); }
void QelGameClient::SendSkillHotkeySoul() { Send(Opcode::SkillHotkey, QelSkillHotkeyOpcode::SkillSoul); }

void QelGameClient::SendSkillHotkeySave(const QelHotkeyProfileStore* store) {
  QelPacket packet(Opcode::SkillHotkey);
  QelSkillHotkeyMessage::WriteSave(packet.Body, store ? store : &HotkeyProfiles);
  _socket.Send(packet);
}
