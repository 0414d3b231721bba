// Lines of logs and lists with marked-up parts.
#pragma once
#include "engine/base/math.h"
#include "engine/base/text.h"
#include "kit/engine.h"

// What others wrote can't mark up anything: "<b>" reads "[b]".
inline std::string Escaped(std::string_view text) { return Replace(Replace(text, "<", "["), ">", "]"); }

inline std::string Coloured(std::string_view text, const Color& color) {
  auto byte = [](float part) { return int(std::lround(glm::clamp(part, 0.f, 1.f) * 255)); };
  return fmt::format("<color=#{:02X}{:02X}{:02X}>{}</color>", byte(color.r), byte(color.g), byte(color.b), text);
}
