// What the client makes of the messages about the world, fights, items and the automatic hunt.
#include "data/game_tables.h"
#include "net/game_client/game_fixture.h"
#include "net/records/genie_wire.h"
#include "net/records/item_change_records.h"
#include "net/records/item_upgrade_packet.h"
#include "net/records/loot_records.h"
#include "net/records/my_info_packet.h"
#include "net/records/npc_info_packet.h"
#include "net/records/npc_trade_records.h"
#include "net/records/target_hp_packet.h"
#include "net/records/vip_warehouse_packet.h"
#include "net/records/warehouse_packet.h"
#include "net/records/zone_records.h"
#include "ui/core/model/channel_state.h"
#include "ui/screens/trade/model/shop_catalog.h"
#include "world/units/model/player_state.h"
#include "world/units/model/user_status_state.h"
#include "world/units/model/zone_ability_state.h"

namespace {

// The own character has the id 5, and 7 is somebody else.
struct Playing : Noting {
  QelPlayerState& player = QelPlayerState::Current();
  const GameTables noTables;
  Playing() {
    player.SocketId = 5;
    player.TovrikCash = 30;
    player.TlBalance = 40;
    tokens.push_back(player.Changed.Listen([this] { heard += "changed "; }));
  }
  ~Playing() {
    tokens.clear();
    player.SocketId = QelSocketId::None;
    player.Inventory = {};
    player.TovrikCash = player.TlBalance = player.Gold = 0;
  }
};

const std::string kPlace = " 0000803f 00000040 00004040 ";  // 1, 2, 3

std::string Item(std::string_view id) { return std::string(id) + Zeros(QelItemData::FixedSize - 4); }

}  // namespace

TEST_CASE_FIXTURE(Playing, "the world around") {
  Note("move", events.OnUserMove);
  Note("rotate", events.OnUserRotate);
  Note("state", events.OnUserStateChange);
  Note("seeks", events.OnRecruitPartyState);
  Note("npc", events.OnNpcMove, [](const QelNpcMovePacket& m) { return m.Speed; });
  Note("object", events.OnObjectEvent);
  Note("places", events.OnWarpList);
  Note("refused", events.OnWarpListResult);
  Note("warp", events.OnWarp);
  Note("zone", events.OnZoneChangeTeleport, [](const QelZoneChangeTeleportPacket& to) { return to.ZoneId; });
  Note("loaded", events.OnZoneChangeLoaded);
  Note("channels", events.OnChannelInfo);
  Note("channel", events.OnChannelChange);
  Note("weather", events.OnWeather);
  Note("time", events.OnServerTime);
  client.PeriodicEnabled = true;
  CheckAll({
      {Opcode::Move, "0700" + kPlace + "00008040", "move(7 1 2 3 0 -) "},
      {Opcode::Move, "0700" + kPlace + "00008040 03 00", "move(7 1 2 3 4 false) "},
      {Opcode::Move, "0500" + kPlace + "00008040 03 00", ""},
      {Opcode::Rotate, "0700 db0f4940", "rotate(7 180) "},
      {Opcode::Rotate, "0500 db0f4940", ""},
      {Opcode::StateChange, "0700 04 09000000", "state(7 4 9) "},
      {Opcode::StateChange, "0500 01 02000000", ""},
      {Opcode::StateChange, "0500 02 03000000", "seeks(5 3) state(5 2 3) "},
      {Opcode::UserLookChange, "0700 04 01000000 e8030000", ""},
      {Opcode::Helmet, "01 00 0500", "", [&] { return player.HideHelmet && !player.HideMinerva; }},
      {Opcode::Helmet, "00 01 0700", "", [&] { return player.HideHelmet; }},
      {Opcode::Helmet, "00 00 0500", "", [&] { return !player.HideHelmet; }},
      {Opcode::Effect, "0700 01000000", ""},
      {Opcode::Pet, "01 05 08", ""},
      {Opcode::Pet, "01 05 01 0000 00000000 0200 426f" + Zeros(54 + 3 * 41) + Item("a0bdb929"), "changed "},
      {Opcode::NpcMove, "0700" + kPlace + "00008040 01", "npc(4) "},
      {Opcode::ObjectEvent, "05 00", "'You cannot use this gate right now.' object(5 0 -1) "},
      {Opcode::ObjectEvent, "01 00 0700 01", "'You cannot use this object right now.' object(1 0 7) "},
      {Opcode::ObjectEvent, "08 00 0700", "object(8 0 7) "},
      {Opcode::ObjectEvent, "0a 01 0700 1e00", "object(10 1 7) "},
      {Opcode::ObjectEvent, "0b 01 0700 01000000", "object(11 1 7) "},
      {Opcode::WarpList, "01 0900 01000000 02000000", "places(2 of them) "},
      {Opcode::WarpList, "02 02 1e", "refused(2 30) "},
      {Opcode::Warp, kPlace, "warp(1 3) "},
      {Opcode::ZoneChange, "03 15 02000000" + kPlace + "01", "zone(21) ", [&] { return !client.PeriodicEnabled; }},
      {Opcode::ZoneChange, "02", "loaded() ", [&] { return client.PeriodicEnabled; }},
      {Opcode::ZoneChange, "04 00", "'Channel change failed.' "},
      {Opcode::ZoneChange, "04 01 04 03000000", "channels(4 3) channel(3) "},
      {Opcode::ZoneChange, "04 02", "'You cannot change channel during Lunar War.' "},
      {Opcode::ZoneChange, "04 03 1e", "'You need level 30 to enter this channel.' "},
      {Opcode::ZoneChange, "04 04", "'You do not qualify for this channel.' "},
      {Opcode::ZoneChange, "04 05 0a000000 0b000000", "'You cannot enter with 10 national points / 11 monthly.' "},
      {Opcode::ZoneChange, "04 06 1e000000", "'You can change channel again in 30 seconds.' "},
      {Opcode::ZoneChange, "04 07 15 02", "'You cannot enter zone 21: only 2 characters are allowed per IP address.' "},
      {Opcode::ZoneChange, "04 09", ""},
      {Opcode::ZoneAbility, "01 01 02 00 00 0600 04", "",
       [] {
         const auto& zone = QelZoneAbilityState::Current;
         return zone.TradeOtherNation && !zone.TalkOtherNation && zone.ZoneType == 2 && zone.Tariff == 6 && QelChannelState::Count == 4;
       }},
      {Opcode::ZoneAbility, "02 02 01", "", [] { return QelUserStatusState::Has(QelUserStatusState::Poison); }},
      {Opcode::Time, "e807 01 02 03 04 05", "time(2024 1 2 3 4 5) "},
      {Opcode::Weather, "01 3200", "weather(1 50) "},
  });
  QelZoneAbilityState::Current = {};
  QelUserStatusState::Reset();
}

TEST_CASE_FIXTURE(Playing, "the own character and its fights") {
  Note("info", events.OnMyInfo, [](const QelMyInfoPacket& info) { return info.Name; });
  Note("attack", events.OnAttack, [](const QelAttackPacket& attack) { return attack.TargetId; });
  Note("dead", events.OnDead);
  Note("regene", events.OnRegene, [](const QelRegenePacket& to) { return to.Z; });
  Note("hp", events.OnHpChange, [](const QelHpMpChangePacket& hp) { return hp.Current; });
  Note("mp", events.OnMpChange, [](const QelHpMpChangePacket& mp) { return mp.Current; });
  Note("exp", events.OnExpChange, [](const QelExpChangePacket& exp) { return exp.Exp; });
  Note("level", events.OnLevelChange, [](const QelLevelChangePacket& level) { return level.Level; });
  Note("loyalty", events.OnLoyaltyChange, [](const QelLoyaltyChangePacket& loyalty) { return loyalty.Loyalty; });
  Note("targetHp", events.OnTargetHp, [](const QelTargetHpPacket& hp) { return hp.Hp; });
  Note("leaderTarget", events.OnPartyLeaderTarget);
  Note("flags", events.OnTargetFlags);
  Note("users", events.OnConcurrentUsers);
  Note("stats", events.OnAllPointChange, [](const QelAllPointChangePacket& answer) { return answer.Cha; });
  Note("skills", events.OnAllSkillPtChange);
  Note("class", events.OnClassChange);
  Note("price", events.OnClassChangePrice);
  Note("symbols", events.OnUserSymbolChange);
  Note("point", events.OnPointChange, [](const QelPointChangePacket& answer) { return answer.NewStat; });
  Note("skill", events.OnSkillPtChange, [](const QelSkillPtChangePacket& answer) { return answer.Value; });
  Note("premium", events.OnPremiumInfo);
  Note("challenge", events.OnChallenge);
  Note("sp", events.OnSpChange);
  Note("notice", events.OnNoticeLines);
  const std::string bo = "0200 426f";
  CheckAll({
      {Opcode::MyInfo, Written(QelMyInfoPacket{.Name = "Ada"}), "info(Ada) "},
      {Opcode::Attack, "01 01 0500 0700 00 01", "attack(7) "},
      {Opcode::Dead, "0700", "dead(7) "},
      {Opcode::Regene, kPlace, "regene(3) "},
      {Opcode::HpChange, "64000000 32000000 " + bo + " 01000000", "hp(50) "},
      {Opcode::MspChange, "64000000 32000000", "mp(50) "},
      {Opcode::ExpChange, "01 0a00000000000000", "exp(10) "},
      {Opcode::LevelChange, "01 0700 3d", "level(61) "},
      {Opcode::LoyaltyChange, "01 05000000 00000000 00000000 00000000", "loyalty(5) "},
      {Opcode::TargetHp, "01 0700 00 64000000 32000000 00000000 01 00000000 01 00 00 0102030405", "targetHp(50) "},
      {Opcode::TargetHp, "02 0700", "leaderTarget(7) ", [&] { return client.PartyLeaderTargetSid == 7; }},
      {Opcode::TargetHp, "03 01000000 0700 01", "flags(1 of them) "},
      {Opcode::ConcurrentUserCount, "0a00", "users(10) ", [&] { return client.ConcurrentUsers == 10; }},

      {Opcode::Magic, "01 01000000 0700 0500" + Zeros(36), ""},
      {Opcode::Magic, "03 01000000 0700 0500", ""},
      {Opcode::Magic, "04 01000000 0500 0500" + Zeros(12) + "409c0000", ""},
      {Opcode::Magic, "06 01000000 05000000", ""},
      {Opcode::Magic, "07", ""},
      {Opcode::Magic, "09 01000000", ""},
      {Opcode::Magic, "0c 01000000 ffffffff 0500 0700", ""},
      {Opcode::Magic, "0d 01000000 1e000000", ""},
      {Opcode::Magic, "0f 01000000 01 02 000000000000f03f", ""},

      {Opcode::ClassChange, "", "class(0 0) "},
      {Opcode::ClassChange, "02 01", "class(2 1) "},
      {Opcode::ClassChange, "03 01 05000000 0100 0200 0300 0400 0500 0600", "stats(5) class(3 1) "},
      {Opcode::ClassChange, "04 01 05000000 09 01 02 03 04 05 06 07 08", "skills(1 5 9) class(4 1) ",
       [&] { return player.Skills[8] == 8; }},
      {Opcode::ClassChange, "05 01 05000000", "price(1 5) "},
      {Opcode::ClassChange, "06 0500 00 0900", "class(6 9) "},
      {Opcode::ClassChange, "06 0700 00 0900", ""},
      {Opcode::ClassChange, "06 ffff 00 0900", "class(6 9) "},
      {Opcode::ClassChange, "09 0700 feff", "changed symbols(7 -2) ", [&] { return player.PersonalSymbol == -2; }},
      {Opcode::ClassChange, "0a 0500 02", "changed ", [&] { return player.Authority == QelAuthorityType::Mute; }},
      {Opcode::ClassChange, "0b 01 01 00 4100", "point(65) "},
      {Opcode::ClassChange, "0c 01 03 08 07", "skill(7) "},
      {Opcode::AuthorityChange, "01 0500 02", "changed ", [&] { return player.Fame == 2; }},
      {Opcode::AuthorityChange, "01 0700 01", "", [&] { return player.Fame == 2; }},
      {Opcode::Premium, "01 02 03 ffff 05 0a00 c8", "changed premium() ",
       [&] { return player.Premiums.size() == 2 && player.PremiumTime == 32767 && player.PremiumInUse == 0; }},

      {Opcode::Challenge, "01 " + bo, "'Bo has challenged you to a duel.' challenge(1 Bo) "},
      {Opcode::Challenge, "11", "'You cannot challenge in this zone.' challenge(17 ) "},
      {Opcode::Challenge, "06 " + bo, "challenge(6 Bo) "},
      {Opcode::Pvp, "01 0700 0000 " + bo + "00000000", "changed 'Your rival is Bo.' ", [&] { return player.RivalSocket == 7; }, 4},
      {Opcode::Pvp, "01 0700 0900 0000 0200 4b4c 0000", "changed 'A rival has been assigned.' ",
       [&] { return player.RivalClanName == "KL"; }},
      {Opcode::Pvp, "02", "changed 'Your rivalry has ended.' ", [&] { return player.RivalSocket == -1 && player.RivalClanName.empty(); }},
      {Opcode::Pvp, "05 05 01", "changed 'Anger gauge is full.' ", [&] { return player.AngerGauge == 5; }},
      {Opcode::Pvp, "06", "'Anger gauge reset.' changed ", [&] { return player.AngerGauge == 0 && !player.AngerFull; }},
      {Opcode::SpChange, "02 01 05000000", "'Absorbed damage: 5' "},
      {Opcode::SpChange, "01 00 05000000 06000000", "sp(5 6) "},
      {Opcode::KillAssistSystem, "01 01 0000 0000 00 0300", "'Someone — 3 kills.' "},
      {Opcode::KillAssistSystem, "01 02 0000 " + bo + "00 0300", "'Bo — 3 kills.' notice(1 of them) "},
      {Opcode::KillAssistSystem, "02 03 0200", "'Perfect assist (2).' "},
      {Opcode::KillAssistSystem, "02 ff 0200", "'Assist assist (2).' "},
  });
}

TEST_CASE_FIXTURE(Playing, "items, shops and storage") {
  Note("moved", events.OnItemMoveResult);
  Note("stats", events.OnItemMoveStats, [](const QelItemMoveResult& stats) { return stats.AttackInt; });
  Note("slot", events.OnItemCountChange, [](const QelItemCountChangeEntry& entry) { return entry.Item.ItemId; });
  Note("worn", events.OnDurabilityChange);
  Note("destroyed", events.OnItemDestroyResult);
  Note("repaired", events.OnItemRepair);
  Note("gold", events.OnGoldChange);
  Note("cash", events.OnCashChange);
  Note("weight", events.OnWeightChange);
  Note("drop", events.OnItemDrop, [](const QelItemDropPacket& drop) { return drop.BundleId; });
  Note("bundle", events.OnBundleOpen, [](const QelBundleOpenPacket& bundle) { return bundle.VisibleCount(); });
  Note("get", events.OnItemGet, [](const QelItemGetPacket& got) { return got.Result; });
  Note("shop", events.OnTradeNpc, [](const QelTradeNpcPacket& shop) { return shop.Items.size(); });
  Note("trade", events.OnItemTradeResult, [](const QelItemTradeResultPacket& trade) { return trade.ErrorCode; });
  Note("warehouse", events.OnWarehouse, [](const QelWarehousePacket& warehouse) { return warehouse.Opcode; });
  Note("vip", events.OnVipWarehouse, [](const QelVipWarehousePacket& vip) { return vip.Opcode; });
  Note("upgrade", events.OnItemUpgrade, [](const QelItemUpgradePacket& upgrade) { return upgrade.SubOpcode; });
  Note("password", events.OnSecondPassword);
  player.Inventory[27].ItemId = 9;
  QelItemMoveResult stats{.Op = 1, .Result = 1, .HasStats = true, .AttackInt = 6};
  QelTradeNpcPacket shop;
  shop.Items = {{0, 3, 11, 100}};
  const std::string twoSlots = "01 03 0b000000 02000000 01 e8030000 0000 00000000 00000000" + Zeros(10) + "00" + Zeros(8) +  // item 11
                               "01 1b 00000000" + "01 04 00000000" + Zeros(15);  // slot 27 is empty now, slot 4 was
  CheckAll({
      {Opcode::ItemMove, Written(stats), "moved(1) stats(6) "},
      {Opcode::ItemMove, "01 00", "moved(0) "},
      {Opcode::ItemMove, "", "moved(0) "},
      {Opcode::ItemCountChange, "05" + twoSlots, "slot(11) slot(0) "},
      {Opcode::ItemMove, "02 00", "", [&] { return player.Inventory[27].ItemId == 9; }},
      {Opcode::ItemMove, "02 01" + Item("0b000000"), "changed ",
       [&] { return player.Inventory[0].ItemId == 11 && player.Inventory[27].IsEmpty(); }},
      {Opcode::DurabilityChange, "06 e8030000", "worn(6 1000) "},
      {Opcode::ItemDestroy, "01", "destroyed(1) "},
      {Opcode::ItemRepairRequest, "01 64000000", "changed repaired(true 100) 'Repair success' ", [&] { return player.Gold == 100; }},
      {Opcode::ItemRepairRequest, "00", "repaired(false 0) 'Repair failed' ", [&] { return player.Gold == 100; }},
      {Opcode::GoldChange, "02 00 05000000 f4010000", "gold(500) "},
      {Opcode::GoldChange, "02 01 05000000 f4010000", "cash(30 500) "},
      {Opcode::GoldChange, "02 02 05000000 f4010000", "cash(500 40) "},
      {Opcode::ItemWeightChange, "64000000", "weight(100) "},
      {Opcode::ItemBundleDrop, "01 0700 09000000 00 0000803f", "drop(9) "},
      {Opcode::ItemBundleDrop, "02 00", "bundle(0) ", [] { return true; }, 1},  // read in three ways, each from the start
      {Opcode::ItemBundleDrop, "03 00", "get(0) "},
      {Opcode::ItemTradeStart, Written(shop), "shop(1) ", [] { return QelShopCatalog::TryGetServerBuyPrice(11) == 100; }},
      {Opcode::NpcTrade, "00 03", "trade(3) "},
      {Opcode::Warehouse, "10", "warehouse(16) "},
      {Opcode::VipStorage, Written(QelVipWarehousePacket{.Opcode = 9, .Result = 1}), "vip(9) "},
      {Opcode::ItemUpgrade, "01 0700", "upgrade(1) "},
      {Opcode::ItemSeal, "05 00 01", "password(1) "},
      {Opcode::ItemSeal, "04 00 01", "", [] { return true; }, 2},
  });
}

TEST_CASE_FIXTURE(Playing, "the automatic hunt") {
  Note("time", events.OnGenieTime);
  Note("status", events.OnGenieStatus);
  Note("options", events.OnGenieOptions, [](const QelGenieWire& options) { return options.AttackRange; });
  QelGenieWire options;
  options.AttackRange = 9;
  CheckAll({
      {Opcode::Zever, "01 06 0000", "time(0) "},
      {Opcode::Zever, "01 04 0c00", "time(12) status(true 12) "},
      {Opcode::Zever, "01 07 0500 00", "status(false 12) "},  // stopped, with all its hours
      {Opcode::Zever, "01 07 0700 01", ""},
      {Opcode::Zever, "01 05 0b00", "time(11) status(false 11) "},
      {Opcode::Zever, "01 02" + Written(options), "options(9) "},
  });
  QelGameClient::ServerGenieActive = true;
  CheckAll({{Opcode::Zever, "01 06", "time(0) status(false 0) "}});
  QelGameClient::ServerGenieActive = false;
}
