// Stands in for src/world/avatar/remote/stealth_visual.h until it is built.
#include "world/avatar/remote/stealth_visual.h"

#include "kit/unbuilt.h"

void QelStealthVisual::SyncLocal() { Unbuilt("QelStealthVisual::SyncLocal"); }
void QelStealthVisual::RefreshAllRemotes() { Unbuilt("QelStealthVisual::RefreshAllRemotes"); }
