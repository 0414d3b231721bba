// QelStealthVisual: shows an invisible player as a ghost, or not at all.
//
//   body.Need<QelStealthVisual>().SetLook(QelStealthVisual::LocalCanDetect() ? QelStealthLook::Ghost
//                                                                            : QelStealthLook::Hidden);
#pragma once
#include "engine/scene/component.h"
#include "kit/engine.h"

namespace engine {
class Renderer;
}

enum class QelStealthLook { None, Ghost, Hidden };

class QelStealthVisual : public Component {
 public:
  void SetLook(QelStealthLook);
  QelStealthLook Look() const { return _look; }

  static bool LocalCanDetect();
  static bool LocalIsInvisible();
  static void SetLocalWireInvis(uint8_t type);  // as the server reports it; 0 is visible
  static void SyncLocal();
  static void RefreshAllRemotes();

  void LateUpdate();
  void Destroyed();

 private:
  void ApplyNameplateAndTargeting();
  bool StillInForce() const;

  QelStealthLook _look = QelStealthLook::None;
  std::vector<Ref<Renderer>> _renderers;  // those that the look was last laid on
};
