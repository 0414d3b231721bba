// Stands in for src/ui/screens/login/character_create_screen.h until it is built.
#include "kit/unbuilt.h"
#include "ui/core/notify.h"
#include "ui/screens/login/auth_flow.h"

void QelAuthFlow::OpenCharacterCreate(int, int) {
  Unbuilt("QelAuthFlow::OpenCharacterCreate");
  QelNotify::Info("New characters can't be made yet. That comes with a later version.");
}

// Silent, since nothing can have opened it.
void QelAuthFlow::HideCharacterCreate() {}
