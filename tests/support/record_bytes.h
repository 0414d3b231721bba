// For tests of message records: bytes written by hand, and a record's way there and back.
#pragma once
#include <doctest/doctest.h>

#include "engine/base/text.h"
#include "net/wire/byte_buffer.h"

// Hex digits with spaces wherever they help the eye.
inline QelByteBuffer Body(std::string_view hex) {
  const auto bytes = engine::FromHex(engine::Replace(hex, " ", ""));
  REQUIRE(bytes);
  return QelByteBuffer({reinterpret_cast<const uint8_t*>(bytes->data()), bytes->size()});
}

inline std::string Zeros(size_t bytes) { return std::string(bytes * 2, '0'); }

inline std::string HexOf(const QelByteBuffer& body) {
  return engine::Hex({reinterpret_cast<const char*>(body.Bytes().data()), body.Size()});
}

// Reads the record, checks that it used every byte and that writing it gives the same bytes.
template <class Record>
Record ThereAndBack(std::string_view hex) {
  QelByteBuffer body = Body(hex);
  auto record = body.Get<Record>();
  CHECK(body.Remaining() == 0);
  QelByteBuffer out;
  out.Put(record);
  CHECK(HexOf(out) == HexOf(body));
  return record;
}
