// Stands in for src/world/avatar/anim/player_anim_driver.h until it is built.
#include "world/avatar/anim/player_anim_driver.h"

#include "kit/unbuilt.h"

// Animation requests pass their names to Unbuilt and change no pose, speed or lock. Methods with a
// result also pass a fallback of a matching kind: false, zero, an empty optional or a default
// object. Because nothing is stored, a PlayAttack call does not alter what LastPlaySerial offers
// next.
bool QelPlayerAnimDriver::ApplyGameplayController(std::string_view) {
  return Unbuilt("QelPlayerAnimDriver::ApplyGameplayController", false);
}
// The braces value-initialise QelWeaponHands, so a plain aggregate gets zeroed members instead of
// indeterminate ones.
QelWeaponHands QelPlayerAnimDriver::Hands() const { return Unbuilt("QelPlayerAnimDriver::Hands", QelWeaponHands{}); }
int QelPlayerAnimDriver::LastPlaySerial() const { return Unbuilt("QelPlayerAnimDriver::LastPlaySerial", 0); }
// The function returns a view, which does not own its text. A string literal lasts for the whole
// program; a temporary std::string in its place could leave the view dangling.
std::string_view QelPlayerAnimDriver::NextAttackState(const QelWeaponHands&) {
  return Unbuilt("QelPlayerAnimDriver::NextAttackState", "");
}
// The f suffix keeps the fallback a float, matching the return type without a conversion from
// double.
float QelPlayerAnimDriver::PlayAttack(std::string_view, float, bool) {
  return Unbuilt("QelPlayerAnimDriver::PlayAttack", 0.f);
}
// An empty optional says that no clip data exists, which a default QelClipMeta could not express.
std::optional<QelClipMeta> QelPlayerAnimDriver::TryGetClipMeta(std::string_view) const {
  return Unbuilt("QelPlayerAnimDriver::TryGetClipMeta", std::nullopt);
}
void QelPlayerAnimDriver::SetPlaybackSpeed(float) { Unbuilt("QelPlayerAnimDriver::SetPlaybackSpeed"); }
void QelPlayerAnimDriver::UpdateLocomotion(float, bool) { Unbuilt("QelPlayerAnimDriver::UpdateLocomotion"); }
void QelPlayerAnimDriver::ClearCombatHold() { Unbuilt("QelPlayerAnimDriver::ClearCombatHold"); }
void QelPlayerAnimDriver::PlayDeath() { Unbuilt("QelPlayerAnimDriver::PlayDeath"); }
void QelPlayerAnimDriver::PlayRevive() { Unbuilt("QelPlayerAnimDriver::PlayRevive"); }
void QelPlayerAnimDriver::PlaySitDown() { Unbuilt("QelPlayerAnimDriver::PlaySitDown"); }
void QelPlayerAnimDriver::PlayStandUp() { Unbuilt("QelPlayerAnimDriver::PlayStandUp"); }
void QelPlayerAnimDriver::PlayTargetStance() { Unbuilt("QelPlayerAnimDriver::PlayTargetStance"); }
void QelPlayerAnimDriver::ReleaseActionLock() { Unbuilt("QelPlayerAnimDriver::ReleaseActionLock"); }
void QelPlayerAnimDriver::RetryBind() { Unbuilt("QelPlayerAnimDriver::RetryBind"); }
