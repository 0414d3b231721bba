#include "net/wire/lzf.h"

namespace {

// No data can grow further than this: three bytes that repeat 264.
constexpr size_t kMostGrowth = 264 / 3;

// Copies within one buffer, where the copy may begin before its source ends and so repeats it.
void Repeat(uint8_t* to, size_t distance, size_t count) {
  const uint8_t* from = to - distance;
  if (distance >= count) {
    std::memcpy(to, from, count);
  } else {
    for (size_t i = 0; i < count; ++i) to[i] = from[i];
  }
}

}  // namespace

std::optional<std::vector<uint8_t>> QelLzf::Decompress(std::span<const uint8_t> input, size_t size) {
  if (input.empty() || size == 0 || size / kMostGrowth > input.size()) return {};
  std::vector<uint8_t> output(size);
  size_t in = 0, out = 0;
  while (in < input.size()) {
    const uint8_t control = input[in++];
    if (control < 32) {
      const size_t run = control + 1;
      if (run > input.size() - in || run > size - out) return {};
      std::memcpy(&output[out], &input[in], run);
      in += run;
      out += run;
      continue;
    }
    size_t count = control >> 5;
    const bool longer = count == 7;
    if (input.size() - in < (longer ? 2 : 1)) return {};
    if (longer) count += input[in++];
    count += 2;
    const size_t distance = (control & 31) << 8 | input[in++];
    if (count > size - out || distance >= out) return {};
    Repeat(&output[out], distance + 1, count);
    out += count;
  }
  if (out != size) return {};
  return output;
}
