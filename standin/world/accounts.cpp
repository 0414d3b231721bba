/*
 * Heroes are made here in two ways: from the rows of the sample files and from a player's request
 * for a new character. ReadRows fills the row types by the keys in their Fields, and MakeHero
 * copies a row into a Hero, dresses it and spends its points. A new character brings its own
 * attributes and gets a weapon and potions instead. Both ways end in Complete, after level,
 * attributes and items are set.
 */
#include "standin/world/accounts.h"

#include "model/items/item_slot_map.h"
#include "model/skills/skill_class_gate.h"
#include "net/records/own_character_records.h"
#include "standin/world/rows.h"
#include "standin/world/zone.h"

namespace {

// The file's rows. Items are named by where they are worn.
struct WornRow {
  // 0 means that nothing is worn there; MakeHero leaves such a place empty.
  uint32_t head = 0, upper = 0, shoulder = 0, right = 0, left = 0, lower = 0, gloves = 0, shoes = 0;
  static void Fields(FieldList& f) {
    f("head", &WornRow::head)("upper", &WornRow::upper)("shoulder", &WornRow::shoulder)("right", &WornRow::right);
    f("left", &WornRow::left)("lower", &WornRow::lower)("gloves", &WornRow::gloves)("shoes", &WornRow::shoes);
  }
  // Must keep the order of AllCharEquipToSlot, since MakeHero walks through both in step.
  std::array<uint32_t, 8> InOrder() const { return {head, upper, shoulder, right, left, lower, gloves, shoes}; }
};

struct CostumeRow {
  uint32_t wings = 0, gloves = 0, coat = 0, fairy = 0, talisman = 0, emblem = 0;
  static void Fields(FieldList& f) {
    f("wings", &CostumeRow::wings)("gloves", &CostumeRow::gloves)("coat", &CostumeRow::coat);
    f("fairy", &CostumeRow::fairy)("talisman", &CostumeRow::talisman)("emblem", &CostumeRow::emblem);
  }
};

struct HeroRow {
  // The place among the account's heroes. LoadBots does not look at it.
  uint32_t slot = 0;
  std::string name;
  uint8_t nation = 0, race = 0;
  uint16_t job = 0;
  uint8_t level = 1, face = 0, hair = 0, zone = kTown;
  std::vector<uint8_t> hairColor;
  int16_t cape = 0;
  float x = 0, z = 0;
  bool outlaw = false;
  WornRow worn;
  CostumeRow costume;
  std::vector<Creature::Drop> bag;
  static void Fields(FieldList& f) {
    f("slot", &HeroRow::slot)("name", &HeroRow::name)("level", &HeroRow::level);
    // The key is "class", which C++ does not allow as a member's name.
    f("race", &HeroRow::race)("class", &HeroRow::job);
    f("face", &HeroRow::face)("hair", &HeroRow::hair)("hairColor", &HeroRow::hairColor)("zone", &HeroRow::zone);
    f("cape", &HeroRow::cape)("worn", &HeroRow::worn)("costume", &HeroRow::costume);
    f("bag", &HeroRow::bag);
    f("nation", &HeroRow::nation)("x", &HeroRow::x)("z", &HeroRow::z)("outlaw", &HeroRow::outlaw);
  }
};

struct AccountRow {
  std::string name;
  uint8_t nation = 0, login = 1, select = 1;
  std::vector<HeroRow> characters;
  static void Fields(FieldList& f) {
    f("name", &AccountRow::name)("nation", &AccountRow::nation)("characters", &AccountRow::characters);
    f("login", &AccountRow::login)("select", &AccountRow::select);
  }
};

// What follows from the rest.
void Complete(Hero& hero) {
  hero.TakeLevel(hero.Level);
  hero.Authority = QelAuthorityType::User;
  // Weighs what the hero has by now, so items given later need a TellWeight.
  hero.Weight = hero.Load();
  hero.Gold = 10000;
  hero.GameCash = 2500;
  hero.ZarnBalance = 80;
  hero.PersonalSymbol = hero.TovriksSymbol = -1;
  hero.TagR = hero.TagG = hero.TagB = hero.TagA = 255;  // until it is given another colour
}

// The points of its level are spent, as most players would do it.
void SpendPoints(Hero& hero) {
  // Where the trees begin in Skills. Place 0 holds the points not spent yet, which is also where
  // SetLevel adds new ones.
  constexpr size_t kFirstTree = 5;
  using enum QelSkillClassGate::JobFamily;
  const auto family = QelSkillClassGate::GetJobFamily(hero.ClassId);
  const size_t main = family == Warrior ? Hero::Strength : family == Rogue ? Hero::Dexterity : Hero::Intelligence;
  // Level 1 has brought no points, so nothing is spent there.
  const int levels = hero.Level - 1;
  // Of each level's points one goes to Stamina and the rest to the main attribute, so together
  // they are levels * kStatPointsALevel, as many as SetLevel would have given.
  hero.spent[main] = int16_t(levels * (Hero::kStatPointsALevel - 1));
  hero.spent[Hero::Stamina] = int16_t(levels);
  // Adds to what is there, so the base attributes must be set before.
  std::ranges::transform(hero.Stat, hero.spent, hero.Stat.begin(), std::plus());

  const size_t trees = QelSkillClassGate::GetStage(hero.ClassId) == QelSkillClassGate::Stage::Master ? 4 : 3;
  const int points = levels * Hero::kSkillPointsALevel;
  // What can't be shared evenly stays unspent: 118 points over 4 trees are 29 each with 2 left
  // over, over 3 trees 39 each with 1 left over.
  std::fill_n(hero.Skills.begin() + kFirstTree, trees, uint8_t(points / trees));
  hero.Skills[0] = uint8_t(points % trees);
}

uint32_t FirstWeapon(uint16_t classId) {
  constexpr uint32_t kSword = 110010001, kStaff = 110040000, kDagger = 110050000;
  using enum QelSkillClassGate::JobFamily;
  const auto family = QelSkillClassGate::GetJobFamily(classId);
  // Whoever is neither warrior nor rogue gets the staff, in line with SpendPoints, which gives
  // them Intelligence.
  return family == Warrior ? kSword : family == Rogue ? kDagger : kStaff;
}

void GiveFirstItems(Hero& hero) {
  constexpr uint32_t kHpPotion = 140010000, kMpPotion = 140020000;
  hero.Equipped[QelInventoryLayout::HandRight] = NewItem(FirstWeapon(hero.ClassId));
  hero.Inventory[0] = NewItem(kHpPotion, 10);
  hero.Inventory[1] = NewItem(kMpPotion, 5);
}

Hero MakeHero(const HeroRow& row) {
  Hero hero;
  hero.Name = row.name;
  hero.Nation = row.nation;
  hero.Race = row.race;
  hero.ClassId = row.job;
  hero.Level = row.level;
  hero.Face = row.face;
  hero.Hair = row.hair;
  // A colour counts only with exactly three parts. With fewer, reading the third would run past
  // the end; otherwise the hero keeps the colour it was made with.
  if (row.hairColor.size() == 3)
    std::tie(hero.HairR, hero.HairG, hero.HairB) = std::tie(row.hairColor[0], row.hairColor[1], row.hairColor[2]);
  hero.zone = row.zone;
  hero.PutAt({row.x, 0, row.z});
  hero.outlaw = row.outlaw;
  hero.CapeId = row.cape;
  hero.Stat = {70, 65, 60, 60, 50};
  for (size_t i = 0; const uint32_t item : row.worn.InOrder()) {
    // The index moves on for an empty place too. With head 0 and upper set, the upper item still
    // goes to the second slot and not to the first.
    auto& slot = hero.Equipped[QelInventoryLayout::AllCharEquipToSlot[i++]];
    if (item != 0) slot = NewItem(item);
  }
  const std::pair<QelItemSlotMap::CospSlot, uint32_t> costumes[] = {
      {QelItemSlotMap::CospArrWings, row.costume.wings},       {QelItemSlotMap::CospArrGlove, row.costume.gloves},
      {QelItemSlotMap::CospArrBreast, row.costume.coat},       {QelItemSlotMap::CospArrFairy, row.costume.fairy},
      {QelItemSlotMap::CospArrTalisman, row.costume.talisman}, {QelItemSlotMap::CospArrExtra, row.costume.emblem}};
  for (const auto& [slot, item] : costumes)
    if (item != 0) hero.Cospre[slot] = NewItem(item);
  // A bag longer than the inventory is cut off at its end. Items lie in the file's order from
  // place 0.
  for (size_t i = 0; i < std::min(row.bag.size(), hero.Inventory.size()); ++i)
    hero.Inventory[i] = NewItem(row.bag[i].item, row.bag[i].count);
  // Must come after the base attributes and before Complete, which works from the finished hero.
  SpendPoints(hero);
  Complete(hero);
  return hero;
}

}  // namespace

Hero* Account::Find(std::string_view hero) {
  const auto found = std::ranges::find(heroes, hero, &Hero::Name);
  // Places without a hero have an empty name, so an empty search would otherwise find the first of
  // them.
  return hero.empty() || found == heroes.end() ? nullptr : &*found;
}

std::deque<Account> LoadAccounts(const std::string& folder) {
  std::deque<Account> accounts;
  for (const AccountRow& row : ReadRows<AccountRow>(folder, "accounts.json")) {
    Account& account = accounts.emplace_back();
    account.name = row.name;
    std::tie(account.nation, account.login, account.select) = std::tie(row.nation, row.login, row.select);
    for (const HeroRow& hero : row.characters)
      if (hero.slot < Account::kPlaces) account.heroes[hero.slot] = MakeHero(hero);
  }
  return accounts;
}

std::vector<Hero> LoadBots(const std::string& folder) {
  std::vector<Hero> bots;
  for (const HeroRow& row : ReadRows<HeroRow>(folder, "bots.json")) bots.push_back(MakeHero(row));
  return bots;
}

// The request already holds the attributes with the player's choice in them, so SpendPoints is not
// called.
Hero MakeHero(const QelNewCharRequest& request, uint8_t nation) {
  Hero hero;
  hero.Name = request.Name;
  hero.Nation = nation;
  hero.Race = request.Race;
  hero.ClassId = request.ClassId;
  hero.Level = 1;
  std::tie(hero.Face, hero.HairR, hero.HairG, hero.HairB, hero.Hair) =
      std::tie(request.Face, request.HairR, request.HairG, request.HairB, request.Hair);
  hero.Stat = {request.Str, request.Sta, request.Dex, request.Int, request.Cha};
  hero.zone = kTown;
  GiveFirstItems(hero);
  Complete(hero);
  return hero;
}
