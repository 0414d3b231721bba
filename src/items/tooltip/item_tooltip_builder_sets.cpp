// The end of a set piece's tooltip: which pieces the own character wears, and what exactly these grant together.
#include "data/rows/craft_rows.h"
#include "engine/base/text.h"
#include "items/tooltip/item_tooltip_builder.h"
#include "model/items/item_database.h"
#include "model/items/item_sets.h"
#include "model/units/player_state.h"

using namespace QelItemTooltipBuilder;

namespace {

// Adds a line for each bonus that is not 0 and whose class mask counts for the given class. An
// HPBonus of 100 becomes "HP Bonus : 100" for a class in its mask and gives no line for the
// others.
void AppendBonuses(TooltipLines& lines, const SET_ITEM& row, uint16_t classId) {
  const auto add = [&](std::string_view label, int value, const auto& mask) {
    if (value && QelItemSets::CountsFor(mask, classId))
      lines.push_back({.Text = fmt::format("{} : {}", label, value), .Color = Green});
  };
  // These labels are matched to sBonusStats and StatBonusClass by position, so their order must
  // stay that of the row's arrays.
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

// Outer blanks go first so that the asterisks stand at the ends, then the blanks they leave
// behind: "* Shell Set *" becomes "Shell Set". Asterisks inside the name stay.
std::string CleanSetName(std::string_view name) { return Trim(TrimEnd(TrimStart(Trim(name), "*"), "*")); }

}  // namespace

void QelItemTooltipBuilder::AppendSet(TooltipLines& lines, const QelItemBasic& basic) {
  const uint8_t set = QelItemSets::SetOf(basic.DwID);
  const QelPlayerState& player = QelPlayerState::Current();
  const uint32_t worn = QelItemSets::PiecesOf(set, player.Equipped);
  const SET_ITEM* combination = QelItemSets::BonusOf(set, worn);
  // When the worn pieces have no row of their own, the full set's row still supplies the name.
  // With neither row nothing is added.
  const SET_ITEM* header = combination ? combination : QelItemSets::BonusOf(set, QelItemSets::kAllPieces);
  if (!header) return;
  if (std::string name = CleanSetName(header->SetName); !name.empty())
    lines.push_back({.Text = std::move(name), .Color = Gold, .Center = true});
  lines.push_back({.Text = fmt::format("{} / {}", std::popcount(worn), std::size(QelItemSets::kSlots)),
                   .Color = worn == QelItemSets::kAllPieces ? Green : White,
                   .Center = true});
  for (const auto& [piece, slot, bit] : QelItemSets::kSlots) {
    // The name is that of the item in the character's slot, which need not be the item the tooltip
    // is for.
    const std::string name = QelItemDatabase::Resolve(player.Equipped[slot].ItemId).DisplayName();
    lines.push_back({.Text = worn & bit ? fmt::format("{} : {}", piece, name) : std::string(piece),
                     .Color = worn & bit ? Green : Dim});
  }
  // Tests combination and not header: the fallback row would list bonuses that the worn pieces do
  // not grant.
  if (combination && combination->bVisibleInGame) AppendBonuses(lines, *combination, player.ClassId);
}
