/*
 * Judges NPCs by their type, proto id, selling group and display name. TypeOf and NameOf fetch two
 * of these clues, falling back on or going through the unit's targetable; small predicates test
 * for one kind of NPC, and HasOpenAction and Detect put their answers together. Nothing is kept
 * between calls, so an answer follows the unit as it is now.
 */
#include "world/npc/npc_special.h"

#include "kit/pick.h"
#include "model/quests/quest_catalog.h"
#include "model/units/targetable.h"
#include "world/npc/npc_unit.h"

namespace {

// 0 stands for no unit. It lies outside the ids and ranges tested here, so the predicates need no
// null check of their own.
int32_t ProtoOf(const QelNpcUnit* unit) { return unit ? unit->ProtoId : 0; }

bool IsOneOf(int32_t value, std::initializer_list<int32_t> values) { return std::ranges::count(values, value) > 0; }

}  // namespace

uint8_t QelNpcSpecial::TypeOf(const QelNpcUnit* unit) {
  if (!unit) return 0;
  const QelTargetable* selectable = unit->Targetable();
  // The unit's own type wins unless it is 0: own 0 with a targetable of 31 gives 31, own 21 with
  // the same targetable gives 21.
  return unit->NpcType == 0 && selectable ? selectable->NpcType : unit->NpcType;
}

std::string_view QelNpcSpecial::NameOf(const QelNpcUnit* unit) {
  const QelTargetable* selectable = unit ? unit->Targetable() : nullptr;
  return selectable ? selectable->DisplayName : std::string_view();
}

bool QelNpcSpecial::IsAnvilProto(int32_t proto, uint8_t npcType, std::string_view displayName) {
  return npcType == TypeAnvil || (proto >= ProtoMagicAnvil && proto <= ProtoLastAnvil) ||
         ContainsFold(displayName, "anvil");
}

bool QelNpcSpecial::IsAnvil(const QelNpcUnit* unit) { return IsAnvilProto(ProtoOf(unit), TypeOf(unit), NameOf(unit)); }

bool QelNpcSpecial::IsChaotic(const QelNpcUnit* unit) {
  return IsOneOf(TypeOf(unit), {TypeChaoticGenerator, TypeChaoticGenerator2}) ||
         ProtoOf(unit) == ProtoChaoticGenerator || ContainsFold(NameOf(unit), "chaotic");
}

bool QelNpcSpecial::IsNarki(const QelNpcUnit* unit) {
  return ProtoOf(unit) == ProtoNarki || ContainsFold(NameOf(unit), "narki");
}

bool QelNpcSpecial::IsWarehouse(const QelNpcUnit* unit) {
  return TypeOf(unit) == TypeWarehouse || IsWarehouseName(NameOf(unit));
}

bool QelNpcSpecial::IsWarehouseName(std::string_view displayName) {
  return ContainsAny(displayName, {"innhostess", "inn hostess", "innkeeper", "warehouse", "depo"});
}

bool QelNpcSpecial::IsServiceName(std::string_view displayName) {
  return ContainsAny(displayName, {"merchant", "hostess", "innkeeper", "warehouse", "anvil", "blacksmith", "[sundries",
                                   "[weapon", "[armor", "[potion", "[scroll", "[inn"});
}

bool QelNpcSpecial::IsNonInteractive(std::string_view displayName) { return ContainsFold(displayName, "guard tower"); }

bool QelNpcSpecial::HasOpenAction(const QelNpcUnit* unit) {
  using namespace QelNpcServiceFlags;
  // Comes first, as the lines below read the unit without asking for null, and a hostile or dead
  // one gets no button whatever it sells.
  if (!unit || unit->IsHostile() || unit->IsDead) return false;
  if (IsAnvil(unit) || IsWarehouse(unit) || IsChaotic(unit) || unit->SellingGroup != 0) return true;
  if (IsOneOf(TypeOf(unit), {TypeMerchant, TypeTinker, TypeBlacksmith}) || IsServiceName(NameOf(unit))) return true;
  // The range is checked before the cast: 65537 would wrap to 1 and find another NPC's quests.
  return unit->ProtoId >= 1 && unit->ProtoId <= 0xFFFF &&
         QelQuestCatalog::TryGetNpcQuestHelper(uint16_t(unit->ProtoId));
}

// The bits add up, so one NPC can offer several services: type 77 alone gives Shop and Repair, 1 |
// 2 = 3. Without a unit the two trade arguments still count.
QelNpcServiceKind QelNpcServiceFlags::Detect(const QelNpcUnit* unit, uint32_t tradeGroup, bool tradeRepair) {
  using enum QelNpcServiceKind;
  const uint8_t type = QelNpcSpecial::TypeOf(unit);
  // The caller's group goes before the unit's. With 0 passed and a unit selling 249000, the group
  // gives Shop and also NationalPoints, 1 | 128 = 129.
  const uint32_t group = tradeGroup == 0 && unit ? unit->SellingGroup : tradeGroup;
  const auto is = [&](std::initializer_list<int32_t> protos) { return IsOneOf(ProtoOf(unit), protos); };
  const auto named = [&](std::initializer_list<std::string_view> words) {
    return ContainsAny(QelNpcSpecial::NameOf(unit), words);
  };

  QelNpcServiceKind found = None;
  if (group != 0 || IsOneOf(type, {TypeMerchant, TypeBlacksmith}) || named({"shop", "merchant", "peddler", "vendor"}))
    found |= Shop;
  if (tradeRepair || IsOneOf(type, {TypeTinker, TypeBlacksmith}) || named({"repair", "tinker", "blacksmith"}))
    found |= Repair;
  if (QelNpcSpecial::IsAnvil(unit)) found |= AnvilItem | AnvilAccessory | AnvilReverse;
  if (QelNpcSpecial::IsChaotic(unit) || named({"kirdir", "generator"})) found |= Kirdir;
  if (group == NationalPointShop || named({"national point", "np seller", "loyalty"})) found |= NationalPoints;
  if (is({18004}) || named({"stat reset", "stat point", "all point"})) found |= StatReset;
  if (is({18004}) || named({"skill reset", "skill point"})) found |= SkillReset;
  if (named({"premium", "cracker"})) found |= CrackPremium;
  if (named({"pathos"})) found |= CrackPathos;
  // The word "national" rules this out even for the listed ids, so a seller for national points
  // isn't taken for one who changes nations.
  if (!named({"national"}) && (named({"nation change", "nation transfer", "ırk"}) || is({1881, 29235, 18004})))
    found |= NationChange;
  if (is({29235, 16085, 29999}) || named({"name change", "identity", "isim"})) found |= NameChange;
  if (is({29999}) || named({"class change", "job change", "sınıf"})) found |= ClassChange;
  return found;
}
