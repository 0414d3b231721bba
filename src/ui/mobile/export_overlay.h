// Layouts that lie on canvases of their own beside the HUD's, so that they sort independently of it. `Ensure` mounts
// one unless it is there, and answers none when the packs don't have it.
//
//   if (auto panel = QelQelmExportControls::Ensure(hudCanvas)) CombatButtons::Wire(*panel);
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

// The stick.
namespace QelQelmExportMoveController {

inline constexpr int SortNormal = 220, SortBehindSheet = 80;

Ref<Node> Ensure(Node& canvas);
void SetSortUnderHud(bool underHud);
void SetSortOrder(int order);  // holds against the others until it is cleared
void ClearSortOrder();
void SetAboveGenie(bool above);

}  // namespace QelQelmExportMoveController

// The combat buttons and skill slots.
namespace QelQelmExportControls {

Ref<Node> Ensure(Node& canvas);

}  // namespace QelQelmExportControls
