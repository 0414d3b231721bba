/*
 * Answers questions about one skill from the values in its row: which tab shows it, whether it is
 * a buff or restores something, whether the body moves, and what text the player reads. Nothing is
 * cached, so a value changed by an overlay counts from the next call on.
 */
#include "model/skills/skill_row.h"

#include "engine/base/format.h"
#include "engine/base/text.h"
#include "kit/amount_text.h"
#include "kit/engine.h"
#include "model/items/item_database.h"
#include "model/skills/skill_class_gate.h"
#include "model/skills/skill_kinds.h"
#include "model/skills/skill_soul.h"
#include "model/skills/skill_timing.h"

// The last digit is the tab; older skills have the tab in front.
int QelSkillRow::TreeTab() const {
  if (IsItemSkill(*this)) return -1;
  // 1055 ends in 5 and gives tab 1. 5102 is an older one, with 5 in front, and gives tab 1 as
  // well. 1052 is below 4000, so its 2 is taken as the digit and no tab shows it.
  const bool older = iNeedSkill >= 4000 && iNeedSkill % 10 == 2;
  const int digit = older ? iNeedSkill / 1000 : iNeedSkill % 10;
  if (digit >= 5 && digit <= 8) return digit - 4;
  // Tab 0 is written as 9 in both forms, else as 4 in front for older skills and as a last digit
  // of 0 for the others.
  return digit == 9 || digit == (older ? 4 : 0) ? 0 : -1;
}

bool QelSkillRow::IsSelfBuffSkill() const {
  // Looks at the first type alone; a skill with type 4 as its second isn't one.
  return (dw1stTableType == 4 || dw1stTableType == 5) &&
         (iTarget == 0 || iTarget == MoralSelf || iTarget == MoralSelfArea);
}

bool QelSkillRow::IsMoveSpeedBuff() const {
  // A speed of exactly 100 changes nothing, so it counts just for buff types 6 and 40. Values
  // below 100 count as well.
  return dw1stTableType == 4 && iMoveSpeed > 0 && (iMoveSpeed != 100 || iBuffType == 6 || iBuffType == 40);
}

bool QelSkillRow::IsDurationHeal() const {
  return IsTableType(3) && iDDType == 1 && iDuraDamage > 0 && iType3Duration > 0 && !IsHostileSkill(*this);
}

bool QelSkillRow::IsStateBuff() const {
  return IsTableType(9) && (iType9Duration > 0 || iDuration > 0) && !IsHostileSkill(*this);
}

bool QelSkillRow::IsHpVitalSkill() const {
  // A buff that raises the maximum of hit points counts as restoring them. FindByExhaustItem
  // chooses between an item's skills by this.
  return (IsTableType(3) && iDDType == 1 && iStartDamage > 0) || (dw1stTableType == 4 && iMaxHP > 0);
}

bool QelSkillRow::IsMpVitalSkill() const {
  // A buff that raises both maximums is left to IsHpVitalSkill.
  return (IsTableType(3) && iDDType == 2 && iStartDamage > 0) || (dw1stTableType == 4 && iMaxMP > 0 && iMaxHP <= 0);
}

bool QelSkillRow::ShouldSkipBodyAnim() const {
  // A negative animation is enough by itself. Otherwise it takes a rogue's skill without cast time
  // that is neither a blow nor a shot.
  return iSelfAnimID1 < 0 ||
         (iCastTime <= 0 && !IsTableType(1) && !IsTableType(2) && QelSkillClassGate::IsRogueSkill(*this));
}

int32_t QelSkillRow::DurationOf(uint32_t table) const {
  switch (table) {
    case 3: return iType3Duration;
    case 4: return iType4Duration;
    case 9: return iType9Duration;
    default: return 0;
  }
}

int32_t QelSkillRow::RadiusOf(uint32_t table) const {
  switch (table) {
    case 3: return iType3Radius;
    case 4: return iType4Radius;
    case 7: return iType7Radius;
    case 8: return iType8Radius;
    default: return 0;
  }
}

// Some tables have names that were lost or never translated.
bool QelSkillRow::IsDisplayableName() const { return HasReadableSkillName(szName); }

bool QelSkillRow::HasReadableSkillName(std::string_view name) {
  int latin = 0, hangul = 0;
  for (std::string_view rest = name; !rest.empty();) {
    const char32_t c = TakeChar(rest);
    // U+FFFD stands for text that couldn't be decoded; a single one spoils the name.
    if (c == U'\uFFFD') return false;
    latin += (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
    hangul += c >= U'가' && c <= U'힣';
  }
  // Two letters of the same script are needed: digits alone fail, and so does one Latin letter
  // beside one Hangul syllable.
  return latin >= 2 || hangul >= 2;
}

std::string QelSkillRow::ItemCostText(uint32_t itemId, int32_t count) {
  const std::string name = QelItemDatabase::Resolve(itemId).DisplayName();
  return name.empty() || count < 2 ? name : fmt::format("{} x{}", name, Grouped(count));
}

std::string QelSkillRow::BuildInfoText() const {
  std::string text(szDesc);
  auto add = [&](std::string_view line) {
    // An empty line adds no line break either, so a gem without a name leaves no gap.
    if (!text.empty() && !line.empty()) text += '\n';
    text += line;
  };
  auto seconds = [&](const char* label, float value) {
    // Shorter times would be shown as 0.0 or barely more, so they are left out.
    if (value > 0.05f) add(fmt::format("{} {}s", label, ToText(value, "0.0")));
  };
  auto plain = [&](const char* label, int32_t value, const char* unit = "") {
    // For amounts: 0 and negative values are left out.
    if (value > 0) add(fmt::format("{} {}{}", label, Grouped(value), unit));
  };
  auto bonus = [&](const char* label, int32_t value, const char* unit = "") {
    // For changes: a negative value is shown too, and the sign is always written, as in "AC +20"
    // or "AC -5".
    if (value) add(fmt::format("{} {:+}{}", label, value, unit));
  };

  seconds("Cast", QelSkillTiming::CastSeconds(*this));
  seconds("Recast", QelSkillTiming::RecastSeconds(*this));
  // Certain success isn't mentioned. A value of 0 isn't either, since `plain` drops it.
  if (iPercentSuccess < 100) plain("Success", iPercentSuccess, "%");
  plain("Range", Reach());
  plain("Duration", iDuration, "s");
  plain("Radius", iRadius);
  bonus("Damage", iStartDamage);
  bonus("Duration Damage", iDuraDamage);
  if (iNumArrow > 1) plain("Arrows", iNumArrow);
  bonus("AC", iAC);
  bonus("AC", iACPct, "%");
  bonus("Attack", iAttack);
  bonus("Magic Attack", iMagicAttack);
  bonus("Hit Rate", iHitRate);
  bonus("Avoid Rate", iAvoidRate);
  bonus("Max HP", iMaxHP);
  bonus("Max HP", iMaxHPPct, "%");
  bonus("Max MP", iMaxMP);
  bonus("Max MP", iMaxMPPct, "%");
  plain("Attack Speed", iAttackSpeed, "%");
  plain("Move Speed", iMoveSpeed, "%");
  bonus("Strength", iBonusStr);
  bonus("Stamina", iBonusSta);
  bonus("Dexterity", iBonusDex);
  bonus("Intelligence", iBonusInt);
  bonus("Magic Power", iBonusCha);
  bonus("Fire Resist", iResistFire);
  bonus("Cold Resist", iResistCold);
  bonus("Lightning Resist", iResistLightning);
  bonus("Magic Resist", iResistMagic);
  bonus("Poison Resist", iResistPoison);
  bonus("Curse Resist", iResistCurse);
  bonus("Exp", iExpPct, "%");
  bonus("Special", iSpecialAmount);
  plain("Stone", iNeedStone);
  plain("Transform", iTransformID);
  // 100 is the default and means the usual size.
  if (iTransformSize != 100) plain("Size", iTransformSize);
  plain("Transform Speed", iTransformSpeed);
  plain("Warp", iWarpType);
  plain("Kick", iKickDistance);
  plain("State", iStateChange);
  plain("Soul", iSoulGemCount);
  for (const QelSkillSoulGem& gem : QelSkillSoul::CopySocketGems(*this)) add(gem.Name);
  return text;
}
