/*
 * Lays out the labels and buttons once, and stores each changing label together with a function
 * that reads its text from the player. Refresh runs through these pairs, so a new line needs only
 * a label and a source. Buttons change no player data themselves: they send a request or open a
 * dialog, and new numbers show at the next Refresh after the state has changed. Three sub pages
 * share the bottom area, with one visible at a time.
 */
#include "ui/screens/status/book/book_character_page.h"

#include "kit/amount_text.h"
#include "kit/code_text.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "ui/screens/social/social_actions.h"
#include "ui/screens/status/book/book_widgets.h"

using namespace Book;

namespace {

using Player = QelPlayerState;

// What a line shows, made from fields of the player.
auto Number(auto field) {
  // The field is a pointer to a member, and the player is passed in at each Refresh, so a source
  // never holds on to an old player object.
  return [=](const Player& player) { return Grouped(player.*field); };
}
auto Amount(auto field) {
  return [=](const Player& player) { return Grouped(player.*field); };
}
auto Amounts(auto first, auto second) {
  return [=](const Player& player) { return OutOf(player.*first, player.*second); };
}
auto WithBonus(auto base, auto fromItems) {
  return [=](const Player& player) { return BookCharacterPage::StatText(player.*base, player.*fromItems); };
}

}  // namespace

// The bonus is left out when it is zero: 60 and 12 give "60 (+12)", 60 and 0 give "60".
std::string BookCharacterPage::StatText(int base, int fromItems) {
  return fromItems ? fmt::format("{} (+{})", base, fromItems) : std::to_string(base);
}

std::string_view BookCharacterPage::RaceName(uint8_t race) {
  static constexpr CodeText kRaces[] = {
      {1, "Ark Torvak"}, {2, "Torvak"},         {3, "Wrinkle Torvak"},   {4, "Puri Torvak"},
      {11, "Barbarian"}, {12, "Va Revad Male"}, {13, "Va Revad Female"},
  };
  // A code outside the table, such as 5, shows as "-".
  return TextFor(kRaces, race, "-");
}

void BookCharacterPage::Build(const Panel& page, Dialogs dialogs) {
  // Has to be stored before BuildStats, which hands openSetPoints to a button.
  _dialogs = std::move(dialogs);
  // A second Build starts with no values, or Refresh would go on writing to the labels of the
  // earlier page.
  _values.clear();
  for (const float y : {28, 54, 78, 104, 130, 156, 182, 208, 234, 266, 308, 350, 392}) Rule(page, y);
  BuildIdentity(page);
  BuildStats(page);
  BuildSubPages(page);
}

void BookCharacterPage::AddPair(const Panel& page, float y, Entry left, Entry right) {
  const auto [leftValue, rightValue] = Pair(page, left.caption, right.caption, y);
  _values.push_back({leftValue, std::move(left.source)});
  _values.push_back({rightValue, std::move(right.source)});
}

void BookCharacterPage::AddFull(const Panel& page, float y, Entry entry) {
  _values.push_back({Full(page, entry.caption, y), std::move(entry.source)});
}

void BookCharacterPage::BuildIdentity(const Panel& page) {
  // A plain member pointer serves as a source, since std::function applies it to the player it is
  // given.
  _values.push_back({Label(page, "", At(40, 2, 392, 24), 16, look::kGold, Align::Center), &Player::Name});
  // The second number is the rebirth level, not a limit for the first.
  AddPair(page, 32, {"Level", Amounts(&Player::Level, &Player::RebirthLevel)}, {"Job", &Player::ClassLabel});
  // RaceName gives a string_view, which doesn't turn into the std::string of a Source by itself,
  // hence the explicit conversion.
  AddPair(page, 56, {"Nation", [](const Player& player) { return std::string(player.NationLabel()); }},
          {"Race", [](const Player& player) { return std::string(RaceName(player.Race)); }});
  AddFull(page, 82, {"Alliance Point", Amount(&Player::ClanLoyalty)});
  AddFull(page, 108, {"Game Cash", Amount(&Player::TovrikCash)});
  AddFull(page, 134, {"Experience Points", Amounts(&Player::Exp, &Player::ExpNext)});
  // Here too the second number is no limit: it is the month's share of loyalty.
  AddFull(page, 160, {"National Point", Amounts(&Player::Loyalty, &Player::LoyaltyMonthly)});
  AddPair(page, 186, {"Attack", Number(&Player::Attack)}, {"Defense", Number(&Player::Guard)});
  AddPair(page, 212, {"Weight", Amounts(&Player::Weight, &Player::WeightMax)},
          {"Manner", Amount(&Player::MannerPoint)});
}

void BookCharacterPage::BuildStats(const Panel& page) {
  Label(page, "Stat Point", At(14, 240, 90, 24), 13, look::kGold);
  Text& points = Label(page, "0", At(108, 240, 70, 24), 16, PointColor);
  points.node().SetName("StatPoints");
  _values.push_back({points, Number(&Player::BonusPoints)});
  TextButton(page, "Set All", At(300, 238, 150, 26), _dialogs.openSetPoints);
  AddStat(page, 268, Str, {"STR", WithBonus(&Player::Str, &Player::StrItem)});
  // HP stands for the field Sta and MP for Cha, which the rebirth page captions STA and CHA.
  AddStat(page, 268, Hp, {"HP", WithBonus(&Player::Sta, &Player::StaItem)});
  AddStat(page, 310, Dex, {"DEX", WithBonus(&Player::Dex, &Player::DexItem)});
  AddStat(page, 310, Mp, {"MP", WithBonus(&Player::Cha, &Player::ChaItem)});
  AddStat(page, 352, Int, {"INT", WithBonus(&Player::Intel, &Player::IntelItem)});
}

void BookCharacterPage::AddStat(const Panel& page, float y, Stat stat, Entry entry) {
  // STR and HP share one height, as do DEX and MP, so the two groups lie on top of each other and
  // their contents must keep to opposite halves. INT has its row to itself.
  const bool onTheRight = stat == Hp || stat == Mp;
  const Panel line = page.AddGroup(entry.caption, At(0, y, Width, 38));
  Label(line, entry.caption, onTheRight ? At(226, 0, 40, 38) : At(14, 0, 48, 38), 14, look::kGold);
  Text& value = Label(line, "0", At(onTheRight ? 264 : 62, 0, 100, 38), 14, ValueColor, Align::Right);
  value.node().SetName("Value");
  _values.push_back({value, std::move(entry.source)});
  // The button is kept by its stat so that Refresh can highlight the one pressed last.
  _statButtons[stat] = TextButton(line, "P", At(onTheRight ? 372 : 170, 2, 44, 34), [this, stat] { Spend(stat); });
}

void BookCharacterPage::BuildSubPages(const Panel& page) {
  static constexpr const char* kCaptions[] = {"Resistance", "Rebirth Reset", "Stat Reset"};
  static constexpr const char* kNames[] = {"Resistance", "Rebirth", "StatReset"};
  for (size_t i = 0; i < _subPages.size(); ++i) {
    // Tabs are 144 wide in steps of 148, so the third starts at 12 + 296 = 308 and ends at 452.
    const Place place = At(12 + 148 * float(i), 400, 144, 26);
    _subPages[i].tab = TextButton(page, kCaptions[i], place, [this, i] { SelectSub(i); });
    // All three groups take the same place, and SelectSub hides all but one.
    _subPages[i].page = page.AddGroup(kNames[i], At(0, 432, Width, 90));
  }
  BuildResistances(_subPages[0].page);
  BuildRebirth(_subPages[1].page);
  BuildStatReset(_subPages[2].page);
  // Comes last, since it touches each tab and page. A rebuilt page opens on the sub page that was
  // chosen before.
  SelectSub(_sub);
}

void BookCharacterPage::BuildResistances(const Panel& page) {
  AddPair(page, 4, {"Flame Attack", Number(&Player::ResistFire)}, {"Magic Attack", Number(&Player::ResistMagic)});
  AddPair(page, 30, {"Glacier Attack", Number(&Player::ResistCold)}, {"Curse Attack", Number(&Player::ResistDisease)});
  AddPair(page, 56, {"Lightning Attack", Number(&Player::ResistLightning)},
          {"Poison Attack", Number(&Player::ResistPoison)});
  // Each line lies 22 below the start of its pair: 4 + 22 = 26.
  for (const float y : {26, 52, 78}) Rule(page, y);
}

void BookCharacterPage::BuildRebirth(const Panel& page) {
  // The order must match the indexes of RebirthStat, as the loop uses one counter for both.
  static constexpr const char* kStats[] = {"STR", "STA", "DEX", "INT", "CHA"};
  Label(page, "Rebirth", At(14, 4, 80, 22), 13, LabelColor);
  _values.push_back({Label(page, "0", At(100, 4, 80, 22), 13, ValueColor), Number(&Player::RebirthLevel)});
  for (size_t i = 0; i < std::size(kStats); ++i) {
    // Two columns, filled row by row: INT, with i = 3, lands at x 220 and y 50, and CHA at x 0 and
    // y 68.
    const float x = 220 * float(i % 2);
    const float y = 32 + 18 * float(i / 2);
    Label(page, kStats[i], At(14 + x, y, 48, 18), 13, LabelColor);
    _values.push_back({Label(page, "0", At(68 + x, y, 80, 18), 13, ValueColor),
                       [i](const Player& player) { return std::to_string(player.RebirthStat[i]); }});
  }
  TextButton(page, "Reset", At(342, 4, 108, 26), [this] {
    // Nothing is sent until the question is answered with yes.
    _dialogs.ask("Reset rebirth stat points?", [] { Social::Request(&QelGameClient::SendAllRebirthPointChange); });
  });
}

void BookCharacterPage::BuildStatReset(const Panel& page) {
  Label(page, "This returns your stat points.", At(16, 8, 440, 28), 13, ValueColor, Align::Center).wrap = true;
  TextButton(page, "Reset", At(166, 44, 140, 30), [this] {
    _dialogs.ask("Reset stat points?", [] { Social::Request(&QelGameClient::SendAllPointChange); });
  });
}

void BookCharacterPage::SelectSub(size_t sub) {
  _sub = sub;
  for (size_t i = 0; i < _subPages.size(); ++i) {
    _subPages[i].page.node().SetActive(i == sub);
    Highlight(*_subPages[i].tab, i == sub);
  }
}

void BookCharacterPage::Refresh() {
  // Values on hidden sub pages are written too, so switching tabs needs no Refresh.
  for (const Value& value : _values) value.text->Set(value.source(Player::Current()));
  for (const auto& [stat, button] : _statButtons) Highlight(*button, stat == _statFocus);
}

void BookCharacterPage::Spend(Stat stat) {
  // The highlight moves even when there is no point to spend, which is why that case still
  // refreshes. Otherwise it shows with the next Refresh.
  _statFocus = stat;
  if (Player::Current().BonusPoints == 0) return Refresh();
  // Each press asks for one point. BonusPoints isn't lowered here, so the number stays until the
  // player's state changes.
  Social::Request(&QelGameClient::SendPointChange, stat, int16_t{1});
}
