// Stands in for src/ui/screens/status/character_sheet_screen.h until it is built.
#include "ui/screens/status/character_sheet_screen.h"

#include "kit/unbuilt.h"

void QelCharacterSheetScreen::Refresh() { Unbuilt("QelCharacterSheetScreen::Refresh"); }
