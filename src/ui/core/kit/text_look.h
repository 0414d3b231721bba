// Looks for texts in a size or a colour of one's own.
//
//   window.AddLabel("Title", At(0, 8, 380, 22), "Reward", look::Bold(15, kWhite));
//   window.AddButton("Close", At(196, 30, 82, 22), "Close", look::Sized(look::kButton, 12), [this] { Close(); });
#pragma once
#include "ui/core/kit/look.h"

namespace look {

constexpr Look Bold(float size, Color color, Align align = Align::Center) {
  return {.color = kClear, .text = color, .size = size, .style = FontStyle::Bold, .align = align};
}

constexpr Look Sized(Look look, float size) {
  look.size = size;
  return look;
}

}  // namespace look
