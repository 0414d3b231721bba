// Stands in for src/fx until it is built.
#include "fx/audio_mgr.h"
#include "fx/fx_mgr.h"
#include "kit/engine.h"
#include "kit/unbuilt.h"

// Calls on the audio and effect managers go straight to Unbuilt with the method's name, and with a
// fallback value where the caller expects a result. No position, node or packet is used.
bool QelAudioMgr::PlayOnce(int32_t, std::optional<Vec3>, bool, float) { return Unbuilt("QelAudioMgr::PlayOnce", false); }
void QelAudioMgr::PlayLoginBgm() { Unbuilt("QelAudioMgr::PlayLoginBgm"); }
void QelAudioMgr::EnsureSceneListener() { Unbuilt("QelAudioMgr::EnsureSceneListener"); }

// FindActor, Trigger and HandleMagic are also defined in fx_mgr.cpp, so a program can link this
// file or that one, not both.
Ref<Node> QelFxMgr::FindActor(int16_t) { return Unbuilt("QelFxMgr::FindActor", Ref<Node>()); }
void QelFxMgr::Trigger(int, Node&, Node&) { Unbuilt("QelFxMgr::Trigger"); }
void QelFxMgr::HandleMagic(const QelMagicPacket&) { Unbuilt("QelFxMgr::HandleMagic"); }
