// The windows that a talk with an NPC can lead to, as sets.
//
//   NpcWindows::Hide(NpcWindows::Shops | NpcWindows::Inn);
//   if (NpcWindows::AnyVisible(NpcWindows::Modal)) return;
//
// A window joins by its row in game_ui_screens.cpp, which names its set.
#pragma once

namespace NpcWindows {

using Set = uint32_t;

enum : Set {
  SelectMsg = 1 << 0,
  Talk = 1 << 1,
  Transaction = 1 << 2,
  Trading = 1 << 3,
  Warehouse = 1 << 4,
  Inn = 1 << 5,
  ClanName = 1 << 6,
  Upgrade = 1 << 7,
  UpgradeSelect = 1 << 8,
  Combination = 1 << 9,
  Dismantling = 1 << 10,
  ChaoticExchange = 1 << 11,
  PieceExchange = 1 << 12,
  Dialogue = 1 << 13,
  QuestLook = 1 << 14,
  LocalCommands = 1 << 15,
  Warp = 1 << 16,

  Shops = Transaction | Trading,
  Storage = Warehouse | Inn,
  Anvil = Upgrade | UpgradeSelect,
  Chaotic = ChaoticExchange | PieceExchange,
  All = (Warp << 1) - 1,
  Modal = All & ~(Combination | Dismantling | PieceExchange),  // while one is open, a tap on the world does nothing
};

void Hide(Set windows);
bool AnyVisible(Set windows);

}  // namespace NpcWindows
