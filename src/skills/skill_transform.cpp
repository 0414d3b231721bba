/*
 * Records the own character's disguise as a skill id with an end on the game clock, and shows the
 * disguises of all players through QelPolymorphView on their bodies. TryApplyFromEffect records
 * the own one before it looks for a body, so that ShowLocal can put it on a body that appears
 * later. The skill checks read the record, not the view.
 */
#include "skills/skill_transform.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "model/chat/msg_bus.h"
#include "model/skills/skill_database.h"
#include "model/skills/skill_kinds.h"
#include "model/units/player_state.h"
#include "net/records/game_scope.h"
#include "skills/polymorph_view.h"
#include "world/avatar/remote/other_player.h"
#include "world/units/user_world.h"
#include "world/world_bootstrap.h"

namespace {

double activeUntil = 0;  // game time; 0: it has no end

// The server tells a disguise that lasts again. One that ended meanwhile would forbid skills for ever.
const EndsWith connection{GameScope::Connection, QelSkillTransform::ClearLocal};

void Show(Node& body, const QelSkillRow& skill, float seconds) {
  body.Need<QelPolymorphView>().Show(skill.iTransformID, skill.iTransformSize, seconds);
}

}  // namespace

namespace QelSkillTransform {

bool BlocksOtherSkills() {
  // A disguise that has run out stops forbidding skills at once, although ActiveSkillId still
  // names it.
  if (activeUntil > 0 && Clock::Game() >= activeUntil) return false;
  const QelSkillRow* skill = ActiveSkillId ? QelSkillDatabase::Find(ActiveSkillId) : nullptr;
  return skill && IsTransformSkill(*skill) && skill->iUserSkillUse == 0;
}

void OpenList(uint32_t skillId) {
  LogInfo("[Skill] Transform list skill={}", skillId);
  QelMsgBus::System("Choose a disguise.");
}

void Apply(uint32_t skillId) { TryApplyFromEffect(skillId, QelPlayerState::Current().SocketId, 0); }

void TryApplyFromEffect(uint32_t skillId, int16_t casterId, float durationSec) {
  QelSkillDatabase::EnsureLoaded();
  const QelSkillRow* skill = QelSkillDatabase::Find(skillId);
  if (!skill || !IsTransformSkill(*skill) || skill->iTransformID < 1) return;
  if (casterId == QelPlayerState::Current().SocketId) {
    ActiveSkillId = skillId;
    activeUntil = durationSec >= 1 ? Clock::Game() + durationSec : 0;
  }
  if (Node* body = FindBody(casterId)) Show(*body, *skill, durationSec);
  LogInfo("[Skill] Transform skill={} npc={} caster={} sec={}", skillId, skill->iTransformID, casterId, durationSec);
}

void ShowLocal() {
  const QelSkillRow* skill = ActiveSkillId ? QelSkillDatabase::Find(ActiveSkillId) : nullptr;
  Node* body = QelWorldBootstrap::OwnBody();
  if (!skill || !body) return;
  const double left = activeUntil - Clock::Game();
  // With an end at 100 and the clock at 97.5, the new body is disguised for 2.5 seconds. With less
  // than one second left the disguise is dropped, because so short a time stands for no end.
  if (activeUntil > 0 && left < 1) return ClearLocal();
  Show(*body, *skill, activeUntil > 0 ? float(left) : 0);
}

void ClearLocal() {
  // activeUntil may keep its old value: without an id it has no effect, and the next disguise sets
  // it anew.
  ActiveSkillId = 0;
  const Node* body = QelWorldBootstrap::OwnBody();
  if (const auto view = body ? body->Get<QelPolymorphView>() : nullptr) view->Hide();
}

Node* FindBody(int16_t casterId) {
  // An id of 0 is not taken for the own character, even while its SocketId is 0 itself.
  if (casterId != 0 && casterId == QelPlayerState::Current().SocketId) return QelWorldBootstrap::OwnBody();
  const auto* players = QelUserWorld::Instance();
  const QelOtherPlayer* player = players ? players->TryGet(casterId) : nullptr;
  return player ? &player->node() : nullptr;
}

}  // namespace QelSkillTransform
