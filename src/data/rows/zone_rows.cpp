/*
 * Fills the rows about zones, their looks, NPCs, warps and bosses from named columns, one Read
 * overload for each struct. Most values go straight into their fields. Three are worked out on the
 * way: the sky file gets another extension, the list of disabled skills is split into numbers, and
 * the id of a warp is put together from three columns. Rows refer to each other by plain numbers,
 * such as the LookID of a zone or the PictureID of an NPC, and nothing here checks that the row
 * meant exists.
 */
#include "data/rows/zone_rows.h"

#include "data/columns.h"
#include "data/table_text.h"
#include "engine/base/text.h"
#include "kit/engine.h"

void Read(Columns& c, TABLE_ZONE_LOOKS& r) {
  c.U("LookID", r.iLookID);
  c.U("MapSize", r.sMapSize);
  c.S("TerrainFileName", r.strTerrainFileName);
  c.S("RiverFileName", r.strRiverFileName);
  c.S("PondFileName", r.strPondFileName);
  c.S("BirdFileName", r.strBirdFileName);
  c.S("ObjectPosFileName", r.strObjectPosFileName);
  c.S("MiniMapFileName", r.strMiniMapFileName);
  c.S("SkyFileName", r.strSkyFileName);
  // Whatever extension the table names, the sky is taken from an .xml file of the same name:
  // "day.one.abc" becomes "day.one.xml", since only the part from the last dot on is replaced. A
  // name without a dot, or an empty one, stays as it is. This has to come after the read of the
  // column.
  if (size_t dot = r.strSkyFileName.rfind('.'); dot != std::string::npos)
    r.strSkyFileName.replace(dot, std::string::npos, ".xml");
  c.U("SunDirection", r.bSunDirection);
  c.S("LightObjectFileName", r.strLightObjectFileName);
  c.S("FlagFileName", r.strFlagFileName);
  c.U("SndVarevadBattle", r.SndVarevadBattle);
  c.U("SndVarevadTown", r.SndVarevadTown);
  c.U("SndRizadBattle", r.SndRizadBattle);
  c.U("SndRizadTown", r.SndRizadTown);
  c.S("EvtSubFileName", r.strEvtSubFileName);
}

void Read(Columns& c, TABLE_ZONES& r) {
  c.U("ZoneID", r.sZoneID);
  c.U("ZoneVersion", r.bZoneVersion);
  c.U("LookID", r.iLookID);
  c.S("ZoneName", r.strName);
  c.U("MonsterCollisionCheck", r.bMonCollisionCheck);
  c.F("ViewDistanceMultipler", r.ViewDistanceMultipler);
  c.U("RankType", r.bRankType);
  c.F("Light", r.fLight);
  c.F("Brightness", r.fBrightness);
  c.F("Saturation", r.fSaturation);
  c.F("Gamma", r.fGamma);
  c.F("ColorSaturation", r.fColorSaturation);
  c.F("FontNearstRange", r.fFontNeastRange);
  c.F("FontFurthestRange", r.fFontFurhestRange);
  c.Flag("UseAnger", r.bUseAnger);
  c.Flag("UseResurrectionScroll", r.bUseResurrectionScroll);
  c.U("HotkeyType", r.iHotkeyType);
  c.Flag("CanSeekingParty", r.bCanSeekingParty);
  c.U("RizadTransformSkillID", r.iRizadTransformSkillID);
  c.U("VaRevadTransformSkillID", r.iVaRevadTransformSkillID);
  c.Flag("UseTraining", r.bUseTraining);
  c.Flag("UseMining", r.bUseMining);
  c.Flag("UseFishing", r.bUseFishing);
  c.F("RegenerationTime", r.fRegenerationTime);
  c.Flag("UseGenie", r.bUseGenie);
  c.Flag("UseGenieFarBuff", r.bUseGenieFarBuff);
  c.U("GeniePartyDisbandTownSeconds", r.sGeniePartyDisbandTownSeconds);
  c.Flag("AutoLoot", r.bAutoLoot);
  c.Flag("UserSingleAreaSkillEffect", r.m_bUserSingleAreaSkillEffect);
  c.Flag("NpcSingleAreaSkillEffect", r.m_bNpcSingleAreaSkillEffect);
  c.Flag("WarZone", r.bWarZone);
  c.Flag("ShowClanLeaderOrAssistanceLine", r.bShowClanLeaderOrAssistanceLine);
  // The flag and the four hand ids below are read independently: ids are stored even if the flag
  // is false, so whoever uses them has to look at the flag as well.
  c.Flag("UseCustomWeapon", r.bUseCustomWeapon);
  c.U("CustomRizadRightHand", r.iCustomRizadRightHand);
  c.U("CustomRizadLeftHand", r.iCustomRizadLeftHand);
  c.U("CustomVaRevadRightHand", r.iCustomVaRevadRightHand);
  c.U("CustomVaRevadLeftHand", r.iCustomVaRevadLeftHand);
  // The two cape columns are the only ones asked for with Has first, so a table may lack them. The
  // field then keeps the value that the row started with.
  if (c.Has("CustomRizadCapeID")) c.U("CustomRizadCapeID", r.sCustomRizadCapeID);
  if (c.Has("CustomVaRevadCapeID")) c.U("CustomVaRevadCapeID", r.sCustomVaRevadCapeID);
  c.Flag("ShowLoyaltySymbol", r.bShowLoyaltySymbol);
  c.S("CustomRizadName", r.strCustomRizadName);
  c.S("CustomVaRevadName", r.strCustomVaRevadName);
  c.Flag("ClanWarZone", r.bClanWarZone);
  c.Flag("DisableInventoryEquip", r.bDisableInventoryEquip);
  c.Flag("DisableInventorySlot", r.bDisableInventorySlot);
  c.Flag("DisableInventoryCosplay", r.bDisableInventoryCosplay);
  c.Flag("DisableInventoryMagicBag", r.bDisableInventoryMagicBag);
  c.Flag("WarScoreLine", r.bWarScoreLine);
  c.F("DeadMessageBoxWaitTime", r.fDeadMessageBoxWaitTime);
  // The limit and the four class percentages after it are also stored independently; a false flag
  // does not reset the percentages.
  c.Flag("AreaSkillRangeLimit", r.bAreaSkillRangeLimit);
  c.F("WarriorAreaSkillRangePercent", r.fWarriorAreaSkillRangePercent);
  c.F("RogueAreaSkillRangePercent", r.fRogueAreaSkillRangePercent);
  c.F("MageAreaSkillRangePercent", r.fMageAreaSkillRangePercent);
  c.F("PriestAreaSkillRangePercent", r.fPriestAreaSkillRangePercent);
  c.Flag("MonsterStoneZone", r.bMonsterStoneZone);
  // The ids come as one text with commas between them, which is needed only until it is split, so
  // it stays a local and the row keeps just the numbers.
  std::string skills;
  c.S("DisabledSkills", skills);
  // A piece that converts to 0 is left out, so 0 never gets into the list: "101001,0,101002" adds
  // two ids. Order and duplicates are kept. The ids are appended, so the row must be a fresh one:
  // reading into the same row twice would list them twice.
  for (const std::string& skill : Split(skills, ","))
    if (int32_t id = TableText::atoi(skill)) r.m_arDisableSkills.push_back(static_cast<uint32_t>(id));
}

void Read(Columns& c, TABLE_UPC_LOOKS& r) {
  c.U("PictureID", r.sPictureID);
  c.S("JointFileName", r.strJointFileName);
  c.S("AnimFileName", r.strAnimFileName);
  // Fills the whole array of part files; a part is known only by its index in it.
  c.Series("PartFileName", r.strPartFileName);
  c.S("CollisionSkinFileName", r.strCollisionSkinFileName);
  c.S("ChrFileName", r.strChrFileName);
  c.S("FxPlugFileName", r.strFxPlugFileName);
  c.U("JointFlag", r.iJointFlag);
  c.U("JointRightHand", r.bJointRightHand);
  c.U("JointLeftHand", r.bJointLeftHand);
  c.U("JointLeftHand2", r.bJointLeftHand2);
  c.U("JointCloak", r.bJointCloak);
  c.U("MoveSoundID", r.nMoveSoundID);
  c.U("AttackSoundID1", r.nAttackSoundID1);
  c.U("AttackSoundID2", r.nAttackSoundID2);
  c.U("StruckSoundID1", r.nStruckSoundID1);
  c.U("StruckSoundID2", r.nStruckSoundID2);
  c.U("DeadSoundID1", r.nDeadSoundID1);
  c.U("DeadSoundID2", r.nDeadSoundID2);
  c.U("BreathSoundID1", r.nBreathSoundID1);
  c.U("BreathSoundID2", r.nBreathSoundID2);
  c.U("ReversedSoundID1", r.nReversedSoundID1);
  c.U("ReversedSoundID2", r.nReversedSoundID2);
  c.U("DyingFxID", r.iDyingFxID);
  c.Flag("Rotateable", r.bRotateable);
  c.Flag("ShowFontEverywhere", r.bShowFontEverywhere);
  c.U("PartAlpha", r.bPartAlphaFactor);
  c.U("PlugAlpha", r.bPlugAlphaFactor);
  c.U("UseUserAnimation", r.bUseUserAnimation);
  c.S("NewFileName", r.strNewFileName);
}

void Read(Columns& c, TABLE_NPC_SHOUT& r) {
  c.I("ID", r.iID);
  c.I("PictureID", r.sPictureID);
  c.I("Percent", r.sPercent);
  c.F("Time", r.fTime);
  // Read with ByteFlag, unlike the switches of the zones and looks above, which use Flag. The two
  // are separate readers, so keep the one that this column has.
  c.ByteFlag("Chat", r.bChat);
  c.S("Message", r.strText);
}

void Read(Columns& c, TABLE_NPC& r) {
  c.U("sSid", r.sNpcID);
  c.S("strName", r.strNpcName);
  c.U("Family", r.bFamily);
  c.U("PictureID", r.sPictureID);
  c.U("MarkFXID", r.iMarkFXID);
  c.U("Weapon1", r.nWeapon1);
  c.U("Weapon2", r.nWeapon2);
  c.U("Boss", r.bBoss);
  c.U("HPPrame", r.bHPPrame);
  c.U("CollisionType", r.byCollision);
  c.U("TargetType", r.byTarget);
  c.U("DeadType", r.byDead);
}

void Read(Columns& c, TABLE_WARP_LIST& r) {
  // The three parts are held only here, as the row keeps nothing but the combined id.
  std::array<uint8_t, 3> source{};
  c.U({"SourceZoneID", "SourceObjectID", "SourceIndex"}, source);
  // Zone 21, object 1, index 3 give 21103. Ids stay distinct as long as the object is below 10 and
  // the index below 100: object 10 of zone 21 with index 0 would give 22000, the same as zone 22
  // with object 0 and index 0. The zone version read next is not part of the id, so rows that
  // differ only in it share one.
  r.sWarpID = source[0] * 1000u + source[1] * 100u + source[2];
  c.U("SourceZoneVersion", r.bSourceZoneVersion);
  c.S("WarpName", r.strWarpName);
  c.U("MinLevel", r.bMinLevel);
  c.U("MaxLevel", r.bMaxLevel);
  c.I("ReqCoins", r.iReqCoins);
  c.I("ReqLoyalty", r.iReqLoyalty);
  c.S("ImageFileName", r.strImageFileName);
  c.S("WarpDescription", r.strWarpDescription);
}

void Read(Columns& c, TABLE_NPC_MENU& r) {
  c.I("ID", r.iID);
  c.S("ImageRizad", r.strImageRizad);
  c.S("ImageVaRevad", r.strImageVaRevad);
  c.S("Info", r.strInfo);
  // Names and types are parallel arrays: iMenuType[i] belongs to strMenuName[i], so an entry must
  // keep the same position in both series.
  c.Series("Menu", r.strMenuName);
  c.Series("Type", r.iMenuType);
}

void Read(Columns& c, TABLE_BOSS_PHASE& r) {
  c.I("ID", r.iID);
  c.S("MobName", r.strName);
  c.I("NpcID", r.iNpcID);
  c.I("PictureID", r.iPictureID);
  c.I("Phase", r.iPhaseLevel);
  c.I("MaxPhase", r.iPhaseMaxLevel);
  c.I("BossType", r.iBossType);
  // A phase names its own joints, animations and parts, the same three kinds of file that
  // TABLE_UPC_LOOKS has, besides a PictureID.
  c.S("JointFileName", r.strJointFileName);
  c.S("AnimFileName", r.strAnimFileName);
  c.Series("PartFileName", r.strPartFileName);
  // Weapon1 is the right hand and Weapon2 the left; swapping the fields would swap the hands.
  c.I("Weapon1", r.iRightHand);
  c.I("Weapon2", r.iLeftHand);
  c.I("Scale", r.iScale);
  c.I("ShoutID", r.iBossShoutID);
  c.I("FlyMaxY", r.iFlyMaxPositionY);
  c.I("FlySpeed", r.iFlySpeed);
  c.I("Weather", r.iWeather);
}
