// The key of a preference that each character has for itself: KeyFor("QelHudLayout_") is "QelHudLayout_Brann".
#pragma once

std::string KeyFor(std::string_view prefix, std::string_view withoutName = "");  // the second, before a name is known
