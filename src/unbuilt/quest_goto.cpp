// Stands in for src/world/quest_goto.h until it is built.
#include "world/quest_goto.h"

#include "kit/unbuilt.h"

void QelQuestGoto::Cancel() { Unbuilt("QelQuestGoto::Cancel"); }
