// Friends. A friendship begins with a request that the other accepts; each of the two ends it for himself.
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"
#include "standin/world/fellows.h"

namespace {

namespace Sub = QelFriendOpcode;

constexpr size_t kMostFriends = 24;
enum Result : uint8_t { Done, Failed, ListFull };
enum Status : uint8_t { Offline, Online, InParty = 3 };

// Friends are kept by name, so they stay listed while they are offline, and a new name has to be
// carried into every list. Only one request can wait at a time.
struct Friends {
  std::vector<std::string> names;
  Hero* asker = nullptr;  // whose request waits for an answer
};

std::vector<std::string>& NamesOf(Hero& hero) { return hero.State<Friends>().names; }

void PutEntry(World& world, QelPacket& message, const std::string& name) {
  Hero* there = FindOnline(world, name);
  // Somebody who isn't found online gets status 0 and the socket -1. Being in a party goes before
  // merely being online.
  const uint8_t status = !there ? Offline : there->State<PartySeat>().members ? InParty : Online;
  message.Body.Put(name, there ? there->SocketId : int16_t{-1}, uint32_t{0}, status);
}

QelPacket ListFor(World& world, Hero& hero, uint8_t sub) {
  const auto& names = NamesOf(hero);
  // The count goes first and must match the entries that follow, of which PutEntry writes one for
  // each name.
  QelPacket list(Opcode::FriendInfo, sub, uint16_t(names.size()));
  for (const std::string& name : names) PutEntry(world, list, name);
  return list;
}

// The client asks before its character is in the world.
template <uint8_t sub>
void OnList(Server& server, Connection& client, QelByteBuffer&) {
  client.Send(ListFor(server.world, HeroOf(client), sub), server.faults);
}

void KeepFriends(Server& server, Hero& hero, const std::string& before) {
  // Goes through the accounts and not the heroes in the world, so that those who are away get the
  // new name too. It is replaced in place, and the order of the list stays.
  for (Account& account : server.accounts)
    for (Hero& other : account.heroes)
      if (const auto name = std::ranges::find(NamesOf(other), before); name != NamesOf(other).end()) {
        *name = hero.Name;
        server.world.Tell(other, ListFor(server.world, other, Sub::Request));
      }
}

void TellAdded(World& world, Hero& hero, Result result, const std::string& name = "") {
  QelPacket answer(Opcode::FriendInfo, Sub::Add, uint8_t(result));
  // Only a success carries the entry of the friend; the other results end after their code.
  if (result == Done) PutEntry(world, answer, name);
  world.Tell(hero, answer);
}

void Add(World& world, Hero& hero, const std::string& name) {
  auto& names = NamesOf(hero);
  // Somebody who is listed already is passed over without a message. This happens when only one of
  // the two had ended the friendship.
  if (std::ranges::count(names, name)) return;
  // With 24 names the next one is refused. Each side is tested by itself, so one list may take the
  // friend while the other is full.
  if (names.size() == kMostFriends) return TellAdded(world, hero, ListFull);
  names.push_back(name);
  TellAdded(world, hero, Done, name);
}

void Answer(World& world, Hero& asker, Hero& asked, bool accepts) {
  // Only the asker hears of a refusal.
  if (!accepts) return TellAdded(world, asker, Failed);
  Add(world, asker, asked.Name);
  Add(world, asked, asker.Name);
}

void Ask(World& world, Hero& asker, Hero& asked) {
  // A bot has no client that could answer, so its answer is given at once.
  if (!asked.connection) return Answer(world, asker, asked, IsSociable(asked));
  // A later request takes the place of one that still waits.
  asked.State<Friends>().asker = &asker;
  world.Tell(asked, QelPacket(Opcode::FriendInfo, Sub::AddRequest, uint8_t{Done}, asker.Name));
}

void OnRequest(World& world, Hero& hero, QelByteBuffer& in) {
  Hero* asked = FindOnline(world, in.Get<std::string>());
  // Fails for somebody offline, the hero itself, the other nation or a friend already listed. Only
  // the list of the asker is looked at.
  if (!asked || asked == &hero || asked->Nation != hero.Nation || std::ranges::count(NamesOf(hero), asked->Name))
    return TellAdded(world, hero, Failed);
  Ask(world, hero, *asked);
}

void OnAnswer(World& world, Hero& hero, QelByteBuffer& in) {
  const bool accepts = in.Get<bool>();
  // The exchange takes the request away with the answer, so a second answer, or one without a
  // request, does nothing.
  if (Hero* asker = std::exchange(hero.State<Friends>().asker, nullptr)) Answer(world, *asker, hero, accepts);
}

void OnRemove(World& world, Hero& hero, QelByteBuffer& in) {
  const auto name = in.Get<std::string>();
  // Only the hero's own list changes; the other keeps its entry until it removes it too.
  const uint8_t result = std::erase(NamesOf(hero), name) ? Done : Failed;
  world.Tell(hero, QelPacket(Opcode::FriendInfo, Sub::Remove, result, name));
}

void Announce(World& world, Hero& hero) {
  // Those who are told are the ones with this hero on their list, whether or not it has them on
  // its own.
  for (Hero* other : world.Heroes())
    if (std::ranges::count(NamesOf(*other), hero.Name))
      world.Tell(*other, QelPacket(Opcode::FriendInfo, Sub::LoginNotice, hero.Name));
}

void ForgetRequest(World&, Hero& hero) { hero.State<Friends>().asker = nullptr; }

// ---- Commands

void AskByBot(World& world, Hero& hero, Words words) { Ask(world, SociableBot(world, words[1]), hero); }
// The first word is the command itself, so the names begin at the second. Without names the list
// becomes empty.
void SetFriends(World&, Hero& hero, Words words) { NamesOf(hero).assign(words.begin() + 1, words.end()); }

// OnList stands here twice, since each answer must carry the sub that was asked for.
const FeatureRegistration kFriends({
    .routes =
        {
            {Opcode::FriendInfo, Sub::Request, OnList<Sub::Request>},
            {Opcode::FriendInfo, Sub::Report, OnList<Sub::Report>},
            {Opcode::FriendInfo, Sub::AddRequest, OnRequest},
            {Opcode::FriendInfo, Sub::AddRequestAnswer, OnAnswer},
            {Opcode::FriendInfo, Sub::Remove, OnRemove},
        },
    .commands =
        {
            {"friend-request", "BOT", "this bot wants to be its friend", AskByBot},
            {"friends", "[NAME...]", "its whole list, which its client learns when it asks", SetFriends},
        },
    .entered = Announce,
    .left = ForgetRequest,
    .renamed = KeepFriends,
});

}  // namespace
