// Stands in for src/ui/core until it is built.
#include "kit/unbuilt.h"
#include "ui/core/loading_overlay.h"

void QelLoadingOverlay::Show(std::string_view, float) { Unbuilt("QelLoadingOverlay::Show"); }
void QelLoadingOverlay::Hide() { Unbuilt("QelLoadingOverlay::Hide"); }
