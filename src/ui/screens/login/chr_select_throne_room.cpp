/*
 * Builds one of two three-seat halls from a packed model and films it with a camera of its own
 * that swings between the seats. Show builds the hall when the nation changes or none stands,
 * hides the login creature, takes over as main camera and faces the middle seat. FocusSlot and the
 * two step methods set a target angle, which Update then approaches frame by frame. The camera
 * that was main before is kept aside; Hide, a rebuild and destruction each hand it back.
 */
#include "ui/screens/login/chr_select_throne_room.h"

#include "boot/pack.h"
#include "engine/assets/template.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/render/camera.h"
#include "fx/audio_mgr.h"
#include "kit/engine.h"
#include "ui/screens/login/login_intro_orc.h"
#include "world/avatar/body/glb_albedo.h"

namespace {

struct Seat {
  Vec3 at;
  float facing;  // degrees
  float yaw;     // of the camera that looks at it
};
struct Plan {
  const char *name, *model;
  std::array<Seat, 3> seats;
  Vec3 rest;  // of the camera, in a model that lies so that the built one would stand too near
};
constexpr float kDegreesPerSecond = 68.75f, kFaceHeight = 1.15f;
constexpr float kNearestRest = 3;
const Plan kRizad{
    "RizadHall",
    "ka_chairs",
    {{{{0, -1.16f, 2.72f}, 0, 0}, {{1.86f, -1.16f, 2.1f}, 42, 41.41f}, {{-1.9f, -1.16f, 2.1f}, -42, -39.65f}}},
    {0, -0.2f, 7.4f}};
const Plan kVarevad{
    "VarevadHall",
    "el_chairs",
    {{{{0, -1.2f, 2.74f}, 0, 0}, {{1.86f, -1.2f, 2.0f}, 42, 42.27f}, {{-1.9f, -1.2f, 2.0f}, -46, -43.11f}}},
    {0, -0.2f, 7}};

// Every value but 1 gets the second plan, also the -1 that _nation holds while no hall stands.
const Plan& PlanOf(int nation) { return nation == 1 ? kRizad : kVarevad; }

}  // namespace

// ---- The hall

QelChrSelectThroneRoom::ThroneSeatRow QelChrSelectThroneRoom::SeatRow(int nation) {
  const auto& [center, left, right] = PlanOf(nation).seats;
  return {center.at, left.at, right.at, center.facing, left.facing, right.facing};
}

Step QelChrSelectThroneRoom::CoReadTextures(int nation) { return QelGlbAlbedo::CoReadTextures(PlanOf(nation).model); }

bool QelChrSelectThroneRoom::Show(int nation) {
  // The same nation again reuses the hall. When Build fails, the login creature is still shown,
  // but a hall of another nation is already gone.
  if ((nation != _nation || !_hall) && !Build(nation)) return false;
  QelLoginIntroOrc::SetVisible(false);
  node().SetActive(true);
  _hall->SetActive(true);
  environment.fog = false;  // the world's would hide the backdrop
  TakeMainCamera();
  FocusSlot(0, true);
  return true;
}

bool QelChrSelectThroneRoom::Build(int nation) {
  // The camera node hangs below the hall, so the main camera goes back before the hall is
  // destroyed.
  GiveMainCameraBack();
  if (_hall) Destroy(*_hall);
  // Stays -1 if the model is missing, so the next Show tries to build again.
  _nation = -1;
  _seats = {};
  const Plan& plan = PlanOf(nation);
  const std::string path = fmt::format("ChrSelect/Chairs/{}", plan.model);
  auto model = QelPack::Load<Template>(path);
  if (!model) {
    // Where the path itself yields no template, the first one that LoadAll finds for it serves.
    const auto all = QelPack::LoadAll<Template>(path);
    if (!all.empty()) model = all.front();
  }
  if (!model) {
    LogError("[ChrSelect] Missing Resources/{}", path);
    LogError("[ChrSelect] Missing chair hall nation={}", nation);
    return false;
  }
  _nation = nation;
  _hall = Node::Create(plan.name, &node());
  _model = model->Make(_hall.get());
  _model->SetName("Hall");
  QelGlbAlbedo::Apply(*_model, plan.model);
  Node& slots = Node::Create("Slots", _hall.get());
  for (size_t i = 0; i < _seats.size(); ++i) {
    Node& seat = Node::Create(fmt::format("Slot_{}", i), &slots);
    seat.SetPos(plan.seats[i].at);
    seat.SetRot(Yaw(plan.seats[i].facing));
    _seats[i] = seat;
  }
  BuildCamera();
  return true;
}

void QelChrSelectThroneRoom::BuildCamera() {
  const Vec3 seat = _seats[0]->WorldPos();
  Node& eye = Node::Create("ThroneCamera", _hall.get());
  // The eye starts 7.2 in front of the middle seat and 1.6 above it (1.15 + 0.45), and looks at a
  // point 1.05 above the seat.
  eye.SetWorldPos(seat + Vec3(0, kFaceHeight + 0.45f, 7.2f));
  // Both points are kept in the model's space, so PlaceCamera can turn the eye about the centre
  // however the model lies.
  _center = _model->ToLocal(seat + Vec3(0, 1.05f, 0));
  _eye = _model->ToLocal(eye.WorldPos());
  // An eye that ends up at a z of 3 or less there is replaced by the plan's own resting point, for
  // instance z 7.4 in the first hall.
  if (_eye.z <= kNearestRest) _eye = PlanOf(_nation).rest;
  _camera = eye.Add<Camera>();
  _camera->nearClip = 0.05f;
  _camera->farClip = 80;
  _camera->fov = 36;

  Node& light = Node::Create("HallLight", _hall.get());
  light.SetEuler({40, -30, 0});
  light.Add<Light>().intensity = 1.1f;
}

void QelChrSelectThroneRoom::Hide() {
  GiveMainCameraBack();
  if (_hall) _hall->SetActive(false);
  node().SetActive(false);
}

void QelChrSelectThroneRoom::HideIfPresent() {
  if (auto* hall = Instance()) hall->Hide();
}

void QelChrSelectThroneRoom::Destroyed() { GiveMainCameraBack(); }

// ---- The camera

void QelChrSelectThroneRoom::TakeMainCamera() {
  // The old camera is noted just once. A second Show without a Hide would otherwise note the
  // hall's own camera as the one to return to.
  if (!_camera->node().mainCamera) {
    _previousMain = Camera::Main();
    if (_previousMain) {
      _previousMain->SetEnabled(false);
      _previousMain->node().mainCamera = false;
    }
  }
  _camera->SetEnabled(true);
  _camera->node().mainCamera = true;
  QelAudioMgr::Ensure().EnsureSceneListener();
}

void QelChrSelectThroneRoom::GiveMainCameraBack() {
  if (_camera) {
    _camera->SetEnabled(false);
    _camera->node().mainCamera = false;
  }
  if (_previousMain) {
    _previousMain->SetEnabled(true);
    _previousMain->node().mainCamera = true;
  }
  // Cleared after use, so a repeated call does not switch the old camera on again.
  _previousMain = nullptr;
}

void QelChrSelectThroneRoom::FocusSlot(int slot, bool instant) {
  // Slots outside the row are clamped: 5 becomes 2, the right seat.
  _focusSlot = std::clamp(slot, 0, 2);
  _targetYaw = PlanOf(_nation).seats[size_t(_focusSlot)].yaw;
  if (!instant) return;
  _yaw = _targetYaw;
  PlaceCamera();
}

int QelChrSelectThroneRoom::StepLeft() {
  // The row has ends: from the right seat (2) it goes to the middle (0), from the middle to the
  // left (1), and there it stays.
  FocusSlot(_focusSlot == 2 ? 0 : 1, false);
  return _focusSlot;
}

int QelChrSelectThroneRoom::StepRight() {
  FocusSlot(_focusSlot == 1 ? 0 : 2, false);
  return _focusSlot;
}

void QelChrSelectThroneRoom::Update() {
  if (!_camera || _yaw == _targetYaw) return;
  const float step = kDegreesPerSecond * float(Clock::Delta());
  // The step is capped by what is left, so the yaw lands exactly on the target and the test above
  // ends the turn. From 0 to 41.41 degrees takes about 0.6 seconds.
  _yaw += std::clamp(_targetYaw - _yaw, -step, step);
  PlaceCamera();
}

void QelChrSelectThroneRoom::PlaceCamera() {
  if (!_camera) return;
  Node& eye = _camera->node();
  // Turns the offset from the centre to the eye by the yaw, so the distance stays the same. The up
  // direction comes from the model as well, or a tilted model would look tilted on the screen.
  eye.SetWorldPos(_model->ToWorld(_center + Yaw(_yaw) * (_eye - _center)));
  eye.SetWorldRot(LookRotation(_model->ToWorld(_center) - eye.WorldPos(), _model->WorldRot() * Vec3(0, 1, 0)));
}
