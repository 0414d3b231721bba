// What changes about the own character while it plays, and the results of its fights.
#pragma once
#include "net/wire/byte_buffer.h"

struct QelPremiumEntry {
  uint8_t Type = 0;
  int16_t Hours = 0;  // left
};

// Hit points or mana.
struct QelHpMpChangePacket {
  int32_t Max = 0, Current = 0;
  std::string Attacker;
  int32_t Damage = 0;
  void Fields(QelRecordIo& io);
};

enum class QelExpChangeOpcode : uint8_t { Change = 1, Jackpot = 2, BurningLevelChange = 3 };

struct QelExpChangePacket {
  QelExpChangeOpcode Flag{};
  int64_t Exp = 0;
  int16_t JackpotSocketId = 0;
  uint16_t JackpotMultiplier = 0;
  bool IsChange() const { return Flag == QelExpChangeOpcode::Change; }
  void Fields(QelRecordIo& io);
};

struct QelLoyaltyChangePacket {
  enum Kind : uint8_t { NationalPoints = 1, MannerPoints = 2, PremiumPoints = 3, ClanRace = 4 };
  uint8_t Type = NationalPoints;
  uint32_t Loyalty = 0, LoyaltyMonthly = 0;
  uint32_t ClanDonated = 0, ClanAmount = 0;
  int32_t MannerChange = 0;
  int16_t PremiumLoyalty = 0, PremiumLoyaltyMonthly = 0;
  bool HasNationalPoints() const { return Type == NationalPoints || Type == PremiumPoints; }
  void Fields(QelRecordIo& io);
};

enum class QelLevelChangeOpcode : uint8_t { Change = 1, RebirthChange = 2 };

struct QelLevelChangePacket {
  QelLevelChangeOpcode Op{};
  int16_t SocketId = 0;
  uint8_t Level = 0;

  bool HasSelfBlock = false;  // the rest came too: only for the own character
  int16_t BonusPoints = 0;
  uint8_t FreeSkillPoints = 0;
  int64_t ExpNext = 0, Exp = 0;
  int32_t HpMax = 0, Hp = 0, MpMax = 0, Mp = 0, WeightMax = 0, Weight = 0;
  void Fields(QelRecordIo& io);
};

// The answer to spending stat points: one (set type 1) or all at once (2).
struct QelPointChangePacket {
  uint8_t SetType = 0;
  uint8_t Result = 0;
  uint8_t Type = 0;  // the stat that rose, 1 to 5
  int16_t NewStat = 0;
  bool HasAll = false;  // of them, after a change of all at once
  std::array<int16_t, 5> AllStats{};
  bool Ok() const { return Result == 1; }
  void Fields(QelRecordIo& io);
  static std::string_view ResultText(uint8_t result);  // empty when it went well
};

// The answer to spending skill points, likewise.
struct QelSkillPtChangePacket {
  uint8_t SetType = 0;
  uint8_t Result = 0;
  uint8_t Type = 0;          // the category of a refused point
  bool HasCategory = false;  // the server says what that category holds
  uint8_t Value = 0;
  bool HasAll = false;
  std::array<uint8_t, 4> AllPoints{};  // of the categories from the first on
  void Fields(QelRecordIo& io);
  static std::string_view ResultText(uint8_t result);  // empty when it went well
};

// All stat points were given back.
struct QelAllPointChangePacket {
  uint8_t Result = 0;
  uint32_t Gold = 0;
  bool HasAll = false;  // it was done: the next ones came too
  uint16_t Str = 0, Sta = 0, Dex = 0, Intel = 0, Cha = 0;
  int16_t BonusPoints = 0;
  void Fields(QelRecordIo& io);
};

enum class QelAttackResult : uint8_t { Fail, Success, TargetDead };

struct QelAttackPacket {
  uint8_t Type = 0;
  QelAttackResult Result{};
  int16_t AttackerId = 0, TargetId = 0;
  bool FailSkillRate = false, Effect = false;
  void Fields(QelRecordIo& io);
};

// Where the own character lives again.
struct QelRegenePacket {
  float X = 0, Y = 0, Z = 0;
  void Fields(QelRecordIo& io) { io(X, Y, Z); }
};

namespace QelAuthorityType {
constexpr uint8_t Manager = 0, User = 1, Mute = 2, Npc = 3, HalfManager = 250, BlockUser = 255;
constexpr bool IsGm(uint8_t authority) { return authority == Manager || authority == HalfManager; }
}  // namespace QelAuthorityType
