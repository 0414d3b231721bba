/*
 * Turns notices, shouts and jackpots from the server into chat lines, notice lines and message
 * boxes. Notice sorts by kind; a resource notice carries only a text id and typed arguments, which
 * are read, put into words from the tables and then shown where the resolved paint or the table
 * row directs. Pieces of a kill message gather in _killParts and go out as one line before the
 * next notice of another sort. Upgrades can arrive by notice and by shout, so both paths ask
 * ClaimUpgradeLine before they show anything.
 */
#include "data/game_database.h"
#include "data/game_database_loader.h"
#include "data/rows/achievement_rows.h"
#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "kit/engine.h"
#include "kit/guarded.h"
#include "model/chat/msg_bus.h"
#include "model/texts/notice_colors.h"
#include "model/texts/notice_table.h"
#include "model/texts/zarn_tables.h"
#include "model/trade/own_stall.h"
#include "model/units/class_names.h"
#include "model/units/npc_names.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "net/game_client/message_family.h"
#include "net/records/chat_packet.h"
#include "net/records/ingress_state.h"
#include "net/wire/one_line.h"
#include "ui/core/kit/line_text.h"

namespace {

constexpr int32_t kKillFragment = 44042, kUpgraded = 30555, kUpgradeFailed = 30556;

// A single '<' is enough to treat a text as markup, which is why ReadArgument escapes the texts it
// is given.
bool HasMarkup(std::string_view text) { return text.find('<') != text.npos; }

std::string Joined(const std::string& title, std::string_view separator, const std::string& text) {
  // Without a title the separator goes too: "Event" and "starts" with ": " give "Event: starts",
  // an empty title just "starts".
  return title.empty() ? text : fmt::format("{}{}{}", title, separator, text);
}

// What a notice tells of, ready to be put into its words.
struct Arguments {
  std::vector<std::string> texts;
  std::string name;     // the first text
  uint32_t itemId = 0;  // the first item
};

std::string RaceName(uint16_t id) {
  const CGameDatabase* db = QelGameDatabaseLoader::Db();
  const auto* race = db ? db->m_arCollectionRaceArray.Find(id) : nullptr;
  // Empty while the database is not loaded or has no such row; OrNumber then shows the id instead.
  return race ? race->strQuestName : "";
}

template <class T>
std::string Number(QelByteBuffer& body) {
  return ToText(body.Get<T>(), "N0");
}
std::string OrNumber(const std::string& name, int number) { return name.empty() ? std::to_string(number) : name; }

// Reads one argument and returns it as text. None means an unknown type: its length is unknown as
// well, so the caller cannot go on to the arguments behind it.
std::optional<std::string> ReadArgument(uint8_t type, QelByteBuffer& body, Arguments& args) {
  switch (type) {
    case 1: return body.Get<bool>() ? "true" : "false";
    case 2: return Number<uint8_t>(body);
    case 3: return Number<uint16_t>(body);
    case 4: return Number<uint32_t>(body);
    case 5: return Number<uint64_t>(body);
    case 6: return Number<int8_t>(body);
    case 7: return Number<int16_t>(body);
    case 8: return Number<int32_t>(body);
    case 9: return Number<int64_t>(body);
    case 10: return ToText(body.Get<float>(), "0.##");
    case 11: return ToText(body.Get<double>(), "0.##");
    case 12: {
      const std::string text = Escaped(body.Get<std::string>());  // players choose their names
      // The first text that is not empty is kept as the name by which ClaimUpgradeLine tells
      // upgrades apart.
      if (args.name.empty()) args.name = text;
      return text;
    }
    case 13: {
      const auto zone = body.Get<uint8_t>();
      return OrNumber(QelZarnTables::GetZoneName(zone), zone);
    }
    case 14: {
      const auto npc = body.Get<uint16_t>();
      return OrNumber(QelNpcName(npc), npc);
    }
    case 15: {
      const auto nation = body.Get<uint8_t>();
      return OrNumber(nation == 1 ? "Rizad" : nation == 2 ? "Va Revad" : "", nation);
    }
    case 16: {
      const auto race = body.Get<uint16_t>();
      return OrNumber(RaceName(race), race);
    }
    case 17: {
      const auto item = body.Get<uint32_t>();
      // The first item that is not 0 is kept, to pick the colour of the line.
      if (args.itemId == 0) args.itemId = item;
      return QelNoticeColors::ItemName(item);
    }
    case 18: {
      const auto classId = body.Get<uint8_t>();
      return OrNumber(QelClassName(classId), classId);
    }
  }
  return std::nullopt;
}

std::string InWords(int32_t textId, const std::vector<std::string>& args) {
  // Kill fragments, and ids without a template in the notice table, are tried in the other tables
  // first. If those give nothing, the notice table has the last word.
  if (QelNoticeColors::IsKillFragment(textId) || !QelNoticeTable::TryTemplate(textId))
    if (std::string text = QelZarnTables::Format(textId, args); !text.empty()) return text;
  return QelNoticeTable::Format(textId, args);
}

void Post(const QelGameEvents& events, const std::string& text, const QelNoticeColors::Paint& paint) {
  if (text.empty() || QelNoticeTable::IsChatSuppressed(text)) return;
  // Notice lines get the text as it is; only the chat gets it converted to rich text.
  if (paint.Top) events.OnNoticeLines({text});
  if (paint.ChatType == 0) return;
  const bool markup = HasMarkup(text);
  QelMsgBus::PostChat(markup ? QelZarnTables::ToRichText(text) : text, paint.Tint, paint.ChatType,
                      paint.Rich || markup);
}

std::string Winner(int16_t socketId) {
  // The own id is checked first, so the name lookup is needed only for others. The lookup is a
  // hook that may not be set; without it or without a name the winner is "A player".
  if (socketId == QelPlayerState::Current().SocketId) return "You";
  const std::string name = QelTargetable::nameOfPlayer ? QelTargetable::nameOfPlayer(socketId) : "";
  return name.empty() ? "A player" : name;
}

struct UpgradeShout {
  bool done = false;
  std::string name;
  uint32_t itemId = 0, color = 0;
};

// None for a shout of another kind, which may begin with the same bytes.
std::optional<UpgradeShout> ReadUpgradeShout(QelByteBuffer body) {
  constexpr int kLongestName = 21;
  constexpr uint32_t kFirstItem = 100000000;
  // 13 bytes is the message with an empty name: 2 for the mark, 1 for the outcome, 2 for the name
  // length, and 4 each for item and colour.
  if (!body.Has(13) || body.Get<uint16_t>() != 0x0502) return std::nullopt;
  UpgradeShout shout{.done = body.Get<uint8_t>() != 0};
  // The name length must account for the rest exactly: 2 bytes of length, the name and 8 bytes
  // behind it. A name of 6 bytes needs 16 remaining. This is what tells an upgrade from another
  // shout with the same beginning.
  if (body.CloneForPeek().Get<uint16_t>() + size_t{10} != body.Remaining()) return std::nullopt;
  body.Fields(shout.name, shout.itemId, shout.color);
  // The length can fit by chance, so the content must be plausible too: a short name without
  // markup or colon, and an item id that is not below kFirstItem.
  const bool isName =
      !shout.name.empty() && Units(shout.name) <= kLongestName && shout.name.find_first_of("<:") == std::string::npos;
  return isName && shout.itemId >= kFirstItem ? std::optional(shout) : std::nullopt;
}

}  // namespace

struct QelGameClient::Notices {
  enum : uint8_t {
    kLines = 1,
    kTopRight = 2,
    kTitled = 4,
    kDropped = 5,
    kPublic = 6,
    kSocial = 7,
    kBox = 8,
    kFlash = 9,
    kResource = 10
  };

  static void Notice(QelGameClient& game, QelByteBuffer& body) {
    if (!body.Has(1)) return;
    const auto sub = body.Get<uint8_t>();
    // Handled before the flush, because a resource notice may itself be the next piece of the kill
    // line. Any other notice first sends out what has gathered, so the order on screen is kept.
    if (sub == kResource) return Resource(game, body);
    if (!game._killParts.empty()) game.FlushKillLine();
    switch (sub) {
      case kLines: return Lines(game.Events, body);
      case kTopRight: return TopRight(game.Events, body);
      case kTitled: body.Skip(1); return Chat(game.Events, body, ": ", QelChatType::ClanNotice);
      case kDropped: {
        const auto count = body.Opt<uint8_t>();
        // The texts are read and thrown away; nothing is shown for this kind.
        return body.Rows(count, 2, [&] { body.Get<std::string>(); });
      }
      case kPublic: return Chat(game.Events, body, " — ", QelChatType::Public);
      case kSocial: return QelIngressState::Current().ApplySocial(body);
      case kBox: return Box(game.Events, body);
      case kFlash: return QelIngressState::Current().ApplyFlash(body);
    }
  }
  static void Lines(const QelGameEvents& events, QelByteBuffer& body) {
    // Declared outside the guarded part, so lines read before a failure are still shown.
    std::vector<std::string> lines;
    Guarded("[QelGame] Notice list parse failed", [&] {
      const auto count = body.Get<uint8_t>();
      body.Rows(count, 1, [&] { lines.push_back(body.Get<std::string>()); });
    });
    std::erase(lines, "");
    if (!lines.empty()) events.OnNoticeLines(lines);
  }
  static void TopRight(const QelGameEvents& events, QelByteBuffer& body) {
    constexpr uint8_t kAdd = 1;
    Guarded("[QelGame] TopRight notice parse failed", [&] {
      const auto count = body.Get<uint8_t>();
      body.Rows(count, 1, [&] {
        // The two are initialised from left to right, so the title is read before the text.
        // Swapping them would swap their contents.
        const auto title = body.Get<std::string>(), text = body.Opt<std::string>();
        if (!title.empty() || !text.empty()) events.OnRightTopNotice(kAdd, title, text);
      });
    });
  }
  static void Chat(const QelGameEvents& events, QelByteBuffer& body, std::string_view separator, uint8_t chatType) {
    const auto title = body.Opt<std::string>(), text = body.Opt<std::string>();
    const std::string line = Joined(title, separator, text);
    // A notice with neither title nor text is dropped; otherwise the same line goes to the notice
    // lines and to the chat.
    if (line.empty()) return;
    events.OnNoticeLines({line});
    QelMsgBus::Chat(line, chatType);
  }
  static void Box(const QelGameEvents& events, QelByteBuffer& body) {
    const auto title = body.Opt<std::string>(), text = body.Opt<std::string>();
    const auto style = body.Opt<int32_t>(), behavior = body.Opt<int32_t>(-1);
    LogInfo("[QelGame] UiMessageBox style={} behavior={}", style, behavior);
    // The box is also told in the chat, as one line. Style and behavior are only logged.
    QelMsgBus::System(Joined(title, ": ", text));
    events.OnNoticeBox(title, text);
  }

  // ---- Notices that the tables put into words.

  static void Resource(QelGameClient& game, QelByteBuffer& body) {
    // Four bytes of text id and one of argument count.
    if (!body.Has(5)) return;
    const auto textId = body.Get<int32_t>();
    Arguments args;
    // Stops at the end of the body as well, so a count that is too high yields fewer arguments. An
    // unknown type ends the list too, and the text is built from what was read so far.
    for (int left = body.Get<uint8_t>(); left > 0 && body.Has(1); --left) {
      const auto type = body.Get<uint8_t>();
      const auto text = ReadArgument(type, body, args);
      if (!text) {
        LogWarning("[QelGame] Resource notice {}: unknown arg type {}", textId, type);
        break;
      }
      args.texts.push_back(*text);
    }
    const std::string text = InWords(textId, args.texts);
    // Raised for every resource notice, even if no words were found, if it is a kill fragment or
    // if it repeats an upgrade.
    game.Events.OnResourceNotice(textId, text);
    if (text.empty()) return;
    if (QelNoticeColors::IsKillFragment(textId)) {
      // Only collected here; FlushKillLine shows the pieces together.
      if (auto part = HasMarkup(text) ? QelZarnTables::ToRichText(text) : text; !part.empty())
        game._killParts.push_back(std::move(part));
      return;
    }

    if (!game._killParts.empty()) game.FlushKillLine();
    // False if the shout about the same upgrade was shown just before. Neither line nor box
    // follows then.
    if (!game.ClaimUpgradeLine(textId, args.name)) return;
    const auto paint = QelNoticeColors::Resolve(textId, 0, args.itemId);
    const TABLE_NOTICE* row = QelNoticeTable::Row(textId);
    // A paint that is routed decides by itself where the text goes. For the others the flags of
    // the table row do.
    if (paint.Routed)
      Post(game.Events, text, paint);
    else
      Deliver(game.Events, textId, text, paint, row);
    // The box does not depend on the routing above.
    if (row && row->bMessageBox) game.Events.OnNoticeBox(row->strTitle, text);
  }
  static void Deliver(const QelGameEvents& events, int32_t textId, const std::string& text,
                      const QelNoticeColors::Paint& paint, const TABLE_NOTICE* row) {
    const bool markup = HasMarkup(text);
    const std::string shown = markup ? QelZarnTables::ToRichText(text) : text;
    // These ids belong to the own stall and go nowhere else, whatever their row says.
    if (textId >= 3101 && textId <= 3132) return QelOwnStall::OnNotice(shown);
    const bool top = row && (row->bTopNotice || row->bCenterNotice), chat = row && row->bChatNotice;
    // A text without a row, or whose row names no top, chat or box, still goes to the message log,
    // so it is not lost. A row with only bChatNotice gives a chat line and no log entry; one with
    // bTopNotice and bInfoNotice gives both top line and log entry.
    const bool nowhere = !top && !chat && !(row && row->bMessageBox);
    const bool log = nowhere || (row && (row->bInfoNotice || row->bPrivateNotice));
    if (top) events.OnNoticeLines({text});
    if (log) QelMsgBus::PostMsg(shown, paint.Tint, markup);
    if (chat) QelMsgBus::PostChat(shown, paint.Tint, QelChatType::General, markup);
  }

  // ---- Shouts and luck.

  static void Shout(QelGameClient& game, QelByteBuffer& body) {
    constexpr uint8_t kNotSent = 253, kNoItem = 254;
    // Must come first, as the checks below turn away whatever begins like an upgrade. It reads
    // from a copy, so the body itself is skipped to its end afterwards.
    if (const auto upgrade = ReadUpgradeShout(body.CloneForPeek())) {
      body.Skip(body.Remaining());
      return Upgraded(game, *upgrade);
    }
    // Exactly two bytes are an answer to a shout of our own, not a shout. Codes other than these
    // two stay silent.
    if (body.Remaining() == 2) {
      body.Skip(1);
      const auto code = body.Get<uint8_t>();
      if (code == kNotSent) QelMsgBus::System("Message was not sent.");
      if (code == kNoItem) QelMsgBus::System("Not enough item.");
      return;
    }
    // 8 bytes are the beginning, the colour and the text length. The mark 0x0502 reads as the
    // bytes 2 and 5; a message that has it but failed the upgrade checks is not shown as a plain
    // shout.
    if (!body.Has(8) || body.PeekByte() != 2 || body.CloneForPeek().Get<uint16_t>() == 0x0502) return;
    body.Skip(2);  // the 2 and its kind
    // The fourth byte is read only to get past it.
    const auto [red, green, blue, unused] = body.Get<std::array<uint8_t, 4>>();
    constexpr uint16_t kLongest = 256;
    const auto length = body.CloneForPeek().Opt<uint16_t>();
    // The length is looked at before the text is read: from 1 to 256 bytes, and all of them
    // present.
    if (length == 0 || length > kLongest || !body.Has(size_t{2} + length)) return;
    // The colour is packed with red highest: 255, 128, 0 become 0xFF8000.
    QelMsgBus::PostChat(OneLine(body.Get<std::string>()), Rgb(uint32_t{red} << 16 | uint32_t{green} << 8 | blue),
                        QelChatType::Public);
  }
  static void Upgraded(QelGameClient& game, const UpgradeShout& shout) {
    const int32_t textId = shout.done ? kUpgraded : kUpgradeFailed;
    const std::string item = QelNoticeColors::ItemName(shout.itemId);
    std::string text = QelZarnTables::Format(textId, {shout.name, item});
    // Used when the tables have no words for the outcome.
    if (text.empty())
      text = fmt::format("{} has {} to upgrade {}.", shout.name, shout.done ? "succeeded" : "failed", item);
    // The shout brings its own colour along, while the notice passes 0 to Resolve.
    if (game.ClaimUpgradeLine(textId, shout.name))
      Post(game.Events, text, QelNoticeColors::Resolve(textId, shout.color, shout.itemId));
  }
  static void Jackpot(QelGameClient& game, QelByteBuffer& body) {
    if (!body.Has(4)) return;
    const auto who = body.Get<int16_t>();
    const auto times = body.Get<uint16_t>();
    game.Events.OnJackpot(who, times);
    QelMsgBus::System(fmt::format("{} hit a x{} jackpot!", Winner(who), times));
  }
  static void Test(QelGameClient&, QelByteBuffer& body) {
    const auto who = body.Opt<int16_t>(QelSocketId::None);
    // Nothing but a log entry comes of this message.
    LogInfo("[QelGame] Test sid={} op={}", who, body.Opt<uint8_t>());
  }
};

QelGameClient::Routes QelGameClient::NoticeRoutes() {
  static constexpr Route kRoutes[] = {
      {Opcode::Notice, Notices::Notice},
      {Opcode::LogosShout, Notices::Shout},
      {Opcode::Jackpot, Notices::Jackpot},
      {Opcode::Test, Notices::Test},
  };
  return kRoutes;
}

// An upgrade is told twice, as a notice and as a shout. False for the second time.
bool QelGameClient::ClaimUpgradeLine(int32_t textId, const std::string& name) {
  constexpr double kEchoSec = 1.2;
  // Only the two upgrade texts can be refused; all other ids pass and leave the memory untouched.
  if (textId != kUpgraded && textId != kUpgradeFailed) return true;
  const double now = Clock::Real();
  // Text id and name must both match the last claim. Claimed at 10.0, the same line is refused at
  // 10.5 and accepted at 11.3. A refusal does not extend the time, and a claim with another id or
  // name replaces the one remembered.
  if (textId == _upgradeEchoId && name == _upgradeEchoName && now < _upgradeEchoUntil) return false;
  _upgradeEchoId = textId;
  _upgradeEchoName = name;
  _upgradeEchoUntil = now + kEchoSec;
  return true;
}

void QelGameClient::FlushKillLine() {
  // The pieces are taken out before the line is posted, so none is shown twice. Pieces "A",
  // "killed" and "B" give "A killed B", in the colour of a kill fragment. With no pieces the line
  // is empty and Post drops it.
  const std::string line = fmt::format("{}", fmt::join(std::exchange(_killParts, {}), " "));
  Post(Events, line, QelNoticeColors::Resolve(kKillFragment));
}
