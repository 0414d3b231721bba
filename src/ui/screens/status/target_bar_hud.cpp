/*
 * Paints the selected unit into a TargetFrame: its name, hit points, a trailing ghost bar and the
 * actions that fit it. A selection event, or a mismatch seen in Update, leads to OnSelection,
 * which binds the unit and asks the server for its points. While the bar is visible, Update drains
 * the ghost, repaints and repeats the request, and answers come in through ShowReportedHp. The
 * refresh methods use _frame and _bound unchecked, so both must be set before RefreshUi runs.
 */
#include "ui/screens/status/target_bar_hud.h"

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "kit/amount_text.h"
#include "model/chat/msg_bus.h"
#include "model/social/friend_state.h"
#include "model/units/drop_catalog.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "model/units/zone_ability_state.h"
#include "net/game_client/game_client.h"
#include "net/records/target_hp_packet.h"
#include "net/session/net_session.h"
#include "ui/core/kit/window_frame.h"
#include "ui/screens/social/party_actions.h"
#include "ui/screens/social/social_actions.h"
#include "ui/screens/status/drop_list_hud.h"
#include "ui/screens/status/target_frame.h"
#include "ui/screens/trade/exchange_actions.h"
#include "world/avatar/remote/other_player.h"
#include "world/units/world_tap.h"

namespace {

constexpr Color kEnemyColor{0.933f, 0.357f, 0.388f}, kAllyColor{0, 0.627f, 1}, kFriendlyNpcColor{1, 0.92f, 0.70f};
constexpr double kPollSeconds = 0.5;
constexpr float kGhostDrainPerSecond = 0.55f;
constexpr float kSameRatio = 0.001f;

// An alpha of zero counts as opaque: 0x00FF0000 gives solid red, while 0x80FF0000 gives red at
// 128/255, about half.
Color FromArgb(uint32_t argb) {
  const uint32_t alpha = argb >> 24;
  return Rgb(argb & 0xFFFFFF, alpha ? float(alpha) / 255 : 1);
}

// A level 60 player Aria in clan 12 reads "<Clan#12> Lv60 Aria" until the clan's name is known.
// Level 0 leaves out the "Lv" part, and units that are not players show their bare name.
std::string NameLine(const QelTargetable& target) {
  if (!target.IsPlayer) return target.DisplayName;
  const std::string name = target.Level ? fmt::format("Lv{} {}", target.Level, target.DisplayName) : target.DisplayName;
  const auto body = target.node().Get<QelOtherPlayer>();
  if (!body || body->TovriksId <= 0) return name;
  const std::string clan = body->TovriksName.empty() ? fmt::format("Clan#{}", body->TovriksId) : body->TovriksName;
  return fmt::format("<{}> {}", clan, name);
}

Color NameColor(const QelTargetable& target) {
  if (target.IsHostileForDisplay()) return kEnemyColor;
  return target.IsNeutralNpc() ? kFriendlyNpcColor : kAllyColor;
}

bool IsMonster(const QelTargetable& target) { return !target.IsPlayer && target.ServerIsTarget(); }

void InviteToParty(const QelTargetable* target) {
  // Only a selected non-player is refused here. Without a target the call goes on with an empty
  // name, so that the party code can look for a selection of its own.
  if (target && !target->IsPlayer) return QelMsgBus::System("Select a player to invite.");
  QelPartyActions::InviteTargetOrSelected(target ? target->DisplayName : "");
}

void InviteToClan(const QelTargetable* target) {
  auto* game = GameClient(Gate::Gameplay);
  if (game && target && target->ServerId > 0) game->SendTovriksJoin(target->ServerId);
}

void AddFriend(const QelTargetable* target) {
  if (!target || !target->IsPlayer || target->ServerId <= 0 || target->DisplayName.empty())
    return QelMsgBus::System("Select a player first.");
  const std::string& name = target->DisplayName;
  const auto isTarget = [&](const QelFriendEntry& entry) { return EqualFold(entry.Name, name); };
  if (std::ranges::any_of(QelFriendState::Current().Friends, isTarget))
    return QelMsgBus::System(name + " is already in your friend list.");
  if (auto* game = GameClient(Gate::Gameplay)) game->SendFriendAdd(name);
}

}  // namespace

void QelTargetBarHud::Bind(Node& canvas) {
  if (_frame) return;
  // The frame comes hidden from Make and Update does nothing while it is hidden, so the bar first
  // appears with the next SelectionChanged.
  _frame = TargetFrame::Make(canvas);
  _frame->node().Need<HudPart>();
  _frame->Pressed.Set(*this, &QelTargetBarHud::OnAction);
  QelTargetable::SelectionChanged.Set(*this, &QelTargetBarHud::OnSelection);
}

void QelTargetBarHud::OnSelection(QelTargetable* target) {
  // The color came with an answer about the previous unit, so it must not carry over to the new
  // one.
  _serverNameColor.reset();
  _bound = target;
  if (!_frame) return;
  if (!target) return _frame->node().SetActive(false);
  // Snapping keeps the last unit's ghost from trailing into the bar of this one.
  SetHpRatio(target->HpRatio(), Ghost::Snaps);
  RefreshUi();
  RequestHp();
}

void QelTargetBarHud::Update() {
  if (!_frame || !_frame->node().ActiveSelf()) return;
  // This catches a bound unit that is gone as well as a selection that changed without the event.
  // With nothing selected, OnSelection hides the frame, and later updates stop at the line above.
  if (!_bound || _bound != QelTargetable::Current) return OnSelection(QelTargetable::Current.get());
  if (!_bound->IsNeutralNpc() && !_bound->IsAlive()) return QelTargetable::Clear();
  DrainGhost();
  RefreshUi();
  if (Clock::Game() >= _refreshAt) RequestHp();
}

void QelTargetBarHud::RequestHp() {
  // The next time is set even when nothing can be sent, so that a missing connection means one try
  // per interval and not one per frame.
  _refreshAt = Clock::Game() + kPollSeconds;
  auto* game = GameClient(Gate::Gameplay);
  if (game && _bound && _bound->ServerId > 0) game->SendTargetHp(_bound->ServerId, true);
}

void QelTargetBarHud::ShowReportedHp(const QelTargetHpPacket& points) {
  // Answers can arrive after the selection has moved on, so those for another unit are dropped.
  if (!_frame || !_bound || _bound->ServerId != points.TargetId) return;
  // Zero means that the server sends no color, and RefreshUi then falls back to NameColor.
  _serverNameColor = points.NameColor ? std::optional(FromArgb(points.NameColor)) : std::nullopt;
  // 30 of 120 points give 0.25, and a maximum of zero gives 0 instead of a division by zero.
  // RefreshUi then takes the ratio from the unit itself if its HpMax is known, so this one lasts
  // only for a monster without it.
  SetHpRatio(points.HpMax > 0 ? float(points.Hp) / float(points.HpMax) : 0, points.Echo ? Ghost::Snaps : Ghost::Trails);
  RefreshUi();
}

// Only a fall leaves the trailing bar behind.
void QelTargetBarHud::SetHpRatio(float ratio, Ghost ghost) {
  ratio = std::clamp(ratio, 0.0f, 1.0f);
  // A fall from 0.8 to 0.5 leaves the ghost at 0.8, and DrainGhost needs about 0.55 seconds to
  // close the gap. A rise to 0.6 on the way pulls the ghost straight to 0.6. The last test keeps
  // the ghost from ending up shorter than the filling after a rise too small for kSameRatio.
  if (ghost == Ghost::Snaps || ratio > _hpRatio + kSameRatio || ratio > _ghostRatio) _ghostRatio = ratio;
  _hpRatio = ratio;
  _frame->SetFill(_hpRatio);
  _frame->SetGhost(_ghostRatio);
}

void QelTargetBarHud::DrainGhost() {
  _ghostRatio = std::max(_hpRatio, _ghostRatio - kGhostDrainPerSecond * float(Clock::Delta()));
  _frame->SetGhost(_ghostRatio);
}

void QelTargetBarHud::RefreshUi() {
  _frame->node().SetActive(true);
  _frame->SetName(NameLine(*_bound), _serverNameColor.value_or(NameColor(*_bound)));
  _frame->ShowBar();
  RefreshHp();
  RefreshActions();
}

void QelTargetBarHud::RefreshHp() {
  const QelTargetable& target = *_bound;
  if (target.HpMax > 0) {
    SetHpRatio(target.HpRatio(), Ghost::Trails);
    _frame->SetHpText(OutOf(target.Hp, target.HpMax));
    _frame->TintFill(target.IsHostileForDisplay() ? kEnemyColor : kAllyColor);
    _frame->TintPlainFill(_hpRatio);
  } else if (IsMonster(target)) {
    // A monster's points are still unknown here, so the bar keeps its last ratio. The dots stand
    // for a unit that has a server id to ask with, the dashes for one that has none.
    _frame->SetHpText(target.ServerId > 0 ? "… / …" : "— / —");
  } else {
    // Other units without hit points show a full bar with no numbers.
    SetHpRatio(1, Ghost::Snaps);
    _frame->TintFill(kAllyColor);
    _frame->SetHpText("");
  }
}

void QelTargetBarHud::RefreshActions() {
  if (!_frame->HasActionRow()) return;
  const QelTargetable& target = *_bound;
  // The player's own character is left out by its SocketId, so selecting oneself offers no
  // actions.
  const bool player =
      target.IsPlayer && !target.IsDead && target.ServerId > 0 && target.ServerId != QelPlayerState::Current().SocketId;
  const bool enemy = QelZoneAbilityState::IsEnemyNation(target.Nation);
  const bool peaceful = player && !target.ServerIsTarget();
  _frame->ShowActionRow(player);
  _frame->ShowAction(TargetAction::Whisper, player);
  _frame->ShowAction(TargetAction::Trade, peaceful && (!enemy || QelZoneAbilityState::Current.TradeOtherNation));
  _frame->ShowAction(TargetAction::Party, peaceful);
  _frame->ShowAction(TargetAction::Clan, peaceful && !enemy);
  _frame->ShowAction(TargetAction::AddFriend, player && !enemy);
  // The chest depends on the monster and not on the row, which is hidden for monsters. The catalog
  // is asked last, only for a living monster with a ProtoId.
  _frame->ShowAction(TargetAction::Chest, IsMonster(target) && !target.IsDead && target.ProtoId > 0 &&
                                              QelDropCatalog::Current().HasDrops(target.ProtoId, true));
}

void QelTargetBarHud::OnAction(TargetAction action) {
  // The unit may be gone by the time of the press, so each case has to cope with null.
  const QelTargetable* target = _bound.get();
  switch (action) {
    case TargetAction::Whisper:
      if (target) Social::Whisper(target->DisplayName);
      break;
    case TargetAction::Trade:
      // A merchant's stall comes first, and an exchange is requested only if none could be opened.
      if (!target || !WorldTap::TryOpenMerchantStall(*target)) QelExchangeActions::RequestTargetOrSelected();
      break;
    case TargetAction::Party: InviteToParty(target); break;
    case TargetAction::Clan: InviteToClan(target); break;
    case TargetAction::AddFriend: AddFriend(target); break;
    case TargetAction::Chest:
      if (target && IsMonster(*target)) QelDropListHud::ToggleFor(target);
      break;
    case TargetAction::Count: break;
  }
}
