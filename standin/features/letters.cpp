// Letters, some with an item or coins. Those that were read, or whose item was taken, lie in the history.
#include "net/records/letter_message.h"
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"
#include "standin/world/bag.h"

namespace {

constexpr uint8_t kNew = 1, kDone = 2;
constexpr int8_t kSuccess = 1, kRefused = -1, kFull = 3;
constexpr int32_t kPostage = 1000;
constexpr size_t kMostLetters = 50;
constexpr uint32_t kToday = 20260914;
constexpr int16_t kDaysKept = 30;

struct Mailbox {
  std::vector<QelLetterMail> letters;  // the newest first
};

uint32_t lastLetter = 0;

std::vector<QelLetterMail>& LettersOf(Hero& hero) { return hero.State<Mailbox>().letters; }

QelLetterMail* Find(Hero& hero, uint32_t id) {
  auto found = std::ranges::find(LettersOf(hero), id, &QelLetterMail::Id);
  return found == LettersOf(hero).end() ? nullptr : &*found;
}

void Tell(World& world, const Hero& hero, const QelLetterMessage& message) {
  world.Tell(hero, QelPacket(Opcode::Letter, message));
}

bool Deliver(World& world, Hero& to, QelLetterMail letter) {
  if (LettersOf(to).size() >= kMostLetters) return false;
  letter.Id = ++lastLetter;
  letter.Status = kNew;
  letter.SendTime = kToday;
  letter.RemainingDay = kDaysKept;
  LettersOf(to).insert(LettersOf(to).begin(), letter);
  Tell(world, to, {.Kind = QelLetterKind::Notice, .HasMail = true, .Sender = letter.Sender});
  return true;
}

void OnAskForNews(Server& server, Connection& client, QelByteBuffer&) {
  const bool any = std::ranges::count(LettersOf(HeroOf(client)), kNew, &QelLetterMail::Status) > 0;
  server.Send(client, Opcode::Letter, QelLetterMessage{.Kind = QelLetterKind::Notice, .HasMail = any});
}

// Nobody writes to an account here.
template <QelLetterKind kKind, uint8_t kStatus>
void OnList(World& world, Hero& hero, QelByteBuffer& in) {
  const bool ofAccount = in.Get<bool>();
  QelLetterMessage list{.Kind = kKind, .Result = kSuccess};
  for (const QelLetterMail& letter : LettersOf(hero))
    if (!ofAccount && letter.Status == kStatus) list.Mails.push_back(letter);
  Tell(world, hero, list);
  if (LettersOf(hero).size() >= kMostLetters) Tell(world, hero, {.Kind = kKind, .Result = kFull});
}

void OnRead(World& world, Hero& hero, QelByteBuffer& in) {
  QelLetterMail* letter = Find(hero, in.Get<uint32_t>());
  if (!letter) return Tell(world, hero, {.Kind = QelLetterKind::Read, .Result = kRefused});
  if (!letter->HasItem()) letter->Status = kDone;
  Tell(world, hero, {.Kind = QelLetterKind::Read, .Result = kSuccess, .LetterId = letter->Id, .Body = letter->Message});
}

bool HandOver(World& world, Hero& hero, const QelLetterMail& letter) {
  const Pieces pieces{letter.ItemId, letter.Count};
  return HasRoomFor(hero, {&pieces, 1}) && Give(world, hero, pieces.itemId, pieces.count);
}

void OnTakeItem(World& world, Hero& hero, QelByteBuffer& in) {
  QelLetterMail* letter = Find(hero, in.Get<uint32_t>());
  const bool taken = letter && letter->HasItem() && letter->Status == kNew && HandOver(world, hero, *letter);
  if (taken) letter->Status = kDone;
  Tell(world, hero, {.Kind = QelLetterKind::GetItem, .Result = taken ? kSuccess : kRefused});
}

void OnSend(Server& server, Connection& client, QelByteBuffer& in) {
  Hero& hero = HeroOf(client);
  Hero* to = server.FindHero(in.Get<std::string>());
  QelLetterMail letter{.Subject = in.Get<std::string>(), .Sender = hero.Name};
  in.Get<uint8_t>();
  letter.Message = in.Get<std::string>();
  const bool sent = to && int64_t(hero.Gold) >= kPostage && Deliver(server.world, *to, letter);
  if (sent) SetGold(server.world, hero, int32_t(hero.Gold) - kPostage);
  Tell(server.world, hero, {.Kind = QelLetterKind::Send, .Result = sent ? kSuccess : kRefused});
}

void OnDelete(World& world, Hero& hero, QelByteBuffer& in) {
  std::vector<uint32_t> ids(in.Get<uint8_t>());
  for (uint32_t& id : ids) id = in.Get<uint32_t>();
  std::erase_if(ids, [&](uint32_t id) { return !Find(hero, id); });
  std::erase_if(LettersOf(hero), [&](const QelLetterMail& letter) { return std::ranges::count(ids, letter.Id) > 0; });
  Tell(world, hero, {.Kind = QelLetterKind::Delete, .Deleted = ids});
}

void Post(World& world, Hero& hero, Words words) {
  QelLetterMail letter{.Subject = "News from the harbour",
                       .Sender = "Tove",
                       .Message = "The toads are back in the south field. Come and help us when you can."};
  if (words.size() > 1) {
    letter.Type = QelLetterMailType::Item;
    letter.ItemId = Number<uint32_t>(words[1]);
    letter.Count = words.size() > 2 ? Number<int32_t>(words[2]) : 1;
    letter.Subject = "With thanks";
    letter.Sender = "Captain Ysolt";
    letter.Message = "The watch has not forgotten your help. Take this, you have earned it.";
  }
  if (!Deliver(world, hero, letter)) throw std::runtime_error("its mailbox is full");
}

const FeatureRegistration kLetters({
    .routes =
        {
            {Opcode::Letter, QelLetterOpcode::Notification, OnAskForNews},
            {Opcode::Letter, QelLetterOpcode::List, OnList<QelLetterKind::List, kNew>},
            {Opcode::Letter, QelLetterOpcode::History, OnList<QelLetterKind::History, kDone>},
            {Opcode::Letter, QelLetterOpcode::Read, OnRead},
            {Opcode::Letter, QelLetterOpcode::GetItem, OnTakeItem},
            {Opcode::Letter, QelLetterOpcode::SendNew, OnSend},
            {Opcode::Letter, QelLetterOpcode::Delete, OnDelete},
        },
    .commands = {{"letter", "[ITEM] [COUNT]", "it gets one; the item 900000000 is coins", Post}},
});

}  // namespace
