/*
 * Compares encoded frames with fixed byte sequences and decodes them again, from the client's side
 * and from the server's. The frame tests depend on the tables that UseTables puts into the shared
 * configuration, so they call it first. Pacs, the scrambling step, is checked apart from the
 * frames against a plain loop, with a table passed in directly. ToHex only formats messages for
 * the log.
 */
#include "net/wire/zarn_codec.h"

#include <doctest/doctest.h>

#include "boot/client_config.h"

namespace {

using Bytes = std::vector<uint8_t>;
using enum DecodeResult;

void UseTables() {
  Config().sendTable = {11, 22, 33, 44, 55, 66, 77, 88, 99};
  Config().receiveTable = {9, 8, 7, 6, 5, 4, 3, 2, 1};
}

// "Hello, world" under opcode 0x10 as the second message, tick 0xF0000001, random word 0x12345678.
const Bytes kFromClient = {0xAA, 0x55, 0x1C, 0x00, 0xFB, 0x78, 0x11, 0x60, 0x46, 0x01, 0x00, 0x00,
                           0xF0, 0x78, 0x56, 0x34, 0x12, 0x0B, 0x51, 0x65, 0x40, 0x53, 0x69, 0x75,
                           0x13, 0x4E, 0x42, 0x57, 0x4C, 0x35, 0x32, 0x10, 0x55, 0xAA};
// 1 to 11 under opcode 0x2E, keys 0xFFFFFFFF, 3 and 0x12345678, with the other tag.
const Bytes kFromServer = {0xAA, 0x55, 0x19, 0x00, 0x00, 0x00, 0xFC, 0xFF, 0xFF, 0xFF, 0xFF,
                           0x03, 0x00, 0x00, 0x00, 0x78, 0x56, 0x34, 0x12, 0x5D, 0x5F, 0x31,
                           0x17, 0x7B, 0x57, 0x31, 0x17, 0x73, 0x78, 0x54, 0x38, 0x55, 0xAA};

// Works on its own copy, so the shared frames stay intact for the other rows.
Bytes Changed(Bytes bytes, size_t at, uint8_t value) {
  bytes[at] = value;
  return bytes;
}

}  // namespace

TEST_CASE("a client's frame, byte by byte, and what the server makes of it") {
  UseTables();
  const std::string_view text = "Hello, world";
  const auto packet = QelPacket::FromBody(0x10, {reinterpret_cast<const uint8_t*>(text.data()), text.size()});
  uint16_t counter = 1;
  CHECK(QelZarnCodec::EncodeFrame(packet, counter, 0xF0000001, 0x12345678) == kFromClient);
  // Encoding uses up a number, and so does a successful decode below; both sides have to advance
  // together.
  CHECK(counter == 2);

  // The expected number is a copy, so these attempts leave counter alone.
  auto decode = [&](Bytes bytes, uint16_t expected) {
    return QelZarnCodec::TryDecodeClientFrame(bytes, expected).result;
  };
  Bytes frame = kFromClient;
  counter = 1;
  const QelFrame decoded = QelZarnCodec::TryDecodeClientFrame(frame, counter);
  CHECK(decoded.result == Ok);
  CHECK(decoded.opcode == 0x10);
  CHECK(std::ranges::equal(decoded.body, text));
  CHECK(counter == 2);
  CHECK(decode(kFromClient, 2) == BadCrypt);                     // sent twice
  CHECK(decode(Changed(kFromClient, 25, 0x4F), 1) == BadCrypt);  // a flipped bit
  // An empty body still costs 22 bytes, which agrees with the 34 bytes of the frame with 12 bytes
  // of text.
  CHECK(QelZarnCodec::EncodeFrame(QelPacket(uint8_t{1}), counter, 0, 0).size() == 22);
}

TEST_CASE("a server's frame, whole, cut short and broken") {
  UseTables();
  struct Row {
    const char* what;
    Bytes bytes;
    DecodeResult result;
    // How far the reader may advance: nothing while bytes are missing, one byte after a framing
    // error to look for the next start, and the whole frame when only its content is bad.
    size_t consumed;
  };
  // The length field covers the tag, three keys, opcode and body: 1 + 12 + 1 + 11 = 25, or 0x19.
  // Start, length field and end add 8, which gives 33. The last row has a length of 13, so no room
  // remains for an opcode.
  const Row rows[] = {
      {"whole", kFromServer, Ok, 33},
      {"nothing", {}, NeedMore, 0},
      {"last byte missing", Bytes(kFromServer.begin(), kFromServer.end() - 1), NeedMore, 0},
      {"no start", Changed(kFromServer, 1, 0x54), BadHeader, 1},
      {"no length", Changed(kFromServer, 2, 0), BadLength, 1},
      {"endless", Changed(kFromServer, 5, 1), BadLength, 1},
      {"no end", Changed(kFromServer, 32, 0), BadFooter, 1},
      {"strange tag", Changed(kFromServer, 6, 0xFA), BadCrypt, 33},
      {"no opcode", {0xAA, 0x55, 13, 0, 0, 0, 0xFB, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0x55, 0xAA}, BadCrypt, 21},
  };
  for (const Row& row : rows) {
    CAPTURE(row.what);
    Bytes bytes = row.bytes;
    const QelFrame frame = QelZarnCodec::TryDecodeFrame(bytes);
    CHECK(frame.result == row.result);
    CHECK(frame.consumed == row.consumed);
    if (frame.result != Ok) continue;
    CHECK(frame.opcode == 0x2E);
    CHECK(std::ranges::equal(frame.body, Bytes{1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11}));
    const auto again =
        QelZarnCodec::EncodeServerFrame(QelPacket::FromBody(frame.opcode, frame.body), {0xFFFFFFFF, 3, 0x12345678});
    // The encoder writes tag 0xFB where the stored frame has 0xFC. Decoding accepts both, and
    // nothing else may differ.
    CHECK(again == Changed(kFromServer, 6, 0xFB));
  }
}

TEST_CASE("scrambling is the same for any length at any place, and touches nothing beside") {
  const std::array<uint8_t, 9> table = {11, 22, 33, 44, 55, 66, 77, 88, 99};
  const uint32_t key1 = 0xA1B2C3D4, key2 = 0x19283746;
  for (const size_t size : {0, 7, 128, 129, 144, 191, 640, 703, 2000}) {
    // Shifting the start through 64 places changes the alignment of the data.
    for (size_t place = 0; place < 64; ++place) {
      // The 128 spare bytes lie around the scrambled part, at least 65 of them behind it, and
      // would show a write outside the span.
      Bytes bytes(size + 128, 0x5A), wanted = bytes;
      // The reference, one byte at a time. For i = 10 it combines table[1] = 0x16, byte 1 of key2
      // = 0x37 and byte 2 of key1 = 0xB2 into 0x93, which turns 0x5A into 0xC9.
      for (size_t i = 0; i < size; ++i)
        wanted[place + i] ^= table[i % 9] ^ key2 >> 8 * (i % 9 % 4) ^ key1 >> 8 * (i % 4);
      QelZarnCodec::Pacs(std::span(bytes).subspan(place, size), key1, key2, table);
      REQUIRE_MESSAGE(bytes == wanted, size, " bytes at ", place);
      // XOR with the same keys undoes itself, so a second pass must restore the filling.
      QelZarnCodec::Pacs(std::span(bytes).subspan(place, size), key1, key2, table);
      REQUIRE_MESSAGE(bytes == Bytes(size + 128, 0x5A), size, " bytes back at ", place);
    }
  }
}

TEST_CASE("messages in the log") {
  CHECK(QelZarnCodec::ToHex(0x0E, Bytes{1, 0xAB}, 256) == "0E01AB");
  // The limit counts body bytes, not the opcode, and the brackets give the full body size.
  CHECK(QelZarnCodec::ToHex(0x0E, Bytes(300), 1) == "0E00..(300B)");
  CHECK(QelZarnCodec::ToHex(0x0E, {}, 0) == "0E");
}
