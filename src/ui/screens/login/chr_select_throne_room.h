// QelChrSelectThroneRoom: the hall behind the character screens. Three seats, and a camera that turns from one to the
// next.
//
//   auto& hall = QelChrSelectThroneRoom::Ensure();
//   if (hall.Show(nation)) hall.FocusSlot(0, true);         // it films the scene until Hide()
#pragma once
#include "engine/scene/node.h"
#include "engine/scene/step.h"
#include "kit/singleton.h"

namespace engine {
class Camera;
}

class QelChrSelectThroneRoom : public engine::Component, public Singleton<QelChrSelectThroneRoom> {
 public:
  using Seats = std::array<engine::Ref<engine::Node>, 3>;  // the middle one, the left, the right

  struct ThroneSeatRow {
    engine::Vec3 Center, Left, Right;
    float CenterYaw, LeftYaw, RightYaw;  // degrees
  };

  static ThroneSeatRow SeatRow(int nation);
  static engine::Step CoReadTextures(int nation);  // first, so that showing it is no hitch
  bool Show(int nation);                           // false: the packs lack it
  void Hide();                                     // it stays built
  static void HideIfPresent();

  void FocusSlot(int slot, bool instant);
  int StepLeft();
  int StepRight();  // the seat that is looked at from now on; the middle one lies between the others
  int FocusedSlot() const { return _focusSlot; }
  const Seats& SlotAnchors() const { return _seats; }

  void Update();
  void Destroyed();

 private:
  bool Build(int nation);
  void BuildCamera();
  void PlaceCamera();
  void TakeMainCamera();
  void GiveMainCameraBack();

  engine::Ref<engine::Node> _hall, _model;
  int _nation = -1;
  Seats _seats;
  engine::Ref<engine::Camera> _camera, _previousMain;
  engine::Vec3 _center{0}, _eye{0};  // in the model's space: what the camera circles, and where it stands in the middle
  float _yaw = 0, _targetYaw = 0;
  int _focusSlot = 0;
};
