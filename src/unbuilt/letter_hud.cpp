// Stands in for src/ui/screens/chat/letter_hud.h until it is built.
#include "ui/screens/chat/letter_hud.h"

#include "kit/unbuilt.h"

void QelLetterHud::Accept(const QelLetterMessage&) { Unbuilt("QelLetterHud::Accept"); }
