/*
 * Checks what the player may do with a party, then sends the matching request through the game
 * client. An invitation passes a row of refusals, each with its own message, before a name goes
 * out; leaving and removing branch on leadership and on the selected member. The roster itself
 * isn't touched here.
 */
#include "ui/screens/social/party_actions.h"

#include "engine/base/text.h"
#include "kit/timing.h"
#include "model/chat/msg_bus.h"
#include "model/social/party_state.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/core/question.h"
#include "ui/core/root/cmd_actions.h"

namespace {

constexpr double kDoubleTapSeconds = 0.5;
Countdown justRemoved;  // a member; a second tap was meant for that one, and not for the party

}  // namespace

void QelPartyActions::InviteTargetOrSelected(std::string_view overrideName) {
  QelGameClient* game = GameClient(Gate::Gameplay);
  if (!game) return QelMsgBus::System("Not connected.");
  if (QelCmdActions::PartyBlocked()) return QelMsgBus::System("Party requests are blocked.");
  auto& party = QelPartyState::Current();
  if (party.IsInParty() && !party.IsLeader()) return QelMsgBus::System("Only the party leader can invite.");
  const std::string name = ResolveInviteName(overrideName);
  if (name.empty()) return QelMsgBus::System("Select a player to invite.");
  if (EqualFold(name, QelPlayerState::Current().Name)) return QelMsgBus::System("You cannot invite yourself.");
  // The second argument is true for a player without a party and false for a leader who adds to
  // one.
  game->SendPartyInvite(name, !party.IsInParty());
  party.AwaitingRosterAsJoiner = false;  // the party that was to be joined may be gone; this one is led
  QelMsgBus::System("Inviting " + name + "…");
}

std::string QelPartyActions::ResolveInviteName(std::string_view overrideName) {
  const auto target = QelTargetable::Current;
  if (overrideName.empty()) return target && target->IsPlayer ? target->DisplayName : "";
  // The name of the targeted NPC counts as nobody. Any other given name goes through trimmed,
  // whether or not its bearer is targeted.
  const bool namesNpc = target && !target->IsPlayer && EqualFold(target->DisplayName, overrideName);
  return namesNpc ? "" : Trim(overrideName);
}

void QelPartyActions::DisbandOrLeave() {
  if (auto* game = GameClient(Gate::Gameplay)) DisbandOrLeave(*game);
}

void QelPartyActions::DisbandOrLeave(QelGameClient& game) {
  auto& party = QelPartyState::Current();
  if (!party.IsInParty()) return;
  const int16_t own = QelPlayerState::Current().SocketId;
  if (!party.IsLeader()) return game.SendPartyRemove(own);
  // A leader's second tap 0.3 s after a removal ends here. Without this it could find nobody
  // selected any more and ask to end the party.
  if (justRemoved.Running()) return;
  const QelPartyMember* selected = party.SelectedMember();
  if (selected && selected->SocketId != own) {
    justRemoved.Start(kDoubleTapSeconds);
    return game.SendPartyRemove(selected->SocketId);
  }
  // The answer comes later, when connection or leadership may be gone, so both are looked up again
  // instead of capturing the game client.
  QelQuestion::Ask("End the party for everybody?", [] {
    auto* connected = GameClient(Gate::Connected);
    if (connected && QelPartyState::Current().IsLeader()) connected->SendPartyDelete();
  });
}
