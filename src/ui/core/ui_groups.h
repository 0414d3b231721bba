// The ids of the layout groups that screens bind to:
//
//   ui.ById[QelUiGroups::Chat(nation)]     // "Group_Ka_Chat" or "Group_El_Chat"
//   ui.ById[QelUiGroups::Dead]
#pragma once

namespace QelUiGroups {

// A group that each nation has a variant of.
struct OfNation {
  // The first two rules agree for nations 1 and 2 and differ only for other numbers, such as 0:
  // Nation2HasEl then gives the Ka group, Nation1HasKa the El group.
  enum Rule : uint8_t { Nation2HasEl, Nation1HasKa, AlwaysEl };

  // Views, not copies: the strings must outlive the object, as the literals below do.
  std::string_view Ka, El;
  // Stands last and has a default, so that an entry with the usual rule needs only its two names.
  Rule rule = Nation2HasEl;
  constexpr std::string_view operator()(int nation) const {
    // The `||` binds tighter than the outer `?:`, so the whole condition before it picks El or Ka.
    // For nation 2 each rule gives El; for nation 1 only AlwaysEl does.
    return rule == AlwaysEl || (rule == Nation1HasKa ? nation != 1 : nation == 2) ? El : Ka;
  }
};

// Before the game.
inline constexpr std::string_view NationSelect = "Group_NationSelect";
// With this rule, CharacterSelect(0) is "Group_El_CharacterSelect"; the default rule would give
// the Ka group.
inline constexpr OfNation CharacterSelect{"Group_Ka_CharacterSelect", "Group_El_CharacterSelect",
                                          OfNation::Nation1HasKa};
// Follows the same rule as CharacterSelect, so both screens take the same side for any nation
// number.
inline constexpr OfNation CharacterCreate{"Group_Ka_CharacterCreate", "Group_El_CharacterCreate",
                                          OfNation::Nation1HasKa};

// Both nations play with the second one's bars.
inline constexpr OfNation StateBar{"Group_Ka_StateBar", "Group_El_StateBar", OfNation::AlwaysEl};
// The Ka name is kept but not returned under this rule: Cmd(1) and Cmd(2) are both "Group_El_Cmd".
inline constexpr OfNation Cmd{"Group_Ka_Cmd", "Group_El_Cmd", OfNation::AlwaysEl};

// From here down to PartyBoard the default rule holds: Inventory(2) is "Group_El_Inventory", and
// any other number gives "Group_Ka_Inventory".
inline constexpr OfNation Inventory{"Group_Ka_Inventory", "Group_El_Inventory"};
inline constexpr OfNation VariousFrame{"Group_Ka_VariousFrame", "Group_El_VariousFrame"};
inline constexpr OfNation PageState{"Group_Ka_PageState", "Group_El_PageState"},
    PageQuest{"Group_Ka_PageQuest", "Group_El_PageQuest"};
inline constexpr OfNation PageTovriks{"Group_Ka_PageTovriks", "Group_El_PageTovriks"};
inline constexpr OfNation PageFriends{"Group_Ka_PageFriends", "Group_El_PageFriends"};
inline constexpr OfNation SkillTree{"Group_Ka_SkillTree", "Group_El_SkillTree"},
    CmdList{"Group_Ka_CmdList", "Group_El_CmdList"};
inline constexpr OfNation Chat{"Group_Ka_Chat", "Group_El_Chat"}, MsgOutput{"Group_Ka_MsgOutput", "Group_El_MsgOutput"};
inline constexpr OfNation MessageBox{"Group_Ka_MessageBox", "Group_El_MessageBox"};
// The constant's name and the id differ here: Zever(1) is "Group_Ka_Genie". Search for the id, not
// the constant, when looking for the group in a layout.
inline constexpr OfNation Zever{"Group_Ka_Genie", "Group_El_Genie"}, GenieSub{"Group_Ka_GenieSub", "Group_El_GenieSub"};
inline constexpr OfNation MaintopNotice{"Group_Ka_MaintopNotice", "Group_El_MaintopNotice"};
inline constexpr OfNation PersonalTrade{"Group_Ka_PersonalTrade", "Group_El_PersonalTrade"};
inline constexpr OfNation PersonalTradeEdit{"Group_Ka_PersonalTradeEdit", "Group_El_PersonalTradeEdit"};
inline constexpr OfNation Transaction{"Group_Ka_Transaction", "Group_El_Transaction"};
inline constexpr OfNation Warehouse{"Group_Ka_Warehouse", "Group_El_Warehouse"}, Warp{"Group_Ka_Warp", "Group_El_Warp"};
inline constexpr OfNation Party{"Group_Ka_Party", "Group_El_Party"},
    PartyBoard{"Group_Ka_PartyBoard", "Group_El_PartyBoard"};

// Shared by both.
inline constexpr std::string_view Dead = "Group_Co_Dead", NationChange = "Group_Co_NationChange",
                                  NameChange = "Group_Co_NameChange", ClassChange = "Group_Co_ClassChange";
// Plain ids, used without a nation in parentheses, unlike the entries above.
inline constexpr std::string_view TradeMessage = "Group_Co_TradeMessage", TradeInventory = "Group_Co_TradeInventory",
                                  TradeItemDisplay = "Group_Co_TradeItemDisplay", TradePrice = "Group_Co_TradePrice";
inline constexpr std::string_view ChatNew = "Group_Co_ChatNew", WhisperOpen = "Group_Co_WhisperOpen",
                                  WhisperClose = "Group_Co_WhisperClose", PmArea = "Group_Co_PMArea";
inline constexpr std::string_view NpcMenu = "Group_Co_NpcMenu", QuestNpcMenu = "Group_Co_QuestNpcMenu",
                                  QuestNpcTalk = "Group_Co_QuestNpcTalk", QuestMenu = "Group_Co_QuestMenu",
                                  QuestTalk = "Group_Co_QuestTalk", NpcTrading = "Group_Co_NpcTrading",
                                  Inn = "Group_Co_Inn", BankUi = "Group_Co_BankUI";
inline constexpr std::string_view ItemUpgrade = "Group_Co_ItemUpgrade", UpgradeSelect = "Group_Co_UpgradeSelect",
                                  RingUpgrade = "Group_Co_RingUpgrade", MagicAnvilNpc = "Group_Co_MagicAnvilNpc",
                                  MagicAnvilTaki = "Group_Co_MagicAnvilTaki", PieceChange = "Group_Co_PieceChange";
// The prefixes vary in this list ("Group_Co_", "Group_", "Group_Mobile_"), so an id can't be put
// together from the constant's name.
inline constexpr std::string_view MoveController = "Group_Co_MoveController", Controls = "Group_Co_Controls",
                                  CameraControls = "Group_Co_CameraControls", MiniMap = "Group_MiniMap",
                                  MobileInventory = "Group_Mobile_Inventory", MobileSkill = "Group_Mobile_Skill";
// WarpQelmExport stands for "Group_Co_TeleportGate"; it is the string that has to match the
// layout, so the constant can be renamed freely but the string can't.
inline constexpr std::string_view PartyAccess = "Group_Co_PartyAccess", CreateClanName = "Group_Co_CreatClan",
                                  WarpQelmExport = "Group_Co_TeleportGate";

}  // namespace QelUiGroups
