/*
 * Reads the one markup tag that a text begins with and says what it stands for: markup to pass
 * over, a colour opened or closed, a line break, or literal words. Without a result the walker in
 * the header treats the bracket as an ordinary character. Colour values are tried as hex digits
 * first and as names after that. The tag's source is a view into the caller's text, so that text
 * has to outlive the tag.
 */
#include "model/texts/style_tag.h"

#include "engine/base/text.h"
#include "model/units/player_state.h"

static bool IsOneOf(std::string_view text, std::initializer_list<std::string_view> names) {
  return std::any_of(names.begin(), names.end(), [&](std::string_view name) { return EqualFold(text, name); });
}

std::optional<StyleTag> StyleTag::TryRead(std::string_view text) {
  static constexpr int kLongest = 80;  // characters before the ">", of at most 3 bytes each
  if (!text.starts_with('<')) return {};
  // Looks at 241 bytes at most, room for 80 characters of 3 bytes and the closing bracket, so an
  // unclosed bracket never costs a scan of the whole text. Units then holds shorter characters to
  // the same limit.
  size_t end = text.substr(0, 3 * kLongest + 1).find('>');
  if (end == text.npos || Units(text.substr(0, end)) > kLongest) return {};

  std::string body = Trim(text.substr(1, end - 1));
  StyleTag tag{.source = text.substr(0, end + 1)};
  if (body.empty() || IsOneOf(body, {"b", "/b", "i", "/i", "u", "/u", "font"})) return tag;
  if (IsOneOf(body, {"p", "/p", "br"})) {
    tag.kind = LineBreak;
  } else if (IsOneOf(body, {"/font", "/color"})) {
    tag.kind = CloseColor;
  } else if (BeginsFold(body, "selfname")) {
    tag.kind = Literal;
    tag.literal = QelPlayerState::Current().Name;
    if (tag.literal.empty()) tag.literal = "you";
  } else if (body.find(' ') != body.npos && !ContainsFold(body, "color")) {
    tag.kind = Literal;
    tag.literal = body;
  } else if (!BeginsFold(body, "color") && !BeginsFold(body, "font")) {
    return {};
  } else if (auto color = TryReadTagColor(body)) {
    tag.kind = OpenColor;
    tag.color = *color;
  }
  // A colour tag whose value can't be read arrives here still as Skip, with its source set, so the
  // walker steps over all of it.
  return tag;
}

std::optional<Color> TryReadTagColor(std::string_view body) {
  static constexpr std::pair<std::string_view, Color> kNames[] = {
      {"green", {0.40f, 1.00f, 0.35f}}, {"yellow", {1.00f, 0.92f, 0.20f}}, {"lime", {0.20f, 1.00f, 0.30f}},
      {"red", {1.00f, 0.25f, 0.25f}},   {"orange", {1.00f, 0.55f, 0.15f}}, {"blue", {0.45f, 0.65f, 1.00f}},
      {"white", {1.00f, 1.00f, 1.00f}}, {"gold", {0.95f, 0.75f, 0.25f}},
  };
  size_t equals = body.find('=');
  if (equals == body.npos) return {};
  std::string trimmed = TrimEnd(TrimStart(Trim(body.substr(equals + 1)), "\"' "), "\"' ");
  std::string_view value = trimmed;
  // "@red@" loses its last sign here and its first one below, which leaves "red"; "@#F80" ends as
  // "F80".
  if (value.size() >= 2 && value.starts_with('@') && value.ends_with('@')) value.remove_suffix(1);
  if (value.starts_with('@')) value.remove_prefix(1);
  if (value.starts_with('#')) value.remove_prefix(1);
  if (auto color = TryParseHexColor(value)) return color;
  std::string name = Lower(value);
  for (const auto& [known, color] : kNames)
    if (name == known) return color;
  return {};
}

std::optional<Color> TryParseHexColor(std::string_view text) {
  std::string digits(text);
  // "F80" becomes "FF8800" and then "FF8800FF". The shift by 8 keeps FF8800 as the colour, and the
  // low byte, 255 / 255, gives an alpha of 1.
  if (digits.size() == 3) digits = {digits[0], digits[0], digits[1], digits[1], digits[2], digits[2]};
  if (digits.size() == 6) digits += "FF";
  if (digits.size() != 8 || digits.find_first_not_of("0123456789ABCDEFabcdef") != digits.npos) return {};
  // Can be dereferenced unchecked because the line above lets only eight hex digits through, which
  // fit 32 bits.
  uint32_t rgba = *ParseHex(digits);
  return Rgb(rgba >> 8, static_cast<float>(rgba & 0xFF) / 255);
}
