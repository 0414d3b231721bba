#pragma once
#include "net/wire/byte_buffer.h"

// The cape that a player has put on.
struct QelWornCape {
  static constexpr size_t Size = 13;  // bytes on the wire

  int16_t SocketId = 0;
  uint8_t CapeType = 0, SymbolType = 0;
  int16_t CapeId = 0;
  uint32_t Color = 0;  // red in the lowest byte, then green, then blue
  uint8_t Anim = 0;

  void Fields(QelRecordIo& io) {
    io(SocketId, CapeType, SymbolType, CapeId, Color, Anim);
    io.Skip(2);
  }
};
