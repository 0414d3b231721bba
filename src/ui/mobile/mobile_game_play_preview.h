// Mounts the flat HUD beside the classic one, when the packs have it. Its groups stay hidden unless the preview is on.
//
//   if (auto flat = QelMobileGamePlayPreview::FindCanvas(hudCanvas)) AdoptFlatRoot(*flat);
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace QelUiSkin {
inline constexpr bool PreviewMobile = false;  // no setting turns it on
}

namespace QelMobileGamePlayPreview {

Ref<Node> FindCanvas(Node& hudCanvas);
Ref<Node> EnsurePanels(Node& hudCanvas);

// Both do nothing while the preview is off.
void TryEnable(Node& hudCanvas);
void SuppressClassic(Node& hudCanvas);

void Enable(Node& hudCanvas);  // the flat state bar and command bar take the place of the classic ones

}  // namespace QelMobileGamePlayPreview
