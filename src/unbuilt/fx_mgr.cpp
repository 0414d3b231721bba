// Stands in for src/fx/fx_mgr.h until it is built.
#include "fx/fx_mgr.h"

#include "kit/unbuilt.h"

// Every effect request ends in one Unbuilt call, and no bundle is created or tracked here. The
// first three methods are also defined in fx.cpp, so the two files cannot be linked together.
Ref<Node> QelFxMgr::FindActor(int16_t) { return Unbuilt("QelFxMgr::FindActor", Ref<Node>()); }
void QelFxMgr::Trigger(int, Node&, Node&) { Unbuilt("QelFxMgr::Trigger"); }
void QelFxMgr::HandleMagic(const QelMagicPacket&) { Unbuilt("QelFxMgr::HandleMagic"); }
// Both Trigger overloads pass the same name, so the text alone does not tell which one was called.
// This one offers a null pointer as its result, so callers need a null check before using the
// bundle.
QelFxBundle* QelFxMgr::Trigger(const QelFxBundle::Spawn&) { return Unbuilt("QelFxMgr::Trigger", nullptr); }
QelFxBundle* QelFxMgr::TriggerFile(std::string_view, const QelFxBundle::Spawn&) {
  return Unbuilt("QelFxMgr::TriggerFile", nullptr);
}
void QelFxMgr::Stop(int, Node*) { Unbuilt("QelFxMgr::Stop"); }
void QelFxMgr::TriggerHit(Node*, Node&) { Unbuilt("QelFxMgr::TriggerHit"); }
void QelFxMgr::TriggerWarp(Node&, uint8_t) { Unbuilt("QelFxMgr::TriggerWarp"); }
void QelFxMgr::ReplayStickParticles() { Unbuilt("QelFxMgr::ReplayStickParticles"); }
void QelFxMgr::TriggerLevelUp(Node&, uint8_t) { Unbuilt("QelFxMgr::TriggerLevelUp"); }
