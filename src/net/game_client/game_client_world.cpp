#include "engine/log.h"
#include "kit/engine.h"
#include "net/game_client/game_client.h"
#include "net/records/ingress_state.h"
#include "net/records/npc_info_packet.h"
#include "world/units/model/player_state.h"

struct QelGameClient::World {
  template <void (QelIngressState::*apply)(QelByteBuffer&)>
  static void Keep(QelGameClient&, QelByteBuffer& body) {
    (QelIngressState::Current().*apply)(body);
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
    game.Send(Opcode::Warp);
  }
};

QelGameClient::Routes QelGameClient::WorldRoutes() {
  static constexpr Route kRoutes[] = {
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

void QelGameClient::SendMove(bool moving, bool continuous, Vec3 pos, Vec3 dir, float speed, float yawRadians, uint8_t moveState,
                             float moveDelta, float attackDelta) {
  const uint8_t way = !moving ? 0 : continuous ? 3 : 1;
  SendHunting(Opcode::Move, QelGenieOpcode::Move, way, pos.x, pos.y, pos.z, dir.x, dir.y, dir.z, moving ? speed : 0.0f, yawRadians,
              moving ? moveState : uint8_t{0}, std::min(moveDelta, 1.0f), std::min(attackDelta, 1.0f));
}

void QelGameClient::SendRotate(float yawDegrees) { SendHunting(Opcode::Rotate, QelGenieOpcode::Rotate, glm::radians(yawDegrees)); }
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
  Send(Opcode::ZoneChange, opcode);
}

void QelGameClient::SendChannelChange(uint32_t channelIndex) {
  LogInfo("[QelGame] SendChannelChange index={}", channelIndex);
  Send(Opcode::ZoneChange, uint8_t{4}, channelIndex);
}

void QelGameClient::SendHelmet(bool hideHelmet, bool hideMinerva) {
  const int16_t own = QelPlayerState::Current().SocketId;
  if (QelSocketId::IsValid(own)) Send(Opcode::Helmet, hideHelmet, hideMinerva, own);
}

void QelGameClient::SendHome() { Send(Opcode::Home); }

void QelGameClient::SendPetAutoLoot() {
  LogInfo("[Pet] C→S auto loot");
  Send(Opcode::Pet, uint8_t{1}, uint8_t{5}, uint8_t{8});
}
