/*
 * Builds and feeds the panel of the running collection race from a copy of the server's last
 * announcement. The handlers change that copy, and Refresh then rebuilds texts and rows from it
 * and hands the row counts to Fit, which sets the heights and has PutInRoom scale and place the
 * panel between the other parts of the HUD. Update repaints the time when the second changes and
 * looks for changed room on the same tick. Without a copy, kills and counters are ignored.
 */
#include "ui/screens/events/collection_race_hud.h"

#include "boot/ui_fonts.h"
#include "engine/platform/device.h"
#include "kit/amount_text.h"
#include "model/items/item_database.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/core/kit/drag_move.h"
#include "ui/core/safe_area.h"
#include "ui/core/ui_icons.h"
#include "ui/screens/events/collection_race_ui.h"
#include "ui/screens/inventory/loot_button_hud.h"
#include "ui/screens/social/party_hud.h"
#include "ui/screens/status/target_bar_hud.h"
#include "world/npc/npc_catalog.h"

namespace {

constexpr const char* RootName = "CollectionRace";
constexpr std::string_view MobIconName = "itemicon_3_8951_10_0";

constexpr float kWidth = 220, kBodyWidth = kWidth - 12, kHeadHeight = 30, kFoldedHeight = kHeadHeight + 8;
constexpr float kHuntsTop = 40, kHuntPitch = 50, kRewardPitch = 32;
// 38 + 40 + 30 + 10 = 118: the folded panel, the two lines of text, the rewards' heading and a
// margin.
constexpr float kHeightWithoutRows = kFoldedHeight + kHuntsTop + kHeadHeight + 10;
constexpr float kSmallest = 0.59f;  // of the panel's size, or its letters can't be read
constexpr int kJustAboveHud = 101;
constexpr Place kFirstPlace = At(0, 0, kWidth, 188);

constexpr Look kMiniButton = look::Framed({0.35f, 0.28f, 0.14f}, {.text = {0.95f, 0.88f, 0.60f}, .size = 16});
constexpr Look kLine{.text = {0.93f, 0.90f, 0.80f}, .size = 12, .align = Align::Left};
constexpr Look kMobName{.text = {1, 0.96f, 0.82f}, .size = 16, .style = FontStyle::Bold, .align = Align::Left};
constexpr Look kRewardName{.text = {0.95f, 0.93f, 0.88f}, .size = 12, .align = Align::UpperLeft};
constexpr Look kExperience{.text = look::kExperience, .size = 12, .style = FontStyle::Bold};
constexpr Look kRewardAmount{.text = {0.90f, 0.86f, 0.70f}, .size = 11, .align = Align::LowerLeft};

// The buttons are 32 wide, so distances of 4 and 40 from the right edge set two side by side with
// a gap of 4.
constexpr Place MiniButtonAt(float fromRight) { return Pinned({1, 0.5f}, {-fromRight, 0}, 32, 28); }
constexpr Place IconAt(float x, float size) { return Pinned({0, 0.5f}, {x, 0}, size, size); }

void PaintHunt(const Panel& row, uint16_t proto, uint16_t kills, uint16_t target) {
  constexpr float kLeastShare = 0.02f;
  // The bar keeps a sliver of 2% at no kills and stops at full when the kills pass the target. A
  // target of 0 would divide by zero and gets the sliver too.
  const float share = target == 0 ? kLeastShare : std::clamp(float(kills) / float(target), kLeastShare, 1.f);
  QelUiIcons::Put(row.AddImage("Icon", IconAt(4, 30)), QelUiIcons::Load(MobIconName));
  const Panel track = row.AddBox("Track", Stretched(40, 26, 8, 4), {.sprite = "face", .color = {0.25f, 0.05f, 0.05f}});
  track.AddBox("Fill", {.min = {0, 0}, .max = {share, 1}}, {.sprite = "face", .color = {0.72f, 0.08f, 0.08f}});
  track.AddBox("Rim", Stretched(-1, -1, -1, -1), {.sprite = "rim"});
  // Takes the bar's images out of hit testing, so that they don't catch a touch meant for the
  // panel, which can be dragged.
  track.node().Each<Image>([](Image& part) { part.hit = false; });
  track.AddLabel("Count", Stretched(), OutOf(kills, target), {.text = kWhite});
  row.AddLabel("Name", Stretched(40, 1, 6, 22), QelCollectionRaceHud::MobName(proto), kMobName);
}

void LabelReward(const Panel& row, std::string_view name, uint32_t amount) {
  row.AddLabel("Name", Stretched(40, 2, 0, 14), name, kRewardName);
  row.AddLabel("Amount", Stretched(40, 18, 0, 2), amount != 0 ? Grouped(amount) : "", kRewardAmount);
}

void PaintItemReward(const Panel& row, uint32_t itemId, uint32_t count) {
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  // An item the database doesn't know is still shown, with its id standing in for both icon and
  // name.
  QelUiIcons::Put(row.AddImage("Icon", IconAt(6, 28)), QelUiIcons::GetItemIcon(item.Ok() ? item.IconId() : itemId));
  LabelReward(row, item.Ok() ? item.DisplayName() : std::to_string(itemId), count);
}

void PaintExperienceReward(const Panel& row, uint32_t experience) {
  row.AddBox("Icon", IconAt(6, 28), look::Framed({0.2f, 0.16f, 0.1f})).AddLabel("Text", Stretched(), "XP", kExperience);
  LabelReward(row, "EXP", experience);
}

// The panel's room: between the stick and the target's bar, below the player's bars, and above the chat and, where it
// reaches that far, the button for loot. On a tablet the stick reaches the target's bar, and the room is below it. A
// party that is wider than the stick takes its room's top or, where enough is left beside it, its left side. Stick,
// target and chat grow with the screen's height alone.
Rect FreeRoom(const UiRect& panel) {
  constexpr float kStickRight = 0.36f, kChatTop = 0.6f;  // of that height
  constexpr float kBarsFoot = 143, kLeastWidth = 150, kGap = 4;
  const UiRect& canvas = *panel.node().Parent()->rect;
  // The screen's height in canvas units, so that the shares of it can be compared with the
  // canvas's own coordinates.
  const float height = Device::ScreenSize().y / canvas.WorldScale().y;
  const float right = canvas.Local().size.x / 2 - QelTargetBarHud::kHalfWidth * height - kGap;
  float left = kStickRight * height;
  const bool beside = right - left > kLeastWidth;
  float top = beside ? kBarsFoot : QelTargetBarHud::kFoot * height;
  const auto* party = QelPartyHud::Instance();
  const PixelBox members = party ? party->Members() : PixelBox();
  // The party's right edge, counted from the canvas's left edge; 0 when there is no party, which
  // leaves both branches below without effect.
  const float partyRight = members.Empty() ? 0 : canvas.ToLocal(members.max).x - canvas.Local().pos.x + kGap;
  if (right - partyRight > kLeastWidth)
    left = std::max(left, partyRight);
  else if (partyRight > left)
    top = std::max(top, canvas.Local().Max().y - canvas.ToLocal(members.min).y + kGap);
  // Below the target's bar nothing limits the width, so the panel gets its full one and only the
  // height can shrink it.
  const float width = beside ? right - left : kWidth;
  float foot = kChatTop * height;
  if (const auto* chest = QelLootButtonHud::Instance()) {
    const PixelBox place = chest->Place();
    const Vec2 corner = canvas.ToLocal({place.min.x, place.max.y});
    // The button for loot lowers the room's foot only if the panel, which is never wider than
    // kWidth, would reach over the button's left edge.
    if (corner.x - canvas.Local().pos.x < left + std::min(width, kWidth))
      foot = std::min(foot, canvas.Local().Max().y - corner.y - kGap);
  }
  // The top is counted downwards from the canvas's upper edge; PutInRoom turns its sign when it
  // sets the position.
  return {{left, top}, {width, foot - top}};
}

// The new panel bears the same name, so the component is checked as well: only a node with a
// CollectionRaceUI is destroyed.
void RemoveExportedPanel() {
  const auto panel = hudCanvas ? QelSafeArea::Find(*hudCanvas, RootName) : nullptr;
  if (panel && panel->Get<CollectionRaceUI>()) Destroy(*panel);
}

}  // namespace

QelCollectionRaceHud::QelCollectionRaceHud()
    : CodeWindow({.name = RootName,
                  .place = kFirstPlace,
                  .layer = {.order = kJustAboveHud},
                  .inHud = true,
                  .partOfHud = true}) {}

std::string QelCollectionRaceHud::MobName(int protoId) {
  const std::string name = QelNpcCatalog::TryGetNpcName(protoId, 0);
  return name.empty() ? fmt::format("Mob {}", protoId) : name;
}

// ---- The server's messages

// A race may end while the player is away; one that still runs is announced on the new connection.
void QelCollectionRaceHud::Created() {
  RemoveExportedPanel();
  QelGameEvents& events = GameEvents();
  events.OnCrEvent.Set(*this, &QelCollectionRaceHud::HandleEvent);
  events.OnCrKill.Set(*this, &QelCollectionRaceHud::HandleKill);
  events.OnCrCounter.Set(*this, &QelCollectionRaceHud::HandleCounter);
  events.OnCrEnd.Set(*this, &QelCollectionRaceHud::HandleEnd);
}

void QelCollectionRaceHud::CatchUp() {
  if (_data) return ShowCurrent();
  auto* game = GameClient(Gate::Connected);
  if (!game || !game->LastCrEvent) return;
  HandleEvent(*game->LastCrEvent);
  // HandleEvent has just started the countdown from the full time of the announcement. The
  // recorded countdown has been running since then and must replace it afterwards, not before.
  _end = game->LastCrTime;
}

void QelCollectionRaceHud::HandleEvent(const QelCrEventData& data) {
  _data = data;
  _bodyOpen = _rewardsOpen = true;
  _end.Start(data.RemainSeconds);
  ShowCurrent();
  // Comes last because it compares the panel with the room that PutInRoom measured while the panel
  // was refreshed.
  FoldToFit();
}

// The message may carry the finish counter too, which only the client's record has taken.
void QelCollectionRaceHud::HandleKill(uint16_t, const std::array<uint16_t, QelCrEventData::Most>& kills) {
  if (!_data) return;
  _data->MyKills = kills;
  if (auto* game = GameClient(Gate::Connected); game && game->LastCrEvent)
    _data->Completed = game->LastCrEvent->Completed;
  Refresh();
}

void QelCollectionRaceHud::HandleCounter(uint16_t done, uint16_t limit) {
  if (!_data) return;
  _data->Completed = done;
  _data->Limit = limit;
  Refresh();
}

// Runs at the end of the connection too, so that a race from the old one is not taken for a
// running one by CatchUp.
void QelCollectionRaceHud::HandleEnd() {
  _data.reset();
  Hide();
}

// ---- The panel

void QelCollectionRaceHud::Build(Panel window) {
  QelUiFonts::EnsureScope(&window.node(), 11, 16);  // the rows are too low for the usual least size
  // Once dragged, the panel keeps the player's place: PutInRoom then only scales it and keeps it
  // inside its parent. The end of a race doesn't reset this.
  window.node().Add<DragMove>().onReleased.Add(*this, [this] { _moved = true; });
  const Panel head = window.AddBox("Head", At(4, 4, kWidth - 8, kHeadHeight), {.color = {0.16f, 0.13f, 0.09f}});
  _title = head.AddParagraph("Title", Stretched(8, 0, 76, 0), "", {.text = {0.95f, 0.90f, 0.75f}, .size = 15});
  head.AddButton("Fold", MiniButtonAt(40), "^", kMiniButton, [this] { Flip(_bodyOpen); });
  head.AddButton("Close", MiniButtonAt(4), "", look::kClose, [this] { Hide(); });
  BuildBody(window);
}

void QelCollectionRaceHud::BuildBody(const Panel& window) {
  _body = window.AddGroup("Body", At(6, kFoldedHeight, kBodyWidth, 400));
  _limit = _body.AddLabel("Limit", At(8, 0, kBodyWidth - 8, 18), "", kLine);
  _time = _body.AddLabel("Time", At(8, 18, kBodyWidth - 8, 18), "", kLine);
  // Height and position of the groups from here on depend on the number of rows, so the zeros hold
  // only until Fit has run.
  _hunts = _body.AddGroup("Hunts", At(0, kHuntsTop, kBodyWidth, 0));
  _rewardHead = _body.AddBox("RewardHead", At(0, 0, kBodyWidth, kHeadHeight), {.color = {0.16f, 0.13f, 0.09f}});
  _rewardHead.AddLabel("Text", Stretched(0, 0, 36, 0), "Reward Of Winner", {.text = {0.95f, 0.82f, 0.35f}, .size = 12});
  _rewardHead.AddButton("FoldRewards", MiniButtonAt(4), "^", kMiniButton, [this] { Flip(_rewardsOpen); });
  _rewards = _body.AddGroup("Rewards", At(0, 0, kBodyWidth, 0));
  _empty =
      _body.AddLabel("Empty", At(0, 20, kBodyWidth, 20), "Aktif av yok.", {.text = {0.85f, 0.80f, 0.70f}, .size = 12});
}

// Takes the field itself by reference, so one method serves both the body's and the rewards'
// button.
void QelCollectionRaceHud::Flip(bool& open) {
  open = !open;
  Refresh();
}

void QelCollectionRaceHud::Refresh() {
  // A closed panel may not have been built yet. What changes meanwhile is kept in _data, and
  // Opened brings the panel up to date.
  if (!IsOpen()) return;
  _body.node().SetActive(_bodyOpen);
  _empty->node().SetActive(!_data);
  _rewards.node().SetActive(_data && _rewardsOpen);
  _title->Set(_data && !_data->Name.empty() ? _data->Name : "Collection Race");
  _limit->Set(_data ? "Limit : " + OutOf(_data->Completed, _data->Limit) : "");
  PaintTime();
  const int hunts = FillHunts();
  Fit(hunts, FillRewards());
}

// Rebuilds the rows and returns how many there are. Rows are placed by their own count, not by the
// slot, so empty slots leave no holes: with slots 0 and 2 in use the rows stand at 0 and 50.
int QelCollectionRaceHud::FillHunts() {
  _hunts.Clear();
  int rows = 0;
  for (size_t i = 0; _data && i < QelCrEventData::Most; ++i) {
    if (_data->Protos[i] == 0 && _data->Needs[i] == 0) continue;
    const Panel row = _hunts.AddGroup(fmt::format("Hunt{}", i), At(0, kHuntPitch * float(rows++), kBodyWidth, 48));
    PaintHunt(row, _data->Protos[i], _data->MyKills[i], _data->Needs[i]);
  }
  return rows;
}

int QelCollectionRaceHud::FillRewards() {
  _rewards.Clear();
  int rows = 0;
  for (size_t i = 0; _data && i < QelCrEventData::Most; ++i) {
    if (_data->RewardIds[i] == 0 && _data->RewardExp[i] == 0) continue;
    const Panel row =
        _rewards.AddGroup(fmt::format("Reward{}", i), At(0, kRewardPitch * float(rows++), kBodyWidth, 32));
    // A slot with both an item and experience shows the item alone.
    if (_data->RewardIds[i] != 0)
      PaintItemReward(row, _data->RewardIds[i], _data->RewardCounts[i]);
    else
      PaintExperienceReward(row, _data->RewardExp[i]);
  }
  return rows;
}

// With 3 hunts and 2 rewards the rows take 150 and 64, the rewards' heading stands at -190, the
// rewards at -220, and the window is 118 + 150 + 64 = 332 high. Folded rewards make it 268, a
// folded body 38.
void QelCollectionRaceHud::Fit(int hunts, int rewards) {
  const float huntsHeight = kHuntPitch * float(hunts), rewardsHeight = kRewardPitch * float(rewards);
  _hunts.node().rect->SetLength(Axis::Y, huntsHeight);
  _rewardHead.node().rect->SetPos({0, -kHuntsTop - huntsHeight});
  _rewards.node().rect->SetPos({0, -kHuntsTop - huntsHeight - kHeadHeight}).SetLength(Axis::Y, rewardsHeight);
  const float unfolded = kHeightWithoutRows + huntsHeight + (_rewardsOpen ? rewardsHeight : 0);
  Window().node().rect->SetLength(Axis::Y, _bodyOpen ? unfolded : kFoldedHeight);
  PutInRoom();
}

void QelCollectionRaceHud::PutInRoom() {
  UiRect& panel = *Window().node().rect;
  _room = FreeRoom(panel);
  // The tighter side decides: a room of 180 by 250 for a panel of 220 by 332 gives 0.82 and 0.75,
  // so the scale is 0.75. It stays between kSmallest and 1, even if the room is smaller than that.
  const Vec2 share = _room.size / panel.Size();
  SetScale(std::clamp(std::min(share.x, share.y), kSmallest, 1.f));
  if (!_moved) panel.SetPos({_room.pos.x, -_room.pos.y});
  KeepInParent(panel);
}

// The rewards wait for the player where there is no room for them.
void QelCollectionRaceHud::FoldToFit() {
  // True where the panel would stick out even at its smallest scale: 332 high needs 0.59 * 332 =
  // 196 of room. Flip doesn't come here, so rewards the player unfolds stay open until the room
  // changes or a race is announced.
  if (!IsOpen() || !_rewardsOpen || _room.size.y >= kSmallest * Window().node().rect->Size().y) return;
  _rewardsOpen = false;
  Refresh();
}

void QelCollectionRaceHud::PaintTime() {
  _shownSeconds = _end.SecondsLeft();
  _time->Set(_data ? "Time : " + HoursMinutesSeconds(_shownSeconds) : "");
}

void QelCollectionRaceHud::Update() {
  if (!_data || !IsOpen()) return;
  // Limits the work below to one pass for each new second; measuring the room asks several other
  // panels for their places.
  if (_end.SecondsLeft() == _shownSeconds) return;
  PaintTime();
  if (FreeRoom(*Window().node().rect) == _room) return;
  PutInRoom();
  FoldToFit();
}
