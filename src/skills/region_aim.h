// QelRegionAim: the marker with which the player chooses the place of an area skill. It follows a finger or the mouse,
// and the release hands the place to QelSkillUse.
//
//   body.Need<QelRegionAim>().Begin(skill);
//   if (QelRegionAim::ClaimsFinger(touch.finger)) continue;      // the stick and the camera leave it alone
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

class QelFxBundle;
struct QelSkillRow;
namespace engine {
struct Touch;
}

class QelRegionAim : public Component {
 public:
  static constexpr int kUpdateOrder = 10;  // after the combat controller, which must not take the release for a tap
  static constexpr size_t ZonePointerCount = 8;
  static constexpr float ZoneGrowPerSec = 30, ZoneRotDegPerSec = 50;  // at the sensitivity 1

  static bool ClaimsFinger(int finger);

  void Begin(const QelSkillRow& skill);
  void Cancel(bool hideMarker);

  const QelSkillRow* Skill() const { return _skill; }
  bool Active() const { return _skill != nullptr; }
  Ref<Node> Marker() const { return _cursor.anchor; }
  Vec3 Position() const { return (Marker() ? *Marker() : node()).WorldPos(); }

  void Update();
  void Destroyed();

 private:
  // An object with the effect that loops on it.
  struct Sign {
    Ref<Node> anchor;
    Ref<QelFxBundle> effect;

    void Show(int32_t fxId, Node& player);
    void Hide();
  };

  void EnsureMarker();
  void UpdateZonePointers();
  void FollowMouse();
  void FollowTouches();
  const Touch* TryAimTouch();
  void Release();
  void PlaceAhead();
  void PlaceFromScreen(Vec2 screen);
  std::optional<Vec3> TryPickGround(Vec2 screen) const;

  const QelSkillRow* _skill = nullptr;
  Sign _cursor;
  std::array<Sign, ZonePointerCount> _pointers;
  bool _holding = false;  // a finger or the button is down on the ground
  float _zoneRot = 0;     // degrees
  float _zoneRadiusEff = 0;
  float _zoneRadiusMax = 0;
};
