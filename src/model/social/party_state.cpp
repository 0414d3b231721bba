/*
 * Mirrors the server's party messages in one list of members, which the rest of the program reads
 * after Changed. Messages find their member by socket id, or by name for the textual hit points,
 * and leave without an event when there is none. Membership changes keep the leader in front and
 * dissolve a party that shrinks to one. AwaitingRosterAsJoiner decides whether the first member
 * who arrives joins the player's own party or leads the one being joined.
 */
#include "model/social/party_state.h"

#include "engine/base/text.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "net/records/party_records.h"

namespace {

// A maximum of zero or less gives 0 instead of a division by zero, and 150 of 100 is cut to 1.
float Ratio(int32_t now, int32_t most) {
  return most > 0 ? std::clamp(static_cast<float>(now) / static_cast<float>(most), 0.0f, 1.0f) : 0;
}

// Zero or less counts as "not told", so the last known maximum stays.
void KeepPositive(int32_t& maximum, int32_t value) {
  if (value > 0) maximum = value;
}

}  // namespace

float QelPartyMember::HpRatio() const { return Ratio(Hp, HpMax); }
float QelPartyMember::MpRatio() const { return Ratio(Mp, MpMax); }

QelPartyState& QelPartyState::Current() {
  static QelPartyState state;
  return state;
}

bool QelPartyState::IsLeader() const {
  // Before the own character is listed, the index is -1 and the answer is false.
  const int own = FindIndex(QelPlayerState::Current().SocketId);
  return own >= 0 && Members[static_cast<size_t>(own)].IsLeader;
}

int QelPartyState::FindIndex(int16_t socketId) const {
  const auto found = std::ranges::find(Members, socketId, &QelPartyMember::SocketId);
  return found == Members.end() ? -1 : static_cast<int>(found - Members.begin());
}

QelPartyMember* QelPartyState::Find(int16_t socketId) {
  const int index = FindIndex(socketId);
  return index < 0 ? nullptr : &Members[static_cast<size_t>(index)];
}

void QelPartyState::Select(int16_t socketId, bool targetInWorld) {
  SelectedSocketId = socketId;
  // The party selection holds even when the member has no unit nearby; only the target in the
  // world then stays as it was.
  if (socketId > 0 && targetInWorld)
    if (auto* unit = QelTargetable::FindByServerId(socketId)) QelTargetable::Select(unit);
  Changed();
}

void QelPartyState::ClearPendingInvite() {
  PendingInviterSocketId = QelSocketId::None;
  PendingInviterName.clear();
}

void QelPartyState::Clear() {
  Members.clear();
  SelectedSocketId = QelSocketId::None;
  ClearPendingInvite();
  AwaitingRosterAsJoiner = false;
  Changed();
}

void QelPartyState::SyncSelfVitals() {
  const auto& player = QelPlayerState::Current();
  // Without a valid own id, or before the own row exists, nothing is changed and no event goes
  // out.
  QelPartyMember* own = QelSocketId::IsValid(player.SocketId) ? Find(player.SocketId) : nullptr;
  if (!own) return;
  own->Hp = player.Hp;
  own->Mp = player.Mp;
  KeepPositive(own->HpMax, player.HpMax);
  KeepPositive(own->MpMax, player.MpMax);
  own->Level = player.Level;
  own->Name = player.Name;
  Changed();
}

// ---- Who is in it.

void QelPartyState::ApplyPermit(const QelPartyPermitPacket& invitation) {
  PendingInviterSocketId = invitation.InviterSocketId;
  PendingInviterName = invitation.InviterName;
  InvitePrompt();
}

// Whoever founds a party by inviting somebody is told only of the other.
void QelPartyState::SeedSelfAsLeader() {
  const auto& player = QelPlayerState::Current();
  if (!QelSocketId::IsValid(player.SocketId)) return;
  // The assignment replaces the whole list, so pointers to members taken before this call must not
  // be used after it.
  Members = {{.SocketId = player.SocketId,
              .Name = player.Name,
              .Hp = player.Hp,
              .HpMax = std::max(player.HpMax, 1),
              .Mp = player.Mp,
              .MpMax = std::max(player.MpMax, 1),
              .Level = player.Level,
              .ClassId = player.ClassId,
              .Nation = player.Nation,
              .IsLeader = true}};
  Changed();
}

void QelPartyState::UpsertMember(const QelPartyMemberPacket& member) {
  if (!QelSocketId::IsValid(member.SocketId)) return;
  // The list of a party that was joined begins with its leader. Anybody else has accepted an own invitation, even when
  // the player has accepted one, too.
  const bool joins = AwaitingRosterAsJoiner && member.IsLeader;
  // The own row ends the wait, as the joined list has now reached the player. Otherwise an empty
  // list means that this is the first guest of an own party, and the player must be put in front
  // before the guest is added. For the leader of a joined party this is skipped, or the player
  // would wrongly appear as leader.
  if (member.SocketId == QelPlayerState::Current().SocketId)
    AwaitingRosterAsJoiner = false;
  else if (Members.empty() && !joins)
    SeedSelfAsLeader();

  // Looked up only now, because seeding above may have replaced the list.
  QelPartyMember* row = Find(member.SocketId);
  // A full party takes no ninth row, but members already in it are still updated.
  if (!row && Members.size() == MaxMembers) return;
  if (!row) row = &Members.emplace_back();
  row->SocketId = member.SocketId;
  row->Name = member.Name;
  row->Hp = member.Hp;
  row->HpMax = std::max(member.HpMax, 1);
  row->Mp = member.Mp;
  row->MpMax = std::max(member.MpMax, 1);
  row->Level = member.Level;
  row->ClassId = member.ClassId;
  row->Nation = member.Nation;
  row->TovriksSymbol = member.TovriksSymbol;
  row->PersonalSymbol = member.PersonalSymbol;
  row->LoyaltySymbolRank = member.LoyaltySymbolRank();
  row->IsLeader = member.IsLeader;
  // Must stay after the last use of `row`: MarkLeader reorders the list, and `row` may then point
  // to somebody else.
  if (member.IsLeader) MarkLeader(member.SocketId);
  Changed();
}

// Leaves one leader at most and moves that row to the front. The stable partition keeps the others
// in order: A, B, C with C promoted becomes C, A, B.
void QelPartyState::MarkLeader(int16_t socketId) {
  for (QelPartyMember& member : Members) member.IsLeader = member.SocketId == socketId;
  std::ranges::stable_partition(Members, &QelPartyMember::IsLeader);
}

void QelPartyState::RemoveMember(int16_t socketId) {
  // When the player leaves, the whole state goes, including selection and pending invitation.
  // Clear raises Changed itself.
  if (socketId == QelPlayerState::Current().SocketId) return Clear();
  const int index = FindIndex(socketId);
  if (index < 0) return;
  Members.erase(Members.begin() + index);
  if (Members.size() < 2) return Clear();  // nobody is a party alone
  if (SelectedSocketId == socketId) SelectedSocketId = QelSocketId::None;
  Changed();
}

void QelPartyState::ApplyPromote(int16_t socketId) {
  if (!Find(socketId)) return;
  MarkLeader(socketId);
  Changed();
}

// ---- How they are.

void QelPartyState::ApplyHp(const QelPartyHpChangePacket& change) {
  QelPartyMember* member = Find(change.SocketId);
  if (!member) return;
  KeepPositive(member->HpMax, change.HpMax);
  KeepPositive(member->MpMax, change.MpMax);
  member->Hp = change.Hp;
  member->Mp = change.Mp;
  Changed();
}

void QelPartyState::ApplyHpText(const QelPartyHpTextPacket& change) {
  // This message carries a name instead of a socket id, hence the search that ignores case.
  const auto member =
      std::ranges::find_if(Members, [&](const QelPartyMember& m) { return EqualFold(m.Name, change.Name); });
  if (change.Name.empty() || member == Members.end()) return;
  KeepPositive(member->HpMax, change.HpMax);
  // Hp 0 with HpMax 1500 is stored as zero, while 0 with 0 keeps the old points.
  if (change.Hp != 0 || change.HpMax != 0) member->Hp = change.Hp;  // else it tells only the damage
  Changed();
}

void QelPartyState::ApplyLevel(int16_t socketId, uint8_t level) {
  QelPartyMember* member = Find(socketId);
  if (!member) return;
  member->Level = level;
  Changed();
}

void QelPartyState::ApplyClass(int16_t socketId, uint16_t classId) {
  QelPartyMember* member = Find(socketId);
  if (!member) return;
  member->ClassId = classId;
  Changed();
}

void QelPartyState::ApplyStatus(const QelPartyStatusPacket& status) {
  constexpr uint8_t kHp = 1, kOther = 2;
  QelPartyMember* member = Find(status.SocketId);
  if (!member) return;
  // One message sets or lifts one ailment, and the other flag keeps its value.
  if (status.Status == kHp) member->SufferDownHp = status.Suffer;
  if (status.Status == kOther) member->SufferDownEtc = status.Suffer;
  Changed();
}
