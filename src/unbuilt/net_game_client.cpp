// Stands in for src/net/game_client until it is built.
#include "kit/unbuilt.h"
#include "net/game_client/game_client.h"

void QelGameClient::FlushKillLine() { Unbuilt("QelGameClient::FlushKillLine"); }
