/*
 * Turns a menu packet into labelled rows and sends the player's choice back. The constructor
 * settles the quest and whether it is ready; Rows and QuestActions both build on Buttons and give
 * out targets, which Choose turns into a packet. The label tests decide what counts as completing
 * or giving up, so a change to their words changes the buttons' meaning too.
 */
#include "ui/screens/npc/npc_menu.h"

#include "engine/base/log.h"
#include "kit/amount_text.h"
#include "kit/pick.h"
#include "model/chat/msg_bus.h"
#include "model/items/item_label.h"
#include "model/quests/quest_catalog.h"
#include "model/quests/quest_database.h"
#include "model/quests/quest_state.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"

using namespace NpcTexts;
using QelQuestTexts::CleanQuestText;

namespace {

constexpr int8_t kNoReward = -1;

// The kills stay counted after the reward, when there is nothing left to hand in.
bool IsQuestReady(uint16_t questId) {
  const QelQuestState& quests = QelQuestState::Current();
  const uint8_t state = quests.StateOf(questId);
  if (questId == 0 || state == QelQuestState::Finished) return false;
  // Finished kills are enough, even while the quest's state doesn't say Ready yet.
  return state == QelQuestState::Ready || QelQuestCatalog::ObjectivesComplete(questId, quests.TryGetKills(questId));
}

}  // namespace

std::string NpcTexts::ResolveSelectLabel(int32_t id, std::string (*clean)(std::string_view)) {
  constexpr int32_t kOkText = 18;
  // The menu text goes before the talk text. If neither leaves anything, id 18 reads "OK" and id
  // 25 reads "#25".
  for (const std::string_view text : {QelQuestDatabase::GetMenu(id), QelQuestDatabase::GetTalk(id)})
    if (std::string label = clean(text); !label.empty()) return label;
  if (id < 1) return "";
  return id == kOkText ? "OK" : fmt::format("#{}", id);
}

std::string NpcTexts::ResolveTalkText(int32_t id) { return CleanQuestText(QelQuestDatabase::ResolveHeader(id)); }

std::string NpcTexts::ResolveTalkTexts(std::span<const int32_t> ids) {
  std::vector<std::string> texts;
  for (const int32_t id : ids) {
    const std::string talk = CleanQuestText(QelQuestDatabase::GetTalk(id));
    // Tested after the cleaning, so a talk text of which nothing remains gives way to the menu
    // text.
    texts.push_back(talk.empty() ? CleanQuestText(QelQuestDatabase::GetMenu(id)) : talk);
  }
  std::erase(texts, "");
  return fmt::format("{}", fmt::join(texts, "\n"));
}

bool NpcTexts::IsGiveUpLike(std::string_view label) {
  return ContainsAny(label, {"give up", "giveup", "abandon", "cancel", "reject"});
}

bool NpcTexts::IsCompleteLike(std::string_view label) {
  const std::string word = Trim(label);
  // "OK" and "Yes" must be the whole label, else "Look around" would count as well.
  return ContainsAny(word, {"complete", "accept", "claim", "finish"}) || EqualFold(word, "OK") ||
         EqualFold(word, "Yes");
}

std::string NpcTexts::FormatRewards(std::span<const QelQuestGiveItem> items, std::string_view separator) {
  std::vector<std::string> names;
  for (const QelQuestGiveItem& item : items)
    if (item.ItemId != 0)
      names.push_back(ItemLabel(item.ItemId).name + (item.Count > 1 ? fmt::format(" x{}", Grouped(item.Count)) : ""));
  return fmt::format("{}", fmt::join(names, separator));
}

// An id outside 0 to 65535 becomes 0, no quest, where a bare cast would turn 70000 into quest
// 4464. _ready is worked out from _questId, so the members must stay declared in this order.
NpcMenu::NpcMenu(const QelSelectMsgPacket& packet)
    : _packet(packet),
      _questId(std::in_range<uint16_t>(packet.QuestId) ? uint16_t(packet.QuestId) : 0),
      _ready(IsQuestReady(_questId)) {}

bool NpcMenu::Offered() const {
  return _questId == 0 || QelQuestState::Current().StateOf(_questId) == QelQuestState::None;
}

std::vector<NpcMenu::Row> NpcMenu::Buttons() const {
  std::vector<Row> rows;
  // The target is the index in the packet, not in the rows: for the ids 0 and 5 the single row has
  // target 1.
  for (int i = 0; i < QelSelectMsgPacket::MaxButtons; ++i)
    if (const int32_t id = _packet.ButtonTextIds[i]; id >= 1) rows.push_back({ResolveSelectLabel(id), i});
  return rows;
}

std::vector<NpcMenu::Row> NpcMenu::Rows() const {
  std::vector<Row> rows = Buttons();
  if (_ready) {
    // A ready quest gets a way to hand it in even if the server sent only "Give up".
    if (std::ranges::none_of(rows, IsCompleteLike, &Row::label)) rows.insert(rows.begin(), {"Complete", kTurnIn});
    for (Row& row : rows) {
      if (IsCompleteLike(row.label))
        row.label = "Complete";
      else if (IsGiveUpLike(row.label))
        row.label = "Give Up";
    }
  }
  if (rows.empty()) rows.push_back({"OK", kNothing});
  return rows;
}

NpcMenu::Actions NpcMenu::QuestActions() const {
  Actions actions;
  // The first match wins for each action. A give-up button is never taken for completing, whatever
  // the quest's state.
  for (const Row& row : Buttons()) {
    if (IsGiveUpLike(row.label)) {
      if (actions.giveUp == kNothing) actions.giveUp = row.target;
    } else if (actions.complete == kNothing && (_ready || Offered() || IsCompleteLike(row.label))) {
      actions.complete = row.target;
    }
  }
  // With no fitting button, a ready quest is handed in through kTurnIn and an offered one answers
  // with button 0. A quest under way gets no complete action.
  if (actions.complete == kNothing && (_ready || Offered())) actions.complete = _ready ? kTurnIn : 0;
  return actions;
}

void NpcMenu::Choose(int target, uint16_t turnInProto) const {
  auto* game = GameClient(Gate::Gameplay);
  // This stops kNothing. Other targets must come from this menu, as they index its buttons
  // unchecked.
  if (!game || target < kTurnIn) return;
  if (target >= 0) {
    LogInfo("[NpcUi] SendSelectMsg index={} textId={} lua='{}'", target, _packet.ButtonTextIds[target],
            _packet.LuaFilename);
    return game->SendSelectMsg(uint8_t(target), _packet.LuaFilename, kNoReward);
  }
  // Only this menu's quest, should the NPC await several.
  if (const auto option = QelQuestCatalog::TryGetReadyTurnIn(turnInProto, _questId); option && option->HelperId) {
    LogInfo("[NpcUi] Complete via helper={} quest={}", option->HelperId, option->QuestId);
    return game->SendQuest(QelQuestOpcode::CheckEvent, option->HelperId);
  }
  // Without a helper the first button stands in, unless it would give the quest up.
  const int32_t first = _packet.ButtonTextIds[0];
  if (first < 1 || IsGiveUpLike(ResolveSelectLabel(first)))
    return QelMsgBus::System("Quest is ready — talk to the NPC again to claim.");
  game->SendSelectMsg(0, _packet.LuaFilename, kNoReward);
}
