#pragma once

// "Rizad" for nation 1 and "Va Revad" for nation 2.
constexpr std::string_view NationName(int nation, std::string_view otherwise = "") {
  if (nation == 1) return "Rizad";
  return nation == 2 ? "Va Revad" : otherwise;
}
