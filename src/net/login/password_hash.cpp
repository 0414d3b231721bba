/*
 * Turns a password into digits and capital letters, block by block: four bytes are read as a
 * number, mixed with the configured key and written in base 36. An empty password gives an empty
 * text.
 */
#include "net/login/password_hash.h"

#include "boot/client_config.h"
#include "net/wire/cp1254.h"

namespace {

constexpr size_t kMostBytes = 36;
constexpr std::string_view kDigits = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ";
// Six digits reach only 36^6 = 2,176,782,336, less than 2^32.
constexpr int kDigitsABlock = 7;  // hold every 32-bit number

uint32_t Shuffled(uint32_t block) {
  const auto& key = Config().passwordKey;
  uint32_t sum = 0;
  for (size_t bit = 0; bit < key.size(); ++bit)
    if (block >> bit & 1) sum += 1u << key[bit] % 32;
  return sum;
}

}  // namespace

std::string QelPasswordHash::Hash(std::string_view password) {
  std::string bytes = QelCp1254::Encode(password).substr(0, kMostBytes);
  // Rounds up to whole blocks with zero bytes: 5 becomes 8, so two blocks and 14 characters.
  bytes.resize((bytes.size() + 3) / 4 * 4);
  std::string digest;
  for (size_t at = 0; at < bytes.size(); at += 4) {
    uint32_t block;
    std::memcpy(&block, &bytes[at], sizeof block);
    uint32_t rest = Shuffled(block + 1000);
    // The lowest digit comes first.
    for (int digit = 0; digit < kDigitsABlock; ++digit, rest /= kDigits.size())
      digest += kDigits[rest % kDigits.size()];
  }
  return digest;
}
