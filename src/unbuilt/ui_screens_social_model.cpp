// Stands in for src/ui/screens/social/model until it is built.
#include "kit/unbuilt.h"
#include "ui/screens/social/model/king_title_registry.h"

void QelKingTitleRegistry::SetLiveCandidates(std::span<const std::string>) { Unbuilt("QelKingTitleRegistry::SetLiveCandidates"); }
void QelKingTitleRegistry::SetFromLogin(const std::string&, const std::string&) { Unbuilt("QelKingTitleRegistry::SetFromLogin"); }
