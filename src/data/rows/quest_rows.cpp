/*
 * Fills the row structs of the quest tables from the named columns of a Columns source, with one
 * Read overload for each struct, picked by the type of the row passed in. The overloads store
 * plain values and ids. The pointers to other rows, such as pNpcData or pQuestTalkData, keep what
 * the row held before, so they can be followed only once something else has set them from those
 * ids.
 */
#include "data/rows/quest_rows.h"

#include "data/columns.h"

void Read(Columns& c, TABLE_QUEST_MENU& r) {
  c.U("MenuID", r.nMenuID);
  c.S("MenuString", r.strMenuString);
}

void Read(Columns& c, TABLE_QUEST_IMAGE& r) {
  c.I("ImageID", r.iID);
  c.S("ImageFileName", r.strImageFileName);
}

void Read(Columns& c, TABLE_QUEST_TALK& r) {
  c.U("TalkID", r.nTalkID);
  c.S("TalkString", r.strTalkString);
  c.I("ImageID", r.iImageID);
  c.I("SoundID", r.iSoundID);
}

void Read(Columns& c, TABLE_QUEST_GUIDE& r) {
  c.I("GuideID", r.iID);
  c.I("MinLevel", r.iMinLevel);
  c.I("MaxLevel", r.iMaxLevel);
  c.S("MenuName", r.strMenuName);
  c.S("MenuDescription1", r.Description1);
  c.S("MenuDescription2", r.Description2);
}

void Read(Columns& c, TABLE_QUEST_NPC_DESC& r) {
  c.I("ID", r.iID);
  c.I("NpcID", r.iNpcID);
  c.ByteFlag("ShowTargetPointer", r.bShowTargetPointer);
  c.I("Nation", r.bNation);
  c.I("ZoneID", r.iZoneID);
  c.S("HeaderTitle", r.strHeaderTitle);
  c.S("HeaderDescription", r.strHeaderDescription);
  c.I("ImageID", r.iImageID);
  c.S("LocationName", r.strLocationName);
  c.I("RizadX", r.iRizadX);
  c.I("RizadY", r.iRizadY);
  c.I("VaRevadX", r.iVaRevadX);
  c.I("VaRevadY", r.iVaRevadY);
}

void Read(Columns& c, TABLE_QUEST_ITEM_DESC& r) {
  c.I("ExchangeDescID", r.iID);
  c.I("ItemID", r.iItemID);
  // The column names carry just a number: 1 is the Rizad side, 2 the VaRevad side. Swapping them
  // would give each nation the other's NPC.
  c.I("NpcDescID1", r.iNpcDescRizad);
  c.I("NpcDescID2", r.iNpcDescVaRevad);
}

void Read(Columns& c, TABLE_QUEST_MONSTER& r) {
  c.I("sQuestNum", r.iID);
  // The columns count groups from 1 and letter the kinds, while the array counts both from 0:
  // sNum3b goes to iMonsterID[2][1].
  c.I({"sNum1a", "sNum1b", "sNum1c", "sNum1d"}, r.iMonsterID[0]);
  c.I({"sNum2a", "sNum2b", "sNum2c", "sNum2d"}, r.iMonsterID[1]);
  c.I({"sNum3a", "sNum3b", "sNum3c", "sNum3d"}, r.iMonsterID[2]);
  c.I({"sNum4a", "sNum4b", "sNum4c", "sNum4d"}, r.iMonsterID[3]);
  // One count serves a whole group, not each kind: iMonsterCount[2] goes with all four ids of
  // iMonsterID[2].
  c.Series("sCount", r.iMonsterCount);
}

void Read(Columns& c, TABLE_QUEST_ZONE_IMAGE& r) {
  c.I("bZoneID", r.iID);
  c.S("strImageFileName", r.strImagePath);
}

void Read(Columns& c, TABLE_QUEST_HELPER& r) {
  c.I("nIndex", r.iID);
  c.I("bMessageType", r.bMessageType);
  c.I("bLevel", r.bMinLevel);
  // The one 64-bit field of this row, and the only one read with D.
  c.D("nExp", r.lMinExp);
  c.I("NeedQuest", r.iNeedQuest);
  c.I("bClass", r.bClass);
  c.I("bNation", r.bNation);
  c.I("bQuestType", r.bQuestType);
  c.I("bZone", r.bZoneID);
  c.I("bZoneVersion", r.bZoneVersion);
  c.I("sNpcID", r.iNpcID);
  c.I("sEventDataIndex", r.iEventDataID);
  c.I("bEventStatus", r.bEventStatus);
  c.I("nExchangeIndex", r.iExchangeID);
  c.I("nEventTalkIndex", r.iEventTalkID);
  c.I("GuideID", r.iGuideID);
  c.I("NpcDescID", r.iNpcDescID);
}
