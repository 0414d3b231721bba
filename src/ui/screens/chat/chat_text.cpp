/*
 * Turns chat packets and bus lines into the strings the chat window shows, and reads the sender
 * back out of them. It keeps no state, but looks names up in the player's state, the world, the
 * NPC catalogue and the zone table. Kill notices are found by KillReader and rewritten by
 * ResolveKill, one after another, while ResolveKillIds copies the text between them. DisplayLine
 * and SenderOf share one separator, so a change to it must suit both. Text from players is escaped
 * before colour tags are put round it.
 */
#include "ui/screens/chat/chat_text.h"

#include "model/chat/msg_bus.h"
#include "model/texts/notice_colors.h"
#include "model/texts/zarn_tables.h"
#include "model/units/player_state.h"
#include "net/records/chat_packet.h"
#include "ui/core/kit/line_text.h"
#include "world/npc/npc_catalog.h"
#include "world/units/user_world.h"

namespace {

constexpr std::string_view kSays = " : ";
constexpr std::u32string_view kForeignGlyphs = U"ÞþÐðØøÆæßµ§¤¥£Ññ¿¡";
static_assert(kForeignGlyphs.size() == 18);

constexpr Color kVerbColor = Rgb(0xFFE566), kObjectColor = Rgb(0xFF5A3C), kDetailColor = Rgb(0xE4E4E4);

// Small ids may belong to a player: first the own one, then those in the world, then the NPC
// catalogue. An id above 32767 doesn't fit the 16 bits of a player's id and goes straight to the
// catalogue. Unreadable or negative ids give an empty name.
std::string ResolveActor(std::string_view raw) {
  const auto id = Parse<int32_t>(raw);
  if (!id || *id < 0) return "";
  if (*id <= INT16_MAX) {
    const auto& me = QelPlayerState::Current();
    if (*id == me.SocketId && !me.Name.empty()) return me.Name;
    const auto* world = QelUserWorld::Instance();
    if (std::string name = world ? world->NameOf(int16_t(*id)) : ""; !name.empty()) return name;
  }
  return QelNpcCatalog::TryGetNpcName(*id, 0);
}

std::string ResolveZoneLabel(std::string_view raw) {
  const int32_t id = Parse<int32_t>(raw).value_or(0);
  return id > 0 ? QelZarnTables::GetZoneName(id) : "";
}

// "### 12 killed by Orc in 21! ###". Anybody can say the like, so it is read in one pass: a matcher that tries each
// blank anew would take seconds for a line full of them.
struct Kill {
  // The views point into the text given to the reader and hold only as long as it does.
  std::string_view all, actor, killer, zone;
};

class KillReader {
 public:
  explicit KillReader(std::string_view text) : _rest(text) {}

  std::optional<Kill> Next() {
    for (size_t at; (at = _rest.find(kMark)) != _rest.npos;) {
      _rest.remove_prefix(at);
      const std::string_view from = _rest;
      Kill kill;
      if (!TakeHead(kill)) {
        // Goes on one character later, not behind the mark, because marks can overlap: in "#### 12
        // killed by" the first three signs fail, and the three from the second on fit.
        _rest = from.substr(1);
        continue;
      }
      if (!TakeKiller(kill)) return {};  // so no later one has an end either
      kill.all = from.substr(0, from.size() - _rest.size());
      return kill;
    }
    return {};
  }

 private:
  static constexpr std::string_view kMark = "###", kBlanks = " \t\n\v\f\r", kDigits = "0123456789";

  bool TakeHead(Kill& kill) {
    Take(kMark);
    TakeAny(kBlanks);
    kill.actor = TakeAny(kDigits);
    return !kill.actor.empty() && !TakeAny(kBlanks).empty() && Take("killed by") && !TakeAny(kBlanks).empty();
  }
  // The killer's name may contain blanks, so each blank is tried as its end. For "Orc Chief in 21!
  // ###" the name is first "Orc", but "Chief" doesn't begin a zone; at the next blank it is "Orc
  // Chief" and the rest fits.
  bool TakeKiller(Kill& kill) {
    const std::string_view from = _rest;
    for (size_t length; (length = _rest.find_first_of(kBlanks)) != _rest.npos;) {
      _rest.remove_prefix(length);
      kill.killer = from.substr(0, from.size() - _rest.size());
      TakeAny(kBlanks);
      const std::string_view word = _rest;
      if (TakeZone(kill)) return true;
      // A failed TakeZone may have consumed part of the text, so reading resumes at the word it
      // began with.
      _rest = word;
    }
    return false;
  }
  bool TakeZone(Kill& kill) {
    if (!Take("in") || TakeAny(kBlanks).empty()) return false;
    kill.zone = TakeAny(kDigits);
    if (kill.zone.empty()) return false;
    TakeAny(kBlanks);
    // The exclamation mark is optional, as the result isn't looked at.
    Take("!");
    TakeAny(kBlanks);
    return Take(kMark);
  }

  bool Take(std::string_view word) {
    if (!_rest.starts_with(word)) return false;
    _rest.remove_prefix(word.size());
    return true;
  }
  std::string_view TakeAny(std::string_view characters) {
    const auto taken = _rest.substr(0, _rest.find_first_not_of(characters));
    _rest.remove_prefix(taken.size());
    return taken;
  }

  std::string_view _rest;
};

std::string ResolveKill(const Kill& kill) {
  const std::string actor = ResolveActor(kill.actor);
  const std::string zone = ResolveZoneLabel(kill.zone);
  // With neither name known the notice stays as it was written. If one is known, the other keeps
  // its number.
  if (actor.empty() && zone.empty()) return std::string(kill.all);
  return fmt::format("### {} killed by {} in {}! ###", actor.empty() ? kill.actor : actor, kill.killer,
                     zone.empty() ? kill.zone : zone);
}

// Removes one matching pair: "<Tove>" and "[Tove]" give "Tove", while "<Tove]" stays. The size
// test also keeps front() and back() off an empty name.
std::string CleanNoticeName(std::string_view raw) {
  const std::string name = Trim(raw);
  const bool bracketed =
      name.size() > 1 && ((name.front() == '<' && name.back() == '>') || (name.front() == '[' && name.back() == ']'));
  return bracketed ? Trim(name.substr(1, name.size() - 2)) : name;
}

// Decides the wording of a death: a killer without a valid id, or with a blank in the name, is
// shown in ‹› and without coordinates.
bool IsNoticeObject(std::string_view name, int id) { return id < 1 || name.find(' ') != name.npos; }

Color NationColor(uint8_t nation) {
  if (nation == 1) return Rgb(0xFF5A3C);
  return nation == 2 ? Rgb(0x4DE8FF) : kWhite;
}

// Escaping comes first, so a name with angle brackets can't act as a tag while the colour's own
// tags still work.
std::string NoticeTok(std::string_view text, Color color) { return Coloured(Escaped(text), color); }

}  // namespace

std::string QelChatText::DisplayLine(const QelChatPacket& line) {
  // A packet that carries the same text in both fields shows it once.
  if (line.Sender.empty() || line.Sender == line.Message) return line.Message;
  return fmt::format("{}{}{}", line.Sender, kSays, line.Message);
}

bool QelChatText::IsNoticeChatType(uint8_t type) {
  using namespace QelChatType;
  static constexpr uint8_t kNotices[] = {Public, WarSystem, Permanent, Quest, NoticeAll, Notice, ClanNotice};
  return std::ranges::count(kNotices, type) > 0;
}

std::string QelChatText::ScrambleCrossNation(std::string_view message) {
  std::string scrambled;
  for (size_t index = 0; !message.empty(); ++index) {
    const char32_t letter = TakeChar(message);
    // The place in the text counts too, so equal letters differ: "a" is 97, and 97 * 31 = 3007
    // leaves 1 (þ) at index 0, while 3014 leaves 8 (ß) at index 1. Blanks stay, so the shape of
    // the sentence remains visible.
    AppendChar(scrambled, IsSpace(letter) ? letter : kForeignGlyphs[(letter * 31 + index * 7) % kForeignGlyphs.size()]);
  }
  return scrambled;
}

std::string QelChatText::ResolveKillIds(std::string_view line) {
  std::string resolved;
  KillReader reader(line);
  while (const auto kill = reader.Next()) {
    // Both iterators belong to the same text, since the reader's views point into it. Each round
    // copies what lies before the kill, then moves the line past it.
    resolved.append(line.begin(), kill->all.begin()) += ResolveKill(*kill);
    line = {kill->all.end(), line.end()};
  }
  return resolved.append(line);
}

std::string QelChatText::FormatDeathNotice(const QelChatPacket& death) {
  const std::string killer = CleanNoticeName(death.Sender);
  const std::string victim = CleanNoticeName(death.TargetName);
  if (killer.empty() && victim.empty()) return "";
  const std::string fallen = NoticeTok(victim, NationColor(death.TargetNation));
  if (IsNoticeObject(killer, death.SenderId))
    return fmt::format("{} {} {}", fallen, NoticeTok("has been defeated by", kVerbColor),
                       NoticeTok("‹" + killer + "›", kObjectColor));
  std::string line =
      fmt::format("{} {} {} {}", NoticeTok(killer, NationColor(death.Nation)), NoticeTok("defeated", kVerbColor),
                  fallen, NoticeTok(fmt::format("({}, {})", death.DeathX, death.DeathY), kDetailColor));
  if (const std::string assist = CleanNoticeName(death.Assist); !assist.empty())
    line += " " + NoticeTok(assist, kDetailColor);
  return line;
}

bool QelChatText::IsEventInfoSender(std::string_view name) {
  return EqualFold(name, "CollectionRace") || EqualFold(name, "Collection Race");
}

bool QelChatText::IsSlaveSender(std::string_view name) {
  // Wider than the merchant test: any name that begins with "Slave" counts, in whatever case, and
  // so does "[Slave]" anywhere in it.
  return ContainsFold(name, "[Slave]") || BeginsFold(name, "Slave");
}

bool QelChatText::IsSlaveMerchantLine(std::string_view text) { return BeginsFold(text, "Slave Merchant"); }

std::string QelChatText::SlaveMerchantBody(std::string_view text) {
  for (std::string_view prefix : {"Slave Merchant : ", "Slave Merchant:"})
    if (BeginsFold(text, prefix)) return Trim(text.substr(prefix.size()));
  // Text without the prefix comes back trimmed, so a body that was stripped before stays the same.
  return Trim(text);
}

std::string QelChatText::RichLine(const QelMsgBus::Line& line) {
  const auto [text, rich] = QelNoticeColors::Unwrap(line.Text);
  // Text that Unwrap reports as rich keeps its tags; other text is escaped and shows its angle
  // brackets as typed.
  return Coloured(rich ? std::string(text) : Escaped(text), line.Color);
}

std::string QelChatText::StripRich(std::string_view rich) {
  std::string plain;
  for (size_t open = rich.find('<'); open != rich.npos; open = rich.find('<')) {
    const size_t close = rich.find('>', open);
    // An opening bracket that is not closed is no tag, and the rest is kept as it stands.
    if (close == rich.npos) break;
    plain += rich.substr(0, open);
    rich.remove_prefix(close + 1);
  }
  return plain.append(rich);
}

// "<color=#FFFFFF>Tove : Hello</color>" gives "Tove". The first separator decides, so the message
// may contain another.
std::string QelChatText::SenderOf(std::string_view rich) {
  const std::string plain = StripRich(rich);
  const size_t end = plain.find(kSays);
  return end == plain.npos ? "" : Trim(plain.substr(0, end));
}

std::string QelChatText::ClampMeshLine(std::string_view rich) { return Left(rich, LineMeshCharBudget); }

// Drops whole characters from the front. One above 0xFFFF counts as two units, so the result can
// end up one unit under the limit.
std::string_view QelChatText::Tail(std::string_view text, int characters) {
  for (int surplus = Units(text) - characters; surplus > 0 && !text.empty();)
    surplus -= TakeChar(text) > 0xFFFF ? 2 : 1;
  return text;
}

// Walks back from the newest line and stops at the first that doesn't fit. Each costs one more for
// its line break: were the budget 10, lines of 4 units would cost 5 and the last two be taken. The
// newest is taken even if it fills the budget alone, and the reversed join restores the order.
std::string QelChatText::JoinLogsWithinBudget(const std::deque<std::string>& lines) {
  std::vector<std::string_view> taken;
  int total = 0;
  for (auto line = lines.rbegin(); line != lines.rend() && total < LogsMeshCharBudget; ++line) {
    const std::string_view shown = Tail(*line, LogsMeshCharBudget);
    const int cost = Units(shown) + 1;
    if (total > 0 && total + cost > LogsMeshCharBudget) break;
    taken.push_back(shown);
    total += cost;
  }
  return fmt::format("{}", fmt::join(taken.rbegin(), taken.rend(), "\n"));
}
