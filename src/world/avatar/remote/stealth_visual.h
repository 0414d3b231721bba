// QelStealthVisual: shows an invisible player as a ghost, or not at all.
//
//   body.Need<QelStealthVisual>().SetLook(QelStealthVisual::LocalCanDetect() ? QelStealthLook::Ghost
//                                                                            : QelStealthLook::Hidden);
#pragma once
#include "engine/scene/component.h"
#include "kit/engine.h"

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

 private:
  QelStealthLook _look = QelStealthLook::None;
};
