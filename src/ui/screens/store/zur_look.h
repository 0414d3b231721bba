// The colours of the cash shop's window, and the parts that its pages share.
#pragma once
#include "ui/core/kit/panel.h"
#include "ui/core/kit/text_look.h"

namespace zur_look {

inline constexpr Color kCard{0.16f, 0.14f, 0.11f, 0.95f};
inline constexpr Color kGold{0.776f, 0.631f, 0.353f}, kCream{0.949f, 0.902f, 0.788f};

constexpr Look Words(Color color, float size, Align align = Align::Left, FontStyle style = FontStyle::Plain) {
  return {.color = kClear, .text = color, .size = size, .style = style, .align = align};
}
constexpr Look Price(float size, Align align = Align::Left) { return Words(kGold, size, align, FontStyle::Bold); }

// The canvas has small units, in which the usual letters would be hard to read.
inline constexpr Look kButton = look::Sized(look::kButton, 17), kMainButton = look::Sized(look::kMainButton, 18);
inline constexpr Look kInput = look::Sized(look::kField, 17);

// A text of the tables or the catalogue, whose colour marks show as colours.
Text& AddRichText(const Panel&, std::string_view name, const Place&, std::string_view text, const Look&);
// An item's icon in the frame of a slot.
TexImage& AddIcon(const Panel&, const Place& frame, uint32_t itemId);

inline constexpr float kIconRim = 4;  // by which that frame is wider than the icon, on each side

}  // namespace zur_look
