// All windows of the game, and what the root does to particular ones.
#include "model/units/player_state.h"
#include "ui/core/root/cmd_bar.h"
#include "ui/core/root/cmd_list_screen.h"
#include "ui/core/root/exit_game_hud.h"
#include "ui/core/root/game_screen.h"
#include "ui/core/root/game_ui.h"
#include "ui/core/root/hud_groups.h"
#include "ui/core/root/map_hud.h"
#include "ui/core/root/settings_hud.h"
#include "ui/core/safe_area.h"
#include "ui/core/ui_groups.h"
#include "ui/mobile/export_overlay.h"
#include "ui/mobile/hud_place.h"
#include "ui/mobile/hud_room.h"
#include "ui/mobile/invite_hud.h"
#include "ui/mobile/mobile_game_play_preview.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/mobile/mobile_touch_controls.h"
#include "ui/screens/autohunt/genie_hud.h"
#include "ui/screens/autohunt/genie_panel.h"
#include "ui/screens/autohunt/genie_runtime.h"
#include "ui/screens/chat/chat_hud.h"
#include "ui/screens/chat/letter_hud.h"
#include "ui/screens/chat/msg_output_hud.h"
#include "ui/screens/chat/new_whisper_hud.h"
#include "ui/screens/chat/notice_area_hud.h"
#include "ui/screens/chat/pm_area_hud.h"
#include "ui/screens/chat/whisper_hud.h"
#include "ui/screens/craft/chaotic_exchange_screen.h"
#include "ui/screens/craft/item_combination_hud.h"
#include "ui/screens/craft/item_crash_hud.h"
#include "ui/screens/craft/item_upgrade_screen.h"
#include "ui/screens/craft/piece_exchange_hud.h"
#include "ui/screens/craft/upgrade_select_screen.h"
#include "ui/screens/events/battle_score_hud.h"
#include "ui/screens/events/bdw_screen_hud.h"
#include "ui/screens/events/collection_race_hud.h"
#include "ui/screens/events/daily_quest_hud.h"
#include "ui/screens/events/daily_reward_hud.h"
#include "ui/screens/events/event_list_hud.h"
#include "ui/screens/events/mad_event_screen.h"
#include "ui/screens/events/map_score_hud.h"
#include "ui/screens/events/monster_stone_hud.h"
#include "ui/screens/events/rank_board_hud.h"
#include "ui/screens/events/rankings_hud.h"
#include "ui/screens/hotkeys/hotkey_hud.h"
#include "ui/screens/hotkeys/hud_layout_edit.h"
#include "ui/screens/inventory/countable_qty_popup.h"
#include "ui/screens/inventory/inn_screen.h"
#include "ui/screens/inventory/inventory_screen.h"
#include "ui/screens/inventory/loot_button_hud.h"
#include "ui/screens/inventory/loot_hud.h"
#include "ui/screens/inventory/vip_warehouse_screen.h"
#include "ui/screens/inventory/warehouse_screen.h"
#include "ui/screens/market/buying_view_hud.h"
#include "ui/screens/market/merchant_browse_screen.h"
#include "ui/screens/market/merchant_scroll_screen.h"
#include "ui/screens/market/pazar_goster_hud.h"
#include "ui/screens/market/slave_pazar_hud.h"
#include "ui/screens/npc/local_command_screens.h"
#include "ui/screens/npc/npc_dialogue_screen.h"
#include "ui/screens/npc/npc_open_button_hud.h"
#include "ui/screens/npc/npc_quest_look_screen.h"
#include "ui/screens/npc/npc_ui_controller.h"
#include "ui/screens/npc/page_quest_screen.h"
#include "ui/screens/npc/quest_auto_hud.h"
#include "ui/screens/npc/quest_count_hud.h"
#include "ui/screens/npc/quest_notice_hud.h"
#include "ui/screens/npc/quest_select_msg_screen.h"
#include "ui/screens/npc/quest_talk_screen.h"
#include "ui/screens/npc/quest_tracker_hud.h"
#include "ui/screens/own_stall/buying_create_hud.h"
#include "ui/screens/own_stall/buying_item_search_hud.h"
#include "ui/screens/own_stall/buying_pazar_hud.h"
#include "ui/screens/own_stall/merchant_choice_hud.h"
#include "ui/screens/own_stall/merchant_screen.h"
#include "ui/screens/own_stall/slave_detail_hud.h"
#include "ui/screens/shop/npc_trading_screen.h"
#include "ui/screens/shop/repair_menu_screen.h"
#include "ui/screens/shop/transaction_screen.h"
#include "ui/screens/skills/skill_book_hud.h"
#include "ui/screens/skills/skill_tree_screen.h"
#include "ui/screens/skills/skills_panel_hud.h"
#include "ui/screens/social/create_clan_name_screen.h"
#include "ui/screens/social/friends_page_screen.h"
#include "ui/screens/social/party_board_screen.h"
#include "ui/screens/social/party_hud.h"
#include "ui/screens/social/party_invite_dialog.h"
#include "ui/screens/social/tovriks_page_screen.h"
#include "ui/screens/status/buff_hud.h"
#include "ui/screens/status/change_screen.h"
#include "ui/screens/status/character_hud.h"
#include "ui/screens/status/character_sheet_screen.h"
#include "ui/screens/status/dead_hud.h"
#include "ui/screens/status/drop_list_hud.h"
#include "ui/screens/status/sag_ust_yeni_hud.h"
#include "ui/screens/status/server_channel_hud.h"
#include "ui/screens/status/state_bar_hud.h"
#include "ui/screens/status/target_bar_hud.h"
#include "ui/screens/store/package_exchange_screen.h"
#include "ui/screens/store/personal_cape_screen.h"
#include "ui/screens/store/zur_hud.h"
#include "ui/screens/store/zur_screen.h"
#include "ui/screens/trade/exchange_screen.h"
#include "world/hud/warp_gate_hud.h"
#include "world/hud/warp_screen.h"

namespace {

// What an older HUD may have left in the canvas. The windows make these anew.
bool IsStale(std::string_view name) {
  // These are compared as whole names, so "Target" doesn't catch a longer name that begins with
  // it. Whatever is listed here is destroyed if it hangs directly below the canvas when the row
  // "stale-overlays" is bound. A row that stands before that one must therefore not put a node of
  // such a name there, or it loses the node again in the same bring-up.
  static constexpr std::string_view kNames[] = {"ChatHud",
                                                "ChatNew",
                                                "MsgOutput",
                                                "TargetBar",
                                                "Target",
                                                "LootHud",
                                                "MobileTouch",
                                                "MoveController",
                                                "HotkeyHud",
                                                "Controls",
                                                "QuestTracker",
                                                "BuffHud",
                                                "CameraControls",
                                                "CameraControlsOverlay",
                                                "ServerChannelHud",
                                                "GenieHud",
                                                "DeadConfirm",
                                                "NpcOpenOverlay",
                                                "ItemUpgradePanel",
                                                "ChaoticExchangePanel",
                                                "Group_Co_Dead",
                                                "Group_Ka_MessageBox",
                                                "Group_El_MessageBox"};
  // For families of nodes whose names go on after a fixed beginning: "NpcOpen_7" is caught by the
  // third. "NpcOpenOverlay" isn't, as it lacks the underscore, and so it has its place among the
  // whole names above.
  static constexpr std::string_view kBeginnings[] = {"WarpOpen_", "WarpOpenWorld_", "NpcOpen_"};
  // The count serves as a yes or no; the beginnings are only tried when no whole name matched.
  return std::ranges::count(kNames, name) ||
         std::ranges::any_of(kBeginnings, [&](auto start) { return name.starts_with(start); });
}

// Looks at the direct children of the canvas and no deeper. It runs as a row of the table, after
// the windows of the NPCs and before the overlays, so that the old nodes are dealt with by the
// time the overlays are bound. Its row has no guard, so a failure here ends the bring-up.
void DestroyBrokenOverlayChildren(const Hud& hud) {
  // Goes from the last child to the first and asks for the children anew at each step. If
  // destroying takes the child out of the list at once, the places still to be visited don't move:
  // without number 2 of three, 0 and 1 are where they were. The test comes before the decrement,
  // so an empty canvas ends the loop at once although the index is unsigned.
  for (size_t i = hud.canvas.Children().size(); i-- > 0;)
    if (Node* child = hud.canvas.Children()[i]; IsStale(child->Name())) Destroy(*child);
}

// The system's messages have moved into the chat window.
void HideLegacyMsgOutput(const Hud& hud) {
  // Both nations' groups are switched off, and one that the layout lacks is passed over.
  // ApplyNationVisibility does the same on each entry, so neither place brings them back.
  for (std::string_view id : {QelUiGroups::MsgOutput.Ka, QelUiGroups::MsgOutput.El})
    if (auto group = hud.index.Element(id)) group->SetActive(false);
  // The component is made on the root's node all the same, then hidden and switched off, so code
  // that asks for its Instance() still finds one.
  auto& log = QelMsgOutputHud::Ensure(&QelGameUi::Ensure().node());
  log.Hide();
  log.SetEnabled(false);
  if (auto output = QelSafeArea::Find(hud.canvas, "MsgOutput")) Destroy(*output);
}

// A window of the player's own stall opens with the server's consent, and its stall ends with the zone.
template <class T>
constexpr GameScreen StallOf(const char* name, Guard guard) {
  // Starts from HudOf and not from WindowOf, because WindowOf would set hide to the type's Hide or
  // Close. As a consequence isOpen stays null and npcWindow stays 0 for a stall, and whoever goes
  // through the table has to expect that.
  GameScreen row = HudOf<T>(name, guard);
  // CloseWindows calls this at the end of a zone and of a connection, and also once at the end of
  // EnsureHud, when the player has had no chance to open a stall. Abandon must therefore put up
  // with there being nothing to give up. IfThere keeps the closing from creating the stall.
  row.hide = [] { IfThere<T>([](T& stall) { stall.Abandon(); }); };
  row.closesWith = GameScope::Zone;
  // Only types that have BeginOpen can be opened from the table; for the others open stays null.
  // Opening goes through Ensure and thus works even when the instance doesn't exist yet, unlike
  // closing.
  if constexpr (requires(T & stall) { stall.BeginOpen(); }) row.open = [] { T::Ensure().BeginOpen(); };
  return row;
}

// Written out by hand because the popup is made with the canvas and the index, which make doesn't
// receive. So it comes into being in bind, not in the pass that makes the other screens. If an
// earlier row of the NPC guard failed, this one is skipped, and hide then finds no instance and
// does nothing.
constexpr GameScreen kQuantityPopup{
    .name = "quantity",
    .guard = Guard::NpcUi,
    .bind = [](const Hud& hud) { QelCountableQtyPopup::Ensure(hud.canvas, &hud.index); },
    .hide = [] { IfThere<QelCountableQtyPopup>([](auto& popup) { popup.Hide(); }); },
};

// The inn's window needs a second part of the HUD that its own Bind isn't given. The row stands
// right behind "inn" and shares its guard, so after a failure there it is skipped as well.
void BindBank(const Hud& hud) {
  // The search by name comes first and the index is the fallback. If both find nothing, the inn is
  // handed a null pointer and has to cope without a bank.
  auto bank = QelSafeArea::Find(hud.canvas, "BankUI");
  if (!bank) bank = hud.index.Element(QelUiGroups::BankUi);
  IfThere<QelInnScreen>([&](QelInnScreen& inn) { inn.BindBank(bank.get()); });
}

// Nobody sees the first nation's bars.
void BindBarPlaces(const Hud& hud) {
  // ApplyNationVisibility shows the El bars to both nations, so these are the ones whose places
  // matter. A bar missing from the index is left out without an error. The rows "statebar" and
  // "cmdbar" come before this step, so their screens have been bound to the bars by then.
  if (auto bar = hud.index.ById[QelUiGroups::StateBar.El]) QelHudPlace::Bind(*bar, QelHudLayout::StateBar);
  if (auto bar = hud.index.ById[QelUiGroups::Cmd.El]) QelHudPlace::Bind(*bar, QelHudLayout::CmdBar);
}

// The server may have announced these before there was a HUD.
void ShowRunningEvents() {
  // A generic lambda, so the one definition serves four window types that share nothing but the
  // name CatchUp.
  const auto catchUp = [](auto& window) { window.CatchUp(); };
  // All four are rows made with WindowOf, so CloseWindows hides them. Catching up has to come
  // after that closing, or an event that is already running would be opened and then closed again.
  // A window that doesn't exist is passed over.
  IfThere<QelCollectionRaceHud>(catchUp);
  IfThere<QelBdwScreenHud>(catchUp);
  IfThere<QelMadEventScreen>(catchUp);
  IfThere<QelMonsterStoneHud>(catchUp);
}

}  // namespace

// The order of the rows is the order of binding, and some rows depend on it: "bar-places" follows
// the two bars, "BindBank" follows the inn, "stale-overlays" comes before the overlays, and the
// steps that raise the panels follow the windows they are to arrange. A new row without a guard
// can stop the whole bring-up by an exception; one with Guard::NpcUi takes the remaining rows of
// the NPC windows and of the party along. Making isn't affected by the order, since EnsureHud
// makes every screen before it binds the first.
std::vector<GameScreen>& QelGameUi::Screens() {
  // Built at the first call, so the table doesn't depend on the order in which the globals of
  // other files are set up. A row needn't fill all its fields, as those who walk the table check
  // each pointer before they call it: "book-clan-list" can only be opened, and "invites" only be
  // hidden. A name isn't just for the log: ApplyNationVisibility picks out the row "genie" by it
  // to guard its ApplyNation, so renaming that row would remove the protection.
  static std::vector<GameScreen> screens = {
      // The bars and the character's own windows.
      StepOf("HideDestroyDialog", [](const Hud& hud) { QelInventoryScreen::HideDestroyDialog(hud.canvas); }),
      HudOf<QelStateBarHud>("statebar"),
      HudOf<QelCmdBar>("cmdbar"),
      StepOf("bar-places", BindBarPlaces),
      WindowOf<QelInventoryScreen>("inventory"),
      WindowOf<QelCharacterSheetScreen>("sheet"),
      WindowOf<QelCharacterHud>("book"),
      {.name = "book-clan-list", .open = [] { QelCharacterHud::Ensure().ShowClanList(); }},
      WindowOf<QelSkillTreeScreen>("skill-tree"),
      WindowOf<QelSkillBookHud>("skill-book"),

      // The windows of NPCs, party and trade.
      LocalWindowOf<QelQuestSelectMsgScreen>("quest-select", Guard::NpcUi, NpcWindows::SelectMsg),
      LocalWindowOf<QelQuestTalkScreen>("quest-talk", Guard::NpcUi, NpcWindows::Talk),
      LocalWindowOf<QelTransactionScreen>("transaction", Guard::NpcUi, NpcWindows::Transaction),
      LocalWindowOf<QelWarehouseScreen>("warehouse", Guard::NpcUi, NpcWindows::Warehouse),
      LocalWindowOf<QelInnScreen>("inn", Guard::NpcUi, NpcWindows::Inn),
      StepOf("BindBank", BindBank, Guard::NpcUi),
      LocalWindowOf<QelVipWarehouseScreen>("vip-warehouse", Guard::NpcUi, NpcWindows::Warehouse),
      LocalWindowOf<QelCreateClanNameScreen>("create-clan", Guard::NpcUi, NpcWindows::ClanName),
      WindowOf<QelPageQuestScreen>("quest-page", Guard::NpcUi),
      WindowOf<QelTovriksPageScreen>("clan-page", Guard::NpcUi),
      WindowOf<QelFriendsPageScreen>("friends-page", Guard::NpcUi),
      WindowOf<QelCmdListScreen>("command-list", Guard::NpcUi),
      HudOf<QelPartyHud>("party", Guard::PartyHud),
      WindowOf<QelPartyInviteDialog>("party-invite", Guard::PartyInvite),
      WindowOf<QelPartyBoardScreen>("party-board", Guard::PartyInvite),
      WindowOf<QelExchangeScreen>("exchange", Guard::NpcUi),
      StallOf<QelMerchantScreen>("merchant", Guard::NpcUi),
      StallOf<QelBuyingCreateHud>("buying-stall", Guard::NpcUi),
      StallOf<QelSlavePazarHud>("exported-stall", Guard::NpcUi),
      StallOf<QelBuyingPazarHud>("plain-buying-stall", Guard::NpcUi),
      LocalWindowOf<QelMerchantChoiceHud>("stall-choice", Guard::NpcUi),
      WindowOf<QelBuyingItemSearchHud>("buying-search", Guard::NpcUi),
      WindowOf<QelSlaveDetailHud>("offline-stall", Guard::NpcUi),
      LocalWindowOf<QelItemUpgradeScreen>("upgrade", Guard::NpcUi, NpcWindows::Upgrade),
      LocalWindowOf<QelUpgradeSelectScreen>("upgrade-select", Guard::NpcUi, NpcWindows::UpgradeSelect),
      LocalWindowOf<QelChaoticExchangeScreen>("chaotic", Guard::NpcUi, NpcWindows::ChaoticExchange),
      LocalWindowOf<QelPieceExchangeHud>("piece-exchange", Guard::NpcUi, NpcWindows::PieceExchange),
      LocalWindowOf<QelItemCombinationHud>("combination", Guard::NpcUi, NpcWindows::Combination),
      LocalWindowOf<QelItemCrashHud>("dismantling", Guard::NpcUi, NpcWindows::Dismantling),
      LocalWindowOf<QelNpcDialogueScreen>("npc-dialogue", Guard::NpcUi, NpcWindows::Dialogue),
      LocalWindowOf<QelNpcQuestLookScreen>("quest-look", Guard::NpcUi, NpcWindows::QuestLook),
      WindowOf<QelLocalCommandScreens>("local-commands", Guard::NpcUi, NpcWindows::LocalCommands),
      LocalWindowOf<QelRepairMenuScreen>("repair", Guard::NpcUi),
      LocalWindowOf<QelNpcTradingScreen>("npc-trading", Guard::NpcUi, NpcWindows::Trading),
      kQuantityPopup,
      LocalWindowOf<QelNpcUiController>("npc-talk", Guard::NpcUi),
      LocalWindowOf<QelWarpScreen>("warp", Guard::Warp, NpcWindows::Warp),

      // What lies over the world.
      StepOf("stale-overlays", DestroyBrokenOverlayChildren),
      HudOf<QelTargetBarHud>("target", Guard::Overlay),
      HudOf<QelChatHud>("chat", Guard::Overlay),
      HudOf<QelWhisperHud>("whisper", Guard::Overlay),
      StepOf("message-output", HideLegacyMsgOutput),
      LocalWindowOf<QelLootHud>("loot", Guard::Overlay),
      HudOf<QelLootButtonHud>("loot-btn", Guard::Overlay),
      WindowOf<QelDeadHud>("dead", Guard::Overlay),
      HudOf<QelMobileTouchControls>("touch", Guard::Overlay),
      HudOf<QelHotkeyHud>("hotkeys", Guard::Overlay),
      HudOf<QelSagUstYeniHud>("sagust", Guard::Overlay),
      HudOf<QelBuffHud>("buffs", Guard::Overlay),
      HudOf<QelQuestTrackerHud>("quest-tracker"),
      HudOf<QelNpcOpenButtonHud>("npc-open", Guard::Overlay),
      HudOf<QelWarpGateHud>("warp-open", Guard::Overlay),
      StepOf("genie-groups", HudGroups::EnsureGenieNoticeGroups),
      HudOf<QelServerChannelHud>("maintop", Guard::Overlay),
      HudOf<QelGenieHud>("genie", Guard::Overlay),
      WindowOf<QelGeniePanel>("genie-options"),

      HudOf<QelHudRoom>("room"),

      // The order of the panels.
      StepOf("RaiseChrome", [](const Hud& hud) { QelMobilePanelLayout::RaiseChrome(hud.canvas); }),
      StepOf("RaiseOpenPanels", [](const Hud& hud) { QelMobilePanelLayout::RaiseOpenPanels(hud.canvas); }),
      StepOf("flat-preview", [](const Hud& hud) { QelMobileGamePlayPreview::TryEnable(hud.canvas); }),
      StepOf("flat-panels", [](const Hud& hud) { QelMobileGamePlayPreview::EnsurePanels(hud.canvas); }),
      StepOf("AdoptFlatRoots", [](const Hud& hud) { QelInventoryScreen::Ensure().AdoptFlatRoots(hud.canvas); }),
      StepOf("AdoptFlatRoot", [](const Hud& hud) { QelSkillTreeScreen::Ensure().AdoptFlatRoot(hud.canvas); }),

      // These build themselves and have nothing to bind.
      {.name = "invites", .hide = QelQelmInviteHud::HideAll},
      {.name = "new-whisper", .hide = QelNewWhisperHud::Hide},
      LocalWindowOf<QelMerchantBrowseScreen>("merchant-browse"),
      LocalWindowOf<QelPazarGosterHud>("stall-browse"),
      LocalWindowOf<QelBuyingViewHud>("buying-view"),
      {.name = "change", .hide = [] { IfThere<QelChangeScreen>(std::mem_fn(&QelChangeScreen::Hide)); }},
      StepOf("private-messages", [](const Hud&) { QelPmAreaHud::Ensure(&QelGameUi::Ensure().node()); }),
      HudOf<QelGenieRuntime>("genie-runtime"),
      {.name = "skills-panel",
       .hide = [] { IfThere<QelSkillsPanelHud>(std::mem_fn(&QelSkillsPanelHud::Hide)); },
       .open = [] { QelSkillsPanelHud::Ensure().Show(); }},
      WindowOf<QelSettingsHud>("settings"),
      WindowOf<QelMapHud>("map"),
      WindowOf<QelExitGameHud>("exit"),
      {.name = "drop-list", .hide = QelDropListHud::Hide},
      WindowOf<QelLetterHud>("letters"),
      HudOf<QelNoticeAreaHud>("notice-area"),
      HudOf<QelQuestCountHud>("quest-count"),
      HudOf<QelQuestNoticeHud>("quest-notice"),
      HudOf<QelQuestAutoHud>("quest-auto"),
      WindowOf<QelMerchantScrollScreen>("merchant-search"),
      WindowOf<QelZurHud>("layout-shop"),
      WindowOf<QelZurScreen>("cash-shop"),
      {.name = "package", .hide = [] { IfThere<QelPackageExchangeScreen>([](auto& screen) { screen.Hide(); }); }},
      {.name = "cape-shop",
       .hide = QelPersonalCapeScreen::Hide,
       .open = [] { QelPersonalCapeScreen::Ensure().Open(); }},
      WindowOf<QelEventListHud>("events"),
      WindowOf<QelDailyRewardHud>("daily-reward"),
      WindowOf<QelRankingsHud>("rankings"),
      WindowOf<QelRankBoardHud>("rank-board"),
      WindowOf<QelDailyQuestHud>("daily-quests"),
      WindowOf<QelBattleScoreHud>("battle-score"),
      HudOf<QelMapScoreHud>("map-score"),
      WindowOf<QelMadEventScreen>("class-pick"),
      WindowOf<QelCollectionRaceHud>("collection-race"),
      WindowOf<QelBdwScreenHud>("border-war"),
      WindowOf<QelMonsterStoneHud>("monster-stone"),
  };
  // Returns the one table itself and not a copy, so a change to it is seen by all later callers.
  // Nobody may add or remove rows from within a bind or a hide, because BindScreens and
  // CloseWindows are walking this vector at that moment.
  return screens;
}

// After all windows were closed.
void QelGameUi::PrepareWindowsForEntry() {
  // The state bar joins by HudOf and so has no hide in the table. CloseWindows passes it over, and
  // the map it carries has to be closed here.
  if (auto* bar = QelStateBarHud::Instance()) bar->HideMiniMap();
  // Shows the values that ShowForEnterGame has just seeded. The windows are kept between entries
  // and would otherwise still show those of the previous one until the next change.
  RefreshAll();
  // This and the two reloads below run on each entry, even when EnsureHud had nothing to build.
  // They belong to a character, so they come after the player's state has been seeded.
  QelHudPlace::ReloadForCharacter();
  // Buffs and hotkeys are bound under Guard::Overlay, so the HUD may be up although one of them
  // failed; here only their existence is asked.
  if (auto* buffs = QelBuffHud::Instance()) buffs->ReloadForCharacter();
  if (auto* hotkeys = QelHotkeyHud::Instance()) hotkeys->ReloadForCharacter();
  // Comes last, when the closing and the reloads are done, so nothing in this method disturbs a
  // window that opens for a running event.
  ShowRunningEvents();
}

// Serves both as the refresh on entry and as the handler of the player's Changed, so it can run at
// any time after the first entry. It asks for each instance and creates none. All four are told
// whether they are open or not, so their Refresh has to work on a hidden window and should stay
// cheap.
void QelGameUi::RefreshAll() {
  if (auto* bar = QelStateBarHud::Instance()) bar->Refresh(QelPlayerState::Current());
  if (auto* inventory = QelInventoryScreen::Instance()) inventory->Refresh(QelPlayerState::Current());
  if (auto* sheet = QelCharacterSheetScreen::Instance()) sheet->Refresh();
  if (auto* tree = QelSkillTreeScreen::Instance()) tree->Refresh();
}
