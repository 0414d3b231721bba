// The player's clan, as the server tells it. Who the player is in it, QelPlayerState knows.
#pragma once
#include "engine/scene/event.h"
#include "kit/engine.h"
#include "net/records/clan_records.h"
#include "net/records/game_scope.h"

namespace QelTovriksDuty {
enum : uint8_t { Chief = 1, ViceChief, Tovrik, Officer, Trainee, Captain = 100, KingCaptain };
std::string_view Label(uint8_t duty);
}  // namespace QelTovriksDuty

struct QelTovriksState {
  static constexpr int PageSize = 10;

  static QelTovriksState& Current();

  Event<> Changed;  // whoever edits fields says so

  std::vector<QelTovriksMemberInfo> Members;  // by duty, then by name
  std::string Notice;
  uint16_t OnlineHint = 0, CapacityHint = 0;
  int Page = 1;  // of the members

  uint32_t ClanRacePoint = 0;
  int32_t RemainingPremium = 0;
  bool ClanBankVisible = false;

  int32_t MyLoyalty = 0, ClanPoint = 0;
  bool PointsLoaded = false;
  uint8_t PointMethod = 0;
  std::vector<QelTovriksPackets::PointsEntry> PointsList;  // who gave how much

  std::vector<QelTovriksPackets::Top10Entry> Top10;
  std::optional<QelTovriksPackets::AllianceList> Alliance;
  std::vector<std::string> HandoverCandidates;
  std::string MyMemo;
  std::map<uint16_t, QelTovriksPackets::GradeEntry> Grades;  // of all clans, by their ids

  int OnlineCount() const;
  int PageCount() const;  // at least 1
  void SetPage(int page);
  void UpdateNotice(const std::string& notice);
  void Clear();  // the members and the notice
  void ForgetClan();

  // The server's messages.
  void ApplyMemberList(const QelTovriksMemberListPacket& list);
  void ApplyPoints(int32_t loyalty, int32_t clanPoint);
  void ApplyTop10(std::vector<QelTovriksPackets::Top10Entry> clans);
  void ApplyGrades(std::span<const QelTovriksPackets::GradeEntry> grades);

 private:
  void ForgetServer();
  EndsWith _server{GameScope::Server, [this] { ForgetServer(); }};
  EndsWith _character{GameScope::Character, [this] { ForgetClan(); }};
};
