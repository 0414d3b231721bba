// Stands in for src/ui/screens/skills/hotkey_hud.h until it is built.
#include "ui/screens/skills/hotkey_hud.h"

#include "kit/unbuilt.h"

void QelHotkeyHud::ApplyServerProfile(const QelHotkeyProfileStore&) { Unbuilt("QelHotkeyHud::ApplyServerProfile"); }
