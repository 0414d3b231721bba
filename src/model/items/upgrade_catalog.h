// What may go onto the anvil together. The server decides the upgrade; these rules spare the player a refused request.
//
//   if (auto error = QelUpgradeCatalog::PlaceRequirementError(itemId, placed, originId, accessory)) return Tell(*error);
#pragma once
#include "net/records/item_upgrade_packet.h"

enum class QelUpgradeScrollType : uint8_t {
  Invalid,
  LowClass,
  MiddleClass,
  HighClass,
  HighToRebirth,
  RebirthClass,
  AccessoriesClass,
  ClassScroll,
};

namespace QelUpgradeIds {
inline constexpr uint32_t Trina = 700002000, Karivdis = 379258000, LowTrina = 353000000, MiddleTrina = 352900000,
                          BlessingLogos = 890092000, RingTrina = 354000000, HighToRebirth = 379256000,
                          RebirthClass = 379257000, AccessoryScrollMin = 379159000, AccessoryScrollMax = 379164000,
                          ClassScroll = 379152000;
}

namespace QelUpgradeCatalog {

using Ids = std::span<const uint32_t>;
using Error = std::optional<std::string_view>;  // none: it is allowed

QelUpgradeScrollType GetScrollType(uint32_t itemId);
bool IsWeaponScroll(uint32_t itemId);
bool IsAccessoryScroll(uint32_t itemId);
constexpr bool IsRingTrina(uint32_t itemId) { return itemId == QelUpgradeIds::RingTrina; }
constexpr bool IsTrina(uint32_t itemId) { return itemId == QelUpgradeIds::Trina; }
constexpr bool IsKarivdis(uint32_t itemId) { return itemId == QelUpgradeIds::Karivdis; }
constexpr bool IsLowTrina(uint32_t itemId) { return itemId == QelUpgradeIds::LowTrina; }
constexpr bool IsMiddleTrina(uint32_t itemId) { return itemId == QelUpgradeIds::MiddleTrina; }
constexpr bool IsLogos(uint32_t itemId) { return itemId == QelUpgradeIds::BlessingLogos; }
bool IsAnyTrina(uint32_t itemId);
bool IsExtraMaterial(uint32_t itemId);
bool IsLegacyCompound(uint32_t itemId);
bool IsWeaponMaterial(uint32_t itemId);

bool ScrollMatchesItemClass(QelUpgradeScrollType, int16_t itemClass);
bool LogosAllowedOnItem(uint8_t itemType);
int16_t ItemClassOf(uint32_t itemId);
uint8_t ItemTypeOf(uint32_t itemId);
uint8_t GradeOf(uint32_t itemId);

Error ComboError(uint32_t itemId, Ids alreadyPlaced, uint32_t originId, bool accessory);
Error PlaceRequirementError(uint32_t itemId, Ids alreadyPlaced, uint32_t originId, bool accessory);
Error DescribeSendError(uint32_t originId, Ids materials, uint8_t upgradeOpcode);

// Fills the request's slots behind the first, which holds the item itself. The scroll comes first.
void PackWeaponSlots(std::span<const QelItemUpgradePacket::Placed> placed,
                     std::span<QelItemUpgradePacket::Placed> slots);

}  // namespace QelUpgradeCatalog

// Costs and results of upgrades as far as the client knows them. Nothing fills these tables, so the anvil shows what
// the server's preview says.
struct QelUpgradeSettings {
  struct Row {
    uint32_t r1 = 0, r2 = 0;  // the two items that it takes; 0 for none
    uint8_t t = 0;            // item type
    uint8_t g = 0;            // grade; 99 for any
    uint32_t c = 0;           // coins
  };
  static inline std::vector<Row> Settings;
  static inline std::unordered_map<uint64_t, uint32_t> NewItem;

  static constexpr uint64_t PackKey(uint32_t origin, uint32_t scroll) { return uint64_t(origin) << 32 | scroll; }
  static std::optional<uint32_t> TryGetNewItem(uint32_t originId, uint32_t scrollId);
  static std::optional<uint32_t> TryGetCoins(uint8_t itemType, uint8_t grade, uint32_t slotA, uint32_t slotB);
};
