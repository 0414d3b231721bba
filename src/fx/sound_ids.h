// The sounds that code plays by itself. All others are named by the tables.
#pragma once

namespace QelSoundIds {
enum : int32_t {
  BgmLogin = 35,
  BgmTown = 20000,
  BgmKaBattle = 20002,
  BgmElBattle = 20003,

  UiWindowOpen = 40,
  ChrSelectRotate = 2501,
  UiLose = 340118,
  UiVictory = 340119,
  UiInventoryClose = 340131,
  UiInventoryOpen = 340132,
  UiNpcMenu = 340134,
  UiWarpGate = 340139,
  StorageOn = 340107,
  QuestComplete = 340109,
  Upgrade = 340105,

  ItemEtcInInventory = 2000,
  ItemInRepair = 2001,
  ItemWeaponInInventory = 2002,
  ItemArmorInInventory = 2003,
  GoldInInventory = 3000,

  Blow = 100,
  MagicHeal = 204,
  MagicAttack = 205,
  SkillThrowArrow = 5500,
  WarpZone = 400,

  // Where the steps of a body begin (QelFootsteps).
  KaBigWalk = 210,
  KaManWalk = 220,
  KaSmallWalk = 230,
  KaWomanWalk = 240,
  ElBigWalk = 250,
  ElManWalk = 260,
  ElWomanWalk = 270,
};
}
