// Stands in for src/fx/genie_fx.h until it is built.
#include "fx/genie_fx.h"

#include "kit/unbuilt.h"

void QelGenieFx::Show(Node&) { Unbuilt("QelGenieFx::Show"); }
void QelGenieFx::Hide(Node&) { Unbuilt("QelGenieFx::Hide"); }
