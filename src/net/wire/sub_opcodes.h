// Many kinds of messages begin their body with a second code, some with a third. They are as wide as they travel:
//   Send(Opcode::PartyOrForce, QelPartyOpcode::Delete);
#pragma once

// ---- Fights and the own character

namespace QelMagicOpcode {
// Counting starts at 0, so Casting is 1, Effecting 3 and PatternInfo 15. A name put in the middle
// would shift each one after it and change what goes over the wire.
enum : uint8_t {
  None,
  Casting,
  Flying,
  Effecting,
  Fail,
  Type4BuffType,
  Cancel,
  CancelTransformation,
  Type4Extend,
  TransformationList,
  FailTransformation,
  TargetInfo,
  EffectingRegion,
  DurationChange,
  ReCastTimeChange,
  PatternInfo
};
}
namespace QelSkillFailMsg {  // the fourth data word of a Fail
// Signed and 32 bits wide because the values are negative and fill a whole data word, unlike the
// one-byte codes around it.
enum : int32_t { None = -1, Casting = -100, KillFlying = -101, EndCombo = -102, NoEffect = -103, AttackZero = -104 };
}
namespace QelRegeneType {
enum : uint8_t { Town = 1, LifeStone };
}
namespace QelClassChangeOpcode {
// Runs without a gap from Req = 1 to SoulPointInfo = 16.
enum : uint8_t {
  Req = 1,
  Result,
  AllPointChange,
  AllSkillPtChange,
  ChangeMoneyReq,
  PromoteNovice,
  RebStatChange,
  RebStatReset,
  ChangeUserSymbol,
  ChangeAuthority,
  PointChange,
  SkillPointChange,
  SoulPointSet,
  SoulPointChange,
  SoulPointReset,
  SoulPointInfo
};
}
namespace QelClassChangeResult {
// Failure is 0, so a result byte left at zero reads as a failure.
enum : uint8_t { Failure, Success, NotYet, Already, ItemInSlot };
}
namespace QelChallengeOpcode {
// Three blocks of five in the same order, so the same step lies 5 apart: PvpReject is 4,
// ClanReject 9, PartyReject 14. The errors follow as 16 to 18.
enum : uint8_t {
  PvpRequest = 1,
  PvpCancel,
  PvpAccept,
  PvpReject,
  PvpRequestSent,
  ClanRequest,
  ClanCancel,
  ClanAccept,
  ClanReject,
  ClanRequestSent,
  PartyRequest,
  PartyCancel,
  PartyAccept,
  PartyReject,
  PartyRequestSent,
  GenericError,
  ZoneError,
  ClanError
};
}
namespace QelPremiumOpcode {
// 3 is left out: Clan is 2 and SwitchPremium 4.
enum : uint8_t { None, Normal, Clan, SwitchPremium = 4 };
}

// The automatic hunt: the first code, then one of the two others.
namespace QelGenieOpcode {
enum : uint8_t { InfoRequest = 1, UpdateRequest };
// Values overlap between the three enums: 1 is InfoRequest, UseSpirit or Move, depending on which
// byte is read. The names share one namespace, so none may occur twice.
enum Info : uint8_t {
  UseSpirit = 1,
  LoadOptions,
  SaveOptions,
  Start,
  Stop,
  RemainingTime,
  Activated,
  Training,
  Notice = 25
};
enum Update : uint8_t { Move = 1, Rotate, MainAttack, Magic };
}  // namespace QelGenieOpcode

// ---- Talk, friends and trade

namespace QelChatTargetOpcode {
enum : uint8_t { Whisper = 1, Block };
}
namespace QelFriendOpcode {
enum : uint8_t { Request = 1, Report, Add, Remove, LoginNotice, AddRequest, AddRequestAnswer };
}
namespace QelExchangeOpcode {
// Add and Decide each have an Other twin one higher: Add is 3 and OtherAdd 4, Decide 5 and
// OtherDecide 6.
enum : uint8_t { Req = 1, Agree, Add, OtherAdd, Decide, OtherDecide, Done, Cancel };
}

// ---- Party and clan

namespace QelPartyOpcode {
// Counts to SymbolChange = 13, then jumps to 28, which makes Alert 32.
enum : uint8_t {
  Create = 1,
  Permit,
  Insert,
  Remove,
  Delete,
  HpChange,
  LevelChange,
  ClassChange,
  StatusChange,
  Register,
  Report,
  List,
  SymbolChange,
  Promote = 28,
  AllStatusChange,
  CommandPromote,
  Damage,
  Alert
};
}
namespace QelPartyBbsOpcode {
// A numbering of its own: Register is 1 here but 10 in QelPartyOpcode, and Delete is 2 here but 5
// there.
enum : uint8_t { TypeSeeking, Register, Delete, Needed, Wanted, PartyChange, PartyDelete, List = 11 };
constexpr int PageSize = 22, ClassicMaxLine = 23;
}  // namespace QelPartyBbsOpcode
namespace QelTovriksOpcode {
// The numbering has gaps, and each explicit value restarts the count after one. JoinReq is 17
// before CurrentUser = 22, and RacePointChange ends at 99. A new code needs its explicit number
// unless it directly follows its neighbour.
enum : uint8_t {
  Create = 1,
  Join,
  Withdraw,
  Remove,
  Destroy,
  Admit,
  Reject,
  MemberPunish,
  Chief,
  ViceChief,
  Officer,
  GradeChangeAll,
  MemberReq,
  Online,
  Stash,
  DutyChange,
  JoinReq,
  CurrentUser = 22,
  MarkVersionReq = 25,
  MarkRegister,
  CapeNpc,
  AllianceCreate,
  AllianceReq,
  AllianceInsert,
  AllianceRemove,
  AlliancePunish,
  AlliancePunish2,
  AllianceList,
  MarkReq,
  Update,
  MarkRegionReq,
  OnLogin = 39,
  OnLogout,
  ListReq,
  ListAllReq = 46,
  UpdateGrade = 48,
  DestroyAll = 51,
  NameChange,
  NameChangeReq,
  UpdateCape = 56,
  PointsRequest = 59,
  PointMethod,
  PointDonate,
  HandoverAssistantList,
  HandoverRequest,
  PointsList,
  Top10,
  Handover = 79,
  UpdateClanNotice,
  ClanPremTime,
  UpdateMessage = 88,
  WarBoardRequest = 96,
  BankOpenReq,
  NationChange,
  RacePointChange
};
}

// ---- Market stalls and the cash shop

namespace QelMerchantOpcode {
// Three ranges: selling from 0x01 to 0x0B, buying from 0x21 to 0x29, searching from 0x30 to 0x33.
enum : uint8_t {
  Open = 0x01,
  Close,
  ItemAdd,
  ItemCancel,
  ItemList,
  ItemBuy,
  Insert,
  TradeCancel,
  ItemPurchased,
  RegionItemUpdate,
  OpenCancel,
  BuyOpen = 0x21,
  BuyInsert,
  BuyList,
  BuyBuy,
  BuyingItemSold,
  BuyingItemBrought,
  BuyClose,
  BuyingInsertRegion,
  BuyingRegionItemUpdate,
  SearchStore = 0x30,
  List,
  ListPrices,
  Restore
};
}
namespace QelMerchantSearchOpcode {
// 3 is left out, so Move is 5 and Sell 8.
enum : uint8_t { Open = 1, List, Reload = 4, Move, PrivateMessage, Buy, Sell };
}
namespace QelStoreOpcode {
enum : uint8_t {
  Open = 1,
  List,
  Buy,
  RefundList,
  Refund,
  BalanceList,
  BalanceExchange,
  CrossExchange,
  WheelOfFun,
  PromotionCheck,
  BuyBasket,
  UseEsn,
  ItemExchangeList,
  ItemExchange
};
}
