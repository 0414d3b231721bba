/*
 * Shows the commands as two lists, categories on one side and the chosen category's commands on
 * the other, and runs the one that is tapped or named. Show starts at the first category and lets
 * Rebuild fill both lists; a tap on a category stores its index and rebuilds. A tap on a command
 * goes through Execute, the same way in as for callers that know only a name. The tables are
 * constant, so rows and handlers can refer to their names without copying them.
 */
#include "ui/core/root/cmd_list_screen.h"

#include "model/chat/msg_bus.h"
#include "model/units/player_state.h"
#include "ui/core/kit/optional_element.h"
#include "ui/core/kit/panel.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/root/cmd_actions.h"
#include "ui/core/ui_groups.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/screens/own_stall/buying_create_hud.h"
#include "ui/screens/social/party_actions.h"

namespace {

using namespace QelCmdActions;

constexpr Color kSelected{1, 1, 0.35f};

// Turns a number into a function without arguments, which is what Command::action can hold.
template <uint32_t Value>
void Emote() {
  SendEmote(Value);
}

template <bool Blocked>
void BlockTrade() {
  SetTradeBlocked(Blocked);
  QelMsgBus::System(Blocked ? "Trade requests blocked." : "Trade requests allowed.");
}

template <bool Blocked>
void BlockParty() {
  SetPartyBlocked(Blocked);
  QelMsgBus::System(Blocked ? "Party invites blocked." : "Party invites allowed.");
}

struct Command {
  std::string_view name;
  void (*action)() = nullptr;  // none: not available
};

// A name is both the key for Execute and, with its underscores replaced, the caption. It has to be
// unique across all the categories, because FindCommand stops at the first match.
constexpr Command kPrivate[] = {
    {"PM", OpenWhisperPrompt},
    {"Town", SendTown},
    {"Exit", ExitToCharacterSelect},
    {"Greeting", Emote<1>},
    {"Greeting2", Emote<2>},
    {"Greeting3", Emote<3>},
    {"Provoke", Emote<11>},
    {"Provoke2", Emote<12>},
    {"Provoke3", Emote<13>},
    {"Save", RequestDataSave},
    {"Recommend", OpenRecommendPrompt},
    {"Individual_Battle", OpenIndividualBattle},
};
constexpr Command kTrade[] = {
    {"Trade", TradeOrNpc},
    {"Block_Trade_Request", BlockTrade<true>},
    {"Allow_Trade_Request", BlockTrade<false>},
    {"Merchant", OpenMerchant},
    {"Buying_Merchant", [] { QelBuyingCreateHud::Ensure().Present(); }},
    {"ZUR", ToggleZur},
};
constexpr Command kParty[] = {
    {"Party", InviteParty},
    {"Quit_party", [] { QelPartyActions::DisbandOrLeave(); }},
    {"Seeking_Party", TogglePartyRecruit},
    {"Block_Party", BlockParty<true>},
    {"Allow_Party", BlockParty<false>},
};
constexpr Command kClan[] = {
    {"Join_Clan", ClanInviteTarget},
    {"Quit_Clan", ClanWithdraw},
    {"Ban_from_Clan", OpenClanPage},
    {"Command", OpenClanPage},
    {"Clan_War"},
    {"Surrender"},
    {"Appoint_as_Assistant_Clan_Leader", OpenClanPage},
    {"Clan_Chat", OpenClanPage},
    {"Clan_Battle"},
};
constexpr Command kTovriks[] = {{"Confederacy"}, {"Ban_Tovriks"}, {"Quit_Tovriks"}, {"Base"}, {"Declaration"}};
constexpr Command kGuardian[] = {{"Hide"}, {"Guard"},  {"Defend"}, {"Look_Out"}, {"Strategic_Formation"},
                                 {"Rest"}, {"Destroy"}};
constexpr Command kKing[] = {{"RoyalOrder"}, {"Prize"}, {"ExperiencePoint"}, {"DropRate"},
                             {"Rain"},       {"Snow"},  {"Clear"},           {"Reward"}};

struct Category {
  std::string_view name;
  std::span<const Command> commands;
};

constexpr Category kCategories[] = {{"Private", kPrivate}, {"Trade", kTrade},       {"Party", kParty}, {"Clan", kClan},
                                    {"Tovriks", kTovriks}, {"Guardian", kGuardian}, {"King", kKing}};

// Compares whole names with their underscores and case: "Clan_War" is found, "Clan War" isn't. The
// pointer leads into the constant tables and so stays valid; it is null for an unknown name.
const Command* FindCommand(std::string_view name) {
  for (const Category& category : kCategories)
    for (const Command& command : category.commands)
      if (command.name == name) return &command;
  return nullptr;
}

std::string Caption(std::string_view name) { return Replace(name, "_", " "); }

}  // namespace

void QelCmdListScreen::Bind(const QelUifBuilder::BuildResult& index) {
  _window.Bind(index, QelUiGroups::CmdList.Ka, QelUiGroups::CmdList.El);
  _window.OnClick("btn_cancel", *this, &QelCmdListScreen::Hide);
  Hide();
}

void QelCmdListScreen::Show() {
  _window.Show(QelPlayerState::Current().Nation);
  // The window may have failed to come up, and everything below needs its root.
  if (!IsVisible()) return;
  _category = 0;
  Rebuild();
  Node& root = *_window.Root();
  constexpr float kScale = 1.2f;  // a finger has to hit its rows
  root.rect->SetScale(Vec2(kScale)).PinTo({1, 0}).SetPos({-8, 96});
  QelMobilePanelLayout::RaisePanel(*root.rect);
  root.Get<WindowFrame>()->dismiss = [this] { Hide(); };
}

void QelCmdListScreen::Hide() { _window.Hide(); }

// A window that ComeBack has dealt with counts as the whole answer to the tap; only otherwise does
// the list switch between shown and hidden.
void QelCmdListScreen::Toggle() {
  if (WindowFrame::ComeBack(_window.Root())) return;
  IsVisible() ? Hide() : Show();
}

// An unknown name and a command without an action end alike, in Stub with the readable name:
// "Clan_War" is reported as "Clan War". The list closes in either case.
void QelCmdListScreen::Execute(std::string_view name) {
  if (const Command* command = FindCommand(name); command && command->action)
    command->action();
  else
    Stub(Caption(name));
  Hide();
}

// Makes both lists anew instead of recolouring them, since another category changes the commands
// as well as the highlighted row.
void QelCmdListScreen::Rebuild() {
  if (!IsVisible()) return;
  // AddRow places a row by the number of rows already in its vector, so leftovers would push the
  // new ones down.
  DestroyAll(_catRows);
  DestroyAll(_cmdRows);
  const auto categories = FindElement(*_window.Root(), "list_curtailment");
  for (size_t index = 0; index < std::size(kCategories); ++index) {
    // The index is captured by value, as the loop variable is gone by the time of the tap.
    const auto choose = [this, index] {
      _category = index;
      Rebuild();
    };
    AddRow(categories.get(), kCategories[index].name, index == _category, choose, _catRows, 1);
  }
  const auto commands = FindElement(*_window.Root(), "list_content");
  for (const Command& command : kCategories[_category].commands) {
    // The name is a view of a string literal in the tables, so the handler may keep it for as long
    // as it likes.
    const auto run = [this, name = command.name] { Execute(name); };
    AddRow(commands.get(), command.name, false, run, _cmdRows, 2);
  }
}

// Fills the list from the top, left to right and then down, with the row's number taken from the
// size of the vector. In two columns the fourth row has number 3: 3 % 2 puts its left edge at 0.5,
// and 3 / 2 puts it one row of 36 down. In one column number 2 sits 60 down, at 30 a row.
void QelCmdListScreen::AddRow(Node* list, std::string_view name, bool selected, std::function<void()> tap, Rows& rows,
                              int columns) {
  // A layout may lack one of the lists; the other is then still filled.
  if (!list) return;
  const float height = columns > 1 ? 36 : 30;
  const int number = int(rows.size());
  const float width = 1 / float(columns), left = float(number % columns) * width;
  // The division number / columns is meant to be one of integers, so that both cells of a line get
  // the same height.
  const Place place{
      .min = {left, 1}, .max = {left + width, 1}, .pos = {0, -height * float(number / columns)}, .size = {0, height}};
  const Look look{.text = selected ? kSelected : kWhite, .size = 12, .align = Align::Left};
  Text& caption = Panel(*list, *this).AddLabel(fmt::format("CmdRow_{}", name), place, Caption(name), look);
  caption.wrap = true;
  Node& row = caption.node();
  OnClick(row, *this, std::move(tap), Tap::Make);
  rows.emplace_back(row);
}
