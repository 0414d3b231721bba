/*
 * Shows the part of an effect that is made of meshes. Each tick works out the opacity, poses the
 * model's clip, scrolls the texture and places the node relative to the bundle's Pos and Dir. Only
 * then are the renderers painted and switched on, since painting uses the opacity and scroll just
 * computed.
 */
#include "fx/fx_mesh_part.h"

#include "engine/assets/fields.h"
#include "engine/gpu/texture.h"
#include "engine/render/camera.h"
#include "fx/fx_bundle.h"
#include "fx/fx_math.h"

using namespace QelFxMath;

namespace {

// The angle from the camera's view to the direction, along the ground. The arc cosine has no sign,
// so the side decides it: a direction to the view's left gives +90 degrees, one to the right -90.
Quat ViewCorrection(Vec3 direction) {
  const Camera* camera = QelFxActor::Camera();
  const Vec3 view = camera ? Flat(camera->node().Forward()) : Forward;
  const Vec3 left(-view.z, 0, view.x);
  const Vec3 heading = Flat(direction);
  const float angle = AngleOf(glm::dot(heading, view));
  return glm::angleAxis(glm::dot(heading, left) >= 0 ? angle : -angle, Up);
}

// A set without opaque materials always uses its blend ones; if the chosen list is empty, the
// renderer keeps what it has.
void ChooseMaterials(const QelFxMeshRenderSet& set, bool blending) {
  const MaterialList& chosen = blending || set.opaqueMaterials.empty() ? set.blendMaterials : set.opaqueMaterials;
  if (!chosen.empty()) set.renderer->shared = chosen;
}

}  // namespace

void QelFxTexFrames::Fields(FieldList& f) { f("textures", &QelFxTexFrames::textures); }

void QelFxMeshRenderSet::Fields(FieldList& f) {
  using S = QelFxMeshRenderSet;
  f("renderer", &S::renderer)("blendMaterials", &S::blendMaterials)("opaqueMaterials", &S::opaqueMaterials);
  f("frames", &S::frames);
}

void QelFxMeshPart::Fields(FieldList& f) {
  using P = QelFxMeshPart;
  QelFxPart::Fields(f);
  f("texMoveDir", &P::texMoveDir)("texMoveU", &P::texMoveU)("texMoveV", &P::texMoveV)("texLoop", &P::texLoop);
  f("unitScale", &P::unitScale)("scaleVel", &P::scaleVel)("scaleAccel", &P::scaleAccel);
  f("viewFix", &P::viewFix)("useFadeShowLife", &P::useFadeShowLife)("rotNode", &P::rotNode);
  f("shapeAnimator", &P::shapeAnimator)("shapeClip", &P::shapeClip)("shapeFrmWhole", &P::shapeFrmWhole);
  f("meshFps", &P::meshFps)("shapeLoop", &P::shapeLoop)("renderSets", &P::renderSets);
}

void QelFxMeshPart::Bind(QelFxBundle& bundle) {
  QelFxPart::Bind(bundle);
  _clip.Bind(shapeAnimator, shapeClip);
  // Emptied first, so binding again does not list a renderer twice. Collected are those below
  // rotNode that no render set holds.
  _extras.clear();
  if (!rotNode) return;
  rotNode->Each<Renderer>([this](Renderer& renderer) {
    const auto holdsIt = [&](const QelFxMeshRenderSet& set) { return set.renderer == &renderer; };
    if (std::ranges::none_of(renderSets, holdsIt)) _extras.push_back(renderer);
  });
}

void QelFxMeshPart::Init() {
  QelFxPart::Init();
  _alpha = 1;
  // Place changes this copy over time, so each run has to start again from the template's value.
  _scaleVelocity = scaleVel;
  _scroll = Vec2(0);
}

bool QelFxMeshPart::IsDead() const { return useFadeShowLife || QelFxPart::IsDead(); }

void QelFxMeshPart::SetRendered(bool on) {
  if (renderSets.empty()) return;
  if (on) return Show();
  for (const QelFxMeshRenderSet& set : renderSets)
    if (set.renderer) set.renderer->SetEnabled(false);
  for (const Ref<Renderer>& extra : _extras)
    if (extra) extra->SetEnabled(false);  // or they would stay in the world while the bundle waits in its pool
}

void QelFxMeshPart::Tick(float dt) {
  if (!BaseTick(dt)) return;
  _alpha = NextAlpha();
  _clip.SampleFrame(ShapeFrame());
  if (texMoveDir > 0) _scroll += Vec2(texMoveU, texMoveV) * dt;
  if (Bundle) Place(dt);
  SetRendered(true);
}

float QelFxMeshPart::NextAlpha() const {
  if (IsDying()) return useFadeShowLife ? 0 : FadeOutAlpha();
  const bool byCycle = useFadeShowLife && !NeedHide;
  const float time = byCycle ? CurrShowOrHideLife : CurrLife;
  // Alpha255 rounds down to steps of 1/255: with fadeIn 0.5, a time of 0.25 gives 127/255. Without
  // a fade-in, time 0 keeps the current opacity.
  if (time <= fadeIn) return fadeIn > 0 ? Alpha255(time / fadeIn) : _alpha;
  // Once fadeIn and life are over, the last opacity is held.
  if (!byCycle) return time < fadeIn + life ? 1 : _alpha;
  return fadeOut > 0 ? Alpha255((showLife - time) / fadeOut) : 1;
}

float QelFxMeshPart::ShapeFrame() const {
  const float frame = meshFps * CurrLife;
  const float last = shapeFrmWhole - 1;
  if (frame <= last) return frame;
  // With 30 frames, frame 30 becomes 0 and 29.5 becomes -0.5, which SampleFrame raises to 0.
  // Without a loop the last frame stays.
  return shapeLoop && shapeFrmWhole > 0 ? frame - shapeFrmWhole * std::trunc((frame + 1) / shapeFrmWhole) : last;
}

void QelFxMeshPart::Place(float dt) {
  const std::optional<Quat> joint = Bundle->jointRotation ? Bundle->TryJointRotation() : std::nullopt;
  // The joint's rotation, if there is one, replaces the bundle's direction, also for the offset
  // CurrPos below.
  const Quat heading = joint ? *joint : FromZ(Bundle->Dir);
  // The spin is computed from the whole CurrLife rather than added up, and turns the model about
  // its own axes before the heading applies.
  if (rotNode) rotNode->SetRot((joint ? *joint : Orientation(heading)) * EulerD3D(rotVelocity * CurrLife));
  _scaleVelocity += scaleAccel * (CurrLife * dt * ScaleAccelRefFps);
  Move(dt);
  node().SetWorldPos(Bundle->Pos + heading * CurrPos);
  node().SetWorldRot(NoRotation);
  // An override replaces growth and effect scale alike. Otherwise a shrinking part stops at 0
  // instead of turning inside out.
  node().SetScale(Bundle->ScaleOverride.value_or(glm::max((unitScale + _scaleVelocity * CurrLife) * Scale(), 0.f)));
}

Quat QelFxMeshPart::Orientation(Quat heading) const {
  // RotationAngleY counts only above 0; after it comes RotationAngle, and with neither the heading
  // is used.
  const std::optional<float> yaw = Bundle->RotationAngleY > 0 ? Bundle->RotationAngleY : Bundle->RotationAngle;
  const Quat rotation = yaw ? glm::angleAxis(*yaw, Up) : heading;
  return viewFix ? ViewCorrection(Bundle->Dir) * rotation : rotation;
}

void QelFxMeshPart::Show() {
  // Even an opaque part needs blend materials while it fades in or out. The lists are swapped only
  // when this changes.
  const bool blending = alpha || IsDying() || CurrLife < fadeIn;
  const bool changed = std::exchange(_blending, blending) != blending;
  for (const QelFxMeshRenderSet& set : renderSets) {
    if (!set.renderer) continue;
    if (changed) ChooseMaterials(set, blending);
    set.renderer->SetEnabled(Paint(set) && IsShown());
  }
  for (const Ref<Renderer>& extra : _extras)
    if (extra) extra->SetEnabled(IsShown());
}

// False when a row of textures has run out.
bool QelFxMeshPart::Paint(const QelFxMeshRenderSet& set) const {
  const Vec2 offset(_scroll.x, -_scroll.y);
  set.renderer->SetFade(_alpha);
  set.renderer->SetOverride({.uvOffset = offset});
  for (size_t slot = 0; slot < set.frames.size(); ++slot) {
    const auto& textures = set.frames[slot].textures;
    // A single texture has nothing to step through, so the material's own stays.
    if (textures.size() < 2) continue;
    const auto frame = size_t(FrameOf(int(textures.size()), texLoop));
    // A negative frame turns into a huge size_t and so also counts as run out, which hides the
    // renderer.
    if (frame >= textures.size()) return false;
    set.renderer->SetOverride({.uvOffset = offset, .texture = textures[frame]}, int(slot));
  }
  return true;
}
