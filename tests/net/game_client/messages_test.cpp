// What the client makes of the messages about the world, fights, items, the automatic hunt, other players and NPCs.
#include "model/chat/channel_state.h"
#include "model/events/event_schedule_catalog.h"
#include "model/skills/skill_soul.h"
#include "model/social/friend_state.h"
#include "model/social/king_title_registry.h"
#include "model/social/tovriks_state.h"
#include "model/texts/zarn_tables.h"
#include "model/trade/exchange_state.h"
#include "model/trade/merchant_registry.h"
#include "model/trade/own_stall.h"
#include "model/trade/shop_catalog.h"
#include "model/units/player_state.h"
#include "model/units/user_status_state.h"
#include "model/units/zone_ability_state.h"
#include "net/records/chat_packet.h"
#include "net/records/clan_records.h"
#include "net/records/game_scope.h"
#include "net/records/genie_wire.h"
#include "net/records/ingress_state.h"
#include "net/records/item_change_records.h"
#include "net/records/item_upgrade_packet.h"
#include "net/records/letter_message.h"
#include "net/records/loot_records.h"
#include "net/records/magic_packet.h"
#include "net/records/merchant_records.h"
#include "net/records/my_info_packet.h"
#include "net/records/npc_info_packet.h"
#include "net/records/npc_trade_records.h"
#include "net/records/party_records.h"
#include "net/records/quest_packet.h"
#include "net/records/rank_records.h"
#include "net/records/select_msg_packet.h"
#include "net/records/target_hp_packet.h"
#include "net/records/vip_warehouse_packet.h"
#include "net/records/warehouse_packet.h"
#include "net/records/zone_records.h"
#include "net/wire/opcodes.h"
#include "support/game_fixture.h"
#include "support/game_tables.h"

namespace {

// Floats stand low byte first: 0000803f is 0x3F800000, which is 1.
const std::string kPlace = " 0000803f 00000040 00004040 ";  // 1, 2, 3

// The id must be four bytes of hex, low byte first; zeros then fill the record to its fixed size,
// so 0b000000 gives item 11 with nothing else set.
std::string Item(std::string_view id) { return std::string(id) + Zeros(QelItemData::FixedSize - 4); }

}  // namespace

// In these rows 5 (0500) is the player's own id and 7 (0700) somebody else's. Much depends on
// which of them a message names: the same move is told for 7 and passes in silence for 5.
TEST_CASE_FIXTURE(Playing, "the world around") {
  // The float 00008040 behind the place is 4. It's told just when the further bytes follow: the
  // short body gives 0 and no flag, shown as '-', the long one gives 4 and false.
  Note("move", events.OnUserMove);
  // The angle comes in radians and is told in degrees: db0f4940 is about 3.14159, hence 180.
  Note("rotate", events.OnUserRotate);
  // For id 5, kind 1 tells nothing, while kind 2 is told twice, first as OnRecruitPartyState and
  // then as the usual state change. Eight bytes behind the kind are accepted as well as four, and
  // the first four count.
  Note("state", events.OnUserStateChange);
  Note("seeks", events.OnRecruitPartyState);
  Note("npc", events.OnNpcMove, [](const QelNpcMovePacket& m) { return m.Speed; });
  Note("look", events.OnUserLook);
  // The body has the two flags first and the id last. For id 5 they go into the player state
  // without an event; for 7 they go to the listeners and leave the player's flags alone, so
  // HideHelmet, set in the row before, is still true.
  Note("helmet", events.OnUserHelmet);
  Note("effect", events.OnEffect);
  Note("collects", events.OnPetAutoLoot);
  // The item stands at the very end, behind the name, 54 more bytes and three times 41. a0bdb929
  // is 0x29B9BDA0, that is 700038560, which comes out right just if the parser steps over
  // precisely that much.
  Note("familiar", events.OnPetItem, [](const QelItemData& item) { return item.ItemId; });
  // A refusal of kind 5 or 1 also gives the player a line, one of kind 8 doesn't. A body that ends
  // before the id, as in 05 00, is told with -1.
  Note("object", events.OnObjectEvent);
  Note("places", events.OnWarpList);
  Note("refused", events.OnWarpListResult);
  // X and z are told without the height, and the client answers with a message of its own, shown
  // as sent(1e).
  Note("warp", events.OnWarp);
  // Leaving for another zone switches the periodic messages off, and the row with 02, when loading
  // is done, switches them on again. The two rows depend on this order.
  Note("zone", events.OnZoneChangeTeleport, [](const QelZoneChangeTeleportPacket& to) { return to.ZoneId; });
  Note("loaded", events.OnZoneChangeLoaded);
  // A successful change is told by two events. Other result codes become a line for the player
  // with the numbers filled in, such as 1e as level 30; code 9 has no line and passes in silence.
  Note("channels", events.OnChannelInfo);
  Note("channel", events.OnChannelChange);
  Note("weather", events.OnWeather);
  Note("time", events.OnServerTime);
  for (const auto& [name, event] : {std::pair("user", &events.OnUserInOut),
                                    {"users", &events.OnReqUserIn},
                                    {"userIds", &events.OnRegionChange},
                                    {"npc", &events.OnNpcInOut},
                                    {"npcs", &events.OnNpcReqIn},
                                    {"npcIds", &events.OnNpcRegion}})
    tokens.push_back(event->Listen([this, name = name](QelByteBuffer& body) {
      // Taking the remaining bytes out leaves the body empty, as CheckAll expects of a handled
      // message, and their number proves that the listener got everything behind the opcode: 02
      // 0700 gives 3.
      heard += fmt::format("{}({}) ", name, body.GetBytes(body.Remaining()).size());
    }));
  // Must be on beforehand, or the zone row that expects it off would pass without any effect.
  client.PeriodicEnabled = true;
  CheckAll({
      {Opcode::UserInOut, "02 0700", "user(3) "},
      {Opcode::RequestUserIn, "00000000", "users(4) "},
      {Opcode::UpdateRegionUpc, "01 01000000 0700", "userIds(7) "},
      {Opcode::NpcInOut, "02 0700", "npc(3) "},
      {Opcode::RequestNpcIn, "00000000", "npcs(4) "},
      {Opcode::UpdateRegionNpc, "02", "npcIds(1) "},
      {Opcode::Move, "0700" + kPlace + "00008040", "move(7 1 2 3 0 -) "},
      {Opcode::Move, "0700" + kPlace + "00008040 03 00" + Zeros(8), "move(7 1 2 3 4 false) "},
      {Opcode::Move, "0500" + kPlace + "00008040 03 00", ""},
      {Opcode::Rotate, "0700 db0f4940", "rotate(7 180) "},
      {Opcode::Rotate, "0500 db0f4940", ""},
      {Opcode::StateChange, "0700 04 09000000", "state(7 4 9) "},
      {Opcode::StateChange, "0700 03 01000000 00000000", "state(7 3 1) "},
      {Opcode::StateChange, "0500 01 02000000", ""},
      {Opcode::StateChange, "0500 02 03000000", "seeks(5 3) state(5 2 3) "},
      {Opcode::UserLookChange, "0700 04 01000000 e8030000", "look(7 4 1 1000) "},
      {Opcode::UserLookChange, "0500 04 01000000 e8030000", ""},
      {Opcode::Helmet, "01 00 0500", "", [&] { return player.HideHelmet && !player.HideMinerva; }},
      {Opcode::Helmet, "00 01 0700", "helmet(7 false true) ", [&] { return player.HideHelmet; }},
      {Opcode::Helmet, "00 00 0500", "", [&] { return !player.HideHelmet; }},
      {Opcode::Effect, "0700 01000000", "effect(7 1) "},
      {Opcode::Pet, "01 05 08", "collects(true) "},
      {Opcode::Pet, "01 05 03", "collects(false) "},
      {Opcode::Pet, "01 05 01 0000 00000000 0200 426f" + Zeros(54 + 3 * 41) + Item("a0bdb929"), "familiar(700038560) "},
      {Opcode::NpcMove, "0700" + kPlace + "00008040 01", "npc(4) "},
      {Opcode::ObjectEvent, "05 00", "'You cannot use this gate right now.' object(5 0 -1) "},
      {Opcode::ObjectEvent, "01 00 0700 01", "'You cannot use this object right now.' object(1 0 7) "},
      {Opcode::ObjectEvent, "08 00 0700", "object(8 0 7) "},
      {Opcode::ObjectEvent, "0a 01 0700 1e00", "object(10 1 7) "},
      {Opcode::ObjectEvent, "0b 01 0700 01000000", "object(11 1 7) "},
      {Opcode::WarpList, "01 0900 01000000 02000000", "places(2 of them) "},
      {Opcode::WarpList, "02 02 1e", "refused(2 30) "},
      {Opcode::Warp, kPlace, "warp(1 3) sent(1e) "},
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
         // Tariff is the 16-bit 0600, that is 6, and the 04 at the end goes to another store,
         // QelChannelState.
         const auto& zone = QelZoneAbilityState::Current;
         return zone.TradeOtherNation && !zone.TalkOtherNation && zone.ZoneType == 2 && zone.Tariff == 6 &&
                QelChannelState::Count == 4;
       }},
      {Opcode::ZoneAbility, "02 02 01", "", [] { return QelUserStatusState::Has(QelUserStatusState::Poison); }},
      {Opcode::Time, "e807 01 02 03 04 05", "time(2024 1 2 3 4 5) "},
      {Opcode::Weather, "01 3200", "weather(1 50) "},
  });
  // This state is static, and the rows left a tariff and poison in it that would carry over to
  // later cases.
  QelZoneAbilityState::Current = {};
  QelUserStatusState::Reset();
}

// Where a message about id 7 must leave the player alone, the row's last function looks at the
// value set by an earlier row once more, so the order of the rows matters.
TEST_CASE_FIXTURE(Playing, "the own character and its fights") {
  Note("info", events.OnMyInfo, [](const QelMyInfoPacket& info) { return info.Name; });
  Note("attack", events.OnAttack, [](const QelAttackPacket& attack) { return attack.TargetId; });
  Note("dead", events.OnDead);
  Note("regene", events.OnRegene, [](const QelRegenePacket& to) { return to.Z; });
  // 64000000, or 100, comes first; the current value is the second number, 32000000, or 50.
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
  // Nine skill bytes follow the number 5 and land in the player state by position: the last, 08,
  // is Skills[8].
  Note("skills", events.OnAllSkillPtChange);
  // An empty body is told as 0 0. Kind 6 names a character: 0500 and ffff, which is -1, count as
  // the player, while 0700 tells nothing.
  Note("class", events.OnClassChange);
  Note("price", events.OnClassChangePrice);
  Note("symbols", events.OnUserSymbolChange);
  Note("point", events.OnPointChange, [](const QelPointChangePacket& answer) { return answer.NewStat; });
  Note("skill", events.OnSkillPtChange, [](const QelSkillPtChangePacket& answer) { return answer.Value; });
  // For id 5 the new authority goes into the player state and no event follows; for 7 the event
  // fires and the player stays muted from the row before. Duty differs: there the event fires for
  // both, and just the change of Fame is kept to id 5.
  Note("authority", events.OnUserAuthority);
  Note("duty", events.OnUserDuty);
  Note("magic", events.OnMagic, [](const QelMagicPacket& magic) { return magic.Sub; });
  // 98ffffff is 0xFFFFFF98, or -104 as a signed number. A failure is told when the first id is
  // 0500 and dropped when it is 0700.
  Note("fail", events.OnMagicFail, [](const QelMagicPacket& magic) { return magic.FailCode(); });
  // No count precedes the targets: ids are read until the body ends, 0500 and 0700 here.
  Note("region", events.OnMagicRegion);
  Note("expired", events.OnBuffExpired);
  Note("cancelled", events.OnBuffCancelled);
  Note("extended", events.OnBuffExtended);
  Note("lasts", events.OnBuffDuration);
  Note("disguises", events.OnDisguiseList);
  Note("undisguised", events.OnDisguiseEnded);
  Note("pattern", events.OnSkillPattern);
  // Two entries, 3 and 5, are listed. The time ffff of the first is cut to 32767, the largest
  // signed 16-bit number, and c8 at the end leaves PremiumInUse at 0.
  Note("premium", events.OnPremiumInfo);
  Note("challenge", events.OnChallenge);
  Note("sp", events.OnSpChange);
  // For a kill the second byte decides: 01 gives just the line, 02 a notice as well. A missing
  // name becomes 'Someone', a body that stops before the count tells nothing, and the unknown
  // assist ff falls back to the word 'Assist'.
  Note("notice", events.OnNoticeLines);
  // A text has its length in front as two bytes: 2, then the letters 42 and 6f.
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

      {Opcode::Magic, "01 01000000 0700 0500" + Zeros(36), "magic(1) "},
      {Opcode::Magic, "02 01000000 0700 0500" + Zeros(36), "magic(2) "},
      {Opcode::Magic, "03 01000000 0700 0500", "magic(3) "},
      {Opcode::Magic, "04 01000000 0500 0500" + Zeros(12) + "98ffffff", "fail(-104) "},
      {Opcode::Magic, "04 01000000 0700 0500", ""},
      {Opcode::Magic, "03 01000000 0700", "", [] { return true; }, 6},  // too short to be worth a warning
      {Opcode::Magic, "05 01", "expired(1) "},
      {Opcode::Magic, "06 01000000 05000000", "cancelled(1) "},
      {Opcode::Magic, "06 01000000 07000000", ""},
      {Opcode::Magic, "07", "undisguised() "},
      {Opcode::Magic, "08 01000000", "extended(1) "},
      {Opcode::Magic, "09 01000000", "disguises(1) "},
      {Opcode::Magic, "0a ff", ""},
      {Opcode::Magic, "0c 01000000 ffffffff 0500 0700", "region(1 2 of them) "},
      {Opcode::Magic, "0d 01000000 1e000000", "lasts(1 30) "},
      {Opcode::Magic, "0e 03 01000000", ""},
      {Opcode::Magic, "0f 01000000 01 02 000000000000f03f", "pattern(1 1 2 1) "},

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
      {Opcode::ClassChange, "0a 0700 00", "authority(7 0) ",
       [&] { return player.Authority == QelAuthorityType::Mute; }},
      {Opcode::ClassChange, "0b 01 01 00 4100", "point(65) "},
      {Opcode::ClassChange, "0c 01 03 08 07", "skill(7) "},
      {Opcode::AuthorityChange, "01 0500 02", "changed duty(5 2) ", [&] { return player.Fame == 2; }},
      {Opcode::AuthorityChange, "01 0700 01", "duty(7 1) ", [&] { return player.Fame == 2; }},
      {Opcode::Premium, "01 02 03 ffff 05 0a00 c8", "changed premium() ",
       [&] { return player.Premiums.size() == 2 && player.PremiumTime == 32767 && player.PremiumInUse == 0; }},
      {Opcode::Premium, "02 04 05000000", "", [] { return QelIngressState::Current().ClanPremiumHours == 5; }},
      {Opcode::Premium, "04 03 0100", "changed ", [&] { return player.PremiumInUse == 3; }},

      {Opcode::Challenge, "01 " + bo, "'Bo has challenged you to a duel.' challenge(1 Bo) "},
      {Opcode::Challenge, "11", "'You cannot challenge in this zone.' challenge(17 ) "},
      {Opcode::Challenge, "06 " + bo, "challenge(6 Bo) "},
      {Opcode::Pvp, "01 0700 0000 " + bo + "00000000", "changed 'Your rival is Bo.' ",
       [&] { return player.RivalSocket == 7; }},
      {Opcode::Pvp, "01 0700 0900 0000 0200 4b4c 0000", "changed 'A rival has been assigned.' ",
       [&] { return player.RivalClanName == "KL"; }},
      {Opcode::Pvp, "02", "changed 'Your rivalry has ended.' ",
       [&] { return player.RivalSocket == -1 && player.RivalClanName.empty(); }},
      {Opcode::Pvp, "05 05 01", "changed 'Anger gauge is full.' ", [&] { return player.AngerGauge == 5; }},
      {Opcode::Pvp, "06", "'Anger gauge reset.' changed ", [&] { return player.AngerGauge == 0 && !player.AngerFull; }},
      {Opcode::SpChange, "02 01 05000000", "'Absorbed damage: 5' "},
      {Opcode::SpChange, "01 00 05000000 06000000", "sp(5 6) "},
      {Opcode::KillAssistSystem, "01 01 0000 0000 00 0300", "'Someone — 3 kills.' "},
      {Opcode::KillAssistSystem, "01 02 0000 " + bo + "00 0300", "'Bo — 3 kills.' notice(1 of them) "},
      {Opcode::KillAssistSystem, "01 02 0000 " + bo, ""},
      {Opcode::KillAssistSystem, "02 03 0200", "'Perfect assist (2).' "},
      {Opcode::KillAssistSystem, "02 ff 0200", "'Assist assist (2).' "},
  });
}

// Some replies about items just tell the listeners, others change the bag or the gold themselves.
// The checks on the player show which is which.
TEST_CASE_FIXTURE(Playing, "items, shops and storage") {
  // A result without a body counts as failure and is told as 0, like the explicit 00. With stats
  // behind it the same message fires two events, moved first.
  Note("moved", events.OnItemMoveResult);
  Note("stats", events.OnItemMoveStats, [](const QelItemMoveResult& stats) { return stats.AttackInt; });
  // Three entries come in, two are told: slot 4 was empty and stays so. The event alone doesn't
  // touch the bag, since slot 27 still holds item 9 in the row with the failed move.
  Note("slot", events.OnItemCountChange, [](const QelItemCountChangeEntry& entry) { return entry.Item.ItemId; });
  Note("worn", events.OnDurabilityChange);
  Note("destroyed", events.OnItemDestroyResult);
  // On success the gold is set to 100 before the listeners are told, as 'changed' stands in front.
  // On failure the event carries 0, but the player's gold stays at 100.
  Note("repaired", events.OnItemRepair);
  Note("gold", events.OnGoldChange);
  // The event gives two amounts, though the message has one: f4010000 is 500, and the other, 30 or
  // 40, is what the player had. The second row shows 40 again rather than 500, so the client
  // itself doesn't store the new amount.
  Note("cash", events.OnCashChange);
  Note("weight", events.OnWeightChange);
  Note("drop", events.OnItemDrop, [](const QelItemDropPacket& drop) { return drop.BundleId; });
  Note("bundle", events.OnBundleOpen, [](const QelBundleOpenPacket& bundle) { return bundle.VisibleCount(); });
  Note("get", events.OnItemGet, [](const QelItemGetPacket& got) { return got.Result; });
  // The list goes to the listeners and also into the shop catalog, where the price of 100 is then
  // found by item 11.
  Note("shop", events.OnTradeNpc, [](const QelTradeNpcPacket& shop) { return shop.Items.size(); });
  Note("trade", events.OnItemTradeResult, [](const QelItemTradeResultPacket& trade) { return trade.ErrorCode; });
  Note("warehouse", events.OnWarehouse, [](const QelWarehousePacket& warehouse) { return warehouse.Opcode; });
  Note("vip", events.OnVipWarehouse, [](const QelVipWarehousePacket& vip) { return vip.Opcode; });
  Note("upgrade", events.OnItemUpgrade, [](const QelItemUpgradePacket& upgrade) { return upgrade.SubOpcode; });
  // Kind 5 is told; kind 4 is ignored with its last two bytes unread, hence the 2 at the end of
  // that row.
  Note("password", events.OnSecondPassword);
  // Gives the move something to take: the refused one must leave item 9 here, and the successful
  // one empties the slot and puts item 11 into slot 0.
  player.Inventory[27].ItemId = 9;
  QelItemMoveResult stats{.Op = 1, .Result = 1, .HasStats = true, .AttackInt = 6};
  QelTradeNpcPacket shop;
  shop.Items = {{0, 3, 11, 100}};
  const std::string twoSlots = "01 03 0b000000 02000000 01 e8030000 0000 00000000 00000000" + Zeros(10) + "00" +
                               Zeros(8) +                                        // item 11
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
      {Opcode::ItemRepairRequest, "01 64000000", "changed repaired(true 100) 'Repair success' ",
       [&] { return player.Gold == 100; }},
      {Opcode::ItemRepairRequest, "00", "repaired(false 0) 'Repair failed' ", [&] { return player.Gold == 100; }},
      {Opcode::GoldChange, "02 00 05000000 f4010000", "gold(500) "},
      {Opcode::GoldChange, "02 01 05000000 f4010000", "cash(30 500) "},
      {Opcode::GoldChange, "02 02 05000000 f4010000", "cash(500 40) "},
      {Opcode::ItemWeightChange, "64000000", "weight(100) "},
      {Opcode::ItemBundleDrop, "01 0700 09000000 00 0000803f", "drop(9) "},
      {Opcode::ItemBundleDrop, "02 00", "bundle(0) ", [] { return true; },
       1},  // read in three ways, each from the start
      {Opcode::ItemBundleDrop, "03 00", "get(0) "},
      {Opcode::ItemBundleDrop, "04" + Zeros(10) + "64000000 01000000 0b000000", "",
       [] { return QelIngressState::Current().LootGoldMin == 100; }},
      {Opcode::ItemTradeStart, Written(shop), "shop(1) ",
       [] { return QelShopCatalog::TryGetServerBuyPrice(11) == 100; }},
      {Opcode::NpcTrade, "00 03", "trade(3) "},
      {Opcode::Warehouse, "10", "warehouse(16) "},
      {Opcode::VipStorage, Written(QelVipWarehousePacket{.Opcode = 9, .Result = 1}), "vip(9) "},
      {Opcode::ItemUpgrade, "01 0700", "upgrade(1) "},
      {Opcode::ItemSeal, "05 00 01", "password(1) "},
      {Opcode::ItemSeal, "04 00 01", "", [] { return true; }, 2},
  });
}

TEST_CASE_FIXTURE(Playing, "the automatic hunt") {
  // Kinds 6, 1 and 8 tell the hours alone while the hunt is off; kinds 4 and 5 tell the status
  // after them, with the same number.
  Note("time", events.OnGenieTime);
  // The hours in the status are the last ones heard: the kind 7 message has none, and its row
  // still gives 12 from the start before it. About id 7 that message tells nothing.
  Note("status", events.OnGenieStatus);
  Note("options", events.OnGenieOptions, [](const QelGenieWire& options) { return options.AttackRange; });
  QelGenieWire options;
  options.AttackRange = 9;
  CheckAll({
      {Opcode::Zever, "01 06 0000", "time(0) "},
      {Opcode::Zever, "01 01 0200", "time(2) "},
      {Opcode::Zever, "01 08 0300", "time(3) "},
      {Opcode::Zever, "01 04 0c00", "time(12) status(true 12) "},
      {Opcode::Zever, "01 07 0500 00", "status(false 12) "},  // stopped, with all its hours
      {Opcode::Zever, "01 07 0700 01", ""},
      {Opcode::Zever, "01 05 0b00", "time(11) status(false 11) "},
      {Opcode::Zever, "01 02" + Written(options), "options(9) "},
  });
  // With the hunt running, the end of the hours also stops it, so the kind 6 message now tells a
  // status too. This body lacks the number, which counts as 0.
  QelGameClient::ServerGenieActive = true;
  CheckAll({{Opcode::Zever, "01 06", "time(0) status(false 0) "}});
  // Static, so it has to go back to false for the cases after this.
  QelGameClient::ServerGenieActive = false;
}

// The trade rows form one story and must stay in order: open, add, fail, receive, decide, finish,
// then a second trade that is cancelled.
TEST_CASE_FIXTURE(Playing, "chat, friends, letters and trade") {
  Note("chat", events.OnChat, [](const QelChatPacket& line) { return line.Message; });
  Note("found", events.OnChatTargetResult);
  // A changed list is told before the result of the request. Bo sent again by kind 2 doesn't make
  // a second entry, and removing him empties the list. A friend's login gives a line and makes the
  // client send 4901.
  Note("friends", events.OnFriendListChanged);
  Note("friend", events.OnFriendModifyResult);
  Note("asks", events.OnFriendAddRequest);
  Note("letter", events.OnLetter, [](const QelLetterMessage& letter) { return letter.Sender; });
  Note("invites", events.OnExchangeInvite);
  // A cancel counts just while a trade is open: the one right after the completed trade tells
  // nothing.
  Note("trade", events.OnExchangeChanged);
  auto& trade = QelExchangeState::Current();
  const std::string bo = "0200 426f", friendBo = bo + "0700 00000000 01";
  // Item 11, five of it, with durability e803, or 1000. 00e9a435 is 0x35A4E900, or 900000000; this
  // item must not land in the bag, so slot 3 is still empty after the trade.
  const std::string fivePotions = "0b000000 05000000 e8030000" + Zeros(25), coins = "00e9a435 05000000" + Zeros(29);
  // Makes the function that a row runs after its checks. It prepares the offer that the next row
  // confirms or refuses, and returns true so the row passes.
  const auto offer = [&](uint32_t count) {
    return [&trade, count] {
      trade.PendingAdd.Begin({.BagPos = 2, .ItemId = 11, .Count = count});
      return true;
    };
  };
  // Nine to start with: 4 are offered, which leaves 5, and the finished trade adds 5 to make 10.
  // The second trade offers those 10, the slot is empty, and the cancel brings 10 back.
  player.Inventory[2] = {.ItemId = 11, .Count = 9};
  player.Gold = 100;
  CheckAll({
      {Opcode::Chat, "01 01 0700" + bo + "0200 6869", "chat(hi) "},
      {Opcode::ChatSelectTarget, "01 01" + bo + Zeros(8), "found(true Bo) "},
      {Opcode::ChatSelectTarget, "01 00", "found(false ) "},
      {Opcode::FriendInfo, "01 0100" + friendBo, "friends() ",
       [] { return QelFriendState::Current().Friends.size() == 1; }},
      {Opcode::FriendInfo, "02 0100" + friendBo, "friends() ",
       [] { return QelFriendState::Current().Friends.size() == 1; }},
      {Opcode::FriendInfo, "03 02", "friend(3 2 ) "},
      {Opcode::FriendInfo, "04 00" + bo, "friends() friend(4 0 Bo) ",
       [] { return QelFriendState::Current().Friends.empty(); }},
      {Opcode::FriendInfo, "04 00", "friends() friend(4 0 ) "},
      {Opcode::FriendInfo, "03 00" + friendBo, "friends() friend(3 0 Bo) "},
      {Opcode::FriendInfo, "05" + bo, "'Bo has logged in.' sent(4901) "},
      {Opcode::FriendInfo, "06 00" + bo, "asks(Bo) "},
      {Opcode::Letter, "01 01" + bo, "letter(Bo) "},

      {Opcode::PerTrade, "01 0700", "invites() trade() ", [&] { return trade.PartnerSid == 7; }},
      {Opcode::PerTrade, "02 01", "trade() ", offer(4)},
      {Opcode::PerTrade, "03 01", "changed trade() ", [&] { return player.Inventory[2].Count == 5 && offer(4)(); }},
      {Opcode::PerTrade, "03 00", "'Could not add item to trade.' trade() ", [&] { return !trade.PendingAdd.Busy(); }},
      {Opcode::PerTrade, "04" + fivePotions, "trade() ", [&] { return trade.Theirs[0].Item.Durability == 1000; }},
      {Opcode::PerTrade, "06", "trade() ", [&] { return trade.TheyDecided; }},
      {Opcode::PerTrade, "07 01 64000000 03 02" + fivePotions + "1e" + fivePotions + "03" + coins,
       "changed changed 'Trade complete.' trade() ",
       [&] { return player.Inventory[2].Count == 10 && player.Inventory[3].IsEmpty(); }},
      {Opcode::PerTrade, "08", ""},
      {Opcode::PerTrade, "01 0700", "invites() trade() ", offer(10)},
      {Opcode::PerTrade, "03 01", "changed trade() ", [&] { return player.Inventory[2].IsEmpty(); }},
      {Opcode::PerTrade, "08", "changed 'Trade cancelled.' trade() ", [&] { return player.Inventory[2].Count == 10; }},
      {Opcode::PerTrade, "02 00", "changed 'Trade was declined.' trade() "},
      {Opcode::PerTrade, "07 00", "changed 'Trade failed.' trade() "},
  });
  // Both stores are shared, so what is left of the trade and the friends would show up in later
  // cases.
  trade.Clear();
  QelFriendState::Current().Clear();
}

TEST_CASE_FIXTURE(Playing, "the party") {
  Note("invites", events.OnPartyPermit, [](const QelPartyPermitPacket& invitation) { return invitation.InviterName; });
  Note("joined", events.OnPartyInsert, [](const QelPartyMemberPacket& member) { return member.SocketId; });
  // The first two bytes are either an id or, when negative, an error: feff is -2. A positive id
  // without the rest of the member is neither and tells nothing, with its two bytes unread.
  Note("error", events.OnPartyInsertError);
  Note("left", events.OnPartyRemove);
  Note("over", events.OnPartyDelete);
  Note("hp", events.OnPartyHpChange, [](const QelPartyHpChangePacket& change) { return change.Hp; });
  Note("level", events.OnPartyLevelChange);
  Note("class", events.OnPartyClassChange);
  // An ended ailment would be shown as -1. The message 1d has several members, and each gets its
  // own event: 0700 with 01 and 0800 with 02 give two.
  Note("suffers", events.OnPartyStatusChange,
       [](const QelPartyStatusPacket& status) { return status.Suffer ? status.SocketId : -1; });
  Note("leads", events.OnPartyPromote);
  Note("damage", events.OnPartyHpText, [](const QelPartyHpTextPacket& hit) { return hit.Damage; });
  // The third argument is of a type that Shown can neither print nor count, so it gives three
  // dots. The rows check the two bytes before it: 0b is 11.
  Note("board", events.OnPartyBbs);
  // The whole record of a member, not just a name as elsewhere; 0c has two of them in a row and
  // the listener hears both.
  const std::string bo = Written(QelPartyMemberPacket{.SocketId = 7, .Name = "Bo"});
  CheckAll({
      {Opcode::PartyOrForce, "02 0700 0200 426f", "invites(Bo) "},
      {Opcode::PartyOrForce, "03" + bo, "joined(7) "},
      {Opcode::PartyOrForce, "03 feff", "error(-2) "},
      {Opcode::PartyOrForce, "03 0700", "", [] { return true; }, 2},
      {Opcode::PartyOrForce, "04 0700", "left(7) "},
      {Opcode::PartyOrForce, "05", "over() "},
      {Opcode::PartyOrForce, "06 0700 64000000 32000000 64000000 32000000", "hp(50) "},
      {Opcode::PartyOrForce, "07 0700 3d", "level(7 61) "},
      {Opcode::PartyOrForce, "08 0700 6c00", "class(7 108) "},
      {Opcode::PartyOrForce, "09 0700 01 01", "suffers(7) "},
      {.opcode = Opcode::PartyOrForce, .body = "0c 02" + bo + bo, .heard = "joined(7) joined(7) ", .inParts = true},
      {Opcode::PartyOrForce, "0d 0700 0100 0200", ""},
      {Opcode::PartyOrForce, "1c 0700", "leads(7) "},
      {Opcode::PartyOrForce, "1d 02 0700 01 0800 02", "suffers(7) suffers(8) "},
      {Opcode::PartyOrForce, "1f 00 01 09000000 0200 426f", "damage(9) "},
      {Opcode::PartyBbs, "00 02 01", "board(2 1 ...) "},
      {Opcode::PartyBbs, "00 0b 01 0100 0000 0100", "board(11 1 ...) "},
  });
}

// The rows follow the player into a clan, through its changes and out of it. Clan 9 becomes the
// player's in the join row, and later rows with 0900 rely on it.
TEST_CASE_FIXTURE(Playing, "the clan") {
  // Carries the kind in decimal and the result, so 0a shows as 10. Messages without a result byte,
  // such as 0e with its price of 100, give 0.
  Note("result", events.OnTovriksResult);
  Note("created", events.OnTovriksCreateSuccess);
  // Told when id 5 leaves, ahead of the result. The row with 0700 gives just a result.
  Note("left", events.OnTovriksLeft);
  Note("invites", events.OnTovriksInviteReq);
  Note("members", events.OnTovriksMemberList,
       [](const QelTovriksMemberListPacket& list) { return list.Members.size(); });
  Note("mark", events.OnTovriksMark);
  Note("image", events.OnTovriksMarkBlob, [](const QelTovriksPackets::MarkBlob& mark) { return mark.TovrikId; });
  Note("cape", events.OnTovriksCapeNpc);
  Note("alliance", events.OnTovriksAllianceInvite);
  // Kind 33 has no result byte and one id, so it's told as true with 0 for the other. A refused
  // change, 1f 00, ends after the result, and both ids are 0.
  Note("allied", events.OnTovriksAllianceChange);
  Note("war", events.OnTovriksWarBoard);
  const auto& clan = QelTovriksState::Current();
  const std::string kl = "0200 4b4c", bo = "0200 426f";
  // A join of id 7 to clan 10 leaves the player in 9. The message 0c lists two clans, and the 03
  // behind 0900 becomes the player's grade. A donation that ends before the donated amount changes
  // nothing, so ClanPoint is still 6; the whole one sets Loyalty to 7 and ClanPoint to 8. The last
  // row finds the king Bo as "bo", so capitals don't matter.
  CheckAll({
      {Opcode::Tovriks, "01 01 0500 0900" + kl + "00 02 00 64000000", "created(9 KL 2 100) "},
      {Opcode::Tovriks, "01 01 0700 0900" + kl + "00 02 00 64000000", ""},
      {Opcode::Tovriks, "01 04 64000000", "'You need 100 Coins in order to create a clan.' result(1 4) "},
      {Opcode::Tovriks, "02 01 0500 0900 05" + Zeros(5) + kl, "changed changed result(2 1) ",
       [&] { return player.TovriksId == 9 && player.Fame == 5 && player.TovriksGrade == 1; }},
      {Opcode::Tovriks, "02 01 0700 0a00 01" + Zeros(5) + kl + "03", "result(2 1) ",
       [&] { return player.TovriksId == 9; }},
      {Opcode::Tovriks, "0a 01 0000 02", "changed result(10 1) ", [&] { return player.Fame == 2; }},
      {Opcode::Tovriks, "0c 0200 0800 01 01 0900 03 04", "changed ",
       [&] { return player.TovriksGrade == 3 && clan.Grades.size() == 2; }},
      {Opcode::Tovriks, "0d" + Written(QelTovriksMemberListPacket{.Result = 1, .Members = {{}}}), "members(1) "},
      {Opcode::Tovriks, "0e 64000000", "'You need 100 Coins for this clan operation.' result(14 0) "},
      {Opcode::Tovriks, "0f 64000000", "'You need 100 National Points for this clan operation.' result(15 0) "},
      {Opcode::Tovriks, "10 01 0700 0000 02", "result(16 1) "},
      {Opcode::Tovriks, "11 01 0700 0900" + kl, "invites(7 9 KL) "},
      {Opcode::Tovriks, "19 00 0100 0200", "mark(25 ...) result(25 1) "},
      {Opcode::Tovriks, "1a 00 0100 0200 0500 0900", "mark(26 ...) result(26 1) "},
      {Opcode::Tovriks, "1b 64000000 05000000", "cape(100 5) "},
      {Opcode::Tovriks, "1c 01", "result(28 1) "},
      {Opcode::Tovriks, "1d 01" + kl, "alliance(KL) result(29 1) "},
      {Opcode::Tovriks, "1e 01 0900 0a00", "allied(30 true 9 10) result(30 1) "},
      {Opcode::Tovriks, "1f 00", "allied(31 false 0 0) result(31 0) "},
      {Opcode::Tovriks, "20 01 0900 0a00", "allied(32 true 9 10) result(32 1) "},
      {Opcode::Tovriks, "21 0a00", "allied(33 true 0 10) "},
      {Opcode::Tovriks, "22 01" + kl + "0900" + kl + "00 01 01" + bo, "",
       [&] { return clan.Alliance->Clans[0].Members.size() == 1; }},
      {Opcode::Tovriks, "23 00 0000", "image(0) "},
      {Opcode::Tovriks, "24 0900 01 02 03", "changed ", [&] { return player.TovriksRank == 3; }},
      {Opcode::Tovriks, "27" + bo, "'Clan member Bo has logged in.' "},
      {Opcode::Tovriks, "28" + bo, "'Clan member Bo has logged out.' "},
      {Opcode::Tovriks, "3b 01 05000000 06000000", "", [&] { return clan.ClanPoint == 6; }},
      {Opcode::Tovriks, "3c 01 00 02", "result(60 1) ", [&] { return clan.PointMethod == 2; }},
      {Opcode::Tovriks, "3d 01 07000000 08000000 00", "result(61 1) ", [&] { return clan.ClanPoint == 6; }, 9},
      {Opcode::Tovriks, "3d 01 07000000 08000000 00 03000000",
       "changed 'You donated 3 National Points to your clan.' result(61 1) ",
       [&] { return player.Loyalty == 7 && clan.ClanPoint == 8; }},
      {Opcode::Tovriks, "3e 01 0100" + bo, "result(62 1) ", [&] { return clan.HandoverCandidates.size() == 1; }},
      {Opcode::Tovriks, "40 01" + bo + "05000000", "", [&] { return clan.PointsList[0].Points == 5; }},
      {Opcode::Tovriks, "41 0100 0900" + kl + "0000", "", [&] { return clan.Top10.size() == 1; }},
      {Opcode::Tovriks, "4f" + bo + kl, "'Clan leadership has been handed over from Bo to KL.' sent(3c0d) "},
      {Opcode::Tovriks, "58 03 01" + bo, "result(88 1) ", [&] { return clan.MyMemo == "Bo"; }},
      {Opcode::Tovriks, "60 01", "war(1 2 of them) "},
      {Opcode::Tovriks, "62 08" + bo, "result(98 8) 'Nation transfer blocked by clan member Bo.' "},
      {Opcode::Tovriks, "63 05000000", "", [&] { return clan.ClanRacePoint == 5; }},
      {Opcode::Tovriks, "29", "result(41 0) "},
      {Opcode::Tovriks, "03 01 0700", "result(3 1) "},
      {Opcode::Tovriks, "04 01 0500", "left() result(4 1) "},
      {Opcode::Tovriks, "06", ""},
      {Opcode::Tovriks, "05 01 0500", "left() result(5 1) "},
      {Opcode::King, "01 00000000 01 02 426f", "", [] { return QelKingTitleRegistry::IsKing("bo", 2); }},
  });
  // Clan, loyalty and king were left in shared state by the rows above and are taken back here.
  player.ApplyClanLeft();
  player.Loyalty = 0;
  QelKingTitleRegistry::SetLiveCandidates({});
  OnScopeEnded(GameScope::Character);
}

TEST_CASE_FIXTURE(Playing, "market stalls") {
  using Stalls = QelMerchantRegistry;
  Note("open", events.OnMerchantOpenResult);
  // Closing the stall of id 5 is told; that of 7 just leaves the registry. Likewise kind 07 tells
  // inserted() when its text is empty, and with a text it enters a stall into the registry.
  Note("closed", events.OnMerchantClosed);
  Note("inserted", events.OnMerchantInserted);
  Note("cancel", events.OnMerchantTradeCancel);
  Note("added", events.OnMerchantItemAddResult);
  Note("removed", events.OnMerchantItemCancel);
  // Twelve slots are told though one is filled. A negative result, f9 or -7, brings a name instead
  // of a list, and -1 takes the place of the id.
  Note("stall", events.OnMerchantList);
  Note("buy", events.OnMerchantBuy, [](const QelMerchantBuyResult& result) { return result.Count; });
  // The bought item goes into the bag at slot 4, the byte behind the 3 that is told; a refusal
  // tells zeros.
  Note("bought", events.OnMerchantBuyResult);
  Note("region", events.OnMerchantRegionUpdate);
  Note("sold", events.OnMerchantItemPurchased);
  // Pages are gathered until one ends with 01: the first, ending with 00, tells nothing, and the
  // second tells both finds.
  Note("search", events.OnMerchantOfficialList);
  Note("refused", events.OnMerchantOfficialFail);
  Note("wants", events.OnBuyingMerchantOpenResult);
  Note("wanted", events.OnBuyingMerchantInsertResult);
  Note("wishes", events.OnBuyingMerchantList);
  Note("sale", events.OnBuyingMerchantSellResult);
  Note("details", events.OnBuyingMerchantSold, [](const QelBuyingSoldResult& sold) { return sold.Count; });
  Note("brought", events.OnBuyingMerchantBrought);
  const std::string bo = "0200 426f", display = "00 0b000000 03 64000000" + Zeros(10);
  const std::string found = "0700 00 01 0b000000" + Zeros(11) + "64000000" + Zeros(19);
  // Five of item 11 are wanted in row 2. The message says that 3 are still open, so 5 - 3 = 2 were
  // sold, as the line says. Row 7 is empty and gives the plain 'Received item.'
  QelOwnStall::WantedRows[2] = {11, 5};
  CheckAll({
      {Opcode::Merchant, "01 01", "open(1) "},
      {Opcode::Merchant, "03 01" + Zeros(19) + "04", "added(true 4) "},
      {Opcode::Merchant, "04 01 04", "removed(1 4) "},
      {Opcode::Merchant, "07" + bo + "0700 01 01" + display, "",
       [] { return Stalls::TryGet(7)->Premium && Stalls::TryGet(7)->ItemIds.size() == 1; }},
      {Opcode::Merchant, "0a 0700 00", "region(7) ",
       [] { return Stalls::TryGet(7)->Premium && Stalls::TryGet(7)->Advert == "Bo"; }},
      {Opcode::Merchant,
       "05 01 0700 02 00 0b000000 70110100 00000000 0000 02 64000000 00000000" + Zeros(19) + "0c" + Zeros(42),
       "stall(1 7 12 of them ) ", [] { return !Stalls::TryGet(7)->Premium; }},
      {Opcode::Merchant, "05 f9" + bo, "stall(-7 -1 0 of them Bo) "},
      {Opcode::Merchant, "02 0700", "", [] { return !Stalls::TryGet(7); }},
      {Opcode::Merchant, "07 0000", "inserted() "},
      {Opcode::Merchant, "02 0500", "closed() "},
      {Opcode::Merchant, "08", "cancel() "},
      {Opcode::Merchant, "06 0100 0b000000 01000000 02000000 0000 03 04" + Zeros(23),
       "changed buy(1) bought(true 11 1 3) ", [&] { return player.Inventory[4].ItemId == 11; }},
      {Opcode::Merchant, "06 0200", "buy(0) bought(false 0 0 0) "},
      {Opcode::Merchant, "09 0b000000" + bo, "sold(11 Bo) 'Bo bought 11.' "},
      {Opcode::Merchant, "09 0b000000", "sold(11 ) 'Sold 11.' "},
      {Opcode::Merchant, "21 0100", "wants(1) "},
      {Opcode::Merchant, "22 01", "wanted(1) ", [] { return Stalls::IsBuying(5); }},
      {Opcode::Merchant, "23 01 0700 01" + Zeros(37), "wishes(7 12 of them) "},
      {Opcode::Merchant, "23", "wishes(-1 0 of them) "},
      {Opcode::Merchant, "24 01", "sale(1) "},
      {Opcode::Merchant, "25 01 02 03000000 04 05000000", "details(3) "},
      {Opcode::Merchant, "26 02 03000000" + bo, "brought(2 3 Bo) 'Bo sold you 2 11.' "},
      {Opcode::Merchant, "26 07 00000000 0000", "brought(7 0 ) 'Received item.' "},
      {Opcode::Merchant, "28 0700 01" + display, "region(7) ", [] { return Stalls::IsBuying(7); }},
      {Opcode::Merchant, "29 0700 01" + display, "region(7) ", [] { return Stalls::IsBuying(7); }},
      {Opcode::Merchant, "27 0700", "", [] { return !Stalls::TryGet(7); }},
      {Opcode::Merchant, "30 01 03 00000000", "refused(3) "},
      {Opcode::Merchant, "30 02 0100" + found + "00", ""},
      {Opcode::Merchant, "30 02 0100" + found + "01", "search(2 of them) "},
      {Opcode::Merchant, "31 03 3c000000", "", [] { return QelIngressState::Current().SlaveDuration == 60; }},
      {Opcode::Merchant, "32 00 01 00 0b000000" + Zeros(13), "", [] { return Stalls::IsSelling(5); }},
  });
  // The registry and the wanted rows are static and outlive the case.
  Stalls::ClearAll();
  QelOwnStall::WantedRows = {};
}

TEST_CASE_FIXTURE(Playing, "a search for stalls whose pages never end doesn't fill the memory") {
  Note("search", events.OnMerchantOfficialList);
  // Each page announces 20000 entries of four zero bytes. Two pages make 40000, neither is marked
  // as the last, and the empty third one ends the search; the list told is cut at 32768.
  QelPacket page(Opcode::Merchant, QelMerchantOpcode::SearchStore, QelMerchantSearchOpcode::List, uint16_t{20000});
  page.Body.Append(std::vector<uint8_t>(20000 * 4));
  Handle(page);
  Handle(page);
  CheckWhole({Opcode::Merchant, "30 02 0000 01", "search(32768 of them) "});
}

TEST_CASE_FIXTURE(Playing, "talk, quests and hotkeys") {
  // Kinds 28 and 30 are told and answered at once with a message of the client's own; kind 21 is
  // just told.
  Note("menu", events.OnSelectMsg, [](const QelSelectMsgPacket& menu) { return menu.Flag; });
  Note("quest", events.OnQuest, [](const QelQuestPacket& quest) { return quest.QuestId; });
  Note("save", events.OnSkillHotkeySaveRequest);
  Note("keys", events.OnSkillHotkeyLoad, [](const QelHotkeyProfileStore& keys) { return keys.TotalCodes(); });
  CheckAll({
      {Opcode::QuestSelect, "1c 0700", "menu(28) sent(0c03) "},
      {Opcode::QuestSelect, "1e 0700", "menu(30) sent(210501) "},
      {Opcode::QuestSelect, "15 0700 01000000 02000000 03000000", "menu(21) "},
      {Opcode::Quest, "02 0400 01", "quest(4) "},
      {Opcode::SkillHotkey, "01", "save() "},
      {Opcode::SkillHotkey, "02 00 01 4e61bc00", "keys(1) "},
      {Opcode::SkillHotkey, "03 0100 0100 0200 0300 0400", "", [] { return QelSkillSoul::SkillSouls.size() == 1; }},
      {Opcode::SkillHotkey, "09", ""},
  });
  QelSkillSoul::SkillSouls.clear();
}

TEST_CASE_FIXTURE(Playing, "notices") {
  // Row 9 is a top notice, which goes to OnNoticeLines without a chat line. Number 11 has no row,
  // so its arguments are listed behind the number.
  const GameTables tables(
      {{"NOTICE",
        R"([{"NoticeID":9,"Text":"{} met {}","TopNotice":true},{"NoticeID":10,"Text":"Well"},{"NoticeID":3101,"Text":"Sold"},
                      {"NoticeID":44042,"Text":"{} killed"},{"NoticeID":44043,"Text":"{}"},{"NoticeID":30556,"Text":"{} failed"}])"}},
      {QelZarnTables::Invalidate});
  Note("lines", events.OnNoticeLines);
  // A type byte goes before each argument: 0c is a text, 0a a float, 05 a number of eight bytes,
  // so 050100000001000000 is 4,294,967,297. The type 63 isn't known and ends the reading: the gap
  // {1} stays open and a warning follows.
  Note("notice", events.OnResourceNotice);
  Note("right", events.OnRightTopNotice);
  // The notices 44042 and 44043 show no line of their own; their texts are joined and heard with
  // the next message, the jackpot. Id 5 reads as 'You', another as 'A player'.
  Note("jackpot", events.OnJackpot);
  tokens.push_back(QelOwnStall::OnNotice.Listen([this](const std::string& line) { heard += "stall(" + line + ") "; }));
  // The text is <b>, and the notice shows it as [b]. A line break within a text becomes a blank,
  // and the blanks after it are merged: 420a20206f gives 'B o'.
  const std::string bo = "0200 426f", tag = "0300 3c623e";
  CheckAll({
      {.opcode = Opcode::Notice, .body = "01 02" + bo + "0000", .heard = "lines(1 of them) ", .inParts = true},
      {Opcode::Notice, "02 01" + bo + bo, "right(1 Bo Bo) "},
      {Opcode::Notice, "04 00" + bo + "0300 420a6f", "lines(1 of them) 'Bo: B o' "},
      {Opcode::Notice, "05 01" + bo, ""},
      {Opcode::Notice, "06 0000" + bo, "lines(1 of them) 'Bo' "},
      {Opcode::Notice, "07" + bo + "01", "", [] { return QelIngressState::Current().SocialInApp[0]; }},
      {Opcode::Notice, "08" + bo + "0000 01000000 02000000", "'Bo: ' "},
      {Opcode::Notice, "09 02 32000000 3c000000", "", [] { return QelIngressState::Current().FlashActive(2); }},
      {Opcode::Notice, "0a 09000000 02 0c" + tag + "0a 0000c03f", "notice(9 [b] met 1.5) lines(1 of them) "},
      {Opcode::Notice, "0a 09000000 02 0f01 63", "notice(9 Rizad met {1}) lines(1 of them) warning "},
      {Opcode::Notice,
       "0a 0b000000 0a 0101 02ff 03ffff 04ffffffff 050100000001000000 06ff 07feff 08fdffffff 09fcffffffffffffff "
       "0b000000000000f43f",
       fmt::format("notice(11 {0}) '{0}' ",
                   "[Notice #11] true 255 65,535 4,294,967,295 4,294,967,297 -1 -2 -3 -4 1.25")},
      {Opcode::Notice, "0a 0b000000 05 0dfa 0e0900 100800 1107000000 1200",  // names that no table knows
       fmt::format("notice(11 {0}) '{0}' ", "[Notice #11] 250 9 8 7 0")},
      {Opcode::Notice, "0a 0a000000 00", "notice(10 Well) 'Well' "},
      {Opcode::Notice, "0a 1d0c0000 00", "notice(3101 Sold) stall(Sold) "},
      {Opcode::Notice, "0a 0aac0000 01 0c" + bo, "notice(44042 Bo killed) "},
      {Opcode::Notice, "0a 0bac0000 01 0805000000", "notice(44043 5) "},
      {Opcode::Jackpot, "0500 0300",
       "'\x01"
       "Bo killed 5' jackpot(5 3) 'You hit a x3 jackpot!' "},
      {Opcode::Jackpot, "0700 0200", "jackpot(7 2) 'A player hit a x2 jackpot!' "},
      {Opcode::LogosShout, "02 05 00" + bo + "01e1f505 00000000", "'Bo has failed to upgrade 100000001.' "},
      {Opcode::Notice, "0a 5c770000 01 0c" + bo, "notice(30556 Bo failed) "},  // has been told
      {Opcode::LogosShout, "00 fd", "'Message was not sent.' "},
      {Opcode::LogosShout, "02 01 ff804000 0500 420a20206f", "'B o' "},
      {Opcode::Test, "0500 01", ""},
  });
  // The row for flash 2 switched it on, and no later row ended it.
  QelIngressState::Current().ClearFlashes();
}

TEST_CASE_FIXTURE(Playing, "small things reach the store that keeps them") {
  const auto& state = QelIngressState::Current();
  const std::string bo = "0200 426f";
  // No client event is noted in this case; each row reads the stored value back. 3c000000 is 60,
  // and of 0500 0600 the second, 6, is KingBonus[1].
  CheckAll({
      {Opcode::MapEvent, "09 02", "", [&] { return state.BattleSuit == 2; }},
      {Opcode::Siege, "02 01 0900" + bo + "0000 3c000000", "", [&] { return state.SiegeRemain == 60; }},
      {Opcode::Mining, "11 02 0b000000 01", "", [&] { return state.MiningFoundItem == 11; }},
      {Opcode::Gamble, "02 0100" + bo + "0000 00", "", [&] { return state.GambleUsers == Texts{"Bo"}; }},
      {Opcode::Poll, "01 01000000" + bo + "01" + bo + "00", "'Bo' ", [&] { return state.PollAnswers == Texts{"Bo"}; }},
      {Opcode::Achieve, "04" + Zeros(16) + "05000000", "", [&] { return state.AchievePoints == 5; }},
      {Opcode::ExpSeal, "01 01", "", [&] { return state.ExpSealActive; }},
      {Opcode::Vanguard, "02 01 01" + bo, "", [&] { return state.VanguardNames == Texts{"Bo"}; }},
      {Opcode::CharacterBonus, "02 0500 0600", "changed ", [&] { return state.KingBonus[1] == 6; }},
  });
}

TEST_CASE_FIXTURE(Playing, "events and ranks") {
  Note("temple", events.OnTempleEvent);
  Note("joined", events.OnTempleJoinResult);
  // A second listener on the same event. It reads LastTempleRizad while the event is being told
  // and so proves that the number is set before: joining with 0500 gives 5, and the count of 7
  // after it is there on leaving.
  tokens.push_back(
      events.OnTempleJoinResult.Listen([this] { heard += fmt::format("with {} ", client.LastTempleRizad); }));
  // ffffff00 is 16777215, more than 16 bits can hold, and is told as 65535. The first argument is
  // 4 for kinds 1 and 3, 100 for kind 4, and 9 from the temple message itself.
  Note("counts", events.OnTempleCounter);
  Note("finish", events.OnTempleFinish);
  Note("refused", events.OnMonsterStoneFail);
  Note("timer", events.OnMonsterStoneTimer);
  Note("schedule", events.OnEventSchedule);
  Note("flag", events.OnBattleEventFlag);
  Note("score", events.OnBattleEventScore);
  Note("race", events.OnCrEvent, [](const QelCrEventData& race) { return race.Name; });
  Note("kills", events.OnCrKill);
  // The 3 isn't in the message: it's the Limit of the race told before. Without a race the same
  // message tells nothing, as the row ahead of the race shows.
  Note("done", events.OnCrCounter);
  Note("end", events.OnCrEnd);
  Note("list", events.OnRankList, [](const QelRankList& list) { return list.RankType; });
  Note("bulletin", events.OnRankBulletin);
  Note("clans", events.OnRankClan);
  Note("clanRace", events.OnRankClanRace);
  Note("users", events.OnRankUser);
  const std::string bo = "0200 426f";
  // The undocumented event kind 22 writes a log line with the whole message, 5F2201, and leaves
  // one byte unread.
  CheckAll({
      {Opcode::Event, "01 00" + bo + "05000000 ffffff00 00 09000000", "counts(4 5 65535) "},
      {Opcode::Event, "02 01", ""},
      {Opcode::Event, "03 05000000 06000000", "counts(4 5 6) "},
      {Opcode::Event, "05" + Zeros(8), ""},
      {Opcode::Event, "22 01", "", [&] { return Last() == "[Event] sub=34 undocumented body 5F2201"; }, 1},
      {Opcode::Event, "04 05000000 06000000", "counts(100 5 6) "},
      {Opcode::Event, "06 02", "refused(2) "},
      {Opcode::Event, "07 09 01 3c00" + bo + Zeros(32), "temple(9 60) ", [&] { return client.LastTempleRizad == 0; }},
      {Opcode::Event, "07 09 02 0500 0600", "joined(true 1 9) with 5 counts(9 5 6) "},
      {Opcode::Event, "07 09 05 0700 0800", "counts(9 7 8) "},
      {Opcode::Event, "07 09 04", "joined(false 1 9) with 7 "},
      {Opcode::Event, "07 09 06", "temple(9 0) ", [&] { return client.LastTempleEventId == 9; }},
      {Opcode::Event, "0a 00 3c000000", "timer(60) finish() "},
      {Opcode::Event, "3b 05 01 01 14 00" + bo + "0000", "schedule(1 of them) ",
       [] { return QelEventScheduleCatalog::Live()[0].Day == 0; }},
      {Opcode::BattleEvent, "0d 01", "flag(true) "},
      {Opcode::BattleEvent, "12 02 0500 0600 3c000000 01", "score(5 6 60 1) "},
      {Opcode::Radozoz, "05 3c00", "timer(60) "},
      {Opcode::CollectionRace, "03 0200", ""},
      {Opcode::CollectionRace, "01" + Written(QelCrEventData{.Limit = 3, .Name = "Run"}), "race(Run) "},
      {Opcode::CollectionRace, "02 05000000", "kills(0 5 of them) "},
      {Opcode::CollectionRace, "03 0200", "done(2 3) "},
      {Opcode::CollectionRace, "04", "end(false) ", [&] { return !client.LastCrEvent; }},
      {Opcode::Rank, Written(QelRankList{.RankType = 1}), "list(1) "},
      {Opcode::Rank, "06", ""},
      {Opcode::Rank, "64" + Written(QelRankBoardPackets::Bulletin{{{}}}), "bulletin(1 of them) "},
      {Opcode::Rank, "65" + Written(QelRankBoardPackets::ClanRanking{1, 1, {{}}}), "clans(1 1 1 of them) "},
      {Opcode::Rank, "66" + Written(QelRankBoardPackets::ClanRace{1, 1, 9, {{}}}), "clanRace(1 1 9 1 of them) "},
      {Opcode::Rank, "67" + Written(QelRankBoardPackets::UserRanking{1, 1, {{}}}), "users(1 1 1 of them) "},
  });
  // The schedule is shared, and a row above put one event in it.
  QelEventScheduleCatalog::Replace({});
}
