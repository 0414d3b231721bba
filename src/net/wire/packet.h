#pragma once
#include "net/wire/byte_buffer.h"

// One message: what it is, and its fields. Many kinds begin their body with a second code of their own.
struct QelPacket {
  QelPacket() = default;
  // `opcode` is an enum of one byte, or that byte.
  template <class Op, class... T>
  explicit QelPacket(Op opcode, T&&... fields) : Opcode(static_cast<uint8_t>(opcode)) {
    static_assert(sizeof(Op) == 1);
    Body.Put(std::forward<T>(fields)...);
  }

  static QelPacket FromBody(uint8_t opcode, std::span<const uint8_t> body) {
    QelPacket packet(opcode);
    packet.Body.Append(body);
    return packet;
  }
  static QelPacket FromPayload(std::span<const uint8_t> payload) {
    if (payload.empty()) throw std::invalid_argument("empty payload");
    return FromBody(payload[0], payload.subspan(1));
  }

  uint8_t Opcode = 0;
  bool HasSecret = false;  // a password or a code is in it: the packet trace leaves the body out
  QelByteBuffer Body;
};
