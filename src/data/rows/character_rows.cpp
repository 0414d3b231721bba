/*
 * Copies the columns of one table row into the matching struct, for the client's settings and for
 * effects, sounds, texts, fonts, races, classes, chat commands, transformations, kill streaks and
 * levels. Each reader works on its own and shares no state with the others; the row it gets should
 * be freshly made, since fields without a column here keep what they held. Pointers to other
 * tables are such fields and have to be set after reading.
 */
#include "data/rows/character_rows.h"

#include "data/columns.h"

// m_bActiveBuyBalance has no column here and keeps its default, true.
void Read(Columns& c, GAME_SETTINGS& r) {
  c.U("UIVersion", r.bUIVersion);
  c.Flag("UseKickAnimation", r.bUseKickAnimation);
  c.Flag("UseGrave", r.bUseGrave);
  c.Flag("NoobTovrikSymbolVisible", r.bNoobTovrikSymbolVisible);
  c.Flag("ReturnTovrikSymbolVisible", r.bReturnTovrikSymbolVisible);
  // The four cape fields start at -1, which means no cape. A 0 stored here is therefore not the
  // same as none.
  c.U("VuviTovrikRizadCapeID", r.m_bRizadCapeID);
  c.U("VuviTovrikVaRevadCapeID", r.m_bVaRevadCapeID);
  c.U("KingTovrikRizadCapeID", r.m_bKingRizadCapeID);
  c.U("KingTovrikVaRevadCapeID", r.m_bKingVaRevadCapeID);
  c.U("VuviTovrikLevel", r.m_bVuviTovrikLevel);
  c.U("DeathNoticeType", r.m_bDeathNoticeVersionType);
  c.F("MaxCameraRange", r.m_fMaxCameraRange);
  c.Flag("UserLoyaltyEffect", r.m_bUserLoyaltyEffect);
  c.Flag("UserTargetArrow", r.m_bUserTargetArrow);
  c.Flag("ShowRadozozTime", r.bShowRadozozTime);
  c.Flag("HideObtainDetails", r.bHideObtainDetails);
  c.U("MultiClientCount", r.m_bMultiClientCount);
  c.Flag("DisableHotKeyGenieIsRunning", r.bDisableHotKeyGenieIsRunning);
  c.Bool("RAttackEffect", r.m_bRAttackEffect);
  c.Flag("SkillSoulStatus", r.m_bSkillSoulStatus);
  c.Bool("ItemIconCoverStatus", r.m_bItemIconCoverStatus);
  c.S("ExitWebSite", r.strExitWebSite);
  c.Bool("RuneSkillBasicTabShow", r.m_bRuneSkillShow_Basic);
  c.Bool("TransformationDeadAnimation", r.m_bTransformationDeadAnimation);
}

// strFileName is left as it was, so a row is not complete until the caller has filled it too.
void Read(Columns& c, TABLE_EFFECT& r) {
  c.U("EffectID", r.nEffectID);
  c.U("SoundID", r.nSoundID);
  c.Flag("CameraShake", r.bCameraShake);
  c.Flag("Duplicate", r.bDuplicate);
  c.Flag("VisibleParticle", r.bVisibleParticle);
  c.Flag("VisibleBoard", r.bVisibleBoard);
  c.Flag("VisibleMesh", r.bVisibleMesh);
  c.Flag("VisibleBottomBoard", r.bVisibleBottomBoard);
  c.F("EarthquakeStartTime", r.fEarthquakeStartTime);
  c.I("EarthquakeType", r.iEarthquakeType);
  c.Flag("MyEarthquake", r.bMyEarthquake);
}

void Read(Columns& c, TABLE_SOUND& r) {
  c.U("SoundID", r.nSoundID);
  c.S("FileName", r.strFileName);
  c.U("SoundType", r.bSoundType);
  c.U("SoundState", r.bSoundState);
}

void Read(Columns& c, TABLE_TEXTS& r) {
  c.U("TextID", r.sTextID);
  c.S("TextString", r.strText);
}

void Read(Columns& c, TABLE_FONT& r) {
  c.I("ID", r.ID);
  c.S("Name", r.Name);
  c.I("Size", r.Size);
  c.Flag("Bold", r.bBold);
  c.Flag("Italic", r.bItalic);
  c.Flag("Underline", r.bUnderline);
  c.Flag("ShadowTop", r.bShadowTop);
  c.Flag("ShadowBottom", r.bShadowBottom);
  c.Flag("ShadowCenter", r.bShadowCenter);
}

// Leaves pLooks null in a new row; Race is the number that tells the rows apart.
void Read(Columns& c, TABLE_RACE_INFORMATION& r) {
  c.U("Race", r.Race);
  c.S("Name", r.Name);
  c.U("FaceCount", r.iFaceCount);
  c.U("HairCount", r.iHairCount);
}

void Read(Columns& c, TABLE_CLASS_INFORMATION& r) {
  c.U("Class", r.Class);
  c.S("Name", r.Name);
  // The order of the names sets the places in UseStats: STR goes to 0, CHA to 4. Reordering them
  // would switch the wrong stats on.
  c.Flag({"STR", "STA", "DEX", "INT", "CHA"}, r.UseStats);
  c.S("Image", r.strImagePath);
  c.S("SkillName1", r.strSkillName1);
  c.S("SkillName2", r.strSkillName2);
  c.S("SkillName3", r.strSkillName3);
  c.S("SkillName4", r.strSkillName4);
}

void Read(Columns& c, TABLE_NEW_CHAR_VALUE& r) {
  c.U("Class", r.nClass);
  // Same order as UseStats of the classes, under other names: Health at place 1 is stamina there,
  // and MagicPower at place 4 is charisma. Each value has to fit a byte, so 255 is the most.
  c.U({"Strength", "Health", "Dexterity", "Intelligence", "MagicPower"}, r.bStats);
  c.U("FreePoints", r.bFreePoints);
  c.U("ItemRightHand", r.nItemRightHand);
  c.U("ItemLeftHand", r.nItemLeftHand);
  c.U("ItemPauldron", r.nItemPauldron);
  c.U("ItemPads", r.nItemPads);
  c.U("ItemHelmet", r.nItemHelmet);
  c.U("ItemGloves", r.nItemGloves);
  c.U("ItemBoots", r.nItemBoots);
}

void Read(Columns& c, TABLE_COMMAND_LIST& r) {
  c.U("Index", r.Index);
  c.S("Name", r.Name);
  c.S("Help", r.Help);
  c.U("Type", r.sType);
}

// Only the ids of monster and skill are read; pMobData and pUIData stay null in a new row.
void Read(Columns& c, TABLE_TRANSFORMATION_LIST& r) {
  c.I("ID", r.iID);
  c.I("RequestItem", r.iItemID);
  c.I("LevelRange", r.bLevelRange);
  c.I("JobType", r.bJobType);
  c.I("MobID", r.iMobID);
  c.I("SkillID", r.iSkillID);
  c.S("Description", r.strDescription);
}

void Read(Columns& c, TABLE_KILL_ASSIST_SYSTEM& r) {
  c.I("KillCount", r.iKillCount);
  // Keeps the low 16 bits, so the count ends up between 0 and 65535: 65537 becomes 1, and -1
  // becomes 65535.
  r.iKillCount &= 0xFFFF;
  c.I("BackgroundType", r.iBackgroundType);
  c.I("CrystalType", r.iCrystalType);
  c.I("NameType", r.iNameType);
  c.Flag("ShowName", r.bShowName);
  c.I("SoundID", r.iSoundID);
}

// The row does not say whether it counts before or after a rebirth, so the caller must keep the
// two kinds apart.
void Read(Columns& c, TABLE_LEVEL_UP& r) {
  c.I("Level", r.bLevel);
  // The one column here read with D, into a 64-bit field: experience may go beyond 4294967295,
  // where 32 bits end.
  c.D("Exp", r.nExp);
}
