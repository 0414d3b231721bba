// Stands in for src/world/units/npc_world.h until it is built.
#include "world/units/npc_world.h"

#include "kit/unbuilt.h"
#include "world/units/npc_spawner.h"
#include "world/units/npc_unit.h"

// World messages, whether raw buffers or parsed packets, are passed to Unbuilt by name only, so no
// unit is ever added here. The queries agree with that: Units is empty and TryGet offers null. The
// file also defines members of QelNpcUnit and QelNpcSpawner.
void QelNpcWorld::HandleNpcInOut(QelByteBuffer&) { Unbuilt("QelNpcWorld::HandleNpcInOut"); }
void QelNpcWorld::HandleNpcReqInBatch(QelByteBuffer&) { Unbuilt("QelNpcWorld::HandleNpcReqInBatch"); }
// The buffer is a non-const reference but nothing is read from it, so it is in the same state on
// return.
void QelNpcWorld::HandleNpcRegion(QelByteBuffer&) { Unbuilt("QelNpcWorld::HandleNpcRegion"); }
void QelNpcWorld::HandleNpcMove(const QelNpcMovePacket&) { Unbuilt("QelNpcWorld::HandleNpcMove"); }
void QelNpcWorld::HandleItemDrop(const QelItemDropPacket&) { Unbuilt("QelNpcWorld::HandleItemDrop"); }
void QelNpcWorld::HandleDead(int16_t) { Unbuilt("QelNpcWorld::HandleDead"); }
void QelNpcWorld::Update() {}
void QelNpcWorld::LateUpdate() {}
// Returns an empty list without calling Unbuilt, so a loop over the units runs zero times.
std::vector<Ref<QelNpcUnit>> QelNpcWorld::Units() const { return {}; }
void QelNpcUnit::SetAnimNear(bool) { Unbuilt("QelNpcUnit::SetAnimNear"); }
// Answers false for every unit, again without calling Unbuilt.
bool QelNpcUnit::OnScreen() { return false; }
QelNpcUnit* QelNpcWorld::TryGet(int16_t) const { return Unbuilt("QelNpcWorld::TryGet", nullptr); }
void QelNpcWorld::ResnapAll() { Unbuilt("QelNpcWorld::ResnapAll"); }
void QelNpcWorld::Clear() { Unbuilt("QelNpcWorld::Clear"); }
// Need supplies the spawner on root; the string argument is ignored.
QelNpcSpawner& QelNpcSpawner::Attach(Node& root, std::string_view) { return root.Need<QelNpcSpawner>(); }
void QelNpcSpawner::Update() {}
