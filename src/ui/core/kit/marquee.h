// Marquee: a line of text that runs through its parent from right to left.
//
//   _marquee.Start(*_text, notice);
//   if (!_marquee.Advance(140 * float(Clock::RealDelta()))) StartNext();      // every frame
#pragma once
#include "engine/ui/text.h"
#include "kit/engine.h"

class Marquee {
 public:
  // The line begins `margin` units behind the right edge and has ended when it is as far past the left one.
  void Start(Text& label, std::string_view line, float margin = 0);
  bool Advance(float distance);  // false once it has run out
  bool Running() const { return bool(_label); }

 private:
  Ref<Text> _label;
  float _end = 0;
};
