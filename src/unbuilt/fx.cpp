// Stands in for src/fx until it is built.
#include "fx/audio_mgr.h"
#include "kit/engine.h"
#include "kit/unbuilt.h"

bool QelAudioMgr::PlayOnce(int32_t, std::optional<Vec3>, bool, float) { return Unbuilt("QelAudioMgr::PlayOnce", false); }
