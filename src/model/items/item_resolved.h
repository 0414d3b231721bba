// What the tables tell of one item, as QelItemDatabase::Resolve gives it. Texts and rows belong to the tables, which
// are never freed.
#pragma once

struct TABLE_ITEM_EXTENSION;
struct TABLE_ITEM_ORG;

/// What kind of variant an item is.
namespace QelItemAttrib {
enum : uint8_t { General, Magic, Rare, Craft, Unique, Upgrade, Reverse = 11, Package = 13 };
}

namespace QelItemGrade {
constexpr bool IsReverse(uint8_t attrib) { return attrib > 10; }
constexpr bool IsUnique(uint8_t attrib) { return attrib == QelItemAttrib::Unique; }
}  // namespace QelItemGrade

/// The base item.
struct QelItemBasic {
  uint32_t DwID = 0;
  uint8_t ByExtIndex = 0;  // the table of its variants; from 200 on it has none
  std::string_view SzName, SzRemark;
  uint32_t DwIDResrc = 0, DwIDIcon = 0;  // its model, its icon
  uint32_t DwSoundID0 = 0, DwSoundID1 = 0;
  uint8_t ByClass = 0;  // the kind of item
  uint8_t ByIsRobeType = 0;
  uint8_t ByAttachPoint = 0;  // ItemSlotType
  uint8_t ByNeedRace = 0, ByNeedClass = 0;
  int16_t SiDamage = 0;
  int16_t SiAttackInterval = 0;  // hundredths of a second
  int16_t SiAttackRange = 0;     // tenths
  int16_t SiWeight = 0;          // tenths
  int16_t SiMaxDurability = 0;
  int32_t ISaleType = 0;  // ITEM_SELL_TYPE
  int16_t SiDefense = 0;
  uint8_t ByContable = 0;  // 1: it stacks
  uint32_t DwEffectID1 = 0, DwEffectID2 = 0;
  int32_t CNeedLevel = 0;
  uint8_t ByNeedRank = 0, ByNeedTitle = 0;
  uint8_t ByNeedStrength = 0, ByNeedStamina = 0, ByNeedDexterity = 0, ByNeedInteli = 0, ByNeedMagicAttack = 0;
  uint8_t ByGrade = 0;
  uint8_t ByBuyingMerchant = 0;  // 1: buying merchants take only some of its kind
  uint8_t BySoulStone = 0;       // how many it can hold
  int32_t IPrice = 0;            // no table tells these two
  int16_t SiItemClass = 0;
  const TABLE_ITEM_ORG* Table = nullptr;
};

/// The variant: what it adds to the base item.
struct QelItemExt {
  uint32_t DwID = 0;  // its key in the table of variants
  std::string_view SzHeader;
  uint32_t DwBaseID = 0;
  uint32_t DwIDResrc = 0, DwIDIcon = 0;
  uint8_t ByMagicOrRare = 0;  // QelItemAttrib
  int16_t SiDamage = 0;
  int16_t SiAttackIntervalPercentage = 100;
  int16_t SiHitRate = 0, SiEvationRate = 0;
  int16_t SiMaxDurability = 0;
  int16_t SiDefense = 0;
  int16_t SiDefenseRateDagger = 0, SiDefenseRateJamadar = 0, SiDefenseRateSword = 0, SiDefenseRateBlow = 0;
  int16_t SiDefenseRateAxe = 0, SiDefenseRateSpear = 0, SiDefenseRateArrow = 0;
  uint8_t ByDamageFire = 0, ByDamageIce = 0, ByDamageThuner = 0, ByDamagePoison = 0;
  uint8_t ByStillHP = 0, ByDamageMP = 0, ByStillMP = 0, ByReturnPhysicalDamage = 0;
  uint8_t BySoulBind = 0;  // added to the grade
  int16_t SiBonusStr = 0, SiBonusSta = 0, SiBonusDex = 0, SiBonusInt = 0, SiBonusMagicAttak = 0;
  int16_t SiBonusHP = 0, SiBonusMSP = 0;
  int16_t SiRegistFire = 0, SiRegistIce = 0, SiRegistElec = 0, SiRegistMagic = 0, SiRegistPoison = 0, SiRegistCurse = 0;
  uint32_t DwEffectID1 = 0;
  int32_t NEffectID = 0;
  int16_t SiNeedLevel = 0, SiNeedRank = 0, SiNeedTitle = 0;
  int16_t SiNeedStrength = 0, SiNeedStamina = 0, SiNeedDexterity = 0, SiNeedInteli = 0, SiNeedMagicAttack = 0;
  const TABLE_ITEM_EXTENSION* Table = nullptr;
};

struct QelItemResolved {
  uint32_t ItemId = 0;
  uint32_t ExtKey = 0;
  std::optional<QelItemBasic> Basic;  // none for an unknown item
  std::optional<QelItemExt> Ext;
  std::string_view SetName;
  uint32_t OpSkillId = 0;                        // the skill that it triggers
  int32_t OpTriggerType = 0, OpTriggerRate = 0;  // the rate in percent

  bool Ok() const { return Basic.has_value(); }
  std::string DisplayName() const;
  uint32_t IconId() const;
  uint32_t ResrcId() const;
  bool IsStackable() const { return Basic && Basic->ByContable == 1; }
  float WeightTenths() const { return Basic ? Basic->SiWeight : 0; }

  int32_t ResolvePlus() const;  // how far it is upgraded; 0 for what has no levels
  static int32_t ParsePlusFromName(std::string_view name);
  static bool IsUpgradePlus(int32_t plus) { return plus >= 1 && plus <= 30; }

  // Base item and variant together.
  int32_t Damage() const { return Sum(&QelItemBasic::SiDamage, &QelItemExt::SiDamage); }
  int32_t Defense() const { return Sum(&QelItemBasic::SiDefense, &QelItemExt::SiDefense); }
  int32_t MaxDurability() const { return Sum(&QelItemBasic::SiMaxDurability, &QelItemExt::SiMaxDurability); }
  int32_t NeedLevel() const { return Sum(&QelItemBasic::CNeedLevel, &QelItemExt::SiNeedLevel); }
  int32_t NeedRank() const { return Sum(&QelItemBasic::ByNeedRank, &QelItemExt::SiNeedRank); }
  int32_t NeedTitle() const { return Sum(&QelItemBasic::ByNeedTitle, &QelItemExt::SiNeedTitle); }
  int32_t NeedStr() const { return Sum(&QelItemBasic::ByNeedStrength, &QelItemExt::SiNeedStrength); }
  int32_t NeedSta() const { return Sum(&QelItemBasic::ByNeedStamina, &QelItemExt::SiNeedStamina); }
  int32_t NeedDex() const { return Sum(&QelItemBasic::ByNeedDexterity, &QelItemExt::SiNeedDexterity); }
  int32_t NeedInt() const { return Sum(&QelItemBasic::ByNeedInteli, &QelItemExt::SiNeedInteli); }
  int32_t NeedCha() const { return Sum(&QelItemBasic::ByNeedMagicAttack, &QelItemExt::SiNeedMagicAttack); }

 private:
  int32_t Sum(auto ofBasic, auto ofExt) const { return (Basic ? (*Basic).*ofBasic : 0) + (Ext ? (*Ext).*ofExt : 0); }
};
