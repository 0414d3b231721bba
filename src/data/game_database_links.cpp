/*
 * Fills the pointers and lists that join the rows of different tables, by looking up the ids that
 * the rows carry. Load runs Init once all tables are in, because a lookup in a table not yet read
 * would find nothing. The links are plain addresses of rows inside the containers, so they hold
 * only as long as those rows stay where they are. The lists are added to and never emptied here,
 * so a second Init on the same database would enter the same rows again.
 */
#include "data/game_database.h"
#include "data/rows/achievement_rows.h"
#include "data/rows/character_rows.h"
#include "data/rows/craft_rows.h"
#include "data/rows/item_rows.h"
#include "data/rows/quest_rows.h"
#include "data/rows/skill_rows.h"
#include "data/rows/zone_rows.h"

using DB = CGameDatabase;

static void LinkQuestSteps(DB& db) {
  for (TABLE_QUEST_HELPER& step : db.m_QuestHelperArray) {
    TABLE_NPC* npc = db.m_NpcArray.Find(step.iNpcID);
    step.pNpcData = npc;
    // One exchange id is looked up in both exchange tables, so either pointer, both or neither may
    // be set.
    step.pItemExchangeData = db.m_ItemExchangeArray.Find(step.iExchangeID);
    step.pItemExchangeExpData = db.m_ItemExchangeExpArray.Find(step.iExchangeID);
    step.pQuestGuideData = db.m_QuestGuideArray.Find(step.iGuideID);
    step.pQuestNpcDesc = db.m_QuestNpcDescArray.Find(step.iNpcDescID);
    step.pQuestTalkData = db.m_QuestTalkArray.Find(step.iEventTalkID);

    // Lists the step for a zone in two places: with its NPC, by zone id, and with the zone itself.
    // Each is done without the other if the NPC or the zone has no row.
    auto listIn = [&](uint8_t zoneId) {
      if (npc) npc->m_arQuestList[zoneId].push_back(&step);
      if (TABLE_ZONES* zone = db.m_ZonesArray.Find(zoneId)) zone->m_arQuestList.push_back(&step);
    };
    listIn(step.bZoneID);
    // A step in zone 11 ends up in the lists of 11 and 10, while its own bZoneID stays 11.
    if (step.bZoneID == 11 || step.bZoneID == 12) listIn(10);  // which shows theirs too
  }
}

static void LinkQuestTexts(DB& db) {
  for (TABLE_QUEST_ITEM_DESC& item : db.m_QuestItemDescArray) {
    item.pQuestNpcDescRizadData = db.m_QuestNpcDescArray.Find(item.iNpcDescRizad);
    item.pQuestNpcDescVaRevadData = db.m_QuestNpcDescArray.Find(item.iNpcDescVaRevad);
  }
  // Ids of 0 or less are passed over and keep the pointer as it was. The keys of m_NpcArray are
  // unsigned, so -1 would otherwise be looked up as 4294967295.
  for (TABLE_QUEST_MONSTER& hunt : db.m_QuestMonsterArray)
    for (size_t group = 0; group < hunt.iMonsterID.size(); ++group)
      for (size_t i = 0; i < hunt.iMonsterID[group].size(); ++i)
        if (int32_t id = hunt.iMonsterID[group][i]; id > 0) hunt.pMobData[group][i] = db.m_NpcArray.Find(id);
  for (TABLE_QUEST_TALK& talk : db.m_QuestTalkArray) talk.pQuestImageData = db.m_QuestImageArray.Find(talk.iImageID);
  for (TABLE_QUEST_NPC_DESC& npc : db.m_QuestNpcDescArray) {
    npc.m_pNpcData = db.m_NpcArray.Find(npc.iNpcID);
    npc.m_pZonesData = db.m_ZonesArray.Find(npc.iZoneID);
  }
}

static void LinkItems(DB& db) {
  // The references let one lookup write both pointers into the row. Both are overwritten each
  // time, with null where GetItemData has no row to give.
  auto link = [&](uint32_t itemId, const TABLE_ITEM_ORG*& item, const TABLE_ITEM_EXTENSION*& variant) {
    ItemRows rows = db.GetItemData(itemId);
    item = rows.pOrg;
    variant = rows.pExt;
  };
  // Ids, item pointers and variant pointers are parallel arrays with one index. If the first
  // origin item is 900005000 with a count of 57, the exchange also gets a pointer to row 57 of
  // QUEST_MONSTER.
  for (TABLE_ITEM_EXCHANGE& e : db.m_ItemExchangeArray) {
    for (size_t i = 0; i < e.iOriginItemID.size(); ++i) {
      link(e.iOriginItemID[i], e.pOriginItemOrgData[i], e.pOriginItemExtData[i]);
      // An id of 0 is an unused place and gets no quest text.
      if (e.iOriginItemID[i]) e.pQuestItemDescData[i] = db.m_QuestItemDescArray.Find(e.iOriginItemID[i]);
    }
    for (size_t i = 0; i < e.iExchangeItemID.size(); ++i)
      link(e.iExchangeItemID[i], e.pExchangeItemOrgData[i], e.pExchangeItemExtData[i]);
    // The count of this item is no count but the hunt.
    if (e.iOriginItemID[0] == DefineGame::ITEM_ID_HUNT)
      e.pQuestMonsterData = db.m_QuestMonsterArray.Find(e.iOriginItemCount[0]);
  }
  for (TABLE_SKILL_MAGIC_TYPE_6& body : db.m_SkillType6Array) {
    link(body.nWeapon1, body.pWeaponOrgData1, body.pWeaponExtension1);
    link(body.nWeapon2, body.pWeaponOrgData2, body.pWeaponExtension2);
  }
  // Each method goes through all mixes and collects those of its own bType. A mix whose type no
  // method has is in no list.
  for (TABLE_ITEM_COMBINATE_METHODS& method : db.m_ItemCombinateMethodsArray)
    for (const TABLE_ITEM_COMBINATE& mix : db.m_ItemCombinateArray)
      if (mix.bType == method.bType) method.m_arItems.push_back(&mix);
  for (TABLE_ITEM_BUY_MERCHANT& row : db.m_ItemBuyMerchantItemArray) {
    // This link goes both ways, so the lookup has to give a row that can be changed: the item
    // collects every merchant row that names it.
    TABLE_ITEM_ORG* item = db.m_ItemOrgArray.Find(row.iItemBaseID);
    row.pItemOrgData = item;
    if (item) item->m_arBuyMerchant.push_back(&row);
  }
}

static void LinkSkills(DB& db) {
  for (TABLE_SKILL_MAGIC_MAIN& skill : db.m_SkillMagicMainArray) {
    skill.pSelf1FXData = db.m_EffectArray.Find(skill.iSelfFX1);
    skill.pSelf2FXData = db.m_EffectArray.Find(skill.iSelfFX2);
    skill.pFlyingFXData = db.m_EffectArray.Find(skill.iFlyingFX);
    skill.pTargetFXData = db.m_EffectArray.Find(skill.iTargetFX);

    // `any` is set whenever the type table has a row for the skill, even if neither bType1 nor
    // bType2 names that type. The other two are set only on a match. With bType1 3 and bType2 4,
    // pType1Skill3 and pType2Skill4 are filled, along with pMagicType3 and pMagicType4 if those
    // rows exist.
    auto link = [&](uint32_t type, const auto& table, auto*& ofFirst, auto*& ofSecond, auto*& any) {
      any = table.Find(skill.nSkillID);
      if (skill.bType1 == type) ofFirst = any;
      if (skill.bType2 == type) ofSecond = any;
    };
    link(1, db.m_SkillType1Array, skill.pType1Skill1, skill.pType2Skill1, skill.pMagicType1);
    link(2, db.m_SkillType2Array, skill.pType1Skill2, skill.pType2Skill2, skill.pMagicType2);
    link(3, db.m_SkillType3Array, skill.pType1Skill3, skill.pType2Skill3, skill.pMagicType3);
    link(4, db.m_SkillType4Array, skill.pType1Skill4, skill.pType2Skill4, skill.pMagicType4);
    link(5, db.m_SkillType5Array, skill.pType1Skill5, skill.pType2Skill5, skill.pMagicType5);
    link(6, db.m_SkillType6Array, skill.pType1Skill6, skill.pType2Skill6, skill.pMagicType6);
    link(7, db.m_SkillType7Array, skill.pType1Skill7, skill.pType2Skill7, skill.pMagicType7);
    link(8, db.m_SkillType8Array, skill.pType1Skill8, skill.pType2Skill8, skill.pMagicType8);
    link(9, db.m_SkillType9Array, skill.pType1Skill9, skill.pType2Skill9, skill.pMagicType9);
  }
  for (TABLE_SKILL_MAGIC_TYPE_1& blow : db.m_SkillType1Array)
    if (blow.NeedSkill) blow.m_pNeedSkill = db.m_SkillMagicMainArray.Find(blow.NeedSkill);
  for (TABLE_SKILL_PATTERN& pattern : db.m_SkillPatternArray) {
    for (size_t i = 0; i < pattern.iSkillID.size(); ++i)
      pattern.pUIData[i] = db.m_SkillMagicMainArray.Find(pattern.iSkillID[i]);
    // Only the first skill lists the pattern; the others are reached from the pattern through
    // pUIData. The skill can be missing, since Patterns lets a row through when its id is already
    // filed.
    if (TABLE_SKILL_MAGIC_MAIN* skill = db.m_SkillMagicMainArray.Find(pattern.iSkillID[0]))
      skill->arPattern.push_back(&pattern);
  }
}

static void LinkWorld(DB& db) {
  // Built once, so that each NPC finds its shouts by key and not by a walk through the whole
  // table. Equal keys stay in the order of insertion, which keeps the shouts in table order. NPCs
  // with the same look get the same shouts.
  std::multimap<uint16_t, const TABLE_NPC_SHOUT*> shouts;  // by the look of those who call them
  for (const TABLE_NPC_SHOUT& shout : db.m_NpcShoutArray) shouts.emplace(shout.sPictureID, &shout);
  for (TABLE_NPC& npc : db.m_NpcArray) {
    npc.pUPCLookData = db.m_UPCLooksArray.Find(npc.sPictureID);
    npc.pMarkFXData = db.m_EffectArray.Find(npc.iMarkFXID);
    for (auto [at, end] = shouts.equal_range(npc.sPictureID); at != end; ++at) npc.m_arShoutList.push_back(at->second);
  }
  for (TABLE_ZONES& zone : db.m_ZonesArray) zone.pZoneLookData = db.m_ZoneLooksArray.Find(zone.iLookID);
  // The number of the race is itself the key of its looks; there is no separate id for them.
  for (TABLE_RACE_INFORMATION& race : db.m_RaceInformationArray) race.pLooks = db.m_UPCLooksArray.Find(race.Race);
  for (TABLE_TRANSFORMATION_LIST& row : db.m_TransformationListArray) {
    if (row.iMobID) row.pMobData = db.m_NpcArray.Find(row.iMobID);
    if (row.iSkillID) row.pUIData = db.m_SkillMagicMainArray.Find(row.iSkillID);
  }
}

static void LinkAchievements(DB& db) {
  for (TABLE_ACHIEVE_NORMAL& row : db.m_AchieveNormalArray) row.pAchieveMainData = db.m_AchieveMainArray.Find(row.iID);
  // Just the first monster of each group gets a pointer: group 1 takes iMonsterID[1][0].
  for (TABLE_ACHIEVE_MONSTER& row : db.m_AchieveMonArray)
    for (size_t group = 0; group < row.m_pMobData.size(); ++group)
      row.m_pMobData[group] = db.m_NpcArray.Find(row.iMonsterID[group][0]);
  for (TABLE_ACHIEVE_MAIN& row : db.m_AchieveMainArray) {
    // The four detail tables share their ids with ACHIEVE_MAIN, so the type has to say which one
    // to ask. The pointers for the other types are left alone.
    if (row.bType == ACHIEVEMENT_TYPE::War) row.pAchievementType1 = db.m_AchieveWarArray.Find(row.iID);
    if (row.bType == ACHIEVEMENT_TYPE::Monster) row.pAchievementType2 = db.m_AchieveMonArray.Find(row.iID);
    if (row.bType == ACHIEVEMENT_TYPE::Com) row.pAchievementType3 = db.m_AchieveComArray.Find(row.iID);
    if (row.bType == ACHIEVEMENT_TYPE::Normal) row.pAchievementType4 = db.m_AchieveNormalArray.Find(row.iID);
    row.pTitleData = db.m_AchieveTitleArray.Find(row.sTitleID);
  }
}

// Turns the ids in the rows into pointers to the rows that they name. Lists keep the order of the tables.
void CGameDatabase::Init() {
  LinkQuestSteps(*this);
  LinkQuestTexts(*this);
  LinkItems(*this);
  LinkSkills(*this);
  LinkWorld(*this);
  LinkAchievements(*this);
}
