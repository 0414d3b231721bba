#pragma once

// What a new character begins with, by its class: 101 to 112 in the first nation, 201 to 212 in the second.
namespace QelNewCharStats {

constexpr int BonusPoints = 10, TotalBudget = 300;

struct Row {
  int Str = 0, Sta = 0, Dex = 0, Int = 0, Cha = 50;
  int Bonus = BonusPoints;
};

bool IsWarrior(int classId);
bool IsRogue(int classId);
bool IsMage(int classId);
bool IsPriest(int classId);
Row Get(int race, int classId);  // the race decides when the class is unknown

// The bodies of the character screens, such as "ka_at_wa".
std::string_view ResolveAvatarId(int race, int classId);
uint8_t InferRaceFromAvatarId(std::string_view avatarId);  // 0: of no race

}  // namespace QelNewCharStats
