// How full a bar is drawn, from 0 to 1: `check filled Progress_HP == 0.5 0.01`.
#include "engine/scene/node.h"
#include "engine/script/script.h"
#include "engine/ui/graphic.h"
#include "ui/core/uif/ui_progress.h"

namespace {

float FilledShare(const std::string& name) {
  for (const Node* bar : FindNodes(name)) {
    if (!bar->Active() || !bar->rect) continue;
    if (const auto progress = bar->Get<QelUiProgress>(); progress && progress->fill)
      return progress->fill->node().rect->Local().size.x / progress->fullWidth;
    if (const auto image = bar->Get<Image>(); image && image->kind == Image::Kind::Filled) return image->fill;
    return bar->rect->AnchorMax().x;  // a slider's filling
  }
  throw ScriptError("no such bar is shown");
}

const ScriptValue kFilled("filled", FilledShare);

}  // namespace
