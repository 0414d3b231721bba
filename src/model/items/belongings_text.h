// A character's gold and items as one line, by which scripts hold the client's against the server's:
//
//   gold=1200 worn6=110010007x1/5000 bag0=140010000x20
#pragma once

struct QelItemData;

std::string SlotsText(std::string_view name, std::span<const QelItemData> slots);  // those that aren't empty

template <class Character>
std::string BelongingsText(const Character& character) {
  return fmt::format("gold={}", character.Gold) + SlotsText("worn", character.Equipped) +
         SlotsText("bag", character.Inventory) + SlotsText("costume", character.Cospre) +
         SlotsText("magic", character.MagicBags);
}
