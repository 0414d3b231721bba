// What the game asks of the screens above it. Each function is declared here and defined by the screen that owns it.
#pragma once

// The login screens.
void ShowDisconnect(bool canReconnect);
void HideDisconnect();
void ReturnToCharacterSelect();  // from the game
