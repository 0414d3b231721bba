/*
 * Fires the session's events by hand, without messages from a server, and looks at what their
 * listeners do. The first case asks whether the listed events have a listener at all; the others
 * look at the lines put out on QelMsgBus and at the player's state. They share the session that
 * QelNetSession::Ensure returns, so what one case sets may still be there for the next.
 */
#include <doctest/doctest.h>

#include "engine/base/text.h"
#include "model/chat/msg_bus.h"
#include "model/units/player_state.h"
#include "net/records/own_character_records.h"
#include "net/records/party_records.h"
#include "net/session/net_session.h"

namespace {

// The names of the events that nobody hears, of those that are given.
std::string Unheard(std::string_view names, const auto&... events) {
  // The names come as the one text that the macro makes of its arguments, so they stand in the
  // same order as the events. An argument with a comma inside it would put the two out of step.
  const auto all = Split(names, ",");
  std::string unheard;
  // The fold goes from left to right, so this counts along with the events; a name is added only
  // where Any() is false.
  size_t at = 0;
  ((unheard += events.Any() ? "" : all.at(at), ++at), ...);
  return unheard;
}
#define UNHEARD(...) Unheard(#__VA_ARGS__, __VA_ARGS__)

}  // namespace

TEST_CASE("everything that the server says and that isn't a window's own affair is heard") {
  const QelNetSession& session = QelNetSession::Ensure();
  const QelGameEvents& on = session.Events;
  // An event that is missing from this list isn't checked, so a new one has to be added by hand.
  const std::string unheard = UNHEARD(
      on.OnMyInfo, on.OnTovriksMemberList, on.OnTovriksCreateSuccess, on.OnItemRepair, on.OnDurabilityChange,
      on.OnTovriksLeft, on.OnTovriksResult, on.OnChatTargetResult, on.OnFriendListChanged, on.OnLetter,
      on.OnFriendModifyResult, on.OnExchangeInvite, on.OnExchangeChanged, on.OnPartyPermit, on.OnPartyInsert,
      on.OnPartyInsertError, on.OnPartyRemove, on.OnPartyDelete, on.OnPartyPromote, on.OnPartyHpChange,
      on.OnPartyHpText, on.OnPartyLevelChange, on.OnPartyClassChange, on.OnPartyStatusChange, on.OnHpChange,
      on.OnMpChange, on.OnExpChange, on.OnLoyaltyChange, on.OnLevelChange, on.OnGoldChange, on.OnCashChange,
      on.OnWeightChange, on.OnItemMoveStats, on.OnItemMoveResult, on.OnVipWarehouse, on.OnPointChange,
      on.OnSkillPtChange, on.OnItemCountChange, on.OnAllSaveData, on.OnServerIndex, on.OnUserSymbolChange,
      on.OnGameStartAck, on.OnGameLoaded, on.OnLogout, on.OnDisconnected, on.OnNpcInOut, on.OnNpcReqIn, on.OnNpcRegion,
      on.OnNpcMove, on.OnItemDrop, on.OnUserInOut, on.OnReqUserIn, on.OnRegionChange, on.OnUserMove, on.OnUserRotate,
      on.OnUserStateChange, on.OnRecruitPartyState, on.OnDead, on.OnRegene, on.OnAttack, on.OnTargetHp,
      on.OnPartyLeaderTarget, on.OnSkillHotkeySaveRequest, on.OnSkillHotkeyLoad, on.OnTargetFlags, on.OnChat,
      on.OnBundleOpen, on.OnItemGet, on.OnTradeNpc, on.OnItemTradeResult, on.OnSelectMsg, on.OnWarehouse, on.OnQuest,
      on.OnItemUpgrade, on.OnClassChange, on.OnAllPointChange, on.OnAllSkillPtChange, on.OnNameChange,
      on.OnNationTransfer, on.OnJobChange, on.OnGenderChange, on.OnStoreResult, on.OnWarpList, on.OnWarpListResult,
      on.OnWarp, on.OnZoneChangeTeleport, on.OnZoneChangeLoaded, on.OnChannelInfo, on.OnPremiumInfo,
      on.OnRightTopNotice, on.OnNoticeLines, on.OnTovriksInviteReq, on.OnTovriksAllianceInvite,
      on.OnTovriksAllianceChange, on.OnFriendAddRequest, on.OnMerchantOfficialList, on.OnMerchantOfficialFail,
      on.OnConnectionReset, on.OnMagic, on.OnMagicFail, on.OnMagicRegion, on.OnEffect, on.OnBuffExpired,
      on.OnBuffCancelled, on.OnBuffExtended, on.OnBuffDuration, on.OnDisguiseList, on.OnDisguiseEnded,
      on.OnSkillPattern, on.OnUserLook, on.OnUserHelmet, on.OnUserTag, on.OnUserCape, on.OnUserGenie,
      on.OnUserAuthority, on.OnUserDuty, on.OnUserSymbols, on.OnUserClan, on.OnTovriksDestroyed, on.OnObjectEvent,
      on.OnPlaySound, on.OnPetAutoLoot, on.OnPetItem, on.OnCapeShop, on.OnNoticeBox, session.OnReentry);
  // Compared with the empty text rather than asked whether it is empty, so that a failure prints
  // the names.
  CHECK(unheard == "");
}

TEST_CASE("what the player reads about parties, clans and friends") {
  QelGameEvents& on = QelNetSession::Ensure().Events;
  std::string told;
  // Declared after told, which it writes to, and held while the cases run. Each line overwrites
  // the one before, so told is the last line.
  const Token lines = QelMsgBus::OnMsgOutput.Listen([&](const QelMsgBus::Line& line) { told = line.Text; });
  // These run in order and build on each other: Ada has to join under id 9 before Ida can be taken
  // for the same member.
  const std::pair<std::function<void()>, std::string> cases[] = {
      {[&] { on.OnPartyInsertError(-6); }, "That user is not online."},
      {[&] { on.OnPartyInsertError(-11); }, "Party invite failed."},
      {[&] { on.OnPartyPromote(9); }, "The party leader has changed."},
      {[&] { on.OnPartyInsert(QelPartyMemberPacket{.SocketId = 9, .Name = "Ada"}); }, "Ada joined the party."},
      {[&] { on.OnPartyInsert(QelPartyMemberPacket{.SocketId = 9, .Name = "Ida"}); }, ""},  // she has a new name
      {[&] { on.OnTovriksResult(1, 5); }, "Clan create failed: already in a clan."},
      {[&] { on.OnTovriksResult(4, 0); }, "Clan request failed."},
      {[&] { on.OnTovriksResult(1, 1); }, ""},
      {[&] { on.OnFriendModifyResult(3, 2, "Ada"); }, "Your friend list is full."},
      {[&] { on.OnFriendModifyResult(4, 0, "Ada"); }, "Ada has been removed from your friend list."},
      {[&] { on.OnTovriksAllianceChange(30, true, 1, 2); }, "A clan joined the alliance."},
  };
  for (auto& [happen, text] : cases) {
    // Without this, a case that expects silence would see the line of the case before.
    told.clear();
    happen();
    CHECK(told == text);
  }
}

TEST_CASE("the own death and that of others") {
  QelGameEvents& on = QelNetSession::Ensure().Events;
  auto& player = QelPlayerState::Current();
  player.SocketId = 7;
  // 8 isn't the player's own id, so this death must leave its state alone.
  on.OnDead(8);
  CHECK(!player.IsDead);
  on.OnDead(7);
  CHECK(player.IsDead);
  on.OnRegene({});
  CHECK(!player.IsDead);
}
