#pragma once
#include "net/wire/byte_buffer.h"

// The server tells who counts as a king. The names go to the registry of kings.
struct QelKingPacket {
  static bool TryRead(QelByteBuffer& body);  // false, and nothing changes, when it is some other message
};
