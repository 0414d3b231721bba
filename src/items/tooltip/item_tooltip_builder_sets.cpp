// The end of a set piece's tooltip: which pieces the own character wears, and what exactly these grant together.
#include "data/game_database.h"
#include "data/game_database_loader.h"
#include "data/rows/craft_rows.h"
#include "engine/base/text.h"
#include "items/tooltip/item_tooltip_builder.h"
#include "model/items/item_database.h"
#include "model/units/player_state.h"

using namespace QelItemTooltipBuilder;

namespace {

struct SetSlot {
  std::string_view piece;
  QelInventoryLayout::EquipSlot slot;
  uint32_t bit;
};
constexpr SetSlot kSetSlots[] = {
    {"Helmet", QelInventoryLayout::Head, 2},    {"Pauldron", QelInventoryLayout::Upper, 16},
    {"Pads", QelInventoryLayout::Lower, 512},   {"Gloves", QelInventoryLayout::Gloves, 2048},
    {"Boots", QelInventoryLayout::Shoes, 4096},
};
constexpr uint32_t kSetBitFull = 6674, kKeysPerSet = 10000;
constexpr uint8_t kFirstSetNumber = 100;  // an item's needed race from here on is the number of its set

// Warrior, rogue, magician, priest and the fifth family; none for a class that has no family.
std::optional<size_t> SetClassIndex(uint16_t classId) {
  const size_t code = classId % 100;
  if (code < 1 || code > 15) return std::nullopt;
  return code <= 4 ? code - 1 : std::min<size_t>((code - 5) / 2, 4);
}

void AppendBonuses(TooltipLines& lines, const SET_ITEM& row, std::optional<size_t> classIndex) {
  const auto add = [&](std::string_view label, int value, const auto& mask) {
    if (value && (!classIndex || mask[*classIndex]))
      lines.push_back({.Text = fmt::format("{} : {}", label, value), .Color = Green});
  };
  constexpr std::string_view kStats[] = {"Strength Bonus", "Health Bonus", "Dexterity Bonus", "Intelligence Bonus",
                                         "Magic Power Bonus"};
  constexpr std::string_view kResistances[] = {"Resistance to Flame",     "Resistance to Glacier",
                                               "Resistance to Lightning", "Resistance to Magic",
                                               "Resistance to Curse",     "Resistance to Poison"};
  add("HP Bonus", row.HPBonus, row.HPBonusClass);
  add("MP Bonus", row.MPBonus, row.MPBonusClass);
  for (size_t i = 0; i < std::size(kStats); ++i) add(kStats[i], row.sBonusStats[i], row.StatBonusClass[i]);
  for (size_t i = 0; i < std::size(kResistances); ++i)
    add(kResistances[i], row.sBonusResistance[i], row.ResistanceBonusClass[i]);
  add("XP Bonus %", row.XPBonusPercent, row.XPBonusClass);
  add("Coin Bonus %", row.CoinBonusPercent, row.CoinBonusClass);
  add("Drop Bonus %", row.DropBonusPercent, row.DropBonusClass);
  add("Attack Bonus", row.APBonus, row.APBonusClass);
  add("Defense Bonus", row.ACBonus, row.ACBonusClass);
  add("Weight Bonus", row.MaxWeightBonus, row.MaxWeightBonusClass);
  add("NP Bonus", row.NPBonus, row.NPBonusClass);
}

std::string CleanSetName(std::string_view name) { return Trim(TrimEnd(TrimStart(Trim(name), "*"), "*")); }

}  // namespace

void QelItemTooltipBuilder::AppendSet(TooltipLines& lines, const QelItemBasic& basic) {
  const CGameDatabase* tables = basic.ByNeedRace >= kFirstSetNumber ? QelGameDatabaseLoader::Db() : nullptr;
  if (!tables) return;
  const QelPlayerState& player = QelPlayerState::Current();
  TooltipLines pieces;
  uint32_t wornBits = 0;
  for (const SetSlot& each : kSetSlots) {
    const QelItemResolved item = QelItemDatabase::Resolve(player.Equipped[each.slot].ItemId);
    const bool worn = item.Ok() && item.Basic->ByNeedRace == basic.ByNeedRace;
    if (worn) wornBits |= each.bit;
    pieces.push_back({.Text = worn ? fmt::format("{} : {}", each.piece, item.DisplayName()) : std::string(each.piece),
                      .Color = worn ? Green : Dim});
  }

  const uint32_t firstKey = basic.ByNeedRace * kKeysPerSet;
  const SET_ITEM* combination = wornBits ? tables->m_SetItemArray.Find(firstKey + wornBits) : nullptr;
  const SET_ITEM* header = combination ? combination : tables->m_SetItemArray.Find(firstKey + kSetBitFull);
  if (!header) return;
  if (std::string name = CleanSetName(header->SetName); !name.empty())
    lines.push_back({.Text = std::move(name), .Color = Gold, .Center = true});
  lines.push_back({.Text = fmt::format("{} / {}", std::popcount(wornBits), std::size(kSetSlots)),
                   .Color = wornBits == kSetBitFull ? Green : White,
                   .Center = true});
  lines.insert(lines.end(), pieces.begin(), pieces.end());
  if (combination && combination->bVisibleInGame) AppendBonuses(lines, *combination, SetClassIndex(player.ClassId));
}
