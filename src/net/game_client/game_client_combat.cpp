#include "engine/log.h"
#include "engine/text.h"
#include "kit/engine.h"
#include "net/game_client/game_client.h"
#include "net/records/own_character_records.h"
#include "net/records/target_hp_packet.h"

struct QelGameClient::Combat {
  static void Dead(QelGameClient& game, QelByteBuffer& body) {
    if (body.Has(2)) game.Events.OnDead(body.Get<int16_t>());
  }
  static void Regene(QelGameClient& game, QelByteBuffer& body) {
    if (body.Has(12)) game.Events.OnRegene(body.Get<QelRegenePacket>());
  }
  static void TargetHp(QelGameClient& game, QelByteBuffer& body) {
    const auto message = body.Get<QelTargetHpMessage>();
    switch (message.Sub) {
      case QelTargetHpOpcode::Damage: return game.Events.OnTargetHp(message.Damage);
      case QelTargetHpOpcode::Mark: game.PartyLeaderTargetSid = message.MarkSid; return game.Events.OnPartyLeaderTarget(message.MarkSid);
      case QelTargetHpOpcode::HostileList: return game.Events.OnTargetFlags(message.Hostile);
    }
    LogInfo("[QelGame] TargetHp unknown sub={}", static_cast<int>(message.Sub));
  }
  static void ConcurrentUserCount(QelGameClient& game, QelByteBuffer& body) {
    if (!body.Has(2)) return;
    game.ConcurrentUsers = body.Get<uint16_t>();
    game.Events.OnConcurrentUsers(game.ConcurrentUsers);
  }
};

QelGameClient::Routes QelGameClient::CombatRoutes() {
  static constexpr Route kRoutes[] = {
      {Opcode::Attack, Raise<&QelGameEvents::OnAttack>, "[QelGame] Attack parse failed: "},
      {Opcode::Dead, Combat::Dead},
      {Opcode::Regene, Combat::Regene, "[QelGame] Regene parse failed: "},
      {Opcode::HpChange, Raise<&QelGameEvents::OnHpChange>},
      {Opcode::MspChange, Raise<&QelGameEvents::OnMpChange>},
      {Opcode::ExpChange, Raise<&QelGameEvents::OnExpChange>, "[QelGame] ExpChange parse failed: "},
      {Opcode::LevelChange, Raise<&QelGameEvents::OnLevelChange>, "[QelGame] LevelChange parse failed: "},
      {Opcode::TargetHp, Combat::TargetHp, "[QelGame] TargetHp parse failed: "},
      {Opcode::LoyaltyChange, Raise<&QelGameEvents::OnLoyaltyChange>, "[QelGame] LoyaltyChange parse failed: "},
      {Opcode::ConcurrentUserCount, Combat::ConcurrentUserCount},
  };
  return kRoutes;
}

void QelGameClient::SendAttack(int16_t targetId) {
  SendHunting(Opcode::Attack, QelGenieOpcode::MainAttack, targetId, _attackRng.Below(2) == 1);
}

void QelGameClient::SendMagicProcess(uint8_t magicOpcode, uint32_t skillId, int16_t casterId, int16_t targetId,
                                     const std::array<int32_t, 9>& data) {
  SendHunting(Opcode::Magic, QelGenieOpcode::Magic, magicOpcode, skillId, casterId, targetId, data);
}

void QelGameClient::SendRegene(uint8_t type) { Send(Opcode::Regene, type); }
void QelGameClient::SendTargetHp(int16_t targetId, bool echo) { Send(Opcode::TargetHp, targetId, echo); }

void QelGameClient::SendChallengePvp(std::string_view characterName) {
  if (!Blank(characterName)) Send(Opcode::Challenge, QelChallengeOpcode::PvpRequest, Trim(characterName));
}

void QelGameClient::SendChallengeReply(uint8_t op) { Send(Opcode::Challenge, op); }

void QelGameClient::SendClassChangeReq() {
  LogInfo("[QelGame] SendClassChangeReq");
  Send(Opcode::ClassChange, QelClassChangeOpcode::Req);
}

void QelGameClient::SendAllPointChange() {
  LogInfo("[QelGame] SendAllPointChange");
  Send(Opcode::ClassChange, QelClassChangeOpcode::AllPointChange);
}

void QelGameClient::SendAllSkillPtChange() {
  LogInfo("[QelGame] SendAllSkillPtChange");
  Send(Opcode::ClassChange, QelClassChangeOpcode::AllSkillPtChange);
}

void QelGameClient::SendAllRebirthPointChange() {
  LogInfo("[QelGame] SendAllRebirthPointChange");
  Send(Opcode::ClassChange, QelClassChangeOpcode::RebStatReset);
}

void QelGameClient::SendPointChange(uint8_t type, int16_t delta) {
  const uint8_t stat = type >= 1 && type <= 5 ? type - 1 : type;  // strength is 1 here and 0 on the wire
  Send(Opcode::ClassChange, QelClassChangeOpcode::PointChange, uint8_t{1}, stat, delta);
}

void QelGameClient::SendPointChangeBulk(int16_t str, int16_t sta, int16_t dex, int16_t intel, int16_t cha) {
  if (str == 0 && sta == 0 && dex == 0 && intel == 0 && cha == 0) return;
  LogInfo("[QelGame] PointChange bulk str={} sta={} dex={} int={} cha={}", str, sta, dex, intel, cha);
  Send(Opcode::ClassChange, QelClassChangeOpcode::PointChange, uint8_t{2}, str, sta, dex, intel, cha);
}

void QelGameClient::SendSkillPtChange(uint8_t category) {
  Send(Opcode::ClassChange, QelClassChangeOpcode::SkillPointChange, uint8_t{1}, category);
}

// The server saves by itself.
void QelGameClient::SendDataSave() { LogInfo("[QelGame] SendDataSave (ZARN: no-op)"); }
