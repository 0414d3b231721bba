// The player's party, as the server tells it:
//
//   auto& party = QelPartyState::Current();
//   party.Changed.Set(*this, &QelPartyHud::Refresh);
//   if (const QelPartyMember* member = party.SelectedMember()) Heal(member->SocketId);
#pragma once
#include "engine/scene/event.h"
#include "kit/engine.h"
#include "net/records/game_scope.h"
#include "net/wire/socket_id.h"

struct QelPartyHpChangePacket;
struct QelPartyHpTextPacket;
struct QelPartyMemberPacket;
struct QelPartyPermitPacket;
struct QelPartyStatusPacket;

struct QelPartyMember {
  int16_t SocketId = 0;
  std::string Name;
  int32_t Hp = 0, HpMax = 1, Mp = 0, MpMax = 1;
  uint8_t Level = 0;
  uint16_t ClassId = 0;
  uint8_t Nation = 0;
  int16_t TovriksSymbol = 0, PersonalSymbol = 0;  // of its ranks, beside the name
  int8_t LoyaltySymbolRank = 0;
  bool IsLeader = false;
  bool SufferDownHp = false, SufferDownEtc = false;  // ailments

  float HpRatio() const;
  float MpRatio() const;  // 0 to 1
};

struct QelPartyState {
  static constexpr size_t MaxMembers = 8;

  static QelPartyState& Current();

  Event<> Changed;
  Event<> InvitePrompt;

  std::vector<QelPartyMember> Members;  // the own character too; the leader first
  int16_t SelectedSocketId = QelSocketId::None;
  int16_t PendingInviterSocketId = QelSocketId::None;  // whose invitation waits for an answer
  std::string PendingInviterName;
  bool AwaitingRosterAsJoiner = false;  // the player has accepted an invitation and isn't in the list yet

  bool IsInParty() const { return !Members.empty(); }
  bool IsLeader() const;                  // the own character leads
  int FindIndex(int16_t socketId) const;  // -1: no member
  QelPartyMember* Find(int16_t socketId);
  QelPartyMember* SelectedMember() { return Find(SelectedSocketId); }

  void Select(int16_t socketId, bool targetInWorld);
  void ClearPendingInvite();
  void SyncSelfVitals();  // the own character's points have changed
  void Clear();

  // The server's messages. What they say about strangers is ignored.
  void ApplyPermit(const QelPartyPermitPacket& invitation);
  void UpsertMember(const QelPartyMemberPacket& member);
  void RemoveMember(int16_t socketId);
  void ApplyPromote(int16_t socketId);
  void ApplyHp(const QelPartyHpChangePacket& change);
  void ApplyHpText(const QelPartyHpTextPacket& change);
  void ApplyLevel(int16_t socketId, uint8_t level);
  void ApplyClass(int16_t socketId, uint16_t classId);
  void ApplyStatus(const QelPartyStatusPacket& status);

 private:
  void SeedSelfAsLeader();
  void MarkLeader(int16_t socketId);
  EndsWith _connection{GameScope::Connection, [this] { Clear(); }};  // the next one lists a party that goes on
};
