#pragma once

// Whom a skill is for: QelSkillRow::iTarget.
enum QelMoral : uint8_t {
  MoralSelf = 1,  // as is 0
  MoralFriendWithMe,
  MoralFriendOnly,
  MoralParty,
  MoralPartyAll = 6,
  MoralEnemy,
  MoralAll,
  MoralAreaEnemy = 10,  // the areas are aimed at the ground
  MoralAreaFriend,
  MoralAreaAll,
  MoralSelfArea,
  MoralClanAll = 15
};

constexpr bool IsRegionMoral(int moral) { return moral >= MoralAreaEnemy && moral <= MoralSelfArea; }
