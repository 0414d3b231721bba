// Finds the stem under which an item's model really exists.
//
//   const std::string stem = Dress::ResolvePartStemForRole(itemId, race, Dress::PartRole::Upper);   // "2_1012_10_0"
//
// A stem is a resource id cut into the groups A_BBBB_CC_D, perhaps behind a prefix. B has the race added for armour, C
// tells the part of the body. An empty stem stands for none. One search tries hundreds of stems, and most items have no
// part for most roles, so answers are remembered by item, misses too.
#pragma once
#include "kit/engine.h"

namespace Dress {

enum class PartRole : uint8_t { Upper, Lower, Hands, Feet, HairHelmet };
inline constexpr size_t kPartRoleCount = 5;
std::string_view NameOf(PartRole role);
std::optional<PartRole> GuessRole(std::string_view rendererName);

// ---- The grammar
std::string MakeResrcStem(uint32_t resource, int raceOffset = 0);
std::string RewritePartSuffix(std::string_view stem, PartRole role);
bool StemMatchesRole(std::string_view stem, PartRole role);
bool CostumeStemFitsRace(std::string_view stem, uint8_t race);
std::string AliasOfficialPartStem(std::string_view stem);

// ---- Searches from a stem
using StemTest = std::function<bool(std::string_view stem)>;
// The stem itself, else the first that exists with one of the groups in place of C.
std::string FirstVariant(std::string_view stem, std::span<const std::string_view> groups, const StemTest& exists);
std::string FindExistingStem(std::string_view stem, const StemTest& exists);
std::string MatchPartStem(std::string_view stem, uint8_t race, const StemTest& exists);
std::string FindExistingPartStem(std::string_view stem, uint8_t race, const StemTest& exists);  // or a neighbour

bool PartExists(std::string_view stem);
bool PlugExists(std::string_view stem);  // as any of the four kinds of weapon model

// ---- Searches from an item
std::string ResolvePartStem(uint32_t itemId, uint8_t race);
std::string ResolvePartStemForRole(uint32_t itemId, uint8_t race, PartRole role);
std::string ResolvePlugStem(uint32_t itemId);
std::string ResolveCosprePlugStem(uint32_t itemId);
std::string ResolveCospreFallbackStem(uint32_t itemId);  // whether it exists or not
void ForgetStems();                                      // when the item tables change

// ---- Assets in the packs
std::string PartMeshPath(std::string_view stem);
std::string PlugMeshPath(std::string_view stem);

}  // namespace Dress
