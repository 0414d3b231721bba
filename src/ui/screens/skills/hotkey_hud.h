#pragma once
#include "engine/scene/node.h"
#include "engine/ui/rect.h"
#include "kit/engine.h"
#include "kit/singleton.h"

class QelHotkeyProfileStore;

// The hotkey bar.
class QelHotkeyHud : public Component, public Singleton<QelHotkeyHud> {
 public:
  std::optional<std::vector<uint32_t>> ExportProfile() const;  // what it holds now, for the server
  void ApplyControlsScale();
  void ApplyServerProfile(const QelHotkeyProfileStore& store);
  Ref<UiRect> SkillCluster() const;  // the fan of skill buttons
};
