// What an NPC is and offers. The server tells little of that, so it is read from the NPC's type, kind and name.
//
//   if (QelNpcSpecial::IsWarehouse(unit)) OpenWarehouse();
//   if (Has(QelNpcServiceFlags::Detect(unit, 0, false), QelNpcServiceKind::Repair)) ShowRepairButton();
#pragma once

class QelNpcUnit;

// Without a unit every answer is false.
namespace QelNpcSpecial {

inline constexpr uint8_t TypeAnvil = 24;
inline constexpr uint8_t TypeWarehouse = 31;
inline constexpr uint8_t TypeChaoticGenerator = 137;
inline constexpr uint8_t TypeChaoticGenerator2 = 162;
inline constexpr int32_t ProtoMagicAnvil = 5001;
inline constexpr int32_t ProtoLastAnvil = 5012;
inline constexpr int32_t ProtoChaoticGenerator = 603;
inline constexpr int32_t ProtoNarki = 31524;  // dismantles items

uint8_t TypeOf(const QelNpcUnit*);  // its own, else that of its selectable unit
std::string_view NameOf(const QelNpcUnit*);

bool IsAnvilProto(int32_t proto, uint8_t npcType, std::string_view displayName);
bool IsAnvil(const QelNpcUnit*);
bool IsChaotic(const QelNpcUnit*);
bool IsNarki(const QelNpcUnit*);
bool IsWarehouse(const QelNpcUnit*);
bool HasOpenAction(const QelNpcUnit*);  // it earns a floating Open button
bool IsWarehouseName(std::string_view displayName);
bool IsServiceName(std::string_view displayName);
bool IsNonInteractive(std::string_view displayName);
inline bool IsNonInteractive(const QelNpcUnit& unit) { return IsNonInteractive(NameOf(&unit)); }

}  // namespace QelNpcSpecial

enum class QelNpcServiceKind : uint32_t {
  None = 0,
  Shop = 1,
  Repair = 2,
  AnvilItem = 4,
  AnvilAccessory = 8,
  Kirdir = 16,
  StatReset = 32,
  SkillReset = 64,
  NationalPoints = 128,
  CrackPremium = 256,
  CrackPathos = 512,
  NationChange = 1024,
  NameChange = 2048,
  ClassChange = 4096,
  Quests = 8192,
  AnvilReverse = 16384,
};
constexpr QelNpcServiceKind operator|(QelNpcServiceKind a, QelNpcServiceKind b) {
  return QelNpcServiceKind(uint32_t(a) | uint32_t(b));
}
constexpr QelNpcServiceKind& operator|=(QelNpcServiceKind& a, QelNpcServiceKind b) { return a = a | b; }
constexpr bool Has(QelNpcServiceKind services, QelNpcServiceKind anyOf) { return uint32_t(services) & uint32_t(anyOf); }

namespace QelNpcServiceFlags {

inline constexpr uint8_t TypeMerchant = 21;
inline constexpr uint8_t TypeTinker = 22;
inline constexpr uint8_t TypeBlacksmith = 77;
inline constexpr uint32_t NationalPointShop = 249000;

QelNpcServiceKind Detect(const QelNpcUnit*, uint32_t tradeGroup, bool tradeRepair);
constexpr bool HasAny(QelNpcServiceKind services) { return services != QelNpcServiceKind::None; }

}  // namespace QelNpcServiceFlags
