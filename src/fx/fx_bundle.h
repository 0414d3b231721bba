// QelFxBundle: one running effect. It moves itself and drives its parts; QelFxMgr starts, ticks and pools it.
//
//   if (QelFxBundle* bolt = QelFxMgr::Ensure().TriggerBundle(fxId, mage, hand, boar, 0, 0, QelFxBundle::MoveFlex))
//     bolt->OnArrived = [] { ... };
//
// Bundles are pooled: one that has ended may already serve another effect. Whoever keeps one compares its `Serial`.
//
// In a template, on the root; one that stands in a scene loops where it is:
//   {"type": "QelFxBundle", "life0": 2, "velocity": 18, "parts": ["/bolt/Core", "/bolt/Trail"]}
#pragma once
#include "engine/scene/node.h"
#include "fx/fx_actor.h"
#include "kit/engine.h"

namespace engine {
class Template;
}
class QelFxPart;

enum class QelFxBundleState { Dead, Dying, Live };

class QelFxBundle : public Component {
 public:
  static constexpr int32_t MoveNone = -1;  // stays at its destination, which may move
  static constexpr int32_t MoveFixed = 0;  // flies straight on
  static constexpr int32_t MoveFlex = 1;   // flies after its target
  static constexpr int32_t MoveFlexRatio = 2;
  static constexpr int32_t MoveCurve = 3;  // is thrown
  static constexpr int32_t MoveSlow = 4;
  static constexpr int32_t MoveSanta = 5;
  static constexpr int32_t MoveDamage1 = 6;  // nine places side by side, from the viewer's left
  static constexpr int32_t MoveDamage5 = 10;
  static constexpr int32_t MoveDamage9 = 14;
  static constexpr float ArriveEpsilon = 0.3f;
  static constexpr float MaxFlightXZ = 35;

  // What an effect is started with. Joints: -1 is the feet, -1000 the centre, from 0 on the body's joints.
  struct Spawn {
    int32_t FxId = 0;
    int32_t Idx = 0;  // tells apart the effects of one id on one source
    int32_t MoveType = MoveFixed;
    Ref<Node> Source;
    int32_t SourceJoint = 0;
    Ref<Node> Target;
    int32_t TargetJoint = 0;
    std::optional<Vec3> WorldPos;  // where it starts
    std::optional<Vec3> DestPos;
    Ref<Node> Follow;
    Vec3 FollowOffset{0};  // in the space of what it follows
    bool SnapGround = false;
    bool InheritFollowRotation = false;  // along the ground
    bool FollowDir3D = false;
    bool Looping = false;
    float RotationY = 0;                         // radians
    std::optional<std::array<bool, 5>> Visible;  // by QelFxPartType; none shows all
    bool StickParent = false;                    // it becomes a child of what it follows
    bool PinLive = false;                        // while it loops, no other effect pushes it out
  };

  // ---- From the template
  float life0 = 0;     // seconds; 0: as long as its parts
  float velocity = 0;  // of a flight
  bool dependScale = false;
  bool isStatic = false;  // it stays where it began
  bool jointRotation = false;
  std::vector<Ref<QelFxPart>> parts;
  static void Fields(FieldList&);

  // ---- Of this run
  int32_t Serial = 0;
  QelFxBundleState State = QelFxBundleState::Dead;
  int32_t FxId = 0;
  int32_t Idx = 0;
  int32_t MoveType = MoveNone;
  Ref<Node> Source;
  Ref<Node> Target;
  Ref<Node> Follow;
  int32_t SourceJoint = 0;
  int32_t TargetJoint = 0;
  float Life = 0;
  Vec3 Pos{0};
  Vec3 Dir{0, 0, 1};
  Vec3 DestPos{0};
  bool Looping = false;
  bool StickParent = false;
  bool PinLive = false;
  bool Standalone = false;  // it stands in a scene
  float ScaleFx = 1;
  float ScaleFromGame = 1;
  float TargetScale = 1;
  float RotationAngleY = 0;
  std::optional<float> RotationAngle;
  std::optional<Vec3> ScaleOverride;
  std::function<void()> OnArrived;    // once, when a flight arrives
  const Template* PoolKey = nullptr;  // what the manager made it from

  bool IsAlive() const { return State != QelFxBundleState::Dead; }
  bool IsFlying() const { return MoveType >= MoveFixed && MoveType <= MoveSanta; }
  float Velocity() const;
  float FxScale() const;
  std::optional<Quat> TryJointRotation();

  void Trigger(const Spawn&);
  void TriggerStandalone();
  bool Tick(float dt);                  // false when it has ended
  void Stop(bool immediately = false);  // otherwise its parts fade out

  void Place(Vec3 pos);
  void SetRotate(float radians) { RotationAngle = radians; }
  void SetScale(Vec3 scale);
  void SeatHaloOnMesh();  // parts that float high above the lowest mesh come down to it
  void ReplayParticles();

  static float FlightSeconds(Vec3 from, Vec3 to, float speed = 20);
  float FlightSecondsTo(Vec3 dest) const { return FlightSeconds(Pos, dest, Velocity()); }
  static Vec3 Chest(Ref<Node> unit);

  void Started();

 private:
  void TakeOver(const Spawn&);
  Vec3 StartOf(const Spawn&);
  Vec3 DestinationOf(const Spawn&, Vec3 start);
  Vec3 DirectionOf(Vec3 way) const;
  bool SelfTargeted() const { return Source && Source == Target; }
  bool IsDamageSlot() const { return MoveType >= MoveDamage1 && MoveType <= MoveDamage9; }
  bool AnchorLost() const;
  bool HasEnded() const;
  void RestartParts();
  void Die();

  void Advance(float dt);
  void Move(float dt);
  Vec3 TrackedDestination();
  void StayAtDestination();
  void StepFlight(float dt, bool homing);
  void StepArc(float dt);
  void TakeDamageSlot();
  void Arrive();
  void SnapToGround();

  QelFxActor _source;
  QelFxActor _target;
  Vec3 _followOffset{0};
  bool _bound = false;
  bool _region = false;  // it belongs to a place, not to a unit
  bool _hadFollow = false;
  bool _hadTarget = false;
  bool _snapGround = false;
  bool _inheritFollowRotation = false;
  bool _followDir3D = false;
  Vec3 _ground{NAN};  // the point that was probed last
  Vec3 _origin{0};    // of a flight
  float _curveTime = 0;
  Vec3 _curvePrev{0};
};
