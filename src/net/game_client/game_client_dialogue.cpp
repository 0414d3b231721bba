#include "engine/log.h"
#include "kit/engine.h"
#include "net/game_client/game_client.h"
#include "net/records/ingress_state.h"

namespace {

constexpr uint8_t kCheckEvent = 3, kNpcMenus = 7, kReturnAcceptState = 12, kAutoQuests = 14;  // of the quest message
constexpr uint8_t kHotkeyLoad = 2, kHotkeySouls = 3;
constexpr uint8_t kAchieveLoad = 4;
constexpr uint8_t kMadClass = 15, kMadClassSelect = 2;

}  // namespace

QelGameClient::Routes QelGameClient::DialogueRoutes() { return {}; }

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
  if (opcode == kReturnAcceptState) return;
  if (opcode == kCheckEvent) opcode = kNpcMenus;
  LogInfo("[QelGame] SendQuest op={} helper={}", opcode, questHelperId);
  Send(Opcode::Quest, opcode, questHelperId);
}

void QelGameClient::SendQuestAutoDaily() { Send(Opcode::Quest, kAutoQuests, uint8_t{1}); }
void QelGameClient::SendQuestAutoSelect(uint16_t questNum) { Send(Opcode::Quest, kAutoQuests, uint8_t{2}, questNum); }
void QelGameClient::SendAchieveLoad() { Send(Opcode::Achieve, kAchieveLoad); }

void QelGameClient::SendMadClassSelect(uint32_t charDataId) {
  LogInfo("[QelGame] SendMadClassSelect id={}", charDataId);
  QelIngressState::Current().MadClassPendingId = charDataId;
  Send(Opcode::MapEvent, kMadClass, kMadClassSelect, charDataId);
}

void QelGameClient::SendSkillHotkeyLoad() { Send(Opcode::SkillHotkey, kHotkeyLoad); }
void QelGameClient::SendSkillHotkeySoul() { Send(Opcode::SkillHotkey, kHotkeySouls); }
