#include "app/routes/routes.h"
#include "kit/code_text.h"
#include "model/chat/msg_bus.h"
#include "model/social/party_state.h"
#include "model/social/tovriks_state.h"
#include "net/records/chat_packet.h"
#include "net/records/party_records.h"
#include "ui/core/notify.h"
#include "ui/core/root/game_ui.h"
#include "ui/mobile/invite_hud.h"
#include "ui/screens/chat/chat_hud.h"
#include "ui/screens/chat/letter_hud.h"
#include "ui/screens/chat/notice_area_hud.h"
#include "ui/screens/social/social_actions.h"
#include "ui/screens/status/character_sheet_screen.h"
#include "ui/screens/status/server_channel_hud.h"
#include "world/nameplates/nameplate.h"
#include "world/units/seeking_party.h"

namespace {

constexpr CodeText kPartyErrors[] = {
    {-1, "Party invite was declined or the party is full."},
    {-2, "Cannot form a party because of the level difference."},
    {-3, "Cannot form a party with a user from another nation."},
    {-5, "Cannot form a party with a user in a different zone."},
    {-6, "That user is not online."},
    {-7, "Cannot form a party with this user."},
    {-9, "Cannot form a party in this region."},
    {-10, "Invitee does not have the required item."},
};

std::string MemberName(int16_t socketId) {
  const QelPartyMember* member = QelPartyState::Current().Find(socketId);
  return member ? member->Name : "";
}

// Also who is in it already, with a new name for example.
void TakePartyMember(const QelPartyMemberPacket& member) {
  const bool joins = !QelPartyState::Current().Find(member.SocketId);
  QelPartyState::Current().UpsertMember(member);
  QelSeekingParty::ClearOverhead(member.SocketId);
  QelSeekingParty::ClearOverhead(Player().SocketId);
  if (joins && !IsSelf(member.SocketId))
    QelMsgBus::System((member.Name.empty() ? "Member" : member.Name) + " joined the party.");
}

void TakePartyError(int16_t code) {
  QelMsgBus::System(TextFor(kPartyErrors, code, "Party invite failed."));
  if (QelPartyState::Current().Members.size() < 2) QelPartyState::Current().Clear();
}

void TakePartyLeft(int16_t who) {
  const std::string name = MemberName(who);
  QelPartyState::Current().RemoveMember(who);
  QelMsgBus::System(IsSelf(who) ? "You left the party." : (name.empty() ? "A member" : name) + " left the party.");
}

void TakePartyEnd() {
  QelPartyState::Current().Clear();
  QelMsgBus::System("The party has been disbanded.");
}

void TakePartyLeader(int16_t who) {
  const std::string name = MemberName(who);
  QelPartyState::Current().ApplyPromote(who);
  QelMsgBus::System(name.empty() ? "The party leader has changed." : name + " is now the party leader.");
}

constexpr uint8_t kClanCreate = 1, kClanWithdraw = 3, kClanRemove = 5, kAllianceJoined = 30;

constexpr CodeText kClanCreateErrors[] = {
    {2, "Clan create failed: level too low."},      {3, "Clan create failed: invalid or duplicate name."},
    {4, "Clan create failed: not enough coins."},   {5, "Clan create failed: already in a clan."},
    {8, "Clan create failed: wrong server group."}, {9, "Clan create failed: not allowed in this zone."},
};

void TakeClanResult(uint8_t sub, uint8_t result) {
  constexpr uint8_t kDone = 1, kWrongZone = 12;
  if (sub == kClanCreate) Social::OnFoundingAnswered();
  if (result == kDone) return;
  if (sub == kClanCreate)
    QelMsgBus::System(TextFor(kClanCreateErrors, result, "Clan create failed."));
  else if (sub == kClanWithdraw || sub == kClanRemove)
    QelMsgBus::System(result == kWrongZone ? "Cannot leave clan in this zone." : "Clan leave failed.");
  else
    QelMsgBus::System("Clan request failed.");
}

void TakeClanCreated(int16_t clan, const std::string& name, uint8_t grade, uint32_t gold) {
  Social::OnFoundingAnswered();
  Player().ApplyClanCreated(clan, name, grade, gold);
  QelMsgBus::System(fmt::format("Clan '{}' created.", name));
  ToWindow (&QelCharacterSheetScreen::Refresh)();
}

void TakeClanLeft() {
  Player().ApplyClanLeft();
  QelTovriksState::Current().ForgetClan();
  QelMsgBus::System("You left the clan.");
  ToWindow (&QelCharacterSheetScreen::Refresh)();
}

// Who can't be asked has declined.
void Ask(bool (*show)(const std::string&, QelQelmInviteHud::Answer), const std::string& name, std::string_view wish,
         const QelQelmInviteHud::Answer& answer) {
  if (show(name, answer)) return;
  QelMsgBus::System(fmt::format("{} {} (UI unavailable — auto-declined)", name, wish));
  answer(false);
}

void TakeClanInvitation(uint16_t inviter, uint16_t clan, const std::string& name) {
  Ask(QelQelmInviteHud::TryShowGuild, name, "invited you to their clan.",
      [=](bool accept) { Request(&QelGameClient::SendTovriksJoinResponse, accept, inviter, clan); });
}

void TakeAllianceInvitation(const std::string& clan) {
  Ask(QelQelmInviteHud::TryShowAlliance, clan, "invited your clan to an alliance.",
      [](bool accept) { Request(&QelGameClient::SendTovriksAllianceAnswer, accept); });
}

void TakeAllianceChange(uint8_t sub, bool done, uint16_t, uint16_t) {
  if (!done) return QelMsgBus::System("Alliance operation failed.");
  QelMsgBus::System(sub == kAllianceJoined ? "A clan joined the alliance." : "A clan left the alliance.");
  Request(&QelGameClient::SendTovriksAllianceList);
}

void TakeFriendResult(uint8_t sub, uint8_t code, const std::string& name) {
  constexpr uint8_t kAdd = 3, kRemove = 4, kListFull = 2;
  if (sub == kRemove && code)
    QelMsgBus::System("Failed to remove friend.");
  else if (sub == kRemove)
    QelMsgBus::System(name.empty() ? "Friend removed." : name + " has been removed from your friend list.");
  else if (sub == kAdd && code)
    QelMsgBus::System(code == kListFull ? "Your friend list is full." : "Failed to add friend.");
  else if (sub == kAdd)
    QelMsgBus::System(name.empty() ? "Friend added." : name + " has been added to your friend list.");
}

void TakeFriendRequest(const std::string& name) {
  Ask(QelQelmInviteHud::TryShowFriend, name, "wants to add you as a friend.",
      [](bool accept) { Request(&QelGameClient::SendFriendAddAnswer, accept); });
}

bool ShowsNameplateSpeech(uint8_t chatType) {
  static constexpr uint8_t kSpoken[] = {QelChatType::General,  QelChatType::Party,   QelChatType::Force,
                                        QelChatType::Shout,    QelChatType::Tovriks, QelChatType::Public,
                                        QelChatType::Merchant, QelChatType::Alliance};
  return std::ranges::count(kSpoken, chatType) > 0;
}

void TakeChat(const QelChatPacket& line) {
  QelChatHud::Accept(line);
  if (line.HasRankSymbols) QelNameplate::PushSymbols(line.SenderId, line.TovriksSymbol, line.PersonalSymbol);
  if (ShowsNameplateSpeech(line.Type)) QelNameplate::ShowSpeech(line.SenderId, line.Sender, line.Message);
}

}  // namespace

void SetSocialRoutes(QelNetSession& session) {
  QelGameEvents& on = session.Events;

  // Party.
  on.OnPartyPermit.Set(session, [](const QelPartyPermitPacket& invitation) {
    QelPartyState::Current().ApplyPermit(invitation);
    ToWindow (&QelGameUi::ShowPartyInvite)();
  });
  on.OnPartyInsert.Set(session, TakePartyMember);
  on.OnPartyInsertError.Set(session, TakePartyError);
  on.OnPartyRemove.Set(session, TakePartyLeft);
  on.OnPartyDelete.Set(session, TakePartyEnd);
  on.OnPartyPromote.Set(session, TakePartyLeader);
  on.OnPartyHpChange.Set(session, ToState(&QelPartyState::ApplyHp));
  on.OnPartyHpText.Set(session, ToState(&QelPartyState::ApplyHpText));
  on.OnPartyLevelChange.Set(session, ToState(&QelPartyState::ApplyLevel));
  on.OnPartyClassChange.Set(session, ToState(&QelPartyState::ApplyClass));
  on.OnPartyStatusChange.Set(session, ToState(&QelPartyState::ApplyStatus));

  // Clan.
  on.OnTovriksMemberList.Set(session, ToState(&QelTovriksState::ApplyMemberList));
  on.OnTovriksCreateSuccess.Set(session, TakeClanCreated);
  on.OnTovriksLeft.Set(session, TakeClanLeft);
  on.OnTovriksResult.Set(session, TakeClanResult);
  on.OnTovriksInviteReq.Set(session, ToHud(TakeClanInvitation));
  on.OnTovriksAllianceInvite.Set(session, ToHud(TakeAllianceInvitation));
  on.OnTovriksAllianceChange.Set(session, TakeAllianceChange);

  // Chat, friends, letters, trade, notices.
  on.OnChat.Set(session, ToHud(TakeChat));
  on.OnChatTargetResult.Set(session, ToWindow(&QelChatHud::ApplyChatTargetResult));
  on.OnLetter.Set(session, ToHud(QelLetterHud::Accept));
  on.OnFriendListChanged.Set(session, ToWindow(&QelGameUi::RefreshFriendsPage));
  on.OnFriendModifyResult.Set(session, TakeFriendResult);
  on.OnFriendAddRequest.Set(session, ToHud(TakeFriendRequest));
  on.OnExchangeInvite.Set(session, ToWindow(&QelGameUi::ShowExchangeInvite));
  on.OnExchangeChanged.Set(session, ToWindow(&QelGameUi::OnExchangeStateChanged));
  on.OnRightTopNotice.Set(session, ToHud(QelServerChannelHud::Deliver));
  on.OnNoticeBox.Set(session, QelNotify::FromServer);
  on.OnNoticeLines.Set(session, ToHud([](const std::vector<std::string>& lines) {
                         for (const std::string& line : lines) QelNoticeAreaHud::Push(line);
                       }));
}
