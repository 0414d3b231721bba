/*
 * Drives the orbit camera from on-screen buttons. A button's press goes to the panel above it,
 * which either acts at once, as for looking back and resetting, or marks a hold that Update turns
 * into pitch or zoom each frame until the release. The panel also swaps its collapsed and expanded
 * sets of buttons and resizes itself to those showing.
 */
#include "world/camera_controls.h"

#include "engine/base/clock.h"
#include "engine/render/camera.h"
#include "engine/scene/node.h"
#include "engine/ui/layout.h"
#include "ui/core/touch_claims.h"
#include "world/orbit_camera.h"

namespace {

constexpr float kPitchSpeed = 40, kZoomSpeed = 14;  // a second

void SetActive(std::span<const Ref<Node>> objects, bool on) {
  for (const Ref<Node>& object : objects)
    if (object) object->SetActive(on);
}

}  // namespace

CameraMMO* UICameraControls::ResolveCamera() {
  // An assigned rig wins, then the shared instance, then one on the main camera's node. The result
  // may still be null, so callers check it.
  if (!cameraMMO) cameraMMO = CameraMMO::Instance();
  if (const Ref<Camera> main = cameraMMO ? nullptr : Camera::Main()) cameraMMO = main->node().Get<CameraMMO>();
  return cameraMMO.get();
}

void UICameraControls::Update() {
  CameraMMO* rig = ResolveCamera();
  if (!rig) return;
  const float seconds = float(Clock::RealDelta());
  // Using the stick ends the pitch hold for good, not just for this frame; the button has to be
  // pressed anew.
  if (TouchClaims::stick.held) upDownStatus = 0;
  // Pitch-up lowers the angle: held for half a second it adds -1 * 40 * 0.5 = -20.
  if (upDownStatus != 0) rig->AddPitch(float(-upDownStatus) * kPitchSpeed * seconds);
  if (ZoomHeld) rig->AddDistance(-kZoomSpeed * seconds);
}

void UICameraControls::RotateCamera() {
  if (CameraMMO* rig = ResolveCamera()) rig->LookBackward();
}

void UICameraControls::ResetCamera() {
  if (CameraMMO* rig = ResolveCamera()) rig->ResetCamera();
  ReleaseHolds();
}

void UICameraControls::ReleaseHolds() {
  upDownStatus = 0;
  ZoomHeld = false;
}

void UICameraControls::BeginZoomHold() {
  const CameraMMO* rig = ResolveCamera();
  _zoomAtPress = rig ? rig->distance : 12;
  ZoomHeld = true;
}

// A press too short to have zoomed much zooms by a whole step.
void UICameraControls::EndZoomHold() {
  // A release can arrive twice, from pointer-up and from the end of a drag. The exchange lets only
  // the first one count.
  if (!std::exchange(ZoomHeld, false)) return;
  // Holding zooms by 14 a second, so 1.6 takes about 0.11 s. A tap that went from 12 to 11 asks
  // for another 3.4, down to 7.6.
  if (CameraMMO* rig = ResolveCamera(); rig && _zoomAtPress - rig->distance < 1.6f) rig->AddDistance(-3.4f);
}

void UICameraControls::HideObjectsVoid() {
  SetActive(ShowObjects, false);
  SetActive(HideObjects, true);
  // A hold must not run on once its button is hidden.
  ReleaseHolds();
  FitToButtons();
}

void UICameraControls::ShowObjectsVoid() {
  SetActive(HideObjects, false);
  SetActive(ShowObjects, true);
  FitToButtons();
}

void UICameraControls::FitToButtons() {
  constexpr int kMostColumns = 4;
  constexpr float kDefaultCell = 77;
  const Ref<Grid> grid = node().Get<Grid>();
  if (!grid || !node().rect) return;
  // Counts just the active children, and at least 1, so that the division below never meets zero
  // columns.
  const int buttons = std::max(int(std::ranges::count_if(node().Children(), &Node::ActiveSelf)), 1);
  grid->columns = std::min(buttons, kMostColumns);
  // Rows round up: 5 buttons in 4 columns give (5 + 3) / 4 = 2.
  const Vec2 cells(grid->columns, (buttons + grid->columns - 1) / grid->columns);
  // A cell side below 1 counts as unset and becomes 77, separately for width and height.
  const Vec2 cell = glm::mix(grid->cell, Vec2(kDefaultCell), glm::lessThan(grid->cell, Vec2(1)));
  node().rect->SetSize(cell * cells + grid->spacing * (cells - 1.f));
  ui::Rebuild(*node().rect);
}

void UICameraControls::Fields(FieldList& f) {
  f("cameraMMO", &UICameraControls::cameraMMO);
  f("HideObjects", &UICameraControls::HideObjects)("ShowObjects", &UICameraControls::ShowObjects);
  f.Call<&UICameraControls::UpCamera>("UpCamera");
  f.Call<&UICameraControls::DownCamera>("DownCamera");
  f.Call<&UICameraControls::RotateCamera>("RotateCamera");
  f.Call<&UICameraControls::ResetCamera>("ResetCamera");
  f.Call<&UICameraControls::HideObjectsVoid>("HideObjectsVoid");
  f.Call<&UICameraControls::ShowObjectsVoid>("ShowObjectsVoid");
}

void UICameraControlButton::OnPointerDown(PointerEvent&) {
  // Comes before the panel lookup, so the press is kept from the look control even if there is no
  // panel.
  TouchClaims::SuppressLook();
  const Ref<UICameraControls> panel = node().Above<UICameraControls>();
  if (!panel) return;
  switch (type) {
    case PitchUp: return panel->UpCamera();
    case PitchDown: return panel->DownCamera();
    case LookBack: return panel->RotateCamera();
    case Reset: return panel->ResetCamera();
    case ZoomHold: return panel->BeginZoomHold();
  }
}

void UICameraControlButton::Release() {
  const Ref<UICameraControls> panel = node().Above<UICameraControls>();
  if (!panel) return;
  if (type == PitchUp || type == PitchDown) panel->upDownStatus = 0;
  if (type == ZoomHold) panel->EndZoomHold();
}

void UICameraControlButton::Fields(FieldList& f) { f("buttonType", &UICameraControlButton::type); }
