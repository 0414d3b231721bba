// Stands in for src/ui/screens/status/sag_ust_yeni_hud.h until it is built.
#include "ui/screens/status/sag_ust_yeni_hud.h"

#include "kit/unbuilt.h"

void QelSagUstYeniHud::Refresh() { Unbuilt("QelSagUstYeniHud::Refresh"); }
