#pragma once
#include "net/wire/byte_buffer.h"

// A character that changes its nation or job with the account's others.
struct QelNationCharInfo {
  uint16_t Slot = 0;
  std::string Name;
  uint8_t Race = 0, Nation = 0;
  uint16_t ClassId = 0;
  uint8_t Face = 0;
  uint32_t Hair = 0;  // travels as a byte
  uint8_t HairR = 0, HairG = 0, HairB = 0;
  void Fields(QelRecordIo& io);
};

namespace QelNationTransferOpcode {
enum : uint8_t { AllCharacterInfo = 1, Transfer, Success };
}

// The answer about a change of nation, or of job.
struct QelNationTransferPacket {
  uint8_t Opcode = 0;
  uint8_t Error = 0;
  std::vector<QelNationCharInfo> Chars;
  void Fields(QelRecordIo& io);
};
