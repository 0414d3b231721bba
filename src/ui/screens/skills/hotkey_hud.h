#pragma once
#include "engine/scene/node.h"
#include "engine/ui/rect.h"
#include "kit/engine.h"
#include "kit/singleton.h"

class QelHotkeyProfileStore;

// The hotkey bar.
class QelHotkeyHud : public Component, public Singleton<QelHotkeyHud> {
 public:
  void ApplyServerProfile(const QelHotkeyProfileStore& store);
  Ref<UiRect> SkillCluster() const;  // the fan of skill buttons
};
