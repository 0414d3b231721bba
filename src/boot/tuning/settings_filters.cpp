/*
 * Turns the player's settings into answers: whether an effect, a dropped item, a nameplate or a
 * cosmetic may show. Most of it only reads settings and item data; HideNamedCosmetics acts on them
 * by walking a body's parts and switching each recognised one on or off by its name.
 */
#include "boot/settings.h"
#include "engine/base/text.h"
#include "engine/scene/node.h"
#include "model/items/item_database.h"
#include "net/records/item_data.h"

namespace {

constexpr bool Within(int32_t id, int32_t first, int32_t last) { return id >= first && id <= last; }

// Both ends count. 10029 and 10030 belong to none of the groups, so only GraphicEffects decides
// about them.
constexpr bool IsWeaponFx(int32_t id) { return Within(id, 10021, 10028) || Within(id, 10031, 10034); }
constexpr bool IsHealFx(int32_t id) { return Within(id, 10019, 10020); }
constexpr bool IsNovaFx(int32_t id) { return Within(id, 10035, 10040) || id == 10100; }
constexpr bool IsMinorFx(int32_t id) { return Within(id, 30001, 30002) || id == 10002; }

enum class LootClass { Low, Mid, High };

// Needs a resolved item, as Basic is read unchecked; Ext may be null and then counts as no magic.
// Grade 3 is High, a plain item for level 40 is Mid, and one for level 39 is Low.
LootClass ClassifyLoot(const QelItemResolved& item) {
  const int magic = item.Ext ? item.Ext->ByMagicOrRare : 0, grade = item.Basic->ByGrade;
  if (magic > 2 || grade > 2) return LootClass::High;
  return magic || grade || item.Basic->CNeedLevel > 39 ? LootClass::Mid : LootClass::Low;
}

// What the names of a character's parts tell. Content names them in two languages.
std::string_view CosmeticKind(std::string_view name) {
  static constexpr std::pair<std::string_view, std::string_view> kWords[] = {{"wing", "wing"},     {"kanat", "wing"},
                                                                             {"pathos", "pathos"}, {"patos", "pathos"},
                                                                             {"fairy", "fairy"},   {"peri", "fairy"}};
  for (auto& [word, kind] : kWords)
    if (ContainsFold(name, word)) return kind;
  return "";
}

// The whole name has to match here, while CosmeticKind is content with a word inside it.
bool IsWeaponGlow(std::string_view name) {
  static constexpr std::string_view kNames[] = {"glow_rh", "glow_lh", "glow_shaft", "glow_blade"};
  return std::ranges::any_of(kNames, [name](auto glow) { return EqualFold(name, glow); });
}

// Sets the state both ways, so a part comes back when its setting is cleared. Children are judged
// by their own names, also below a hidden part, and a cosmetic word goes before a weapon glow.
void HideBelow(Node& node, bool self) {
  if (auto kind = CosmeticKind(node.Name()); !kind.empty())
    node.SetActive(!QelSettings::HideCosmetic(self, kind));
  else if (IsWeaponGlow(node.Name()))
    node.SetActive(!QelSettings::HideWeaponFX);
  for (Node* child : node.Children()) HideBelow(*child, self);
}

}  // namespace

bool QelSettings::AllowFx(int32_t fxId) {
  return GraphicEffects && !(HideWeaponFX && IsWeaponFx(fxId)) && !(HideHealFX && IsHealFx(fxId)) &&
         !(HideNovaFX && IsNovaFx(fxId)) && !(HideMinorFX && IsMinorFx(fxId));
}

bool QelSettings::AllowLoot(uint32_t itemId) {
  if (itemId == kCoinsItemId) return true;
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  // An item that cannot be resolved is treated as low class, before anything reads its data.
  if (!item.Ok()) return ShowLowClassItems;
  // The price goes before the class: with a minimum of 1000, an item selling for 500 is refused
  // even if it is High. A minimum of 0 turns this off.
  if (LootMinPrice > 0 && QelItemDatabase::GetSellPrice(itemId, 1) < LootMinPrice) return false;
  switch (ClassifyLoot(item)) {
    case LootClass::High: return ShowHighClassItems;
    case LootClass::Mid: return ShowMidClassItems;
    case LootClass::Low: break;
  }
  return ShowLowClassItems;
}

// The first case that fits decides, so a party member follows ShowPartyNames even if marked as an
// enemy. A player who is neither needs both of the last two settings on.
bool QelSettings::AllowNameplate(bool isNpc, bool isLocal, bool isEnemy, bool inParty) {
  if (isLocal) return true;
  if (isNpc) return ShowNpcNames;
  if (inParty) return ShowPartyNames;
  return isEnemy ? ShowEnemyNames : ShowOtherPlayerNames && ShowFriendNames;
}

bool QelSettings::HideCosmetic(bool self, std::string_view kind) {
  if (kind == "wing") return self ? HideMyWings : HideOthersWings;
  if (kind == "pathos") return self ? HideMyPathos : HideOthersPathos;
  // An unknown kind gives false and so stays visible.
  return kind == "fairy" && (self ? HideMyFairy : HideOthersFairy);
}

// The body itself is named after its player, and "Darkwing" is no wing.
void QelSettings::HideNamedCosmetics(Node& body, bool self) {
  for (Node* part : body.Children()) HideBelow(*part, self);
}
