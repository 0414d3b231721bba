// What another player wrote for one line. Each run of blanks, line breaks and characters that nobody sees becomes one
// blank: else anybody could forge lines of others and of the system.
//
//   OneLine(io, Sender, Message);                       // a record's fields
//   const auto advert = OneLine(body.Opt<std::string>());
#pragma once
#include "net/wire/byte_buffer.h"

std::string OneLine(std::string_view text);

void OneLine(QelRecordIo& io, std::same_as<std::string> auto&... texts) {
  io(texts...);
  if (io.Reading()) ((texts = OneLine(texts)), ...);
}
