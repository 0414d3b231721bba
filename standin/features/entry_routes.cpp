// The game server's part before the world: account, nation, characters, and the start of the game.
#include "net/login/password_hash.h"
#include "net/records/genie_wire.h"
#include "net/records/skill_hotkey_message.h"
#include "net/wire/sub_opcodes.h"
#include "standin/server/server.h"
#include "standin/world/actions.h"

namespace {

constexpr uint16_t kVersion = 3001;
constexpr std::string_view kSecondPassword = "12345678";

// OnLogin sets client.account once the password fits. Until then this throws, so a handler that
// needs the account stops here and sends no answer.
Account& AccountOf(Connection& client) {
  if (!client.account) throw std::runtime_error("a client asks before its login");
  return *client.account;
}
// OnSelect sets client.hero, and sets it to null when no character has the wanted name. After such
// a failed choice, the game start, the hotkeys and the genie all end here.
Hero& HeroOf(Connection& client) {
  if (!client.hero) throw std::runtime_error("a client asks without a character");
  return *client.hero;
}

void Nothing(Server&, Connection&, QelByteBuffer&) {}

void OnVersion(Server& server, Connection& client, QelByteBuffer&) {
  server.Send(client, Opcode::VersionCheck, kVersion);
}

void OnLogin(Server& server, Connection& client, QelByteBuffer& in) {
  constexpr uint8_t kRefused = 20;
  Account* account = server.FindAccount(in.Get<std::string>());
  // The client sends a hash, so the stored password is hashed before the two are compared. For an
  // unknown account the second string stays unread, as the left side already decides.
  if (!account || in.Get<std::string>() != QelPasswordHash::Hash(account->password))
    return server.Send(client, Opcode::GameServerLogin, kRefused);
  client.account = account;
  // The nation doubles as the sign of success, so it must never be 20, which means refused.
  // OnNation stores only 1 or 2.
  server.Send(client, Opcode::GameServerLogin, account->nation);
}

void OnNation(Server& server, Connection& client, QelByteBuffer& in) {
  const auto nation = in.Get<uint8_t>();
  const bool fits = nation == 1 || nation == 2;
  // A number other than 1 or 2 leaves the nation as it was, and the answer then carries 0 in its
  // place.
  if (fits) AccountOf(client).nation = nation;
  server.Send(client, Opcode::NationSelect, uint8_t(fits ? nation : 0), uint8_t{0});
}

// Each entry tells which old position moves to this one. With the order {1, 0, 2, 3} and the
// places {2, 0, 1, 3}, the new order is {2, 1, 0, 3}.
bool Rearrange(Account& account, QelByteBuffer& in) {
  const auto places = in.Get<std::array<int8_t, Account::kPlaces>>();
  // A permutation names each of 0 to 3 exactly once. That keeps the index below in range, and no
  // character is lost or shown twice.
  if (!std::ranges::is_permutation(places, std::array<int8_t, 4>{0, 1, 2, 3})) return false;
  // The copy is needed because the loop writes over what it reads. Without it, the example above
  // would put 2 in both of the first positions.
  const auto before = account.order;
  for (size_t i = 0; i < places.size(); ++i) account.order[i] = before[places[i]];
  return true;
}

void OnCharacters(Server& server, Connection& client, QelByteBuffer& in) {
  enum : uint8_t { List = 1, Names = 3, Arrange };
  const auto sub = in.Get<uint8_t>();
  Account& account = AccountOf(client);
  if (sub == Arrange) return server.Send(client, Opcode::AllCharacterInfoRequest, sub, Rearrange(account, in));
  std::array<std::string, Account::kPlaces> names;
  std::array<QelCharSelectInfo, Account::kPlaces> list;
  // One pass fills both answers: the row goes into the list, and its name is copied from there. An
  // empty place gives an empty name, which OnNewCharacter takes as free.
  for (size_t i = 0; i < list.size(); ++i) names[i] = (list[i] = account.At(i).ForList()).Name;
  if (sub == Names) server.Send(client, Opcode::AllCharacterInfoRequest, sub, names);
  // A request for the names has its answer by now and ends here. Only the full list takes the
  // character out of the world.
  if (sub != List) return;
  server.LeaveWorld(client);  // it is back in the hall
  server.Send(client, Opcode::AllCharacterInfoRequest, sub, uint8_t{0}, list);
}

void OnNewCharacter(Server& server, Connection& client, QelByteBuffer& in) {
  enum : uint8_t { Created, NoRoom, NameTaken = 3 };
  const auto wanted = in.Get<QelNewCharRequest>();
  // The range is tested first, so At is never asked for a place beyond the last one. AccountOf
  // isn't reached either for such a place.
  const bool room = wanted.SlotIndex < Account::kPlaces && AccountOf(client).At(wanted.SlotIndex).Name.empty();
  // No room goes before a bad name. An empty name is refused as if taken, because a character
  // without a name would leave its place looking free.
  const uint8_t result = !room ? NoRoom : server.NameTaken(wanted.Name) || wanted.Name.empty() ? NameTaken : Created;
  if (result == Created) {
    // This is a reference to the character in the account, not to the temporary, so PutAt below
    // changes the stored one. The nation comes from the account and not from the request.
    Hero& hero = AccountOf(client).At(wanted.SlotIndex) = MakeHero(wanted, AccountOf(client).nation);
    hero.PutAt(server.world.ZoneOf(hero).Home());
  }
  server.Send(client, Opcode::NewCharacter, result);
}

void OnSelect(Server& server, Connection& client, QelByteBuffer& in) {
  in.Skip(1);  // whether the character was chosen by hand
  // Read only to move on to the name of the character, which is the next string.
  in.Get<std::string>();
  Hero* hero = AccountOf(client).Find(in.Get<std::string>());
  // This answer goes out before anything changes, so the client keeps the character it had.
  if (in.Get<bool>() && !server.restores) return server.Send(client, Opcode::CharacterSelect, QelSelCharResult());
  // This has to come before the next line, while client.hero still is the character that was
  // played until now.
  server.LeaveWorld(client);
  client.hero = hero;
  // A name that isn't found gives 2. Otherwise the account's own select value decides, which
  // OnNameChange sets to 1.
  QelSelCharResult answer{.Result = client.hero ? AccountOf(client).select : uint8_t{2}};
  if (answer.Ok()) {
    // Zone and position are filled in only for a choice that succeeds; otherwise they keep their
    // defaults.
    std::tie(answer.Zone, answer.Channel) = std::tie(client.hero->zone, client.hero->channel);
    std::tie(answer.X, answer.Y, answer.Z) = std::tie(client.hero->X, client.hero->Y, client.hero->Z);
  }
  server.Send(client, Opcode::CharacterSelect, answer);
}

// A name that has to go: the account may enter once it is changed.
void OnNameChange(Server& server, Connection& client, QelByteBuffer& in) {
  // AtSelect and Refused share the number 2 without a conflict: the first is read from the
  // request, the second is written into the answer.
  enum : uint8_t { AtSelect = 2, Refused = 2, Renamed = 32 };
  if (in.Get<uint8_t>() != AtSelect) return;
  Hero* hero = AccountOf(client).Find(in.Get<std::string>());
  const auto name = in.Get<std::string>();
  // The old name must belong to this account, and the new one must be neither empty nor in use.
  // Nothing is changed before all of that holds.
  if (!hero || name.empty() || server.NameTaken(name)) return server.Send(client, Opcode::NameChange, Refused);
  hero->Name = name;
  // From now on OnSelect answers with 1 for a character of this account.
  AccountOf(client).select = 1;
  server.Send(client, Opcode::NameChange, Renamed, name);
}

void OnHair(Server& server, Connection& client, QelByteBuffer& in) {
  enum : uint8_t { Changed, Refused };
  in.Skip(1);
  Hero* hero = AccountOf(client).Find(in.Get<std::string>());
  const auto looks = in.Get<std::array<uint8_t, 5>>();
  // The five bytes go in this order: face, red, green, blue, hair. The call of tuple_cat makes a
  // tuple of the array, which the tie can be assigned from.
  if (hero) std::tie(hero->Face, hero->HairR, hero->HairG, hero->HairB, hero->Hair) = std::tuple_cat(looks);
  server.Send(client, Opcode::ChangeHair, hero ? Changed : Refused);
}

// The settings that a client may keep on the server, for its account or its character: none.
void OnClientData(Server& server, Connection& client, QelByteBuffer& in) {
  constexpr uint8_t kLoad = 1;
  // The second byte is sent back as it came, followed by 4000 zero bytes. A request of another
  // kind is neither stored nor answered.
  if (in.Get<uint8_t>() == kLoad)
    server.Send(client, Opcode::ClientData, kLoad, in.Get<uint8_t>(), std::array<uint8_t, 4000>{});
}

void OnSecondPassword(Server& server, Connection& client, QelByteBuffer& in) {
  enum : uint8_t { Check = 5, Right = 1, Wrong };
  // Only the check is answered; other requests of this opcode end here in silence.
  if (in.Get<uint8_t>() != Check) return;
  in.Skip(1);
  server.Send(client, Opcode::ItemSeal, Check, uint8_t{0},
              uint8_t(in.Get<std::string>() == kSecondPassword ? Right : Wrong));
}

void OnServerIndex(Server& server, Connection& client, QelByteBuffer&) {
  server.Send(client, Opcode::ServerIndex, uint16_t{1});
}

void OnGameStart(Server& server, Connection& client, QelByteBuffer& in) {
  const auto phase = in.Get<uint8_t>();
  Hero& hero = HeroOf(client);
  // Another phase is just echoed, and the character stays out of the world. Phase 2 does the real
  // work below.
  if (phase != 2) return server.Send(client, Opcode::GameStart, phase);
  server.world.Enter(hero, client);
  // The cast hands over just the record of the character, without what the server keeps beside it.
  // It goes out before the echoed phase.
  server.Send(client, Opcode::MyInfo, static_cast<const QelMyInfoPacket&>(hero));
  server.Send(client, Opcode::GameStart, phase);
  TellPremium(server.world, hero);
  server.world.Arrive(hero);
}

void OnPing(Server& server, Connection& client, QelByteBuffer&) { server.Send(client, Opcode::PingPong); }

// What a client saves for its character, and asks for again at the next start.
std::vector<uint8_t> Rest(QelByteBuffer& in) {
  // Takes what is left after the bytes already read, so the sub-opcode isn't part of what is
  // saved. The vector owns its copy and outlives the message.
  const auto bytes = in.GetBytes(in.Remaining());
  return {bytes.begin(), bytes.end()};
}
// Saved bytes are stored and returned without a look inside. A save gets no answer, and a load
// gets the last save.
void OnHotkeys(Server& server, Connection& client, QelByteBuffer& in) {
  const auto sub = in.Get<uint8_t>();
  auto& saved = HeroOf(client).hotkeys;
  if (sub == QelSkillHotkeyOpcode::Save) saved = Rest(in);
  if (sub == QelSkillHotkeyOpcode::SkillSoul) server.Send(client, Opcode::SkillHotkey, sub, uint16_t{0});
  if (sub != QelSkillHotkeyOpcode::Load) return;
  QelPacket answer(Opcode::SkillHotkey, sub);
  // Runs only while nothing was saved: the client then gets one empty block for each type, from 0
  // to WireTypeCount - 1. After a save the loop is skipped, and the saved bytes take its place.
  for (uint8_t type = 0; saved.empty() && type < QelHotkeyDataType::WireTypeCount; ++type)
    answer.Body.Put(QelHotkeyBlock{type, {}});
  answer.Body.Append(saved);
  client.Send(std::move(answer), server.lines);
}
void OnGenie(Server& server, Connection& client, QelByteBuffer& in) {
  if (in.Get<uint8_t>() != QelGenieOpcode::InfoRequest) return;
  const auto sub = in.Get<uint8_t>();
  auto& saved = HeroOf(client).genie;
  if (sub == QelGenieOpcode::SaveOptions) saved = Rest(in);
  if (sub != QelGenieOpcode::LoadOptions) return;
  QelPacket answer(Opcode::Zever, QelGenieOpcode::InfoRequest, QelGenieOpcode::LoadOptions);
  // Before the first save a default record fills the answer, and the append below adds nothing.
  if (saved.empty()) answer.Body.Put(QelGenieWire());
  answer.Body.Append(saved);
  client.Send(std::move(answer), server.lines);
}

// What a new player has: nothing yet.
void OnLetter(Server& server, Connection& client, QelByteBuffer& in) {
  constexpr uint8_t kNotification = 1;
  if (in.Get<uint8_t>() == kNotification) server.Send(client, Opcode::Letter, kNotification, false, "");
}
void OnFriends(Server& server, Connection& client, QelByteBuffer& in) {
  if (in.Get<uint8_t>() == QelFriendOpcode::Request)
    server.Send(client, Opcode::FriendInfo, QelFriendOpcode::Request, uint16_t{0});
}
void OnClan(Server& server, Connection& client, QelByteBuffer& in) {
  if (in.Get<uint8_t>() == QelTovriksOpcode::Top10) server.Send(client, Opcode::Tovriks, QelTovriksOpcode::Top10);
}
void OnAchievements(Server& server, Connection& client, QelByteBuffer& in) {
  constexpr uint8_t kLoad = 4;
  if (in.Get<uint8_t>() == kLoad) server.Send(client, Opcode::Achieve, kLoad, std::array<uint32_t, 5>{});
}

constexpr Route kRoutes[] = {
    {Opcode::VersionCheck, OnVersion},
    {Opcode::Zarn, Nothing},  // what the computer is made of
    {Opcode::GameServerLogin, OnLogin},
    {Opcode::NationSelect, OnNation},
    {Opcode::AllCharacterInfoRequest, OnCharacters},
    {Opcode::ClientData, OnClientData},
    {Opcode::NewCharacter, OnNewCharacter},
    {Opcode::CharacterSelect, OnSelect},
    {Opcode::NameChange, OnNameChange},
    {Opcode::ChangeHair, OnHair},
    {Opcode::ItemSeal, OnSecondPassword},
    {Opcode::ServerIndex, OnServerIndex},
    {Opcode::GameStart, OnGameStart},
    {Opcode::PingPong, OnPing},
    {Opcode::SkillHotkey, OnHotkeys},
    {Opcode::Zever, OnGenie},
    {Opcode::Letter, OnLetter},
    {Opcode::FriendInfo, OnFriends},
    {Opcode::Tovriks, OnClan},
    {Opcode::Achieve, OnAchievements},
};

}  // namespace

// The table has static storage, so the span stays valid for as long as the program runs.
std::span<const Route> EntryRoutes() { return kRoutes; }
