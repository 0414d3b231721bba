#pragma once
#include "net/wire/byte_buffer.h"

namespace QelChatType {
enum : uint8_t {
  Unknown,
  General,
  Private,
  Party,
  Force,
  Shout,
  Tovriks,
  Public,
  WarSystem,
  Permanent,
  EndPermanent,
  Quest,
  Gm,
  Order,
  Merchant,
  Alliance,
  AnnounceDeath,
  NoticeAll,
  Notice,
  NeedPartyPlayer,
  ZoneAndUserCount = 21,
  ForceOfficer,
  ForceMember,
  ClanNotice,
  ItemZoneChange,
  Battle,
  ChaosDestroy,
  ItemGetMessage,
  KingItemGetMessage,
  CastleOwnerMessage,
  NoticeMonSummon = 32,
  ChatRoom,
  NoobTovriks,
  DrakyRankChange,
  Voice,
  InfoChat,
  CenterChat,
  Deru = 48,
  Kill,
  System = 153
};
}

// A line of the chat. Some types say more than a line: a notice its kind, a kill who, whom and where.
struct QelChatPacket {
  uint8_t Type = QelChatType::Unknown;
  uint8_t Nation = 0;
  int16_t SenderId = 0;
  std::string Sender, Message;
  int16_t TovriksSymbol = 0, PersonalSymbol = 0;  // ranks beside the name
  bool HasRankSymbols = false;
  uint32_t NameColor = 0;  // private lines only
  uint8_t SubOp = 0;
  bool Handled = false;  // read to its end

  bool DeathNotice = false;  // Sender killed TargetName, and no Message
  std::string TargetName;
  uint8_t TargetNation = 0;
  int16_t TargetId = 0;
  std::string Assist;
  int32_t DeathX = 0, DeathY = 0;

  void Fields(QelRecordIo& io);

 private:
  void Announcement(QelRecordIo& io);
  void Kill(QelRecordIo& io);
};
