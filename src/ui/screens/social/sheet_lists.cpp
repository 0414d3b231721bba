/*
 * Fills a sheet's exported layout with the player's quests and wires its panel for founding a
 * clan. ShowQuests removes the rows of the last call, finds or builds a scroll list and adds a row
 * for each ready or taken quest. The clan part finds its panel through createTarget, which
 * WireCreateOn sets, and passes the typed name on. Rows and panel are held in variables of this
 * namespace, so they serve one sheet at a time.
 */
#include "ui/screens/social/sheet_lists.h"

#include "boot/ui_fonts.h"
#include "engine/base/log.h"
#include "model/quests/quest_catalog.h"
#include "model/quests/quest_state.h"
#include "model/texts/ui_text.h"
#include "net/game_client/game_client.h"
#include "ui/core/kit/optional_element.h"
#include "ui/core/kit/text_look.h"
#include "ui/core/notify.h"
#include "ui/core/root/game_ui.h"
#include "ui/core/safe_area.h"
#include "ui/mobile/export_overlay.h"
#include "ui/screens/npc/quest_row.h"
#include "ui/screens/social/create_clan_name_screen.h"
#include "ui/screens/social/page_elements.h"
#include "ui/screens/social/social_actions.h"
#include "world/quest_goto.h"

using namespace QelQelmExportSheetLists;
using QelQelmExportHudWindow::FindPath;

namespace {

constexpr std::string_view kList = "QuestListUi";
constexpr Vec2 kLeft{0, 0.5f};
constexpr Vec2 kRight{1, 0.5f};
constexpr Look kRow = look::Framed({0.14f, 0.12f, 0.10f, 0.95f});
constexpr Look kTitle{.text = {0.96f, 0.93f, 0.82f}, .size = 13, .align = Align::Left};
constexpr Look kNoQuests{.text = {0.78f, 0.74f, 0.62f}};
constexpr Look kGo =
    look::Framed({0.38f, 0.29f, 0.12f}, {.text = {1, 0.9f, 0.5f}, .size = 15, .style = FontStyle::Bold});

std::vector<Ref<Node>> spawned;
// The button actions are plain functions that can't capture anything, so they find their panel
// through this. The last WireCreateOn call wins; before the first one, CreateRoot looks for an
// active "CharacterInfo".
Ref<Node> createTarget;

// ---- Quests

Node* QuestParent(Node& exported) {
  // The paths are tried in order, and a node without a rect is passed over, since the list needs
  // one to be laid out in. The last resort is the exported root itself.
  for (std::string_view path : {kQuestsPath, std::string_view("CharacterInfoPanel")})
    if (const auto found = FindPath(exported, path); found && found->rect) return found.get();
  return exported.rect ? &exported : nullptr;
}

// A panel that isn't for quests alone keeps all but its own quest rows.
void HideAuthoredRows(Node& parent, bool onlyQuests) {
  for (Node* child : parent.Children()) {
    const bool showsQuests = BeginsFold(child->Name(), "SlotQuest") || ContainsFold(child->Name(), "Scroll");
    // The list made here is spared, or a second call would hide it along with the authored rows.
    // In a panel with other content, only "SlotQuest…" and scroll children go.
    if (!child->Named(kList) && (onlyQuests || showsQuests)) child->SetActive(false);
  }
}

Node* EnsureQuestList(Node& exported) {
  Node* parent = QuestParent(exported);
  if (!parent) return nullptr;
  HideAuthoredRows(*parent, parent == &exported || ContainsFold(parent->Name(), "Quest"));
  if (const auto list = QelSafeArea::Find(*parent, kList)) {
    if (const auto content = list->Child("Viewport/Content"); content && content->rect) return content.get();
    // A list without usable content can't take rows, so it is removed and built anew below.
    Destroy(*list);
  }
  Node& content = Panel(*parent, *parent->rect).AddList(kList, Stretched(8, 8, 8, 8)).node();
  // This is the name that the lookup above searches for, so that the next call uses the list
  // again.
  content.Parent()->SetName("Viewport");
  content.Above<ScrollView>()->wheel = 24;
  QelUiFonts::EnsureScope(&content, 10, 15);
  return &content;
}

void SpawnQuestRow(const Panel& content, uint16_t questId, uint8_t state) {
  const Color accent = QuestRow::Accent(state);
  const Panel row = content.AddBox(fmt::format("QuestRow_{}", questId), Tall(46), kRow);
  row.AddBox("Accent", {.min = {0, 0}, .pivot = kLeft, .size = {4, 0}}, {.color = accent});
  row.AddBox("Chip", Pinned(kLeft, {10, 0}, 54, 20), {.color = accent.WithAlpha(0.22f)})
      .AddLabel("Text", Stretched(), QuestRow::Status(state), look::Bold(10, accent));
  row.AddParagraph("Title", Stretched(72, 2, 64, 2), QuestRow::TitleWithProgress(questId, state, 10), kTitle).rich =
      true;
  // The id and state are captured by value, as they were when the row was made. A changed quest
  // needs another ShowQuests call for its button to follow.
  row.AddButton("ButtonGo", Pinned(kRight, {-6, 0}, 52, 34), "GO", kGo,
                [=] { QelQuestGoto::Ensure().GoToQuest(questId, state); });
  spawned.push_back(row.node());
}

// ---- Founding a clan

Ref<Node> CreateRoot() { return createTarget ? createTarget : Node::FindActive("CharacterInfo"); }

Ref<Node> FindCreatePanel() {
  const auto root = CreateRoot();
  return root ? FindPath(*root, kCreatePath) : nullptr;
}

std::string TypedName() {
  const auto root = CreateRoot();
  if (!root) return "";
  auto element = FindPath(*root, fmt::format("{}/InputFieldName", kCreatePath));
  // If the field isn't at its usual path, one of that name anywhere below the root will do, in
  // upper or lower case.
  if (!element) element = root->Find("InputFieldName", Case::Ignore);
  const auto field = element ? element->Below<InputField>() : nullptr;
  return field ? Trim(field->Value()) : "";
}

void OnCreateClan() {
  if (Social::InClan()) return QelNotify::Ok("", QelText::ClanDenyAlreadyJoined());
  if (const auto panel = FindCreatePanel()) {
    panel->Parent()->SetActive(true);
    panel->SetActive(true);
  } else if (auto* dialog = QelCreateClanNameScreen::Instance()) {
    dialog->Open();
  }
}

void SubmitCreateFromPanel() {
  const std::string name = TypedName();
  // Without a name, the button opens the panel or dialog for typing one, and nothing is sent.
  if (name.empty()) return OnCreateClan();
  Social::FoundClan(name);
}

void HideCreatePanel() {
  auto panel = FindCreatePanel();
  // The root given to WireCreateOn may be the create panel itself. A search beneath it then finds
  // nothing, so the root is hidden instead.
  if (const auto root = CreateRoot(); !panel && root && root->Named("PanelCreate", Case::Ignore)) panel = root;
  if (panel) panel->SetActive(false);
  if (auto* ui = QelGameUi::Instance()) ui->ShowTovriksPageInSheet();
}

void WireBtn(Node& root, std::string_view pathOrName, void (*action)()) {
  const auto element = FindPath(root, pathOrName);
  if (const auto button = element ? element->Below<Button>() : nullptr) OnClick(button->node(), *button, action);
}

}  // namespace

void QelQelmExportSheetLists::ShowQuests(Node& exported) {
  ClearSpawned();
  Node* list = EnsureQuestList(exported);
  if (!list) return LogWarning("[Sheet] Quest panel missing");
  const Panel content(*list, *list->rect);
  QelQuestCatalog::EnsureLoaded();
  auto quests = QelQuestState::Current().States;
  std::ranges::sort(quests, {}, &QelQuestListEntry::QuestId);
  // Ready quests come first, each group by rising id: 7 taken, 3 taken and 9 ready give 9, 3, 7.
  // Quests in another state get no row.
  for (const uint8_t state : {QelQuestState::Ready, QelQuestState::Taken})
    for (const QelQuestListEntry& quest : quests)
      if (quest.State == state) SpawnQuestRow(content, quest.QuestId, state);
  // The label joins the spawned rows, so that the next call clears it like them.
  if (spawned.empty()) spawned.push_back(content.AddLabel("EmptyLabel", Tall(36), "No quests yet.", kNoQuests).node());
}

void QelQelmExportSheetLists::ClearSpawned() { DestroyAll(spawned); }

void QelQelmExportSheetLists::WireCreateOn(Node& createPanel) {
  createTarget = createPanel;
  WireBtn(createPanel, "ButtonCreate", SubmitCreateFromPanel);
  WireBtn(createPanel, "ButtonCancel", HideCreatePanel);
  createPanel.SetActive(true);
}

void QelQelmExportSheetLists::RequestClan() { Social::Request(&QelGameClient::SendTovriksMemberReq); }
