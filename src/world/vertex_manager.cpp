/*
 * Prepares the props of a map when they start and then moves them in small steps while the camera
 * is near. Started settles whether a prop is a glowing plane before it picks the material, because
 * both the sharing key and the new material depend on that. Props with equal settings find each
 * other through a static table that doesn't keep the shared materials alive. The two smaller
 * components work on their own: one steps a slice index, the other turns its node.
 */
#include "world/vertex_manager.h"

#include "engine/assets/fields.h"
#include "engine/base/clock.h"
#include "engine/render/camera.h"
#include "engine/render/terrain.h"
#include "kit/pick.h"
#include "world/map_visual_polish.h"

namespace {

constexpr float kNearMetres = 40;
constexpr float kStepPerFrame = 0.02f;  // props are authored for this fixed step, however long a frame takes

std::optional<Vec3> CameraPlace() {
  static Ref<Camera> camera;
  // The camera is kept between calls and looked up again only when it is gone or no longer
  // running.
  if (!camera || !camera->Running()) camera = Camera::Main();
  return camera ? std::optional(camera->node().WorldPos()) : std::nullopt;
}

void ApplyWindy(Material& material) {
  material.Set("_WINDY_ON", 1.f);
  material.Set("_Blend_Windy_Strength", 1.f);
  material.Set("_Direction_Windy", Vec4(3, 2, 0, 0));
  material.Set("_Speed_Windy", 0.1f);
  material.Set("_Noise_Scale_Windy", 10.f);
}

}  // namespace

void VertexManager::Started() {
  SnapGroundOnce();
  _renderer = node().Get<Renderer>();
  // One of these words in the node's name is enough, so renaming a node can change its material
  // and its shadows.
  _fxPlane = textureArray || ContainsAny(node().Name(), {"smoke", "smog", "fire", "falls", "waterfall", "lamp", "fog",
                                                         "torch", "lava"});
  if (uv || windy || _fxPlane) AssignShared();
  if (_fxPlane && _renderer) {
    _renderer->castShadows = false;
    _renderer->receiveShadows = false;
  }
  // A glowing plane needs Update even if it stands still, for its distance check. Scrolling and
  // wind are left to the material and need none.
  SetEnabled(_fxPlane || lookAtCamera || acceleration || rotate || scale);
}

void VertexManager::SnapGroundOnce() {
  const auto terrain = Terrain::Main();
  const auto renderer = node().Get<MeshRenderer>();
  // The flag is cleared before the other checks, so a mesh is draped once at most, and a missing
  // terrain is not tried again.
  if (!std::exchange(groundOn, false) || !terrain || !renderer || !renderer->mesh) return;
  // Other objects may use the same mesh, so the vertices are changed in a copy.
  renderer->mesh = renderer->mesh->Copy();
  for (Vec3& vertex : renderer->mesh->positions.Edit()) {
    Vec3 place = node().ToWorld(vertex);
    // The mesh's own relief is lost: with a sampled height of 12 and a terrain origin at 5, the
    // vertex ends at 17.1, whatever its height was.
    place.y = terrain->SampleHeight(place.x, place.z) + terrain->Origin().y + 0.1f;
    vertex = node().ToLocal(place);
  }
  renderer->mesh->RecalcNormals();
  renderer->mesh->RecalcBounds();
}

void VertexManager::AssignShared() {
  struct Shared {
    std::shared_ptr<Material> source;  // held, so that its address in the key stays its own
    std::weak_ptr<Material> material;
  };
  static std::map<std::string, Shared> sharedMats;
  if (!_renderer || _renderer->shared.empty() || !_renderer->shared[0]) return;
  // Entries whose material no prop holds any more go here, and with them the source they kept
  // alive.
  std::erase_if(sharedMats, [](const auto& entry) { return entry.second.material.expired(); });

  std::shared_ptr<Material>& own = _renderer->shared[0];
  const std::string origin = textureArray ? fmt::format("{}|{}|{}", textureFile, textureArrayCount, own->Shader())
                                          : fmt::format("{}", fmt::ptr(own.get()));
  // Whatever CreateSharedMat reads has to be in the key, or props with different settings would
  // get the same look. Two props with one source but different uvMove get two materials.
  Shared& shared = sharedMats[fmt::format("{}|{}|{},{}|{}|{}|{}", origin, uv, uvMove.x, uvMove.y, windy, _fxPlane,
                                          _fxPlane && lookAtCamera)];
  auto material = shared.material.lock();
  if (!material) {
    material = CreateSharedMat(*own);
    shared = {.source = own, .material = material};
  }
  // Only the first material slot is replaced.
  own = material;
}

std::shared_ptr<Material> VertexManager::CreateSharedMat(const Material& source) const {
  const auto material = _fxPlane ? Material::Make(QelMapFxMaterials::kFxShader) : source.Copy();
  if (_fxPlane) {
    material->Set("_MainTex", source.GetTexture("_MainTex"));
    material->Set("_SrcBlend", 5.f);
    material->Set("_DstBlend", 1.f);
    // The shader turns a glowing plane to the camera, which is why Update leaves its rotation
    // alone.
    if (lookAtCamera) material->Set("_YawBillboard", 1.f);
  }
  if (uv) material->Set("_MoveUV", Vec4(-uvMove, 0, 0));
  if (windy) ApplyWindy(*material);
  return material;
}

void VertexManager::Update() {
  const auto camera = CameraPlace();
  // Without a camera the distance is 0, so props count as near and keep moving.
  const float distance = camera ? FlatDistance(*camera, node().WorldPos()) : 0;
  // This comes before the early return, so that a far plane is hidden and shows again once the
  // camera is back.
  if (_fxPlane && _renderer) _renderer->SetEnabled(distance <= kNearMetres);
  if (distance > kNearMetres) return;
  // Right below the camera there is no direction to look in. The same check guards the missing
  // camera, whose distance is 0. Dropping the height keeps the prop upright.
  if (lookAtCamera && !_fxPlane && distance >= 0.001f)
    node().SetWorldRot(LookRotation((*camera - node().WorldPos()) * Vec3(1, 0, 1)));
  Move();
}

void VertexManager::Move() {
  if (acceleration) node().SetWorldPos(node().WorldPos() + accelerationAxis * kStepPerFrame);
  // The turn is 30 * 0.02 = 0.6 degrees a frame. An axis of length 0 can't be normalized.
  if (rotate && glm::length(rotateAxis) > 0)
    node().SetRot(node().Rot() * glm::angleAxis(glm::radians(30 * kStepPerFrame), glm::normalize(rotateAxis)));
  if (scale) node().SetScale(node().Scale() + scaleAxis * kStepPerFrame);
}

void VertexManager::Fields(FieldList& f) {
  using Self = VertexManager;
  f("lookAtCamera", &Self::lookAtCamera)("groundOn", &Self::groundOn)("windy", &Self::windy);
  f("uv", &Self::uv)("uvMove", &Self::uvMove);
  f("textureArray", &Self::textureArray)("textureArrayCount", &Self::textureArrayCount);
  f("textureFile", &Self::textureFile)("textureFPS", &Self::textureFPS);
  f("acceleration", &Self::acceleration)("accelerationAxis", &Self::accelerationAxis);
  f("rotate", &Self::rotate)("rotateAxis", &Self::rotateAxis);
  f("scale", &Self::scale)("scaleAxis", &Self::scaleAxis);
}

void ParticleTextureArray::Update() {
  const auto renderer = node().Get<Renderer>();
  if (!renderer || renderer->shared.empty() || !renderer->shared[0]) return;
  m_TimeChange += kStepPerFrame / m_TextureFPS;
  if (!(m_TimeChange > 1)) return;
  m_TimeChange = 0;
  // The index starts at 255 and wraps to 0, so the first step shows slice 0. With a count of 4 it
  // then goes 1, 2, 3, 0.
  ++m_TextureIndex;
  if (m_TextureArrayCount) m_TextureIndex = uint8_t(m_TextureIndex % m_TextureArrayCount);
  renderer->Own().Set("_SliceIndex", float(m_TextureIndex));
}

void ParticleTextureArray::Fields(FieldList& f) {
  f("m_TextureArrayCount", &ParticleTextureArray::m_TextureArrayCount);
  f("m_TextureFPS", &ParticleTextureArray::m_TextureFPS);
}

void QelObjectYawSpin::Update() {
  // This follows real time: 12 degrees per second make 0.2 in a frame of 1/60 s.
  if (DegreesPerSecond != 0) node().SetRot(node().Rot() * Yaw(DegreesPerSecond * float(Clock::Delta())));
}

void QelObjectYawSpin::Fields(FieldList& f) { f("DegreesPerSecond", &QelObjectYawSpin::DegreesPerSecond); }
