/*
 * Reads and writes small records and loose values through QelByteBuffer and compares the bytes.
 * Sample and Part name their fields once, and QelRecordIo runs that same list in both directions.
 * The first two cases share kSample, whole or shortened by Cut, while the later ones build buffers
 * of their own for lists, number widths, text limits, peeking and moving.
 */
#include "net/wire/byte_buffer.h"

#include <doctest/doctest.h>

#include "net/wire/packet.h"

namespace {

using Bytes = std::vector<uint8_t>;
Bytes All(const QelByteBuffer& buffer) { return {buffer.Bytes().begin(), buffer.Bytes().end()}; }

enum class Mood : uint8_t { Calm, Angry };

struct Part {
  uint16_t Id = 0;
  bool Worn = false;
  void Fields(QelRecordIo& io) { io(Id, Worn); }
};

struct Sample {
  int16_t Sid = 0;
  std::string Name;
  Mood Feels = Mood::Calm;
  std::array<int16_t, 2> Stats{};
  bool HasClan = false;
  uint32_t Clan = 0;
  int32_t Place = 0;  // travels as 16 bits
  std::vector<Part> Parts;
  float Scale = 1;
  std::string Note = "none";

  // The order here is the message layout. HasClan has to come before the test of it, because on
  // reading it only holds the message's value once io has visited it.
  void Fields(QelRecordIo& io) {
    io(Sid, Name, Feels, Stats, HasClan);
    if (HasClan) io(Clan);
    io.As<uint16_t>(Place);
    io.Skip(1);
    io.List<uint8_t>(Parts);
    io.Opt(Scale, Note);
  }
};

const Bytes kSample = {
    0xFE, 0xFF, 2,    0,    'A',  0xFE, 1,  5, 0, 0xFB, 0xFF, 1,        // -2, "Aş", Angry, {5, -5}, with a clan
    4,    3,    2,    1,    0xE8, 3,    0,  2, 7, 0,    1,    8, 0, 0,  // 0x01020304, 1000, one unused, {7, worn} {8}
    0,    0,    0x20, 0x40, 1,    0,    '!'};                           // 2.5, "!"

Sample Cut(size_t size) { return QelByteBuffer(std::span(kSample).first(size)).Get<Sample>(); }

}  // namespace

TEST_CASE("one list of fields reads a record and writes it") {
  QelByteBuffer body(kSample);
  const auto sample = body.Get<Sample>();
  CHECK(body.Remaining() == 0);
  CHECK(sample.Sid == -2);
  CHECK(sample.Name == "Aş");
  CHECK(sample.Feels == Mood::Angry);
  CHECK(sample.Stats == std::array<int16_t, 2>{5, -5});
  CHECK(sample.Clan == 0x01020304);
  CHECK(sample.Place == 1000);
  REQUIRE(sample.Parts.size() == 2);
  CHECK(sample.Parts[0].Worn);
  CHECK(sample.Parts[1].Id == 8);
  CHECK(sample.Scale == 2.5f);
  CHECK(sample.Note == "!");

  QelByteBuffer out;
  out.Put(sample);
  CHECK(All(out) == kSample);
}

TEST_CASE("a message that ends early keeps the optional fields and refuses the others") {
  // 26 bytes end just behind the last Part and 30 just behind Scale, so the fields after the cut
  // keep their initial values.
  CHECK(Cut(26).Scale == 1);
  CHECK(Cut(30).Scale == 2.5f);
  CHECK(Cut(30).Note == "none");
  // Byte 26 is the second Part's Worn, which isn't optional.
  CHECK_THROWS_WITH_AS(Cut(25), "Buffer underrun need=1 remain=0", QelBufferUnderrun);
  CHECK_THROWS_AS(Cut(3), QelBufferUnderrun);
}

TEST_CASE("a list costs no more memory than its message has bytes") {
  QelByteBuffer body(Bytes{0xFF, 0xFF, 0xFF, 0xFF, 1, 0, 1, 2, 0});
  std::vector<Part> parts;
  // A copy with its own read position, so body still stands at the count for the second attempt.
  QelByteBuffer strict = body;
  CHECK_THROWS_AS(QelRecordIo(strict, QelRecordIo::kRead).List<uint32_t>(parts), QelBufferUnderrun);
  CHECK(parts.capacity() == 0);
  // The 3 is the size of a Part in bytes. Five bytes follow the count, which gives one row and
  // leaves two bytes unread.
  QelRecordIo(body, QelRecordIo::kRead).List<uint32_t>(parts, 3);  // whole rows only
  CHECK(parts.size() == 1);
  CHECK(body.Remaining() == 2);
}

TEST_CASE("numbers, texts and the read position") {
  QelPacket packet(uint8_t{0x10}, uint8_t{3}, "中", uint64_t{1} << 32 | 2, true, int8_t{-1});
  CHECK(packet.Opcode == 0x10);
  CHECK(All(packet.Body) == Bytes{3, 1, 0, '?', 2, 0, 0, 0, 1, 0, 0, 0, 1, 0xFF});

  QelByteBuffer body(Bytes{2, 0xFF, 0xFF, 9});
  CHECK(body.Get<bool>());
  CHECK(body.CloneForPeek().Get<uint16_t>() == 65535);
  // A failed read must not move the position: the next line still finds both 0xFF bytes.
  CHECK_THROWS_WITH(body.Get<uint32_t>(), "Buffer underrun need=4 remain=3");
  CHECK(body.Get<int16_t>() == -1);
  // One byte is left, too few for 16 bits, so the fallback comes back and the byte stays.
  CHECK(body.Opt<uint16_t>(7) == 7);
  CHECK(body.PeekByte() == 9);
  CHECK(body.ReadPos() == 3);

  QelByteBuffer text;
  // The length travels in 16 bits, so 65535 is the limit. A refused text leaves nothing behind,
  // not even its length.
  CHECK_THROWS_WITH(text.PutText(std::string(65536, 'a')), "string too long");
  CHECK(text.Size() == 0);
  text.PutText(std::string(65535, 'a'));  // far beyond what the object itself holds
  text.Put(uint8_t{1});
  QelByteBuffer moved = std::move(text);
  CHECK(moved.Get<std::string>().size() == 65535);
  CHECK(moved.Get<uint8_t>() == 1);
}
