/*
 * Compares the player's race, class, level, rank, title and stats with what an item asks for.
 * CanEquip builds a table of conditions with their refusal texts and walks it in order, so the
 * first unmet condition decides the message. The race and class rules are functions of their own
 * that can also be asked alone.
 */
#include "model/items/item_wear_check.h"

#include "model/chat/msg_bus.h"
#include "model/items/item_resolved.h"
#include "model/units/player_state.h"

namespace QelItemWearCheck {

bool CanEquip(const QelItemResolved& item, const QelPlayerState& player, bool announce) {
  // An item that isn't Ok is refused without a message, even with announce set. The table below
  // reads item.Basic and relies on this test.
  if (!item.Ok()) return false;
  const struct {
    bool met;
    std::string_view refusal;
  } needs[] = {
      {MeetsRace(player.Race, item.Basic->ByNeedRace),
       "You cannot equip this item.  This item is designed for a different race."},
      {MeetsClass(player.ClassId, item.Basic->ByNeedClass),
       "You cannot equip this item.  This item is not designed for your character's specialty."},
      {player.Level >= item.NeedLevel(), "You cannot equip this item because your level is too low"},
      {player.Rank >= item.NeedRank(), "You cannot equip this item because of your class."},
      {player.Title >= item.NeedTitle(), "You cannot equip this item because your title is too low."},
      {player.Str + player.StrItem >= item.NeedStr(),
       "You cannot equip this item because you don't have enough Strength stat points."},
      {player.Sta + player.StaItem >= item.NeedSta(),
       "You cannot equip this item because you don't have enough Health stat points."},
      {player.Dex + player.DexItem >= item.NeedDex(),
       "You cannot equip this item because you don't have enough Dexterity stat point"},
      {player.Intel + player.IntelItem >= item.NeedInt(),
       "You cannot equip this item because you don't have enough Intelligence stat point"},
      {player.Cha + player.ChaItem >= item.NeedCha(),
       "You cannot equip this item because you don't have enough Magic Power stat point"},
  };
  for (const auto& need : needs) {
    if (need.met) continue;
    if (announce) QelMsgBus::PostMsg(need.refusal, Color{1, 0.23f, 0.23f, 1});
    return false;
  }
  return true;
}

bool MeetsRace(uint8_t myRace, uint8_t needRace) {
  // binary_search needs this list in ascending order. A needRace outside it restricts nobody: 5
  // passes for every race, 11 only for race 11.
  static constexpr uint8_t kRaces[] = {1, 2, 3, 4, 11, 12, 13};
  return needRace == myRace || !std::ranges::binary_search(kRaces, needRace);
}

// Items are made for one of the four families, which has three classes in each nation, or for one class.
bool MeetsClass(uint16_t myClass, uint16_t needClass) {
  // 107 and 207 both become 7. Ids outside 101 to 299 become 0, which fits no needClass from 1 to
  // 12.
  const int mine = myClass > 100 && myClass < 300 ? myClass % 100 : 0;  // the nations have the same classes
  if (needClass == 0) return true;
  // Family 2 takes 2, 7 and 8, as 2 * 2 + 3 = 7 and 2 * 2 + 4 = 8.
  if (needClass <= 4) return mine == needClass || mine == needClass * 2 + 3 || mine == needClass * 2 + 4;
  // Up to 12 the class fits in either nation; above that the full id has to be equal.
  return needClass <= 12 ? mine == needClass : myClass == needClass;
}

}  // namespace QelItemWearCheck
