// What the own character does at its market stall. Outside the world nothing happens.
//
//   StallKeeper::Halt();                                       // before the stall is asked for
//   StallKeeper::SitDown(displayIds, {.buying = true});        // once it stands
#pragma once

namespace StallKeeper {

inline constexpr size_t kMostDisplayed = 4;  // items on the counter

struct Counter {
  bool offline = false;
  bool buying = false;
};

void Halt();
void Sit();  // without a counter
void SitDown(std::span<const uint32_t> displayIds, Counter);
void Display(std::span<const uint32_t> displayIds);
void RemoveCounter();
void StandUp();

// Why the server opens no buying stall.
std::string BuyingRefusal(int16_t code);

}  // namespace StallKeeper
