// The program above the screens, which their tests do without.
#include "net/session/net_session.h"

[[gnu::weak]] void SetGameRoutes(QelNetSession&) {}
