// Stands in for src/ui/screens/skills/hotkey_hud.h until it is built.
#include "ui/screens/skills/hotkey_hud.h"

#include "kit/unbuilt.h"

// Each method forwards its name to Unbuilt and ignores the profile it is given. SkillCluster
// offers an empty Ref, so test it before use.
Ref<UiRect> QelHotkeyHud::SkillCluster() const { return Unbuilt("QelHotkeyHud::SkillCluster", Ref<UiRect>()); }
void QelHotkeyHud::ApplyServerProfile(const QelHotkeyProfileStore&) { Unbuilt("QelHotkeyHud::ApplyServerProfile"); }
void QelHotkeyHud::ApplyControlsScale() { Unbuilt("QelHotkeyHud::ApplyControlsScale"); }
// std::nullopt means there is no profile at all, which differs from an optional that holds an
// empty vector.
std::optional<std::vector<uint32_t>> QelHotkeyHud::ExportProfile() const {
  return Unbuilt("QelHotkeyHud::ExportProfile", std::nullopt);
}
