// What the game server's messages are about: their first byte. The list is written once, for the enum and for the names
// in the log. Only what names one of them includes this; a header declares `enum class Opcode : uint8_t;`.
#pragma once

// clang-format off
#define QEL_GAME_OPCODES(ROW) \
  ROW(0x01, GameServerLogin)          ROW(0x02, NewCharacter)             ROW(0x03, DeleteCharacter)           \
  ROW(0x04, CharacterSelect)          ROW(0x05, NationSelect)             ROW(0x06, Move)                      \
  ROW(0x07, UserInOut)                ROW(0x08, Attack)                   ROW(0x09, Rotate)                    \
  ROW(0x0A, NpcInOut)                 ROW(0x0B, NpcMove)                  ROW(0x0C, AllCharacterInfoRequest)   \
  ROW(0x0D, GameStart)                ROW(0x0E, MyInfo)                   ROW(0x10, Chat)                      \
  ROW(0x11, Dead)                     ROW(0x12, Regene)                   ROW(0x13, Time)                      \
  ROW(0x14, Weather)                  ROW(0x15, UpdateRegionUpc)          ROW(0x16, RequestUserIn)             \
  ROW(0x17, HpChange)                 ROW(0x18, MspChange)                ROW(0x19, ChatRoom)                  \
  ROW(0x1A, ExpChange)                ROW(0x1B, LevelChange)              ROW(0x1C, UpdateRegionNpc)           \
  ROW(0x1D, RequestNpcIn)             ROW(0x1E, Warp)                     ROW(0x1F, ItemMove)                  \
  ROW(0x20, NpcEvent)                 ROW(0x21, NpcTrade)                 ROW(0x22, TargetHp)                  \
  ROW(0x23, ItemBundleDrop)           ROW(0x25, ItemTradeStart)           ROW(0x27, ZoneChange)                \
  ROW(0x29, StateChange)              ROW(0x2A, LoyaltyChange)            ROW(0x2B, VersionCheck)              \
  ROW(0x2D, UserLookChange)           ROW(0x2E, Notice)                   ROW(0x2F, PartyOrForce)              \
  ROW(0x30, PerTrade)                 ROW(0x31, Magic)                    ROW(0x33, ObjectEvent)               \
  ROW(0x34, ClassChange)              ROW(0x35, ChatSelectTarget)         ROW(0x36, ConcurrentUserCount)       \
  ROW(0x37, RequestGameSave)          ROW(0x38, DurabilityChange)         ROW(0x39, TimeNotify)                \
  ROW(0x3B, ItemRepairRequest)        ROW(0x3C, Tovriks)                  ROW(0x3D, ItemCountChange)           \
  ROW(0x3E, TovriksListBasic)         ROW(0x3F, ItemDestroy)              ROW(0x40, Administrator)             \
  ROW(0x42, CompressedPacket)         ROW(0x43, ServerCheck)              ROW(0x44, ContinousPacket)           \
  ROW(0x45, Warehouse)                ROW(0x46, ServerChange)             ROW(0x47, ReportDebugString)         \
  ROW(0x48, Home)                     ROW(0x49, FriendInfo)               ROW(0x4A, GoldChange)                \
  ROW(0x4B, WarpList)                 ROW(0x4C, Jackpot)                  ROW(0x4F, PartyBbs)                  \
  ROW(0x53, MapEvent)                 ROW(0x54, ItemWeightChange)         ROW(0x55, QuestSelect)               \
  ROW(0x57, BattleEvent)              ROW(0x58, AuthorityChange)          ROW(0x59, EditBox)                   \
  ROW(0x5A, Santa)                    ROW(0x5B, ItemUpgrade)              ROW(0x5C, ItemSeal)                  \
  ROW(0x5E, ZoneAbility)              ROW(0x5F, Event)                    ROW(0x61, RoomPacketProcess)         \
  ROW(0x62, Room)                     ROW(0x63, ClanArena)                ROW(0x64, Quest)                     \
  ROW(0x66, Kiss)                     ROW(0x67, MarketPlace)              ROW(0x68, Merchant)                  \
  ROW(0x6A, Letter)                   ROW(0x6B, ServerIndex)              ROW(0x6C, Effect)                    \
  ROW(0x6D, Siege)                    ROW(0x6E, NameChange)               ROW(0x70, Cape)                      \
  ROW(0x71, Premium)                  ROW(0x73, Rental)                   ROW(0x75, Challenge)                 \
  ROW(0x76, Pet)                      ROW(0x77, China)                    ROW(0x78, King)                      \
  ROW(0x79, SkillHotkey)              ROW(0x7B, Radozoz)                  ROW(0x7D, LogosShout)                \
  ROW(0x7F, KillSwitch)               ROW(0x80, Rank)                     ROW(0x82, NationTransfer)            \
  ROW(0x83, Terrain)                  ROW(0x84, MovingTower)              ROW(0x85, Monument)                  \
  ROW(0x86, Mining)                   ROW(0x87, Helmet)                   ROW(0x88, Pvp)                       \
  ROW(0x89, ChangeHair)               ROW(0x8B, VipStorage)               ROW(0x8C, JobChange)                 \
  ROW(0x8D, GenderChange)             ROW(0x8F, Voridi)                   ROW(0x90, DeathList)                 \
  ROW(0x91, ClanPointsBattle)         ROW(0x92, UtcEvent)                 ROW(0x93, Gamble)                    \
  ROW(0x94, CollectionRace)           ROW(0x95, Poll)                     ROW(0x97, Zever)                     \
  ROW(0x98, RegionUser)               ROW(0x99, Achieve)                  ROW(0x9A, ExpSeal)                   \
  ROW(0x9B, SpChange)                 ROW(0x9F, ConnectionSequence)       ROW(0xA0, WebPage)                   \
  ROW(0xA1, ClientData)               ROW(0xA2, Store)                    ROW(0xA3, UserInfo)                  \
  ROW(0xA4, JobEvent)                 ROW(0xB6, Vanguard)                 ROW(0xB8, DailyReward)               \
  ROW(0xC8, KillAssistSystem)         ROW(0xDE, CharacterBonus)           ROW(0xDF, Logout)                    \
  ROW(0xF1, PatchServer)              ROW(0xF2, LoginServer)              ROW(0xFA, Zarn)                      \
  ROW(0xFB, ZarnCryptionComputer)     ROW(0xFC, ZarnCryptionMobile)       ROW(0xFD, PingPong)                  \
  ROW(0xFE, Test)
// clang-format on

#define QEL_ENUM_ROW(code, name) name = code,
// Each row becomes `name = code`, so these values are the very bytes that lead a message. A new
// row needs a code that no other row has: the compiler accepts a second name for one code, and in
// the log the later row would win. A repeated name or a code above 0xFF doesn't compile. The list
// has gaps, such as 0x0F, and a byte cast to this type can hold one of them, so a switch must
// expect values without a name. The width has to match the headers that only declare the enum.
enum class Opcode : uint8_t { QEL_GAME_OPCODES(QEL_ENUM_ROW) };
#undef QEL_ENUM_ROW
