// Numbers that the tables and their readers share.
#pragma once

namespace DefineGame {

// Size of m_ItemExtensionArray, which makes 199 the highest table of variants that an item id can
// name.
constexpr int MAX_ITEM_EXTENSION = 200;
constexpr uint32_t ITEM_ID_HUNT = 900005000;
constexpr int UIITEM_TYPE_ONLYONE = 0, UIITEM_TYPE_COUNTABLE = 1, UITEIM_TYPE_GOLD = 2;
constexpr int MAX_ACTION_COUNT = 3, MAX_NPC_MENU = 8;
constexpr int ACHIEVE_MONSTER_TYPE_COUNT = 2, ACHIEVE_MONSTER_COUNT = 4;
constexpr int QUEST_MONSTER_GROUP = 4, QUEST_MONSTER_COUNT = 4;
constexpr int ORIGIN_ITEM_COUNT = 6, EXCHANGE_ITEM_COUNT = 6;
constexpr uint32_t COLOR_YELLOW = 0xFFFFFF00;

// Each channel is cut to its low 8 bits before the shift, so 256 becomes 0. ARGB32_PACK(255, 255,
// 255, 0) gives 0xFFFFFF00.
constexpr uint32_t ARGB32_PACK(uint32_t a, uint32_t r, uint32_t g, uint32_t b) {
  return (a & 255) << 24 | (r & 255) << 16 | (g & 255) << 8 | (b & 255);
}

}  // namespace DefineGame
