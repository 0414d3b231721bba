// Friends, party, clan and kings: messages in; what is known and how often it changed, out.
#include <doctest/doctest.h>

#include "model/social/friend_state.h"
#include "model/social/king_title_registry.h"
#include "model/social/party_state.h"
#include "model/social/tovriks_state.h"
#include "model/units/player_state.h"
#include "net/records/game_scope.h"
#include "net/records/party_records.h"
#include "support/record_bytes.h"

namespace {

struct Own {  // the own character, with the id 5
  QelPlayerState& player = QelPlayerState::Current();
  // Party cases expect this id wherever the player appears, as in "5* 7". The destructor resets
  // the shared player even when a check ends the test early.
  Own() {
    player.SocketId = 5;
    player.Name = "Ada";
  }
  ~Own() {
    player.SocketId = QelSocketId::None;
    player.Name.clear();
  }
};

// Adds a count of notifications to a state class. Changed belongs to a base that depends on the
// template parameter, so it needs this-> to be found. The listener holds this, so an object must
// stay where it was built.
template <class State>
struct Counted : State {
  int changes = 0;
  Token token = this->Changed.Listen([this] { ++changes; });
};

}  // namespace

TEST_CASE("the list of friends") {
  // With replace the report is the whole list, and without it the entries are merged into the
  // friends already known.
  const auto report = [](QelFriendState& f, std::string hex, bool replace = true) {
    QelByteBuffer body = Body(hex);
    f.ApplyReport(body, replace);
  };
  // One friend on the wire, low byte first: the length 2, "Bo", the id 7, four bytes that these
  // checks don't look at, and the status 1. A report puts the number of friends before them, so
  // "0200" announces two.
  const std::string bo = "0200 426f 0700 00000000 01", cy = "0200 4379 0800 00000000 00";
  using F = Counted<QelFriendState>;
  struct {
    std::string what;
    std::function<void(F&)> messages;
    int changes;
    std::string friends;  // name, id, status
  } cases[] = {
      {"the whole list", [&](F& f) { report(f, "0200" + bo + cy); }, 1, "Bo 7 1, Cy 8 0"},
      {"a new one",
       [&](F& f) {
         report(f, "0200" + bo + cy);
         report(f, "0100" + cy);
       },
       2, "Cy 8 0"},
      {"news, whatever the case",
       [&](F& f) {
         report(f, "0200" + bo + cy);
         // Says "CY" with id 9 and status 3. The name matches without regard to case, so the entry
         // is updated and keeps its spelling "Cy".
         report(f, "0100 0200 4359 0900 00000000 03", false);
       },
       2, "Bo 7 1, Cy 9 3"},
      {"news of somebody new",
       [&](F& f) {
         report(f, "0100" + bo);
         report(f, "0100" + cy, false);
       },
       2, "Bo 7 1, Cy 8 0"},
      {"only a name", [&](F& f) { report(f, "0300 0200 426f"); }, 1, "Bo -1 0"},
      {"nothing", [&](F& f) { report(f, "01"); }, 0, ""},
      {"added and removed",
       [&](F& f) {
         f.Upsert({"Bo", 7, 1});
         f.Upsert({"BO", 8, 0});
         f.Remove("bo");
         // Nobody of that name is left, yet the call still counts as the fourth change.
         f.Remove("Cy");
       },
       4, ""},
      {"another character",
       [&](F& f) {
         report(f, "0100" + bo);
         OnScopeEnded(GameScope::Connection);
         OnScopeEnded(GameScope::Character);
       },
       2, ""},
  };
  for (const auto& each : cases) {
    CAPTURE(each.what);
    F state;
    each.messages(state);
    std::vector<std::string> friends;
    for (const auto& f : state.Friends) friends.push_back(fmt::format("{} {} {}", f.Name, f.SocketId, f.Status));
    CHECK(fmt::format("{}", fmt::join(friends, ", ")) == each.friends);
    CHECK(state.changes == each.changes);
  }
  F broken;
  report(broken, "0100" + bo);
  // The second name claims nine bytes and has two, so reading throws. The old list must survive,
  // which means that the new one takes its place only after it has been read in full. An entry
  // that ends right after its name, as in "only a name" above, is accepted with id -1 and status
  // 0.
  CHECK_THROWS(report(broken, "0200" + cy + "0900 4141"));
  CHECK(broken.Names() == std::vector<std::string>{"Bo"});

  F many;
  for (int i = 0; i < 25; ++i) many.Upsert({std::to_string(i)});
  // Drops the count from the 25 additions, so that what follows counts page changes alone.
  many.changes = 0;
  // A page beyond the end is limited to the last one, 3. Asking again changes nothing and so
  // notifies nobody.
  many.SetPage(99);
  many.SetPage(99);
  CHECK(many.Page == 3);
  CHECK(many.changes == 1);
}

TEST_CASE_FIXTURE(Own, "the party") {
  using P = Counted<QelPartyState>;
  const auto member = [](int16_t id, bool leads = false) {
    return QelPartyMemberPacket{
        .SocketId = id, .IsLeader = leads, .Name = "M" + std::to_string(id), .HpMax = 100, .Hp = 60};
  };
  // The player joins as founder, which makes three members. The count is reset so that a row
  // counts just its own messages.
  const auto three = [&](P& p) {
    p.UpsertMember(member(7));
    p.UpsertMember(member(8));
    p.changes = 0;
  };
  struct {
    std::string what;
    std::function<void(P&)> messages;
    int changes;
    std::string members;  // the leader marked
    std::function<bool(P&)> then = [](P&) { return true; };
  } cases[] = {
      {"founded by the player", [&](P& p) { p.UpsertMember(member(7)); }, 2, "5* 7"},
      {"joined",
       [&](P& p) {
         // While a roster is awaited and a leader arrives first, the player isn't put in as
         // founder but comes with the server's own message. That message also ends the waiting.
         p.AwaitingRosterAsJoiner = true;
         p.UpsertMember(member(7, true));
         p.UpsertMember(member(5));
       },
       2, "7* 5", [](P& p) { return !p.AwaitingRosterAsJoiner && !p.IsLeader(); }},
      {"founded while another's invitation was accepted",
       [&](P& p) {
         // The flag alone doesn't make the player a joiner: member 7 doesn't lead, so the player
         // founds the party and is added first, which explains the two changes.
         p.AwaitingRosterAsJoiner = true;
         p.UpsertMember(member(7));
       },
       2, "5* 7"},
      {"no ninth member",
       [&](P& p) {
         // Ten are offered, but the player takes one of the eight places. Ids 10 to 16 fit, and
         // the last three are dropped without a notification.
         for (int16_t id = 10; id < 20; ++id) p.UpsertMember(member(id));
       },
       8, "5* 10 11 12 13 14 15 16"},
      {"nobody joined", [&](P& p) { p.UpsertMember(member(-2)); }, 0, ""},
      {"a new leader",
       [&](P& p) {
         three(p);
         // The new leader moves to the front. Id 9 is no member, so promoting it neither takes the
         // lead away nor notifies.
         p.ApplyPromote(8);
         p.ApplyPromote(9);
       },
       1, "8* 5 7"},
      {"one leaves",
       [&](P& p) {
         three(p);
         p.SelectedSocketId = 7;
         // Removing the selected member must also clear the selection, or it would point to
         // somebody who has left.
         p.RemoveMember(7);
         p.RemoveMember(9);
       },
       1, "5* 8", [](P& p) { return p.SelectedSocketId == -1; }},
      {"the last but one leaves",
       [&](P& p) {
         three(p);
         p.RemoveMember(7);
         // A party of one doesn't exist: with the last other member gone, the player's own entry
         // goes too.
         p.RemoveMember(8);
       },
       2, ""},
      {"the player leaves",
       [&](P& p) {
         three(p);
         p.RemoveMember(5);
       },
       1, ""},
      {"points without a maximum",
       [&](P& p) {
         three(p);
         // No maximum is given, so the known 100 must stay, and 50 of 100 makes the ratio 0.5.
         p.ApplyHp({.SocketId = 7, .Hp = 50});
       },
       1, "5* 7 8", [](P& p) { return p.Find(7)->HpRatio() == 0.5f; }},
      {"damage alone takes no points",
       [&](P& p) {
         three(p);
         // The member is found by name without regard to case. A text with damage and no points
         // leaves the 60 untouched but still notifies.
         p.ApplyHpText({.Name = "m7", .Damage = 9});
       },
       1, "5* 7 8", [](P& p) { return p.Find(7)->Hp == 60; }},
      {"ailments",
       [&](P& p) {
         three(p);
         p.ApplyStatus({7, 1, true});
         // Kind 3 doesn't set SufferDownEtc, though it notifies just as kind 1 does.
         p.ApplyStatus({7, 3, true});
       },
       2, "5* 7 8", [](P& p) { return p.Find(7)->SufferDownHp && !p.Find(7)->SufferDownEtc; }},
      {"a new connection",
       [&](P& p) {
         three(p);
         p.ApplyPermit({7, "Bo"});
         OnScopeEnded(GameScope::Connection);
       },
       1, "", [](P& p) { return p.PendingInviterName.empty(); }},
  };
  for (const auto& each : cases) {
    CAPTURE(each.what);
    P party;
    each.messages(party);
    std::vector<std::string> members;
    for (const auto& m : party.Members) members.push_back(std::to_string(m.SocketId) + (m.IsLeader ? "*" : ""));
    CHECK(fmt::format("{}", fmt::join(members, " ")) == each.members);
    CHECK(party.changes == each.changes);
    CHECK(each.then(party));
  }
}

TEST_CASE("the clan") {
  Counted<QelTovriksState> clan;
  QelTovriksMemberListPacket list{.Result = 1, .Capacity = 50, .Notice = "Hi", .ClanRacePoint = 9};
  // Given out of order, because the list is sorted by rank and then by name. Rank doesn't follow
  // the number: duty 4 stands before duty 3, while 101 and 0 come last.
  for (const auto& [name, duty] : std::vector<std::pair<std::string, uint8_t>>{{"beta", 3},
                                                                               {"King", 101},
                                                                               {"Chief", 1},
                                                                               {"New", 5},
                                                                               {"Alpha", 3},
                                                                               {"Officer", 4},
                                                                               {"Second", 2},
                                                                               {"Odd", 0}})
    list.Members.push_back({.Name = name, .Duty = duty, .Online = duty == 1});
  clan.ApplyMemberList(list);
  std::vector<std::string> names;
  for (const auto& member : clan.Members) names.push_back(member.Name);
  CHECK(names == std::vector<std::string>{"Chief", "Second", "Officer", "Alpha", "beta", "New", "King", "Odd"});
  CHECK(clan.OnlineCount() == 1);
  CHECK(QelTovriksDuty::Label(7) == "Member");
  CHECK(QelTovriksDuty::Label(0) == "-");
  clan.ApplyPoints(5, 6);
  clan.MyMemo = "mine";
  // A result of 2 empties the members and the notice, but the points from the first list remain.
  // Together with ApplyPoints that makes three changes.
  clan.ApplyMemberList({.Result = 2});
  CHECK(clan.Members.empty());
  CHECK(clan.Notice.empty());
  CHECK(clan.ClanRacePoint == 9);
  CHECK(clan.changes == 3);
  // Leaving the character also clears what the failed list had kept: the points, their loaded flag
  // and the player's own memo.
  OnScopeEnded(GameScope::Character);
  CHECK(clan.ClanRacePoint == 0);
  CHECK_FALSE(clan.PointsLoaded);
  CHECK(clan.MyMemo.empty());
}

TEST_CASE("kings") {
  QelKingTitleRegistry::SetFromLogin("Rolf", "");
  // Live names are trimmed and count for nations 1 and 2 alike, whereas the names from the login
  // belong to one nation each, so Rolf is king in 1 alone. The blank entry must not turn an empty
  // name into a king.
  QelKingTitleRegistry::SetLiveCandidates(std::vector<std::string>{" Ada ", ""});
  struct {
    std::string name;
    uint8_t nation;
    bool king;
  } cases[] = {{"ADA", 1, true},  {"ada", 2, true},   {"Ada", 3, false},
               {"rolf", 1, true}, {"Rolf", 2, false}, {"", 2, false}};
  for (const auto& each : cases) CHECK(QelKingTitleRegistry::IsKing(each.name, each.nation) == each.king);
  // The registry is shared by the whole program, so it is emptied for other tests, and the last
  // check shows that no name stays behind.
  QelKingTitleRegistry::SetLiveCandidates({});
  QelKingTitleRegistry::SetFromLogin("", "");
  CHECK_FALSE(QelKingTitleRegistry::IsKing("Ada", 1));
}

TEST_CASE("a server can't make the list of friends grow without end") {
  QelFriendState friends;
  for (int i = 0; i < 1100; ++i) friends.Upsert({.Name = fmt::format("Friend{}", i)});
  CHECK(friends.Friends.size() == 1024);
  // A full list refuses new names but must still update those it has, so Friend0 goes online in
  // its old place.
  friends.Upsert({.Name = "Friend0", .Status = 1});
  CHECK(friends.Friends[0].Online());
}
