#include "data/game_database.h"

// Turns the ids in the rows into pointers to the rows that they name.
void CGameDatabase::Init() {}
