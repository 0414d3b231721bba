/*
 * Reads and writes the letter messages, whose first byte is the kind plus one. Short answers are
 * handled field by field. A list that arrives goes through ReadMails instead, which parses it in a
 * buffer of its own, so that damage empties the list but doesn't fail the message.
 */
#include "net/records/letter_message.h"

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "kit/engine.h"
#include "net/wire/one_line.h"

namespace {

constexpr size_t kMostMails = 50;
constexpr int kLongestText = 160;

// A line of the list, whatever its sender has written: one odd letter doesn't hide the others.
void LetterText(QelRecordIo& io, std::string& text) {
  OneLine(io, text);
  if (io.Reading()) text = Left(text, kLongestText);
}

}  // namespace

void QelLetterMail::Fields(QelRecordIo& io) {
  io(Id, Status);
  LetterText(io, Subject);
  LetterText(io, Sender);
  io(Type);
  // Attachment fields are there only for type Item; every other type is taken as Normal.
  if (Type == QelLetterMailType::Item) {
    io(ItemId, Durability, Count, Flag, Expiration, Souls, ObtainType, Serial);
  } else {
    Type = QelLetterMailType::Normal;
  }
  io(SendTime);
  io.As<uint16_t>(RemainingDay);
}

void QelLetterMessage::Fields(QelRecordIo& io) {
  uint8_t sub = io.Reading() ? 0 : static_cast<uint8_t>(Kind) + 1;
  io.Opt(sub);
  // 1 is Notice and 7 is Delete; 0, which an empty message leaves, and 8 or more become Fail.
  Kind = sub >= 1 && sub <= 7 ? QelLetterKind(sub - 1) : QelLetterKind::Fail;
  switch (Kind) {
    case QelLetterKind::Notice: io.Opt(HasMail, Sender); break;
    case QelLetterKind::List:
    case QelLetterKind::History: List(io); break;
    case QelLetterKind::GetItem:
    case QelLetterKind::Send: io.Opt(Result); break;
    case QelLetterKind::Read:
      io.Opt(Result);
      if (Result == 1 && io.Has(6)) io(LetterId, Body);
      break;
    case QelLetterKind::Delete:
      if (io.Has(1)) io.List<uint8_t>(Deleted, 4);
      break;
    case QelLetterKind::Fail: break;
  }
}

void QelLetterMessage::List(QelRecordIo& io) {
  if (!io.Has(1)) {
    Kind = QelLetterKind::Fail;
    return;
  }
  io(Result);
  if (Result != 1) return;
  if (io.Reading()) return ReadMails(io.Body());
  io.List<uint8_t>(Mails);
}

// All of them or none: a list that doesn't end where the message does was read wrongly from some letter on.
void QelLetterMessage::ReadMails(QelByteBuffer& body) {
  const bool history = Kind == QelLetterKind::History;
  // Takes the whole rest at once: the outer body ends in the same place however the parsing goes,
  // and the log still has the bytes.
  const auto raw = body.GetBytes(body.Remaining());
  try {
    QelByteBuffer list(raw);
    // Looks at the count before any letter is read.
    if (list.PeekByte() > kMostMails) throw std::runtime_error("too many");
    QelRecordIo(list, QelRecordIo::kRead).List<uint8_t>(Mails);
    if (list.Has(1)) throw std::runtime_error("too long");
    for (QelLetterMail& mail : Mails)
      if (mail.Status == 0) mail.Status = history ? 2 : 1;
    LogInfo("[Letter] list mails={} history={}", Mails.size(), history);
  } catch (const std::runtime_error&) {
    Mails.clear();
    // The result byte 01 was already taken, so the log puts it back in front and counts one byte
    // more.
    const auto start = raw.first(std::min<size_t>(raw.size(), 47));
    LogWarning("[Letter] list parse failed bytes={} hex=01{:02X}", raw.size() + 1, fmt::join(start, ""));
  }
}
