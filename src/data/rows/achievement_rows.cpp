/*
 * Fills the rows of achievements, titles, tips, notices and a few small tables from the columns of
 * their texts. The type of the row picks the overload of Read, and each overload pairs the table's
 * column names with the fields of the row. The two often differ, so a column has to be looked up
 * here and not guessed from its field.
 */
#include "data/rows/achievement_rows.h"

#include "data/columns.h"

void Read(Columns& c, TABLE_ACHIEVE_WAR& r) {
  c.I("QuestNum", r.iID);
  c.I({"QuestType", "Unk3"}, r.bType);
  c.Series("KillCount", r.iCount);
}

void Read(Columns& c, TABLE_ACHIEVE_MONSTER& r) {
  c.I("QuestNum", r.iID);
  // The Num1 columns belong to group 0 and the Num2 columns to group 1, one less than in their
  // names.
  c.I({"Num1a", "Num1b", "Num1c", "Num1d"}, r.iMonsterID[0]);
  c.I({"Num2a", "Num2b", "Num2c", "Num2d"}, r.iMonsterID[1]);
  c.Series("Count", r.iMonsterCount);
}

void Read(Columns& c, TABLE_ACHIEVE_COM& r) {
  c.I("QuestNum", r.iID);
  c.Series("EventDataIndex", r.iComplete);
}

void Read(Columns& c, TABLE_ACHIEVE_NORMAL& r) {
  c.I("QuestNum", r.iID);
  c.I("QuestType", r.sQuestType);
  c.I("QuestCount", r.iQuestCount);
}

void Read(Columns& c, TABLE_ACHIEVE_TITLE& r) {
  // A title's key is AchieveTitle, and QuestNum is an ordinary field here, while in the other
  // achievement rows QuestNum fills iID.
  c.I("AchieveTitle", r.iID);
  c.S("TitleName", r.strName);
  c.I("QuestNum", r.sQuestID);
  c.I("Strength", r.sStrength);
  c.I("Health", r.sHealth);
  c.I("Dexterity", r.sDexterity);
  c.I("Intelligence", r.sIntelligence);
  c.I("MagicPower", r.sMagicPower);
  c.I("Attack", r.sAttack);
  c.I("Defense", r.sDefense);
  c.I("Contribution", r.sContribution);
  c.I("ExpPercent", r.sExpBonusPercent);
  c.I("CoinPercent", r.sCoinBonusPercent);
  c.I("DropPercent", r.sDropBonusPercent);
  c.I("ShortSwordDefense", r.sShortSwordDefense);
  c.I("JamadarDefense", r.sJamadarDefense);
  c.I("SwordDefense", r.sSwordDefense);
  c.I("BlowDefense", r.sBlowDefense);
  c.I("AxeDefense", r.sAxeDefense);
  c.I("SpearDefense", r.sSpearDefense);
  c.I("ArrowDefense", r.sArrowDefense);
  c.I("FlameBonus", r.sFlameBonus);
  c.I("IceBonus", r.sIceBonus);
  c.I("ElectricShockBonus", r.sElectricShockBonus);
  // Resistence is spelled this way in the column names, so a corrected spelling would ask for
  // another column.
  c.I("FlameResistence", r.sFlameResistence);
  c.I("IceResistence", r.sIceResistence);
  c.I("ElectricShockResistence", r.sElectrickShockResistence);
  c.I("MagicResistence", r.sMagicResistence);
  c.I("SpellResistence", r.sSpellResistence);
  c.I("PoisonResistence", r.sPoisonResistence);
}

void Read(Columns& c, TABLE_ACHIEVE_MAIN& r) {
  c.I("QuestNum", r.iID);
  c.I("AchieveType", r.bType);
  c.I("AchieveTitle", r.sTitleID);
  c.I("AchievePoint", r.sPoint);
  c.I("ItemID", r.iItemID);
  c.I("ItemCount", r.iCount);
  c.I("ZoneID", r.bZoneID);
  c.I("ZoneVersion", r.bZoneVersion);
  // QuestStatus goes to bTabIndex, and further down QuestType to bPropertiesType and
  // AchieveSubType to bSubTabIndex.
  c.I("QuestStatus", r.bTabIndex);
  c.I("QuestTime", r.sTime);
  c.S("QuestName", r.strName);
  c.S("QuestDescription", r.strDescription);
  c.I("QuestType", r.bPropertiesType);
  c.I("AchieveSubType", r.bSubTabIndex);
}

void Read(Columns& c, TABLE_RANDOM_TIP& r) {
  c.I("Index", r.iIndex);
  c.S("Tip", r.strTip);
}

void Read(Columns& c, TABLE_NOTICE& r) {
  // The parts start at zero and are in the order alpha, red, green, blue, which the call of
  // ARGB32_PACK repeats.
  std::array<uint8_t, 4> color{};
  c.I({"ColorA", "ColorR", "ColorG", "ColorB"}, color);
  uint32_t packed = DefineGame::ARGB32_PACK(color[0], color[1], color[2], color[3]);
  // A packed colour of 0 counts as none and becomes yellow. The cast keeps the bits, so 0xFFFFFF00
  // is stored as -256.
  r.iColor = static_cast<int32_t>(packed ? packed : DefineGame::COLOR_YELLOW);
  c.I("NoticeID", r.iNoticeID);
  c.S("Title", r.strTitle);
  c.S("Text", r.strText);
  c.Bool("ChatNotice", r.bChatNotice);
  c.Bool("TopNotice", r.bTopNotice);
  c.Bool("CenterNotice", r.bCenterNotice);
  c.Bool("InfoNotice", r.bInfoNotice);
  c.Bool("PrivateNotice", r.bPrivateNotice);
  c.Bool("MessageBox", r.bMessageBox);
}

void Read(Columns& c, TABLE_GAME_NOTICE& r) {
  c.I("ID", r.iID);
  c.S("Title", r.strTitle);
  c.S("ImageLink", r.strImage);
  c.I("ImageDisplayDuration", r.iDuration);
  c.S("WebPageLink", r.strLink);
  c.ByteFlag("WebPageLinkTarget", r.bExternal);
}

void Read(Columns& c, TABLE_COLLECTION_RACE& r) {
  // The quest's number goes to sQuestNum here, not to iID.
  c.I("QuestNum", r.sQuestNum);
  c.S("QuestName", r.strQuestName);
}

void Read(Columns& c, TABLE_WEBPAGE& r) {
  c.I("ID", r.iIndex);
  // This column carries the prefix of its field, unlike the other column names here.
  c.S("strAddress", r.strAddress);
}

void Read(Columns& c, TABLE_CLIENT_CERTIFICATE& r) {
  c.I("Type", r.iType);
  c.S("Name", r.strName);
}
