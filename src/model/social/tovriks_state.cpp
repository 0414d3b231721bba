/*
 * Holds what the server tells about the player's clan and the rankings of clans, and raises
 * Changed after updates. Data falls into two lifetimes: rankings and grades go when the server
 * scope ends, everything about the own clan when the character scope ends. The member list is
 * sorted on arrival, so paging can rely on its order.
 */
#include "model/social/tovriks_state.h"

#include "engine/base/text.h"
#include "kit/code_text.h"

namespace {

// Their order in the list; captains and strangers come last.
int DutySortKey(uint8_t duty) {
  // The numbers of the duties can't serve as the key, since Officer is 4 and Tovrik 3 but officers
  // are listed first.
  constexpr std::array kOrder = {QelTovriksDuty::Chief, QelTovriksDuty::ViceChief, QelTovriksDuty::Officer,
                                 QelTovriksDuty::Tovrik, QelTovriksDuty::Trainee};
  // A duty that isn't in the array yields its size, 5, and so sorts behind Trainee's 4.
  return static_cast<int>(std::ranges::find(kOrder, duty) - kOrder.begin());
}

bool ComesFirst(const QelTovriksMemberInfo& a, const QelTovriksMemberInfo& b) {
  const int keyA = DutySortKey(a.Duty), keyB = DutySortKey(b.Duty);
  return keyA != keyB ? keyA < keyB : CompareFold(a.Name, b.Name) < 0;
}

}  // namespace

std::string_view QelTovriksDuty::Label(uint8_t duty) {
  static constexpr CodeText kLabels[] = {
      {0, "-"},
      {Chief, "Chief"},
      {ViceChief, "Assistant"},
      {Officer, "Officer"},
      {Trainee, "Trainee"},
      {Captain, "Captain"},
      {KingCaptain, "King Captain"},
  };
  return TextFor(kLabels, duty, "Member");
}

QelTovriksState& QelTovriksState::Current() {
  static QelTovriksState state;
  return state;
}

void QelTovriksState::ForgetServer() {
  Top10.clear();
  Grades.clear();  // another server has other clans under the same ids
}

void QelTovriksState::ForgetClan() {
  ClanRacePoint = 0;
  RemainingPremium = 0;
  ClanBankVisible = false;
  MyLoyalty = ClanPoint = 0;
  PointsLoaded = false;
  PointMethod = 0;
  PointsList.clear();
  Alliance.reset();
  HandoverCandidates.clear();
  MyMemo.clear();
  // Comes last because it raises Changed: listeners then find all the fields above already reset.
  Clear();
}

int QelTovriksState::OnlineCount() const {
  return static_cast<int>(std::ranges::count_if(Members, &QelTovriksMemberInfo::Online));
}

int QelTovriksState::PageCount() const {
  // Rounds up: 11 members give (11 + 9) / 10 = 2 pages, and none still give 1.
  return std::max(1, (static_cast<int>(Members.size()) + PageSize - 1) / PageSize);
}

void QelTovriksState::SetPage(int page) {
  Page = std::clamp(page, 1, PageCount());
  Changed();
}

void QelTovriksState::UpdateNotice(const std::string& notice) {
  Notice = notice;
  Changed();
}

void QelTovriksState::Clear() {
  Members.clear();
  Notice.clear();
  OnlineHint = CapacityHint = 0;
  Page = 1;
  Changed();
}

void QelTovriksState::ApplyMemberList(const QelTovriksMemberListPacket& list) {
  constexpr uint8_t kDone = 1;
  // Any other result empties the members and the notice, but leaves race points, premium and bank
  // as they were.
  if (list.Result != kDone) return Clear();
  Members = list.Members;
  std::ranges::sort(Members, ComesFirst);
  Notice = list.Notice;
  OnlineHint = list.OnlineCount;
  CapacityHint = list.Capacity;
  ClanRacePoint = list.ClanRacePoint;
  RemainingPremium = list.RemainingPremium;
  ClanBankVisible = list.ClanBankVisible;
  Page = 1;
  Changed();
}

void QelTovriksState::ApplyPoints(int32_t loyalty, int32_t clanPoint) {
  MyLoyalty = loyalty;
  ClanPoint = clanPoint;
  // Tells points that really are 0 from points that haven't arrived yet.
  PointsLoaded = true;
  Changed();
}

void QelTovriksState::ApplyTop10(std::vector<QelTovriksPackets::Top10Entry> clans) {
  Top10 = std::move(clans);
  Changed();
}

void QelTovriksState::ApplyGrades(std::span<const QelTovriksPackets::GradeEntry> grades) {
  // Merges by clan id: a repeated id overwrites its grade, and clans that aren't in this message
  // keep theirs.
  for (const auto& entry : grades) Grades[entry.ClanId] = entry;
  Changed();
}
