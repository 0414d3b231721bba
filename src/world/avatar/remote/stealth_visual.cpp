/*
 * Applies and upholds the look of an invisible player: a tinted see-through ghost, or nothing
 * visible at all. SetLook lays the look on the body as a LookOverride layer and remembers the
 * renderers it touched; LateUpdate checks those and refreshes the layer when other code has undone
 * it. Nameplate and targeting follow the same look. For the own body, the server's flag and the
 * local buffs together decide between a ghost and no look.
 */
#include "world/avatar/remote/stealth_visual.h"

#include "engine/physics/collider.h"
#include "model/units/targetable.h"
#include "net/records/game_scope.h"
#include "world/avatar/body/look_override.h"
#include "world/avatar/body/see_through.h"
#include "world/nameplates/nameplate.h"
#include "world/units/buff_runtime.h"
#include "world/units/user_world.h"
#include "world/world_bootstrap.h"

namespace {

constexpr Color kGhostTint{0.62f, 0.78f, 1, 0.38f};

uint8_t wireLocalInvis = 0;
// The flag belongs to one connection and must not carry over into the next.
const EndsWith connection{GameScope::Connection, [] { QelStealthVisual::SetLocalWireInvis(0); }};

bool HasBuff(int type) {
  const auto* buffs = QelBuffRuntime::Instance();
  return buffs && buffs->HasBuffType(type);
}

bool IsGhost(const Renderer& part) {
  // A part without materials has nothing to give away and passes. An empty first slot does not,
  // and so leads to a refresh.
  return part.shared.empty() || (part.shared[0] && part.shared[0]->Shader() == SeeThrough::kShader);
}

}  // namespace

bool QelStealthVisual::LocalCanDetect() { return HasBuff(QelBuffRuntime::BuffDetect); }

bool QelStealthVisual::LocalIsInvisible() {
  return wireLocalInvis != 0 || HasBuff(QelBuffRuntime::BuffHide) || HasBuff(QelBuffRuntime::BuffStealth);
}

void QelStealthVisual::SetLocalWireInvis(uint8_t type) {
  wireLocalInvis = type;
  // Only a report of 0 ends the buffs. LocalIsInvisible asks for them too, so the ghost would
  // otherwise stay after the server had called the player visible.
  if (auto* buffs = type == 0 ? QelBuffRuntime::Instance() : nullptr) {
    buffs->ExpireBuffType(QelBuffRuntime::BuffHide);
    buffs->ExpireBuffType(QelBuffRuntime::BuffStealth);
  }
  SyncLocal();
}

void QelStealthVisual::SyncLocal() {
  if (Node* body = QelWorldBootstrap::OwnBody())
    body->Need<QelStealthVisual>().SetLook(LocalIsInvisible() ? QelStealthLook::Ghost : QelStealthLook::None);
}

void QelStealthVisual::RefreshAllRemotes() {
  if (auto* players = QelUserWorld::Instance()) players->RefreshStealthLooks();
}

void QelStealthVisual::SetLook(QelStealthLook look) {
  SetEnabled(look != QelStealthLook::None);
  // Repeating the same look stops here, so callers may set it as often as they like.
  if (std::exchange(_look, look) == look) return;
  _renderers.clear();
  if (look == QelStealthLook::None) {
    LookOverride::Clear(node(), LookOverride::Layer::Stealth);
  } else {
    // The edit can outlive this call, so it holds a Ref that may turn empty, and it refills the
    // renderer list from scratch on each run.
    LookOverride::Set(node(), LookOverride::Layer::Stealth, [self = Ref(*this), look](LookOverride::Edit& edit) {
      if (!self) return;
      const bool hidden = look == QelStealthLook::Hidden;
      self->_renderers.clear();
      if (!hidden) SeeThrough::TakeApart(self->node(), edit);
      self->node().Each<Renderer>([&](Renderer& part) {
        if (!SeeThrough::IsBodyRenderer(part)) return;
        self->_renderers.push_back(part);
        if (hidden)
          edit.SetEnabled(part, false);
        else
          edit.SetMaterials(part, SeeThrough::MaterialsLike(part.shared, "stealth_ghost", kGhostTint));
      });
      if (!hidden) return;
      // Only a hidden body loses its colliders and worn things; a ghost keeps its colliders.
      self->node().Each<Collider>([&](Collider& collider) { edit.SetEnabled(collider, false); });
      edit.SwitchOffWorn(self->node());
    });
  }
  ApplyNameplateAndTargeting();
}

void QelStealthVisual::ApplyNameplateAndTargeting() {
  const bool hidden = _look == QelStealthLook::Hidden;
  if (auto plate = node().Get<QelNameplate>()) plate->Suppressed = hidden;
  const auto unit = node().Get<QelTargetable>();
  if (!unit) return;
  unit->HiddenFromLocal = hidden;
  // A player who vanishes while selected must not stay the current target.
  if (hidden && QelTargetable::Current == unit) QelTargetable::Clear();
}

// Code that changes a body without lifting its looks must not give an invisible player away.
bool QelStealthVisual::StillInForce() const {
  return std::ranges::all_of(_renderers, [this](const Ref<Renderer>& part) {
    // Renderers destroyed since then count as in order.
    return !part || (_look == QelStealthLook::Hidden ? !part->IsEnabled() : IsGhost(*part));
  });
}

void QelStealthVisual::LateUpdate() {
  if (_look == QelStealthLook::None) return;
  if (!StillInForce()) LookOverride::Refresh(node());
  ApplyNameplateAndTargeting();
}

void QelStealthVisual::Destroyed() {
  // Cleared first, so that the last call below shows the nameplate and allows targeting again.
  _look = QelStealthLook::None;
  LookOverride::Clear(node(), LookOverride::Layer::Stealth);
  ApplyNameplateAndTargeting();
}
