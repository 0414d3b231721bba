/*
 * Pins down how the columns of the tables become fields: which widths cut a number, which flags
 * accept 1 or true, which columns land in which array place, and what a missing column leaves
 * behind. Most tests give Check a list of tables with small JSON texts and compare the fields,
 * printed as text, with an expected string. The last test runs a complete Load instead, because
 * the pointers and lists that join rows of different tables are checked after it.
 */
#include <doctest/doctest.h>

#include "data/game_database.h"
#include "data/rows/achievement_rows.h"
#include "data/rows/cape_rows.h"
#include "data/rows/character_rows.h"
#include "data/rows/craft_rows.h"
#include "data/rows/item_rows.h"
#include "data/rows/quest_rows.h"
#include "data/rows/skill_rows.h"
#include "data/rows/zone_rows.h"

namespace {

using DB = CGameDatabase;

// The rows of a table, and what must have been read from them.
struct Case {
  // The expected values are in the format of Text and List, so they mostly end with a space.
  const char *table, *rows, *values;
  std::function<std::string(const DB& db)> read;
};

// The cases share one database and are read in order, so a later table can build on rows of an
// earlier one, as SET_ITEM_CLASS does on SET_ITEM.
void Check(DB& db, const std::vector<Case>& cases) {
  for (const Case& each : cases) {
    CAPTURE(each.table);
    CAPTURE(each.rows);
    db.ReadTable(each.table, each.rows);
    CHECK(each.read(db) == each.values);
  }
}

// Puts a space after each value, the last one too, so that results can be joined with one another
// and with those of List. An empty string shows up as a lone space.
template <class... T>
std::string Text(const T&... values) {
  std::string text;
  ((text += fmt::format("{} ", values)), ...);
  return text;
}

template <class T, size_t N>
std::string List(const std::array<T, N>& values) {
  std::string text;
  for (const T& value : values) text += fmt::format("{} ", value);
  return text;
}

// All tables at once; those not given are empty.
void Load(DB& db, const std::map<std::string, std::string>& tables) {
  // Tables not given are answered with an empty array, as a missing one could fail the load.
  REQUIRE(db.Load([&](const std::string& table) { return tables.contains(table) ? tables.at(table) : "[]"; }));
}

}  // namespace

TEST_CASE("Items") {
  DB db;
  auto item = [](uint32_t id) { return [id](const DB& db) { return db.m_ItemOrgArray.Find(id); }; };
  Check(
      db,
      {{"ITEM_ORG",
        R"([{"ItemID":1100001000,"Ext":7,"strDesc":"KÄ±lÄ±Ã§","Slot":369,"SellPrice":147,"Damage":70000,"Ac":-5,
                   "Range":65541,"Delay":150,"Weight":12,"ReqSta":3,"ReqCha":260,"Countable":1},
                  {"ItemID":2000,"Ext":200,"Kind":60,"Slot":2,"Duration":5}])",
        "Kılıç 113 147 4464 -5 0.5 1.5 1.2 0 3 0 0 4 ",
        [&](const DB& db) {
          // The name is UTF-8 that was encoded a second time, and reading undoes that. Numbers are
          // cut to the width of their field: Slot 369 - 256 = 113 and Damage 70000 - 65536 = 4464.
          // Range 65541 becomes 5 and then 0.5, being in tenths; Delay 150 is in hundredths,
          // giving 1.5, and Weight 12 in tenths, giving 1.2. ReqSta is the second need and ReqCha,
          // 260 - 256 = 4, the fifth.
          const TABLE_ITEM_ORG& r = *item(1100001000)(db);
          return Text(r.szRemark, int{r.bSlotType}, int{r.iPriceType}, r.siDamage, r.siDefense, r.fAttackRange,
                      r.fAttackInterval, r.fWeight) +
                 List(r.byNeedStats);
        }},
       {"ITEM_EXTENSION",
        R"([{"ItemIndex":7001013,"strName":"a","SwordAc":-1,"ReqLevel":-2,"FireR":-3},{"ItemIndex":199999999},{"ItemIndex":200000000}])",
        "1013 65535 -2 -3 true",
        [](const DB& db) {
          // ItemIndex holds two numbers, the extension in the millions and the row below them:
          // 7001013 is row 1013 of extension 7, and 199999999 is row 999999 of extension 199.
          // SwordAc is unsigned here, so -1 reads as 65535, while ReqLevel and FireR keep their
          // sign.
          const TABLE_ITEM_EXTENSION& r = *db.GetItemExtensionPtr(7, 1013);
          return Text(r.dwID, r.sDefenseRate[2], r.siNeedLevel, r.sBonusResistance[0]) +
                 fmt::format("{}", db.GetItemExtensionPtr(199, 999999) != nullptr);
        }},
       {"ITEM_SOUL", R"([{"SoulIndex":1,"SoulType":2,"SwordAc":-1,"CharismaBonus":-1}])", "2 -1 65535 ",
        [](const DB& db) {
          // Signs differ from those of ITEM_EXTENSION: SwordAc stays -1 here, but the bonus stats
          // are unsigned, so CharismaBonus -1 becomes 65535.
          const TABLE_ITEM_SOUL& r = *db.m_ItemSoulArray.Find(1);
          return Text(static_cast<int>(r.bSoulType), r.sDefenseRate[2], r.sBonusStats[4]);
        }},
       {"ITEM_OP", R"([{"ItemID":5,"TriggerType":1,"SkillID":2,"TriggerRate":3}])", "1 2 3 ", [](const DB& db) {
          const TABLE_ITEM_ADD_OPTION& r = *db.m_ItemOpArray.Find(5);
          return Text(r.iSkillType, r.iSkillID, r.iSkillPercent);
        }}});

  const TABLE_ITEM_ORG *talisman = item(1100001000)(db), *shield = item(2000)(db);
  CHECK(!talisman->isTalisman());  // not of their kind
  CHECK(shield->isShield());
  CHECK(shield->isWeapon());
  CHECK(!shield->isDisplayCountable());
  // An item's full number leads to its base and its variant. 1100001013 belongs to base 1100001000
  // and to row 1013 of extension 7, not row 13.
  CHECK(db.GetItemData(1100001013).pOrg == talisman);
  CHECK(db.GetItemData(1100001013).pExt == db.GetItemExtensionPtr(7, 1013));
  CHECK(db.GetItemData(2001).pOrg == shield);
  // 2001 has the base 2000, but extension 200 holds no row 1, so just the variant is null. For 0
  // even the base is null.
  CHECK(!db.GetItemData(2001).pExt);
  CHECK(!db.GetItemData(0).pOrg);
}

TEST_CASE("A soul's item is the first of its kind that has the soul among its variants") {
  DB db;
  db.ReadTable("ITEM_ORG", R"([{"ItemID":1000,"Kind":199,"Ext":200},{"ItemID":2000,"Kind":198,"Ext":30},
                               {"ItemID":3000,"Kind":199,"Ext":30},{"ItemID":4000,"Kind":199,"Ext":30}])");
  db.ReadTable(
      "ITEM_EXTENSION",
      R"([{"ItemIndex":30000001,"EffectID1":5,"ItemType":14},{"ItemIndex":30000002,"EffectID1":5,"ItemType":10}])");
  // Item 1000 has the right kind, but extension 200 has no rows; 2000 has the wrong kind; 3000
  // comes before 4000, which would fit as well.
  CHECK(db.GetItemDataWithItemSoulPtr(5).pOrg->dwID == 3000);
  // Both variants carry effect 5. The one with ItemType 10 is taken, though the one with 14 comes
  // first.
  CHECK(db.GetItemDataWithItemSoulPtr(5).pExt->dwID == 2);
  // The same soul number asked for as a skill soul leads to kind 198, hence to item 2000.
  CHECK(db.GetItemDataWithSkillSoulPtr(5).pOrg->dwID == 2000);
  CHECK(!db.GetItemDataWithSkillSoulPtr(6).pOrg);
}

TEST_CASE("Sets, exchanges and crafts") {
  DB db;
  Check(
      db,
      {{"SET_ITEM",
        R"([{"SetIndex":3,"VisibleInGame":1,"APBonusPercent":-4,"NPBonus":257,"MPDrain":6},{"SetIndex":4,"VisibleInGame":true}])",
        "false -4 1 0 0 0 0 0 0 6 0 true ",
        [](const DB& db) {
          // VisibleInGame has to be a real true: the number 1 in set 3 reads as false, and set 4
          // shows the other form. NPBonus 257 is cut to a byte, 257 - 256 = 1. MPDrain is the
          // seventh of the eight item bonuses.
          const SET_ITEM& r = *db.m_SetItemArray.Find(3);
          return Text(r.bVisibleInGame, r.APBonusPercent, r.NPBonus) + List(r.sItemBonus) +
                 Text(db.m_SetItemArray.Find(4)->bVisibleInGame);
        }},
       {"SET_ITEM_CLASS",
        R"([{"SetIndex":3,"HPBonusClass":"10110","BowAcClass":"000000000000"},{"SetIndex":9,"HPBonusClass":"0"}])",
        "true false true true false true true true false true ",
        [](const DB& db) {
          // A class text has one character per class. "10110" sets the first five places, and
          // those beyond its end stay true. Of the twelve zeros for BowAcClass, the eighth is what
          // makes [6][7] false, while [5][7] was given no text and stays true. Set 9 isn't in
          // SET_ITEM, and its row must not upset the reading.
          const SET_ITEM& r = *db.m_SetItemArray.Find(3);
          return List(r.HPBonusClass) + Text(r.AntiDefenseClass[6][7], r.AntiDefenseClass[5][7]);
        }},
       {"ITEM_EXCHANGE",
        R"([{"nIndex":1,"bRandomFlag":101,"nOriginItemNum6":5,"nOriginItemNum7":6,"nExchangeItemCount1":-1}])",
        "101 0 0 0 0 0 5 -1 ",
        [](const DB& db) {
          // There are six origin items, so nOriginItemNum6 fills the last place and
          // nOriginItemNum7 leaves no trace in the list.
          const TABLE_ITEM_EXCHANGE& r = *db.m_ItemExchangeArray.Find(1);
          return Text(static_cast<int>(r.bFlag)) + List(r.iOriginItemID) + Text(r.iExchangeItemCount[0]);
        }},
       {"ITEM_MIX", R"([{"nIndex":1,"nOriginItemNum10":5,"sSuccessEffect":65537}])", "5 1 ",
        [](const DB& db) {
          // Columns count from 1 and places from 0, so nOriginItemNum10 is place 9. The effect is
          // cut to 16 bits: 65537 - 65536 = 1.
          const TABLE_ITEM_COMBINATE& r = *db.m_ItemCombinateArray.Find(1);
          return Text(r.iItemID[9], r.sSuccessFXID);
        }},
       {"ITEM_COSPLAY", R"([{"ItemID":1,"Lower":2,"Helmet":3}])", "0 2 0 0 0 3 ",
        [](const DB& db) { return List(db.m_CosplayArray.Find(1)->iCosplayID); }},
       {"ITEM_CHRPARTS", R"([{"ItemID":1,"PartCount":257,"JointIndex":-1}])", "1 -1 ",
        [](const DB& db) {
          // PartCount is cut to a byte, 257 - 256 = 1, while JointIndex keeps its sign.
          return Text(db.m_ItemChrPartsArray.Find(1)->iPartCount, db.m_ItemChrPartsArray.Find(1)->bJointIndex);
        }},
       {"ITEM_CRASH_METHODS", R"([{"ItemRate":258,"IndexCount":9}])", "9 ",
        [](const DB& db) { return Text(db.m_ItemCrashArray.Find(2)->iIndexCount); }},
       {"ITEM_CRASH", R"([{"nIndex":8,"ItemID":1},{"nIndex":7,"ItemID":2},{"nIndex":8,"ItemID":3}])", "7=2 8=3 ",
        [](const DB& db) {
          // The list is sorted by index, so 7 comes before 8, and the second row with index 8
          // replaces item 1 by item 3.
          std::string text;
          for (auto [index, item] : db.m_ItemCrashItemList) text += fmt::format("{}={} ", index, item);
          return text;
        }},
       {"ITEM_BUY_MERCHANT", R"([{"ItemBaseID":5},{"ItemBaseID":5},{"ItemBaseID":6}])", "3 6 ",
        [](const DB& db) {
          // These rows have no key of their own and are numbered from 0 as they come. The two rows
          // for item 5 therefore both stay, and item 6 is number 2.
          return Text(db.m_ItemBuyMerchantItemArray.size(), db.m_ItemBuyMerchantItemArray.Find(2)->iItemBaseID);
        }},
       {"PREMIUM_ITEM", R"([{"PremiumType":1,"VoteKing":2,"GoldPercent":300}])", "true 44 ", [](const DB& db) {
          // Unlike VisibleInGame above, VoteKing takes a number other than zero for true.
          // GoldPercent is cut to a byte: 300 - 256 = 44.
          return Text(db.m_PremiumList.Find(1)->bVoteKing, db.m_PremiumList.Find(1)->bGoldPercent);
        }}});

  // Reading the table a second time must replace the list and not add to it, so its size stays 2.
  for (int twice = 0; twice < 2; ++twice)
    db.ReadTable("PREMIUM_ITEM_EXP", R"([{"PremiumType":1,"MinLevel":1,"MaxLevel":60,"ExpPercent":10},
                                         {"PremiumType":1,"MinLevel":60,"MaxLevel":80,"ExpPercent":20}])");
  CHECK(db.m_PremiumExpList.size() == 2);
  // Both ends of a level range belong to it. Level 60 lies in both rows and the first one wins
  // with 10; 61 gets 20; level 81 and premium type 2 match no row and give 0.
  CHECK(Text(db.GetPremiumExp(1, 60), db.GetPremiumExp(1, 61), db.GetPremiumExp(1, 81), db.GetPremiumExp(2, 60)) ==
        "10 20 0 0 ");
}

// The later tables are read when skills 7 and 8 are already known. In MAGIC_PATERN, the row with
// ID 2 begins with the unknown skill 9 and isn't kept. The second row with ID 1 begins with 9 too,
// yet it overwrites the first, so one pattern is left and its first skill is 9.
TEST_CASE("Skills") {
  DB db;
  Check(
      db,
      {{"SKILL_MAGIC_MAIN",
        R"([{"SkillID":7,"CastTime":25,"ExhaustSP":70000,"SelfAnimID1":-1,"ExhaustItemCount2":4},{"SkillID":8,"CastTime":1}])",
        "2.5 4464 -1 4 false true ",
        [](const DB& db) {
          // CastTime is in tenths, so 25 gives 2.5, and ExhaustSP is cut to 70000 - 65536 = 4464.
          // Skill 7 isn't casting in spite of its 2.5, while skill 8 is with 0.1: a long cast time
          // alone isn't enough.
          const TABLE_SKILL_MAGIC_MAIN& r = *db.m_SkillMagicMainArray.Find(7);
          return Text(r.nCastTime, r.sExhaustSP, r.iSelfAnimID1, r.nExhaustItemCount[1], r.isCasting(),
                      db.m_SkillMagicMainArray.Find(8)->isCasting());
        }},
       {"SKILL_MAGIC_1", R"([{"SkillID":7,"ActionID3":-1,"ActionID4":5}])", "0 0 -1 5 ",
        [](const DB& db) {
          // The action list has three places; ActionID4 goes into bNeedBuffType instead.
          return List(db.m_SkillType1Array.Find(7)->sActionID) + Text(db.m_SkillType1Array.Find(7)->bNeedBuffType);
        }},
       {"SKILL_MAGIC_4", R"([{"SkillID":7,"MaxHP":-500,"DiseaseR":1,"PoisonR":2},{"SkillID":9}])",
        "1 -500 0 0 0 0 1 2 ",
        [](const DB& db) {
          // Two rows are given and one is kept: skill 9 isn't in SKILL_MAGIC_MAIN. DiseaseR and
          // PoisonR are the last two of the six resistances.
          const TABLE_SKILL_MAGIC_TYPE_4& r = *db.m_SkillType4Array.Find(7);
          return Text(db.m_SkillType4Array.size(), r.sMaxHP) + List(r.iBonusResistance);
        }},
       {"MAGIC_PATERN",
        R"([{"ID":1,"SkillID1":7,"SkillID5":9},{"ID":2,"SkillID1":9,"SkillID2":7},{"ID":1,"SkillID1":9}])", "1 9 ",
        [](const DB& db) { return Text(db.m_SkillPatternArray.size(), db.m_SkillPatternArray.Find(1)->iSkillID[0]); }},
       {"SKILL_SOUL", R"([{"SoulIndex":65536,"SoulGroup":-1,"SoulType":5}])", "-1 5 ", [](const DB& db) {
          // SoulIndex is cut to 16 bits, so 65536 is found under 0.
          return Text(db.m_SkillSoulArray.Find(0)->sSoulGroup,
                      static_cast<int>(db.m_SkillSoulArray.Find(0)->bSoulType));
        }}});

  std::string saved;
  // The numbers lie on both sides of the borders: 401 and 456 are in while 400 and 457 are out,
  // and 500000 is in while 499999 is out.
  for (uint32_t id : {400, 401, 456, 457, 299999, 300000, 450000, 499999, 500000})
    if (TABLE_SKILL_MAGIC_MAIN{.nSkillID = id}.isSavedMagicSkill()) saved += Text(id);
  CHECK(saved == "401 456 500000 ");
}

TEST_CASE("Characters, effects and texts") {
  DB db;
  // A table without rows still creates the settings, with their defaults.
  db.ReadTable("CLIENT_SETTINGS", "[]");
  CHECK(Text(db.m_pGameSettings->m_bRizadCapeID, db.m_pGameSettings->m_bRAttackEffect) == "-1 true ");
  Check(db, {{"CLIENT_SETTINGS",
              R"([{"MaxCameraRange":5},{"UIVersion":2,"RAttackEffect":1,"UseGrave":true,"SkillSoulStatus":1}])",
              "0 0 false false true true ",
              [](const DB& db) {
                // The last row counts alone, so the camera range 5 of the first is lost. A missing
                // column isn't always the default: the cape reads as 0 and not -1, but
                // m_bActiveBuyBalance stays true. Flags differ in what they accept: RAttackEffect
                // given as 1 and UseGrave given as true both read as false, while SkillSoulStatus
                // given as 1 reads as true.
                const GAME_SETTINGS& r = *db.m_pGameSettings;
                return Text(r.m_fMaxCameraRange, r.m_bRizadCapeID, r.m_bRAttackEffect, r.bUseGrave,
                            r.m_bSkillSoulStatus, r.m_bActiveBuyBalance);
              }},
             {"EFFECT",
              R"([{"EffectID":1,"FileName_0":"a","FileName_2":"b","CameraShake":1},{"EffectID":2,"FileName_0":"a"}])",
              "b true  ",
              [](const DB& db) {
                // The name comes from FileName_2. Effect 2 has just FileName_0, so its name is
                // empty.
                return Text(db.m_EffectArray.Find(1)->strFileName, db.m_EffectArray.Find(1)->bCameraShake,
                            db.m_EffectArray.Find(2)->strFileName);
              }},
             {"TEXTS", R"([{"TextID":65536,"TextString":"a"}])", "a ",
              [](const DB& db) { return Text(db.m_TextsArray.Find(0)->strText); }},
             {"CLASS_INFORMATION", R"([{"Class":1,"STA":1,"CHA":1}])", "false true false false true ",
              [](const DB& db) { return List(db.m_ClassInformationArray.Find(1)->UseStats); }},
             {"COMMAND_LIST", R"([{"Index":-1,"Name":"a"}])", "a ",
              [](const DB& db) { return Text(db.m_CommandListArray.Find(-1)->Name); }},
             {"KILL_ASSIST_SYSTEM", R"([{"KillCount":-1,"ShowName":1}])", "65535 true ",
              [](const DB& db) {
                // KillCount is an unsigned 16-bit number and also the key, so the row given as -1
                // is found under 65535.
                const TABLE_KILL_ASSIST_SYSTEM& r = *db.m_arKillAssistSystemArray.Find(65535);
                return Text(r.iKillCount, r.bShowName);
              }},
             {"LEVEL_UP", R"([{"Level":256,"Exp":5000000000.5}])", "5000000000 ",
              [](const DB& db) { return Text(db.m_arLevelUpArray.Find(0)->nExp); }}});
  // Reading UIVersion 2 above changed this static, which outlives the database. Without the reset,
  // later tests would start with that version.
  CGameBase::s_eUIVersion = UI_VERSION::Default;
}

TEST_CASE("Capes") {
  DB db;
  Check(db, {{"TOVRIKS_CAPE",
              R"([{"CapeID":1,"Rentable":1,"HPBonus":5},{"CapeID":2,"Rentable":true,"HasAnimation":1}])", "0 0 1 true ",
              [](const DB& db) {
                // Rentable counts when given as true but not as 1. HPBonus isn't taken from this
                // table, though the field exists and PERSONAL_CAPE, read into the same type, does
                // fill it.
                const TABLE_CLOAK &a = *db.m_CloakArray.Find(1), &b = *db.m_CloakArray.Find(2);
                return Text(a.Rentable, a.iHPBonus, b.Rentable, b.bAnimation);
              }},
             {"PERSONAL_CAPE", R"([{"CapeID":1,"HPBonus":-5,"ReqCoins":7}])", "-5 0 true ",
              [](const DB& db) {
                // ReqCoins doesn't reach nBuyPrice, which stays 0, and a personal cape is animated
                // without any column saying so.
                const TABLE_CLOAK& r = *db.m_PersonalCloakArray.Find(1);
                return Text(r.iHPBonus, r.nBuyPrice, r.bAnimation);
              }},
             {"PERSONAL_CAPE_ANIMATION", R"([{"ID":257,"NoiseID":3,"ClanGrade":4}])", "3 0 ", [](const DB& db) {
                // The ID is cut to a byte, 257 - 256 = 1, and ClanGrade doesn't reach bReqGrade.
                const TABLE_CAPE_ANIMATION& r = *db.m_PersonalCloakAnimationArray.Find(1);
                return Text(r.iNoiseID, r.bReqGrade);
              }}});
}

// Keys are cut before they are used. The warp's zone 300 becomes 300 - 256 = 44, and its key is 44
// * 1000 + 1 * 100 + 3 = 44103. The NPC 70000 is found under 4464. Chat is cut to a byte before it
// is tested, so 256 is false and 257 true.
TEST_CASE("Zones, NPCs and warps") {
  DB db;
  Check(
      db,
      {{"ZONE_LOOKS", R"([{"LookID":1,"SkyFileName":"a.b.c"},{"LookID":2,"SkyFileName":"sky"}])", "a.b.xml sky ",
        [](const DB& db) {
          // What follows the last dot is replaced by "xml", so "a.b.c" becomes "a.b.xml". A name
          // without a dot is left alone.
          return Text(db.m_ZoneLooksArray.Find(1)->strSkyFileName, db.m_ZoneLooksArray.Find(2)->strSkyFileName);
        }},
       {"ZONES",
        R"([{"ZoneID":65537,"RankType":255,"Light":0.1,"UseGenie":true,"CustomRizadCapeID":"x","DisabledSkills":" 7,,7,abc,-1"},{"ZoneID":2,"UseGenie":3}])",
        "-1 true false 0 -1 7 7 4294967295 true ",
        [](const DB& db) {
          // ZoneID 65537 is found under 1, and RankType is a signed byte, so 255 reads as -1.
          const TABLE_ZONES& r = *db.m_ZonesArray.Find(1);
          std::string text =
              Text(r.bRankType, r.fLight == double{0.1f}, r.bUseGenie, r.sCustomRizadCapeID, r.sCustomVaRevadCapeID);
          // From " 7,,7,abc,-1" the empty part and "abc" are dropped, the leading space does no
          // harm, the repeated 7 stays, and -1 wraps to 4294967295.
          for (uint32_t skill : r.m_arDisableSkills) text += Text(skill);
          return text + Text(db.m_ZonesArray.Find(2)->bUseGenie);
        }},
       {"NPC_LOOKS", R"([{"PictureID":5,"PartFileName3":"a","JointLeftHand":-1}])", "  a        -1 ",
        [](const DB& db) {
          // Part names that are empty print as lone spaces, so the run of spaces in the expected
          // text depends on the number of parts.
          return List(db.m_UPCLooksArray.Find(5)->strPartFileName) + Text(db.m_UPCLooksArray.Find(5)->bJointLeftHand);
        }},
       {"NPC", R"([{"sSid":70000,"PictureID":65541}])", "5 ",
        [](const DB& db) { return Text(db.m_NpcArray.Find(4464)->sPictureID); }},
       {"WARP_LIST", R"([{"SourceZoneID":300,"SourceObjectID":1,"SourceIndex":3,"ReqCoins":-1}])", "-1 ",
        [](const DB& db) { return Text(db.m_WarpListArray.Find(44103)->iReqCoins); }},
       {"NPC_MENU", R"([{"ID":1,"Menu8":"a","Type8":9}])", "a 9 ",
        [](const DB& db) {
          return Text(db.m_NpcMenuArray.Find(1)->strMenuName[7], db.m_NpcMenuArray.Find(1)->iMenuType[7]);
        }},
       {"NPC_SHOUT", R"([{"ID":1,"Chat":256},{"ID":2,"Chat":257}])", "false true ",
        [](const DB& db) { return Text(db.m_NpcShoutArray.Find(1)->bChat, db.m_NpcShoutArray.Find(2)->bChat); }}});
}

TEST_CASE("Quests") {
  DB db;
  Check(
      db,
      {{"QUEST_HELPER",
        R"([{"nIndex":7,"sEventDataIndex":65636,"nExp":1e12,"bEventStatus":300},{"nIndex":7,"sEventDataIndex":200,"nExp":3.9}])",
        "1 200 3 0 1 100 ",
        [](const DB& db) {
          // The second row replaces the first: event 200, experience 3.9 cut to 3, and a status of
          // 0 because the column is missing. The index by quest isn't corrected, though. It still
          // has the one entry made from the first row, under 65636 - 65536 = 100.
          const TABLE_QUEST_HELPER& r = *db.m_QuestHelperArray.Find(7);
          const auto& quests = db.m_QuestHelperQuestIDArray;
          return Text(db.m_QuestHelperArray.size(), r.iEventDataID, r.lMinExp, static_cast<int>(r.bEventStatus),
                      quests.size(), quests.begin()->first);
        }},
       {"QUEST_MONSTER", R"([{"sQuestNum":-1,"sNum1a":1,"sNum4d":2,"sCount4":-3}])", "1 0 0 0 0 0 0 2 0 0 0 -3 ",
        [](const DB& db) {
          // The quest number is unsigned, so -1 is found under the largest key. In the column
          // names the digit picks the group and the letter the place: sNum4d is [3][3].
          const TABLE_QUEST_MONSTER& r = *db.m_QuestMonsterArray.Find(UINT32_MAX);
          return List(r.iMonsterID[0]) + List(r.iMonsterID[3]) + List(r.iMonsterCount);
        }},
       {"QUEST_NPC_DESC", R"([{"ID":1,"ShowTargetPointer":256,"RizadX":-4}])", "false -4 ", [](const DB& db) {
          // The flag is cut to a byte before it is tested, so 256 counts as false.
          const TABLE_QUEST_NPC_DESC& r = *db.m_QuestNpcDescArray.Find(1);
          return Text(r.bShowTargetPointer, r.iRizadX);
        }}});
}

TEST_CASE("Achievements and notices") {
  DB db;
  Check(
      db,
      {{"ACHIEVE_MON", R"([{"QuestNum":1,"Num1a":500,"Num2d":7,"Count2":10}])", "500 0 0 0 0 0 0 7 0 10 ",
        [](const DB& db) {
          // Two groups of four monsters: Num2d is the last place of the second, and Count2 is that
          // group's count.
          const TABLE_ACHIEVE_MONSTER& r = *db.m_AchieveMonArray.Find(1);
          return List(r.iMonsterID[0]) + List(r.iMonsterID[1]) + List(r.iMonsterCount);
        }},
       {"ACHIEVE_WAR", R"([{"QuestNum":1,"QuestType":1,"Unk3":2,"KillCount2":3}])", "1 2 0 3 ",
        [](const DB& db) {
          // QuestType and Unk3 share one array, as its first and second place.
          return List(db.m_AchieveWarArray.Find(1)->bType) + List(db.m_AchieveWarArray.Find(1)->iCount);
        }},
       {"ACHIEVE_TITLE", R"([{"AchieveTitle":1,"PoisonResistence":-2}])", "-2 ",
        [](const DB& db) { return Text(db.m_AchieveTitleArray.Find(1)->sPoisonResistence); }},
       {"NOTICE",
        R"([{"NoticeID":-1},{"NoticeID":1,"ColorA":255,"ColorR":255,"ChatNotice":1,"TopNotice":true},{"NoticeID":2,"ColorA":256}])",
        "ffffff00 ffff0000 ffffff00 false true",
        [](const DB& db) {
          // Shown as hexadecimal, alpha first, then red, green and blue. Notice 1 gives ffff0000.
          // Without an alpha the color is ffffff00, and 256 has the same effect, as its low byte
          // is 0.
          auto color = [&](int32_t id) { return static_cast<uint32_t>(db.m_arNoticeArray.Find(id)->iColor); };
          // ChatNotice given as 1 reads as false, while TopNotice given as true is accepted.
          const TABLE_NOTICE& r = *db.m_arNoticeArray.Find(1);
          return fmt::format("{:x} {:x} {:x} {} {}", color(-1), color(1), color(2), r.bChatNotice, r.bTopNotice);
        }},
       {"CLIENT_CERTIFICATES",
        R"([{"Type":1,"Name":"a"},{"Type":255,"Name":"f;123abc;9"},{"Type":255,"Name":"f;"},{"Type":255,"Name":"g"},{"Type":1,"Name":"b"}])",
        "b 1 123 4294967295 ", [](const DB& db) {
          // Rows of type 1 keep the last name, "b". Those of type 255 are split at ';' into a file
          // and a checksum: "f;123abc;9" gives 123, ignoring the letters and the second ';', and
          // "f;" gives 4294967295. "g" has no ';' and makes no entry, so "f" is the only one.
          std::string text = Text(db.m_arClientCertificateArray.Find(1)->strName, db.m_arCRCIgnoreArray.size());
          for (uint32_t checksum : db.m_arCRCIgnoreArray.find("f")->second) text += Text(checksum);
          return text;
        }}});
}

TEST_CASE("After loading, rows lead to the rows that they name, and lists keep the order of the tables") {
  DB db;
  Load(
      db,
      {
          {"QUEST_HELPER",
           R"([{"nIndex":2,"sNpcID":100,"bZone":12},{"nIndex":1,"sNpcID":100,"bZone":12},{"nIndex":3,"sNpcID":9,"bZone":10}])"},
          {"ZONES", R"([{"ZoneID":10,"LookID":4},{"ZoneID":12}])"},
          {"ZONE_LOOKS", R"([{"LookID":4}])"},
          {"NPC", R"([{"sSid":100,"PictureID":5},{"sSid":101,"PictureID":5}])"},
          {"NPC_LOOKS", R"([{"PictureID":5}])"},
          {"NPC_SHOUT", R"([{"ID":9,"PictureID":5},{"ID":8,"PictureID":5},{"ID":7,"PictureID":6}])"},
          {"ITEM_ORG", R"([{"ItemID":900005000},{"ItemID":3000}])"},
          {"ITEM_EXTENSION", R"([{"ItemIndex":1}])"},
          {"ITEM_EXCHANGE",
           R"([{"nIndex":1,"nOriginItemNum1":900005000,"nOriginItemCount1":12,"nExchangeItemNum2":3001}])"},
          {"QUEST_MONSTER", R"([{"sQuestNum":12,"sNum2b":101,"sNum2c":-1}])"},
          {"ITEM_BUY_MERCHANT", R"([{"ItemBaseID":3000,"ItemGrade":1},{"ItemBaseID":4000},{"ItemBaseID":3000}])"},
          {"ITEM_MIX_METHODS", R"([{"ID":1,"Type":2}])"},
          {"ITEM_MIX", R"([{"nIndex":6,"bType":2},{"nIndex":7},{"nIndex":5,"bType":2}])"},
          {"SKILL_MAGIC_MAIN", R"([{"SkillID":7,"Type1":3,"Type2":4,"TargetFX":1}])"},
          {"SKILL_MAGIC_3", R"([{"SkillID":7}])"},
          {"SKILL_MAGIC_9", R"([{"SkillID":7}])"},
          {"MAGIC_PATERN", R"([{"ID":2,"SkillID1":7},{"ID":1,"SkillID1":7}])"},
          {"EFFECT", R"([{"EffectID":1}])"},
          {"ACHIEVE_MAIN", R"([{"QuestNum":1,"AchieveType":2,"AchieveTitle":3}])"},
          {"ACHIEVE_MON", R"([{"QuestNum":1,"Num2a":101}])"},
          {"ACHIEVE_NORMAL", R"([{"QuestNum":1}])"},
          {"ACHIEVE_TITLE", R"([{"AchieveTitle":3}])"},
      });
  // Prints one field of the rows that a list points to, in the list's order. The pointers must not
  // be null.
  auto ids = [](const auto& rows, auto id) {
    std::string text;
    for (const auto* row : rows) text += Text(row->*id);
    return text;
  };

  const TABLE_NPC &npc = *db.m_NpcArray.Find(100), &twin = *db.m_NpcArray.Find(101);
  CHECK(npc.m_arQuestList.size() == 2);
  // The quests keep the order of their table, 2 before 1, and aren't sorted by ID. Both have zone
  // 12 but are listed under zone 10 as well.
  CHECK(ids(npc.m_arQuestList.at(10), &TABLE_QUEST_HELPER::iID) == "2 1 ");
  CHECK(ids(npc.m_arQuestList.at(12), &TABLE_QUEST_HELPER::iID) == "2 1 ");
  CHECK(ids(db.m_ZonesArray.Find(10)->m_arQuestList, &TABLE_QUEST_HELPER::iID) == "2 1 3 ");
  // Quest 3 names NPC 9, which no table has, so its pointer stays null. It is in the list of zone
  // 10 all the same.
  CHECK(!db.m_QuestHelperArray.Find(3)->pNpcData);
  // Shouts are matched by picture, so NPC 101 gets both shouts of picture 5 and not number 7,
  // which is for picture 6.
  CHECK(ids(twin.m_arShoutList, &TABLE_NPC_SHOUT::iID) == "9 8 ");
  CHECK(npc.pUPCLookData == db.m_UPCLooksArray.Find(5));
  CHECK(db.m_ZonesArray.Find(10)->pZoneLookData == db.m_ZoneLooksArray.Find(4));

  const TABLE_ITEM_EXCHANGE& hunt = *db.m_ItemExchangeArray.Find(1);
  CHECK(hunt.pOriginItemOrgData[0] == db.m_ItemOrgArray.Find(900005000));
  // Item 3001 has the base 3000, which names no extension, so the variant is row 1 of extension 0.
  CHECK(hunt.pExchangeItemExtData[1] == db.GetItemExtensionPtr(0, 1));
  // The count 12 of the first origin item is what leads to the row 12 of QUEST_MONSTER.
  REQUIRE(hunt.pQuestMonsterData);
  CHECK(hunt.pQuestMonsterData->pMobData[1][1] == &twin);
  // Merchant rows 0 and 2 both sell item 3000. Row 1 names item 4000, which doesn't exist, and has
  // a null pointer.
  CHECK(ids(db.m_ItemOrgArray.Find(3000)->m_arBuyMerchant, &TABLE_ITEM_BUY_MERCHANT::iID) == "0 2 ");
  CHECK(!db.m_ItemBuyMerchantItemArray.Find(1)->pItemOrgData);
  // Recipes join a method by its type, 2, and not by its ID. Recipe 7 has no type and is left out.
  CHECK(ids(db.m_ItemCombinateMethodsArray.Find(1)->m_arItems, &TABLE_ITEM_COMBINATE::iID) == "6 5 ");

  const TABLE_SKILL_MAGIC_MAIN& skill = *db.m_SkillMagicMainArray.Find(7);
  CHECK(skill.pTargetFXData == db.m_EffectArray.Find(1));
  // The skill's types are 3 and 4. Type1 leads to the row in SKILL_MAGIC_3; pType2Skill3 is null
  // because the second type is 4, and pType2Skill4 because SKILL_MAGIC_4 has no row 7.
  CHECK(skill.pType1Skill3 == db.m_SkillType3Array.Find(7));
  CHECK(!skill.pType2Skill3);
  CHECK(!skill.pType2Skill4);
  CHECK(!skill.pType1Skill9);
  // This pointer is set by the skill's number alone, though neither of its types is 9.
  CHECK(skill.pMagicType9 == db.m_SkillType9Array.Find(7));
  CHECK(ids(skill.arPattern, &TABLE_SKILL_PATTERN::iID) == "2 1 ");

  const TABLE_ACHIEVE_MAIN& achievement = *db.m_AchieveMainArray.Find(1);
  REQUIRE(achievement.pAchievementType2);
  // Num2a is the first monster of the second group, and 101 leads to the twin NPC.
  CHECK(achievement.pAchievementType2->m_pMobData[1] == &twin);
  CHECK(!achievement.pAchievementType4);
  CHECK(achievement.pTitleData == db.m_AchieveTitleArray.Find(3));
}
