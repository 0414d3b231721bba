/*
 * Turns one 64-bit word of state into repeatable whole and fractional numbers, and chooses the
 * starting word for generators made without a seed.
 */
#include "engine/base/random.h"

#include <random>

namespace engine {

static std::atomic<std::uint64_t> nextSeed = 0;

void Random::FixSeeds(std::uint64_t seed) { nextSeed = seed; }

Random::Random() {
  if (nextSeed != 0) {
    // The fixed seeds count up by one; the extra step scatters them, so neighbouring generators
    // start far apart.
    _state = Random(nextSeed++).Next();
    return;
  }
  std::random_device device;
  _state = std::uint64_t(device()) << 32 | device();
}

// SplitMix64: one word of state, and every seed is a good one.
std::uint64_t Random::Next() {
  std::uint64_t z = _state += 0x9E3779B97F4A7C15u;
  z = (z ^ z >> 30) * 0xBF58476D1CE4E5B9u;
  z = (z ^ z >> 27) * 0x94D049BB133111EBu;
  return z ^ z >> 31;
}

// A double holds 53 bits exactly, so the largest result stays below 1.
double Random::Unit() { return double(Next() >> 11) * 0x1p-53; }
float Random::Range(float from, float to) { return float(from + (double(to) - from) * Unit()); }
int Random::Below(int count) { return count < 1 ? 0 : int(Unit() * count); }
int Random::Between(int lowest, int highest) {
  // Worked out in double, because highest - lowest + 1 can overflow an int.
  return highest <= lowest ? lowest : int(lowest + std::floor(Unit() * (double(highest) - lowest + 1)));
}

}  // namespace engine
