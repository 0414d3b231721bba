#pragma once
#include "net/wire/byte_buffer.h"

// The menu with which an NPC begins to talk.
struct QelSelectMsgPacket {
  static constexpr int MaxButtons = 12;

  int16_t EventSid = 0;  // the NPC
  uint8_t Flag = 0;      // the kind of menu: decides what else travels
  int32_t QuestId = 0, HeaderTextId = 0;
  int32_t ButtonCount = 0;    // as announced
  int32_t CategoryType = -1;  // -1: none
  std::array<int32_t, MaxButtons> ButtonTextIds;
  std::string LuaFilename;  // doesn't travel

  QelSelectMsgPacket() { ButtonTextIds.fill(-1); }
  void Fields(QelRecordIo& io);
};
