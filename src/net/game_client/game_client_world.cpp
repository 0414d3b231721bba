/*
 * Handles server messages about the world around the player, such as units, objects, warps, zones,
 * time and weather, and sends the matching requests. WorldRoutes ties an opcode to a handler in
 * World, to a plain Raise of an event, or to Keep, which writes into the shared QelIngressState.
 * The handlers read fields in wire order, then raise an event on game.Events or update shared
 * state such as QelPlayerState. Zone changes span several messages: a teleport switches periodic
 * work off and the loaded message switches it on again.
 */
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "kit/amount_text.h"
#include "kit/engine.h"
#include "model/chat/channel_state.h"
#include "model/chat/msg_bus.h"
#include "model/units/player_state.h"
#include "model/units/user_status_state.h"
#include "model/units/zone_ability_state.h"
#include "model/zones/warp_table.h"
#include "net/game_client/message_family.h"
#include "net/records/ingress_state.h"
#include "net/records/item_data.h"
#include "net/records/npc_info_packet.h"
#include "net/records/zone_records.h"
#include "net/wire/request_codes.h"

namespace {

bool IsOwn(int16_t socketId) { return socketId == QelPlayerState::Current().SocketId; }

}  // namespace

// Nested in QelGameClient, so the handlers may reach what the client keeps private. They are
// static and store nothing here between two messages.
struct QelGameClient::World {
  // The method is a template argument, so each instance is a plain function with the signature the
  // route table needs. No event is raised here.
  template <void (QelIngressState::*apply)(QelByteBuffer&)>
  static void Keep(QelGameClient&, QelByteBuffer& body) {
    (QelIngressState::Current().*apply)(body);
  }

  // ---- Units.

  static void Move(QelGameClient& game, QelByteBuffer& body) {
    // An int16_t id and four floats make 2 + 16 = 18 bytes. The later fields are optional; without
    // the target byte the listener gets an empty optional, which is not the same as false.
    if (!body.Has(18)) return;
    const auto who = body.Get<int16_t>();
    const auto [x, y, z, speed] = body.Get<std::array<float, 4>>();
    const bool moving = body.Opt<uint8_t>() != 0;
    const auto isTarget = body.Has(1) ? std::optional(body.Get<bool>()) : std::nullopt;
    body.Opt<std::array<float, 2>>();
    // A unit that is not moving is reported with speed 0, whatever speed the message gave.
    if (!IsOwn(who)) game.Events.OnUserMove(who, x, y, z, moving ? speed : 0, isTarget);
  }
  // The angle is in radians on the wire and in degrees in the event; SendRotate converts the other
  // way.
  static void Rotate(QelGameClient& game, QelByteBuffer& body) {
    if (!body.Has(6)) return;
    const auto who = body.Get<int16_t>();
    const auto yaw = body.Get<float>();
    if (!IsOwn(who)) game.Events.OnUserRotate(who, glm::degrees(yaw));
  }
  // Seeking a party raises two events, the special one and the general one. Only the own
  // character's stance is held back: type 1 with the own id raises nothing, type 2 with the own id
  // raises both.
  static void StateChange(QelGameClient& game, QelByteBuffer& body) {
    constexpr uint8_t kStance = 1, kSeeksParty = 2;
    if (!body.Has(7)) return;
    const auto who = body.Get<int16_t>();
    const auto type = body.Get<uint8_t>();
    const auto value = body.Get<uint32_t>();
    if (value == 1) body.Opt<uint32_t>();
    if (type == kSeeksParty) game.Events.OnRecruitPartyState(who, static_cast<uint8_t>(value));
    if (type != kStance || !IsOwn(who)) game.Events.OnUserStateChange(who, type, value);
  }
  static void UserLookChange(QelGameClient& game, QelByteBuffer& body) {
    if (!body.Has(11)) return;
    const auto who = body.Get<int16_t>();
    const auto slot = body.Get<uint8_t>();
    const auto itemId = body.Get<uint32_t>();
    const auto durability = wire::Nearest<uint16_t>(body.Get<int32_t>());
    if (!IsOwn(who)) game.Events.OnUserLook(who, slot, itemId, durability);
  }
  static void Helmet(QelGameClient& game, QelByteBuffer& body) {
    if (!body.Has(4)) return;
    // Declarators are initialised from left to right, so the helmet's byte is read before the
    // costume's.
    const auto hideHelmet = body.Get<bool>(), hideCostume = body.Get<bool>();
    const auto who = body.Get<int16_t>();
    if (IsOwn(who)) {
      QelPlayerState::Current().HideHelmet = hideHelmet;
      QelPlayerState::Current().HideMinerva = hideCostume;
    } else {
      game.Events.OnUserHelmet(who, hideHelmet, hideCostume);
    }
  }
  static void Effect(QelGameClient& game, QelByteBuffer& body) {
    if (!body.Has(6)) return;
    // The id is read in a statement of its own because C++ does not fix the order of call
    // arguments; two reads in one call could swap the fields.
    const auto who = body.Get<int16_t>();
    game.Events.OnEffect(who, body.Get<uint32_t>());
  }
  static void Pet(QelGameClient& game, QelByteBuffer& body) {
    enum : uint8_t { kInfo = 1, kLootOff = 3, kLootEnded = 4, kLootOn = 8 };
    // The reads rely on the short circuit: the second byte is taken only if the first is 1. An
    // accepted message starts with 1, 5 and the kind, the layout SendPetAutoLoot uses too.
    if (!body.Has(3) || body.Get<uint8_t>() != 1 || body.Get<uint8_t>() != 5) return;
    const auto kind = body.Get<uint8_t>();
    if (kind == kLootOff || kind == kLootEnded) game.Events.OnPetAutoLoot(false);
    if (kind == kLootOn) {
      game.Events.OnPetAutoLoot(true);
      LogInfo("[Pet] auto loot on");
    }
    if (kind == kInfo && body.Has(8)) PetInfo(game, body);
  }
  static void PetInfo(QelGameClient& game, QelByteBuffer& body) {
    body.Skip(6);
    body.Get<std::string>();  // its name
    if (!body.Has(54)) return;
    body.Skip(54);  // how it is: shown nowhere
    const auto items = body.Get<std::array<QelItemData, 4>>();
    game.Events.OnPetItem(items[3]);
  }

  // ---- Objects and gates.

  // Who used an object, and how: the log only shows it.
  template <class Detail>
  static int16_t ObjectUser(QelByteBuffer& body, std::string_view name, std::string& detail) {
    // The length needed depends on the detail: 3 bytes with a uint8_t, 4 with an int16_t, 6 with a
    // uint32_t. A shorter body gives None and leaves the detail text alone.
    if (!body.Has(2 + sizeof(Detail))) return QelSocketId::None;
    const auto who = body.Get<int16_t>();
    detail = fmt::format("{}={}", name, body.Get<Detail>());
    return who;
  }
  // The type decides what is read after the first two bytes: an id with a detail, an id alone, or
  // nothing. In the last case the user stays None.
  static void ObjectEvent(QelGameClient& game, QelByteBuffer& body) {
    constexpr uint8_t kGate = 5, kAnvil = 8, kTurns = 10, kShowsEffect = 11;
    if (!body.Has(2)) return;
    const auto type = body.Get<uint8_t>(), result = body.Get<uint8_t>();
    int16_t who = QelSocketId::None;
    std::string detail;
    if ((type >= 1 && type <= 4) || (type >= 12 && type <= 14)) who = ObjectUser<uint8_t>(body, "activate", detail);
    if (type == kAnvil || type == 9) who = body.Opt<int16_t>(who);
    if (type == kTurns) who = ObjectUser<int16_t>(body, "angle", detail);
    if (type == kShowsEffect) who = ObjectUser<uint32_t>(body, "fx", detail);
    LogInfo("[QelGame] ObjectEvent type={} result={} sid={} {}", type, result, who, detail);
    // Result 0 is a refusal and is told to the player, except for an anvil. The event follows in
    // any case: type 5 with result 0 shows the gate text, then raises OnObjectEvent(5, 0, None).
    if (type != kAnvil && result == 0)
      QelMsgBus::System(type == kGate ? "You cannot use this gate right now."
                                      : "You cannot use this object right now.");
    game.Events.OnObjectEvent(type, result, who);
  }
  static void WarpList(QelGameClient& game, QelByteBuffer& body) {
    if (!body.Has(1)) return;
    const auto sub = body.Get<uint8_t>();
    if (sub == 1 && body.Has(2)) return Destinations(game, body);
    if (sub != 2) return LogInfo("[QelGame] WarpList sub={} ignored ({} B)", sub, body.Remaining());
    const auto result = body.Opt<uint8_t>();
    // Only result 2 brings a minimum level; for other results the listener gets 0.
    const auto minLevel = result == 2 ? body.Opt<uint8_t>() : uint8_t{0};
    LogInfo("[QelGame] WarpList result={} minLv={} left={}", result, minLevel, body.Remaining());
    game.Events.OnWarpListResult(result, minLevel);
  }
  static void Destinations(QelGameClient& game, QelByteBuffer& body) {
    const auto count = body.Get<uint16_t>();
    const int zone = QelPlayerState::Current().Zone;
    // gateObjectFor may be unset, so it is tested before the call; the gate is then 0.
    const int gate = QelWarpTable::gateObjectFor ? QelWarpTable::gateObjectFor(QelWarpTable::OpenGate) : 0;
    std::vector<QelWarpInfo> places;
    // A row is one uint32_t id, 4 bytes. The log gives the rows taken beside the count announced,
    // so a difference shows.
    body.Rows(count, 4, [&] { places.push_back(QelWarpInfo::FromId(body.Get<uint32_t>(), zone, gate)); });
    LogInfo("[QelGame] WarpList count={} raw={} event={} zone={}", places.size(), count, QelWarpTable::OpenGate, zone);
    game.Events.OnWarpList(places);
  }

  // ---- Zones.

  static void ZoneAbility(QelGameClient&, QelByteBuffer& body) {
    const auto sub = body.Opt<uint8_t>();
    if (sub == 2 && body.Has(2)) {
      const auto type = body.Get<uint8_t>();
      QelUserStatusState::Apply(type, body.Get<uint8_t>());
    }
    if (sub != 1 || !body.Has(4)) return;
    // zone is bound to the result of the assignment to Current, so the log below shows what was
    // stored.
    const auto& zone = QelZoneAbilityState::Current = body.Get<QelZoneAbilityState>();
    QelChannelState::SetCount(body.Opt<uint8_t>());
    LogInfo("[ZoneAbility] trade={} type={} talk={} tariff={}", zone.TradeOtherNation, zone.ZoneType,
            zone.TalkOtherNation, zone.Tariff);
  }
  static void ZoneChange(QelGameClient& game, QelByteBuffer& body) {
    enum : uint8_t { kLoaded = 2, kTeleport, kChannel };
    const auto sub = body.Opt<uint8_t>();
    if (sub == kTeleport) {
      const auto to = body.Get<QelZoneChangeTeleportPacket>();
      LogInfo("[QelGame] ZoneChangeTeleport zone={} ch={} pos=({:.1f},{:.1f},{:.1f})", to.ZoneId, to.Channel, to.X,
              to.Y, to.Z);
      // Cleared before the event is raised, so listeners already find the periodic work off. The
      // loaded branch keeps the same order when it sets the flag.
      game.PeriodicEnabled = false;  // until the zone is loaded
      game._word.Forget();           // how long that takes is up to this device
      game.Events.OnZoneChangeTeleport(to);
    }
    if (sub == kLoaded) {
      LogInfo("[QelGame] ZoneChangeLoaded");
      game.PeriodicEnabled = true;
      game._word.Forget();
      game.Events.OnZoneChangeLoaded();
    }
    if (sub == kChannel && body.Has(1)) ChannelChange(game, body);
  }
  static void ChannelChange(QelGameClient& game, QelByteBuffer& body) {
    const auto result = body.Get<uint8_t>();
    // Success needs a count byte and a 32-bit channel, 1 + 4 = 5 bytes, and raises the channel
    // info before the change. A shorter body raises neither.
    if (result == 1) {
      if (!body.Has(5)) return;
      const auto count = body.Get<uint8_t>();
      const auto channel = body.Get<uint32_t>();
      LogInfo("[QelGame] Channel={}/{}", channel, count);
      game.Events.OnChannelInfo(count, channel);
      return game.Events.OnChannelChange(static_cast<int32_t>(channel));
    }
    const std::string refusal = ChannelRefusal(result, body);
    if (refusal.empty()) return LogInfo("[QelGame] ChannelChange result={}", result);
    QelMsgBus::System(refusal);
  }
  // Some results carry numbers for their text, so the body must stand right after the result byte.
  // Result 3 followed by the byte 60 gives "You need level 60 to enter this channel." An unknown
  // result gives an empty text, which the caller only logs.
  static std::string ChannelRefusal(uint8_t result, QelByteBuffer& body) {
    switch (result) {
      case 0: return "Channel change failed.";
      case 2: return "You cannot change channel during Lunar War.";
      case 3: return Fill("You need level {0} to enter this channel.", body.Opt<uint8_t>());
      case 4: return "You do not qualify for this channel.";
      case 5: {
        const auto total = body.Opt<int32_t>(), monthly = body.Opt<int32_t>();
        return Fill("You cannot enter with {0} national points / {1} monthly.", Grouped(total), Grouped(monthly));
      }
      case 6: return Fill("You can change channel again in {0} seconds.", body.Opt<uint32_t>());
      case 7: {
        const auto zone = body.Opt<uint8_t>(), count = body.Opt<uint8_t>();
        return Fill("You cannot enter zone {0}: only {1} characters are allowed per IP address.", zone, count);
      }
    }
    return "";
  }
  static void Time(QelGameClient& game, QelByteBuffer& body) {
    if (!body.Has(7)) return;
    const auto first = body.Get<uint16_t>();
    const auto rest = body.Get<std::array<uint8_t, 5>>();
    game.Events.OnServerTime(first, rest[0], rest[1], rest[2], rest[3], rest[4]);
  }
  static void Weather(QelGameClient& game, QelByteBuffer& body) {
    if (!body.Has(3)) return;
    const auto kind = body.Get<uint8_t>();
    game.Events.OnWeather(kind, body.Get<uint16_t>());
  }
  static void Warp(QelGameClient& game, QelByteBuffer& body) {
    if (!body.Has(12)) return;
    const auto [x, y, z] = body.Get<std::array<float, 3>>();
    LogInfo("[QelGame] Warp → ({:.1f},{:.1f},{:.1f})", x, y, z);
    game.Events.OnWarp(x, z);
    // The answer has no fields and goes out after the event, so the listeners have been told
    // first.
    game.Send(Opcode::Warp);
  }
};

// The table is static, so a Routes that refers to it stays valid after the return. A new message
// of this group needs a row here besides its handler, or a Raise row if the event alone is enough.
QelGameClient::Routes QelGameClient::WorldRoutes() {
  static constexpr Route kRoutes[] = {
      {Opcode::Move, World::Move},
      {Opcode::Rotate, World::Rotate},
      {Opcode::StateChange, World::StateChange},
      {Opcode::UserLookChange, World::UserLookChange},
      {Opcode::Helmet, World::Helmet},
      {Opcode::Effect, World::Effect},
      {Opcode::Pet, World::Pet, "[Pet] parse failed: "},
      {Opcode::UserInOut, Raise<&QelGameEvents::OnUserInOut>},
      {Opcode::NpcInOut, Raise<&QelGameEvents::OnNpcInOut>},
      {Opcode::NpcMove, Raise<&QelGameEvents::OnNpcMove>, "[QelGame] NpcMove parse failed: "},
      {Opcode::UpdateRegionUpc, Raise<&QelGameEvents::OnRegionChange>},
      {Opcode::RequestUserIn, Raise<&QelGameEvents::OnReqUserIn>},
      {Opcode::UpdateRegionNpc, Raise<&QelGameEvents::OnNpcRegion>},
      {Opcode::RequestNpcIn, Raise<&QelGameEvents::OnNpcReqIn>},
      {Opcode::Time, World::Time},
      {Opcode::Weather, World::Weather},
      {Opcode::Warp, World::Warp, "[QelGame] Warp parse failed: "},
      {Opcode::ObjectEvent, World::ObjectEvent},
      {Opcode::WarpList, World::WarpList, "[QelGame] WarpList parse failed: "},
      {Opcode::ZoneAbility, World::ZoneAbility},
      {Opcode::ZoneChange, World::ZoneChange, "[QelGame] ZoneChange parse failed: "},
      {Opcode::MapEvent, World::Keep<&QelIngressState::ApplyMapEvent>},
      {Opcode::Siege, World::Keep<&QelIngressState::ApplySiege>},
      {Opcode::Mining, World::Keep<&QelIngressState::ApplyMiningPanel>},
      {Opcode::Gamble, World::Keep<&QelIngressState::ApplyGamble>},
      {Opcode::Poll, World::Keep<&QelIngressState::ApplyPoll>},
      {Opcode::Achieve, World::Keep<&QelIngressState::ApplyAchieve>},
      {Opcode::ExpSeal, World::Keep<&QelIngressState::ApplyExpSeal>},
      {Opcode::Vanguard, World::Keep<&QelIngressState::ApplyVanguard>},
      {Opcode::CharacterBonus, World::Keep<&QelIngressState::ApplyCharacterBonus>},
  };
  return kRoutes;
}

// When not moving, way, speed and move state go out as 0 whatever was passed in, while position,
// direction and yaw are sent as given. When moving, way is 3 for a continuous move and 1
// otherwise.
void QelGameClient::SendMove(bool moving, bool continuous, Vec3 pos, Vec3 dir, float speed, float yawRadians,
                             uint8_t moveState, float moveDelta, float attackDelta) {
  const uint8_t way = !moving ? 0 : continuous ? 3 : 1;
  // uint8_t{0} keeps the conditional a uint8_t; a plain 0 would make it an int and change the type
  // handed on. The deltas are capped at 1, so 1.7 goes out as 1 and 0.4 stays 0.4.
  SendHunting(Opcode::Move, QelGenieOpcode::Move, way, pos.x, pos.y, pos.z, dir.x, dir.y, dir.z, moving ? speed : 0.0f,
              yawRadians, moving ? moveState : uint8_t{0}, std::min(moveDelta, 1.0f), std::min(attackDelta, 1.0f));
}

void QelGameClient::SendRotate(float yawDegrees) {
  SendHunting(Opcode::Rotate, QelGenieOpcode::Rotate, glm::radians(yawDegrees));
}
// Sends the type and value that StateChange reads after the id. An own stance coming back raises
// no event there.
void QelGameClient::SendStateChange(uint8_t type, uint32_t value) { Send(Opcode::StateChange, type, value); }

void QelGameClient::SendReqUserIn(std::span<const int16_t> socketIds) {
  if (!socketIds.empty()) Send(Opcode::RequestUserIn, ListOf<uint32_t>(socketIds));
}

void QelGameClient::SendReqNpcIn(std::span<const int16_t> serverIds) {
  if (!serverIds.empty()) Send(Opcode::RequestNpcIn, ListOf<uint32_t>(serverIds));
}

void QelGameClient::SendObjectEvent(int16_t eventIndex, int16_t npcServerId) {
  LogInfo("[QelGame] SendObjectEvent event={} npc={}", eventIndex, npcServerId);
  Send(Opcode::ObjectEvent, eventIndex, npcServerId);
}

void QelGameClient::SendWarpListSelect(uint16_t eventIndex, uint32_t warpId) {
  LogInfo("[QelGame] SendWarpListSelect event={} warp={}", eventIndex, warpId);
  Send(Opcode::WarpList, eventIndex, warpId);
}

void QelGameClient::SendZoneChange(uint8_t opcode) {
  LogInfo("[QelGame] SendZoneChange opcode={}", opcode);
  // Only the Loading request calls Begin, before it is sent. ZoneChange calls Forget on a teleport
  // and on the loaded message.
  if (opcode == QelZoneRequestOpcode::Loading) _word.Begin();
  Send(Opcode::ZoneChange, opcode);
}

void QelGameClient::SendChannelChange(uint32_t channelIndex) {
  LogInfo("[QelGame] SendChannelChange index={}", channelIndex);
  Send(Opcode::ZoneChange, QelZoneRequestOpcode::Channel, channelIndex);
}

// Without a valid own id nothing is sent. QelPlayerState is not changed here but in Helmet, when a
// message with the own id comes in.
void QelGameClient::SendHelmet(bool hideHelmet, bool hideMinerva) {
  const int16_t own = QelPlayerState::Current().SocketId;
  if (QelSocketId::IsValid(own)) Send(Opcode::Helmet, hideHelmet, hideMinerva, own);
}

void QelGameClient::SendHome() { Send(Opcode::Home); }

void QelGameClient::SendPetAutoLoot() {
  LogInfo("[Pet] C→S auto loot");
  Send(Opcode::Pet, uint8_t{1}, uint8_t{5}, uint8_t{8});
}
