/*
 * Keeps the effects that belong to a character's look, one for each table part that names a bundle
 * file, and gives each an anchor node of its own to follow. ApplyForLook adds the runner or
 * removes it, and Set stops the old effects before it starts those of the new entry. `_effects`
 * pairs bundles with anchors; while it is empty, Enabled may start them.
 */
#include "fx/fx_plug_runner.h"

#include "boot/settings.h"
#include "fx/fx_math.h"
#include "fx/fx_mgr.h"
#include "world/avatar/body/chr_body.h"

void QelFxPlugRunner::ApplyForLook(Node& character, int32_t lookId) {
  const QelFxPlugTable* table = QelFxPlugTable::Instance();
  if (const auto* entry = table ? table->FindForLook(lookId) : nullptr)
    character.Need<QelFxPlugRunner>().Set(entry);
  else if (const auto runner = character.Get<QelFxPlugRunner>())
    Destroy(*runner);
}

void QelFxPlugRunner::Set(const QelFxPlugTable::Entry* entry) {
  StopAll(true);
  _entry = entry;
  // While the runner is not running, the start is left to Enabled.
  if (Running()) StartAll();
}

void QelFxPlugRunner::Created() {
  QelSettings::Changed.Set(*this, [this] {
    if (Running()) Enabled();
  });
}

void QelFxPlugRunner::Enabled() {
  // Without this test, a settings change would start the same effects a second time.
  if (_effects.empty()) StartAll();
}

void QelFxPlugRunner::StartAll() {
  if (!_entry || !QelSettings::GraphicEffects) return;
  for (size_t i = 0; i < _entry->parts.size(); ++i)
    if (!_entry->parts[i].bundle.empty()) _effects.push_back(StartPart(_entry->parts[i], i));
}

QelFxPlugRunner::Effect QelFxPlugRunner::StartPart(const QelFxPlugTable::Part& part, size_t index) {
  // A joint that is not found is replaced by the character's own node.
  const Ref<Node> joint = QelChrBody::FindJoint(node(), part.refIndex);
  Node& anchor = Node::Create(fmt::format("FxPlug_{}", index), joint ? joint.get() : &node());
  anchor.SetPos(part.offsetPos);
  anchor.SetRot(QelFxMath::FromZ(part.offsetDir));
  const QelFxBundle::Spawn spawn{.MoveType = QelFxBundle::MoveNone,
                                 .SourceJoint = QelFxActor::JointFeet,
                                 .TargetJoint = QelFxActor::JointFeet,
                                 .Follow = anchor,
                                 .InheritFollowRotation = true,
                                 .FollowDir3D = true};
  QelFxBundle* bundle = QelFxMgr::Ensure().TriggerFile(part.bundle, spawn);
  if (bundle) bundle->ScaleFx = part.scale;
  // Kept even without a bundle, so that StopAll still destroys the anchor.
  return {bundle, anchor};
}

void QelFxPlugRunner::StopAll(bool immediately) {
  for (const auto& [bundle, anchor] : std::exchange(_effects, {})) {
    if (!anchor) continue;                                              // its bundle notices that by itself
    if (bundle && bundle->Follow == anchor) bundle->Stop(immediately);  // else it serves another effect by now
    Destroy(*anchor);
  }
}
