// The overlay that is shown while one of the player's own stalls is open. Its one button closes that stall.
#pragma once

namespace QelPazarBlockHud {
void Show();
void Hide();
}  // namespace QelPazarBlockHud
