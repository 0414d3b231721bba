/*
 * Fills the elements of the clan page from the player's state and the clan's state, and wires its
 * buttons to the shared Social actions. Bind prepares the layouts, hides the page and then listens
 * to both states. A change of the clan redraws header, buttons and rows, while a change of the
 * player redraws only header and buttons. Both skip drawing while the page is hidden, so Show has
 * to draw afresh before it asks the server for the members.
 */
#include "ui/screens/social/tovriks_page_screen.h"

#include "engine/base/log.h"
#include "kit/amount_text.h"
#include "model/chat/msg_bus.h"
#include "model/social/tovriks_state.h"
#include "model/texts/ui_text.h"
#include "model/units/class_names.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "net/game_client/game_client.h"
#include "ui/core/kit/fit_text.h"
#include "ui/core/kit/optional_element.h"
#include "ui/core/notify.h"
#include "ui/core/safe_area.h"
#include "ui/core/ui_groups.h"
#include "ui/screens/social/clan_extras_panel.h"
#include "ui/screens/social/create_clan_name_screen.h"
#include "ui/screens/social/page_elements.h"
#include "ui/screens/social/party_actions.h"
#include "ui/screens/social/social_actions.h"

namespace {

constexpr double kCooldownSeconds = 5;
constexpr Color kOnline{0.2f, 1, 0.2f};
constexpr Color kOffline{0.55f, 0.55f, 0.55f};
constexpr Look kAddedButton = look::Framed({0.24f, 0.19f, 0.13f}, {.text = kWhite, .size = 12});

// These names are used twice: AddMissingButtons checks them to avoid adding a button again, and
// ShowDutyButtons finds the added buttons by them.
constexpr std::string_view kCreateButton = "btn_clan_create_runtime";
constexpr std::string_view kLeaveButton = "btn_clan_leave_runtime";
constexpr std::string_view kInfoButton = "btn_clan_info_runtime";
constexpr std::array kColumns = {"List_clan_Grade", "List_clan_ChrID", "List_clan_Level", "List_clan_Job"};
// An index into kColumns. It has to move with "List_clan_ChrID" if the columns are reordered.
constexpr size_t kNameColumn = 1;

// The texts stand in the order of kColumns. For a member who is offline only the name is given,
// and dots fill the rest.
std::array<std::string, kColumns.size()> ColumnsOf(const QelTovriksMemberInfo& member) {
  if (!member.Online) return {"....", member.Name, "....", "...."};
  return {std::string(QelTovriksDuty::Label(member.Duty)), member.Name, std::to_string(member.Level),
          QelTovriksPageScreen::ClassLabel(member.ClassId)};
}

void WriteHeader(Node& root) {
  const auto& player = QelPlayerState::Current();
  const auto& clan = QelTovriksState::Current();
  const bool inClan = Social::InClan();
  // Outside a clan the empty texts wipe what an earlier clan left in the header.
  WriteElement(root, "Text_clansName", inClan ? player.TovriksName : "");
  WriteElement(root, "Text_clan_Duty", inClan ? QelTovriksDuty::Label(player.Fame) : "");
  WriteElement(root, "Text_clan_MemberCount", fmt::format("{} / {}", clan.OnlineCount(), clan.Members.size()));
  WriteElement(root, "Text_clan_Page", std::to_string(clan.Page));
  if (const auto notice = WriteElement(root, "Text_clan_Notice", clan.Notice))
    CutToFit(*notice);  // "Clan Info" has all
  // Points stay blank until they have been loaded, so a missing answer doesn't look like a balance
  // of 0.
  const std::string points = clan.PointsLoaded ? Grouped(clan.ClanPoint) : "";
  // The second element is only tried in a layout that lacks the first.
  if (!WriteElement(root, "Text_clan_Point", points)) WriteElement(root, "Text_clan_NP", points);
  WriteElement(root, "Text_clan_Grade", inClan ? fmt::format("G{}", player.TovriksGrade) : "");
}

void ShowDutyButtons(Node& root) {
  // Switches all elements that match by id or name, so a layout may hold several, or none, of a
  // listed button.
  const auto show = [&](std::initializer_list<std::string_view> buttons, bool shown) {
    for (std::string_view button : buttons)
      for (const auto& element : FindElements(root, button, {.by = By::IdOrName})) element->SetActive(shown);
  };
  const bool inClan = Social::InClan();
  const bool assists = inClan && QelPlayerState::Current().Fame == QelTovriksDuty::ViceChief;
  // Admitting is open to the leader and the vice chief; appointing and removing are for the leader
  // alone.
  show({"btn_clan_admit"}, Social::LeadsClan() || assists);
  show({"btn_clan_Appoint", "btn_clan_Remove"}, Social::LeadsClan());
  show({"btn_clan_create", kCreateButton}, !inClan);
  show({"btn_clan_leave", "btn_clan_withdraw", kLeaveButton, kInfoButton}, inClan);
}

void TurnPage(int step) { QelTovriksState::Current().SetPage(QelTovriksState::Current().Page + step); }

void OnAdmit() {
  // Admits the target selected in the game world, not the row selected in the list.
  const auto target = QelTargetable::Current;
  if (target && target->ServerId > 0 && Social::Request(&QelGameClient::SendTovriksJoin, target->ServerId)) return;
  LogInfo("[Clan] Admit needs a selected target.");
}

void OnCreateClan() {
  // Asked again at the press, although ShowDutyButtons hides the button from clan members.
  if (Social::InClan()) return QelNotify::Ok("", QelText::ClanDenyAlreadyJoined());
  if (auto* dialog = QelCreateClanNameScreen::Instance()) dialog->Open();
}

}  // namespace

// A class without a known family shows its bare number.
std::string QelTovriksPageScreen::ClassLabel(uint16_t classId) {
  const std::string_view family = QelClassFamily(classId);
  return family.empty() ? std::to_string(classId) : std::string(family);
}

void QelTovriksPageScreen::Bind(const QelUifBuilder::BuildResult& ui) {
  _page.Bind(ui, QelUiGroups::PageTovriks.Ka, QelUiGroups::PageTovriks.El);
  // Each layout is wired once here, so Show can pick one by nation without wiring it again.
  _page.Each([this](Node& root) {
    WireRoot(root);
    AddMissingButtons(root);
  });
  Hide();
  QelTovriksState::Current().Changed.Set(*this, &QelTovriksPageScreen::Refresh);
  QelPlayerState::Current().Changed.Set(*this, &QelTovriksPageScreen::OnPlayerChanged);
}

void QelTovriksPageScreen::WireRoot(Node& root) {
  const auto wire = [&](std::string_view id, std::function<void()> action) { WireButtons(root, id, *this, action); };
  wire("btn_clan_refresh", [this] { RequestMemberList(false); });
  // Up goes back one page and down goes forward one.
  wire("btn_clan_up", [] { TurnPage(-1); });
  wire("btn_clan_down", [] { TurnPage(+1); });
  wire("btn_clan_admit", OnAdmit);
  wire("btn_clan_Appoint", [this] { ForSelected(Social::AppointAssistant); });
  wire("btn_clan_Remove", [this] { ForSelected(Social::RemoveMember); });
  wire("btn_clan_whisper", [this] { ForSelected(Social::Whisper); });
  // Unlike the three actions above, this one runs without a selected member too, and then gets an
  // empty name.
  wire("btn_clan_party", [this] { QelPartyActions::InviteTargetOrSelected(_selection.Name()); });
  wire("btn_clan_create", OnCreateClan);
  wire("btn_clan_leave", Social::LeaveClan);
  wire("btn_clan_withdraw", Social::LeaveClan);
  wire("btn_union", [this] { ToggleExtras(); });
}

void QelTovriksPageScreen::AddMissingButtons(Node& root) {
  const auto add = [&](std::string_view name, float x, std::string_view caption, std::function<void()> action) {
    // A layout that brings its own element of this name keeps it, and binding twice doesn't stack
    // two buttons.
    if (QelSafeArea::Find(root, name)) return;
    Panel(root, *this).AddButton(name, At(x, 8, 84, 24), caption, kAddedButton, std::move(action));
  };
  // Buttons are 84 wide with gaps of 8: the first ends at 92, so the next starts at 100 and the
  // third at 192.
  add(kCreateButton, 8, "Create", OnCreateClan);
  add(kLeaveButton, 100, "Leave", Social::LeaveClan);
  add(kInfoButton, 192, "Clan Info", [this] { ToggleExtras(); });
}

void QelTovriksPageScreen::Show() {
  // The page must be visible before Refresh, which draws nothing while it is hidden. The members
  // already known show at once, and the request then brings newer ones.
  _page.Show(QelPlayerState::Current().Nation);
  Refresh();
  RequestMemberList(true);
}

void QelTovriksPageScreen::Refresh() {
  // Follows the list even while hidden, so the selection doesn't fall behind the members before
  // the next Show.
  _selection.Follow(QelTovriksState::Current().Members);
  if (!IsVisible()) return;
  OnPlayerChanged();
  RebuildRows(*_page.Root());
}

void QelTovriksPageScreen::OnPlayerChanged() {
  if (!IsVisible()) return;
  WriteHeader(*_page.Root());
  ShowDutyButtons(*_page.Root());
}

void QelTovriksPageScreen::RebuildRows(Node& root) {
  // The old rows go first, so nothing stale remains if the layout has no name column and the
  // method returns early.
  DestroyAll(_rows);
  std::array<Ref<Node>, kColumns.size()> areas;
  std::ranges::transform(kColumns, areas.begin(), [&](const char* id) { return FindElement(root, id); });
  if (!areas[kNameColumn]) return;
  const auto& clan = QelTovriksState::Current();
  for (int row = 0; row < QelTovriksState::PageSize; ++row) {
    // Pages count from 1: with ten rows to a page, row 3 of page 2 is member (2 - 1) * 10 + 3 =
    // 13. The cast makes a negative result huge, so the bounds check below ends the loop for it
    // too.
    const auto index = size_t((clan.Page - 1) * QelTovriksState::PageSize + row);
    if (index >= clan.Members.size()) break;
    const auto texts = ColumnsOf(clan.Members[index]);
    const Look look{.text = clan.Members[index].Online ? kOnline : kOffline, .size = 11, .align = Align::Left};
    for (size_t column = 0; column < areas.size(); ++column) {
      // A layout may lack the grade, level or job column; its cells are then left out.
      if (!areas[column]) continue;
      // Each cell of a row gets the same action, so a click in any column selects the member. The
      // captured index counts through the whole list, not the page.
      _rows.push_back(AddPageRow({*areas[column], *this}, fmt::format("ClanRow_{}", row), row, texts[column], look,
                                 _selection.Is(index), [this, index] { Select(index); }));
    }
  }
}

void QelTovriksPageScreen::Select(size_t index) {
  _selection.Choose(int(index));
  Refresh();
}

void QelTovriksPageScreen::RequestMemberList(bool bypassCooldown) {
  // Without a clan there is nothing to ask for, and the list of the former clan is dropped.
  if (!Social::InClan()) return QelTovriksState::Current().Clear();
  QelGameClient* game = Social::Client();
  // The cooldown holds back the refresh button but not Show. It starts only when requests really
  // go out, and Show starts it as well, so a refresh within five seconds of opening does nothing.
  if (!game || (!bypassCooldown && _refreshCooldown.Running())) return;
  _refreshCooldown.Start(kCooldownSeconds);
  game->SendTovriksMemberReq();
  game->SendTovriksPointsReq();
}

void QelTovriksPageScreen::ForSelected(void (*action)(const std::string& name)) const {
  if (!_selection.Name().empty()) action(_selection.Name());
}

void QelTovriksPageScreen::ToggleExtras() {
  if (Node* root = _page.Root()) QelClanExtrasPanel::Attach(*root).Toggle();
}
