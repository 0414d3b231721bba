// Stands in for src/app until it is built.
#include "kit/unbuilt.h"
#include "net/session/net_session.h"

void SetGameRoutes(QelNetSession&) { Unbuilt("SetGameRoutes"); }
