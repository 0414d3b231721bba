// Parties, and the board of those who look for one.
#include "net/records/party_records.h"
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"
#include "standin/world/fellows.h"

namespace {

namespace Sub = QelPartyOpcode;
using Party = std::vector<Hero*>;

// Heroes invite one another into a party, leave it, are removed from it or take over its lead, and
// find each other on a paged board. The members share one vector of heroes, held through the
// PartySeat of each, and whoever stands first in it leads. An invitation passes the checks in
// Invite, waits on the guest until OnPermit, and is checked again in Answer before Join changes
// the vector. Leave and Dissolve empty the seats again. Between these events TellChanges compares
// members with what was last told of them and sends the differences.
constexpr size_t kMostMembers = 8;
// None has to stay 0: callers write "if (const Refusal why = ...)" and take anything else as a
// reason to refuse.
enum Refusal : int16_t { None = 0, Declined = -1, OtherNation = -3, OtherZone = -5, Offline = -6, Taken = -7 };

// Kept on the guest, which has room for one: a later invitation replaces an earlier one that is
// still unanswered.
struct Invitation {
  Hero* host = nullptr;
};

// What the party was last told of a member.
struct Told {
  // HpMax, Hp, MpMax, Mp, in the order in which they are sent.
  std::array<int32_t, 4> vitals{};
  uint8_t level = 0;
};

// They look for a party in other zones.
constexpr std::string_view kTravellers[] = {"Aldric",  "Brisa",  "Corwen", "Dagny", "Edmund", "Fenna",  "Garrick",
                                            "Halla",   "Ivor",   "Jessa",  "Keld",  "Lunet",  "Merrin", "Nyle",
                                            "Oswin",   "Perrin", "Quill",  "Runa",  "Soren",  "Thyra",  "Ulric",
                                            "Verrill", "Wenna",  "Yrsa",   "Zeph",  "Ansel"};

// Null for a hero without a party. The pointer doesn't keep the party alive, so don't hold it
// across Leave or Dissolve.
Party* PartyOf(Hero& hero) { return hero.State<PartySeat>().members.get(); }
// The lead is nothing but the first place in the vector, so any reordering of it changes who
// leads.
bool Leads(Hero& hero) { return PartyOf(hero) && PartyOf(hero)->front() == &hero; }

// Builds the message once and sends the same one to each member. A braced list such as {&guest}
// serves to reach a single hero.
template <class... T>
void TellParty(World& world, const Party& party, T&&... fields) {
  const QelPacket message(Opcode::PartyOrForce, fields...);
  for (const Hero* member : party) world.Tell(*member, message);
}

QelPartyMemberPacket RecordOf(Hero& hero) {
  return {.SocketId = hero.SocketId,
          .IsLeader = Leads(hero),
          .Name = hero.Name,
          .HpMax = hero.HpMax,
          .Hp = hero.Hp,
          .Level = hero.Level,
          .ClassId = hero.ClassId,
          .MpMax = hero.MpMax,
          .Mp = hero.Mp,
          .Nation = hero.Nation};
}

void SetSeeking(World& world, Hero& hero, bool seeks) {
  constexpr uint8_t kSeekingChange = 2;
  // Others hear of it only when the flag really changes, so callers may set it without asking
  // first.
  if (std::exchange(hero.seeksParty, seeks) == seeks) return;
  world.TellOthers(hero, QelPacket(Opcode::StateChange, hero.SocketId, kSeekingChange, uint32_t(seeks ? 2 : 1)));
}

// ---- Joining

Refusal WhyNot(Hero& host, Hero& guest) {
  // The first reason that fits is the one the host gets, so the order of these checks matters.
  if (guest.Nation != host.Nation) return OtherNation;
  if (guest.zone != host.zone) return OtherZone;
  // Covers a hero that invites itself, a guest already in a party, and a host that is a member but
  // doesn't lead.
  if (&guest == &host || PartyOf(guest) || (PartyOf(host) && !Leads(host))) return Taken;
  // A full party has no number of its own and is reported as Declined. With 7 members the guest
  // still gets in as the eighth.
  return PartyOf(host) && PartyOf(host)->size() == kMostMembers ? Declined : None;
}

// The reason travels under the same Insert as a member's record, with the number in the record's
// place.
void Refuse(World& world, Hero& host, Refusal why) { TellParty(world, {&host}, Sub::Insert, int16_t(why)); }

void Join(World& world, Hero& host, Hero& guest) {
  auto& party = host.State<PartySeat>().members;
  // The new party must be in the host's seat before the records are made, or RecordOf would not
  // mark the host as leader.
  if (!party) party = std::make_shared<Party>(Party{&host});
  // The guest learns of the present members before it is added itself. Joining a party of 2, it
  // gets 2 records here, and then all 3 get the guest's record below.
  for (Hero* member : *party) TellParty(world, {&guest}, Sub::Insert, RecordOf(*member));
  party->push_back(&guest);
  // Both seats now hold the same vector, so a later change made through one member is seen by the
  // others.
  guest.State<PartySeat>().members = party;
  TellParty(world, *party, Sub::Insert, RecordOf(guest));
  SetSeeking(world, host, false);
  SetSeeking(world, guest, false);
}

void Answer(World& world, Hero& host, Hero& guest, bool accepts) {
  // Asked again because time may have passed since the invitation: either may have changed zone,
  // or the guest may have joined another party.
  if (const Refusal why = accepts ? WhyNot(host, guest) : Declined) return Refuse(world, host, why);
  Join(world, host, guest);
}

void Invite(World& world, Hero& host, Hero& guest) {
  if (const Refusal why = WhyNot(host, guest)) return Refuse(world, host, why);
  // A hero without a connection can't send a reply, so its answer is worked out on the spot.
  if (!guest.connection) return Answer(world, host, guest, IsSociable(guest));
  guest.State<Invitation>().host = &host;
  TellParty(world, {&guest}, Sub::Permit, QelPartyPermitPacket{host.SocketId, host.Name});
}

void OnInvite(World& world, Hero& hero, QelByteBuffer& in) {
  const auto name = in.Get<std::string>();
  if (Hero* guest = FindOnline(world, name)) return Invite(world, hero, *guest);
  // The travellers exist only as names on the board, so inviting one fails as if it stood in
  // another zone. Other unknown names count as offline.
  Refuse(world, hero, std::ranges::count(kTravellers, name) ? OtherZone : Offline);
}

void OnPermit(World& world, Hero& hero, QelByteBuffer& in) {
  const bool accepts = in.Get<bool>();
  // Taking the host out uses the invitation up; a second reply finds null and does nothing.
  Hero* host = std::exchange(hero.State<Invitation>().host, nullptr);
  if (host && FindOnline(world, host->Name)) Answer(world, *host, hero, accepts);
}

void TellName(Server& server, Hero& hero, const std::string&) {
  if (const Party* party = PartyOf(hero)) TellParty(server.world, *party, Sub::Insert, RecordOf(hero));
}

// ---- Leaving

void Dissolve(Party party) {
  // The party comes in as a copy because clearing the seats can release the shared vector while
  // this loop would still be walking it.
  for (Hero* member : party) member->State<PartySeat>() = {};
}

void Leave(World& world, Hero& hero) {
  // The local pointer keeps the vector alive for the rest of the method, though the hero has
  // already given up its seat.
  const auto party = std::exchange(hero.State<PartySeat>().members, nullptr);
  if (!party) return;
  // Has to be read before the erase, which puts the next member in front.
  const bool led = party->front() == &hero;
  // Sent while the hero is still in the vector, so that it hears of its own removal too.
  TellParty(world, *party, Sub::Remove, hero.SocketId);
  std::erase(*party, &hero);
  // One member is no party: when one of two leaves, the other's seat is cleared as well.
  if (party->size() < 2) return Dissolve(*party);
  if (led) TellParty(world, *party, Sub::Promote, party->front()->SocketId);
}

void LeaveOtherNation(World& world, Hero& hero, uint16_t) {
  const Party* party = PartyOf(hero);
  const auto isForeign = [&](const Hero* member) { return member->Nation != hero.Nation; };
  if (party && std::ranges::any_of(*party, isForeign)) Leave(world, hero);
}

Hero* FindMember(Hero& hero, int16_t id) {
  Party* party = PartyOf(hero);
  if (!party) return nullptr;
  // Only the hero's own party is searched, so an id from elsewhere finds nothing.
  const auto found = std::ranges::find(*party, id, &Hero::SocketId);
  return found == party->end() ? nullptr : *found;
}

void OnRemove(World& world, Hero& hero, QelByteBuffer& in) {
  Hero* member = FindMember(hero, in.Get<int16_t>());
  // A member may remove itself; removing somebody else takes the leader.
  if (member && (member == &hero || Leads(hero))) Leave(world, *member);
}

void OnDisband(World& world, Hero& hero, QelByteBuffer&) {
  if (!Leads(hero)) return;
  TellParty(world, *PartyOf(hero), Sub::Delete);
  Dissolve(*PartyOf(hero));
}

void OnPromote(World& world, Hero& hero, QelByteBuffer& in) {
  Hero* member = FindMember(hero, in.Get<int16_t>());
  if (!member || !Leads(hero)) return;
  // Puts the chosen one in front and keeps the others in order: with A, B, C, D and C promoted,
  // the party becomes C, A, B, D.
  std::ranges::stable_partition(*PartyOf(hero), [=](Hero* each) { return each == member; });
  TellParty(world, *PartyOf(hero), Sub::Promote, member->SocketId);
}

void TellChanges(World& world) {
  for (Hero* hero : world.Heroes()) {
    const Party* party = PartyOf(*hero);
    if (!party) continue;
    const Told now{.vitals = {hero->HpMax, hero->Hp, hero->MpMax, hero->Mp}, .level = hero->Level};
    // What is stored starts as zeros, so the first tick in a party sends the hero's values even if
    // nothing has happened to it.
    const Told before = std::exchange(hero->State<Told>(), now);
    if (now.vitals != before.vitals) TellParty(world, *party, Sub::HpChange, hero->SocketId, now.vitals);
    if (now.level != before.level) TellParty(world, *party, Sub::LevelChange, hero->SocketId, now.level);
  }
}

// ---- The board

std::vector<QelPartyBbsEntry> Seekers(World& world, uint8_t nation) {
  std::vector<QelPartyBbsEntry> seekers;
  for (const Hero* hero : world.Heroes())
    if (hero->seeksParty && hero->Nation == nation)
      seekers.push_back({.Nation = nation, .Name = hero->Name, .ClassId = hero->ClassId, .Level = hero->Level});
  // Class and level follow from the place in the list, so they are the same at each request. For
  // nation 1 the first name gets class 100 + 5 + 3 = 108 and level 20 + 17 = 37; the fourth gets
  // 109 and 20 + 68 % 60 = 28.
  for (int n = 0; std::string_view name : kTravellers) {
    ++n;
    seekers.push_back({.Nation = nation,
                       .Name = std::string(name),
                       .ClassId = uint16_t(nation * 100 + 5 + n * 3 % 8),
                       .Level = int16_t(20 + n * 17 % 60)});
  }
  // Highest level first. Being stable, the sort leaves heroes ahead of travellers of the same
  // level.
  std::ranges::stable_sort(seekers, std::greater(), &QelPartyBbsEntry::Level);
  return seekers;
}

void OnBoard(World& world, Hero& hero, QelByteBuffer& in) {
  constexpr size_t kRows = QelPartyBbsOpcode::ClassicMaxLine;
  const auto wanted = in.Get<uint16_t>();
  const auto seekers = Seekers(world, hero.Nation);
  QelPartyBbsList list{.Sub = QelPartyBbsOpcode::List, .Result = 1};
  // Rounds up, so a last page that is partly filled counts. The travellers keep the list from
  // being empty, so there is at least one page and PageCount - 1 below can't fall under 0.
  list.PageCount = uint16_t((seekers.size() + kRows - 1) / kRows);
  // A page past the end gives the last one.
  list.Page = std::min<uint16_t>(wanted, list.PageCount - 1);
  for (size_t i = list.Page * kRows; i < seekers.size() && list.Entries.size() < kRows; ++i)
    list.Entries.push_back(seekers[i]);
  world.Tell(hero, QelPacket(Opcode::PartyBbs, list));
}

template <uint8_t sub>
void OnEntry(World& world, Hero& hero, QelByteBuffer&) {
  const bool registers = sub == QelPartyBbsOpcode::Register;
  // Registering fails for a hero that has a party; taking the entry down succeeds even if there
  // was none.
  const bool done = !registers || !PartyOf(hero);
  if (done) SetSeeking(world, hero, registers);
  world.Tell(hero, QelPacket(Opcode::PartyBbs, QelPartyBbsList{.Sub = sub, .Result = done}));
}

// ---- Commands

void InviteByBot(World& world, Hero& hero, Words words) { Invite(world, SociableBot(world, words[1]), hero); }
void LeaveByCommand(World& world, Hero& hero, Words) { Leave(world, hero); }

std::string TellMembers(Server& server, Words) {
  std::string names;
  if (const Party* party = PartyOf(server.Subject()))
    for (const Hero* member : *party) names += member->Name + " ";
  return names;
}

namespace Board = QelPartyBbsOpcode;

// Create and Insert share a handler because the party itself comes into being only in Join, once a
// guest has accepted.
const FeatureRegistration kParty({
    .routes =
        {
            {Opcode::PartyOrForce, Sub::Create, OnInvite},
            {Opcode::PartyOrForce, Sub::Insert, OnInvite},
            {Opcode::PartyOrForce, Sub::Permit, OnPermit},
            {Opcode::PartyOrForce, Sub::Remove, OnRemove},
            {Opcode::PartyOrForce, Sub::Delete, OnDisband},
            {Opcode::PartyOrForce, Sub::Promote, OnPromote},
            {Opcode::PartyBbs, Board::TypeSeeking, Board::List, OnBoard},
            {Opcode::PartyBbs, Board::TypeSeeking, Board::Register, OnEntry<Board::Register>},
            {Opcode::PartyBbs, Board::TypeSeeking, Board::Delete, OnEntry<Board::Delete>},
        },
    .commands =
        {
            {"party-invite", "BOT", "this bot invites it to a party", InviteByBot},
            {"party-leave", "", "it leaves its party", LeaveByCommand},
            {"party", "", "who is in it, the leader first", TellMembers},
        },
    .tick = TellChanges,
    .left = Leave,
    .renamed = TellName,
    .reclassed = LeaveOtherNation,
});

}  // namespace
