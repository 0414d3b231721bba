// Stands in for src/ui/screens/status/dead_hud.h until it is built.
#include "kit/unbuilt.h"
#include "world/ports.h"

void ShowDeathBox() { Unbuilt("ShowDeathBox"); }
void HideDeathBox() { Unbuilt("HideDeathBox"); }
bool IsDeathBoxHidden() { return Unbuilt("IsDeathBoxHidden", false); }
