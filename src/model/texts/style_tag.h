// The markup in the texts of the game tables.
#pragma once
#include "engine/base/math.h"
#include "kit/engine.h"

/// What one tag means: "<color=@red@>", "<font color=#FF0000>", "</font>", "<br>", "<selfname>" and so on.
struct StyleTag {
  enum Kind { Skip, OpenColor, CloseColor, LineBreak, Literal };  // Skip: bold and the like

  Kind kind = Skip;
  Color color = kClear;
  std::string literal;  // stands for the tag
  std::string_view source;

  /// The tag that the text begins with, if it does.
  static std::optional<StyleTag> TryRead(std::string_view text);

  /// Hands on the tags of a text, and the characters between them one by one.
  template <class OnTag, class OnChar>
  static void Walk(std::string_view text, OnTag onTag, OnChar onChar) {
    while (!text.empty()) {
      size_t taken = 1;
      if (auto tag = TryRead(text)) {
        onTag(*tag);
        taken = tag->source.size();
      } else if (!text.starts_with("<<")) {  // shows as one
        onChar(text[0]);
      }
      text.remove_prefix(taken);
    }
  }
};

std::optional<Color> TryReadTagColor(
    std::string_view body);  // what stands between the brackets: a name or a number after "="
std::optional<Color> TryParseHexColor(std::string_view text);  // RGB, RRGGBB or RRGGBBAA
