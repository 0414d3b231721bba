/*
 * Builds and takes apart the frames of both directions. The encoders let Begin write the markers,
 * length, tag and keys, append the plain part, scramble it in place and close with the end marker.
 * The decoders let Cut check the outer shape and find the keys, then unscramble with the same sum
 * of the first two keys and the same table that the encoder used. The client's running number is
 * the caller's: it has to start equal on both ends and moves on by one for each frame that is
 * encoded or accepted.
 */
#include "net/wire/zarn_codec.h"

#include "boot/client_config.h"
#include "net/wire/crc32.h"

namespace {

constexpr uint8_t kTag = 0xFB;
constexpr uint8_t kOtherTag = 0xFC;  // servers send either
constexpr size_t kKeys = 12;         // three words that the scrambling starts from
constexpr size_t kEnd = 2;

// A frame is: AA 55, length, tag, keys, scrambled part, 55 AA. The length counts from the tag to the end marker.
struct Layout {
  // Payload() is where the tag lies: byte 4 in a client's frame, byte 6 in a server's.
  size_t lengthBytes, leastPayload, mostPayload;
  size_t Payload() const { return 2 + lengthBytes; }
};
// The least payload is tag and keys, 13 bytes, plus what comes first in the scrambled part: number
// and opcode make 16 for a client, the opcode alone makes 14 for a server.
constexpr Layout kFromClient = {2, 16, 0xFFFF};
constexpr Layout kFromServer = {4, 14, QelZarnCodec::MaxRecvPayload};

// Takes at most 4 bytes; with fewer the upper ones stay zero. It copies memory as it lies, so it
// matches Put on a little-endian machine.
uint32_t Number(std::span<const uint8_t> bytes) {
  uint32_t number = 0;
  std::memcpy(&number, bytes.data(), bytes.size());
  return number;
}

// Lowest byte first, so 0xAA55 in two bytes becomes the end marker 55 AA.
void Put(std::vector<uint8_t>& frame, uint32_t number, size_t bytes = 4) {
  for (size_t i = 0; i < bytes; ++i) frame.push_back(static_cast<uint8_t>(number >> 8 * i));
}

std::vector<uint8_t> Begin(const Layout& layout, size_t payload, std::array<uint32_t, 3> keys) {
  std::vector<uint8_t> frame;
  frame.reserve(layout.Payload() + payload + kEnd);
  frame = {0xAA, 0x55};
  Put(frame, static_cast<uint32_t>(payload), layout.lengthBytes);
  frame.push_back(kTag);
  for (const uint32_t key : keys) Put(frame, key);
  return frame;
}

struct Payload {
  QelFrame frame;
  std::array<uint32_t, 3> keys{};
  std::span<uint8_t> scrambled;
};

// A default Payload means NeedMore with nothing consumed. A wrong marker or length gives up one
// byte, so the next call looks for a frame one byte further on. Once both markers fit, the frame's
// bounds are known and BadCrypt gives it up whole.
Payload Cut(std::span<uint8_t> rx, const Layout& layout) {
  auto bad = [](DecodeResult result, size_t consumed) { return Payload{{result, consumed}}; };
  // Six bytes cover the longer of the two heads. A client's head has four, but its smallest frame
  // is 4 + 16 + 2 = 22 bytes, so nothing complete is held back.
  if (rx.size() < 6) return {};
  if (rx[0] != 0xAA || rx[1] != 0x55) return bad(DecodeResult::BadHeader, 1);
  const size_t length = Number(rx.subspan(2, layout.lengthBytes));
  // Tested before the wait for the rest: otherwise a garbled length could keep the reader waiting
  // for bytes that don't come.
  if (length == 0 || length > layout.mostPayload) return bad(DecodeResult::BadLength, 1);
  const size_t size = layout.Payload() + length + kEnd;
  if (rx.size() < size) return {};
  if (rx[size - 2] != 0x55 || rx[size - 1] != 0xAA) return bad(DecodeResult::BadFooter, 1);
  const auto payload = rx.subspan(layout.Payload(), length);
  if (length < layout.leastPayload || (payload[0] != kTag && payload[0] != kOtherTag))
    return bad(DecodeResult::BadCrypt, size);
  auto key = [&](size_t i) { return Number(payload.subspan(1 + 4 * i, 4)); };
  return {{DecodeResult::Ok, size}, {key(0), key(1), key(2)}, payload.subspan(1 + kKeys)};
}

}  // namespace

// The names stand in the order of DecodeResult, whose value is the index; a new result needs its
// name at the same place.
const char* Name(DecodeResult result) {
  constexpr const char* kNames[] = {"NeedMore", "Ok", "BadHeader", "BadLength", "BadFooter", "BadCrypt"};
  return kNames[static_cast<int>(result)];
}

namespace QelZarnCodec {

std::vector<uint8_t> EncodeFrame(const QelPacket& packet, uint16_t& counter, uint32_t tick, uint32_t rand) {
  const auto body = packet.Body.Bytes();
  // Comes before the counter is touched, so a refused packet uses up no number.
  if (body.size() > MaxSendBody)
    throw std::invalid_argument(fmt::format("packet too large: {} > {}", body.size(), MaxSendBody));
  // The first key is 0 for now: the checksum can be computed once the plain part is there, and is
  // then written over it.
  auto frame = Begin(kFromClient, body.size() + 16, {0, tick, rand});
  const size_t start = frame.size();
  Put(frame, counter++, 2);
  frame.push_back(packet.Opcode);
  frame.insert(frame.end(), body.begin(), body.end());
  const auto plain = std::span(frame).subspan(start);
  // Taken over number, opcode and body before scrambling; the receiver compares it after
  // unscrambling.
  const uint32_t checksum = QelCrc32::ComputeIeee(plain);
  std::memcpy(&frame[start - kKeys], &checksum, sizeof checksum);
  Pacs(plain, tick + checksum, rand, Config().sendTable);
  Put(frame, 0xAA55, 2);
  return frame;
}

QelFrame TryDecodeFrame(std::span<uint8_t> rx) {
  auto [frame, keys, plain] = Cut(rx, kFromServer);
  if (frame.result != DecodeResult::Ok) return frame;
  // This changes the received bytes. A second call on the same frame would scramble them again, so
  // `consumed` has to be dropped first.
  Pacs(plain, keys[0] + keys[1], keys[2], Config().receiveTable);
  frame.opcode = plain[0];
  frame.body = plain.subspan(1);
  return frame;
}

std::vector<uint8_t> EncodeServerFrame(const QelPacket& packet, std::array<uint32_t, 3> keys) {
  const auto body = packet.Body.Bytes();
  auto frame = Begin(kFromServer, body.size() + 14, keys);
  const size_t start = frame.size();
  frame.push_back(packet.Opcode);
  frame.insert(frame.end(), body.begin(), body.end());
  Pacs(std::span(frame).subspan(start), keys[0] + keys[1], keys[2], Config().receiveTable);
  Put(frame, 0xAA55, 2);
  return frame;
}

QelFrame TryDecodeClientFrame(std::span<uint8_t> rx, uint16_t& counter) {
  auto [frame, keys, plain] = Cut(rx, kFromClient);
  if (frame.result != DecodeResult::Ok) return frame;
  Pacs(plain, keys[0] + keys[1], keys[2], Config().sendTable);
  // The counter stays as it is when either test fails, so the same number is expected of the next
  // frame.
  if (QelCrc32::ComputeIeee(plain) != keys[0] || Number(plain.first(2)) != counter)
    return {DecodeResult::BadCrypt, frame.consumed};
  ++counter;
  frame.opcode = plain[2];
  frame.body = plain.subspan(3);
  return frame;
}

// Opcode 0x0A with the body 01 FF gives "0A01FF".
std::string ToHex(uint8_t opcode, std::span<const uint8_t> body, size_t maxBytes) {
  std::string text = fmt::format("{:02X}{:02X}", opcode, fmt::join(body.first(std::min(body.size(), maxBytes)), ""));
  if (body.size() > maxBytes) text += fmt::format("..({}B)", body.size());
  return text;
}

}  // namespace QelZarnCodec

std::span<uint8_t> QelReceiveBuffer::Room() {
  constexpr size_t kRead = 8192;
  // Moves the waiting bytes to the front, so bodies decoded earlier no longer point at their own
  // bytes. Use or copy them before the next Room().
  if (_begin > 0) {
    std::copy(_bytes.begin() + _begin, _bytes.begin() + _end, _bytes.begin());
    _end -= std::exchange(_begin, 0);
  }
  // One doubling is enough: the buffer starts at 16384 bytes, so it adds at least twice kRead.
  if (_bytes.size() - _end < kRead) _bytes.resize(_bytes.size() * 2);
  return std::span(_bytes).subspan(_end, kRead);
}
