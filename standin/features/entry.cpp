// The game server's part before the world: account, nation, characters, and the start of the game.
#include "net/login/password_hash.h"
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"
#include "standin/world/bag.h"

namespace {

constexpr uint16_t kVersion = 3001;
constexpr std::string_view kSecondPassword = "12345678";
constexpr uint8_t kCheckSecondPassword = 5;
constexpr uint8_t kLoadAchievements = 4;

struct Visit {
  // World time of the latest entry, set by the entered hook below and read by the played command.
  double since = 0;
};

void OnVersion(Server& server, Connection& client, QelByteBuffer&) {
  server.Send(client, Opcode::VersionCheck, kVersion);
}

// The client sends a hash, so the stored password is hashed for the comparison. An unknown account
// and a wrong password get the same refusal, and the account is tied to the connection only after
// both checks.
void OnLogin(Server& server, Connection& client, QelByteBuffer& in) {
  constexpr uint8_t kRefused = 20;
  Account* account = server.FindAccount(in.Get<std::string>());
  if (!account || in.Get<std::string>() != QelPasswordHash::Hash(account->password))
    return server.Send(client, Opcode::GameServerLogin, kRefused);
  client.account = account;
  // Until somebody lives there, the choice can be made anew.
  const bool settled = std::ranges::any_of(account->heroes, [](const Hero& hero) { return !hero.Name.empty(); });
  server.Send(client, Opcode::GameServerLogin, settled ? account->nation : uint8_t{0});
}

// Anything but 1 or 2 leaves the account as it was and is answered with 0.
void OnNation(Server& server, Connection& client, QelByteBuffer& in) {
  const auto nation = in.Get<uint8_t>();
  const bool fits = nation == 1 || nation == 2;
  if (fits) AccountOf(client).nation = nation;
  server.Send(client, Opcode::NationSelect, uint8_t(fits ? nation : 0), uint8_t{0});
}

// The places are numbered from 1. The last one stays empty, since the hall has no seat for it.
bool Rearrange(Account& account, QelByteBuffer& in) {
  const auto places = in.Get<std::array<int8_t, Account::kPlaces>>();
  // Each number from 1 to 4 must occur once. That keeps the indexes below within 0 to 3 and
  // ensures that no character is lost or listed twice.
  if (!std::ranges::is_permutation(places, std::array<int8_t, 4>{1, 2, 3, 4})) return false;
  if (!account.At(size_t(places.back() - 1)).Name.empty()) return false;
  // The loop overwrites the order, so it has to read from a copy. Places 2, 1, 3, 4 turn an order
  // of 0, 1, 2, 3 into 1, 0, 2, 3.
  const auto before = account.order;
  for (size_t i = 0; i < places.size(); ++i) account.order[i] = before[size_t(places[i] - 1)];
  return true;
}

// Without a token the wanted order is not even read. The token is taken after the rearrangement
// has succeeded, so a refused one costs nothing.
void OnArrange(Server& server, Connection& client, QelByteBuffer& in) {
  enum : uint8_t { Refused, Arranged, NoToken = 3 };
  constexpr uint32_t kOrderToken = 800444000;
  Hero& hero = HeroOf(client);
  uint8_t result = NoToken;
  if (CountInBag(hero, kOrderToken) > 0) result = Rearrange(AccountOf(client), in) ? Arranged : Refused;
  if (result == Arranged) TakeFromBag(server.world, hero, kOrderToken, 1);
  server.Send(client, Opcode::AllCharacterInfoRequest, QelCharacterListOpcode::Arrange, result);
}

void OnNames(Server& server, Connection& client, QelByteBuffer&) {
  std::array<std::string, Account::kPlaces> names;
  for (size_t i = 0; i < names.size(); ++i) names[i] = AccountOf(client).At(i).Name;
  server.Send(client, Opcode::AllCharacterInfoRequest, QelCharacterListOpcode::Names, names);
}

void OnCharacters(Server& server, Connection& client, QelByteBuffer&) {
  server.LeaveWorld(client);  // it is back in the hall
  // The list has a fixed length, so places without a character are sent too.
  std::array<QelCharSelectInfo, Account::kPlaces> list;
  for (size_t i = 0; i < list.size(); ++i) list[i] = AccountOf(client).At(i).ForList();
  server.Send(client, Opcode::AllCharacterInfoRequest, QelCharacterListOpcode::List, uint8_t{0}, list);
}

void OnNewCharacter(Server& server, Connection& client, QelByteBuffer& in) {
  enum : uint8_t { Created, NoRoom, NameTaken = 3 };
  const auto wanted = in.Get<QelNewCharRequest>();
  // The index is checked first, since At must not be asked for a place beyond the last.
  const bool room = wanted.SlotIndex < Account::kPlaces && AccountOf(client).At(wanted.SlotIndex).Name.empty();
  // Lack of room is reported ahead of a bad name, and an empty name counts as taken.
  const uint8_t result = !room ? NoRoom : server.NameTaken(wanted.Name) || wanted.Name.empty() ? NameTaken : Created;
  if (result == Created) {
    Hero& hero = AccountOf(client).At(wanted.SlotIndex) = MakeHero(wanted, AccountOf(client).nation);
    // The zone has to be known before its home can be looked up, so the hero is placed after
    // MakeHero has filled it in.
    hero.PutAt(server.world.ZoneOf(hero).Home());
  }
  server.Send(client, Opcode::NewCharacter, result);
}

void OnSelect(Server& server, Connection& client, QelByteBuffer& in) {
  in.Skip(1);  // whether the character was chosen by hand
  // Read and dropped, to reach the character's name behind it.
  in.Get<std::string>();
  Hero* hero = AccountOf(client).Find(in.Get<std::string>());
  // The flag is read first in either case. If the server does not restore, the default result goes
  // out before the connection's hero is touched.
  if (in.Get<bool>() && !server.restores) return server.Send(client, Opcode::CharacterSelect, QelSelCharResult());
  server.LeaveWorld(client);
  client.hero = hero;
  // An unknown name gives 2. Otherwise the account's own setting decides, which OnNameChange sets
  // to 1. The block below uses the hero, so 2 must never count as Ok.
  QelSelCharResult answer{.Result = client.hero ? AccountOf(client).select : uint8_t{2}};
  if (answer.Ok()) {
    std::tie(answer.Zone, answer.Channel) = std::tie(client.hero->zone, client.hero->channel);
    std::tie(answer.X, answer.Y, answer.Z) = std::tie(client.hero->X, client.hero->Y, client.hero->Z);
  }
  server.Send(client, Opcode::CharacterSelect, answer);
}

// A name that has to go: the account may enter once it is changed.
void OnNameChange(Server& server, Connection& client, QelByteBuffer& in) {
  enum : uint8_t { Refused = 2, Renamed = 32 };
  Hero* hero = AccountOf(client).Find(in.Get<std::string>());
  const auto name = in.Get<std::string>();
  // The old name must belong to this account, and the new one must be neither empty nor in use.
  // Otherwise nothing changes.
  if (!hero || name.empty() || server.NameTaken(name)) return server.Send(client, Opcode::NameChange, Refused);
  server.Rename(*hero, name);
  AccountOf(client).select = 1;
  server.Send(client, Opcode::NameChange, Renamed, name);
}

// Free in the hall; in the game it takes a ribbon.
void OnHair(Server& server, Connection& client, QelByteBuffer& in) {
  enum : uint8_t { Changed, Refused };
  constexpr uint32_t kHairRibbon = 810340000;
  in.Skip(1);
  Hero* hero = AccountOf(client).Find(in.Get<std::string>());
  const auto looks = in.Get<std::array<uint8_t, 5>>();
  // A hero with a connection is in the game and pays with a ribbon. If it has none, the pointer is
  // cleared, and the steps below take that as a refusal.
  if (hero && hero->connection && !TakeFromBag(server.world, *hero, kHairRibbon, 1)) hero = nullptr;
  // The five bytes arrive as face, red, green, blue and hair; tuple_cat turns the array into a
  // tuple that can be assigned to the tied fields.
  if (hero) std::tie(hero->Face, hero->HairR, hero->HairG, hero->HairB, hero->Hair) = std::tuple_cat(looks);
  server.Send(client, Opcode::ChangeHair, hero ? Changed : Refused);
  if (hero && hero->connection) server.world.Reappear(*hero);
}

void OnSecondPassword(Server& server, Connection& client, QelByteBuffer& in) {
  enum : uint8_t { Right = 1, Wrong };
  in.Skip(1);
  server.Send(client, Opcode::ItemSeal, kCheckSecondPassword, uint8_t{0},
              uint8_t(in.Get<std::string>() == kSecondPassword ? Right : Wrong));
}

void OnServerIndex(Server& server, Connection& client, QelByteBuffer&) {
  server.Send(client, Opcode::ServerIndex, uint16_t{1});
}

// Phases other than 2 are merely echoed. In phase 2 the hero enters the world first, then its own
// record goes out ahead of the echo, and its arrival comes last.
void OnGameStart(Server& server, Connection& client, QelByteBuffer& in) {
  const auto phase = in.Get<uint8_t>();
  Hero& hero = HeroOf(client);
  if (phase != 2) return server.Send(client, Opcode::GameStart, phase);
  server.world.Enter(hero, client);
  // The cast picks the part of the hero that is the packet's record, so that alone becomes the
  // body.
  server.Send(client, Opcode::MyInfo, static_cast<const QelMyInfoPacket&>(hero));
  server.Send(client, Opcode::GameStart, phase);
  TellPremium(server.world, hero);
  server.world.Arrive(hero);
}

// Nobody has any.
void OnAchievements(Server& server, Connection& client, QelByteBuffer&) {
  server.Send(client, Opcode::Achieve, kLoadAchievements, std::array<uint32_t, 5>{});
}

void OnPing(Server& server, Connection& client, QelByteBuffer&) { server.Send(client, Opcode::PingPong); }

// ---- Commands

std::string SecondsPlayed(Server& server, Words) {
  Hero& hero = server.Subject();
  // The format rounds to whole seconds: 59.6 is shown as 60.
  return fmt::format("{:.0f}", server.world.Now() - hero.State<Visit>().since);
}

// Where a route names a sub-opcode, its handler begins reading behind it. The three requests about
// the character list share an opcode and are told apart that way.
const FeatureRegistration kEntry({
    .routes =
        {
            {Opcode::VersionCheck, OnVersion},
            {Opcode::Zarn, NoAnswer},
            {Opcode::GameServerLogin, OnLogin},
            {Opcode::NationSelect, OnNation},
            {Opcode::AllCharacterInfoRequest, QelCharacterListOpcode::List, OnCharacters},
            {Opcode::AllCharacterInfoRequest, QelCharacterListOpcode::Names, OnNames},
            {Opcode::AllCharacterInfoRequest, QelCharacterListOpcode::Arrange, OnArrange},
            {Opcode::NewCharacter, OnNewCharacter},
            {Opcode::CharacterSelect, OnSelect},
            {Opcode::NameChange, QelNameChangeOpcode::AtSelect, OnNameChange},
            {Opcode::ChangeHair, OnHair},
            {Opcode::ItemSeal, kCheckSecondPassword, OnSecondPassword},
            {Opcode::ServerIndex, OnServerIndex},
            {Opcode::GameStart, OnGameStart},
            {Opcode::Achieve, kLoadAchievements, OnAchievements},
            {Opcode::PingPong, OnPing},
        },
    .commands = {{"played", "", "for how many seconds it has been in the game", SecondsPlayed}},
    .entered = [](World& world, Hero& hero) { hero.State<Visit>().since = world.Now(); },
});

}  // namespace
