#pragma once

namespace engine {

/// Random numbers for play, never for secrets. Every owner has its own; a given seed repeats the same numbers.
class Random {
 public:
  Random();  // seeded by the platform
  explicit Random(std::uint64_t seed) : _state(seed) {}

  // For runs that are to repeat: from now on Random() takes its seeds from this one. 0: from the platform again.
  static void FixSeeds(std::uint64_t seed);

  double Unit();  // 0 to below 1
  float Range(float from, float to);
  int Below(int count);                  // 0 to count - 1; 0 when count is below 1
  int Between(int lowest, int highest);  // both ends included

 private:
  std::uint64_t Next();

  std::uint64_t _state;
};

}  // namespace engine
