/*
 * Turns quest, menu and skill hotkey messages from the server into events, and sends the player's
 * answers back. Incoming bodies arrive through the table that DialogueRoutes returns: quests are
 * raised as they are, while menus and hotkeys pass through Dialogue first, which may send a
 * request of its own or store state. Loaded hotkeys live in HotkeyProfiles, and a later save
 * writes that same store back when its caller supplies none.
 */
#include "engine/base/log.h"
#include "kit/engine.h"
#include "model/skills/skill_soul.h"
#include "net/game_client/message_family.h"
#include "net/records/ingress_state.h"
#include "net/records/quest_packet.h"
#include "net/records/select_msg_packet.h"

namespace {

constexpr uint8_t kAchieveLoad = 4;
constexpr uint8_t kMadClass = 15, kMadClassSelect = 2;
constexpr uint8_t kRepurchase = 5, kRepurchaseList = 1;

}  // namespace

struct QelGameClient::Dialogue {
  static void SelectMsg(QelGameClient& game, QelByteBuffer& body) {
    constexpr uint8_t kArrange = 28, kBuyBack = 30;  // menus that need a list first
    LogInfo("[QelGame] SelectMsg");
    const auto menu = body.Get<QelSelectMsgPacket>();
    // The list is requested before the event is raised, so a listener that opens menu 28 or 30 can
    // count on the request being out, but not on the list being here.
    if (menu.Flag == kArrange) game.SendArrangeDialog();
    if (menu.Flag == kBuyBack) game.Send(Opcode::NpcTrade, kRepurchase, kRepurchaseList);
    game.Events.OnSelectMsg(menu);
  }
  static void Hotkeys(QelGameClient& game, QelByteBuffer& body) {
    if (!body.Has(1)) return;
    // Lives outside the try so that the warning can name it. It stays 0 if the parse itself
    // throws; if a listener called from Take throws, the warning shows the real value.
    uint8_t sub = 0;
    try {
      const auto message = body.Get<QelSkillHotkeyMessage>();
      sub = message.Sub;
      Take(game, message);
    } catch (const std::exception& error) {
      LogWarning("[QelGame] SkillHotkey parse failed sub={}: {}", sub, error.what());
    }
  }
  static void Take(QelGameClient& game, const QelSkillHotkeyMessage& message) {
    switch (message.Sub) {
      case QelSkillHotkeyOpcode::Save: return game.Events.OnSkillHotkeySaveRequest();
      case QelSkillHotkeyOpcode::Load:
        // The store is filled before the event, because listeners are handed the store itself and
        // not the blocks of the message.
        game.HotkeyProfiles.ApplyLoad(message.Blocks);
        LogInfo("[Hotkey] S→C Load blocks={} total={} p1={} truncated={}", message.Blocks.size(),
                game.HotkeyProfiles.TotalCodes(), game.HotkeyProfiles.GetProfile(QelHotkeyDataType::Profile1).size(),
                message.Truncated ? "True" : "False");
        return game.Events.OnSkillHotkeyLoad(game.HotkeyProfiles);
      // Replaces the whole static list and raises no event, so code that shows the souls has to
      // read them again.
      case QelSkillHotkeyOpcode::SkillSoul: QelSkillSoul::SkillSouls = message.Souls; return;
    }
    LogInfo("[QelGame] SkillHotkey unknown sub={}", message.Sub);
  }
};

QelGameClient::Routes QelGameClient::DialogueRoutes() {
  static constexpr Route kRoutes[] = {
      {Opcode::Quest, Raise<&QelGameEvents::OnQuest>, "[QelGame] Quest parse failed: "},
      {Opcode::QuestSelect, Dialogue::SelectMsg, "[QelGame] SelectMsg parse failed: "},
      {Opcode::SkillHotkey, Dialogue::Hotkeys},
  };
  return kRoutes;
}

void QelGameClient::SendNpcEvent(int16_t npcServerId, int32_t questId, int8_t unknown) {
  LogInfo("[QelGame] Send NpcEvent sid={} questId={}", npcServerId, questId);
  // The order on the wire is not that of the parameters: the extra byte goes ahead of both ids.
  Send(Opcode::NpcEvent, unknown, npcServerId, questId);
}

void QelGameClient::SendClientEvent(int16_t npcServerId) {
  LogInfo("[QelGame] ClientEvent sid={} → NpcEvent (ZARN)", npcServerId);
  SendNpcEvent(npcServerId);
}

void QelGameClient::SendSelectMsg(uint8_t menuIndex, const std::string& luaFilename, int8_t selectedReward) {
  LogInfo("[QelGame] SendSelectMsg index={} reward={} lua='{}'", menuIndex, selectedReward, luaFilename);
  // The file name serves the log alone; the server gets the menu index and the reward.
  Send(Opcode::QuestSelect, menuIndex, selectedReward);
}

void QelGameClient::SendQuest(uint8_t opcode, uint32_t questHelperId) {
  // ReturnAcceptState ends here without a packet, and CheckEvent leaves as NpcMenus. The log comes
  // after the swap, so it shows the code that was sent, not the one the caller passed.
  if (opcode == QelQuestOpcode::ReturnAcceptState) return;
  if (opcode == QelQuestOpcode::CheckEvent) opcode = QelQuestOpcode::NpcMenus;
  LogInfo("[QelGame] SendQuest op={} helper={}", opcode, questHelperId);
  Send(Opcode::Quest, opcode, questHelperId);
}

// The byte after QuestAuto picks the form: 1 stands alone, 2 is followed by a quest number.
void QelGameClient::SendQuestAutoDaily() { Send(Opcode::Quest, QelQuestOpcode::QuestAuto, uint8_t{1}); }
void QelGameClient::SendQuestAutoSelect(uint16_t questNum) {
  Send(Opcode::Quest, QelQuestOpcode::QuestAuto, uint8_t{2}, questNum);
}
void QelGameClient::SendAchieveLoad() { Send(Opcode::Achieve, kAchieveLoad); }

void QelGameClient::SendMadClassSelect(uint32_t charDataId) {
  LogInfo("[QelGame] SendMadClassSelect id={}", charDataId);
  // Noted before the send, so the id is in place by the time an answer is handled.
  QelIngressState::Current().MadClassPendingId = charDataId;
  Send(Opcode::MapEvent, kMadClass, kMadClassSelect, charDataId);
}

void QelGameClient::SendSkillHotkeyLoad() { Send(Opcode::SkillHotkey, QelSkillHotkeyOpcode::Load); }
void QelGameClient::SendSkillHotkeySoul() { Send(Opcode::SkillHotkey, QelSkillHotkeyOpcode::SkillSoul); }

void QelGameClient::SendSkillHotkeySave(const QelHotkeyProfileStore* store) {
  QelPacket packet(Opcode::SkillHotkey);
  // A null store means the client's own profiles. WriteSave fills the body directly, which is why
  // the packet is built by hand here.
  QelSkillHotkeyMessage::WriteSave(packet.Body, store ? store : &HotkeyProfiles);
  _socket->Send(packet);
}
