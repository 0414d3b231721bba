/*
 * Runs the own character's selecting and its continuous basic attack. Keys and taps change the
 * selection, and the selection's event leads back into OnTargetChanged, which turns the character
 * and moves a running attack to the new target or ends it. While _continuous is set, each frame's
 * tick finds the unit by _attackTargetSid, walks up to it, or strikes once _nextAttackAt has
 * passed. A melee swing is sent at once, but its hit is shown when the animation reports the
 * strike. Bind must come first, since ticks do nothing without a player.
 */
#include "world/units/combat_controller.h"

#include "boot/settings.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/physics/character_controller.h"
#include "engine/platform/input.h"
#include "engine/ui/pointer.h"
#include "fx/audio_mgr.h"
#include "kit/pick.h"
#include "model/chat/msg_bus.h"
#include "model/items/item_database.h"
#include "model/items/item_slot_map.h"
#include "model/texts/ui_text.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "skills/magic_answers.h"
#include "skills/skill_use.h"
#include "world/avatar/anim/player_anim_driver.h"
#include "world/avatar/body/blink_fx.h"
#include "world/npc/npc_unit.h"
#include "world/units/buff_runtime.h"
#include "world/units/local_player.h"
#include "world/units/loot_controller.h"
#include "world/units/world_tap.h"
#include "world/warp_gate.h"

namespace {

bool IsDead() { return QelPlayerState::Current().IsDead; }
bool CanAttack(const QelTargetable* unit) { return unit && unit->IsHostile() && unit->ServerId > 0; }

template <class Test>
QelTargetable* NearestLiving(Vec3 from, float range, Test wanted) {
  const auto units = QelTargetable::Live();
  // Returning no position takes a unit out of the search, whatever its distance.
  auto* nearest = Nearest(units, from, {.limit = range}, [&](QelTargetable* unit) -> std::optional<Vec3> {
    if (!unit->IsAlive() || unit->ServerId < 1 || unit->HiddenFromLocal || !wanted(*unit)) return std::nullopt;
    return unit->node().WorldPos();
  });
  return nearest ? *nearest : nullptr;
}

float ResolveRadius(const Node& body) {
  constexpr float kNone = 0.05f, kLeast = 0.4f, kMost = 2.5f;
  // A radius of 0.05 or less counts as unset and passes the question on, from controller to
  // capsule to a plain 1. What is found is kept between 0.4 and 2.5, so a huge body can't stretch
  // the reach without end.
  if (const auto controller = body.Get<CharacterController>(); controller && controller->radius > kNone)
    return std::clamp(controller->radius, kLeast, kMost);
  const auto capsule = body.Below<CapsuleCollider>(Inactive::No);
  return capsule && capsule->radius > kNone ? std::clamp(capsule->InWorld().radius, kLeast, kMost) : 1;
}

void PlayWeaponSound(Vec3 at) {
  for (const QelItemData& slot : QelPlayerState::Current().Equipped) {
    if (slot.ItemId == 0) continue;
    const auto item = QelItemDatabase::Resolve(slot.ItemId).Basic;
    if (!item || item->DwSoundID0 == 0) continue;
    // The first weapon that has a sound ends the search, so two weapons still make one sound.
    if (QelItemSlotMap::IsWeaponPlug(item->ByAttachPoint) || QelItemSlotMap::IsWeaponClass(item->ByClass))
      return QelAudioMgr::Play(int32_t(item->DwSoundID0), at);
  }
}

void LogAttack(int16_t targetId, const QelWeaponHands& hands, float distance, float pad) {
  // For the log only. An interval of 150 gives a delay of 160, and the upper bound keeps the sum
  // at 32767. A distance of 3.2 with a pad of 0.8 gives 24 tenths, cut to the weapon's range.
  const int delay = std::clamp<int>(hands.AttackIntervalCs, 90, 32757) + 10;
  const float tenths = std::min<float>(std::nearbyint(std::max(distance - pad, 0.f) * 10), hands.AttackRangeDeci);
  LogInfo("[Combat] Attack send tid={} delay={} dist={}/{} (center={:.2f} pad={:.2f})", targetId, delay, tenths,
          hands.AttackRangeDeci, distance, pad);
}

}  // namespace

void QelCombatController::Bind(QelLocalPlayer& player, QelPlayerAnimDriver* anim, Camera* camera) {
  _player = player;
  // The player may be bound again with another driver; the old one must not go on reporting
  // strikes here.
  if (_anim && _anim != anim) _anim->OnStrike.Drop(*this);
  _anim = anim;
  if (_anim) _anim->OnStrike.Set(*this, &QelCombatController::OnSwingStrike);
  _camera = camera;
  QelTargetable::SelectionChanged.Set(*this, &QelCombatController::OnTargetChanged);
}

void QelCombatController::Update() {
  if (IsDead()) {
    if (_continuous) StopAttack(false);
    return;
  }
  // Input comes before the tick, so a target chosen in this frame is already the one attacked in
  // it. Typing silences the keys but not the taps.
  if (!ui::Typing()) ReadKeys();
  if (const auto at = WorldTap::Tapped()) Tap(*at);
  if (_continuous) TickAutoAttack(false);
}

void QelCombatController::ReadKeys() {
  const Ref<QelTargetable> target = QelTargetable::Current;
  if (Input::Pressed(Key::Z) && !(QelSettings::ZKeyFix && target && target->IsAlive())) SelectNextEnemy();
  if (!Input::Pressed(Key::R)) return;
  // The toggle works on the current selection, so the preferred kind has to be selected before it.
  // Players win if both settings are on.
  if (QelSettings::RKeySelectPlayersFirst)
    SelectNearestPlayer();
  else if (QelSettings::RKeySelectMonsterFirst)
    SelectNearestEnemy();
  ToggleContinuousAttack();
}

// ---- Selecting

bool QelCombatController::SelectNearestEnemyInRange(float range, const QelTargetable* skip) {
  QelTargetable* enemy = NearestLiving(node().WorldPos(), range, [&](const QelTargetable& unit) {
    return unit.ServerIsTarget() && !unit.ManualSelect && !unit.IsGm && &unit != skip;
  });
  // With a unit to skip, finding no other still counts as success: the skipped one stays selected.
  if (!enemy) return skip != nullptr;
  QelTargetable::Select(enemy);
  return true;
}

bool QelCombatController::SelectNextEnemy() {
  // Only the current enemy is passed over, so repeated calls swing between the two nearest as long
  // as nobody moves.
  const QelTargetable* current = QelTargetable::Current.get();
  return SelectNearestEnemyInRange(zSelectRange, current && current->IsHostile() ? current : nullptr);
}

bool QelCombatController::SelectNearestPlayer() {
  QelTargetable* player = NearestLiving(node().WorldPos(), zSelectRange, std::mem_fn(&QelTargetable::IsPlayer));
  if (player) QelTargetable::Select(player);
  return player != nullptr;
}

// Every selection comes by here, so this is where the character turns to its target.
void QelCombatController::OnTargetChanged(QelTargetable* target) {
  if (_continuous && !CanAttack(target)) {
    StopAttack(false);
  } else if (_continuous && target->ServerId != _attackTargetSid) {
    _attackTargetSid = target->ServerId;
    _nextAttackAt = 0;
  }
  if (!target) {
    if (_player) _player->ClearCombatMoveTarget();
    return;
  }
  Confront(*target);
  if (auto* game = GameClient(Gate::Gameplay); game && target->ServerId > 0) game->SendTargetHp(target->ServerId, true);
}

void QelCombatController::Confront(const QelTargetable& unit) {
  Face(unit.node().WorldPos());
  if (_anim) _anim->PlayTargetStance();
}

void QelCombatController::Face(Vec3 point) {
  const Vec3 way = (point - node().WorldPos()) * Vec3(1, 0, 1);
  // Height is dropped so that the body stays upright. Within about 3 cm there is no usable
  // direction, and the old one is kept.
  if (glm::dot(way, way) >= 0.001f) node().SetWorldRot(LookRotation(way));
}

void QelCombatController::Tap(Vec2 screen) {
  const Ref<Camera> camera = _camera ? _camera : Camera::Main();
  if (!camera) return;
  const Ref<QelTargetable> unit = WorldTap::PickTargetable(*camera, screen);
  if (!unit) return QelTargetable::Clear();
  QelTargetable::Select(unit.get());
  // Handlers of the selection have run in between, and the unit may be gone.
  if (!unit) return;
  if (unit->IsDead && unit->BundleId != 0) {
    if (_player && _player->Loot()) _player->Loot()->TryOpenSelected();
  } else if (unit->IsNeutralNpc() && !unit->IsDead && !unit->node().Get<QelWarpGate>()) {
    WorldTap::Address(*unit);
  }
}

// ---- Starting and stopping

bool QelCombatController::ToggleContinuousAttack() {
  if (IsDead()) return false;
  if (_continuous) {
    // A cast in progress keeps the attack on, and the result tells whether it still is.
    if (!Casting()) StopAttack(true);
    return _continuous;
  }
  if (!CanAttack(QelTargetable::Current.get())) SelectNearestEnemy();
  if (!CanAttack(QelTargetable::Current.get())) {
    QelMsgBus::SkillFail(QelText::SelectTargetFirst());
    return false;
  }
  LogInfo("[Combat] Continuous attack ON");
  StartAttack(*QelTargetable::Current, true);
  return true;
}

void QelCombatController::BeginContinuousAttack(bool announce) {
  if (_continuous) return;
  if (QelBlinkFx::LocalBlinking()) {
    if (announce) QelMsgBus::System("You cannot attack while under spawn protection.");
    return;
  }
  // A hostile selection is kept and not traded for a nearer enemy, even if CanAttack then refuses
  // it.
  const bool hostile = QelTargetable::Current && QelTargetable::Current->IsHostile();
  if ((hostile || SelectNearestEnemy()) && CanAttack(QelTargetable::Current.get()))
    StartAttack(*QelTargetable::Current, announce);
}

void QelCombatController::StartAttack(QelTargetable& target, bool announce) {
  // The id and the flag must be set before the tick below, because AttackTarget returns nothing
  // without them.
  _attackTargetSid = target.ServerId;
  _continuous = true;
  _nextAttackAt = 0;
  Confront(target);
  if (announce)
    QelMsgBus::AttackLine(QelText::Line(QelText::IdBeginAttack, "Beginning attack on {0}", target.DisplayName));
  TickAutoAttack(true);
}

void QelCombatController::StopAttack(bool announce) {
  // Done even when no attack is running; the test after it keeps a second stop from being
  // announced again.
  if (_player) _player->ClearCombatMoveTarget();
  if (!_continuous && _attackTargetSid < 0) return;
  _continuous = false;
  _attackTargetSid = -1;
  if (_anim) _anim->ClearCombatHold();
  if (!announce) return;
  LogInfo("[Combat] Continuous attack OFF");
  QelMsgBus::AttackLine(QelText::Line(QelText::IdStopAttack, "Stop Attack"));
}

// ---- Attacking

bool QelCombatController::Casting() const {
  const Ref<QelSkillUse> skills = node().Get<QelSkillUse>();
  return skills && skills->IsSpellMagic();
}

// The unit under attack, selected again if need be. None when it can't be attacked any more.
QelTargetable* QelCombatController::AttackTarget() {
  QelTargetable* target = QelTargetable::Current.get();
  if (!target || !target->IsHostile() || target->ServerId != _attackTargetSid) {
    target = _attackTargetSid > 0 ? QelTargetable::FindByServerId(_attackTargetSid) : nullptr;
    if (!target || !target->IsHostile()) return nullptr;
    // This calls OnTargetChanged, which finds the id unchanged and so keeps the timer.
    if (QelTargetable::Current != target) QelTargetable::Select(target);
  }
  const Ref<QelNpcUnit> npc = target->node().Get<QelNpcUnit>();
  // The flag is read again here because the selection above may have stopped the attack.
  return _continuous && !(npc && npc->IsDead) ? target : nullptr;
}

void QelCombatController::TickAutoAttack(bool force) {
  if (!_player || IsDead()) return;
  QelTargetable* target = AttackTarget();
  if (!target) return StopAttack(true);
  const Vec3 at = target->node().WorldPos();
  const float distance = glm::distance(at, node().WorldPos());
  // Too far away, the attack stays on but doesn't chase. Written with a negation, the test also
  // catches a NaN distance.
  if (!(distance <= maxEngageRange)) return _player->ClearCombatMoveTarget();
  _player->EndJourney();  // not before: it may be what leads him there

  const QelWeaponHands hands = QelWeaponAnimResolve::FromLocalEquipped();
  const float pad = (ResolveRadius(node()) + ResolveRadius(target->node())) / 2;
  Face(at);
  // The pad is the mean of both radii. A range of 20 tenths with radii 0.5 and 1 reaches 2 + 0.75
  // + 0.15 = 2.9 between the centers; beyond that the character runs closer.
  if (distance > std::max(hands.AttackRangeDeci / 10.f, 0.5f) + pad + 0.15f) {
    if (_anim) _anim->ClearCombatHold();
    _player->SetRunning(true);
    return _player->SetCombatMoveTarget(at);
  }
  _player->ClearCombatMoveTarget();
  if (!ReadyToStrike(force)) return;

  const auto* buffs = QelBuffRuntime::Instance();
  const float speedMul = buffs ? buffs->AttackSpeedMul() : 1;
  // If the weapon's 150 hundredths are above the minimum, a multiplier of 1.25 turns 1.5 s into
  // 1.2 s. The minimum applies before the division, so haste can go below it, while a multiplier
  // up to 1.01 changes nothing.
  const float interval = std::max(hands.AttackIntervalCs / 100.f, MinRHitInterval) / (speedMul > 1.01f ? speedMul : 1);
  // Set before the client is asked for, so without one the next try also waits the full interval.
  _nextAttackAt = Clock::Game() + interval;
  auto* game = GameClient(Gate::Gameplay);
  if (!game) return;
  if (hands.IsBow || hands.IsLauncher) {
    constexpr double kRetrySec = 0.2;
    if (TryFireRangedBasic()) return;
    // A shot that didn't come off is tried again after 0.2 s instead of a whole interval; with no
    // supplies left the attack ends.
    _nextAttackAt = Clock::Game() + kRetrySec;
    if (const auto skills = node().Get<QelSkillUse>(); skills && !skills->HasSuppliesToShoot()) StopAttack(true);
    return;
  }
  game->SendAttack(target->ServerId);
  LogAttack(target->ServerId, hands, distance, pad);
  Swing(*target, speedMul);
}

bool QelCombatController::ReadyToStrike(bool force) {
  if (Casting()) return false;
  const bool sitting = _anim && _anim->IsSitting();
  const bool busy = sitting || (_anim && _anim->IsActionLocked());
  // While waiting, the stance is shown only if the body is neither sitting nor locked in an
  // action. A forced call skips the wait, but not the checks for casting and being busy.
  if (!force && Clock::Game() < _nextAttackAt) {
    if (_anim && !busy) _anim->PlayTargetStance();
    return false;
  }
  // Standing up takes this call: busy was worked out before it, so the strike is left to a later
  // tick.
  if (sitting) _player->EnsureStanding();
  return !busy;
}

bool QelCombatController::TryFireRangedBasic() {
  const Ref<QelSkillUse> skills = node().Get<QelSkillUse>();
  if (!skills) LogWarning("[Combat] Bow R-attack skipped — QelSkillUse missing");
  return skills && skills->UseRangedBasicAttack();
}

void QelCombatController::Swing(QelTargetable& target, float speedMul) {
  // A new swing drops the strikes still awaited from the one before.
  _swing.reset();
  if (_anim) {
    const std::string_view state = _anim->NextAttackState();
    _anim->PlayAttack(state, speedMul, true);
    // The serial is read after PlayAttack so that it names this very play.
    if (const auto clip = _anim->TryGetClipMeta(state); clip && clip->HasStrike0())
      _swing = {.serial = _anim->LastPlaySerial(), .target = target.node(), .strikesTwice = clip->HasStrike1()};
  }
  // Without a driver or a strike mark in the clip, no event would come, so the hit shows now.
  if (!_swing) ShowHit(target.node());
}

void QelCombatController::OnSwingStrike(int serial, int index) {
  // Strikes of an earlier play carry another serial and are ignored, as are those whose target has
  // gone.
  if (!_swing || serial != _swing->serial || !_swing->target) return;
  Node& target = *_swing->target;
  // The target was taken out first, since the reset destroys the record. A clip with two strikes
  // shows a hit at index 0, keeps the record, and drops it at index 1.
  if (index == 1 || !_swing->strikesTwice) _swing.reset();
  ShowHit(target);
}

void QelCombatController::ShowHit(Node& target) {
  QelMagicAnswers::ShowHit(&node(), target);
  PlayWeaponSound(node().WorldPos());
}
