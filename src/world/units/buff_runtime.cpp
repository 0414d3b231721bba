/*
 * Keeps the list of buffs and curses on the own character and derives speed factors, effects and
 * the stealth display from it. What the server says passes through Hear and waits in _told until a
 * player is bound and his socket id is valid; for buffs, Take then calls ApplyType4. Assume enters
 * a buff ahead of the server's word, and TakeBack undoes that. Removals go through EndWhere, which
 * stops the effect too, and Recalc must follow whenever entries come or go.
 */
#include "world/units/buff_runtime.h"

#include "engine/base/clock.h"
#include "fx/fx_mgr.h"
#include "model/chat/msg_bus.h"
#include "model/skills/skill_database.h"
#include "model/skills/skill_kinds.h"
#include "model/texts/zarn_tables.h"
#include "model/units/player_state.h"
#include "model/units/user_status_state.h"
#include "net/game_client/game_client.h"
#include "net/records/magic_packet.h"
#include "net/session/net_session.h"
#include "net/wire/sub_opcodes.h"
#include "skills/skill_transform.h"
#include "world/avatar/anim/player_anim_driver.h"
#include "world/avatar/remote/stealth_visual.h"
#include "world/units/local_player.h"

namespace {

constexpr float kDefaultSeconds = 10;
constexpr int kSpeedFx = 10029;
constexpr int kScrollFx[] = {QelBuffRuntime::ScrollBodyFx, 702, 703};

bool IsSpeedType(int type) { return type == QelBuffRuntime::BuffSpeed || type == QelBuffRuntime::BuffSpeed2; }

// The first rule that fits wins, and a type given in the table goes before all others. State
// change 3 becomes BuffStateBase + 3, but 4 is detection. 0 means no type.
int ResolveBuffType(const QelSkillRow& skill) {
  if (skill.iBuffType > 0) return skill.iBuffType;
  if (skill.IsMoveSpeedBuff()) return QelBuffRuntime::BuffSpeed;
  if (skill.IsDurationHeal()) return QelBuffRuntime::BuffHot;
  if (!skill.IsStateBuff() || skill.iStateChange <= 0) return 0;
  return skill.iStateChange == 4 ? QelBuffRuntime::BuffDetect : QelBuffRuntime::BuffStateBase + skill.iStateChange;
}

// Only speed skills that don't come from items have a lasting effect here; 0 means none. A speed
// skill without a target effect of its own gets kSpeedFx.
int ResolveBuffFx(const QelSkillRow& skill) {
  if (!skill.IsMoveSpeedBuff() || QelBuffRuntime::IsScrollBodyBuff(skill)) return 0;
  if (std::ranges::count(kScrollFx, skill.iTargetFX)) return 0;
  return skill.iTargetFX > 0 ? skill.iTargetFX : kSpeedFx;
}

// A table type 4 skill with no type 4 duration that isn't a heal falls through to iDuration, and
// without that to 10 seconds.
float DurationOf(const QelSkillRow& skill) {
  if (skill.IsTableType(4) && skill.iType4Duration >= 1) return float(skill.iType4Duration);
  if (skill.IsDurationHeal() && skill.iType3Duration >= 1) return float(skill.iType3Duration);
  return skill.iDuration >= 1 ? float(skill.iDuration) : kDefaultSeconds;
}

// Whether the server means this entry when it says what has ended.
bool NamedByWire(const QelBuffEntry& buff, uint8_t code) {
  const auto typeIn = [&](std::initializer_list<int> types) { return std::ranges::count(types, buff.BuffType) > 0; };
  // A function, so that the table is searched only for the codes that need the skill. It can
  // return null, which is why each use tests it first.
  const auto row = [&] {
    QelSkillDatabase::EnsureLoaded();
    return QelSkillDatabase::Find(buff.SkillId);
  };
  switch (code) {
    case 9: return typeIn({909, 9});
    case 91: return typeIn({QelBuffRuntime::BuffHide, QelBuffRuntime::BuffStealth, 905, 906});
    case 92: return typeIn({QelBuffRuntime::BuffDetect});
    case 93: return typeIn({908});
    case 100: return row() && row()->IsDurationHeal();
    case 200: return row() && row()->IsTableType(3) && !row()->IsDurationHeal() && row()->iDuraDamage != 0;
    default: return buff.BuffType == code;
  }
}

// A speed of 60 percent counts as slowing, while 0 (none given) and 100 don't. So Speed lifts the
// first kind and Poison the rest.
bool CuredBy(const QelBuffEntry& curse, uint8_t statusType) {
  const bool slows = curse.MoveSpeedPct >= 1 && curse.MoveSpeedPct <= 99;
  switch (statusType) {
    case QelUserStatusState::Speed: return slows;
    case QelUserStatusState::Poison: return !slows;
    case QelUserStatusState::Dot: return !curse.HasStats();
    default: return false;
  }
}

}  // namespace

float QelBuffEntry::Remaining() const { return float(std::max(ExpireAt - Clock::Real(), 0.0)); }

void QelBuffRuntime::Created() {
  // A cure queues like the buffs do, so it can't overtake a curse that was told earlier and still
  // waits.
  QelUserStatusState::OnCured.Set(*this, [this](uint8_t type) { Hear([=, this] { HandleStatusCure(type); }); });
}

void QelBuffRuntime::Clear() {
  // Waiting news goes too, or it would bring buffs back after the clear.
  _told.clear();
  ExpireWhere([](const QelBuffEntry&) { return true; });
}

void QelBuffRuntime::Bind(QelLocalPlayer& player) {
  _player = player;
  // Entries can exist before a body is bound, so their effects start on it now. News that waited
  // is taken at the next Update or Hear.
  for (const QelBuffEntry& buff : _active) StartEffect(buff.FxId);
  Recalc();
}

// ---- Kinds of skill

bool QelBuffRuntime::IsDebuffSkill(const QelSkillRow& skill) {
  // A hostile skill that strikes without a duration leaves nothing to track.
  return IsHostileSkill(skill) && skill.iDuration >= 1 && (skill.IsTableType(4) || skill.iDuraDamage != 0);
}

bool QelBuffRuntime::IsTrackableBuff(const QelSkillRow& skill) {
  // Decides alone for hostile skills: one of table type 4 without a duration would otherwise pass
  // the next line.
  if (IsHostileSkill(skill)) return IsDebuffSkill(skill);
  if (skill.IsSelfBuffSkill() || skill.IsTableType(4) || skill.IsTableType(5)) return true;
  return skill.IsStateBuff() || skill.IsDurationHeal() || skill.iBuffType >= 1 || skill.iMaxHP >= 1 ||
         skill.iMoveSpeed > 0;
}

bool QelBuffRuntime::IsScrollBodyBuff(const QelSkillRow& skill) { return IsItemSkill(skill); }

// ---- Ending

template <class Test>
bool QelBuffRuntime::EndWhere(Test ends) {
  // Leaves Recalc to the caller, as AddEntry removes and adds and needs it just once, at the end.
  const size_t before = _active.size();
  // Runs from the back, so that erasing doesn't shift entries still to be tested. The test
  // precedes the decrement, so the unsigned index stops at 0.
  for (size_t i = before; i-- > 0;) {
    if (!ends(_active[i])) continue;
    StopEffectOf(_active[i]);
    _active.erase(_active.begin() + std::ptrdiff_t(i));
  }
  return _active.size() != before;
}

// Recalculates only if something went, so an Update in which nothing ends doesn't signal a change.
template <class Test>
void QelBuffRuntime::ExpireWhere(Test ends) {
  if (EndWhere(ends)) Recalc();
}

void QelBuffRuntime::StopEffectOf(const QelBuffEntry& buff) {
  // A speed buff stored without an effect id still stops kSpeedFx.
  if (buff.FxId > 0 || IsSpeedType(buff.BuffType)) StopEffect(buff.FxId > 0 ? buff.FxId : kSpeedFx);
}

void QelBuffRuntime::StartEffect(int fxId) {
  if (fxId < 1 || !_player) return;
  // Ends a running one first, so that the same effect doesn't play twice on the character.
  StopEffect(fxId);
  QelFxMgr::Ensure().Trigger(fxId, _player->node(), _player->node());
}

void QelBuffRuntime::StopEffect(int fxId) {
  if (_player) QelFxMgr::Ensure().Stop(fxId, &_player->node());
}

void QelBuffRuntime::Update() {
  // News goes first, so a buff renewed just now isn't dropped for its old end time.
  TakeWhatWasTold();
  if (!_active.empty()) ExpireWhere([now = Clock::Real()](const QelBuffEntry& buff) { return now >= buff.ExpireAt; });
}

void QelBuffRuntime::CancelSkill(uint32_t skillId, By by) {
  const auto named = [&](const QelBuffEntry& buff) { return buff.SkillId == skillId; };
  const bool curse =
      std::ranges::any_of(_active, [&](const QelBuffEntry& buff) { return named(buff) && buff.IsDebuff; });
  // Only the player's own request is refused. Any other caller removes the curse here, without a
  // message to the server.
  if (curse && by == By::Player) return QelMsgBus::System("Curses can only be removed by a Cure spell.");
  ExpireWhere(named);
  const int16_t own = QelPlayerState::Current().SocketId;
  if (auto* game = GameClient(Gate::Gameplay); game && !curse && QelSocketId::IsValid(own))
    game->SendMagicProcess(QelMagicOpcode::Cancel, skillId, own, own);
}

void QelBuffRuntime::ExpireWire(uint8_t code) {
  ExpireWhere([&](const QelBuffEntry& buff) { return NamedByWire(buff, code); });
}

void QelBuffRuntime::ExpireBuffType(int type) {
  ExpireWhere([&](const QelBuffEntry& buff) { return buff.BuffType == type; });
}

void QelBuffRuntime::HandleStatusCure(uint8_t statusType) {
  ExpireWhere([&](const QelBuffEntry& buff) { return buff.IsDebuff && CuredBy(buff, statusType); });
}

// ---- Starting

void QelBuffRuntime::ApplyType4(const QelSkillRow& skill, float remainingSec) {
  if (!IsTrackableBuff(skill)) return;
  // Renewing an entry changes only its times and perhaps drops its effect; the other values stay
  // from when it was added.
  const int fxId = ResolveBuffFx(skill);
  if (fxId < 1)
    for (const int scroll : kScrollFx) StopEffect(scroll);

  auto entry = std::ranges::find(_active, skill.dwID, &QelBuffEntry::SkillId);
  QelBuffEntry& buff = entry != _active.end() ? *entry : AddEntry(skill, fxId);
  if (fxId < 1 && buff.FxId > 0) StopEffect(std::exchange(buff.FxId, 0));
  buff.Duration = DurationOf(skill);
  // With 12 seconds left of a 60 second skill, Duration is 60 and the end is 12 seconds away. A
  // remainder of 0 or less means the full duration.
  buff.ExpireAt = Clock::Real() + (remainingSec > 0 ? remainingSec : buff.Duration);
  // The time just set replaces any assumed one. Assume writes its own value after this call.
  buff.KnownUntil.reset();
  Recalc();
}

void QelBuffRuntime::Assume(const QelSkillRow& skill) {
  const auto entry = [&] { return std::ranges::find(_active, skill.dwID, &QelBuffEntry::SkillId); };
  const auto before = entry();
  // Keeps the last confirmed end through repeated guesses: if 100 was known, two calls in a row
  // still take back to 100. A buff that wasn't there gets 0.
  const double knownUntil = before != _active.end() ? before->KnownUntil.value_or(before->ExpireAt) : 0;
  ApplyType4(skill, TableDuration);
  // Searched anew, because ApplyType4 may have moved the list's entries or added none.
  if (const auto buff = entry(); buff != _active.end()) buff->KnownUntil = knownUntil;
}

void QelBuffRuntime::TakeBack(uint32_t skillId) {
  const auto buff = std::ranges::find(_active, skillId, &QelBuffEntry::SkillId);
  if (buff == _active.end() || !buff->KnownUntil) return;
  // For a buff that was only assumed this is 0, a time long past, so the next Update removes it.
  buff->ExpireAt = *buff->KnownUntil;
  buff->KnownUntil.reset();
  Recalc();
}

QelBuffEntry& QelBuffRuntime::AddEntry(const QelSkillRow& skill, int fxId) {
  const int type = ResolveBuffType(skill);
  // A new buff replaces the one of its type. Type 0 is exempt, or unrelated buffs without a type
  // would push each other out.
  if (type > 0) EndWhere([&](const QelBuffEntry& buff) { return buff.BuffType == type; });
  // Has to follow the removal: the replaced buff may use the same effect, and stopping it later
  // would end the new one.
  StartEffect(fxId);
  return _active.emplace_back(QelBuffEntry{.SkillId = skill.dwID,
                                           .BuffType = type,
                                           .MoveSpeedPct = skill.iMoveSpeed,
                                           .AttackSpeedPct = skill.iAttackSpeed,
                                           .MaxHp = skill.iMaxHP,
                                           .MaxMp = skill.iMaxMP,
                                           .FxId = fxId,
                                           .IsDebuff = IsDebuffSkill(skill),
                                           .Name = std::string(skill.szName)});
}

void QelBuffRuntime::Extend(uint32_t skillId) {
  const auto buff = std::ranges::find(_active, skillId, &QelBuffEntry::SkillId);
  if (buff == _active.end()) return;
  // Works once per entry, as the exchange marks it and tells whether it was marked before.
  if (std::exchange(buff->Extended, true)) {
    constexpr int kExtendedAlready = 7625;
    if (const std::string text = QelZarnTables::Format(kExtendedAlready); !text.empty())
      QelMsgBus::PostMsg(text, {1, 0, 0, 1}, QelZarnTables::UsesEngineRichText(text));
    return;
  }
  const float more = buff->Duration > 0 ? buff->Duration : kDefaultSeconds;
  // With 20 of 30 seconds left, 50 remain and Duration becomes 60, so a second doubling would
  // start from 60.
  buff->ExpireAt += more;
  buff->Duration += more;
  Recalc();
}

void QelBuffRuntime::Recalc() {
  int attackPct = 100;
  int movePct = 100;
  // Percentages don't add up: among several buffs of a kind the last in the list counts, and
  // values below 1 are passed over.
  for (const QelBuffEntry& buff : _active) {
    if (buff.BuffType == BuffAttackSpeed && buff.AttackSpeedPct >= 1) attackPct = buff.AttackSpeedPct;
    if (IsSpeedType(buff.BuffType) && buff.MoveSpeedPct >= 1) movePct = buff.MoveSpeedPct;
  }
  // The floor keeps the character moving: 5 percent would give 0.05 and becomes 0.1.
  _moveSpeedMul = std::max(float(movePct) / 100, 0.1f);
  _attackSpeedMul = std::max(float(attackPct) / 100, 0.1f);
  if (_player) {
    _player->SetMoveBuffMultiplier(_moveSpeedMul);
    // Only haste speeds up the animation; a slowed character keeps the normal pace.
    if (auto* anim = _player->Anim()) anim->SetPlaybackSpeed(_moveSpeedMul > 1.01f ? _moveSpeedMul : 1);
  }
  QelStealthVisual::SyncLocal();
  QelStealthVisual::RefreshAllRemotes();
  Changed();
}

// ---- What the server says

void QelBuffRuntime::Track(uint32_t skillId, float remainingSec) {
  HearOf({.skillId = skillId, .remainingSec = remainingSec});
}

void QelBuffRuntime::TrackEffect(const QelMagicPacket& effect) {
  if (effect.FailCode() == QelSkillFailMsg::AttackZero) return;  // a miss, in the word of the time that is left
  HearOf({.skillId = effect.SkillId,
          .remainingSec = float(effect.RemainingSec()),
          .caster = effect.CasterId,
          .target = effect.TargetId});
}

void QelBuffRuntime::HearOf(const Told& buff) {
  // The capture copies the record, since the caller's own is gone if the news has to wait.
  if (buff.skillId != 0) Hear([=, this] { Take(buff); });
}

void QelBuffRuntime::Hear(std::function<void()> news) {
  constexpr size_t kMostWaiting = 1000;  // a crowd shows its effects meanwhile, too
  // When the queue is full, the oldest entry makes room.
  if (_told.size() >= kMostWaiting) _told.erase(_told.begin());
  _told.push_back(std::move(news));
  TakeWhatWasTold();
}

void QelBuffRuntime::TakeWhatWasTold() {
  // Take compares caster and target with the own socket id, so nothing can be judged before that
  // is valid.
  if (_told.empty() || !_player || !QelSocketId::IsValid(QelPlayerState::Current().SocketId)) return;
  QelSkillDatabase::EnsureLoaded();
  // The list is swapped out first, so news that arrives while this runs goes into a new list and
  // leaves the loop alone.
  for (const auto& news : std::exchange(_told, {})) news();
}

void QelBuffRuntime::Take(const Told& buff) {
  const int16_t own = QelPlayerState::Current().SocketId;
  const QelSkillRow* skill = QelSkillDatabase::Find(buff.skillId);
  // An own cast with target 0 or below counts as cast on oneself, unless it is an area skill.
  const bool onNobodyElse = buff.caster == own && buff.target <= 0 && skill && !IsAreaSkill(*skill);
  if (!skill || (buff.target && buff.target != own && !onNobodyElse)) return;
  // Takes off the time spent waiting: 30 seconds told 5 seconds ago leave 25.
  const float left = buff.remainingSec - float(Clock::Real() - buff.at);
  // Only a time that was given and has run out ends it here. If none was given, ApplyType4 gets 0
  // or less and uses the table's duration.
  if (buff.remainingSec > 0 && left <= 0) return;
  if (buff.caster == own) QelSkillTransform::TryApplyFromEffect(buff.skillId, own, left);
  ApplyType4(*skill, left);
}

// ---- Asking

float QelBuffRuntime::RemainingForSkill(uint32_t skillId) const {
  const auto buff = std::ranges::find(_active, skillId, &QelBuffEntry::SkillId);  // a skill has one entry at most
  return buff != _active.end() ? buff->Remaining() : 0;
}

// Another skill of the same table type counts as well, provided that more than minRemain is left.
bool QelBuffRuntime::HasActiveBuff(const QelSkillRow& skill, float minRemain) const {
  return HasSkill(skill.dwID, minRemain) || std::ranges::any_of(_active, [&](const QelBuffEntry& buff) {
           return skill.iBuffType > 0 && buff.BuffType == skill.iBuffType && buff.Remaining() > minRemain;
         });
}

// Goes by the list alone, so a buff that has run out counts until Update removes it.
bool QelBuffRuntime::HasBuffType(int type) const { return std::ranges::count(_active, type, &QelBuffEntry::BuffType); }
