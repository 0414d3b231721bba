/*
 * Shows the friends page for the player's nation and carries out its buttons. The list, its page
 * number and its changes belong to QelFriendState; a change there calls Refresh, which rebuilds
 * the visible rows. The buttons for deleting, whispering and inviting act on the selected name,
 * while adding takes the current target. Update sends a regular report as long as the page is
 * visible.
 */
#include "ui/screens/social/friends_page_screen.h"

#include "model/chat/msg_bus.h"
#include "model/social/friend_state.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "net/game_client/game_client.h"
#include "ui/core/kit/optional_element.h"
#include "ui/core/ui_groups.h"
#include "ui/screens/social/page_elements.h"
#include "ui/screens/social/party_actions.h"
#include "ui/screens/social/social_actions.h"

namespace {

constexpr Color kOffline{0.55f, 0.55f, 0.55f};
constexpr Color kOnline{0.2f, 1, 0.2f};
constexpr Color kInParty{1, 0.35f, 0.35f};

// Being offline is checked first, so a friend who is offline is grey even if the entry says they
// are in the party.
Color ColorOf(const QelFriendEntry& entry) {
  if (!entry.Online()) return kOffline;
  return entry.InParty() ? kInParty : kOnline;
}

void TurnPage(int step) { QelFriendState::Current().SetPage(QelFriendState::Current().Page + step); }
void Remove(const std::string& name) { Social::Request(&QelGameClient::SendFriendRemove, name); }
void Invite(const std::string& name) { QelPartyActions::InviteTargetOrSelected(name); }

}  // namespace

// Both nations' roots are wired here, since the nation is only read in Show. The subscription
// stays while the page is hidden.
void QelFriendsPageScreen::Bind(const QelUifBuilder::BuildResult& ui) {
  _page.Bind(ui, QelUiGroups::PageFriends.Ka, QelUiGroups::PageFriends.El);
  _page.Each([this](Node& root) { WireRoot(root); });
  Hide();
  QelFriendState::Current().Changed.Set(*this, &QelFriendsPageScreen::Refresh);
}

void QelFriendsPageScreen::WireRoot(Node& root) {
  WireButtons(root, "btn_refresh", *this, &QelFriendsPageScreen::RequestList);
  WireButtons(root, "btn_page_up", *this, [] { TurnPage(-1); });
  WireButtons(root, "btn_page_down", *this, [] { TurnPage(+1); });
  WireButtons(root, "btn_add", *this, &QelFriendsPageScreen::OnAdd);
  WireButtons(root, "btn_delete", *this, [this] { WithSelected(Remove); });
  WireButtons(root, "btn_whisper", *this, [this] { WithSelected(Social::Whisper); });
  WireButtons(root, "btn_party", *this, [this] { WithSelected(Invite); });
}

// The page has to be visible before Refresh, which draws no rows otherwise. The friends already
// known appear at once, and the new list is asked for afterwards.
void QelFriendsPageScreen::Show() {
  _page.Show(QelPlayerState::Current().Nation);
  Refresh();
  RequestList();
}

void QelFriendsPageScreen::Refresh() {
  const auto& state = QelFriendState::Current();
  // Comes before the check for visibility, so the selection keeps up with the list while the page
  // is hidden.
  _selection.Follow(state.Friends);
  if (!IsVisible()) return;
  _page.SetText("string_page", std::to_string(state.Page));
  RebuildRows(*_page.Root());
}

void QelFriendsPageScreen::RebuildRows(Node& root) {
  DestroyAll(_rows);
  const auto list = FindElement(root, "List_Friends");
  if (!list) return;
  const auto& state = QelFriendState::Current();
  for (int row = 0; row < QelFriendState::PageSize; ++row) {
    // Pages count from 1. If PageSize were 10, row 3 of page 2 would be (2 - 1) * 10 + 3 = 13. The
    // index counts through the whole list, as the selection does, and a short last page ends the
    // loop early.
    const auto index = size_t((state.Page - 1) * QelFriendState::PageSize + row);
    if (index >= state.Friends.size()) break;
    const QelFriendEntry& entry = state.Friends[index];
    const bool chosen = _selection.Is(index);
    const Look look{
        .text = ColorOf(entry), .size = 12, .style = chosen ? FontStyle::Bold : FontStyle::Plain, .align = Align::Left};
    _rows.push_back(AddPageRow({*list, *this}, fmt::format("FriendRow_{}", row), row, entry.Name, look, chosen,
                               [this, index] { Select(index); }));
  }
}

// Refresh replaces the rows, the tapped one included, so that the new choice is drawn bold and the
// old one plain.
void QelFriendsPageScreen::Select(size_t index) {
  _selection.Choose(int(index));
  Refresh();
}

void QelFriendsPageScreen::RequestList() { Social::Request(&QelGameClient::SendFriendRequest); }

void QelFriendsPageScreen::OnAdd() {
  // The target must be a player with a name and a positive id; a missing target is ruled out
  // first, as the other checks read from it.
  const auto target = QelTargetable::Current;
  if (!target || !target->IsPlayer || target->DisplayName.empty() || target->ServerId < 1)
    return QelMsgBus::System("Target an online player, then Register.");
  Social::Request(&QelGameClient::SendFriendAdd, target->DisplayName);
}

// An empty name means that nobody is selected. The action is a plain function pointer, so a lambda
// with captures can't be passed.
void QelFriendsPageScreen::WithSelected(void (*action)(const std::string&)) const {
  if (_selection.Name().empty()) return QelMsgBus::System("Select a friend first.");
  action(_selection.Name());
}

void QelFriendsPageScreen::Update() {
  // The timer is asked only while the page is visible, so no report goes out for a hidden page.
  if (IsVisible() && _report.Due(Clock::Real())) Social::ReportFriends();
}
