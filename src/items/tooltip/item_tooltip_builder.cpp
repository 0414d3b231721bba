/*
 * Builds the coloured lines that describe an item. Build resolves the id and lets a Writer append
 * line after line, so the order of calls in Write is the order on screen. Requirements are
 * compared with the current player and turn red when unmet. BuildShop takes the finished lines and
 * swaps the ordinary price for a buying price. QelPathosTip gives the long and short text for
 * pathos items, both from the parts that TryParts finds.
 */
#include "items/tooltip/item_tooltip_builder.h"

#include "engine/base/format.h"
#include "engine/base/text.h"
#include "kit/amount_text.h"
#include "kit/code_text.h"
#include "model/items/item_craft_tables.h"
#include "model/items/item_database.h"
#include "model/items/item_slot_map.h"
#include "model/items/item_wear_check.h"
#include "model/texts/notice_colors.h"
#include "model/texts/zarn_tables.h"
#include "model/units/player_state.h"
#include "ui/core/ui_icons.h"

using namespace QelItemTooltipBuilder;

namespace {

// Looked up by ByClass through NameOrNumber, so a class without an entry still gets a line: 140
// shows as "Type 140".
constexpr CodeText kItemClasses[] = {
    {11, "Dagger"},
    {21, "One-handed Sword"},
    {22, "Two-handed Sword"},
    {31, "Axe"},
    {32, "Two-handed Axe"},
    {41, "Club"},
    {42, "Two-handed Club"},
    {51, "Spear"},
    {52, "Long Spear"},
    {60, "Shield"},
    {70, "Bow"},
    {71, "Crossbow"},
    {80, "Long Bow"},
    {91, "Earring"},
    {92, "Necklace"},
    {93, "Ring"},
    {94, "Belt"},
    {95, "Lune Item"},
    {96, "Jewelry"},
    {97, "Potion"},
    {98, "Scroll"},
    {100, "Launcher"},
    {110, "Staff"},
    {120, "Arrow"},
    {130, "Javelin"},
    {210, "Warrior Armor"},
    {220, "Rogue Armor"},
    {230, "Magician Armor"},
    {240, "Priest Armor"},
    {251, "Others"},
    {255, "Consumable"},
};
// Unlike the other two tables, this one has no fallback: a race without an entry gets no line.
constexpr CodeText kRaces[] = {
    {1, "Ka Arktorvak"},
    {2, "Ka Torvak"},
    {3, "Ka Wrinkle Torvak"},
    {4, "Ka Puri Torvak"},
    {5, "Pury Torvak Magician"},
    {6, "Vozezu"},
    {11, "El Barbarian"},
    {12, "El Man"},
    {13, "El Woman"},
    {14, "Vozezu"},
};
// The four basic classes appear under three numbers each, such as 1, 101 and 201 for Warrior. The
// specialised ones have a name of their own for each number.
constexpr CodeText kClasses[] = {
    {1, "Warrior"},
    {101, "Warrior"},
    {201, "Warrior"},
    {2, "Rogue"},
    {102, "Rogue"},
    {202, "Rogue"},
    {3, "Magician"},
    {103, "Magician"},
    {203, "Magician"},
    {4, "Priest"},
    {104, "Priest"},
    {204, "Priest"},
    {5, "Offensive Warrior"},
    {6, "Defensive Warrior"},
    {7, "Archer"},
    {8, "Assassin"},
    {9, "Offensive Magician"},
    {10, "Pet Magician"},
    {11, "Healing Priest"},
    {12, "Cursing Priest"},
    {105, "Berserker"},
    {106, "Guardian"},
    {107, "Hunter"},
    {108, "Penetrator"},
    {109, "Sorcerer"},
    {110, "Necromancer"},
    {111, "Shaman"},
    {112, "Dark Priest"},
    {205, "Blade"},
    {206, "Protector"},
    {207, "Ranger"},
    {208, "Assassin"},
    {209, "Mage"},
    {210, "Enchanter"},
    {211, "Cleric"},
    {212, "Druid"},
};

// Write starts its price line with this text and BuildShop finds that line by it. If the two
// differed, the shop would show both prices.
constexpr std::string_view kPriceStart = "Price :";

std::string NameOrNumber(std::span<const CodeText> names, int code, std::string_view kind) {
  const std::string_view name = TextFor(names, code);
  return name.empty() ? fmt::format("{} {}", kind, code) : std::string(name);
}

// A higher percentage shortens the interval: 120 at 125% becomes 96, "Very Fast", while 120
// without a percentage stays "Fast". Each limit belongs to the slower side, so 150 is "Slow" and
// 180 "Very Slow". A percentage of 0 or less leaves the interval alone.
std::string_view AttackSpeedLabel(int interval, int percent) {
  const float scaled = percent > 0 ? float(interval) * 100 / float(percent) : float(interval);
  if (scaled < 100) return "Very Fast";
  if (scaled < 130) return "Fast";
  if (scaled < 150) return "Normal";
  return scaled < 180 ? "Slow" : "Very Slow";
}

// Serves for a single Write, which moves the lines out. It keeps references to the shown and the
// resolved item, so it must not outlive them.
class Writer {
 public:
  // The item must have resolved, as its Basic is dereferenced here. An item without an Ext gets a
  // default one, which spares the methods below a check.
  Writer(const TooltipItem& shown, const QelItemResolved& item)
      : _shown(shown), _item(item), _basic(*item.Basic), _ext(item.Ext.value_or(QelItemExt())) {}

  TooltipLines Write() {
    // Also the starting colour for the remark lines further down.
    const Color nameColor = QelNoticeColors::ItemTypeColor(_ext.ByMagicOrRare, _basic.ByNeedRace);
    Centred(_item.DisplayName(), nameColor);
    AddKind();
    AddAttack();
    AddWear();
    AddBonuses();
    AddNeeds();
    if (auto pathos = QelPathosTip::TryDescribe(_item)) Left(*pathos, Green);
    for (auto& line : QelZarnTables::CollectRemarkLines(_basic.SzRemark, nameColor)) Left(line.Text, line.Color);
    AddType();
    const int32_t price = QelItemDatabase::GetBuyPrice(_item.ItemId);
    if (price > 0) Centred(fmt::format("{} {} Vuvi", kPriceStart, Grouped(price)), Gold);
    AddSouls();
    if (_shown.showSet) AppendSet(_lines, _basic);
    return std::move(_lines);
  }

 private:
  void Left(std::string text, Color color = White) { _lines.push_back({.Text = std::move(text), .Color = color}); }
  void Centred(std::string text, Color color = White) {
    _lines.push_back({.Text = std::move(text), .Color = color, .Center = true});
  }
  void Value(std::string_view label, int value, Color color = White) {
    Left(fmt::format("{} : {}", label, Grouped(value)), color);
  }

  void AddKind() {
    // A stackable item shows its count in place of its class, and a single piece shows neither.
    // Costumes go without a class line too.
    if (_item.IsStackable()) {
      if (_shown.count >= 2) Centred(fmt::format("Count: {}", Grouped(_shown.count)));
    } else if (_basic.ByClass != QelItemSlotMap::KindCospre) {
      Centred(NameOrNumber(kItemClasses, _basic.ByClass, "Type"));
    }
    // Red needs a known race that differs; while the player's race is 0, the line stays white.
    if (const std::string_view race = TextFor(kRaces, _basic.ByNeedRace); !race.empty())
      Centred(std::string(race), !_player.Race || _player.Race == _basic.ByNeedRace ? White : Red);
    if (const uint8_t need = _basic.ByNeedClass)
      Centred(NameOrNumber(kClasses, need, "Class"), QelItemWearCheck::MeetsClass(_player.ClassId, need) ? White : Red);
  }

  // The sign picks the word and the number is shown without it: -15 gives "Decrease Dodging Rate
  // by 15%". Zero gives no line.
  void AddRate(std::string_view what, int percent) {
    if (percent) Left(fmt::format("{} {} by {}%", percent > 0 ? "Increase" : "Decrease", what, std::abs(percent)));
  }

  void AddAttack() {
    if (_item.Damage() > 0) Value("Attack Power", _item.Damage());
    // Speed and range are shown just for what is worn in a weapon's place, even if other items
    // have values there.
    const bool held = QelItemSlotMap::IsWeaponPlug(_basic.ByAttachPoint);
    if (held && _basic.SiAttackInterval > 0)
      Left(
          fmt::format("Attack Speed : {}", AttackSpeedLabel(_basic.SiAttackInterval, _ext.SiAttackIntervalPercentage)));
    // Stored in tenths: 25 is shown as 2.50. The weight below works the same way.
    if (held && _basic.SiAttackRange > 0) Left(Fill("Effective Range : {0:0.00}", _basic.SiAttackRange / 10.0));
    AddRate("Attack Power", _ext.SiHitRate);
    AddRate("Dodging Rate", _ext.SiEvationRate);
  }

  void AddWear() {
    if (_basic.SiWeight > 0) Left(Fill("Weight : {0:0.00}", _basic.SiWeight / 10.0));
    // A maximum of 1 or less means that the item doesn't wear out, the same limit that is used for
    // picked-up loot.
    if (_item.MaxDurability() > 1) {
      Value("Max Durability", _item.MaxDurability());
      // A negative durability leaves the line out, while 0 is shown, as a broken item should be
      // told apart.
      if (_shown.durability >= 0) Value("Current Durability", _shown.durability);
    }
    if (_item.Defense() > 0) Value("Defense Ability", _item.Defense());
  }

  void AddBonuses() {
    // The order of this table is the order on screen.
    const std::pair<std::string_view, int> bonuses[] = {
        {"Defense Ability (Dagger)", _ext.SiDefenseRateDagger},
        {"Defense Ability (Sword)", _ext.SiDefenseRateSword},
        {"Defense Ability (Club)", _ext.SiDefenseRateBlow},
        {"Defense Ability (Ax)", _ext.SiDefenseRateAxe},
        {"Defense Ability (Spear)", _ext.SiDefenseRateSpear},
        {"Defense Ability (Arrow)", _ext.SiDefenseRateArrow},
        {"Flame Damage", _ext.ByDamageFire},
        {"Glacier Damage", _ext.ByDamageIce},
        {"Lightning Damage", _ext.ByDamageThuner},
        {"Poison Damage", _ext.ByDamagePoison},
        {"HP Absorbed", _ext.ByStillHP},
        {"MP Damage", _ext.ByDamageMP},
        {"MP Absorbed", _ext.ByStillMP},
        {"Repel Physical Attack", _ext.ByReturnPhysicalDamage},
        {"Strength Bonus", _ext.SiBonusStr},
        {"Health Bonus", _ext.SiBonusSta},
        {"Dexterity Bonus", _ext.SiBonusDex},
        {"Intelligence Bonus", _ext.SiBonusInt},
        {"Magic Power Bonus", _ext.SiBonusMagicAttak},
        {"HP Bonus", _ext.SiBonusHP},
        {"MP Bonus", _ext.SiBonusMSP},
        {"Resistance to Flame", _ext.SiRegistFire},
        {"Resistance to Glacier", _ext.SiRegistIce},
        {"Resistance to Lightning", _ext.SiRegistElec},
        {"Resistance to Magic", _ext.SiRegistMagic},
        {"Resistance to Poison", _ext.SiRegistPoison},
        {"Resistance to Curse", _ext.SiRegistCurse},
    };
    // Zero means no bonus. A negative value is listed as well, in the same green.
    for (const auto& [label, value] : bonuses)
      if (value) Value(label, value, Green);
  }

  // Needs below shownFrom stay hidden even when the player doesn't meet them: a required strength
  // of 40 gives no line, 50 does.
  void AddNeed(std::string_view label, int need, int have, int shownFrom = 50) {
    if (need >= shownFrom) Value(label, need, have >= need ? White : Red);
  }

  void AddNeeds() {
    // The level is shown from 2 on, since the usual limit of 50 would hide most of its range.
    AddNeed("Required Level", _item.NeedLevel(), _player.Level, 2);
    // What worn items add counts towards the need, here and for the other attributes.
    AddNeed("Required Strength", _item.NeedStr(), _player.Str + _player.StrItem);
    AddNeed("Required Health", _item.NeedSta(), _player.Sta + _player.StaItem);
    AddNeed("Required Dexterity", _item.NeedDex(), _player.Dex + _player.DexItem);
    AddNeed("Required Intelligence", _item.NeedInt(), _player.Intel + _player.IntelItem);
    AddNeed("Required Magic Power", _item.NeedCha(), _player.Cha + _player.ChaItem);
  }

  void AddType() {
    constexpr const char* kGrades[] = {"Low Class Item", "Middle Class Item", "High Class Item"};
    // The cap keeps the index below within the three names: grade 2 with a soul bind of 2 makes 4,
    // is cut to 3 and reads "High Class Item". The test for more than 0 guards the lower end.
    const int grade = std::min(_basic.ByGrade + _ext.BySoulBind, 3);
    const bool package = _ext.ByMagicOrRare == QelItemAttrib::Package;
    // Packages are left out here even when IsReverse counts them in.
    if (QelItemGrade::IsReverse(_ext.ByMagicOrRare) && !package) Centred("Reverse item", Green);
    if (QelItemGrade::IsUnique(_ext.ByMagicOrRare)) Centred("Unique", Green);
    if (_ext.ByMagicOrRare == QelItemAttrib::Upgrade && grade > 0) Left(kGrades[grade - 1], Green);
  }

  void AddSouls() {
    if (_basic.BySoulStone) Left("Soul socket", Ivory);
    for (uint16_t soul : _shown.souls) {
      const auto stone = soul ? QelItemCraftTables::TrySoul(soul) : std::nullopt;
      // Empty sockets and numbers without a table entry are passed over.
      if (!stone) continue;
      if (!stone->Name.empty())
        _lines.push_back(
            {.Text = std::string(stone->Name), .Color = Ivory, .Icon = QelUiIcons::GetSoulIcon(stone->Icon)});
      // The bonus text may hold several lines; each becomes a tooltip line and blank ones are
      // dropped.
      for (const std::string& bonus : Split(stone->Bonus, "\n"))
        if (!bonus.empty()) Left(bonus, Green);
    }
  }

  const TooltipItem& _shown;
  const QelItemResolved& _item;
  const QelItemBasic& _basic;
  // A copy, because the default that stands in for a lacking Ext is a temporary and a reference to
  // it would dangle.
  const QelItemExt _ext;
  const QelPlayerState& _player = QelPlayerState::Current();
  TooltipLines _lines;
};

// forClass views string literals, so it stays valid after the function that made it returns. It
// must not be empty, as TryShort reads its first letter.
struct Pathos {
  bool defence = false, boosted = false;
  std::string_view forClass;
};

std::string_view ClassFromText(std::string_view text) {
  constexpr std::pair<std::string_view, std::string_view> kWords[] = {
      {"warrior", "Warrior"}, {"rogue", "Rogue"}, {"magician", "Magician"}, {"mage", "Magician"}, {"priest", "Priest"}};
  // The first word in the table that occurs wins, wherever it stands in the text: one that names
  // both priest and warrior gives "Warrior".
  for (const auto& [word, name] : kWords)
    if (ContainsFold(text, word)) return name;
  return "All";
}

std::optional<Pathos> TryParts(const QelItemResolved& item) {
  // Four models for attack, one for each class, and then four for defence.
  constexpr uint32_t kFirstModel = 50860000;
  constexpr std::string_view kModelClasses[] = {"Warrior", "Rogue", "Magician", "Priest"};
  if (!item.Ok()) return std::nullopt;
  const std::string name = item.DisplayName();
  // Either sign is enough: the place where it is worn or the word in its name.
  if (item.Basic->ByAttachPoint != ItemSlotCosprePathosGloves && !ContainsFold(name, "pathos")) return std::nullopt;
  const bool boosted = ContainsFold(name, "boost");
  // The subtraction is unsigned, so a model below the first wraps to a huge number and fails the
  // test. Model 50860005 gives 5: defence, and 5 % 4 = 1 is Rogue.
  if (const uint32_t model = item.Basic->DwIDResrc - kFirstModel; model < 8)
    return Pathos{.defence = model >= 4, .boosted = boosted, .forClass = kModelClasses[model % 4]};
  // For other models the name decides. Attack wins if both words occur, and with neither the item
  // isn't described at all.
  const bool attack = ContainsFold(name, "attack");
  if (!attack && !ContainsFold(name, "defense")) return std::nullopt;
  return Pathos{.defence = !attack,
                .boosted = boosted,
                .forClass = ClassFromText(fmt::format("{} {}", name, item.Basic->SzRemark))};
}

}  // namespace

TooltipLines QelItemTooltipBuilder::Build(const TooltipItem& shown) {
  const QelItemResolved item = QelItemDatabase::Resolve(shown.itemId);
  // Answered before a Writer is made, because the Writer needs the item's Basic.
  if (!item.Ok()) return {{.Text = "Unknown Item", .Color = Red, .Center = true}};
  return Writer(shown, item).Write();
}

TooltipLines QelItemTooltipBuilder::BuildShop(uint32_t itemId, int64_t goldOnHand) {
  TooltipLines lines = Build({.itemId = itemId});
  // The ordinary price would otherwise stand beside the buying price added below.
  std::erase_if(lines, [](const QelTooltipLine& line) { return line.Text.starts_with(kPriceStart); });
  const int32_t price = QelItemDatabase::GetBuyPrice(itemId);
  lines.push_back({.Text = price < 1 ? "Buy Price : Free" : fmt::format("Buy Price : {} Vuvi", Grouped(price)),
                   .Color = Gold,
                   .Center = true});
  // A negative amount asks for the player's own gold, so a caller may pass another sum, 0
  // included.
  if (goldOnHand < 0) goldOnHand = QelPlayerState::Current().Gold;
  if (goldOnHand < price) lines.push_back({.Text = "Not enough Vuvi", .Color = Red, .Center = true});
  return lines;
}

std::optional<std::string> QelPathosTip::TryDescribe(const QelItemResolved& item) {
  const auto pathos = TryParts(item);
  if (!pathos) return std::nullopt;
  // A boosted defence item for the Rogue reads "Defense Ability (Rogue) Boosted".
  return fmt::format("{} ({}){}", pathos->defence ? "Defense Ability" : "Attack Power", pathos->forClass,
                     pathos->boosted ? " Boosted" : "");
}

std::optional<std::string> QelPathosTip::TryShort(uint32_t itemId) {
  const auto pathos = TryParts(QelItemDatabase::Resolve(itemId));
  if (!pathos) return std::nullopt;
  // The same item reads "R DEF+" here. An item for no particular class starts with the A of "All".
  return fmt::format("{} {}{}", pathos->forClass[0], pathos->defence ? "DEF" : "ATK", pathos->boosted ? "+" : "");
}
