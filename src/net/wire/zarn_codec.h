// The frames in which messages travel. Each direction has its own: a client's frame carries a running number and a
// checksum, a server's is longer and has neither. Both are scrambled with tables from the settings.
#pragma once
#include "net/wire/packet.h"

enum class DecodeResult { NeedMore, Ok, BadHeader, BadLength, BadFooter, BadCrypt };
const char* Name(DecodeResult result);

// What the front of the received bytes turned out to be.
struct QelFrame {
  DecodeResult result = DecodeResult::NeedMore;
  size_t consumed = 0;  // to be dropped from the front, whatever the result
  uint8_t opcode = 0;
  std::span<const uint8_t> body;  // lies in the received bytes
};

namespace QelZarnCodec {
constexpr size_t MaxSendBody = 32752;
constexpr size_t MaxRecvPayload = 1048576;

// The client's side. Encoding uses up the counter's value; decoding unscrambles the frame where it lies.
std::vector<uint8_t> EncodeFrame(const QelPacket& packet, uint16_t& counter, uint32_t tick, uint32_t rand);
QelFrame TryDecodeFrame(std::span<uint8_t> rx);

// The server's side, for stand-ins: a frame out of turn or with a wrong checksum is BadCrypt.
std::vector<uint8_t> EncodeServerFrame(const QelPacket& packet, std::array<uint32_t, 3> keys);
QelFrame TryDecodeClientFrame(std::span<uint8_t> rx, uint16_t& counter);

// Scrambles, and applied again unscrambles.
void Pacs(std::span<uint8_t> bytes, uint32_t key1, uint32_t key2, const std::array<uint8_t, 9>& table);

// A message for the log: opcode and body in hex, cut with "..(300B)" after `maxBytes` of the body.
std::string ToHex(uint8_t opcode, std::span<const uint8_t> body, size_t maxBytes);
}  // namespace QelZarnCodec

// Received bytes that wait to become whole frames.
class QelReceiveBuffer {
 public:
  std::span<uint8_t> Room();  // read the next bytes into this, then say how many came
  void Added(size_t bytes) { _end += bytes; }

  std::span<uint8_t> Waiting() { return std::span(_bytes).subspan(_begin, _end - _begin); }
  void Drop(size_t bytes) { _begin += bytes; }

 private:
  std::vector<uint8_t> _bytes = std::vector<uint8_t>(16384);
  size_t _begin = 0, _end = 0;
};
