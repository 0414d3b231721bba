// UICameraControls: the panel of on-screen camera buttons. Each button carries a UICameraControlButton.
#pragma once
#include "engine/ui/pointer.h"
#include "kit/engine.h"

class CameraMMO;

class UICameraControls : public Component {
 public:
  Ref<CameraMMO> cameraMMO;
  std::vector<Ref<Node>> HideObjects, ShowObjects;  // shown while the panel is collapsed; while it is expanded
  int upDownStatus = 0;                             // 1 while pitch-up is held, -1 while pitch-down is
  bool ZoomHeld = false;

  void UpCamera() { upDownStatus = 1; }
  void DownCamera() { upDownStatus = -1; }
  void RotateCamera();
  void ResetCamera();
  void BeginZoomHold();
  void EndZoomHold();

  void HideObjectsVoid();
  void ShowObjectsVoid();
  void FitToButtons();

  void Started() { HideObjectsVoid(); }
  void Update();
  static void Fields(FieldList&);

 private:
  CameraMMO* ResolveCamera();
  void ReleaseHolds();

  float _zoomAtPress = 0;
};

class UICameraControlButton : public PointerComponent {
 public:
  enum Type { PitchUp, PitchDown, LookBack, Reset, ZoomHold };
  int type = PitchUp;

  void OnPointerDown(PointerEvent&);
  void OnPointerUp(PointerEvent&) { Release(); }
  void OnDrag(PointerEvent&) {}  // taken, so that no element above gets the drag
  void OnEndDrag(PointerEvent&) { Release(); }
  static void Fields(FieldList&);

 private:
  void Release();
};
