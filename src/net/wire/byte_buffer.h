// The body of one message. A record lists its fields once, for reading and for writing:
//
//   struct QelLootPacket {                              // in the header
//     uint32_t BundleId = 0;
//     std::string Owner;
//     float Scale = 1;
//     std::vector<QelLootItem> Items;                   // a record of its own
//     void Fields(QelRecordIo& io);
//   };
//
//   void QelLootPacket::Fields(QelRecordIo& io) {       // in the source
//     io(BundleId, Owner);                              // must be there
//     io.Opt(Scale);                                    // keeps its value when the message ends before it
//     io.List<uint8_t>(Items);                          // a byte that counts them, then the items
//   }
//
//   auto loot = body.Get<QelLootPacket>();              // and back: body.Put(loot);
//
// On the wire a field is as wide as its type; numbers are little-endian, a bool is one byte, a text has a 16-bit
// length.
#pragma once

class QelByteBuffer;

// The message ended before a field that must be there.
struct QelBufferUnderrun : std::runtime_error {
  using std::runtime_error::runtime_error;
};

namespace wire {
template <class T>
constexpr size_t LeastBytes();  // what has to be left before an optional field is read
}

// Carries the fields of a record out of a message or into it.
class QelRecordIo {
 public:
  enum Way : bool { kRead, kWrite };
  QelRecordIo(QelByteBuffer& body, Way way) : _body(body), _way(way) {}
  bool Reading() const { return _way == kRead; }

  void operator()(auto&... fields) { (One(fields), ...); }
  // Each field is read only when the message still has room for it. Writing leaves none out.
  template <class... T>
  void Opt(T&... fields) {
    ((Has(wire::LeastBytes<T>()) ? One(fields) : void()), ...);
  }
  // Whether that much is left to read; true while writing.
  bool Has(size_t bytes) const;
  // The same for a part that the record itself marks as present.
  bool Has(size_t bytes, bool& present) { return present = Reading() ? Has(bytes) : present; }
  // Fields that travel as another type; a value that doesn't fit becomes the nearest that does.
  template <class Wire, class... T>
  void As(T&... fields) {
    (OneAs<Wire>(fields), ...);
  }
  // A count, then the rows. With `bytes` the list ends quietly where fewer than that are left, else a short message is
  // an error.
  template <class Count, class Row>
  void List(std::vector<Row>& rows, size_t bytes = 0);
  // The same for a count that travelled elsewhere.
  template <class Row>
  void Rows(std::vector<Row>& rows, size_t count, size_t bytes = 0);
  // The same for rows with fields of their own kind. `row` says whether it was whole; one that wasn't is dropped and
  // ends the list.
  template <class Row>
  void Rows(std::vector<Row>& rows, size_t count, size_t bytes, auto row);
  // Rows up to the end of the message, without a count.
  template <class Row>
  void Rest(std::vector<Row>& rows, size_t bytes);
  // Bytes that nobody uses: left out when read, zero when written.
  void Skip(size_t bytes);

  QelByteBuffer& Body() { return _body; }

 private:
  void One(auto& field);
  template <class Wire, class T>
  void OneAs(T& field);
  void Raw(void* value, size_t bytes);
  void Text(std::string& text);

  QelByteBuffer& _body;
  Way _way;
};

class QelByteBuffer {
 public:
  QelByteBuffer() = default;
  explicit QelByteBuffer(std::span<const uint8_t> bytes) { Append(bytes); }

  // Reading. T is a number, bool, std::string, an array of these or a record; what doesn't fit throws
  // QelBufferUnderrun.
  template <class T>
  T Get();
  template <class T>
  T Opt(T otherwise = {}) {
    return Has(wire::LeastBytes<T>()) ? Get<T>() : otherwise;
  }
  void Fields(auto&... fields) { QelRecordIo(*this, QelRecordIo::kRead)(fields...); }
  // Calls `row` up to `most` times, as long as `bytes` are left for it.
  void Rows(size_t most, size_t bytes, auto row);
  std::span<const uint8_t> GetBytes(size_t count);  // good until the buffer changes
  uint8_t PeekByte() const;
  void Skip(size_t count) { GetBytes(count); }

  bool Has(size_t bytes) const { return Remaining() >= bytes; }
  void Ensure(size_t bytes) const;  // throws unless that much is left
  size_t Remaining() const { return Size() - _readPos; }
  size_t ReadPos() const { return _readPos; }
  QelByteBuffer CloneForPeek() const { return QelByteBuffer(Bytes().subspan(_readPos)); }  // the unread rest

  // Writing, always at the end: each value as wide as its type. A plain int is refused, it says nothing about the
  // width.
  template <class... T>
  void Put(T&&... values);
  void PutText(std::string_view text);
  void Append(std::span<const uint8_t> bytes);

  std::span<const uint8_t> Bytes() const {
    return _many.empty() ? std::span(_few.data(), _fewSize) : std::span<const uint8_t>(_many);
  }
  size_t Size() const { return _many.empty() ? _fewSize : _many.size(); }
  void Clear();

 private:
  void PutOne(const auto& value);

  // Most messages are short: they stay in the object and cost no allocation.
  std::array<uint8_t, 104> _few{};
  size_t _fewSize = 0;
  std::vector<uint8_t> _many;
  size_t _readPos = 0;
};

// A list to be written: a count, then as many of the rows as it can tell.
//   body.Put(ListOf<uint8_t>(ids));
template <class Count, class Row>
struct QelRowList {
  std::span<const Row> rows;
  void Fields(QelRecordIo& io);
};
template <class Count, class Rows>
auto ListOf(const Rows& rows, size_t most = std::numeric_limits<Count>::max()) {
  const std::span span(rows);
  return QelRowList<Count, std::remove_const_t<typename decltype(span)::element_type>>{
      span.first(std::min(span.size(), most))};
}

#include "net/wire/byte_buffer_templates.h"
