#include "ui/screens/npc/npc_windows.h"

#include "ui/screens/craft/chaotic_exchange_screen.h"
#include "ui/screens/craft/item_combination_hud.h"
#include "ui/screens/craft/item_crash_hud.h"
#include "ui/screens/craft/item_upgrade_screen.h"
#include "ui/screens/craft/piece_exchange_hud.h"
#include "ui/screens/craft/upgrade_select_screen.h"
#include "ui/screens/inventory/inn_screen.h"
#include "ui/screens/inventory/warehouse_screen.h"
#include "ui/screens/npc/local_command_screens.h"
#include "ui/screens/npc/npc_dialogue_screen.h"
#include "ui/screens/npc/npc_quest_look_screen.h"
#include "ui/screens/npc/quest_select_msg_screen.h"
#include "ui/screens/npc/quest_talk_screen.h"
#include "ui/screens/shop/npc_trading_screen.h"
#include "ui/screens/shop/transaction_screen.h"
#include "ui/screens/social/create_clan_name_screen.h"
#include "world/hud/warp_screen.h"

namespace NpcWindows {
namespace {

struct Row {
  Set window;
  void (*hide)();
  bool (*isVisible)() = nullptr;
};

// Of a singleton with Hide and IsVisible, or one with Close and IsOpen.
template <class T>
constexpr Row RowOf(Set window) {
  if constexpr (requires(T & screen) { screen.IsVisible(); })
    return {window,
            [] {
              if (T* screen = T::Instance()) screen->Hide();
            },
            [] { return T::Instance() && T::Instance()->IsVisible(); }};
  else
    return {window,
            [] {
              if (T* screen = T::Instance()) screen->Close();
            },
            [] { return T::Instance() && T::Instance()->IsOpen(); }};
}

// In the order in which they close.
constexpr Row kRows[] = {
    RowOf<QelQuestSelectMsgScreen>(SelectMsg),
    RowOf<QelQuestTalkScreen>(Talk),
    RowOf<QelTransactionScreen>(Transaction),
    RowOf<QelNpcTradingScreen>(Trading),
    RowOf<QelWarehouseScreen>(Warehouse),
    RowOf<QelInnScreen>(Inn),
    RowOf<QelCreateClanNameScreen>(ClanName),
    RowOf<QelItemUpgradeScreen>(Upgrade),
    RowOf<QelUpgradeSelectScreen>(UpgradeSelect),
    RowOf<QelItemCombinationHud>(Combination),
    RowOf<QelItemCrashHud>(Dismantling),
    RowOf<QelChaoticExchangeScreen>(ChaoticExchange),
    RowOf<QelPieceExchangeHud>(PieceExchange),
    RowOf<QelNpcDialogueScreen>(Dialogue),
    RowOf<QelNpcQuestLookScreen>(QuestLook),
    RowOf<QelLocalCommandScreens>(LocalCommands),
    RowOf<QelWarpScreen>(Warp),
};

}  // namespace

void Hide(Set windows) {
  for (const Row& row : kRows)
    if (windows & row.window) row.hide();
}

bool AnyVisible(Set windows) {
  return std::ranges::any_of(
      kRows, [=](const Row& row) { return (windows & row.window) && row.isVisible && row.isVisible(); });
}

}  // namespace NpcWindows
