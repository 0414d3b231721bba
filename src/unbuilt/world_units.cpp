// Stands in for src/world/units until it is built.
#include "kit/unbuilt.h"
#include "world/units/buff_runtime.h"
#include "world/units/nameplate.h"
#include "world/units/user_world.h"

bool QelBuffRuntime::IsTrackableBuff(const QelSkillRow&) { return Unbuilt("QelBuffRuntime::IsTrackableBuff", false); }
void QelBuffRuntime::ApplyType4OrQueue(const QelSkillRow&, float) { Unbuilt("QelBuffRuntime::ApplyType4OrQueue"); }
void QelBuffRuntime::ClearPending() { Unbuilt("QelBuffRuntime::ClearPending"); }
void QelUserWorld::HandleTag(int16_t, const std::string&, uint8_t, uint8_t, uint8_t, uint8_t) { Unbuilt("QelUserWorld::HandleTag"); }
void QelBuffRuntime::CancelSkill(uint32_t, By) { Unbuilt("QelBuffRuntime::CancelSkill"); }
void QelBuffRuntime::Extend(uint32_t) { Unbuilt("QelBuffRuntime::Extend"); }
void QelBuffRuntime::ExpireWire(uint8_t) { Unbuilt("QelBuffRuntime::ExpireWire"); }

void QelUserWorld::HandleLookChange(int16_t, uint8_t, uint32_t, uint16_t) { Unbuilt("QelUserWorld::HandleLookChange"); }
void QelUserWorld::HandleHelmetToggle(int16_t, bool, bool) { Unbuilt("QelUserWorld::HandleHelmetToggle"); }
void QelUserWorld::HandleDuty(int16_t, uint8_t) { Unbuilt("QelUserWorld::HandleDuty"); }
void QelUserWorld::HandleClanChange(int16_t, uint16_t, const std::string&, uint8_t, uint8_t) { Unbuilt("QelUserWorld::HandleClanChange"); }
void QelUserWorld::HandleClanDestroyed(int16_t) { Unbuilt("QelUserWorld::HandleClanDestroyed"); }
void QelUserWorld::HandleNeedParty(int16_t, uint8_t) { Unbuilt("QelUserWorld::HandleNeedParty"); }
void QelUserWorld::HandleGenie(int16_t, bool) { Unbuilt("QelUserWorld::HandleGenie"); }

QelNameplate& QelNameplate::Ensure(engine::Node& unit) { return unit.Need<QelNameplate>(); }
void QelNameplate::PushSymbols(int16_t, int16_t, int16_t) { Unbuilt("QelNameplate::PushSymbols"); }
void QelNameplate::PushDuty(int16_t, uint8_t) { Unbuilt("QelNameplate::PushDuty"); }
void QelNameplate::SetInfoString(const std::string&, engine::Color) { Unbuilt("QelNameplate::SetInfoString"); }
void QelNameplate::ClearInfoString() { Unbuilt("QelNameplate::ClearInfoString"); }
