/*
 * Lists the destinations that the server offers, sends the chosen one back and reports the
 * outcome. Show fills one row for each place and marks the first, Select keeps the marked row and
 * the text below in step, and Confirm sends the marked row's id and closes the window. The answer
 * comes later through HandleResult, so the chosen name is kept past closing. The window also
 * closes on a warp, and when the player walks away from the gate it was opened at.
 */
#include "world/hud/warp_screen.h"

#include "engine/base/log.h"
#include "fx/audio_mgr.h"
#include "fx/sound_ids.h"
#include "kit/amount_text.h"
#include "kit/code_text.h"
#include "kit/pick.h"
#include "model/chat/msg_bus.h"
#include "model/units/player_state.h"
#include "model/zones/warp_table.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/core/ui_groups.h"
#include "world/hud/warp_gate_hud.h"
#include "world/warp_gate.h"
#include "world/world_bootstrap.h"
#include "world/world_moved.h"

namespace {

constexpr int kOrder = 900;
constexpr float kLeaveDistance = 32;
// These two are answered apart from the table below: arrival is no refusal, and the level message
// needs the number that comes with it.
constexpr uint8_t kArrived = 1, kLevelTooLow = 2;

constexpr CodeText kRefusals[] = {
    {3, "You cannot enter during the Castle Siege War."},
    {4, "You cannot enter during the Lunar War."},
    {5, "You do not have enough national points."},
    {6, "Only characters with level 30~50 can enter."},
    {7, "You can not enter because you do not qualify."},
    {8, "You can't teleport for 2 minutes after trading."},
    {9, "Arena Server is full to capacity. Please try again later."},
    {10, "You can't enter because you completed Guardian of 7 Keys quest."},
};

constexpr Look kTitle{.text = {1, 0.86f, 0.35f}, .size = 22, .style = FontStyle::Bold};
constexpr Look kRow{.sprite = "row_normal", .pressed = "row_on", .text = kWhite, .size = 18, .align = Align::Left};
constexpr Look kDescription{.text = {0.9f, 0.86f, 0.7f}, .size = 16, .align = Align::UpperLeft};
constexpr Look kAnswer =
    look::Framed({0.28f, 0.2f, 0.08f}, {.text = {1, 0.9f, 0.55f}, .size = 20, .style = FontStyle::Bold});

// A free place shows its name alone, and one without a name shows its id: id 7 at no cost reads
// "Warp 7".
std::string RowText(const QelWarpInfo& place) {
  const std::string name = place.Name.empty() ? fmt::format("Warp {}", place.WarpId) : place.Name;
  return place.Pay ? fmt::format("{}  ({})", name, Grouped(place.Pay)) : name;
}

// The level stands on a line of its own below the agreement, or alone when that is empty: a
// NeedLevel of 35 then gives just "Level 35".
std::string Description(const QelWarpInfo& place) {
  if (place.NeedLevel <= 0) return place.Agreement;
  return fmt::format("{}{}Level {}", place.Agreement, place.Agreement.empty() ? "" : "\n", place.NeedLevel);
}

}  // namespace

QelWarpScreen::QelWarpScreen()
    : CodeWindow({.name = "WarpGateWindow",
                  .place = Centred(460, 540),
                  .layer = {.order = kOrder},
                  .frame = look::Framed({0.07f, 0.05f, 0.04f, 0.98f}),
                  .behind = Behind::Dimmed,
                  .closesOnTapBeside = true}) {
  SetScale(1.7f);  // a finger has to hit its rows
}

void QelWarpScreen::Created() {
  OnWorldMoved.Set(*this, [this](WorldMove move) {
    if (move == WorldMove::Warped) Close();
  });
}

// The HUD's own layouts for this window aren't used.
void QelWarpScreen::Bind(const QelUifBuilder::BuildResult& hud) {
  for (std::string_view id : {QelUiGroups::Warp.Ka, QelUiGroups::Warp.El, QelUiGroups::WarpQelmExport})
    if (auto group = hud.Element(id)) group->SetActive(false);
  Close();
}

void QelWarpScreen::Build(Panel window) {
  window.AddLabel("Title", At(16, 16, 428, 36), "Warp Gate", kTitle);
  _list = window.AddList("List", At(16, 60, 428, 300), 2);
  _agreement = window.AddParagraph("Description", At(16, 368, 428, 88), "", kDescription);
  window.AddButton("OK", At(70, 478, 140, 42), "OK", kAnswer, [this] { Confirm(); });
  window.AddButton("Cancel", At(250, 478, 140, 42), "Cancel", kAnswer, [this] { Close(); });
}

void QelWarpScreen::Show(const std::vector<QelWarpInfo>& destinations) {
  // Comes before the check for an empty list, so that an empty answer also settles the request. A
  // list asked for in a zone already left is ignored, and the window stays as it is.
  if (auto* gates = QelWarpGateHud::Instance(); gates && !gates->TakeList()) return;
  _items = destinations;
  if (_items.empty()) {
    Close();
    QelMsgBus::System("There is no destination available from this gate.");
    return LogInfo("[Warp] Empty list event={}", QelWarpTable::OpenGate);
  }
  if (!Open()) return;
  RememberGate();
  // Rows are added in the order of _items, so that _rows[i] shows _items[i]; Select uses one index
  // for both.
  _rows.clear();
  _list.Fill(_items, "", [this](const Panel& list, const QelWarpInfo& place, int row) {
    _rows.push_back(list.AddButton("Row", Tall(46), RowText(place), kRow, [this, row] { Select(row); }));
  });
  Select(0);
  LogInfo("[Warp] Window open event={} count={} first={} active={} sort={}", QelWarpTable::OpenGate, _items.size(),
          _items.front().WarpId, Window().node().Active() ? "True" : "False", kOrder);
  QelAudioMgr::Ensure().PlayUi(QelSoundIds::UiWarpGate);
}

// Gates with another event, or farther away than 32 on the ground, don't count. If none is left,
// no place is kept and Update doesn't close the window for distance.
void QelWarpScreen::RememberGate() {
  const Node* body = QelWorldBootstrap::OwnBody();
  const auto gates = QelWarpGate::Active();
  const auto* gate =
      Nearest(gates, body ? body->WorldPos() : Vec3(0), {.limit = kLeaveDistance, .flat = true}, [](auto* each) {
        return uint16_t(each->EventIndex) == QelWarpTable::OpenGate ? std::optional(each->Source()) : std::nullopt;
      });
  _gatePlace = gate ? std::optional((*gate)->Source()) : std::nullopt;
}

void QelWarpScreen::Update() {
  const Node* body = QelWorldBootstrap::OwnBody();
  // The limit is the one RememberGate searches with, so whoever was near enough to have the gate
  // remembered is near enough to keep the window.
  if (!_gatePlace || !body || FlatDistance(body->WorldPos(), *_gatePlace) <= kLeaveDistance) return;
  LogInfo("[Warp] Window closed, left gate event={}", QelWarpTable::OpenGate);
  Close();
}

void QelWarpScreen::Select(int row) {
  _selected = row;
  for (size_t i = 0; i < _rows.size(); ++i) ShowChosen(*_rows[i], int(i) == row);
  _agreement->Set(Description(_items[size_t(row)]));
}

void QelWarpScreen::Confirm() {
  auto* game = GameClient(Gate::Gameplay);
  // The cast turns a negative index into a huge one, so one comparison covers both ends and an
  // empty list.
  if (!game || size_t(_selected) >= _items.size()) return;
  const QelWarpInfo& place = _items[size_t(_selected)];
  if (place.WarpId == 0) return;
  if (QelPlayerState::Current().Gold < place.Pay)
    return QelMsgBus::PostMsg(fmt::format("Teleport to {} needs {} coins.", place.Name, Grouped(place.Pay)),
                              {1, 0.23f, 0.23f});
  _destinationName = place.Name.empty() ? "the gate" : place.Name;
  game->SendWarpListSelect(QelWarpTable::OpenGate, place.WarpId);
  Close();
}

// A refusal only posts a message; codes that the table lacks get the general text. On arrival the
// name that Confirm kept is announced, and without one nothing is posted.
void QelWarpScreen::HandleResult(uint8_t reason, uint8_t minLevel) {
  if (reason == kLevelTooLow) return QelMsgBus::System(fmt::format("You need to be at least level {}.", minLevel));
  if (reason != kArrived) return QelMsgBus::System(TextFor(kRefusals, reason, "Unable to teleport."));
  Close();
  if (!_destinationName.empty()) QelMsgBus::Exp(fmt::format("You've arrived at {}.", EscapeTags(_destinationName)));
}
