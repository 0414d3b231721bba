// Changes of name, name tag, gender, nation and job. Each uses up its item. While somebody is of a borrowed class, his
// client would take back a change of race or class together with the loan.
#include "standin/world/changes.h"

#include "model/units/change_rules.h"
#include "net/records/nation_transfer_packet.h"
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"
#include "standin/world/bag.h"

namespace {

// Answers requests to change a name, name tag, gender, nation or job. A handler reads the packet
// and tests the item and the state of the hero; if nothing refuses, it alters the hero, takes the
// item and answers. Nation and job work with rosters: the server proposes, the client sends back
// its choices of race and looks, and on confirming the roster is built anew and compared, so that
// nation and class come from the server's own proposal. Become then writes the result and lets the
// features react.
enum Item : uint32_t {
  kNationTransfer = 800016000,
  kNameScroll = 800032000,
  kJobChange = 800560000,
  kNameTag = 800580000,
  kGenderChange = 810594000,
};
constexpr uint8_t kDone = 1;
constexpr uint8_t kKing = 1;  // a rank
constexpr uint8_t kOpen = QelNationTransferOpcode::AllCharacterInfo, kConfirm = QelNationTransferOpcode::Transfer;

bool Has(const Hero& hero, uint32_t itemId) { return CountInBag(hero, itemId) > 0; }

// ---- Name and gender

void OnName(Server& server, Connection& client, QelByteBuffer& in) {
  enum Reply : uint8_t { NoScroll = 1, BadName, Renamed, InClan, IsKing, HasStall };
  const auto name = in.Get<std::string>();
  Hero& hero = HeroOf(client);
  const auto refuse = [&](Reply why) { server.Send(client, Opcode::NameChange, why); };
  if (!Has(hero, kNameScroll)) return refuse(NoScroll);
  if (hero.TovriksId > 0) return refuse(InClan);
  if (hero.Rank == kKing) return refuse(IsKing);
  if (hero.stall) return refuse(HasStall);
  // The name is tested last, so a missing scroll, a clan, the rank or a stall is reported before
  // it. One space anywhere is enough for BadName.
  if (name.empty() || name.find(' ') != name.npos || server.NameTaken(name)) return refuse(BadName);
  TakeFromBag(server.world, hero, kNameScroll, 1);
  server.Send(client, Opcode::NameChange, Renamed, name);
  server.Rename(hero, name);
  server.world.Reappear(hero);
}

void OnTag(World& world, Hero& hero, QelByteBuffer& in) {
  enum Reply : uint8_t { Changed = 1, NoItem, SameTag };
  const auto tag = in.Get<std::string>();
  const auto color = in.Get<std::array<uint8_t, 4>>();
  const auto answer = [](Reply reply, const auto&... news) {
    return QelPacket(Opcode::NameChange, QelNameChangeOpcode::Tag, reply, news...);
  };
  if (!Has(hero, kNameTag)) return world.Tell(hero, answer(NoItem));
  // Compares the text alone: the same tag in another colour is refused, and the item stays.
  if (tag == hero.Tag) return world.Tell(hero, answer(SameTag));
  hero.Tag = tag;
  std::tie(hero.TagR, hero.TagG, hero.TagB, hero.TagA) = std::tuple_cat(color);
  TakeFromBag(world, hero, kNameTag, 1);
  const QelPacket news = answer(Changed, hero.SocketId, tag, color);
  world.Tell(hero, news);
  world.TellOthers(hero, news);
}

bool IsOneOf(const ChangeRules::Races& races, uint8_t race) { return std::ranges::count(races, race) > 0; }

void OnGender(World& world, Hero& hero, QelByteBuffer& in) {
  enum Refusal : uint8_t { NotAllowed, NoItem = 2, HasStall };
  in.Skip(1);
  const auto race = in.Get<uint8_t>();
  const auto looks = in.Get<std::array<uint8_t, 5>>();
  const auto refuse = [&](Refusal why) { world.Tell(hero, QelPacket(Opcode::GenderChange, why)); };
  if (!Has(hero, kGenderChange)) return refuse(NoItem);
  if (hero.stall) return refuse(HasStall);
  if (hero.ownGear || !IsOneOf(ChangeRules::GenderRaces(hero.Race, hero.ClassId), race)) return refuse(NotAllowed);
  hero.Race = race;
  std::tie(hero.Face, hero.HairR, hero.HairG, hero.HairB, hero.Hair) = std::tuple_cat(looks);
  TakeFromBag(world, hero, kGenderChange, 1);
  world.Tell(hero, QelPacket(Opcode::GenderChange, kDone, hero.SocketId, race, looks));
  world.Reappear(hero);
}

// ---- Rosters

// Its own race where that may have the class, else one of the same sex.
uint8_t RaceFor(const Hero& hero, uint8_t nation, uint16_t classId) {
  constexpr uint8_t kPuri = 4, kWoman = 13;
  const auto isFemale = [](uint8_t race) { return race == kPuri || race == kWoman; };
  // Pairs compare their first part first, so the hero's own race beats a mere match of sex, and
  // among equals max_element keeps the earliest. For a hero of race 13 and a list of 1, 2 and 4,
  // race 4 wins with (false, true). An empty list leaves the race as it is.
  const auto likeness = [&](uint8_t race) {
    return std::pair(race == hero.Race, isFemale(race) == isFemale(hero.Race));
  };
  const ChangeRules::Races races = ChangeRules::RacesFor(nation, classId, 0);
  const auto nearest = std::ranges::max_element(races, {}, likeness);
  return nearest == races.end() ? hero.Race : *nearest;
}

// What a hero would become.
QelNationCharInfo Proposal(const Hero& hero, size_t slot, uint8_t nation, int job) {
  const auto classId = uint16_t(nation * 100 + job);
  return {.Slot = uint16_t(slot),
          .Name = hero.Name,
          .Race = RaceFor(hero, nation, classId),
          .Nation = nation,
          .ClassId = classId,
          .Face = hero.Face,
          .Hair = hero.Hair,
          .HairR = hero.HairR,
          .HairG = hero.HairG,
          .HairB = hero.HairB};
}

// Empty when the player has cancelled.
std::vector<QelNationCharInfo> ReadChoices(QelByteBuffer& in) {
  // The count is read only after a true flag. A count of 0 gives the same empty list as a
  // cancellation, and the confirming handlers then end without an answer.
  std::vector<QelNationCharInfo> choices(in.Get<bool>() ? in.Get<uint8_t>() : 0);
  for (QelNationCharInfo& choice : choices) {
    in.Fields(choice.Slot, choice.Name, choice.Race, choice.Face);
    choice.Hair = in.Get<uint8_t>();
    in.Fields(choice.HairR, choice.HairG, choice.HairB);
  }
  return choices;
}

// Choices must come in the order of the roster and in the same number, as they are compared pair
// by pair. Slot and looks are not compared: OnNationConfirm takes the slot from the roster, and
// Become takes nation and class from there.
bool Matches(const std::vector<QelNationCharInfo>& choices, const std::vector<QelNationCharInfo>& roster) {
  return std::ranges::equal(choices, roster, [](const QelNationCharInfo& choice, const QelNationCharInfo& proposal) {
    return choice.Name == proposal.Name &&
           IsOneOf(ChangeRules::RacesFor(proposal.Nation, proposal.ClassId, 0), choice.Race);
  });
}

void Become(World& world, Hero& hero, const QelNationCharInfo& proposal, const QelNationCharInfo& choice) {
  hero.Nation = proposal.Nation;
  const uint16_t before = std::exchange(hero.ClassId, proposal.ClassId);
  hero.Race = choice.Race;
  hero.Face = choice.Face;
  hero.Hair = uint8_t(choice.Hair);
  std::tie(hero.HairR, hero.HairG, hero.HairB) = std::tie(choice.HairR, choice.HairG, choice.HairB);
  // Runs after the last field is written, so that a feature finds the hero complete in the new
  // class and gets the old one beside it.
  for (const Feature& feature : Features())
    if (feature.reclassed) feature.reclassed(world, hero, before);
}

void Answer(World& world, const Hero& hero, Opcode opcode, QelNationTransferPacket answer) {
  world.Tell(hero, QelPacket(opcode, answer));
}

// ---- Nation: all characters of the account change together.

enum NationRefusal : uint8_t { kIsKing = 3, kInClan, kNoMatch, kNoScroll = 7, kHasStall = 10 };

// Places without a name are skipped, but the others keep their slot: with places 0 and 2 filled,
// the roster holds slots 0 and 2. The job stays while the nation flips, so class 105 becomes 205.
std::vector<QelNationCharInfo> NationRoster(Account& account) {
  std::vector<QelNationCharInfo> roster;
  for (size_t slot = 0; slot < Account::kPlaces; ++slot)
    if (const Hero& hero = account.At(slot); !hero.Name.empty())
      roster.push_back(Proposal(hero, slot, account.nation == 1 ? 2 : 1, hero.ClassId % 100));
  return roster;
}

// Gives kDone when nothing stands in the way, so the result can go to the client as it is. The
// clan is looked for on the whole account, since the other characters move too; item, rank and
// stall are those of the asking hero.
uint8_t MayTransfer(const Hero& hero) {
  if (!Has(hero, kNationTransfer)) return kNoScroll;
  if (hero.Rank == kKing) return kIsKing;
  const auto isInClan = [](const Hero& each) { return each.TovriksId > 0; };
  if (std::ranges::any_of(AccountOf(*hero.connection).heroes, isInClan)) return kInClan;
  return hero.stall ? uint8_t(kHasStall) : kDone;
}

void OnNationOpen(World& world, Hero& hero, QelByteBuffer&) {
  Answer(world, hero, Opcode::NationTransfer, {kOpen, MayTransfer(hero), NationRoster(AccountOf(*hero.connection))});
}

void OnNationConfirm(World& world, Hero& hero, QelByteBuffer& in) {
  const auto choices = ReadChoices(in);
  if (choices.empty()) return;
  Account& account = AccountOf(*hero.connection);
  // Has to be complete before the loop below, because it derives the new nation and classes from
  // the present ones.
  const auto roster = NationRoster(account);
  const uint8_t result = !hero.ownGear && Matches(choices, roster) ? MayTransfer(hero) : uint8_t(kNoMatch);
  if (result == kDone) {
    for (size_t i = 0; i < roster.size(); ++i) Become(world, account.At(roster[i].Slot), roster[i], choices[i]);
    // Reads the nation that the loop has just given to the hero, so it cannot move above it. The
    // next roster flips from this value.
    account.nation = hero.Nation;
    TakeFromBag(world, hero, kNationTransfer, 1);
    world.Reappear(hero);
  }
  Answer(world, hero, Opcode::NationTransfer, {kConfirm, result});
}

// ---- Job: the item makes it one of the next family, of the same rank.

std::vector<QelNationCharInfo> JobRoster(const Hero& hero) {
  const int job = hero.ClassId % 100;
  // Jobs 1 to 4 go round in a circle: 1 gives 2, and 4 gives 1 again. From 5 to 12 the step is
  // two, so odd jobs stay odd and even ones even: 5 gives (5 - 3) % 8 + 5 = 7, 11 gives 5 and 12
  // gives 6.
  const int next = job <= 4 ? job % 4 + 1 : (job - 3) % 8 + 5;
  return {Proposal(hero, 0, hero.Nation, next)};
}

uint8_t MayChangeJob(const Hero& hero) {
  enum : uint8_t { NoItem = 2, HasStall, WearsItems = 7 };
  if (!Has(hero, kJobChange)) return NoItem;
  if (hero.stall) return HasStall;
  return std::ranges::all_of(hero.Equipped, &QelItemData::IsEmpty) ? kDone : uint8_t(WearsItems);
}

void OnJobConfirm(World& world, Hero& hero, QelByteBuffer& in) {
  constexpr uint8_t kNotAvailable = 8;
  const auto choices = ReadChoices(in);
  if (choices.empty()) return;
  const auto roster = JobRoster(hero);
  const uint8_t result = Matches(choices, roster) ? MayChangeJob(hero) : kNotAvailable;
  if (result == kDone) {
    Become(world, hero, roster[0], choices[0]);
    TakeFromBag(world, hero, kJobChange, 1);
    world.Reappear(hero);
  }
  Answer(world, hero, Opcode::JobChange, {kConfirm, result});
}

const FeatureRegistration kChanges({
    .routes =
        {
            {Opcode::NameChange, QelNameChangeOpcode::InGame, OnName},
            {Opcode::NameChange, QelNameChangeOpcode::Tag, OnTag},
            {Opcode::GenderChange, OnGender},
            {Opcode::NationTransfer, kOpen, OnNationOpen},
            {Opcode::NationTransfer, kConfirm, OnNationConfirm},
            {Opcode::JobChange, kConfirm, OnJobConfirm},
        },
});

}  // namespace

// Returns true for the two items whose change begins with a window. Nothing is tested or taken
// here: OnGender and OnJobConfirm do that once the player has chosen.
bool OfferChange(World& world, Hero& hero, uint32_t itemId) {
  constexpr uint8_t kIsGenderItem = 31;
  if (itemId == kGenderChange)
    world.Tell(hero, QelPacket(Opcode::Store, QelStoreOpcode::ItemExchangeList, kIsGenderItem));
  if (itemId == kJobChange) Answer(world, hero, Opcode::JobChange, {kOpen, kDone, JobRoster(hero)});
  return itemId == kGenderChange || itemId == kJobChange;
}
