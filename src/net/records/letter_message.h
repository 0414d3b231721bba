#pragma once
#include "net/wire/byte_buffer.h"

enum class QelLetterKind : uint8_t { Notice, List, History, GetItem, Read, Send, Delete, Fail };

namespace QelLetterMailType {
enum : uint8_t { Normal = 1, Item };
}

struct QelLetterMail {
  uint32_t Id = 0;
  uint8_t Status = 0;
  std::string Subject, Sender;
  uint8_t Type = QelLetterMailType::Normal;

  // What is attached to a letter with an item.
  uint32_t ItemId = 0;
  int32_t Durability = 0, Count = 0;
  uint16_t Flag = 0;
  uint32_t Expiration = 0;
  std::array<uint16_t, 5> Souls{};
  uint8_t ObtainType = 0;
  uint64_t Serial = 0;

  uint32_t SendTime = 0;
  int16_t RemainingDay = 0;
  std::string Message;  // comes with a message of its own

  bool HasItem() const { return Type == QelLetterMailType::Item && ItemId != 0; }
  void Fields(QelRecordIo& io);
};

// Everything about letters: new ones, a list of them, and the answers to what the player does with them.
struct QelLetterMessage {
  QelLetterKind Kind = QelLetterKind::Fail;  // Fail: no message that is known
  bool HasMail = false;                      // Notice
  std::string Sender;
  int8_t Result = 0;
  std::vector<QelLetterMail> Mails;  // none when the list is damaged, which the log tells
  uint32_t LetterId = 0;             // Read
  std::string Body;
  std::vector<uint32_t> Deleted;

  void Fields(QelRecordIo& io);

 private:
  void List(QelRecordIo& io);
  void ReadMails(QelByteBuffer& body);
};
