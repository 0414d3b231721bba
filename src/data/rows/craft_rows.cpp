/*
 * Reads the rows for item sets, exchanges, costumes, crushing, mixing, merchants and premiums.
 * Most readers copy columns straight into fields; a few then cut a number down to 8 or 16 bits. A
 * set is filled in two passes from two tables: Read takes the bonuses, and ReadClasses takes texts
 * of digits that ClassMask::Apply turns into switches for each class. Ids are not resolved here,
 * so pointers to other rows stay null in a new row until something else links them.
 */
#include "data/rows/craft_rows.h"

#include "data/columns.h"

void ClassMask::Apply(std::string_view digits) {
  // Stops at the shorter of text and mask: digits after the eighth are ignored, and an empty text
  // changes nothing. Any character but '1' counts as no, so "01x" gives false, true, false and
  // leaves the other five places alone. Places that a short text does not reach keep their earlier
  // value, which is true in a new mask.
  for (size_t i = 0; i < std::min(digits.size(), size()); ++i) (*this)[i] = digits[i] == '1';
}

// Leaves the class masks alone. Until ReadClasses has run on the same row, each bonus counts for
// all classes.
void Read(Columns& c, SET_ITEM& r) {
  c.I("SetIndex", r.SetIndex);
  c.S("SetName", r.SetName);
  c.U("SetType", r.bSetType);
  c.Bool("VisibleInGame", r.bVisibleInGame);
  c.I("HPBonus", r.HPBonus);
  c.I("MPBonus", r.MPBonus);
  // The places in these arrays must match those in the mask arrays of ReadClasses: sBonusStats[1]
  // is stamina, and StatBonusClass[1] says who gets it. A change of order in one list needs the
  // same change in the other.
  c.I({"StrengthBonus", "StaminaBonus", "DexterityBonus", "IntelBonus", "CharismaBonus"}, r.sBonusStats);
  c.I({"FlameResistance", "GlacierResistance", "LightningResistance", "MagicResistance", "CurseResistance",
       "PoisonResistance"},
      r.sBonusResistance);
  c.I("XPBonusPercent", r.XPBonusPercent);
  c.I("CoinBonusPercent", r.CoinBonusPercent);
  c.I("DropBonusPercent", r.DropBonusPercent);
  c.I("APBonus", r.APBonus);
  c.I("APBonusPercent", r.APBonusPercent);
  c.I("APBonusClassType", r.APBonusClassType);
  c.I("APBonusClassPercent", r.APBonusClassPercent);
  c.I("ACBonus", r.ACBonus);
  c.I("ACBonusClassType", r.ACBonusClassType);
  c.I("ACBonusClassPercent", r.ACBonusClassPercent);
  c.I("ElementalDamageClassType", r.ElementalDamageClassType);
  c.I("ElementalDamageClassPercent", r.ElementalDamageClassPercent);
  c.I("MaxWeightBonus", r.MaxWeightBonus);
  c.I("NPBonus", r.NPBonus);
  c.I({"DaggerAc", "JamadarAc", "SwordAc", "MaceAc", "AxeAc", "SpearAc", "BowAc"}, r.sAntiDefence);
  c.I({"FireDamage", "IceDamage", "LightningDamage", "PoisonDamage", "HPDrain", "MPDamage", "MPDrain", "MirrorDamage"},
      r.sItemBonus);
}

// Does not read SetIndex, so the caller has to find the set this row belongs to and pass that one
// in.
void ReadClasses(Columns& c, SET_ITEM& r) {
  std::string digits;
  // One text buffer serves all columns: S fills it and Apply uses it up before the next call.
  // Within the body, mask is the parameter and not the lambda.
  auto mask = [&](ColumnName name, ClassMask& mask) {
    c.S(name, digits);
    mask.Apply(digits);
  };
  // N is deduced from the list of names and from the array alike, so a list that is one name short
  // or long does not compile. Two names in the wrong order do compile, and swap their masks.
  auto masks = [&]<size_t N>(const ColumnName(&names)[N], std::array<ClassMask, N>& masks) {
    for (size_t i = 0; i < N; ++i) mask(names[i], masks[i]);
  };
  mask("HPBonusClass", r.HPBonusClass);
  mask("MPBonusClass", r.MPBonusClass);
  masks({"StrengthBonusClass", "StaminaBonusClass", "DexterityBonusClass", "IntelBonusClass", "CharismaBonusClass"},
        r.StatBonusClass);
  masks({"FlameResistanceClass", "GlacierResistanceClass", "LightningResistanceClass", "MagicResistanceClass",
         "CurseResistanceClass", "PoisonResistanceClass"},
        r.ResistanceBonusClass);
  mask("XPBonusClass", r.XPBonusClass);
  mask("CoinBonusClass", r.CoinBonusClass);
  mask("DropBonusClass", r.DropBonusClass);
  mask("APBonusClass", r.APBonusClass);
  mask("APBonusPercentClass", r.APBonusPercentClass);
  mask("APBonusClassClass", r.APBonusClassClass);
  mask("ACBonusClass", r.ACBonusClass);
  mask("ACBonusClassClass", r.ACBonusClassClass);
  mask("ElementalDamageClassClass", r.ElementalDamageClassClass);
  mask("MaxWeightBonusClass", r.MaxWeightBonusClass);
  mask("NPBonusClass", r.NPBonusClass);
  masks({"DaggerAcClass", "JamadarAcClass", "SwordAcClass", "MaceAcClass", "AxeAcClass", "SpearAcClass", "BowAcClass"},
        r.AntiDefenseClass);
  // Same order as sItemBonus: HPDrainClass at place 4 belongs to the HP drain at sItemBonus[4].
  masks({"FireDamageClass", "IceDamageClass", "LightningDamageClass", "PoisonDamageClass", "HPDrainClass",
         "MPDamageClass", "MPDrainClass", "MirrorDamageClass"},
        r.ItemBonusClass);
}

void Read(Columns& c, TABLE_ITEM_CHRPARTS& r) {
  c.I("ItemID", r.iItemID);
  c.I("PartCount", r.iPartCount);
  // Keeps the low 8 bits: 256 becomes 0, and -1 becomes 255.
  r.iPartCount &= 0xFF;
  c.I("JointIndex", r.bJointIndex);
  c.I("ChrIndex", r.bChrIndex);
  c.S("NewFileName", r.strNewFileName);
}

void Read(Columns& c, TABLE_ITEM_EXCHANGE& r) {
  c.I("nIndex", r.iID);
  c.I("bRandomFlag", r.bFlag);
  // Ids and counts are parallel arrays: the count at place i belongs to the id at place i. The
  // same holds for the items given in return, and iItemDescID runs alongside the origin items.
  c.Series("nOriginItemNum", r.iOriginItemID);
  c.Series("nOriginItemCount", r.iOriginItemCount);
  c.Series("nExchangeItemNum", r.iExchangeItemID);
  c.Series("nExchangeItemCount", r.iExchangeItemCount);
  c.Series("ItemDescID", r.iItemDescID);
}

// Like an exchange but without origin items: the row names only what is given.
void Read(Columns& c, TABLE_ITEM_EXCHANGE_EXP& r) {
  c.I("nIndex", r.iID);
  c.I("bRandomFlag", r.bFlag);
  c.Series("nExchangeItemNum", r.iExchangeItemID);
  c.Series("nExchangeItemCount", r.iExchangeItemCount);
}

void Read(Columns& c, TABLE_COSPLAY& r) {
  c.I("ItemID", r.iItemID);
  // The order is fixed by iCosplayID: place 0 is the upper body, place 5 the head.
  c.I({"Upper", "Lower", "Face", "Hands", "Feet", "Helmet"}, r.iCosplayID);
}

void Read(Columns& c, TABLE_ITEM_CRASH& r) {
  c.I("ItemRate", r.bItemRate);
  c.I("Index", r.iIndex);
  c.I("IndexCount", r.iIndexCount);
  c.I("CrashItemCount", r.iCrashItemCount);
}

void Read(Columns& c, TABLE_ITEM_COMBINATE& r) {
  c.I("nIndex", r.iID);
  c.I("bType", r.bType);
  c.S("strName", r.strName);
  c.Series("nOriginItemNum", r.iItemID);
  c.Series("nOriginItemCount", r.iItemCount);
  c.I("sSuccessEffect", r.sSuccessFXID);
  c.I("sFailEffect", r.sFailFXID);
  // Both effect ids are cut to 16 bits after reading, so 65543 becomes 7.
  r.sSuccessFXID &= 0xFFFF;
  r.sFailFXID &= 0xFFFF;
  c.I("nExchangeGroupID", r.iExchangeItemID);
  c.I("ResourceID", r.iResourceID);
}

// m_arItems is not read. It has to be gathered from the TABLE_ITEM_COMBINATE rows whose bType
// equals this one.
void Read(Columns& c, TABLE_ITEM_COMBINATE_METHODS& r) {
  c.I("ID", r.iID);
  c.I("Type", r.bType);
  c.S("Name", r.strName);
  c.I("ResourceID", r.iResourceID);
  c.I("CategoryType", r.CategoryType);
}

// iID has no column, being the row's place in the table, so whoever counts the rows must set it.
void Read(Columns& c, TABLE_ITEM_BUY_MERCHANT& r) {
  c.I("ItemBaseID", r.iItemBaseID);
  c.I("ItemBaseGrade", r.iBaseUpgradeGrade);
  c.I("ItemID", r.iSourceID);
  c.I("ItemGrade", r.iSourceUpgradeGrade);
  c.I("ItemType", r.iSourcePropertyType);
}

void Read(Columns& c, TABLE_PREMIUMS& r) {
  c.U("PremiumType", r.iID);
  c.S("PremiumName", r.strName);
  c.U("ExpRestorePercent", r.bExpRestorePercent);
  c.U("GoldPercent", r.bGoldPercent);
  c.U("DropPercent", r.bDropPercent);
  c.U("BonusLoyalty", r.bBonusLoyalty);
  c.U("RepairDiscountPercent", r.bRepairDiscountPercent);
  c.U("NpcSellingBonusPercent", r.bNpcSellingBonusPercent);
  c.Flag("VoteKing", r.bVoteKing);
  c.U("DCFlashCount", r.bDCFlashCount);
  c.U("DCFlashBonus", r.bDCFlashBonus);
  c.U("EXPFlashCount", r.bEXPFlashCount);
  c.U("EXPFlashBonus", r.bEXPFlashBonus);
  c.U("WARFlashCount", r.bWARFlashCount);
  c.U("WARFlashBonus", r.bWARFlashBonus);
  c.U("RefundDonatePointsPercent", r.bRefundDonationPercent);
  // By their columns these two are discounts in percent, not switches as bVoteKing is.
  c.U("StatPointDiscountPercent", r.bFreeStatPointReset);
  c.U("SkillPointDiscountPercent", r.bFreeSkillPointReset);
  c.U("RebirthStatPointDiscountPercent", r.bRebirthStatPointDiscountPercent);
}

void Read(Columns& c, TABLE_PREMIUM_EXP& r) {
  c.U("PremiumType", r.iID);
  c.U("MinLevel", r.byMinLevel);
  // The upper level belongs to the range: a row from 10 to 20 still covers level 20.
  c.U("MaxLevel", r.byMaxLevel);
  c.U("ExpPercent", r.sPercent);
}

void Read(Columns& c, TABLE_MARKET_PLACE_RESELLERS& r) {
  c.I("ID", r.bID);
  c.S("strName", r.strName);
  c.I("CommissionRate", r.iCommisionRate);
}
