/*
 * Shortens a bar's filling and its texture part by the same share, so the picture is cut, not
 * squeezed.
 */
#include "ui/core/uif/ui_progress.h"

#include "engine/scene/node.h"
#include "engine/ui/graphic.h"

void QelUiProgress::Setup(TexImage& filling, float width, const Rect& uv) {
  fill = filling;
  fullWidth = std::max(width, 1.f);
  fullUv = uv;
  SetAmount(1);
}

void QelUiProgress::SetAmount(float amount) {
  if (!fill) return;
  // Written this way, NaN becomes 0 too; 1.7 becomes 1.
  amount = amount > 0 ? std::min(amount, 1.f) : 0;
  fill->node().rect->SetLength(Axis::X, amount * fullWidth);
  fill->uv = {fullUv.pos, {amount * fullUv.size.x, fullUv.size.y}};
}

void QelUiProgress::Fields(FieldList& f) {
  f("fill", &QelUiProgress::fill)("fullWidth", &QelUiProgress::fullWidth)("fullUv", &QelUiProgress::fullUv);
}
