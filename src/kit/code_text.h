// A table of codes and the texts a player reads for them.
#pragma once

struct CodeText {
  int code;
  std::string_view text;
};

constexpr std::string_view TextFor(std::span<const CodeText> table, int code, std::string_view otherwise = "") {
  for (const CodeText& row : table)
    if (row.code == code) return row.text;
  return otherwise;
}
