/*
 * Connects the hunt's bar with the server, the hunt's runtime and the options window. SendStart
 * checks what forbids a hunt, sends the options and asks for the start, or uses a spirit first
 * when no time is left. The answers arrive through OnTime, OnStatus and OnResourceNotice, while
 * Update ends the waits that get none. The local hunt begins when OnStatus reports it on, not when
 * the button is pressed. Bind has to come before ApplyNation, which does nothing without a build
 * result.
 */
#include "ui/screens/autohunt/genie_hud.h"

#include "boot/ui_fonts.h"
#include "data/game_database.h"
#include "data/game_database_loader.h"
#include "data/rows/zone_rows.h"
#include "engine/base/log.h"
#include "items/service/item_service.h"
#include "model/autohunt/genie_options.h"
#include "model/chat/msg_bus.h"
#include "model/skills/skill_row.h"
#include "model/trade/exchange_state.h"
#include "model/trade/merchant_registry.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/records/ingress_state.h"
#include "net/session/net_session.h"
#include "skills/skill_use.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/panel.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/safe_area.h"
#include "ui/core/ui_groups.h"
#include "ui/core/uif/ui_progress.h"
#include "ui/mobile/free_drag.h"
#include "ui/screens/autohunt/genie_panel.h"
#include "ui/screens/autohunt/genie_runtime.h"
#include "ui/screens/hotkeys/hud_layout_edit.h"
#include "ui/screens/skills/skill_drag.h"
#include "world/ports.h"

namespace {

constexpr double kHour = 3600;
constexpr double kAnswerSeconds = 1.5;
constexpr double kNoRecordSeconds = 5;  // the server doesn't answer for a character that never saved options
constexpr int kLowestLevel = 10;
constexpr int32_t kFirstRefusal = 235, kLastRefusal = 238;  // of the server's notices
constexpr std::string_view kDidNotStart = "Zever did not start. Check remaining time / Spirit of Zever.";

// While the tables aren't loaded, or when they don't know the zone, nothing is forbidden here.
bool ZoneForbids(uint8_t zoneId) {
  const CGameDatabase* tables = QelGameDatabaseLoader::IsLoaded() ? QelGameDatabaseLoader::Db() : nullptr;
  const TABLE_ZONES* zone = tables ? tables->m_ZonesArray.Find(zoneId) : nullptr;
  return zone && !zone->bUseGenie;
}

void StyleTimeLabel(Text& label) {
  UiRect& rect = *label.node().rect;
  rect.SetSize(glm::max(rect.Size(), Vec2(167, 20)));
  label.font = QelUiFonts::Default();
  label.size = 11;
  label.wrap = label.cut = false;
  label.align = Align::Center;
  label.node().SetIndex(-1);
}

}  // namespace

// Without a bar or a running hunt this does nothing, so no needless stop goes to the server.
void EndHunt() {
  if (auto* hud = QelGenieHud::Instance(); hud && QelGenieOptions::Running) hud->Stop();
}

QelGenieHud::QelGenieHud() : _opt(std::make_shared<QelGenieOptions>()) {}

void QelGenieHud::Created() {
  QelGameEvents& events = GameEvents();
  events.OnGenieTime.Set(*this, &QelGenieHud::OnTime);
  events.OnGenieOptions.Set(*this, &QelGenieHud::OnOptions);
  events.OnResourceNotice.Set(*this, &QelGenieHud::OnResourceNotice);
  QelPlayerState::Current().OnFullRecord.Set(*this, &QelGenieHud::TakeKnownHours);
  QelPlayerState::Current().Changed.Set(*this, &QelGenieHud::FollowEvent);
}

void QelGenieHud::Update() {
  CheckPendingStart();
  CheckPendingOptions();
  // Counts down between the server's reports; each report of hours replaces the estimate through
  // ApplyServerHours.
  _remainSec = std::max(_remainSec - Clock::RealDelta(), 0.0);
  RefreshLabels();
}

// ---- The bar

void QelGenieHud::Bind(const QelUifBuilder::BuildResult& build, int nation) {
  // Just the address is kept, so the build result has to live as long as ApplyNation or
  // HideAuthoredOptions may use it.
  _build = &build;
  if (auto older = QelSafeArea::Find(node(), "GenieHud")) Destroy(*older);
  ApplyNation(nation);
  RequestOptions();
  const bool hasPanel = bool(build.ById[nation == 2 ? QelUiGroups::Zever.El : QelUiGroups::Zever.Ka]);
  const bool hasStart = _subRoot && FindElement(_subRoot->node(), "btn_genie_start");
  LogInfo("[Zever] HUD bound nation={} sub={} panel={} startBtn={}", nation, bool(_subRoot), hasPanel, hasStart);
}

void QelGenieHud::ApplyNation(int nation) {
  if (!_build) return;
  ResolveGroups(nation);
  HideAuthoredOptions();
  _opt->EnsureDefaults();
  // The server may have sent them before there was anybody to listen.
  const QelGameClient* game = GameClient(Gate::Connected);
  // Once the options are known the baseline is left alone, so that a later change of nation can't
  // put it over what the player has set since.
  if (game && game->GenieBaseline() && !_optionsLoaded) OnOptions(*game->GenieBaseline());
  TakeKnownHours();
  RefreshLabels();
  AttachDragHandle();
}

void QelGenieHud::ResolveGroups(int nation) {
  constexpr float kTallest = 45;
  const auto first = _build->ById[QelUiGroups::GenieSub.Ka];
  const auto second = _build->ById[QelUiGroups::GenieSub.El];
  // Nation 2 gets the second bar if there is one, and the first otherwise. Where the first is
  // missing the second serves any nation. _subRoot stays null if the build has neither.
  _subRoot = !first || (nation == 2 && second) ? second : first;
  if (first) first->node().SetActive(first == _subRoot);
  if (second) second->node().SetActive(second == _subRoot);
  // The new bar's texts haven't been written yet. Without this RefreshLabels would find the same
  // hours as before and leave them as they are.
  _shown.reset();
  if (!_subRoot) return;

  Node& bar = _subRoot->node();
  bar.Need<HudPart>();
  for (std::string_view unused : {"TargetOne", "TargetTwo", "TargetSam"})
    if (auto element = FindElement(bar, unused, {.by = By::IdOrName})) element->SetActive(false);
  _subRoot->SetScale(Vec2(1));
  // A bar 60 tall becomes 169 by 38, while one 40 tall keeps its size.
  if (_subRoot->Size().y > kTallest) _subRoot->SetSize({169, 38});
  EachElement(bar, "btn_genie_start", [this](Node& button) { OnClick(button, *this, &QelGenieHud::SendStart); });
  EachElement(bar, "btn_genie_stop", [this](Node& button) { OnClick(button, *this, &QelGenieHud::SendStop); });
  EachElement(bar, "btn_genie_open", [this](Node& button) { OnClick(button, *this, &QelGenieHud::TogglePanel); });
  QelUiFonts::EnsureScope(&bar, 10, 11);
  QelUiFonts::PolishRoot(&bar, 10, 11);
  _progress = FindElement<QelUiProgress>(bar, "progress_sprits");
  _progressText = FindElement<Text>(bar, "str_progress");
  if (_progressText) StyleTimeLabel(*_progressText);
}

// The window that is built in code has taken their place.
void QelGenieHud::HideAuthoredOptions() {
  for (std::string_view id : {QelUiGroups::Zever.Ka, QelUiGroups::Zever.El}) {
    if (auto group = _build ? _build->ById[id] : nullptr) {
      group->SetScale(Vec2(1));
      group->node().SetActive(false);
    }
  }
}

void QelGenieHud::AttachDragHandle() {
  if (!_subRoot) return;
  Ref<Node> handle = _subRoot->node().Child("GenieDrag");
  // Built once for each bar; when the nation is applied again the existing handle is found and
  // just set up anew.
  if (!handle) handle = Panel(_subRoot->node(), *this).AddBox("GenieDrag", At(0, 0, 88, 28), {.color = kClear}).node();
  auto& drag = handle->Need<QelFreeDrag>();
  drag.WidgetId = QelHudLayout::GenieBar;
  drag.Target = _subRoot;
  drag.KeepOnScreen = true;
  handle->SetIndex(-1);
  QelHudLayout::Apply(QelHudLayout::Load(), QelHudLayout::GenieBar, _subRoot.get());
  // Comes after the saved layout has been applied, since a place saved for another canvas may lie
  // outside this one.
  QelFreeDrag::ClampToCanvas(*_subRoot);
}

// Runs each frame, but writes to the texts just when the whole hours or the state of the hunt have
// changed. Hours are rounded up, so 3601 seconds show as 2 and a single second as 1. Zero hours
// therefore means that the count has run out.
void QelGenieHud::RefreshLabels() {
  constexpr float kFullHours = 100, kLeastFilling = 0.15f;
  const int hours = int(std::ceil(_remainSec / kHour));
  if (std::exchange(_shown, std::pair(hours, _active)) == std::pair(hours, _active)) return;
  if (_progressText) _progressText->Set(hours < 1 && _active ? "ON" : QelGeniePanel::TimeText(hours));
  // 5 hours would fill 0.05 of the bar and are raised to 0.15 to stay visible; 40 fill 0.4, and
  // 100 or more fill it all. At zero hours the bar is full while the hunt runs and empty
  // otherwise.
  if (_progress) _progress->SetAmount(hours < 1 ? _active : std::clamp(float(hours) / kFullHours, kLeastFilling, 1.f));
  if (_sheet) _sheet->SetTime(hours);
}

// ---- Hours

void QelGenieHud::TakeKnownHours() {
  // A count that is still running is more exact than the whole hours of the record, so it isn't
  // replaced.
  if (_remainSec <= 0) _remainSec = QelPlayerState::Current().GenieHours * kHour;
}

void QelGenieHud::ApplyServerHours(uint16_t hours) {
  _remainSec = hours * kHour;
  QelPlayerState::Current().GenieHours = hours;
}

void QelGenieHud::OnTime(uint16_t hours) {
  // Any report of hours counts as the answer to a spirit, which allows the next one to be used.
  _spirit.Take();
  ApplyServerHours(hours);
  // With zero hours the wait for the spirit goes on until its deadline, since there is nothing to
  // start with yet.
  if (hours == 0 || _awaiting != Awaiting::Spirit) return;
  _awaiting = Awaiting::Nothing;
  // Checked again, because the player may have died, changed zone or begun to trade since the
  // button was pressed.
  if (const std::string_view reason = WhyNotStart(); !reason.empty()) return QelMsgBus::System(reason);
  if (auto* game = GameClient(Gate::Gameplay)) RequestStart(*game);
}

bool QelGenieHud::TryUseGenieSpirit(QelGameClient* game) {
  // Without a connection the place is -1 as well, so the code below can rely on game.
  const int place = game ? QelItemService::TryFindGenieSpirit() : -1;
  if (place < 0) return false;
  // An earlier request is still unanswered. Reporting success lets the caller wait for that one
  // instead of using up a second spirit.
  if (_spirit.Busy()) return true;
  _spirit.Begin();
  game->SendGenieUseSpirit(QelPlayerState::Current().Inventory[size_t(place)].ItemId);
  return true;
}

void QelGenieHud::UiSpirit() {
  if (!TryUseGenieSpirit(GameClient(Gate::Connected))) QelMsgBus::System("No Spirit of Zever.");
}

// ---- Starting and stopping

std::string_view QelGenieHud::WhyNotStart() {
  // The first reason that applies is returned. All are literals, so the view stays valid after the
  // call.
  const QelPlayerState& me = QelPlayerState::Current();
  if (me.IsDead) return "Zever cannot start while you are dead.";
  if (me.Level < kLowestLevel) return "Zever requires level 10.";
  if (ZoneForbids(me.Zone)) return "Zever cannot be used in this zone.";
  if (me.SocketId >= 0 && QelMerchantRegistry::TryGet(me.SocketId))
    return "Zever cannot start while your stand is open.";
  if (QelExchangeState::Current().IsActive()) return "Zever cannot start while you are trading.";
  return "";
}

void QelGenieHud::SendStart() {
  QelGameClient* game = GameClient(Gate::Gameplay);
  // A second press before the first spirit has been answered would use up another.
  if (QelHudLayout::Editing || !game || _active || _awaiting == Awaiting::Spirit) return;
  if (const std::string_view reason = WhyNotStart(); !reason.empty()) return QelMsgBus::System(reason);
  _opt->EnsureDefaults();
  // Goes out before the start so that the server has the current options by then. If the server's
  // own aren't known yet, this asks for them instead.
  SaveOptionsIfNeeded();
  if (HasRemainingTime()) return RequestStart(*game);
  if (!TryUseGenieSpirit(game)) return QelMsgBus::System(kDidNotStart);
  // OnTime goes on from here once hours arrive, or CheckPendingStart when the deadline passes.
  Await(Awaiting::Spirit);
  LogInfo("[Zever] Start: UseSpirit, waiting for hours");
  QelMsgBus::System("Using Spirit of Zever.");
}

// There is one wait at a time: a new one replaces the old one together with its deadline.
void QelGenieHud::Await(Awaiting answer) {
  _awaiting = answer;
  _startDeadline = Clock::Game() + kAnswerSeconds;
}

void QelGenieHud::RequestStart(QelGameClient& game) {
  Await(Awaiting::Start);
  game.SendGenieStart();
}

// Ends a wait whose deadline has passed. A press at 100.0 that uses a spirit waits until 101.5,
// then asks for the start anyway and waits until about 103.0 before the player is told that it
// failed.
void QelGenieHud::CheckPendingStart() {
  if (_awaiting == Awaiting::Nothing || Clock::Game() < _startDeadline) return;
  // The state is cleared before the branches, since RequestStart sets it again for the next wait.
  if (std::exchange(_awaiting, Awaiting::Nothing) == Awaiting::Start) {
    if (!_active) QelMsgBus::System(kDidNotStart);
  } else if (auto* game = GameClient(Gate::Gameplay); game && WhyNotStart().empty()) {
    RequestStart(*game);  // the spirit may have worked without a word
  }
}

// The notice itself tells the player why.
void QelGenieHud::OnResourceNotice(int32_t noticeId, const std::string&) {
  // Dropping the wait also keeps CheckPendingStart from adding its own message to the refusal.
  if (noticeId >= kFirstRefusal && noticeId <= kLastRefusal) _awaiting = Awaiting::Nothing;
}

void QelGenieHud::OnStatus(bool on, uint16_t hours) {
  // Zero hours together with "on" say nothing about the time, so the count goes on. With "off"
  // they are taken as they are.
  if (hours != 0 || !on) ApplyServerHours(hours);
  if (!on) return EndLocal();
  // The server may repeat "on" during a hunt, which must not begin it a second time.
  if (!_active) BeginLocal();
}

void QelGenieHud::BeginLocal() {
  _awaiting = Awaiting::Nothing;
  _active = true;
  QelGenieRuntime::Ensure(&node()).Begin(_opt);
  LogInfo("[Zever] Local hunt ON attack={} rAttack={}", _opt->Wire.AttackMode, _opt->AutoRAttack());
  QelMsgBus::System("Tovrik Zever started.");
}

// The next hunt may have been asked for by now, so its answer is still awaited.
void QelGenieHud::EndLocal() {
  _active = false;
  if (auto* runtime = QelGenieRuntime::Instance()) runtime->End();
}

void QelGenieHud::SendStop() {
  if (!QelHudLayout::Editing) Stop();
}

void QelGenieHud::Stop() {
  // Dropped even without a connection, so that hours arriving late can't start a hunt that the
  // player has called off.
  _awaiting = Awaiting::Nothing;
  QelGameClient* game = GameClient(Gate::Gameplay);
  if (!game) return;
  game->SendGenieStop();
  QelGameClient::ServerGenieActive = false;
  // The local hunt ends at once instead of waiting for the server to confirm it.
  EndLocal();
  if (auto* caster = QelSkillUse::Instance()) caster->InterruptCast();
}

void QelGenieHud::NotifyStopped(std::string_view reason) {
  // The runtime isn't told to end, since it is the one that calls this.
  _active = false;
  _remainSec = 0;
  if (!reason.empty()) QelMsgBus::System(reason);
}

// ---- Options

void QelGenieHud::RequestOptions() {
  QelGameClient* game = GameClient(Gate::Gameplay);
  if (!game) return;
  game->SendGenieLoadOptions();
  // Later requests don't push the deadline back: after requests at 10 and 13 it still passes at
  // 15.
  if (!_optionsDeadline) _optionsDeadline = Clock::Game() + kNoRecordSeconds;
}

// Silence means "no record" only as long as the connection holds.
void QelGenieHud::CheckPendingOptions() {
  if (!_optionsDeadline || Clock::Game() < *_optionsDeadline) return;
  _optionsDeadline.reset();
  // With no record to overwrite, the options at hand count as known and may be saved. If the
  // connection is gone they stay unknown, and the next save or opening of the window asks again.
  if (GameClient(Gate::Gameplay)) _optionsLoaded = true;
}

void QelGenieHud::OnOptions(const QelGenieWire& wire) {
  _opt->Load(wire);
  // During an event the server's record also replaces the kept copy, so that this is what
  // FollowEvent brings back afterwards.
  if (_ownOptions) _ownOptions = wire;
  _optionsLoaded = true;
  if (_sheet) _sheet->Refresh();
}

void QelGenieHud::SaveOptionsIfNeeded() {
  // Nothing is saved in this case; the caller's changes stay in _opt.
  if (!_optionsLoaded) return RequestOptions();
  if (auto* game = GameClient(Gate::Gameplay); game && OptionsReady()) game->SendGenieSave(_opt->Wire);
}

void QelGenieHud::FollowEvent() {
  const bool lent = QelIngressState::Current().MadClassGearLocked;
  // The player's state changes for many reasons. Where the lock and the kept copy already agree
  // there is nothing to do, and a second copy would hold the event's options instead of the
  // player's own.
  if (lent == _ownOptions.has_value()) return;
  if (lent) {
    _ownOptions = _opt->Wire;
  } else {
    // The exchange empties _ownOptions as it hands the copy over, which makes OptionsReady true
    // again.
    _opt->Load(*std::exchange(_ownOptions, std::nullopt));
    if (_sheet) _sheet->Refresh();
  }
}

bool QelGenieHud::TryAssignSlot(int uiSlot, uint32_t id) {
  if (std::string_view reject; !_opt->TryAssign(uiSlot, id, reject)) {
    // An assignment can also fail without a reason, and then the player is told nothing.
    if (!reject.empty()) QelMsgBus::System(reject);
    return false;
  }
  if (_sheet) _sheet->PaintSlot(uiSlot, id);
  SaveOptionsIfNeeded();
  return true;
}

// ---- The options window

void QelGenieHud::TogglePanel() {
  if (QelHudLayout::Editing) return;
  HideAuthoredOptions();
  _sheet = QelGeniePanel::Ensure(&node());
  if (_sheet->IsOpen()) {
    _sheet->Close();
    return SaveOptionsIfNeeded();
  }
  _sheet->Open(*this, _opt);
  // The window has just opened and may not show the time yet. Forgetting what was shown makes
  // RefreshLabels pass it on even if the hours are the same.
  _shown.reset();
  RefreshLabels();
  ApplyInset();
  if (!_optionsLoaded) RequestOptions();
}

bool QelGenieHud::TryDropSkillAt(Vec2 screen) {
  const QelSkillRow* skill = QelSkillDrag::HasPick() ? QelSkillDrag::Current() : nullptr;
  return skill && TryDropItemAt(screen, skill->dwID);
}

bool QelGenieHud::TryDropItemAt(Vec2 screen, uint32_t itemId) {
  // An id of 0 is no drop, since assigning it would clear the slot. HitSlot gives -1 for a miss,
  // and 0 is treated the same way.
  const int slot = _sheet && itemId != 0 ? _sheet->HitSlot(screen) : -1;
  if (slot <= 0) return false;
  TryAssignSlot(slot, itemId);
  return true;
}

void QelGenieHud::SetShiftedForInventory(bool open, float occupiedWidth) {
  _shiftInvW = open ? occupiedWidth : 0;
  ApplyInset();
}

void QelGenieHud::SetShiftedForSkill(bool open, float occupiedWidth) {
  _shiftSkillW = open ? occupiedWidth : 0;
  ApplyInset();
}

void QelGenieHud::ApplyInset() {
  // Each neighbour's width is kept by itself and the larger one counts. With 400 for the inventory
  // and 300 for the skills the inset is 400, and it falls to 300 when the inventory closes.
  if (_sheet) _sheet->SetRightInset(std::max(_shiftInvW, _shiftSkillW));
}
