/*
 * Lays a small panel over the clan page and draws it from the shared clan state. Attach makes it
 * once for a page, hidden, and Build fills it with labels, inputs, tabs and a list. Toggle and
 * Show send requests to the server and don't wait for an answer; when the state reports a change,
 * Refresh writes the header, the list and the handover rows anew. It listens to the state between
 * Enabled and Disabled. Whether the player leads the clan decides if the notice can be edited and
 * if leadership can be handed over.
 */
#include "ui/screens/social/clan_extras_panel.h"

#include "boot/ui_fonts.h"
#include "engine/base/text.h"
#include "kit/amount_text.h"
#include "model/chat/msg_bus.h"
#include "model/social/tovriks_state.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "ui/core/kit/window_frame.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/screens/events/rank_board_hud.h"
#include "ui/screens/social/social_actions.h"

namespace {

using View = QelClanExtrasPanel::View;

constexpr Look kPanel = look::Framed({0.08f, 0.06f, 0.045f});
constexpr Look kButton = look::Framed({0.24f, 0.19f, 0.13f}, {.text = kWhite, .size = 11});
constexpr Look kInput = look::Framed({0.10f, 0.08f, 0.05f}, {.text = kWhite, .size = 11, .align = Align::Left});
constexpr Look kPoints{.text = kWhite, .size = 11, .align = Align::Left};
constexpr Look kLabel{.text = kWhite, .size = 10, .align = Align::Left};
constexpr Look kLines{.text = kWhite, .size = 10, .align = Align::UpperLeft};
// The list's text and the handover buttons share this place, so RefreshHandover shows one and
// hides the other.
constexpr Place kListPlace = At(6, 130, 328, 116);
constexpr int kLongestInput = 128;

// Nation 1 is written as [K] and any other value as [E]: nation 2 with rank 3 and the name Tove
// gives "[E] 3. Tove". The rank is the entry's own, and the lines keep the order of the state.
std::string Top10Lines(const QelTovriksState& clan) {
  std::string lines;
  for (const auto& entry : clan.Top10)
    lines += fmt::format("{} {}. {}\n", entry.Nation == 1 ? "[K]" : "[E]", entry.RankIndex, entry.Name);
  return lines.empty() ? "(waiting for 0x3C[65])" : lines;
}

std::string DonorLines(const QelTovriksState& clan) {
  std::string lines;
  for (const auto& donor : clan.PointsList) lines += fmt::format("{}  {}\n", donor.Name, Grouped(donor.Points));
  return lines.empty() ? "(no donations)" : lines;
}

// The clans decide whether there is an alliance to show, so a notice without clans still reads
// "(no alliance)". Otherwise the notice, if any, takes the first line, and a clan Tove with 12
// members reads "Tove (12)".
std::string AllianceLines(const QelTovriksState& clan) {
  if (!clan.Alliance || clan.Alliance->Clans.empty()) return "(no alliance)";
  std::string lines = clan.Alliance->Notice.empty() ? "" : clan.Alliance->Notice + "\n";
  for (const auto& ally : clan.Alliance->Clans) lines += fmt::format("{} ({})\n", ally.Name, ally.Members.size());
  return lines;
}

// The handover texts are for when there are no buttons to show: a leader without candidates gets
// the first, anyone else the second. Until a tab is chosen the view is None, which leaves the
// switch for the memo.
std::string ListText(View view) {
  const auto& clan = QelTovriksState::Current();
  switch (view) {
    case View::Top10: return Top10Lines(clan);
    case View::Donors: return DonorLines(clan);
    case View::Alliance: return AllianceLines(clan);
    case View::Handover:
      return Social::LeadsClan() ? "(no assistant candidates)" : "Only the clan leader can hand over leadership.";
    case View::None: break;
  }
  return clan.MyMemo.empty() ? "" : "Memo: " + clan.MyMemo;
}

// Its buttons are small for a finger, so it grows with a page that has room. Its frame covers the page's whole
// width, or the ends of the page's texts would show beside it.
void FitToPage(UiRect& panel, const UiRect& page) {
  constexpr float kMargins = 16;
  constexpr float kLargestScale = 1.15f;
  const Vec2 size = panel.Size();
  // Room is never less than the panel's own width, so the scale never falls below 1. A page 400
  // wide gives room 384 and scale 1.13. A page 500 wide gives room 484, the scale stops at 1.15,
  // and the width becomes 484 / 1.15 = 421, which is drawn as 484 again.
  const float room = std::max(page.Size().x - kMargins, size.x);
  const float scale = std::min(room / size.x, kLargestScale);
  panel.SetScale(Vec2(scale)).SetSize({room / scale, size.y});
}

}  // namespace

QelClanExtrasPanel& QelClanExtrasPanel::Attach(Node& pageRoot) {
  if (const auto there = pageRoot.Below<QelClanExtrasPanel>()) return *there;
  Node& made = Panel(pageRoot, *pageRoot.rect).AddBox("clan_extras_runtime", At(8, 36, 340, 250), kPanel).node();
  // While the node is inactive Refresh returns early, so it can't touch the labels before Build
  // has made them.
  made.SetActive(false);
  FitToPage(*made.rect, *pageRoot.rect);
  QelUiFonts::EnsureScope(&made, 10, 11);
  // The page lies below the sheet's tabs, which would show through.
  QelMobilePanelLayout::RaiseOverlay(*made.rect, QelMobilePanelLayout::PanelSortAboveHud + 1);
  auto& panel = made.Add<QelClanExtrasPanel>();
  panel.Build({made, panel});
  MarkQuestion(made, [&panel] { panel.Toggle(); });
  return panel;
}

// Places count within the box of 340 by 250 that Attach makes; the list begins at 130 and is 116
// high, so it ends at 246, just inside. The limit is set on both inputs at once, so both have to
// exist by then.
void QelClanExtrasPanel::Build(Panel panel) {
  _points = panel.AddLabel("Points", At(6, 4, 328, 16), "", kPoints);
  _notice = panel.AddParagraph("Notice", At(6, 22, 328, 34), "", kLines);

  _noticeEditRow = panel.AddGroup("NoticeEdit", At(6, 58, 328, 20));
  _noticeInput = _noticeEditRow.AddInput("NoticeInput", At(0, 0, 250, 20), "clan notice…", kInput);
  _noticeEditRow.AddButton("SetNotice", At(254, 0, 74, 20), "Set", kButton, [this] { OnSetNotice(); });

  panel.AddLabel("DonateLbl", At(6, 82, 60, 20), "Donate NP", kLabel);
  _donateInput = panel.AddInput("DonateInput", At(70, 82, 110, 20), "amount", kInput);
  _donateInput->content = InputField::Content::Whole;
  _donateInput->limit = _noticeInput->limit = kLongestInput;
  panel.AddButton("Donate", At(184, 82, 70, 20), "Donate", kButton, [this] { OnDonate(); });
  panel.AddButton("Boards", At(256, 82, 46, 20), "Ranks", kButton, [] { QelRankBoardHud::Toggle(); });
  panel.AddButton("Close", At(308, 80, 24, 24), "", look::kClose, [this] { Toggle(); });

  BuildTabs(panel);
  _list = panel.AddParagraph("List", kListPlace, "", kLines);
  _list->lineSpacing = 0.95f;  // ten clans have room
  _handoverRows = panel.AddGroup("HandoverRows", kListPlace);
}

// The tabs are 4 apart and end at 252 + 82 = 334, level with the list's right edge at 6 + 328.
void QelClanExtrasPanel::BuildTabs(Panel panel) {
  panel.AddButton("TabTop10", At(6, 106, 78, 20), "Top 10", kButton, [this] { Show(View::Top10); });
  panel.AddButton("TabDonors", At(88, 106, 78, 20), "Donors", kButton, [this] { Show(View::Donors); });
  panel.AddButton("TabAlliance", At(170, 106, 78, 20), "Alliance", kButton, [this] { Show(View::Alliance); });
  panel.AddButton("TabHandover", At(252, 106, 82, 20), "Handover", kButton, [this] { Show(View::Handover); });
}

// Changes that come while the panel is disabled are not heard, so it ends with a Refresh to catch
// up. Both subscriptions are kept under this object, and Disabled drops them by the same key.
void QelClanExtrasPanel::Enabled() {
  QelTovriksState::Current().Changed.Set(*this, &QelClanExtrasPanel::Refresh);
  // The player changes with every wound; a button that is rebuilt under a finger loses its tap.
  QelPlayerState::Current().Changed.Set(*this, [this] {
    if (_leads != Social::LeadsClan()) Refresh();
  });
  Refresh();
}

void QelClanExtrasPanel::Disabled() {
  QelTovriksState::Current().Changed.Drop(*this);
  QelPlayerState::Current().Changed.Drop(*this);
}

// Closing stops after the first step; opening also asks for the points and the memo. The view is
// kept from last time, and its list is not asked for again: it shows what the state holds until
// its tab is tapped.
void QelClanExtrasPanel::Toggle() {
  node().SetActive(!IsOpen());
  if (!IsOpen()) return;
  node().SetIndex(-1);
  Social::Request(&QelGameClient::SendTovriksPointsReq);
  Social::Request(&QelGameClient::SendTovriksMemo, false, "");
}

// Refresh doesn't wait for the answer, so the tab shows at once what the state already has, or a
// placeholder text. The new list appears when the state reports its change.
void QelClanExtrasPanel::Show(View view) {
  _view = view;
  if (view == View::Top10) Social::Request(&QelGameClient::SendTovriksTop10);
  if (view == View::Donors) Social::Request(&QelGameClient::SendTovriksPointsList);
  if (view == View::Alliance) Social::Request(&QelGameClient::SendTovriksAllianceList);
  if (view == View::Handover) Social::Request(&QelGameClient::SendTovriksHandoverList);
  Refresh();
}

void QelClanExtrasPanel::Refresh() {
  if (!IsOpen()) return;
  // Has to come before the header and the handover rows, which read it. Enabled's listener
  // compares with it later, to redraw only when leadership has changed.
  _leads = Social::LeadsClan();
  RefreshHeader();
  _list->Set(ListText(_view));
  RefreshHandover();
}

void QelClanExtrasPanel::RefreshHeader() {
  const auto& clan = QelTovriksState::Current();
  const std::string race = "Race " + Grouped(clan.ClanRacePoint);
  // Before the points are loaded only the race points are written, so that unloaded values don't
  // pass for a balance.
  _points->Set(clan.PointsLoaded
                   ? fmt::format("My NP {}   Clan {}   {}", Grouped(clan.MyLoyalty), Grouped(clan.ClanPoint), race)
                   : race);
  _notice->Set(clan.Notice.empty() ? "(no clan notice)" : clan.Notice);
  _noticeEditRow.node().SetActive(_leads);
}

// Buttons are offered when the handover tab is open, the player leads and there are candidates. If
// one of these fails, the old rows are cleared, so no button stays for a candidate who is gone,
// and the text takes their place.
void QelClanExtrasPanel::RefreshHandover() {
  const auto& candidates = QelTovriksState::Current().HandoverCandidates;
  const bool offers = _view == View::Handover && _leads && !candidates.empty();
  _handoverRows.node().SetActive(offers);
  _list->node().SetActive(!offers);
  if (!offers) return _handoverRows.Clear();
  _handoverRows.Fill(candidates, "", [](const Panel& rows, const std::string& name, int row) {
    // Rows are 18 high and start every 20: row 3 covers 60 to 78. The tap keeps its own copy of
    // the name, because the candidates may change before it comes.
    rows.AddButton("Cand", At(0, 20 * float(row), 328, 18), "Hand over to " + name, kButton,
                   [name] { Social::HandClanOver(name); });
  });
}

// An empty notice, or one of spaces only, is not sent. If the request fails, the text stays in the
// input to be tried again; if it goes out, the state takes the new notice without waiting for an
// answer.
void QelClanExtrasPanel::OnSetNotice() {
  const std::string notice = Trim(_noticeInput->Value());
  if (notice.empty() || !Social::Request(&QelGameClient::SendTovriksNotice, notice)) return;
  QelTovriksState::Current().UpdateNotice(notice);
  _noticeInput->Set("");
}

void QelClanExtrasPanel::OnDonate() {
  // Text that is no number becomes 0, so it is refused together with zero and negative amounts.
  // That check must precede the cast below, where -5 would turn into 4294967291.
  const int32_t amount = Parse<int32_t>(_donateInput->Value()).value_or(0);
  if (amount <= 0) return QelMsgBus::System("Enter a valid NP amount.");
  if (QelPlayerState::Current().Loyalty < uint32_t(amount)) return QelMsgBus::System("Not enough National Points.");
  Social::Request(&QelGameClient::SendTovriksDonate, amount);
  _donateInput->Set("");
}
