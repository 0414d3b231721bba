// Rows of the tables about items: base items, their variants, soul stones and what items trigger.
#pragma once

class Columns;
struct TABLE_ITEM_BUY_MERCHANT;

// clang-format off
/// Where an item is worn or carried. From 100 on it is a costume.
enum ItemSlotType : uint8_t {
  ItemSlot1HEitherHand, ItemSlot1HRightHand, ItemSlot1HLeftHand, ItemSlot2HRightHand, ItemSlot2HLeftHand,
  ItemSlotPauldron, ItemSlotPads, ItemSlotHelmet, ItemSlotGloves, ItemSlotBoots,
  ItemSlotEarring, ItemSlotNecklace, ItemSlotRing, ItemSlotShoulder, ItemSlotBelt,
  ItemSlotInventory, ItemSlotGold, ItemSlotLimitedExhaust, ItemSlotFamiliar = 20, ItemSlotBag = 25, ItemSlotPetScroll,
  ItemSlotCosprePathosGloves = 100,
  ItemSlotCosprePauldron = 105, ItemSlotCosprePants, ItemSlotCospreHelmet, ItemSlotCospreGloves, ItemSlotCospreBoots,
  ItemSlotCospreWings, ItemSlotCospreFairy, ItemSlotCospreTatto, ItemSlotCospreTalisman, ItemSlotCospreEmblem
};

/// The class an item is for, or a character's: the same number in its nation's hundred.
enum CLASS : uint8_t {
  CLASS_NONE,
  CLASS_BASE_WARRIOR, CLASS_BASE_ROGUE, CLASS_BASE_MAGE, CLASS_BASE_PRIEST,
  CLASS_BASE_WARRIOR_NOVICE, CLASS_BASE_WARRIOR_MASTER, CLASS_BASE_ROGUE_NOVICE, CLASS_BASE_ROGUE_MASTER,
  CLASS_BASE_MAGE_NOVICE, CLASS_BASE_MAGE_MASTER, CLASS_BASE_PRIEST_NOVICE, CLASS_BASE_PRIEST_MASTER,
  CLASS_BASE_VOZEZU, CLASS_BASE_VOZEZU_NOVICE, CLASS_BASE_VOZEZU_MASTER, CLASS_BASE_MASTER = 21,
  CLASS_KA_BASE = 100,
  CLASS_KA_WARRIOR, CLASS_KA_ROGUE, CLASS_KA_WIZARD, CLASS_KA_PRIEST,
  CLASS_KA_BERSERKER, CLASS_KA_GUARDIAN, CLASS_KA_HUNTER, CLASS_KA_PENETRATOR,
  CLASS_KA_SORCERER, CLASS_KA_NECROMANCER, CLASS_KA_SHAMAN, CLASS_KA_DARKPRIEST,
  CLASS_KA_DERVAN, CLASS_KA_DERVANHERO, CLASS_KA_PORVATUARMY,
  CLASS_EL_BASE = 200,
  CLASS_EL_WARRIOR, CLASS_EL_ROGUE, CLASS_EL_WIZARD, CLASS_EL_PRIEST,
  CLASS_EL_BLADE, CLASS_EL_PROTECTOR, CLASS_EL_RANGER, CLASS_EL_ASSASIN,
  CLASS_EL_MAGE, CLASS_EL_ENCHANTER, CLASS_EL_CLERIC, CLASS_EL_DRUID,
  CLASS_EL_PORVATU, CLASS_EL_BRAVKA, CLASS_EL_BRAVKAMASTER,
  CLASS_ALL = 255
};

/// How a merchant pays for an item.
enum ITEM_SELL_TYPE : uint8_t {
  SellTypeNormal, SellTypeFullPrice, SellTypeNoRepairs, SellTypeSellPrice, SellTypeSellPriceFullPrice, SellTypePremium = 147
};
// clang-format on

/// What a soul stone may be put into.
enum class SOUL_STONE_TARGET_TYPE : int8_t {
  ArmorWeaponShield,
  Armor,
  Weapon,
  Shield,
  ArmorWeapon,
  ArmorShield,
  WeaponShield
};

/// A base item; its id ends in three zeros.
struct TABLE_ITEM_ORG {
  uint32_t dwID = 0;
  uint8_t byExtIndex = 0;  // the table of its variants; from 200 on it has none
  std::string szName, szRemark;
  uint32_t dwIDResrc = 0, dwIDIcon = 0;
  uint32_t dwSoundID0 = 0, dwSoundID1 = 0;
  uint8_t byClass = 0;  // the kind of item
  uint8_t byIsRobeType = 0;
  ItemSlotType bSlotType{};
  uint8_t byNeedRace = 0;
  CLASS byNeedClass{};
  uint16_t siDamage = 0;
  float fAttackInterval = 0;  // seconds
  float fAttackRange = 0;
  float fWeight = 0;
  uint16_t siMaxDurability = 0;
  ITEM_SELL_TYPE iPriceType{};
  int16_t siDefense = 0;
  uint8_t byContable = 0;
  uint32_t dwEffectID1 = 0, dwEffectID2 = 0;
  int32_t iBrightnessType = 0;
  uint8_t cNeedLevel = 0, byReqLevelMax = 0;
  uint8_t byNeedRank = 0, byNeedTitle = 0;
  std::array<uint8_t, 5> byNeedStats{};
  uint8_t byItemGrade = 0;
  uint16_t sReqCONT = 0;
  uint32_t nSealedItem = 0;
  uint32_t IsAnimated = 0;
  uint8_t bSoulCount = 0;
  uint8_t bReqPremium = 0;
  uint32_t nReqLoyalty = 0, nReqLoyaltyMonthly = 0;
  uint8_t bAutoLoot = 0;
  std::vector<const TABLE_ITEM_BUY_MERCHANT*> m_arBuyMerchant;

  bool isWeapon() const { return bSlotType <= ItemSlot2HLeftHand; }
  bool isEquipArmor() const { return bSlotType >= ItemSlotPauldron && bSlotType <= ItemSlotBoots; }
  bool isCosplayArmor() const { return bSlotType >= ItemSlotCosprePauldron && bSlotType <= ItemSlotCospreBoots; }
  bool isArmor() const { return isEquipArmor() || isCosplayArmor(); }
  bool isShield() const { return byClass == 60 && bSlotType == ItemSlot1HLeftHand; }
  bool isAccessory() const {
    return bSlotType >= ItemSlotEarring && bSlotType <= ItemSlotBelt && bSlotType != ItemSlotShoulder;
  }
  bool isTalisman() const {
    return byClass == 252 && (bSlotType == ItemSlotCospreTalisman || bSlotType == ItemSlotCospreEmblem);
  }
  bool isSoul() const { return byClass == 198 || byClass == 199; }  // a soul gem, a soul stone
  bool isCountable() const { return byContable == 1; }
  bool isDisplayCountable() const { return isCountable() || (byContable == 0 && siMaxDurability && byClass == 255); }
};

/// A variant of a base item: magic, rare, upgraded and so on.
struct TABLE_ITEM_EXTENSION {
  uint32_t dwID = 0;  // its key within its table
  std::string szHeader;
  uint32_t ItemOrgID = 0;
  uint32_t nEffectID = 0;
  uint32_t nItemResource = 0, nItemIcon = 0;
  uint8_t bItemType = 0;
  uint16_t siDamage = 0, siAttackIntervalPercentage = 0, siHitRate = 0, siEvationRate = 0;
  uint16_t siMaxDurability = 0;
  int16_t siDefense = 0;
  std::array<uint16_t, 7> sDefenseRate{};  // against dagger, jamadar, sword, mace, axe, spear, bow
  uint16_t byDamageFire = 0, byDamageIce = 0, byDamageThuner = 0, byDamagePoison = 0;
  uint16_t byStillHP = 0, byDamageMP = 0, byStillMP = 0, byReturnPhysicalDamage = 0;
  uint8_t byItemGrade = 0;
  std::array<int16_t, 5> sBonusStats{};  // strength, stamina, dexterity, intelligence, charisma
  int16_t siBonusHP = 0, siBonusMSP = 0;
  std::array<int16_t, 6> sBonusResistance{};  // to fire, cold, lightning, magic, curses, poison
  uint32_t dwEffectID1 = 0;                   // of a soul item: the soul
  int32_t iBrightness = 0;
  int16_t siNeedLevel = 0, siNeedRank = 0, siNeedTitle = 0;
  std::array<int16_t, 5> byNeedStats{};
  uint8_t IsAnimated = 0;
  int16_t nSealedItem = 0;
  uint8_t bSoulCount = 0;
  uint8_t bReqPremium = 0;
  uint32_t nReqLoyalty = 0, nReqLoyaltyMonthly = 0;

  bool isAttributeGeneral() const { return bItemType == 0; }
  bool isAttributeMagic() const { return bItemType == 1; }
  bool isAttributeLair() const { return bItemType == 2; }
  bool isAttributeCraft() const { return bItemType == 3; }
  bool isAttributeUnique() const { return bItemType == 4; }
  bool isAttributeUpgrade() const { return bItemType == 5; }
  bool isAttributeEvent() const { return bItemType == 6; }
  bool isAttributeFamilar() const { return bItemType == 7; }
  bool isAttributeCosplay() const { return bItemType == 8; }
  bool isAttributeItemSoul() const { return bItemType == 10; }
  bool isAttributeRebirthUpgrade() const { return bItemType == 11; }
  bool isAttributeRebirthUnique() const { return bItemType == 12; }
  bool isAttributeStorePackage() const { return bItemType == 13; }
  bool isAttributeSkillSoul() const { return bItemType == 14; }
  bool isAttributePremiumItem() const { return bItemType == 15; }
  bool isAttributeCharacterSoul() const { return bItemType == 16; }
};

/// What a soul stone adds to the item it is put into.
struct TABLE_ITEM_SOUL {
  uint32_t SoulIndex = 0;
  SOUL_STONE_TARGET_TYPE bSoulType{};
  uint32_t iSoulIcon = 0;
  uint16_t ACBonus = 0, HPBonus = 0, MPBonus = 0;
  uint16_t sHitrate = 0, sEvarate = 0;
  std::array<int16_t, 7> sDefenseRate{};
  uint16_t sFireDamage = 0, sIceDamage = 0, sLightningDamage = 0, sPoisonDamage = 0;
  uint16_t sHPDrain = 0, sMPDamage = 0, sMPDrain = 0, sMirrorDamage = 0;
  std::array<uint16_t, 5> sBonusStats{};
  std::array<uint16_t, 6> sBonusResistance{};
  uint16_t APBonusPercent = 0, APBonusClassType = 0, APBonusClassPercent = 0;
  uint16_t ACBonusClassType = 0, ACBonusClassPercent = 0;
  uint8_t bTriggerType = 0;
  uint32_t bTriggerSkillID = 0;
  uint8_t bTriggerRate = 0;
};

/// The skill that an item triggers. The id is that of one item or of a base item.
struct TABLE_ITEM_ADD_OPTION {
  uint32_t iItemID = 0;
  uint32_t iSkillType = 0, iSkillID = 0, iSkillPercent = 0;
};

void Read(Columns& c, TABLE_ITEM_ORG& r);
void Read(Columns& c, TABLE_ITEM_EXTENSION& r);  // dwID takes the number of the table too: a million for each
void Read(Columns& c, TABLE_ITEM_SOUL& r);
void Read(Columns& c, TABLE_ITEM_ADD_OPTION& r);
