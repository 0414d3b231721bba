// sources: src/net/wire/lzf.cpp
// A compressed message: two bytes for the size that it claims, then the data.
#include "net/wire/lzf.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  if (size < 2) return 0;
  const size_t claimed = bytes[0] | bytes[1] << 8;
  const auto unpacked = QelLzf::Decompress({bytes + 2, size - 2}, claimed);
  if (unpacked && unpacked->size() != claimed) std::abort();
  return 0;
}
