// Builds a second, flat HUD for the phone. Its elements carry the ids of the classic layouts, so that the same screens
// can bind them. Only the preview (mobile_game_play_preview.h) would show it.
//
//   Node& canvas = QelMobileGamePlayFactory::Build();
//   bar.Bind(QelUifBuilder::CollectFromHierarchy(canvas));
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace QelMobileGamePlayFactory {

inline constexpr std::string_view CanvasName = "MobileGamePlayCanvas", ResourcePath = "UI/Mobile/MobileGamePlayCanvas";

Node& Build();                    // the whole canvas
Node& BuildFlatChat(Node& host);  // the panel, on a canvas of its own

// These complete an authored canvas.
void Polish(Node& canvas);
void EnsureInventories(Node& canvas);  // one for both nations takes the place of theirs
void EnsureSkills(Node& canvas);

void SetGroupActive(Node& canvas, std::string_view id, bool active);  // the first with exactly this id

}  // namespace QelMobileGamePlayFactory
