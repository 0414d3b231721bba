// QelFxWeaponGlow: looping effects, fitted to the invisible plane that a weapon model carries. They run while their
// object is active.
//
//   QelFxWeaponGlow::Attach(plane, mainId, tailId);
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

class QelFxBundle;

class QelFxWeaponGlow : public Component {
 public:
  static Node* FindPlane(Node& model);                                           // none in a model without one
  static QelFxWeaponGlow* Attach(Node& fxNode, int32_t mainId, int32_t tailId);  // on a new child; none without an id

  // A plane without a mesh takes its size from `boundsRoot`. With a boost above 1 the effect is larger than the plane.
  static QelFxBundle* AttachLoopToPlane(Node& plane, std::string_view stem, Node* boundsRoot, float fitBoost);

  void ReleaseFx();

  void Enabled();
  void Disabled() { ReleaseFx(); }

 private:
  struct Loop {
    int32_t fxId = 0;
    Ref<QelFxBundle> bundle;
    int32_t serial = 0;  // tells whether the bundle is still ours
    void Start(Node& plane);
    void Stop();
  };
  Loop _main;
  Loop _tail;
};

// Keeps its object at one size in relation to an avatar, however its parents are scaled.
class QelWeaponGlowAnchor : public Component {
 public:
  Ref<Node> Avatar;
  Vec3 DesiredLocal{1};
  static void Fields(FieldList&);

  void LateUpdate();
};
