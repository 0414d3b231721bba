// Stands in for src/ui/screens/login until it is built.
#include "kit/unbuilt.h"
#include "world/ports.h"

void ShowDisconnect(bool) { Unbuilt("ShowDisconnect"); }
void HideDisconnect() { Unbuilt("HideDisconnect"); }
void ReturnToCharacterSelect() { Unbuilt("ReturnToCharacterSelect"); }
