/*
 * Leads the player through a monster stone: a question, a countdown in the room and a victory
 * banner. Prompt keeps the item's id and Confirm sends it; the server's events then call ShowTimer
 * and ShowVictory, and leaving the room ends in HideAll. The three panels share one overlay, which
 * EnsureUi builds when first needed, so methods that show a panel call it first. Update repaints
 * the countdown, clears up when the player is elsewhere, and starts a usual countdown if none has
 * come. The timer's place and size are kept in the preferences.
 */
#include "ui/screens/events/monster_stone_hud.h"

#include "engine/base/text.h"
#include "engine/platform/prefs.h"
#include "fx/audio_mgr.h"
#include "fx/sound_ids.h"
#include "kit/code_text.h"
#include "model/chat/msg_bus.h"
#include "model/items/item_resolved.h"
#include "model/units/player_state.h"
#include "model/zones/zone_catalog.h"
#include "net/game_client/game_client.h"
#include "net/records/ingress_state.h"
#include "net/session/net_session.h"
#include "ui/core/kit/drag_move.h"
#include "ui/core/kit/window_frame.h"
#include "world/world_moved.h"

namespace {

constexpr uint32_t StoneItemIds[] = {300144036, 300145037, 300146038, 900144023};
constexpr std::string_view PrefX = "QelMsTimerX", PrefY = "QelMsTimerY", PrefS = "QelMsTimerS";
constexpr float MinTimerScale = 0.55f, MaxTimerScale = 2.2f, kScalePerUnit = 0.0045f, kTimerY = -64;
constexpr uint16_t kUsualSeconds = 1800;
constexpr Layer kOverlay{.order = 8600, .reference = {1024, 768}, .match = 0.5f};

// Codes 5 and 9 have their own text; OnFail gives a general one for the rest.
constexpr CodeText kFailures[] = {{5, "Monster Stone: cannot enter now."},
                                  {9, "Monster Stone: HP must be at least 50%."}};

constexpr Color kYellow{1, 0.92f, 0.62f};
constexpr Look kBanner = look::Framed({0.08f, 0.06f, 0.04f, 0.92f});
constexpr Look kHeadline{.text = kYellow, .size = 20, .style = FontStyle::Bold};
constexpr Look kAnswer = look::Framed({0.42f, 0.28f, 0.12f}, {.text = kWhite, .size = 15});
constexpr Look kHandle = look::Framed({0.72f, 0.55f, 0.22f});

constexpr Place Around(Vec2 anchor, Vec2 pos, float width, float height) {
  return {.min = anchor, .max = anchor, .pivot = Vec2(0.5f), .pos = pos, .size = {width, height}};
}

bool InRoom() { return QelZoneCatalog::IsMonsterStoneZone(QelPlayerState::Current().Zone); }
// Zone 0 counts as not known yet, so this is not simply the opposite of InRoom. A timer that
// arrives before the zone does is therefore not thrown away.
bool KnownToBeElsewhere() { return QelPlayerState::Current().Zone != 0 && !InRoom(); }
bool Shown(const Ref<Node>& panel) { return panel && panel->ActiveSelf(); }

void OnFail(uint8_t errorId) {
  QelMsgBus::System(std::string(TextFor(kFailures, errorId, "Monster Stone: request failed.")));
}

void SetTimerScale(UiRect& timer, float scale) {
  // The limits come first, then the shift: a larger box may reach over the edge of the screen.
  KeepInParent(timer.SetScale(Vec2(std::clamp(scale, MinTimerScale, MaxTimerScale))));
}

// Sits on the handle in the timer's corner, so a drag there changes the size, while a drag on the
// timer itself moves it. The size is saved only when the drag ends.
class TimerScale : public PointerComponent {
 public:
  Ref<QelMonsterStoneHud> Hud;

  void OnDrag(PointerEvent& event) {
    if (Hud) Hud->ScaleTimer(event.delta.x + event.delta.y);
  }
  void OnEndDrag(PointerEvent&) {
    if (Hud) Hud->CommitTimerLayout();
  }
};

}  // namespace

bool QelMonsterStoneHud::IsMonsterStone(const QelItemResolved& item) {
  if (!item.Ok()) return false;
  // The name also counts, in upper or lower case, so a stone whose id is not in the table is still
  // recognized.
  return std::ranges::count(StoneItemIds, item.ItemId) > 0 || ContainsFold(item.DisplayName(), "monster stone");
}

void QelMonsterStoneHud::Created() {
  QelGameEvents& events = GameEvents();
  events.OnMonsterStoneFail.Set(*this, OnFail);
  events.OnMonsterStoneTimer.Set(*this, &QelMonsterStoneHud::ShowTimer);
  events.OnTempleFinish.Set(*this, &QelMonsterStoneHud::ShowVictory);
  OnWorldMoved.Set(*this, [this](WorldMove move) {
    // Update makes a similar check, but only while there is a countdown or a victory banner. This
    // one also takes away a question left open and forgets its item.
    if (move == WorldMove::ArrivedInZone && !InRoom()) HideAll();
  });
}

// ---- The panels

void QelMonsterStoneHud::EnsureUi() {
  if (_canvas) return;
  _canvas = AddLayer(node(), "MonsterStoneOverlay", kOverlay);
  const Panel overlay(*_canvas, *this);
  BuildPrompt(overlay);
  BuildTimer(overlay);
  const Panel victory = overlay.AddBox("Victory", Around({0.5f, 0.62f}, {0, 0}, 320, 64), kBanner);
  victory.AddLabel("Text", Stretched(), "Victory\nReturning to town…", kHeadline);
  _victory = victory.node();
  // The panels are built visible, and each caller then shows only the one it needs.
  HidePanels();
}

void QelMonsterStoneHud::BuildPrompt(const Panel& overlay) {
  const Panel prompt = overlay.AddBox("Prompt", Centred(420, 180));
  _prompt = prompt.node();
  // Only hides the question. The item's id stays until the next Prompt replaces it or HideAll
  // clears it.
  const auto cancel = [this] { _prompt->SetActive(false); };
  MarkQuestion(*_prompt, cancel);
  prompt.AddLabel("Title", At(12, 12, 396, 32), "Monster Stone", kHeadline);
  _question = prompt.AddParagraph("Body", At(16, 48, 388, 66), "", {.text = kYellow, .size = 15});
  prompt.AddButton("Confirm", Pinned({0.5f, 0}, {-90, 18}, 150, 42), "Confirm", kAnswer, [this] { Confirm(); });
  prompt.AddButton("Cancel", Pinned({0.5f, 0}, {90, 18}, 150, 42), "Cancel", kAnswer, cancel);
}

void QelMonsterStoneHud::BuildTimer(const Panel& overlay) {
  const Panel timer = overlay.AddBox("Timer", Around({0.5f, 1}, {0, kTimerY}, 280, 32), kBanner);
  _timer = timer.node();
  _timer->Need<HudPart>();
  _timerText = timer.AddLabel("Text", Stretched(), "Monster Stone  00:00", {.text = kYellow, .size = 16});
  _timer->Add<DragMove>().onReleased.Add(*this, &QelMonsterStoneHud::CommitTimerLayout);
  const Panel handle = timer.AddBox("Scale", Around({1, 0}, {6, -6}, 22, 22), kHandle);
  Text& mark = handle.AddLabel("Mark", Stretched(), "<>", {.text = {0.12f, 0.08f, 0.04f}, .size = 11});
  mark.managed = false;
  mark.node().Each<Outline>([](Outline& rim) { rim.color = kClear; });  // it would blot the dark letters
  handle.node().Add<TimerScale>().Hud = *this;
  // The three values are saved together, so the size alone tells whether a layout was stored. The
  // position is set before the size, because SetTimerScale then keeps the box on the screen from
  // where it really stands.
  if (!Prefs::Has(PrefS)) return;
  SetTimerScale(_timer->rect->SetPos({Prefs::Float(PrefX), Prefs::Float(PrefY, kTimerY)}), Prefs::Float(PrefS, 1));
}

// HideAll can run before the overlay exists, hence the check of each panel.
void QelMonsterStoneHud::HidePanels() {
  for (const Ref<Node>& panel : {_prompt, _timer, _victory})
    if (panel) panel->SetActive(false);
}

void QelMonsterStoneHud::ScaleTimer(float pixels) {
  constexpr float kSmallestFactor = 0.01f;
  if (!_timer) return;
  const float factor = _canvas->Get<Canvas>()->Scale();
  // The drag comes in screen pixels and is turned into canvas units, so the handle feels alike at
  // each resolution. At a canvas scale of 2, 40 pixels are 20 units and add 0.09, taking the timer
  // from 1 to 1.09. A factor close to zero is not divided by.
  const float units = factor > kSmallestFactor ? pixels / factor : pixels;
  SetTimerScale(*_timer->rect, _timer->rect->Scale().x + units * kScalePerUnit);
}

void QelMonsterStoneHud::CommitTimerLayout() const {
  if (!_timer) return;
  Prefs::SetFloat(PrefX, _timer->rect->Pos().x);
  Prefs::SetFloat(PrefY, _timer->rect->Pos().y);
  Prefs::SetFloat(PrefS, _timer->rect->Scale().x);
  Prefs::Save();
}

// ---- From the question to the victory

void QelMonsterStoneHud::Prompt(uint32_t itemId, std::string_view displayName) {
  EnsureUi();
  _pendingItemId = itemId;
  _victory->SetActive(false);
  _question->Set(fmt::format("Enter {}?\nCreatures will spawn in a private room.",
                             displayName.empty() ? "Monster Stone" : displayName));
  _prompt->SetActive(true);
}

void QelMonsterStoneHud::Confirm() {
  if (_prompt) _prompt->SetActive(false);
  QelGameClient* game = GameClient(Gate::Gameplay);
  if (!game || _pendingItemId == 0) return;
  // The id is taken out as it is sent, so a second confirmation sends nothing. If there was no
  // client, the method has returned above and the id is still there.
  game->SendMonsterStone(std::exchange(_pendingItemId, 0));
  // From now on Update may start a countdown of its own once the player is in the room.
  _expectTimer = true;
}

void QelMonsterStoneHud::CatchUp() {
  const auto& time = QelIngressState::Current().StoneOrChaosTime;
  // Stricter than ShowTimer, which also accepts an unknown zone: here the player must already be
  // in a room and the time still running.
  if (time.Running() && InRoom()) ShowTimer(uint16_t(time.SecondsLeft()));
}

void QelMonsterStoneHud::ShowTimer(uint16_t seconds) {
  if (KnownToBeElsewhere()) return;
  EnsureUi();
  _prompt->SetActive(false);
  _expectTimer = false;
  // Replaces a countdown that already runs, so a time from the server overrides the usual one that
  // Update started.
  _countdown.emplace().Start(seconds);
  _timer->SetActive(true);
  PaintTimer();
}

void QelMonsterStoneHud::PaintTimer() {
  // Remembered so that Update sets the text once a second and not on each call. 1800 seconds read
  // 30:00.
  _shownSeconds = _countdown->SecondsLeft();
  _timerText->Set("Monster Stone  " + MinutesSeconds(_shownSeconds));
}

void QelMonsterStoneHud::ShowVictory() {
  // A countdown is proof enough of a stone under way when the zone doesn't say so. Without either,
  // the event is ignored.
  if (!InRoom() && !_countdown) return;
  EnsureUi();
  // With the countdown gone, Update stops painting the timer. The banner then stays until the
  // player is known to be elsewhere or another Prompt hides it.
  _countdown.reset();
  HidePanels();
  _victory->SetActive(true);
  QelAudioMgr::Ensure().PlayUi(QelSoundIds::UiVictory);
}

void QelMonsterStoneHud::HideAll() {
  HidePanels();
  _pendingItemId = 0;
  _countdown.reset();
  _expectTimer = false;
}

void QelMonsterStoneHud::Update() {
  if (_countdown && _countdown->SecondsLeft() != _shownSeconds) PaintTimer();
  // Repeated while the timer is visible, since the screen can change its size under it.
  if (Shown(_timer)) KeepInParent(*_timer->rect);
  // Reaching zero hides nothing; it is leaving the room that ends the display. An unknown zone
  // doesn't count as leaving.
  if ((_countdown || Shown(_victory)) && KnownToBeElsewhere()) return HideAll();
  // Covers an entry for which no time has arrived. ShowTimer clears _expectTimer, so this happens
  // once for each confirmation.
  if (_expectTimer && !_countdown && InRoom()) ShowTimer(kUsualSeconds);
}
