/*
 * Finds the stem, the name under which a model is stored, for an item as armour part or as plug.
 * The item's resource numbers are written as stems of four groups, and variants with another
 * prefix, race or group are put to a StemTest until one passes, so the order of the attempts is
 * the order of preference. The searches by role and for plugs keep their answers in one map, empty
 * ones too, until it is full or ForgetStems is called. An empty string means that nothing was
 * found.
 */
#include "world/avatar/dress/part_stems.h"

#include "boot/pack.h"
#include "fx/unique_weapons.h"
#include "kit/pick.h"
#include "model/items/item_database.h"
#include "model/items/item_glb.h"
#include "model/items/item_slot_map.h"
#include "model/items/plug_catalog.h"
#include "world/avatar/dress/attachment_basics.h"

namespace Dress {

namespace {

struct RoleRow {
  std::string_view name;
  std::string_view group;
};
// Indexed by the number of the role, so the rows must stand in the order of PartRole. The group
// numbers don't rise with it: HairHelmet is last but has "30".
constexpr RoleRow kRoles[kPartRoleCount] = {
    {"Upper", "10"}, {"Lower", "20"}, {"Hands", "40"}, {"Feet", "50"}, {"HairHelmet", "30"}};

constexpr uint8_t kPlayerRaces[] = {1, 2, 3, 4, 6, 11, 12, 13, 14};
constexpr std::string_view kPartPrefixes[] = {"01_", "02_", "03_", "04_", "05_", "06_",
                                              "07_", "11_", "13_", "14_", "47_"};
constexpr int kCostumeGroupBase = 800;  // plus a race, as group B: made for that race alone

bool IsUpcRace(int race) { return std::ranges::find(kPlayerRaces, race) != std::end(kPlayerRaces); }

// ---- Groups. They are counted from the end, so a prefix doesn't move them.

enum Group { D, C, B, A };

// In "02_2_1012_50_0" D is "0", C is "50", B is "1012" and A is "2". The view points into the stem
// that was passed in and must not outlive it.
std::optional<std::string_view> GroupOf(std::string_view stem, Group group) {
  if (std::ranges::count(stem, '_') < 3) return std::nullopt;
  for (int i = 0; i < group; ++i) stem = stem.substr(0, stem.rfind('_'));
  // Without a prefix no underscore is left before A: rfind gives npos, adding 1 wraps it to 0, and
  // the whole rest is the group.
  return stem.substr(stem.rfind('_') + 1);
}

// The old group is a view into stem, so its distance from the start is also its place in the copy.
// A stem with fewer than four groups comes back unchanged.
std::string WithGroup(std::string_view stem, Group group, std::string_view text) {
  std::string changed(stem);
  if (const auto old = GroupOf(stem, group)) changed.replace(size_t(old->data() - stem.data()), old->size(), text);
  return changed;
}

std::string WithPrefix(std::string_view stem, const StemTest& exists) {
  for (std::string_view prefix : kPartPrefixes)
    if (std::string prefixed = fmt::format("{}{}", prefix, stem); exists(prefixed)) return prefixed;
  return "";
}

// ---- Remembered answers

// The server may name any number of unknown items.
constexpr size_t kMaxRememberedStems = 16'384;
// Roles take the kinds below kPartRoleCount, so these two can't meet them in the key.
constexpr uint8_t kWeaponSearch = kPartRoleCount;
constexpr uint8_t kCostumeSearch = kPartRoleCount + 1;
std::unordered_map<uint64_t, std::string> remembered;

// A verbose log tells of every search.
template <class Search>
std::string Remembered(uint32_t itemId, uint8_t race, uint8_t kind, Search search) {
  if (itemId == 0) return "";
  // Race and kind take eight bits each below the item: item 2, race 3, kind 1 gives 0x20301.
  const uint64_t key = uint64_t(itemId) << 16 | uint64_t(race) << 8 | kind;
  const auto known = remembered.find(key);
  if (known != remembered.end() && !QelMobilePerf::VerboseLog) return known->second;
  QelItemDatabase::EnsureLoaded();
  std::string stem = search();
  // Nothing is dropped singly: a full map is emptied, and later questions search afresh.
  if (remembered.size() >= kMaxRememberedStems) remembered.clear();
  return remembered[key] = std::move(stem);
}

// ---- Armour

bool IsCostumeClass(const QelItemBasic& basic) {
  return basic.ByClass == QelItemSlotMap::KindCospre || basic.ByAttachPoint >= ItemSlotCosprePathosGloves;
}

// In order of preference. Zeros and repeats may be among them; a zero becomes an empty stem, which
// the searches pass over. The item must be Ok, as Basic is read.
std::array<uint32_t, 4> PartResources(const QelItemResolved& item) {
  return {QelItemDatabase::DefaultMeshResrc(item.ItemId), item.ResrcId(), item.Basic->DwIDResrc, item.IconId()};
}

// The stem made for one of the races, else the one that all share.
std::string PartStemOf(uint32_t itemId, uint32_t resource, std::span<const uint8_t> races, std::string_view sharedAs) {
  // All variants of a race's own stem are tried before the shared one, so a neighbouring group
  // made for the race goes before an exact shared match. At least one race must be given, for
  // races.front() below.
  for (uint8_t race : races) {
    if (!IsUpcRace(race)) continue;
    std::string stem = FindExistingPartStem(MakeResrcStem(resource, race), race, PartExists);
    if (stem.empty()) continue;
    Trace("[Equip] Part stem item={} resrc={} race={} → '{}'", itemId, resource, race, stem);
    return stem;
  }
  std::string stem = FindExistingPartStem(MakeResrcStem(resource), races.front(), PartExists);
  if (!stem.empty()) Trace("[Equip] Part stem item={} resrc={} {} → '{}'", itemId, resource, sharedAs, stem);
  return stem;
}

void WarnNoPartStem(const QelItemResolved& item, uint8_t race) {
  const QelItemBasic& basic = *item.Basic;
  const bool costume = IsCostumeClass(basic);
  const std::string robe = costume ? "" : fmt::format("robe={} ", Truth(basic.ByIsRobeType));
  WarnMissOnce(item.ItemId, race, costume ? Miss::CostumeStem : Miss::AnyStem,
               fmt::format("[Equip] Part stem miss item={} race={} needRace={} resrc={} icon={} dwResrc={} {}kind={} "
                           "attach={}",
                           item.ItemId, race, basic.ByNeedRace, item.ResrcId(), item.IconId(), basic.DwIDResrc, robe,
                           basic.ByClass, basic.ByAttachPoint));
}

// A neighbour of another group won't do here: it would put trousers on a head.
std::string ExistingForRole(std::string_view stem, uint8_t race, PartRole role) {
  // The role is tested together with existence because FindExistingPartStem also tries the other C
  // groups. For Lower, "2_1012_10_0" is rewritten to "2_1012_20_0", and variants in groups 10, 30,
  // 40 and 50 are turned down.
  const StemTest exists = [&](std::string_view each) { return StemMatchesRole(each, role) && PartExists(each); };
  return FindExistingPartStem(RewritePartSuffix(stem, role), race, exists);
}

// First finds any part of the item and moves from there to the role's group. That part itself will
// do only if it already matches the role.
std::string SearchForRole(uint32_t itemId, uint8_t race, PartRole role) {
  if (const std::string stem = ResolvePartStem(itemId, race); !stem.empty()) {
    const std::string forRole = ExistingForRole(stem, race, role);
    return forRole.empty() && StemMatchesRole(stem, role) ? stem : forRole;
  }
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  if (!item.Ok() || IsCostumeClass(*item.Basic)) return "";
  // Reaches stems that the first search can't, since that one changes either C or D but not both.
  // For "2_1012_70_3" and Lower, the rewritten C allows "2_1012_20_1" here.
  for (uint32_t resource : PartResources(item)) {
    std::string stem = IsUpcRace(race) ? ExistingForRole(MakeResrcStem(resource, race), race, role) : "";
    if (stem.empty()) stem = ExistingForRole(MakeResrcStem(resource), race, role);
    if (!stem.empty()) return stem;
  }
  return "";
}

// ---- Plugs

template <class Search>
std::string FirstPlugStem(uint32_t itemId, Search search) {
  // The last two guesses come from the item's number and work even for an item that the database
  // doesn't know. Item 1234567 gives "0_1234_00_0" and then "0_1234_56_7".
  std::vector<uint32_t> resources;
  if (const QelItemResolved item = QelItemDatabase::Resolve(itemId); item.Ok())
    resources = {item.ResrcId(), item.Basic->DwIDResrc, item.IconId()};
  resources.push_back(itemId / 1000 * 1000);
  resources.push_back(itemId);
  for (uint32_t resource : resources)
    if (std::string stem = search(MakeResrcStem(resource)); !stem.empty()) return stem;
  return "";
}

bool UniquePlugExists(std::string_view stem) { return QelUniqueWeaponPrefabs::TryLoad(stem) != nullptr; }

bool OfficialPlugExists(std::string_view stem) {
  return QelItemGlb::Exists(stem) || QelPlugCatalog::HasPlug(stem) || QelPack::Load<Mesh>(PlugMeshPath(stem));
}

std::string FindExistingOfficialPlugStem(std::string_view stem) {
  constexpr std::string_view kGroups[] = {"90", "80", "70", "60", "10", "20", "30", "40", "50", "00"};
  std::string found;
  // FirstVariant serves only to walk through the groups. Its own result is dropped, because it
  // would lack the prefix that WithPrefix may have added; the lambda leaves the full name in
  // found.
  FirstVariant(stem, kGroups, [&](std::string_view variant) {
    found = OfficialPlugExists(variant) ? std::string(variant) : WithPrefix(variant, OfficialPlugExists);
    return !found.empty();
  });
  return found;
}

}  // namespace

std::string_view NameOf(PartRole role) { return kRoles[size_t(role)].name; }

// The order of the tests decides for names with several of the words: "face" rules out any role,
// and "upper" goes before "hair". A lone "hand" doesn't count beside "head", but "hands" does.
std::optional<PartRole> GuessRole(std::string_view name) {
  const auto has = [&](std::string_view part) { return ContainsFold(name, part); };
  if (has("face")) return std::nullopt;
  if (has("upper")) return PartRole::Upper;
  if (has("lower")) return PartRole::Lower;
  if (has("hands") || (has("hand") && !has("head"))) return PartRole::Hands;
  if (ContainsAny(name, {"feet", "foots", "shoes"})) return PartRole::Feet;
  if (ContainsAny(name, {"hair", "helmat", "helmet", "hat"})) return PartRole::HairHelmet;
  return std::nullopt;
}

// ---- The grammar

std::string MakeResrcStem(uint32_t resource, int raceOffset) {
  if (resource == 0) return "";
  // Resource 21012503 gives "2_1012_50_3", and with race 4 "2_1016_50_3". The race is added after
  // the remainder is taken, so it never carries into the first group; past 9999 the model just
  // gets a fifth digit.
  const uint32_t model = resource / 1000 % 10'000 + uint32_t(std::max(raceOffset, 0));
  return fmt::format("{}_{:04}_{:02}_{}", resource / 10'000'000, model, resource / 10 % 100, resource % 10);
}

std::string RewritePartSuffix(std::string_view stem, PartRole role) {
  return WithGroup(stem, C, kRoles[size_t(role)].group);
}

// A stem without four groups says nothing of a role and matches each of them; an empty one matches
// none.
bool StemMatchesRole(std::string_view stem, PartRole role) {
  const std::string_view group = kRoles[size_t(role)].group;
  return !stem.empty() && GroupOf(stem, C).value_or(group) == group;
}

// Model 0803 fits race 3 but not race 4. Model 0805 fits everyone, as 5 is no player race, and so
// does 1012, which would stand for race 212. A wearer who is of no player race isn't held to any
// of this.
bool CostumeStemFitsRace(std::string_view stem, uint8_t race) {
  const int model = Parse<int32_t>(GroupOf(stem, B).value_or("")).value_or(0);
  if (!IsUpcRace(race) || model < kCostumeGroupBase) return true;
  const int madeFor = model - kCostumeGroupBase;
  return !IsUpcRace(madeFor) || madeFor == race;
}

// Gives the stem back unchanged when no rule applies, which MatchPartStem relies on to skip a
// second search. "8_0800_10_0" becomes "5_0801_10_0": the model is replaced first, and the change
// of A looks at the new one.
std::string AliasOfficialPartStem(std::string_view stem) {
  std::string_view model = GroupOf(stem, B).value_or("");
  if (model == "0800") model = "0801";
  if (model == "1800") model = "1801";
  if (model == "0847") model = "0848";
  const std::string alias = WithGroup(stem, B, model);
  return GroupOf(stem, A) == "8" && (model == "0801" || model == "0848") ? WithGroup(alias, A, "5") : alias;
}

// ---- Searches from a stem

std::string FirstVariant(std::string_view stem, std::span<const std::string_view> groups, const StemTest& exists) {
  if (stem.empty() || exists(stem)) return std::string(stem);
  // Without a C group each variant would be the same stem again.
  if (!GroupOf(stem, C)) return "";
  for (std::string_view group : groups)
    if (std::string variant = WithGroup(stem, C, group); exists(variant)) return variant;
  return "";
}

std::string FindExistingStem(std::string_view stem, const StemTest& exists) {
  constexpr std::string_view kGroups[] = {"90", "10", "20", "30", "40", "50", "00"};
  return FirstVariant(stem, kGroups, exists);
}

// For race 3 and "2_1012_50_0" it tries the bare stem, then "03_2_1012_50_0", then the common
// prefixes in their order. The alias gets the same round only if all of these fail. Each candidate
// must also fit the race.
std::string MatchPartStem(std::string_view stem, uint8_t race, const StemTest& exists) {
  const StemTest fits = [&](std::string_view each) { return exists(each) && CostumeStemFitsRace(each, race); };
  const auto match = [&](std::string_view candidate) {
    if (fits(candidate)) return std::string(candidate);
    std::string ofRace = fmt::format("{:02}_{}", race, candidate);
    return IsUpcRace(race) && fits(ofRace) ? ofRace : WithPrefix(candidate, fits);
  };
  const std::string found = match(stem);
  const std::string alias = AliasOfficialPartStem(stem);
  return found.empty() && alias != stem ? match(alias) : found;
}

std::string FindExistingPartStem(std::string_view stem, uint8_t race, const StemTest& exists) {
  if (stem.empty()) return "";
  std::string found = MatchPartStem(stem, race, exists);
  // Does nothing once a stem is found, when the group already has this text and so was searched
  // before, or when the stem has no groups. Each neighbour starts from the given stem, so only one
  // group differs.
  const auto tryNeighbour = [&](Group group, std::string_view text) {
    if (found.empty() && GroupOf(stem, group).value_or(text) != text)
      found = MatchPartStem(WithGroup(stem, group, text), race, exists);
  };
  tryNeighbour(D, "1");
  for (std::string_view group : {"10", "20", "30", "40", "50"}) tryNeighbour(C, group);
  return found;
}

bool PartExists(std::string_view stem) {
  return !stem.empty() && (QelItemGlb::Exists(stem) || QelPack::Load<Mesh>(PartMeshPath(stem)));
}

bool PlugExists(std::string_view stem) { return OfficialPlugExists(stem) || UniquePlugExists(stem); }

// ---- Searches from an item

std::string ResolvePartStem(uint32_t itemId, uint8_t race) {
  if (itemId == 0) return "";
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  if (!item.Ok()) {
    WarnMissOnce(itemId, race, Miss::Item, fmt::format("[Equip] Part resolve miss item={}", itemId));
    return "";
  }
  std::vector<uint8_t> races = {race};
  std::string stem;
  // A costume is searched by its main resource and the wearer's race alone. Other items may fall
  // back on the race that they are made for, and all races are tried with one resource before the
  // next resource gets its turn.
  if (IsCostumeClass(*item.Basic)) {
    stem = PartStemOf(itemId, item.ResrcId(), races, "shared");
  } else {
    if (item.Basic->ByNeedRace != race) races.push_back(item.Basic->ByNeedRace);
    for (uint32_t resource : PartResources(item))
      if (stem.empty()) stem = PartStemOf(itemId, resource, races, "plain");
  }
  if (stem.empty()) WarnNoPartStem(item, race);
  return stem;
}

std::string ResolvePartStemForRole(uint32_t itemId, uint8_t race, PartRole role) {
  return Remembered(itemId, race, uint8_t(role), [&] { return SearchForRole(itemId, race, role); });
}

// A unique weapon of any of the item's resources goes before a plain one.
std::string ResolvePlugStem(uint32_t itemId) {
  const auto searchWith = [&](const StemTest& exists) {
    return FirstPlugStem(itemId, [&](std::string_view stem) { return FindExistingStem(stem, exists); });
  };
  // Race 0 in the key, since plug stems don't depend on the wearer.
  return Remembered(itemId, 0, kWeaponSearch, [&] {
    const std::string unique = searchWith(UniquePlugExists);
    return unique.empty() ? searchWith(PlugExists) : unique;
  });
}

// Unique weapons are left out here: only the official plugs are asked, with or without a prefix.
std::string ResolveCosprePlugStem(uint32_t itemId) {
  return Remembered(itemId, 0, kCostumeSearch, [&] { return FirstPlugStem(itemId, FindExistingOfficialPlugStem); });
}

// Only spells a stem and doesn't check that a model of that name exists.
std::string ResolveCospreFallbackStem(uint32_t itemId) {
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  if (!item.Ok()) return "";
  if (item.ResrcId()) return MakeResrcStem(item.ResrcId());
  return MakeResrcStem(item.Basic->DwIDResrc ? item.Basic->DwIDResrc : itemId);
}

// Empty answers are remembered too, so a model that becomes available later is found only after
// this.
void ForgetStems() { remembered.clear(); }

// PartExists and CopyPackedPartMesh both take the path from here, so they look for the same packed
// mesh.
std::string PartMeshPath(std::string_view stem) { return fmt::format("Chr/Parts/{}/mesh", stem); }

std::string PlugMeshPath(std::string_view stem) { return fmt::format("Chr/Plugs/{}/mesh", stem); }

}  // namespace Dress
