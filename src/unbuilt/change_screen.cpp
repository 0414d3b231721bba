// Stands in for src/ui/screens/status/change_screen.h until it is built.
#include "ui/screens/status/change_screen.h"

#include "kit/unbuilt.h"

void QelChangeScreen::HandleGender(const QelGenderResult&) { Unbuilt("QelChangeScreen::HandleGender"); }
void QelChangeScreen::HandleStore(uint8_t, uint8_t) { Unbuilt("QelChangeScreen::HandleStore"); }
