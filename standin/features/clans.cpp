// Clans: their members and duties, donations, marks, and one alliance.
#include "net/records/clan_records.h"
#include "net/records/rank_records.h"
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"
#include "standin/world/bag.h"
#include "standin/world/fellows.h"

namespace {

namespace Sub = QelTovriksOpcode;
namespace Packets = QelTovriksPackets;

// Keeps the clans in one map and answers what the client asks about them. A membership lives in
// two places, as a Member in the clan and as fields copied to the Hero, so Admit, Dismiss and
// SetDuty look after both. Handlers find the clan through the hero's TovriksId, test the right to
// act, change the data, then tell the hero, the zone or the members online. An invitation to a
// player waits in the guest's state until OnAnswer. Found has to fill the map first, as new ids
// are counted from the highest one there.
constexpr uint8_t kFailed = 0;
constexpr uint8_t kDone = 1;
constexpr uint16_t kCapacity = 36;
constexpr uint16_t kRankedClans = 5;  // of each nation
// The id that Found gives to the first name in its list; the two must stay in step.
constexpr uint16_t kHarbourWatch = 1;
constexpr uint8_t kClanBoard = 101, kClanRace = 102;
constexpr uint32_t kNameScroll = 800086000;
// The order matters: Invite accepts a host whose duty is at most Assistant, so the numbers cannot
// be shuffled freely.
enum Duty : uint8_t { Chief = 1, Assistant, Common, Officer, Trainee };

// Found fills these by position, so the order of the fields must stay. Level and class are what
// the member list shows while the member is not in the game.
struct Member {
  std::string name;
  uint8_t duty = Trainee;
  uint8_t level = 1;
  uint16_t classId = 101;
  int32_t donated = 0;
};

struct Clan {
  uint16_t id = 0;
  std::string name;
  uint8_t nation = 1;
  uint8_t grade = 5;
  bool allied = false;
  std::string notice;
  std::vector<Member> members;

  // The pointer leads into the vector and is dead once a member is added or erased.
  Member* Find(std::string_view member) {
    const auto found = std::ranges::find(members, member, &Member::name);
    return found == members.end() ? nullptr : &*found;
  }
  int32_t Points() const {
    // Summed in 64 bits, since large donations together can exceed 32, and brought back into range
    // at the end.
    int64_t sum = 0;
    for (const Member& member : members) sum += member.donated;
    return wire::Nearest<int32_t>(sum);
  }
  // The division drops the rest: the Harbour Watch starts with 48250 points, and so with 482 here.
  uint32_t RacePoints() const { return uint32_t(Points() / 100); }
  std::string Leader() const {
    const auto leader = std::ranges::find(members, Chief, &Member::duty);
    return leader == members.end() ? "" : leader->name;
  }
};

struct Invitation {
  // An id, not a pointer, because the clan may end before the guest answers.
  uint16_t clanId = 0;
  Hero* host = nullptr;
};

// Ordered by id, and new ids only grow, so a walk through it goes from the oldest clan to the
// newest. A reference to one clan stays good while others are added or erased.
std::map<uint16_t, Clan> clans;

// Ignores case and counts the asking clan's own name too, so a clan cannot be renamed to what it
// is already called.
bool IsTaken(std::string_view name) {
  return std::ranges::any_of(clans, [&](const auto& clan) { return EqualFold(clan.second.name, name); });
}

// Looks before it takes, because operator[] would create an empty clan for an unknown id. An id of
// 0, which a hero without a clan carries, finds nothing.
Clan* FindClan(uint16_t id) { return clans.contains(id) ? &clans.at(id) : nullptr; }
Clan* ClanOf(const Hero& hero) { return FindClan(hero.TovriksId); }
// Goes by the duty on the hero, not by the member list, which is why SetDuty must change both.
Clan* LedBy(const Hero& hero) { return hero.TovrikDuty == Chief ? ClanOf(hero) : nullptr; }

template <class... T>
void Tell(World& world, const Hero& hero, T&&... fields) {
  world.Tell(hero, QelPacket(Opcode::Tovriks, fields...));
}

template <class... T>
void TellAround(World& world, const Hero& hero, T&&... fields) {
  world.TellZone(hero.zone, QelPacket(Opcode::Tovriks, fields...));
}

// Its place among the clans of its nation, the oldest first. Only the first five have one.
uint8_t RankOf(const Clan& clan) {
  // At the start nation 1 has clans 1, 3, 5, 7 and 9, so clan 5 is third. A clan 11 founded there
  // would be sixth and get 0.
  const auto place = std::ranges::count_if(
      clans, [&](const auto& other) { return other.second.nation == clan.nation && other.first <= clan.id; });
  return place <= kRankedClans ? uint8_t(place) : 0;
}

// What a character carries of its clan. Without one it is in none.
void Enrol(Hero& hero, const Clan* clan, uint8_t duty = 0) {
  // These are copies. Whoever changes the name of a clan must carry it over to its heroes, as
  // OnNewName does.
  hero.TovriksId = clan ? clan->id : 0;
  hero.TovriksName = clan ? clan->name : "";
  hero.TovriksGrade = clan ? clan->grade : 0;
  hero.TovriksRank = clan ? RankOf(*clan) : 0;
  hero.ClanLoyalty = clan ? clan->Points() : 0;
  hero.MarkVersion = clan != nullptr;
  hero.TovrikDuty = duty;
}

void TellMembers(World& world, const Hero& hero) {
  QelTovriksMemberListPacket list;
  if (const Clan* clan = ClanOf(hero)) {
    list = {.Result = kDone, .Capacity = kCapacity, .Notice = clan->notice};
    list.ClanRacePoint = clan->RacePoints();
    for (const Member& member : clan->members) {
      const Hero* there = FindOnline(world, member.name);
      // A member in the game is shown with the live level and class, an absent one with those on
      // record and -1 for the socket.
      list.Members.push_back({.SocketId = there ? there->SocketId : int16_t{-1},
                              .Name = member.name,
                              .Duty = member.duty,
                              .Level = there ? there->Level : member.level,
                              .ClassId = there ? there->ClassId : member.classId});
    }
  }
  Tell(world, hero, Sub::MemberReq, list);
}

void TellAllMembers(World& world, const Clan& clan) {
  for (const Hero* hero : world.Heroes())
    if (hero->TovriksId == clan.id) TellMembers(world, *hero);
}

// ---- Joining and leaving

void Admit(Clan& clan, Hero& hero, uint8_t duty) {
  clan.members.push_back({.name = hero.Name, .duty = duty, .level = hero.Level, .classId = hero.ClassId});
  Enrol(hero, &clan, duty);
}

void OnCreate(World& world, Hero& hero, QelByteBuffer& in) {
  enum : uint8_t { TooLow = 2, BadName, TooPoor, InAClan };
  constexpr uint8_t kLeastLevel = 20;
  constexpr int32_t kPrice = 500000;
  const auto name = in.Get<std::string>();
  if (hero.TovriksId) return Tell(world, hero, Sub::Create, InAClan);
  if (hero.Level < kLeastLevel) return Tell(world, hero, Sub::Create, TooLow);
  if (IsTaken(name) || Blank(name) || Units(name) > 20) return Tell(world, hero, Sub::Create, BadName);
  if (hero.Gold < kPrice) return Tell(world, hero, Sub::Create, TooPoor, kPrice);

  // Set from the highest id at the first founding, and counted up from then on: after the ten
  // clans of the start, the first new one is 11.
  static uint16_t newest = clans.rbegin()->first;
  const uint16_t id = ++newest;  // never that of a clan that has ended: its bank stays
  Clan& clan = clans[id] = {.id = id, .name = name, .nation = hero.Nation};
  hero.Gold -= kPrice;
  Admit(clan, hero, Chief);
  TellAround(world, hero, Sub::Create, kDone, hero.SocketId, id, name, uint8_t{0}, clan.grade, uint8_t{0}, hero.Gold);
  TellMembers(world, hero);
}

void OnNewName(World& world, Hero& hero, QelByteBuffer& in) {
  enum : uint8_t { BadName = 2, NotLeader = 4, Renamed = 16 };
  const auto name = in.Get<std::string>();
  const auto answer = [](uint8_t reply, const auto&... news) {
    return QelPacket(Opcode::NameChange, QelNameChangeOpcode::Clan, reply, news...);
  };
  Clan* clan = LedBy(hero);
  if (!clan) return world.Tell(hero, answer(NotLeader));
  if (CountInBag(hero, kNameScroll) == 0) return world.Tell(hero, answer(kFailed));
  if (IsTaken(name) || Blank(name)) return world.Tell(hero, answer(BadName));
  clan->name = name;
  TakeFromBag(world, hero, kNameScroll, 1);
  for (Hero* member : world.Heroes())
    if (member->TovriksId == clan->id) {
      member->TovriksName = name;
      world.Tell(*member, answer(Renamed, name));
      world.Reappear(*member);  // with the new name over its head
    }
}

// Tests again what may have changed since the question: the clan may have ended or filled up, and
// the guest may have joined another. A refusal is told to the host, not to the guest. For a bot,
// Invite calls this directly.
void Answer(World& world, const Invitation& invitation, Hero& guest, bool accepts) {
  Clan* clan = FindClan(invitation.clanId);
  if (!accepts || !clan || guest.TovriksId || clan->members.size() == kCapacity)
    return Tell(world, *invitation.host, Sub::Join, kFailed);
  Admit(*clan, guest, Trainee);
  TellAround(world, guest, Sub::Join, kDone, guest.SocketId, clan->id, Trainee, std::array<uint8_t, 5>{}, clan->name,
             clan->grade);
  TellAllMembers(world, *clan);
}

void Invite(World& world, Hero& host, Hero* guest) {
  // A hero without a clan has duty 0 and passes this test, but ClanOf then gives null.
  const Clan* clan = host.TovrikDuty <= Assistant ? ClanOf(host) : nullptr;
  if (!clan || !guest || guest->TovriksId || guest->Nation != host.Nation) return Tell(world, host, Sub::Join, kFailed);
  const Invitation invitation{.clanId = clan->id, .host = &host};
  // A bot has no client to ask, so its answer is given at once and no invitation is stored.
  if (!guest->connection) return Answer(world, invitation, *guest, IsSociable(*guest));
  guest->State<Invitation>() = invitation;
  Tell(world, *guest, Sub::JoinReq, kDone, host.SocketId, clan->id, clan->name);
}

void OnInvite(World& world, Hero& hero, QelByteBuffer& in) {
  Invite(world, hero, world.FindAround(hero, in.Get<int16_t>()));
}

void OnAnswer(World& world, Hero& hero, QelByteBuffer& in) {
  const bool accepts = in.Get<bool>();
  // Taken out of the state as it is read, so that a second answer finds no host and does nothing.
  const Invitation invitation = std::exchange(hero.State<Invitation>(), {});
  if (invitation.host) Answer(world, invitation, hero, accepts);
}

// Who is not in the game loses the clan too, and learns of it on entering.
void Dismiss(Server& server, Clan& clan, std::string name, uint8_t sub) {
  // The name comes by value because callers hand over one that lives in the very entry erased
  // here.
  std::erase_if(clan.members, [&](const Member& member) { return member.name == name; });
  Hero* hero = server.FindHero(name);
  if (!hero) return;
  Enrol(*hero, nullptr);
  if (FindOnline(server.world, name)) TellAround(server.world, *hero, sub, kDone, hero->SocketId);
}

// The clan ends when its chief leaves.
void OnWithdraw(Server& server, Connection& client, QelByteBuffer&) {
  Hero& hero = HeroOf(client);
  Clan* clan = ClanOf(hero);
  if (!clan) return Tell(server.world, hero, Sub::Withdraw, kFailed);
  if (!LedBy(hero)) {
    Dismiss(server, *clan, hero.Name, Sub::Withdraw);
    return TellAllMembers(server.world, *clan);
  }
  while (!clan->members.empty()) Dismiss(server, *clan, clan->members.back().name, Sub::Withdraw);
  // The copy of the id matters: erase takes its key by reference, and clan->id is destroyed
  // together with the clan.
  clans.erase(uint16_t{clan->id});
}

// ---- The chief's rights

Member* Subordinate(const Hero& chief, const std::string& name) {
  // Null for somebody who is not the chief, for the chief's own name and for a name not in the
  // clan, so callers need a single test. It also keeps a chief from removing or demoting himself.
  Clan* clan = LedBy(chief);
  return clan && name != chief.Name ? clan->Find(name) : nullptr;
}

void SetDuty(Server& server, const Clan& clan, Member& member, uint8_t duty) {
  member.duty = duty;
  Hero* hero = server.FindHero(member.name);
  if (!hero) return;
  hero->TovrikDuty = duty;
  Tell(server.world, *hero, Sub::ViceChief, kDone, hero->SocketId, duty);
  TellAround(server.world, *hero, Sub::DutyChange, kDone, hero->SocketId, clan.id, duty);
}

void OnRemove(Server& server, Connection& client, QelByteBuffer& in) {
  Hero& hero = HeroOf(client);
  const Member* member = Subordinate(hero, in.Get<std::string>());
  if (!member) return Tell(server.world, hero, Sub::Remove, kFailed);
  Dismiss(server, *ClanOf(hero), member->name, Sub::Remove);
  // By now member points at an erased entry and must not be used. The chief is still in the clan,
  // so ClanOf finds it.
  TellAllMembers(server.world, *ClanOf(hero));
}

void OnAppoint(Server& server, Connection& client, QelByteBuffer& in) {
  Hero& hero = HeroOf(client);
  Member* member = Subordinate(hero, in.Get<std::string>());
  if (!member || member->duty == Assistant) return Tell(server.world, hero, Sub::ViceChief, kFailed);
  SetDuty(server, *ClanOf(hero), *member, Assistant);
  TellAllMembers(server.world, *ClanOf(hero));
}

void OnCandidates(World& world, Hero& hero, QelByteBuffer&) {
  Packets::HandoverList list{.Result = kDone};
  if (const Clan* clan = LedBy(hero))
    for (const Member& member : clan->members)
      if (member.duty == Assistant) list.Names.push_back(member.name);
  Tell(world, hero, Sub::HandoverAssistantList, list);
}

void OnHandover(Server& server, Connection& client, QelByteBuffer& in) {
  Hero& hero = HeroOf(client);
  Member* heir = Subordinate(hero, in.Get<std::string>());
  if (!heir || heir->duty != Assistant) {
    if (heir)
      TellNotice(server.world, hero, "Only an assistant can lead the clan. Authorize " + heir->name + " first.");
    return Tell(server.world, hero, Sub::HandoverRequest, kFailed);
  }
  Clan& clan = *ClanOf(hero);
  // Changing duties does not move the members, so heir stays valid through both calls. The clan is
  // held by reference because LedBy gives null for the old chief after the second one.
  SetDuty(server, clan, *heir, Chief);
  if (Member* former = clan.Find(hero.Name)) SetDuty(server, clan, *former, Assistant);
  for (const Hero* member : server.world.Heroes())
    if (member->TovriksId == clan.id) Tell(server.world, *member, Sub::Handover, hero.Name, heir->name);
}

void OnNotice(World& world, Hero& hero, QelByteBuffer& in) {
  const auto notice = in.Get<std::string>();
  Clan* clan = LedBy(hero);
  if (!clan) return;
  clan->notice = notice;
  TellAllMembers(world, *clan);
}

// ---- Points and lists

void OnMembers(Server& server, Connection& client, QelByteBuffer&) { TellMembers(server.world, HeroOf(client)); }

void OnPoints(World& world, Hero& hero, QelByteBuffer&) {
  const Clan* clan = ClanOf(hero);
  Tell(world, hero, Sub::PointsRequest, clan != nullptr, hero.Loyalty, clan ? clan->Points() : 0);
}

void OnDonate(World& world, Hero& hero, QelByteBuffer& in) {
  const auto amount = in.Get<int32_t>();
  Clan* clan = ClanOf(hero);
  Member* donor = clan ? clan->Find(hero.Name) : nullptr;
  // The least is 1, because a negative amount would raise the donor's own points. Having no clan
  // also leaves donor null, so clan can be used below.
  if (!donor || amount < 1 || amount > hero.Loyalty) return Tell(world, hero, Sub::PointDonate, kFailed);
  hero.Loyalty -= amount;
  wire::Fit(donor->donated, int64_t{donor->donated} + amount);
  Tell(world, hero, Sub::PointDonate,
       Packets::Donate{.Result = kDone, .Loyalty = hero.Loyalty, .ClanLoyalty = clan->Points(), .Donated = amount});
}

void OnDonors(World& world, Hero& hero, QelByteBuffer&) {
  Packets::PointsList list;
  if (const Clan* clan = ClanOf(hero))
    for (const Member& member : clan->members)
      if (member.donated) list.Members.push_back({.Name = member.name, .Points = member.donated});
  // Stable, so donors of equal amounts stay in the order of the clan. The Harbour Watch starts
  // with seven lines, from Rusk with 18400 down to Gorm with 150.
  std::ranges::stable_sort(list.Members, std::greater(), &Packets::PointsEntry::Points);
  Tell(world, hero, Sub::PointsList, list);
}

void OnMemo(World& world, Hero& hero, QelByteBuffer& in) {
  Tell(world, hero, Sub::UpdateMessage,
       Packets::Memo{.Sub = in.Get<uint8_t>(), .Result = kDone, .A = "Keeps the night watch at the south gate."});
}

// Five of each nation, the oldest first. The client asks before its character is in the world.
void OnBestClans(Server& server, Connection& client, QelByteBuffer&) {
  QelPacket list(Opcode::Tovriks, Sub::Top10);
  for (const uint8_t nation : {1, 2}) {
    // Counts the entries written. The loop at the end fills up to five with empty ones, so nation
    // 2 begins at the sixth entry however few clans nation 1 has.
    uint16_t rank = 0;
    for (const auto& [id, clan] : clans)
      if (clan.nation == nation && RankOf(clan) > 0)
        list.Body.Put(Packets::Top10Entry{.RankIndex = ++rank, .TovrikId = id, .Name = clan.name});
    while (rank < kRankedClans) list.Body.Put(Packets::Top10Entry{.RankIndex = ++rank});
  }
  client.Send(std::move(list), server.faults);
}

// ---- The boards of clans

// Those of a nation, the oldest first.
std::vector<const Clan*> ClansOf(uint8_t nation) {
  std::vector<const Clan*> found;
  for (const auto& [id, clan] : clans)
    if (clan.nation == nation) found.push_back(&clan);
  return found;
}

void OnClanBoard(World& world, Hero& hero, QelByteBuffer& in) {
  in.Skip(1);
  QelRankBoardPackets::ClanRanking board{.Op = 1, .Result = kDone};
  // Clans beyond the fifth are listed too, with rank 0.
  for (const Clan* clan : ClansOf(in.Get<uint8_t>()))
    board.Rows.push_back({.ClanId = clan->id,
                          .ClanName = clan->name,
                          .Leader = clan->Leader(),
                          .Grade = clan->grade,
                          .Rank = RankOf(*clan),
                          .Members = uint16_t(clan->members.size()),
                          .Total = clan->Points()});
  world.Tell(hero, QelPacket(Opcode::Rank, kClanBoard, board));
}

void OnClanRace(World& world, Hero& hero, QelByteBuffer&) {
  QelRankBoardPackets::ClanRace race{.Op = 1, .Result = kDone};
  for (const Clan* clan : ClansOf(hero.Nation))
    race.Rows.push_back(
        {.ClanId = clan->id, .ClanName = clan->name, .Leader = clan->Leader(), .Point = clan->RacePoints()});
  // ClansOf has already put them in order of age, and a stable sort keeps that among clans of
  // equal points.
  std::ranges::stable_sort(race.Rows, std::greater(), &QelClanRaceRow::Point);
  world.Tell(hero, QelPacket(Opcode::Rank, kClanRace, race));
}

// ---- The alliance

void OnAlliance(World& world, Hero& hero, QelByteBuffer&) {
  Packets::AllianceList list{.Notice = "We meet at the lighthouse before every border war."};
  const Clan* own = ClanOf(hero);
  for (const auto& [id, clan] : clans) {
    // There is a single alliance, so a flag in the clan is enough. The hero's own clan is listed
    // as well; if it is not allied, the list stays empty.
    if (!own || !own->allied || !clan.allied) continue;
    auto& ally = list.Clans.emplace_back(Packets::AllianceClan{.ClanId = id, .Name = clan.name});
    for (const Member& member : clan.members) ally.Members.push_back({.Duty = member.duty, .Name = member.name});
  }
  Tell(world, hero, Sub::AllianceList, list);
}

void OnAllianceAnswer(World& world, Hero& hero, QelByteBuffer& in) {
  if (!in.Get<bool>()) return;
  Clan* clan = LedBy(hero);
  if (clan) clan->allied = true;
  Tell(world, hero, Sub::AllianceInsert, clan != nullptr, kHarbourWatch, hero.TovriksId);
}

// ---- The clans that are there from the start

void Found(World& world) {
  static constexpr std::pair<const char*, const char*> kNamesAndChiefs[] = {
      {"Harbour Watch", "Rusk"}, {"Grey Gulls", "Aurelin"},  {"Salt Lanterns", "Sigrun"}, {"Pale Tower", "Isaude"},
      {"Ninth Pier", "Hagen"},   {"Winter Oath", "Corvane"}, {"Ember Guard", "Hrolf"},    {"Silver Reeds", "Lysenne"},
      {"Red Sails", "Ashka"},    {"High Marches", "Thalor"}};
  for (uint16_t id = 1; const auto& [name, chief] : kNamesAndChiefs) {
    clans[id] = {.id = id,
                 .name = name,
                 .nation = uint8_t(2 - id % 2),
                 .grade = 3,
                 .allied = id == 3 || id == 5,
                 .members = {{chief, Chief}}};
    ++id;
  }
  clans[3].members.insert(clans[3].members.end(), {{"Bertil", Assistant}, {"Noor"}, {"Wick"}});
  clans[5].members.push_back({"Liv"});

  Clan& watch = clans[kHarbourWatch];
  watch.allied = true;
  watch.notice = "Toad hunt at dusk, south field. Bring potions.";
  // Replaces the list made in the loop, chief included, so Rusk has to be named again.
  watch.members = {
      {"Rusk", Chief, 24, 105, 18400}, {"Petra", Assistant, 52, 111, 12750}, {"Aske", Assistant, 71, 106, 9300},
      {"Brenna", Officer, 66, 110, 0}, {"Calder", Common, 58, 108, 4100},    {"Dorte", Common, 49, 111, 2650},
      {"Eskil", Common, 44, 105, 900}, {"Frida", Common, 39, 109, 0},        {"Gorm", Trainee, 27, 107, 150},
      {"Hedda", Trainee, 21, 104, 0},  {"Ingram", Trainee, 16, 102, 0},      {"Jutta", Trainee, 12, 103, 0},
  };
  // Comes last, because Enrol copies the points of the clan to the hero. A name without a bot
  // stays a mere line in the list.
  for (const Member& member : watch.members)
    if (Hero* bot = world.FindBot(member.name)) Enrol(*bot, &watch, member.duty);
}

// ---- Marks. Each clan has one in a colour of its own; players have none.

// A round shield of 32 x 32 pixels: blue, green, red and alpha.
std::vector<uint8_t> DrawMark(uint16_t clanId) {
  using Bgra = std::array<uint8_t, 4>;
  constexpr int kSide = 32;
  constexpr Bgra kClear{}, kGold{97, 184, 219, 255}, kRed{46, 80, 194, 255}, kBlue{184, 120, 60, 255};
  std::vector<uint8_t> bytes;
  for (int i = 0; i < kSide * kSide; ++i) {
    // The middle, 15.5, lies between pixels 15 and 16. With abs, the four quarters fold onto one
    // another, so the shape is the same in each.
    const Vec2 at = glm::abs(Vec2(i % kSide, i / kSide) - (kSide - 1) / 2.f);
    const float radius = glm::length(at);
    // Gilds a rim from 8.5 to 10.5 and a diamond in the middle. The pixel in column 22, row 16
    // lies at (6.5, 0.5), with a radius of about 6.52 and a sum of 7, so it is neither.
    const bool gilded = radius > 8.5f || at.x + at.y < 5;
    // Clear is tested first, since gilded is also true beyond the rim. The field is red for odd
    // ids and blue for even ones.
    const Bgra& pixel = radius > 10.5f ? kClear : gilded ? kGold : clanId % 2 ? kRed : kBlue;
    bytes.insert(bytes.end(), pixel.begin(), pixel.end());
  }
  return bytes;
}

void OnMarkWanted(World& world, Hero& hero, QelByteBuffer& in) {
  Packets::MarkBlob mark{.Type = in.Get<uint8_t>()};
  // Type 0 gets the picture; for another type the blob goes back with just the type filled in.
  if (mark.Type == 0) {
    mark.Result = 1;
    mark.TovrikId = in.Get<uint16_t>();
    mark.MarkVersion = 1;
    mark.Raw = DrawMark(mark.TovrikId);
  }
  world.Tell(hero, QelPacket(Opcode::Tovriks, Sub::MarkReq, mark));
}

// ---- Commands

Clan& HarbourWatch() {
  // This clan can end like another, when a player leads it and withdraws, so the commands must be
  // ready not to find it.
  if (Clan* clan = FindClan(kHarbourWatch)) return *clan;
  throw std::runtime_error("the Harbour Watch is no more");
}

void PutInClan(Server& server, Words words) {
  Hero& hero = server.Subject();
  Clan& clan = HarbourWatch();
  const auto duty = Number<uint8_t>(words[1]);
  if (hero.TovriksId) throw std::runtime_error(hero.Name + " is in a clan");
  // The old chief steps down first, so that there are not two. Admit stays after the loop, because
  // adding a member could move the vector while it is being walked.
  for (Member& member : clan.members)
    if (duty == Chief && member.duty == Chief) SetDuty(server, clan, member, Assistant);
  Admit(clan, hero, duty);
  TellCharacter(server.world, hero);
}

// Takes the same path as a player's invitation. Rusk may invite as chief, and still as assistant
// once the clan command has put somebody above him.
void InviteByBot(World& world, Hero& hero, Words) { Invite(world, SociableBot(world, "Rusk"), &hero); }
// Changes nothing yet: the clan becomes allied when its chief says yes in OnAllianceAnswer.
void OfferAlliance(World& world, Hero& hero, Words) { Tell(world, hero, Sub::AllianceReq, true, HarbourWatch().name); }

void Recruit(Server&, Words words) {
  HarbourWatch().members.push_back({.name = words[1], .duty = Number<uint8_t>(words[2])});
}

void SetNationalPoints(World& world, Hero& hero, Words words) {
  hero.Loyalty = Number<int32_t>(words[1]);
  TellCharacter(world, hero);
}

const FeatureRegistration kClans({
    .routes =
        {
            {Opcode::NameChange, QelNameChangeOpcode::Clan, OnNewName},
            {Opcode::Tovriks, Sub::Create, OnCreate},
            {Opcode::Tovriks, Sub::Join, OnInvite},
            {Opcode::Tovriks, Sub::JoinReq, OnAnswer},
            {Opcode::Tovriks, Sub::Withdraw, OnWithdraw},
            {Opcode::Tovriks, Sub::Remove, OnRemove},
            {Opcode::Tovriks, Sub::ViceChief, OnAppoint},
            {Opcode::Tovriks, Sub::HandoverAssistantList, OnCandidates},
            {Opcode::Tovriks, Sub::HandoverRequest, OnHandover},
            {Opcode::Tovriks, Sub::UpdateClanNotice, OnNotice},
            {Opcode::Tovriks, Sub::MemberReq, OnMembers},
            {Opcode::Tovriks, Sub::PointsRequest, OnPoints},
            {Opcode::Tovriks, Sub::PointDonate, OnDonate},
            {Opcode::Tovriks, Sub::PointsList, OnDonors},
            {Opcode::Tovriks, Sub::UpdateMessage, OnMemo},
            {Opcode::Tovriks, Sub::Top10, OnBestClans},
            {Opcode::Tovriks, Sub::MarkReq, OnMarkWanted},
            {Opcode::Tovriks, Sub::AllianceList, OnAlliance},
            {Opcode::Tovriks, Sub::AllianceReq, OnAllianceAnswer},
            {Opcode::Rank, kClanBoard, OnClanBoard},
            {Opcode::Rank, kClanRace, OnClanRace},
        },
    .commands =
        {
            {"clan", "DUTY", "it is in the Harbour Watch: 1 leads, 2 assists, 5 learns", PutInClan},
            {"clan-invite", "", "Rusk invites it to the Harbour Watch", InviteByBot},
            {"clan-recruit", "NAME DUTY", "the Harbour Watch has one more member, and nobody is told", Recruit},
            {"alliance-offer", "", "the Harbour Watch invites its clan to the alliance", OfferAlliance},
            {"national-points", "N", "what it has from now on", SetNationalPoints},
        },
    .start = Found,
});

}  // namespace
