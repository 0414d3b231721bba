/*
 * Turns server messages about fighting, skills, class changes, premium time and duels into events,
 * player state and chat lines, and sends the player's matching requests. CombatRoutes pairs an
 * opcode with a handler, which reads its fields from the body in wire order. Several handlers
 * write QelPlayerState first and raise the event afterwards, so listeners see the new values. Many
 * messages open with a sub code that decides how the remaining bytes are read. The Send methods
 * write the opcode and fields and return without waiting; an answer comes back later through the
 * routes.
 */
#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "kit/amount_text.h"
#include "kit/code_text.h"
#include "kit/early_queue.h"
#include "kit/engine.h"
#include "model/chat/msg_bus.h"
#include "model/skills/skill_timing.h"
#include "model/units/player_state.h"
#include "net/game_client/message_family.h"
#include "net/records/chat_packet.h"
#include "net/records/ingress_state.h"
#include "net/records/magic_packet.h"
#include "net/records/my_info_packet.h"
#include "net/records/target_hp_packet.h"

namespace {

// Added to Clock::Real() when a rival is assigned, so a clock at 1000 gives a RivalUntil of 1300.
constexpr float kRivalrySec = 300;

// What has to follow the first code of a message about skills. A shorter one is passed over.
size_t LeastMagicBytes(uint8_t sub) {
  using namespace QelMagicOpcode;
  // The numbers are sums of the fields that Magic reads after the sub code. PatternInfo, for
  // example, needs 4 + 1 + 1 + 8 = 14 bytes. Codes not listed get 0 and pass the check with any
  // length, so a new case with fixed fields needs an entry here too.
  switch (sub) {
    case Type4BuffType:
    case FailTransformation: return 1;
    case Type4Extend:
    case TransformationList: return 4;
    case Casting:
    case Flying:
    case Effecting:
    case Fail:
    case Cancel:
    case EffectingRegion:
    case DurationChange: return 8;
    case PatternInfo: return 14;
  }
  return 0;
}

}  // namespace

// Being nested in QelGameClient, these static handlers can use its private members, such as the
// queue that MyInfo empties. They hold no state themselves; what must last goes into the client or
// the shared player and ingress state.
struct QelGameClient::Combat {
  static void MyInfo(QelGameClient& game, QelByteBuffer& body) {
    const auto info = body.Get<QelMyInfoPacket>();
    // Counts occupied slots for the log line below; the event gets the full packet.
    const auto filled = [](const auto& slots) {
      return std::ranges::count_if(slots, [](const QelItemData& item) { return !item.IsEmpty(); });
    };
    LogInfo("[QelGame] MyInfo name='{}' lv={} hp={}/{} gold={} equip={} bag={} genie={}h remain={}", info.Name,
            info.Level, info.Hp, info.HpMax, info.Gold, filled(info.Equipped), filled(info.Inventory), info.GenieHours,
            body.Remaining());
    game.Events.OnMyInfo(info);
    // Messages held back until the player's own data arrived are now run through Handle, as if
    // just received. This has to come after OnMyInfo, because their handlers and listeners may
    // rely on the data it delivers.
    game._beforeMyInfo->Deliver([&](QelPacket& message) { game.Handle(message); });
  }
  static void Dead(QelGameClient& game, QelByteBuffer& body) {
    if (body.Has(2)) game.Events.OnDead(body.Get<int16_t>());
  }
  static void Regene(QelGameClient& game, QelByteBuffer& body) {
    if (body.Has(12)) game.Events.OnRegene(body.Get<QelRegenePacket>());
  }
  static void TargetHp(QelGameClient& game, QelByteBuffer& body) {
    const auto message = body.Get<QelTargetHpMessage>();
    // Sub decides which member of the message counts: Damage, MarkSid or Hostile. Each case
    // returns, so the log line after the switch is reached just for unknown codes.
    switch (message.Sub) {
      case QelTargetHpOpcode::Damage: return game.Events.OnTargetHp(message.Damage);
      case QelTargetHpOpcode::Mark:
        // Stored before the event, so a listener that reads the client sees the new mark.
        game.PartyLeaderTargetSid = message.MarkSid;
        return game.Events.OnPartyLeaderTarget(message.MarkSid);
      case QelTargetHpOpcode::HostileList: return game.Events.OnTargetFlags(message.Hostile);
    }
    LogInfo("[QelGame] TargetHp unknown sub={}", static_cast<int>(message.Sub));
  }

  // ---- Skills.

  static void Magic(QelGameClient& game, QelByteBuffer& body) {
    const auto sub = body.Opt<uint8_t>();
    // Checked once here, so the cases below can use Get without testing the length of their fixed
    // fields. A message that is too short is dropped without an event.
    if (!body.Has(LeastMagicBytes(sub))) return;
    const auto& events = game.Events;
    switch (sub) {
      case QelMagicOpcode::Casting:
      case QelMagicOpcode::Flying:
      case QelMagicOpcode::Effecting:
      case QelMagicOpcode::Fail: return Cast(events, sub, body);
      case QelMagicOpcode::Type4BuffType: return events.OnBuffExpired(body.Get<uint8_t>());
      case QelMagicOpcode::Cancel: {
        const auto skillId = body.Get<uint32_t>();
        // The second field names whose buff was cancelled. The event is raised just when that id
        // may be the current player's, so cancellations on others are ignored.
        if (QelPlayerState::Current().MayBe(body.Get<int32_t>())) events.OnBuffCancelled(skillId);
        return;
      }
      case QelMagicOpcode::CancelTransformation: return events.OnDisguiseEnded();
      case QelMagicOpcode::Type4Extend: return events.OnBuffExtended(body.Get<uint32_t>());
      case QelMagicOpcode::TransformationList: return events.OnDisguiseList(body.Get<uint32_t>());
      // Consumes the byte and raises nothing.
      case QelMagicOpcode::FailTransformation: return body.Skip(1);
      case QelMagicOpcode::EffectingRegion: return HitRegion(events, body);
      case QelMagicOpcode::DurationChange: {
        // Read in a statement of its own because C++ leaves the evaluation order of function
        // arguments open. Two Get calls inside one argument list could swap the id and the
        // duration.
        const auto skillId = body.Get<uint32_t>();
        return events.OnBuffDuration(skillId, static_cast<float>(body.Get<int32_t>()));
      }
      // This code has no entry in LeastMagicBytes, so the body is handed over with no minimum
      // length checked.
      case QelMagicOpcode::ReCastTimeChange: return QelSkillTiming::ReadRecast(body);
      case QelMagicOpcode::PatternInfo: {
        const auto pattern = body.Get<int32_t>();
        const auto index = body.Get<int8_t>();
        const auto bits = body.Get<uint8_t>();
        // The double may be read inside the call because the three fields before it have already
        // been taken from the body.
        return events.OnSkillPattern(pattern, index, bits, body.Get<double>());
      }
    }
  }
  static void Cast(const QelGameEvents& events, uint8_t sub, QelByteBuffer& body) {
    auto magic = body.Get<QelMagicPacket>();
    // Magic has already consumed the sub code, so it is put back into the packet for listeners to
    // tell casting, flying, effecting and failing apart. Failures are passed on just for a caster
    // who may be the current player, while the other three are passed on for any caster.
    magic.Sub = sub;
    if (sub != QelMagicOpcode::Fail)
      events.OnMagic(magic);
    else if (QelPlayerState::Current().MayBe(magic.CasterId))
      events.OnMagicFail(magic);
  }
  static void HitRegion(const QelGameEvents& events, QelByteBuffer& body) {
    const auto skillId = body.Get<uint32_t>();
    const auto count = body.Get<uint32_t>();
    std::vector<int16_t> hit;
    // Each row is one int16_t, hence the row size of 2; a count of 3 stands for 6 bytes of
    // targets.
    body.Rows(count, 2, [&] { hit.push_back(body.Get<int16_t>()); });
    events.OnMagicRegion(skillId, hit);
  }

  // ---- Class, points and ranks.

  static void ClassChange(QelGameClient& game, QelByteBuffer& body) {
    const auto sub = body.Opt<uint8_t>();
    // Every case returns. A sub code without a case falls out of the switch to the last line,
    // which reads one result byte and raises the general OnClassChange.
    switch (sub) {
      case QelClassChangeOpcode::AllPointChange: {
        const auto answer = body.Get<QelAllPointChangePacket>();
        // Listeners get the detailed answer first and then the general OnClassChange with the same
        // result. AllSkillPtChange keeps the same order.
        game.Events.OnAllPointChange(answer);
        return game.Events.OnClassChange(sub, answer.Result);
      }
      case QelClassChangeOpcode::AllSkillPtChange: return AllSkillPtChange(game, body);
      case QelClassChangeOpcode::ChangeMoneyReq: {
        const auto kind = body.Opt<uint8_t>();
        const auto coins = body.Opt<int32_t>();
        LogInfo("[QelGame] ClassChange price kind={} coins={}", kind, coins);
        return game.Events.OnClassChangePrice(kind, coins);
      }
      case QelClassChangeOpcode::PromoteNovice: {
        const auto who = body.Opt<int16_t>();
        // This byte is not used but has to be consumed, otherwise the value after it would be read
        // one byte too early.
        body.Opt<uint8_t>();
        const auto value = body.Opt<uint16_t>();
        // A message without a valid socket id is taken as meant for this player; one with a valid
        // id counts just if it may be the player's own.
        if (!QelSocketId::IsValid(who) || QelPlayerState::Current().MayBe(who)) game.Events.OnClassChange(sub, value);
        return;
      }
      case QelClassChangeOpcode::ChangeUserSymbol: {
        auto& player = QelPlayerState::Current();
        // A missing symbol becomes -1. Both fields are written before Changed and the event, so no
        // listener sees one new and one old symbol.
        player.TovriksSymbol = body.Opt<int16_t>(-1);
        player.PersonalSymbol = body.Opt<int16_t>(-1);
        player.Changed();
        return game.Events.OnUserSymbolChange(player.TovriksSymbol, player.PersonalSymbol);
      }
      case QelClassChangeOpcode::ChangeAuthority: return ChangeAuthority(game, body);
      // This case and the next parse the body straight into their own event; the general
      // OnClassChange does not follow.
      case QelClassChangeOpcode::PointChange: return RaiseParsed(game.Events.OnPointChange, body);
      case QelClassChangeOpcode::SkillPointChange: return RaiseParsed(game.Events.OnSkillPtChange, body);
    }
    game.Events.OnClassChange(sub, body.Opt<uint8_t>());
  }
  static void AllSkillPtChange(QelGameClient& game, QelByteBuffer& body) {
    auto& skills = QelPlayerState::Current().Skills;
    const auto result = body.Opt<uint8_t>();
    const auto coins = wire::Nearest<uint32_t>(body.Opt<int32_t>());
    // The skill points are replaced just on result 1, with the current ones passed as the
    // fallback. On any other result skills[0] in the event below is still the old value.
    if (result == 1) skills = body.Opt(skills);
    game.Events.OnAllSkillPtChange(result, coins, skills[0]);
    game.Events.OnClassChange(QelClassChangeOpcode::AllSkillPtChange, result);
  }
  static void ChangeAuthority(QelGameClient& game, QelByteBuffer& body) {
    const auto who = body.Opt<int16_t>(QelSocketId::None);
    const auto authority = body.Opt<uint8_t>(QelAuthorityType::User);
    if (!QelSocketId::IsValid(who)) return;
    // ApplyAuthority gets the first chance at the change. The event is raised just when it returns
    // false, so a change it takes over is not announced here as well.
    if (!QelIngressState::Current().ApplyAuthority(who, authority)) game.Events.OnUserAuthority(who, authority);
  }
  static void ClanDuty(QelGameClient& game, QelByteBuffer& body) {
    // The 4 bytes are the leading code, a two-byte socket id and the duty. The length is tested
    // first, so the code is not read from a shorter body; codes other than 1 are ignored.
    if (!body.Has(4) || body.Get<uint8_t>() != 1) return;
    const auto who = body.Get<int16_t>();
    const auto duty = body.Get<uint8_t>();
    // The player's own duty is also kept as Fame, before the event goes out. The event itself is
    // raised for whoever the message names.
    if (auto& player = QelPlayerState::Current(); who == player.SocketId) {
      player.Fame = duty;
      player.Changed();
    }
    game.Events.OnUserDuty(who, duty);
  }
  static void Premium(QelGameClient& game, QelByteBuffer& body) {
    const auto sub = body.Opt<uint8_t>();
    if (sub == QelPremiumOpcode::SwitchPremium) QelIngressState::Current().ApplyPremiumSwitch(body);
    if (sub == QelPremiumOpcode::Clan) QelIngressState::Current().ApplyPremiumClan(body);
    // The switch and clan forms are finished by the ingress state above; just the Normal form
    // carries the list read below.
    if (sub != QelPremiumOpcode::Normal) return;
    std::vector<QelPremiumEntry> premiums;
    const auto count = body.Opt<uint8_t>();
    // A row is a one-byte type and a two-byte time, 3 bytes in all. With a count of 2 the rows
    // take 6 bytes, and the entry in use is the byte after them, so it must be read last.
    body.Rows(count, 3, [&] {
      const auto type = body.Get<uint8_t>();
      premiums.push_back({type, wire::Nearest<int16_t>(body.Get<uint16_t>())});
    });
    const auto inUse = wire::Nearest<uint8_t>(body.Opt<int8_t>());
    // OnPremiumInfo carries no data, so the state has to be filled before it is raised.
    QelPlayerState::Current().ApplyPremiumInfo(std::move(premiums), inUse);
    game.Events.OnPremiumInfo();
  }

  // ---- Players against each other.

  static void Challenge(QelGameClient& game, QelByteBuffer& body) {
    // TextFor looks the sub code up here and Fill puts the name at {0}: PvpAccept with the name
    // Zed gives "Zed accepted the duel." The event is raised after the text, whatever the sub
    // code.
    static constexpr CodeText kTexts[] = {
        {QelChallengeOpcode::PvpRequest, "{0} has challenged you to a duel."},
        {QelChallengeOpcode::PvpCancel, "Duel request cancelled."},
        {QelChallengeOpcode::PvpAccept, "{0} accepted the duel."},
        {QelChallengeOpcode::PvpReject, "{0} rejected the duel."},
        {QelChallengeOpcode::PvpRequestSent, "Duel request sent to {0}."},
        {QelChallengeOpcode::GenericError, "Challenge failed."},
        {QelChallengeOpcode::ZoneError, "You cannot challenge in this zone."},
        {QelChallengeOpcode::ClanError, "Clan challenge failed."},
    };
    const auto sub = body.Opt<uint8_t>();
    const auto name = body.Opt<std::string>();
    QelMsgBus::System(Fill(TextFor(kTexts, sub), name));
    game.Events.OnChallenge(sub, name);
  }
  // Works through the player state and system messages alone, which is why the client parameter is
  // unnamed. The sub code matches at most one of the blocks.
  static void Pvp(QelGameClient&, QelByteBuffer& body) {
    enum : uint8_t { kRival = 1, kRivalryEnds = 2, kAnger = 5, kAngerEnds = 6 };
    auto& player = QelPlayerState::Current();
    const auto sub = body.Opt<uint8_t>();
    if (sub == kRival) Rival(body);
    if (sub == kRivalryEnds) {
      SetRival(QelSocketId::None, "", 0, "", 0);
      QelMsgBus::System("Your rivalry has ended.");
    }
    if (sub == kAnger && body.Has(2)) {
      body.Fields(player.AngerGauge, player.AngerFull);
      player.Changed();
      if (player.AngerFull) QelMsgBus::System("Anger gauge is full.");
    }
    if (sub == kAngerEnds) {
      // Tested before the fields are cleared, so a repeated end message on an already empty gauge
      // prints nothing.
      if (player.AngerGauge != 0 || player.AngerFull) QelMsgBus::System("Anger gauge reset.");
      player.AngerGauge = 0;
      player.AngerFull = false;
      player.Changed();
    }
  }
  static void Rival(QelByteBuffer& body) {
    const auto who = body.Opt<int16_t>();
    const auto clanId = body.Opt<uint16_t>();
    // A clan id of 0 means the next number and the clan name are not in the message. With a clan,
    // both must be consumed even though the number is dropped, or the rival's name would be read
    // from the wrong place.
    if (clanId != 0) body.Opt<uint16_t>();
    const auto clan = clanId != 0 ? body.Opt<std::string>() : "";
    // Leaving here keeps the previous rival untouched, since nothing has been written to the
    // player yet.
    if (!body.Has(2)) return;
    const auto name = body.Get<std::string>();
    body.Opt<std::array<int16_t, 2>>();
    SetRival(who, name, clanId, clan, static_cast<float>(Clock::Real()) + kRivalrySec);
    QelMsgBus::System(name.empty() ? "A rival has been assigned." : "Your rival is " + name + ".");
  }
  // Assigning and ending a rivalry both come through here, so the five fields change together and
  // Changed is called once, after the last of them.
  static void SetRival(int16_t who, const std::string& name, uint16_t clanId, const std::string& clan, float until) {
    auto& player = QelPlayerState::Current();
    player.RivalSocket = who;
    player.RivalName = name;
    player.RivalClanId = clanId;
    player.RivalClanName = clan;
    player.RivalUntil = until;
    player.Changed();
  }
  static void SpChange(QelGameClient& game, QelByteBuffer& body) {
    if (!body.Has(2)) return;
    // Declarators in one statement are evaluated from left to right, so sub is read before kind.
    const auto sub = body.Get<uint8_t>(), kind = body.Get<uint8_t>();
    if (sub == 2 && kind == 1 && body.Has(4))
      QelMsgBus::DamageAbsorbed(fmt::format("Absorbed damage: {}", Grouped(body.Get<int32_t>())));
    // Here kind is read but plays no part; the two numbers take 4 bytes each.
    if (sub == 1 && body.Has(8)) {
      const auto [first, second] = body.Get<std::array<int32_t, 2>>();
      game.Events.OnSpChange(first, second);
    }
  }
  static void KillAssist(QelGameClient& game, QelByteBuffer& body) {
    const auto sub = body.Opt<uint8_t>();
    if (sub == 1) Kills(game, body);
    if (sub != 2 || !body.Has(3)) return;
    static constexpr std::string_view kPraise[] = {"Nice", "Good", "Great", "Perfect"};
    const auto kind = body.Get<uint8_t>();
    const auto count = body.Get<uint16_t>();
    // The kind comes from the wire, so it is checked against the table size before indexing. Kind
    // 2 with a count of 7 gives "Great assist (7)."; from 4 upwards the word is "Assist".
    QelMsgBus::System(fmt::format("{} assist ({}).", kind < std::size(kPraise) ? kPraise[kind] : "Assist", count));
  }
  static void Kills(QelGameClient& game, QelByteBuffer& body) {
    constexpr uint8_t kForEverybody = 2;
    // Covers the kind, the two skipped bytes and the first two bytes of the name. As the name's
    // length varies, the 3 bytes after it, one skipped and two for the count, are checked
    // separately.
    if (!body.Has(5)) return;
    const auto kind = body.Get<uint8_t>();
    body.Skip(2);
    const auto name = body.Get<std::string>();
    if (!body.Has(3)) return;
    body.Skip(1);
    const std::string line =
        fmt::format("{} — {} kills.", name.empty() ? "Someone" : name, Grouped(body.Get<uint16_t>()));
    // Kind 2 goes to public chat and the notice lines; other kinds end here as a system message.
    if (kind != kForEverybody) return QelMsgBus::System(line);
    QelMsgBus::PostChat(line, {0.75f, 1, 0.45f}, QelChatType::Public);
    game.Events.OnNoticeLines({line});
  }

  static void ConcurrentUserCount(QelGameClient& game, QelByteBuffer& body) {
    if (!body.Has(2)) return;
    game.ConcurrentUsers = body.Get<uint16_t>();
    game.Events.OnConcurrentUsers(game.ConcurrentUsers);
  }
};

// Raise entries parse the body straight into the named event, while Combat entries need logic of
// their own. The optional third field is the text for a failed parse. The table is static, so it
// outlives the call that returns it.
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
      {Opcode::MyInfo, Combat::MyInfo, "[QelGame] MyInfo parse failed: "},
      {Opcode::Magic, Combat::Magic, "[QelGame] MagicProcess parse failed: "},
      {Opcode::ClassChange, Combat::ClassChange, "[QelGame] ClassChange parse failed: "},
      {Opcode::AuthorityChange, Combat::ClanDuty},
      {Opcode::Premium, Combat::Premium},
      {Opcode::Challenge, Combat::Challenge},
      {Opcode::Pvp, Combat::Pvp},
      {Opcode::SpChange, Combat::SpChange},
      {Opcode::KillAssistSystem, Combat::KillAssist},
      {Opcode::ConcurrentUserCount, Combat::ConcurrentUserCount},
  };
  return kRoutes;
}

void QelGameClient::SendAttack(int16_t targetId) {
  // Both the normal and the genie opcode are handed to SendHunting, along with a flag drawn at
  // random for each attack.
  SendHunting(Opcode::Attack, QelGenieOpcode::MainAttack, targetId, _attackRng.Below(2) == 1);
}

void QelGameClient::SendMagicProcess(uint8_t magicOpcode, uint32_t skillId, int16_t casterId, int16_t targetId,
                                     const std::array<int32_t, 9>& data) {
  SendHunting(Opcode::Magic, QelGenieOpcode::Magic, magicOpcode, skillId, casterId, targetId, data);
}

void QelGameClient::SendRegene(uint8_t type) { Send(Opcode::Regene, type); }
void QelGameClient::SendTargetHp(int16_t targetId, bool echo) { Send(Opcode::TargetHp, targetId, echo); }

void QelGameClient::SendChallengePvp(std::string_view characterName) {
  // A blank name sends nothing, and spaces around a name are cut, so "  Zed " goes out as "Zed".
  if (!Blank(characterName)) Send(Opcode::Challenge, QelChallengeOpcode::PvpRequest, Trim(characterName));
}

// The code goes out as given, so the caller must pass a QelChallengeOpcode value.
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
  // ClassChange has no case for RebStatReset, so an answer with that sub code reaches listeners as
  // a plain OnClassChange with one result byte.
  Send(Opcode::ClassChange, QelClassChangeOpcode::RebStatReset);
}

void QelGameClient::SendPointChange(uint8_t type, int16_t delta) {
  // Types 1 to 5 become 0 to 4, so 3 is sent as 2; values outside that range are sent unchanged.
  const uint8_t stat = type >= 1 && type <= 5 ? type - 1 : type;  // strength is 1 here and 0 on the wire
  // The 1 marks the form with one stat and its delta; SendPointChangeBulk uses 2 for the form with
  // all five.
  Send(Opcode::ClassChange, QelClassChangeOpcode::PointChange, uint8_t{1}, stat, delta);
}

void QelGameClient::SendPointChangeBulk(int16_t str, int16_t sta, int16_t dex, int16_t intel, int16_t cha) {
  // With nothing to change no message is sent. Otherwise all five values go out, zeros included,
  // because their position alone tells which stat each belongs to.
  if (str == 0 && sta == 0 && dex == 0 && intel == 0 && cha == 0) return;
  LogInfo("[QelGame] PointChange bulk str={} sta={} dex={} int={} cha={}", str, sta, dex, intel, cha);
  Send(Opcode::ClassChange, QelClassChangeOpcode::PointChange, uint8_t{2}, str, sta, dex, intel, cha);
}

void QelGameClient::SendSkillPtChange(uint8_t category) {
  Send(Opcode::ClassChange, QelClassChangeOpcode::SkillPointChange, uint8_t{1}, category);
}

// The server saves by itself.
void QelGameClient::SendDataSave() { LogInfo("[QelGame] SendDataSave (ZARN: no-op)"); }
