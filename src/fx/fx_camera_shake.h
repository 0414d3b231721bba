// QelFxCameraShake: some effects shake the camera like an earthquake. The camera is displaced only while a frame is
// drawn, so whatever steers it never notices.
//
//   QelFxCameraShake::CheckEarthFx(fxId, casterIsMe, targetIsMe);
#pragma once

namespace QelFxCameraShake {

inline bool Enabled = true;

// One time in five, starts the shake that the effect's row asks for.
void CheckEarthFx(int32_t fxId, bool sourceIsMe, bool targetFx);
void Start(int32_t type, float delay);

}  // namespace QelFxCameraShake
