// What another player wrote for one line. Its line breaks become blanks: else anybody could forge lines of others and
// of the system.
//
//   OneLine(io, Sender, Message);                       // a record's fields
//   const auto advert = OneLine(body.Opt<std::string>());
#pragma once
#include "net/wire/byte_buffer.h"

inline std::string OneLine(std::string text) {
  std::ranges::replace_if(
      text, [](char c) { return c == '\n' || c == '\r'; }, ' ');
  return text;
}

void OneLine(QelRecordIo& io, std::same_as<std::string> auto&... texts) {
  io(texts...);
  if (io.Reading()) ((texts = OneLine(std::move(texts))), ...);
}
