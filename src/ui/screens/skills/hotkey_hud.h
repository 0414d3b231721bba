#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"
#include "kit/singleton.h"

class QelHotkeyProfileStore;

// The hotkey bar.
class QelHotkeyHud : public Component, public Singleton<QelHotkeyHud> {
 public:
  void ApplyServerProfile(const QelHotkeyProfileStore& store);
};
