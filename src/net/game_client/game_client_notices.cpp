#include "net/game_client/game_client.h"

QelGameClient::Routes QelGameClient::NoticeRoutes() { return {}; }
