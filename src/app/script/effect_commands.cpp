// What scripts can ask about effects.
#include "engine/base/text.h"
#include "engine/script/script.h"
#include "fx/fx_mgr.h"
#include "world/world_bootstrap.h"

namespace {

// Only those near the own character count: others fight elsewhere all the time.
int RunningNearby(const std::string& bundleName) {
  constexpr float kNear = 15;
  const Node* body = QelWorldBootstrap::OwnBody();
  if (!body) throw ScriptError("the character isn't in the world");
  return int(std::ranges::count_if(QelFxMgr::Ensure().Live(), [&](const Ref<QelFxBundle>& bundle) {
    return bundle && bundle->IsAlive() && bundle->node().Active() && BeginsFold(bundle->node().Name(), bundleName) &&
           glm::distance(bundle->Pos, body->WorldPos()) < kNear;
  }));
}

const ScriptValue kEffects("effects", RunningNearby);

}  // namespace
