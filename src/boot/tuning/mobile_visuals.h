#pragma once

// The light and the air of the world, as far as the device and the settings allow.
namespace QelMobileVisuals {
void ApplyFog();
}
