// Stands in for src/fx/fx_mgr.h until it is built.
#include "fx/fx_mgr.h"

#include "kit/unbuilt.h"

Ref<Node> QelFxMgr::FindActor(int16_t) { return Unbuilt("QelFxMgr::FindActor", Ref<Node>()); }
void QelFxMgr::Trigger(int, Node&, Node&) { Unbuilt("QelFxMgr::Trigger"); }
void QelFxMgr::HandleMagic(const QelMagicPacket&) { Unbuilt("QelFxMgr::HandleMagic"); }
