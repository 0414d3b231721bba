// Stands in for src/ui/screens/skills until it is built.
#include "kit/unbuilt.h"
#include "ui/screens/skills/hotkey_hud.h"

void QelHotkeyHud::ApplyServerProfile(const QelHotkeyProfileStore&) { Unbuilt("QelHotkeyHud::ApplyServerProfile"); }
