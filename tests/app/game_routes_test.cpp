#include <doctest/doctest.h>

#include "model/chat/msg_bus.h"
#include "model/units/player_state.h"
#include "net/records/own_character_records.h"
#include "net/records/party_records.h"
#include "net/session/net_session.h"

TEST_CASE("everything that the server says and that isn't a window's own affair is heard") {
  using E = QelGameEvents;
  E& events = QelNetSession::Ensure().Events;
  int place = 0;
  const auto check = [&](bool any) {
    ++place;
    CAPTURE(place);
    CHECK(any);
  };
  const auto heard = [&](auto... event) { (check((events.*event).Any()), ...); };
  heard(&E::OnMyInfo, &E::OnTovriksMemberList, &E::OnTovriksCreateSuccess, &E::OnItemRepair, &E::OnDurabilityChange,
        &E::OnTovriksLeft, &E::OnTovriksResult, &E::OnChatTargetResult, &E::OnFriendListChanged, &E::OnLetter,
        &E::OnFriendModifyResult, &E::OnExchangeInvite, &E::OnExchangeChanged, &E::OnPartyPermit, &E::OnPartyInsert,
        &E::OnPartyInsertError, &E::OnPartyRemove, &E::OnPartyDelete, &E::OnPartyPromote, &E::OnPartyHpChange,
        &E::OnPartyHpText, &E::OnPartyLevelChange, &E::OnPartyClassChange, &E::OnPartyStatusChange, &E::OnHpChange,
        &E::OnMpChange, &E::OnExpChange, &E::OnLoyaltyChange, &E::OnLevelChange, &E::OnGoldChange, &E::OnCashChange,
        &E::OnWeightChange, &E::OnItemMoveStats, &E::OnItemMoveResult, &E::OnVipWarehouse, &E::OnPointChange,
        &E::OnSkillPtChange, &E::OnItemCountChange, &E::OnAllSaveData, &E::OnServerIndex, &E::OnUserSymbolChange,
        &E::OnGameStartAck, &E::OnGameLoaded, &E::OnLogout, &E::OnDisconnected, &E::OnNpcInOut, &E::OnNpcReqIn,
        &E::OnNpcRegion, &E::OnNpcMove, &E::OnItemDrop, &E::OnUserInOut, &E::OnReqUserIn, &E::OnRegionChange,
        &E::OnUserMove, &E::OnUserRotate, &E::OnUserStateChange, &E::OnRecruitPartyState, &E::OnDead, &E::OnRegene,
        &E::OnAttack, &E::OnTargetHp, &E::OnPartyLeaderTarget, &E::OnSkillHotkeySaveRequest, &E::OnSkillHotkeyLoad,
        &E::OnTargetFlags, &E::OnChat, &E::OnBundleOpen, &E::OnItemGet, &E::OnTradeNpc, &E::OnItemTradeResult,
        &E::OnSelectMsg, &E::OnWarehouse, &E::OnQuest, &E::OnItemUpgrade, &E::OnClassChange, &E::OnAllPointChange,
        &E::OnAllSkillPtChange, &E::OnNameChange, &E::OnNationTransfer, &E::OnJobChange, &E::OnGenderChange,
        &E::OnStoreResult, &E::OnWarpList, &E::OnWarpListResult, &E::OnWarp, &E::OnZoneChangeTeleport,
        &E::OnZoneChangeLoaded, &E::OnChannelInfo, &E::OnPremiumInfo, &E::OnRightTopNotice, &E::OnNoticeLines,
        &E::OnTovriksInviteReq, &E::OnTovriksAllianceInvite, &E::OnTovriksAllianceChange, &E::OnFriendAddRequest,
        &E::OnMerchantOfficialList, &E::OnMerchantOfficialFail);
  CHECK(place == 97);
}

TEST_CASE("what the player reads about parties, clans and friends") {
  QelGameEvents& on = QelNetSession::Ensure().Events;
  std::string told;
  const Token lines = QelMsgBus::OnMsgOutput.Listen([&](const QelMsgBus::Line& line) { told = line.Text; });
  const std::pair<std::function<void()>, std::string> cases[] = {
      {[&] { on.OnPartyInsertError(-6); }, "That user is not online."},
      {[&] { on.OnPartyInsertError(-11); }, "Party invite failed."},
      {[&] { on.OnPartyPromote(9); }, "The party leader has changed."},
      {[&] { on.OnPartyInsert(QelPartyMemberPacket{.SocketId = 9, .Name = "Ada"}); }, "Ada joined the party."},
      {[&] { on.OnTovriksResult(1, 5); }, "Clan create failed: already in a clan."},
      {[&] { on.OnTovriksResult(4, 0); }, "Clan request failed."},
      {[&] { on.OnTovriksResult(1, 1); }, ""},
      {[&] { on.OnFriendModifyResult(3, 2, "Ada"); }, "Your friend list is full."},
      {[&] { on.OnFriendModifyResult(4, 0, "Ada"); }, "Ada has been removed from your friend list."},
      {[&] { on.OnTovriksAllianceChange(30, true, 1, 2); }, "A clan joined the alliance."},
  };
  for (auto& [happen, text] : cases) {
    told.clear();
    happen();
    CHECK(told == text);
  }
}

TEST_CASE("the own death and that of others") {
  QelGameEvents& on = QelNetSession::Ensure().Events;
  auto& player = QelPlayerState::Current();
  player.SocketId = 7;
  on.OnDead(8);
  CHECK(!player.IsDead);
  on.OnDead(7);
  CHECK(player.IsDead);
  on.OnRegene({});
  CHECK(!player.IsDead);
}
