// The server's menus and quest messages, as lists on the dialogue.
#include "engine/base/log.h"
#include "fx/audio_mgr.h"
#include "fx/sound_ids.h"
#include "model/chat/msg_bus.h"
#include "model/quests/quest_catalog.h"
#include "model/quests/quest_state.h"
#include "model/quests/quest_texts.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/screens/npc/npc_dialogue_screen.h"
#include "ui/screens/npc/npc_menu.h"
#include "ui/screens/npc/npc_quest_look_screen.h"
#include "ui/screens/npc/npc_ui_controller.h"
#include "ui/screens/npc/npc_windows.h"
#include "ui/screens/npc/page_quest_screen.h"
#include "world/npc/npc_catalog.h"
#include "world/npc/npc_special.h"
#include "world/npc/npc_unit.h"

namespace {

namespace Windows = NpcWindows;

// The dialogue itself is not in this set, so hiding these leaves it open. HandleSelectMsg relies
// on that when it asks right afterwards whether the dialogue is still visible.
constexpr Windows::Set kBesideMenus =
    Windows::SelectMsg | Windows::Shops | Windows::Inn | Windows::Talk | Windows::QuestLook;

// The label may be a function or a pointer to a member, as transform calls it through std::invoke.
// Order and count are kept, so the index of a tapped label is also the index of its row.
template <class Rows, class Label>
std::vector<std::string> Labels(const Rows& rows, Label label) {
  std::vector<std::string> labels;
  std::ranges::transform(rows, std::back_inserter(labels), label);
  return labels;
}

void TellKill(const QelQuestPacket& quest) {
  if (quest.KillSubOpcode == QelQuestCountPanelSub::Update && quest.QuestId != 0)
    QelMsgBus::System(fmt::format("{}: kill {}", QelQuestTexts::ResolveTitle(quest.QuestId), quest.KillCount));
}

// A state without a case here says nothing to the player, and neither does a message without a
// quest.
void TellState(const QelQuestPacket& quest) {
  if (quest.QuestId == 0) return;
  const std::string title = QelQuestTexts::ResolveTitle(quest.QuestId);
  switch (quest.State) {
    case QelQuestState::Taken: return QelMsgBus::System("Quest started: " + title);
    case QelQuestState::Ready: return QelMsgBus::System("Quest ready: " + title);
    case QelQuestState::Finished:
      QelMsgBus::System("Quest finished: " + title);
      QelAudioMgr::Ensure().PlayUi(QelSoundIds::QuestComplete);
  }
}

}  // namespace

// Settles the pending pick, then chooses between ignoring the menu, opening the warehouse,
// changing the text of the open dialogue, and opening a new list.
void QelNpcUiController::HandleSelectMsg(const QelSelectMsgPacket& menu) {
  constexpr uint8_t kSilentFlag = 7;
  _picking.Take();
  auto* dialogue = QelNpcDialogueScreen::Instance();
  std::string npcName = QelNpcCatalog::TryGetNpcName(menu.EventSid);
  if (npcName.empty()) npcName = ResolveNpcName(menu.EventSid);
  LogInfo("[NpcUi] SelectMsg eventSid={} quest={} lua='{}' name='{}' dialogue={}", menu.EventSid, menu.QuestId,
          menu.LuaFilename, npcName, dialogue ? "True" : "False");
  // Leaves before any window is hidden, so such a message does not disturb what the player has
  // open.
  if (menu.EventSid == 0 && menu.Flag == kSilentFlag) return;
  // Either sign is enough. The name also serves a talk in which only the NPC's id is known and
  // there is no unit to ask.
  if (QelNpcSpecial::IsWarehouse(_activeNpc.get()) || QelNpcSpecial::IsWarehouseName(npcName))
    return OpenWarehouseFromNpc();
  Windows::Hide(kBesideMenus);
  // A menu with nothing but talk replaces the text of a visible dialogue and keeps its rows. If
  // that text resolves to nothing, the old one stays. With no visible dialogue, even such a menu
  // is opened as a list.
  if (!dialogue || !dialogue->IsVisible() || !NpcMenu(menu).IsTalkOnly()) return OpenSelectMsgOnDialogue(menu, npcName);
  if (const std::string talk = NpcTexts::ResolveTalkText(menu.HeaderTextId); !talk.empty()) dialogue->SetTalk(talk);
}

// The stash is emptied before the menu is handled, so each stashed menu is shown once and a second
// call does nothing.
void QelNpcUiController::OpenStashedSelectMsg() {
  if (const auto menu = std::exchange(_stashedSelectMsg, std::nullopt)) HandleSelectMsg(*menu);
}

// Also called by HandleRewards to draw a shown menu again, so the header is put together anew from
// the present kills and rewards on each call.
void QelNpcUiController::OpenSelectMsgOnDialogue(const QelSelectMsgPacket& packet, const std::string& npcName) {
  auto* dialogue = QelNpcDialogueScreen::Instance();
  if (!dialogue) return LogError("[NpcUi] SelectMsg received but NpcDialogue is not bound");
  // Returns before the menu is remembered, so a reward list that comes later does not bring the
  // craft menu up as a list.
  if (packet.Flag == NpcMenu::kCraftFlag) return OpenCraftWindow();
  const NpcMenu menu(packet);
  std::string header = NpcTexts::ResolveTalkText(packet.HeaderTextId);
  if (const uint16_t quest = menu.QuestId())
    header = QelQuestTexts::FormatQuestLook(quest, header, QelQuestState::Current().TryGetKills(quest),
                                            NpcTexts::FormatRewards(_lastRewards, "\n"));
  const std::vector<NpcMenu::Row> rows = menu.Rows();
  _lastSelectMsg = {packet, npcName};
  LogInfo("[NpcUi] SelectMsg → NpcDialogue quest={} ready={} rows={}", menu.QuestId(), menu.Ready() ? "True" : "False",
          rows.size());
  // The callback holds copies of the menu and its rows, since the packet may be gone by the time
  // of the tap. The proto is fixed here too: the NPC whose quest list was last picked from, else
  // the active unit's, whoever becomes active later.
  dialogue->OpenList(npcName, header, Labels(rows, &NpcMenu::Row::label),
                     [menu, rows, proto = TurnInProto()](uint8_t row) { menu.Choose(rows[row].target, proto); });
}

bool QelNpcUiController::ShouldOpenQuestLook(const QelSelectMsgPacket& packet) {
  const NpcMenu menu(packet);
  return !menu.Offered() && QelQuestCatalog::HasHuntOrCollect(menu.QuestId());
}

// Falls back to the dialogue when the quest look window is not bound, so the menu still reaches
// the player.
void QelNpcUiController::OpenSelectMsgOnQuestLook(const QelSelectMsgPacket& packet, const std::string& npcName) {
  auto* window = QelNpcQuestLookScreen::Instance();
  if (!window) {
    LogError("[NpcUi] SelectMsg quest look requested but NpcQuestOnlyLook is not bound");
    return OpenSelectMsgOnDialogue(packet, npcName);
  }
  if (packet.Flag == NpcMenu::kCraftFlag) return OpenCraftWindow();
  const NpcMenu menu(packet);
  const NpcMenu::Actions actions = menu.QuestActions();
  QelNpcQuestLookScreen::Quest quest{.npcName = npcName,
                                     .title = menu.QuestId() ? QelQuestTexts::ResolveTitle(menu.QuestId()) : "",
                                     .id = menu.QuestId(),
                                     .kills = QelQuestState::Current().TryGetKills(menu.QuestId()),
                                     .rewards = _lastRewards,
                                     .offer = menu.Offered(),
                                     .ready = menu.Ready()};
  // The order matters, since the description falls back on the title. Without a quest id or a talk
  // text, the title becomes the NPC's name and the description then takes that same name.
  if (quest.title.empty()) quest.title = npcName;
  quest.description = NpcTexts::ResolveTalkText(packet.HeaderTextId);
  if (quest.description.empty()) quest.description = quest.title;
  const uint16_t proto = TurnInProto();
  quest.onComplete = [menu, actions, proto] { menu.Choose(actions.complete, proto); };
  // A negative index means that the menu has no such action. The callback then stays unset, and
  // menu.Choose is not called with an index below zero.
  if (actions.giveUp >= 0)
    quest.onGiveUp = [menu, actions, script = packet.LuaFilename] {
      LogInfo("[NpcUi] GiveUp SelectMsg index={} lua='{}'", actions.giveUp, script);
      menu.Choose(actions.giveUp, 0);
    };
  _lastSelectMsg = {packet, npcName};
  LogInfo("[NpcUi] SelectMsg → NpcQuestOnlyLook quest={} offer={} ready={}", quest.id, quest.offer ? "True" : "False",
          quest.ready ? "True" : "False");
  window->Open(quest);
}

// Sorts the message by its opcode, with quest states as the default, and then refreshes the
// journal whatever the message was. The journal ignores this while it is hidden.
void QelNpcUiController::HandleQuest(const QelQuestPacket& quest) {
  constexpr uint8_t kUnused = 8;
  switch (quest.Opcode) {
    case QelQuestOpcode::QuestList:
    case kUnused: break;
    case QelQuestOpcode::NpcMenus: HandleNpcMsg(quest.QuestHelperId, quest.NpcId); break;
    case QelQuestOpcode::CountPanel: TellKill(quest); break;
    case QelQuestOpcode::RewardList: HandleRewards(quest.GiveItems); break;
    case QelQuestOpcode::ShowMap: QelMsgBus::System(fmt::format("Quest map helper={}", quest.QuestHelperId)); break;
    default: TellState(quest);
  }
  if (auto* journal = QelPageQuestScreen::Instance()) journal->Refresh();
}

// Shows the quests that an NPC has to talk about. The options come from the local catalog by the
// NPC's proto. The message supplies only the header text and the proto, and a proto of 0 stands
// for the active unit's.
void QelNpcUiController::HandleNpcMsg(uint32_t talkOrHelperId, uint16_t npcProto) {
  // Rewards and menu belong to the talk before. Were the menu kept, the next reward list would
  // draw it over this list, as HandleRewards reopens whatever is remembered.
  _lastRewards.clear();
  _lastSelectMsg.reset();
  _picking.Drop();
  const uint16_t proto = npcProto ? npcProto : ActiveProto();
  auto options = QelQuestCatalog::CollectNpcTalkOptions(proto);
  const std::string header = NpcTexts::ResolveTalkText(int32_t(talkOrHelperId));
  const std::string npcName = ResolveNpcName(0);
  auto* dialogue = QelNpcDialogueScreen::Instance();
  if (!dialogue) return LogError("[NpcUi] NpcMsg received but NpcDialogue is not bound");
  Windows::Hide(kBesideMenus | Windows::Anvil);
  // With nothing to choose, the header goes to the chat and no list opens. A header that only
  // repeats the NPC's name is dropped.
  if (options.empty()) {
    LogInfo("[NpcUi] NpcMsg empty list npc={} talk={}", proto, talkOrHelperId);
    if (!header.empty() && header != npcName) QelMsgBus::System(header);
    return;
  }
  // The minimum keeps resize from growing the list with blank options: 3 stay 3, and a longer list
  // is cut to MaxButtons.
  options.resize(std::min<size_t>(options.size(), QelSelectMsgPacket::MaxButtons));
  LogInfo("[NpcUi] NpcMsg list npc={} talk={} options={}", proto, talkOrHelperId, options.size());
  // All refusals come before Begin, so a tap that sends nothing does not leave the controller
  // waiting for an answer. While one pick is under way, further taps are ignored.
  const auto pick = [this, options, proto](uint8_t row) {
    auto* game = GameClient(Gate::Gameplay);
    if (!game || options[row].HelperId == 0 || _picking.Busy()) return;
    _picking.Begin();
    LogInfo("[NpcUi] NpcMsg pick helper={} npc={}", options[row].HelperId, proto);
    game->SendQuest(QelQuestOpcode::CheckEvent, options[row].HelperId);
    // TurnInProto prefers this to the active unit, so the menu that answers the pick is tied to
    // the NPC whose list was shown.
    _awaitSelectNpcProto = proto;
  };
  dialogue->OpenList(npcName, header, Labels(options, &QelQuestCatalog::TalkOption::Label), pick, false);
}

// A menu that is open shows them from now on.
void QelNpcUiController::HandleRewards(const std::vector<QelQuestGiveItem>& items) {
  // An empty list is stored as well and so wipes earlier rewards, though nothing is said in the
  // chat.
  _lastRewards = items;
  if (!items.empty()) QelMsgBus::System("Quest reward: " + NpcTexts::FormatRewards(items, ", "));
  // The remembered menu is copied on purpose. OpenSelectMsgOnDialogue takes references and assigns
  // to _lastSelectMsg, so passing the member's own parts would have it read what it is
  // overwriting.
  if (const auto shown = _lastSelectMsg; shown && Windows::AnyVisible(Windows::Dialogue))
    OpenSelectMsgOnDialogue(shown->menu, shown->npcName);
}
