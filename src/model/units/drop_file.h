// The drop tables that a content pack may bring along. Without them no monster has a list.
#pragma once

void EnsureDropFileLoaded();  // fills QelDropCatalog::Current(), once in a run
