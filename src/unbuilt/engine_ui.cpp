// Stands in for src/engine/ui until it is built.
#include "engine/ui/ui.h"
#include "kit/unbuilt.h"

namespace engine {

void ui::UpdateNow() { Unbuilt("ui::UpdateNow"); }

}  // namespace engine
