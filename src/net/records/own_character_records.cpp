#include "net/records/own_character_records.h"

#include "kit/code_text.h"
#include "model/units/player_state.h"

void QelHpMpChangePacket::Fields(QelRecordIo& io) {
  io(Max, Current);
  io.Opt(Attacker, Damage);
}

void QelExpChangePacket::Fields(QelRecordIo& io) {
  io.Opt(Flag);
  if (Flag == QelExpChangeOpcode::Change) io.Opt(Exp);
  if (Flag == QelExpChangeOpcode::Jackpot && io.Has(4)) io(JackpotSocketId, JackpotMultiplier);
}

void QelLoyaltyChangePacket::Fields(QelRecordIo& io) {
  if (!io.Has(1)) return;
  io(Type);
  if (HasNationalPoints()) io.As<int32_t>(Loyalty, LoyaltyMonthly, ClanDonated, ClanAmount);
  if (Type == PremiumPoints && io.Has(4)) io(PremiumLoyalty, PremiumLoyaltyMonthly);
  if (Type == MannerPoints) {
    io.As<int32_t>(Loyalty);
    io.Opt(MannerChange);
  }
  if (Type == ClanRace) io.Opt(ClanAmount);
}

void QelLevelChangePacket::Fields(QelRecordIo& io) {
  io(Op, SocketId, Level);
  if (io.Reading()) {
    HasSelfBlock = Op == QelLevelChangeOpcode::Change && SocketId == QelPlayerState::Current().SocketId && io.Has(43);
  }
  if (HasSelfBlock) io(BonusPoints, FreeSkillPoints, ExpNext, Exp, HpMax, Hp, MpMax, Mp, WeightMax, Weight);
}

void QelPointChangePacket::Fields(QelRecordIo& io) {
  io(SetType);
  io.Opt(Result);
  if (!Ok()) return;
  if (SetType == 1 && io.Has(3)) {
    uint8_t stat = Type - 1;  // counted from 0 on the wire
    io(stat, NewStat);
    Type = stat + 1;
  }
  if (SetType == 2 && io.Has(sizeof AllStats, HasAll)) io(AllStats);
}

void QelSkillPtChangePacket::Fields(QelRecordIo& io) {
  io(SetType);
  io.Opt(Result);
  if (SetType == 1 && Result != 1) {
    io.Opt(Type);
    if (Type <= 8 && io.Has(1, HasCategory)) io(Value);
  }
  if (SetType == 2 && Result == 1 && io.Has(sizeof AllPoints, HasAll)) io(AllPoints);
}

void QelAllPointChangePacket::Fields(QelRecordIo& io) {
  io.Opt(Result);
  if (io.Has(4)) io.As<int32_t>(Gold);
  if (Result != 1 || !io.Has(12, HasAll)) return;
  io.As<int16_t>(Str, Sta, Dex, Intel, Cha);
  io(BonusPoints);
}

void QelAttackPacket::Fields(QelRecordIo& io) {
  io(Type, Result, AttackerId, TargetId);
  if (io.Has(2)) io(FailSkillRate, Effect);
}

std::string_view QelPointChangePacket::ResultText(uint8_t result) {
  static constexpr CodeText kTexts[] = {
      {1, ""},
      {2, "Unknown Stat Type!"},
      {3, "No free stat points remaining!"},
      {4, "Maximum stat reached!"},
      {5, "Stats allocated exceed remaining Free Stat Points!"},
      {6, "You cannot assign more stat points than allowed!"},
      {7, "All stats have already been assigned!"},
      {8, "You can't change base stats!"},
  };
  return TextFor(kTexts, result, "Stat operation failed!");
}

std::string_view QelSkillPtChangePacket::ResultText(uint8_t result) {
  static constexpr CodeText kTexts[] = {
      {1, ""},
      {2, "Skill category is invalid!"},
      {3, "No free skill points remaining!"},
      {4, "Your skill points are higher than your level!"},
      {5, "A beginner character cannot allocate skill points!"},
      {6, "Only Masters can assign Master skill points!"},
      {7, "You cannot exceed Master skill category points!"},
  };
  return TextFor(kTexts, result, "Skill operation failed!");
}
