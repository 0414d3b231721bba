#include "fx/fx_board_parts.h"

#include "engine/assets/fields.h"
#include "engine/gpu/texture.h"
#include "engine/render/draw_list.h"
#include "fx/fx_bundle.h"
#include "fx/fx_ground.h"
#include "fx/fx_math.h"

using namespace QelFxMath;

namespace {

constexpr int kAcross = 0;
constexpr int kUpwards = 1;
constexpr int kCenter = 2;

// No rotation when the matrix squeezes space flat.
Quat RotationOf(const Mat4& matrix) {
  const glm::mat3 axes(Normalized(matrix[0]), Normalized(matrix[1]), Normalized(matrix[2]));
  if (!(glm::determinant(axes) > 1e-3f)) return NoRotation;
  const Quat rotation = glm::quat_cast(axes);
  return rotation.w < 0 ? -rotation : rotation;
}

Mat4 MatrixOf(const std::vector<float>& numbers) {
  Mat4 matrix(1);
  if (numbers.size() == 16)
    for (int i = 0; i < 16; ++i) matrix[i / 4][i % 4] = numbers[size_t(i)];
  return matrix;
}

bool SameSpot(Vec3 a, Vec3 b) { return a.x == b.x && a.z == b.z; }
Vec3 GroundUnder(Vec3 point) { return {point.x, QelFxGround::HeightAt(point.x, point.z, point.y), point.z}; }

}  // namespace

void QelFxQuad::SetInWorld(Vec3 center, Vec3 across, Vec3 up) {
  _matrix = Mat4(Vec4(across, 0), Vec4(up, 0), Vec4(glm::cross(across, up), 0), Vec4(center, 1));
  _inWorld = true;
}

void QelFxQuad::SetOnObject(Vec2 size) {
  _matrix = glm::scale(Mat4(1), Vec3(size, 1));
  _inWorld = false;
}

Mesh* QelFxQuad::GetMesh() const {
  static const auto& quad = *new std::shared_ptr<Mesh>(Mesh::Quad());  // never freed: it would outlive the GPU
  return quad.get();
}

Box QelFxQuad::Bounds() const { return GetMesh()->bounds.Moved(Placement()); }

void QelFxQuad::Submit(DrawList& list) {
  const Mat4 placement = Placement();
  list.AddMesh(*this, *GetMesh(), &placement);
}

void QelFxBoardPart::Fields(FieldList& f) {
  QelFxPart::Fields(f);
  f("texLoop", &QelFxBoardPart::texLoop)("frames", &QelFxBoardPart::frames);
}

void QelFxBoardPart::Show(Renderer& renderer, int frame) {
  renderer.SetFade(Alpha());
  if (!frames.empty())
    renderer.SetOverride({.texture = size_t(frame) < frames.size() ? frames[size_t(frame)] : nullptr});
  SetRendered(true);
}

// ---- Billboards

void QelFxBillboardPart::Fields(FieldList& f) {
  using P = QelFxBillboardPart;
  QelFxBoardPart::Fields(f);
  f("sizeX", &P::sizeX)("sizeY", &P::sizeY)("scaleVelX", &P::scaleVelX)("scaleVelY", &P::scaleVelY);
  f("scaleAccelX", &P::scaleAccelX)("scaleAccelY", &P::scaleAccelY)("radius", &P::radius);
  f("rotateOnlyY", &P::rotateOnlyY)("onScreen", &P::onScreen)("rotMatrix", &P::rotMatrix)("rotSelf", &P::rotSelf);
  f("notRotByCamera", &P::notRotByCamera)("fixRotDeg", &P::fixRotDeg)("meshRenderer", &P::meshRenderer);
}

void QelFxBillboardPart::Init() {
  QelFxPart::Init();
  _size = {sizeX, sizeY};
  _sizeVelocity = {scaleVelX, scaleVelY};
  _spinRate = 0;
  _ground = Vec3(NAN);
}

void QelFxBillboardPart::Begin() {
  QelFxPart::Begin();
  _spinRate = 0;
}

void QelFxBillboardPart::Stop() {
  QelFxPart::Stop();
  _spinRate = 0;
}

void QelFxBillboardPart::SetRendered(bool on) {
  if (meshRenderer) meshRenderer->SetEnabled(on && IsShown());
}

void QelFxBillboardPart::Tick(float dt) {
  constexpr float kSpinUp = 50;
  if (!BaseTick(dt)) return;
  Move(dt);
  _sizeVelocity += Vec2(scaleAccelX, scaleAccelY) * dt;
  _size += _sizeVelocity * dt;
  if (rotSelf) _spinRate += kSpinUp * dt;

  const int frame = FrameOf(numTex, texLoop);
  const Camera* camera = QelFxActor::Camera();
  if (!meshRenderer || !Bundle || frame >= numTex || !(camera || Bundle->StickParent)) return SetRendered(false);
  if (Bundle->StickParent) {
    meshRenderer->SetOnObject(_size);
  } else {
    const Quad quad = onScreen ? OnScreen(*camera) : InWorld(*camera);
    meshRenderer->SetInWorld(quad[kCenter], quad[kAcross], quad[kUpwards]);
  }
  Show(*meshRenderer, frame);
}

// Its size and its matrix, before it is turned to anybody.
QelFxBillboardPart::Quad QelFxBillboardPart::OwnQuad() const {
  const Mat4 matrix = MatrixOf(rotMatrix);
  const Quad quad(Vec3(matrix[0]) * _size.x, Vec3(matrix[1]) * _size.y, Vec3(matrix[3]));
  if (!rotSelf) return quad;
  const Quat axis = RotationOf(matrix);
  return glm::mat3_cast(EulerD3D(Vec3(axis.x, axis.y, axis.z) * _spinRate)) * quad;
}

QelFxBillboardPart::Quad QelFxBillboardPart::OnScreen(const Camera& camera) const {
  const Vec3 forward = camera.node().Forward();
  const Quat facing = notRotByCamera ? EulerD3D(glm::radians(fixRotDeg)) : camera.node().WorldRot();
  const float distance = camera.nearClip * 1.005f + (notRotByCamera ? 0 : 1);
  Quad quad = glm::mat3_cast(facing * glm::angleAxis(CurrLife * rotVelocity.x, Forward)) * OwnQuad();
  quad[kCenter] += camera.node().WorldPos() + forward * distance + FromZBoard(Bundle->Dir, forward) * CurrPos;
  return quad;
}

QelFxBillboardPart::Quad QelFxBillboardPart::InWorld(const Camera& camera) {
  const bool turned = !Bundle->jointRotation && CurrPos != Vec3(0);
  const Vec3 base = Bundle->Pos + (turned ? FromZBoard(Bundle->Dir, Bundle->Dir) * CurrPos : CurrPos);
  const Vec3 toCamera = camera.node().WorldPos() - base;
  const Vec3 point = base + PullTowards(camera, toCamera);

  const float scale = Scale();
  const glm::mat3 flatten(Right * scale, Up * scale, Vec3(0));
  const Quad flat = glm::mat3_cast(glm::angleAxis(CurrLife * rotVelocity.x, Forward)) * flatten * OwnQuad();
  Quad quad = glm::mat3_cast(Orientation(camera, toCamera)) * flat;
  quad[kCenter] += point;
  if (onGround && rotateOnlyY) {
    quad[kAcross].y = 0;
    quad[kCenter].y = GroundAt(point) + quad[kUpwards].y / 2;
  } else if (onGround) {
    const Vec3 topLeft = flat[kCenter] + (flat[kUpwards] - flat[kAcross]) / 2.f;
    quad[kCenter].y += topLeft.y + GroundAt(point) - base.y;
  }
  return quad;
}

Quat QelFxBillboardPart::Orientation(const Camera& camera, Vec3 toCamera) const {
  if (notRotByCamera) return EulerD3D(glm::radians(fixRotDeg));
  if (!rotateOnlyY) return camera.node().WorldRot();
  const bool straightAbove = toCamera.x == 0 && toCamera.z == 0;
  return glm::angleAxis(straightAbove ? -glm::half_pi<float>() : -std::atan2(toCamera.x, -toCamera.z), Up);
}

// With the camera inside the radius, the board comes to rest just in front of it.
Vec3 QelFxBillboardPart::PullTowards(const Camera& camera, Vec3 toCamera) const {
  const bool inside = SquaredLength(toCamera) <= radius * radius;
  Vec3 pull = inside ? toCamera + camera.node().Forward() * (camera.nearClip + 0.1f) : Normalized(toCamera) * radius;
  if (rotateOnlyY) pull.y = 0;
  return pull;
}

float QelFxBillboardPart::GroundAt(Vec3 point) {
  if (!SameSpot(point, _ground)) _ground = GroundUnder(point);
  return _ground.y;
}

// ---- Bottom boards

void QelFxBottomBoardPart::Fields(FieldList& f) {
  using P = QelFxBottomBoardPart;
  QelFxBoardPart::Fields(f);
  f("sizeX", &P::sizeX)("sizeZ", &P::sizeZ)("scaleVelX", &P::scaleVelX)("scaleVelZ", &P::scaleVelZ);
  f("gap", &P::gap)("newUV", &P::newUV)("meshRenderer", &P::meshRenderer);
}

void QelFxBottomBoardPart::Bind(QelFxBundle& bundle) {
  QelFxPart::Bind(bundle);
  if (_mesh || !meshRenderer || !meshRenderer->mesh) return;
  _grid = meshRenderer->mesh->positions;
  _mesh = meshRenderer->mesh = meshRenderer->mesh->Copy();
}

void QelFxBottomBoardPart::Init() {
  QelFxPart::Init();
  _size = {sizeX, sizeZ};
  _ground.assign(_grid.size(), Vec3(NAN));
}

void QelFxBottomBoardPart::SetRendered(bool on) {
  if (meshRenderer) meshRenderer->SetEnabled(on && IsShown());
}

void QelFxBottomBoardPart::Tick(float dt) {
  if (!BaseTick(dt)) return;
  Move(dt);
  _size = glm::max(_size + Vec2(scaleVelX, scaleVelZ) * dt, 0.f);
  const int frame = numTex > 1 ? FrameOf(numTex, texLoop) : 0;
  if (!meshRenderer || !Bundle || !_mesh || frame >= numTex) return SetRendered(false);
  Drape();
  Show(*meshRenderer, frame);
}

void QelFxBottomBoardPart::Drape() {
  const glm::mat3 yaw = glm::mat3_cast(glm::angleAxis(CurrLife * rotVelocity.y + Bundle->RotationAngleY, Up));
  const Vec3 stretch = Vec3(_size.x, 0, _size.y) * Scale();
  const Vec3 center = Bundle->Pos + CurrPos;
  const Vec3 shift = Up * (GroundLift + gap) - Bundle->node().WorldPos();
  bool changed = false;
  for (size_t i = 0; i < _ground.size(); ++i) {
    const Vec3 point = center + yaw * (_grid[i] * stretch);
    if (!SameSpot(point, _ground[i])) _ground[i] = GroundUnder(point);
    if (_mesh->positions[i] == _ground[i] + shift) continue;  // a board that rests is not uploaded again
    _mesh->positions.Edit()[i] = _ground[i] + shift;
    changed = true;
  }
  if (!changed) return;
  _mesh->RecalcBounds();
  node().SetPos(Vec3(0));
  node().SetRot(NoRotation);
  node().SetScale(Vec3(1));
}
