// sources: src/net/wire/[bcz]*.cpp src/boot/client_config.cpp src/engine/base/text.cpp
// A connection's bytes, which arrive in pieces: the first byte says how long they are.
#include "net/wire/zarn_codec.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  if (size == 0) return 0;
  const size_t piece = bytes[0] + 1;
  QelReceiveBuffer rx;
  for (size_t at = 1; at < size; at += piece) {
    const std::span<const uint8_t> part(bytes + at, std::min(piece, size - at));
    std::ranges::copy(part, rx.Room().begin());
    rx.Added(part.size());
    for (;;) {
      const QelFrame frame = QelZarnCodec::TryDecodeFrame(rx.Waiting());
      if (frame.result == DecodeResult::NeedMore) break;
      if (frame.consumed == 0 || frame.consumed > rx.Waiting().size()) std::abort();
      QelPacket::FromBody(frame.opcode, frame.body);
      rx.Drop(frame.consumed);
    }
  }
  std::vector<uint8_t> fromClient(bytes, bytes + size);
  uint16_t counter = 0;
  QelZarnCodec::TryDecodeClientFrame(fromClient, counter);
  return 0;
}
