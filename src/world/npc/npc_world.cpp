/*
 * Keeps the NPCs in the scene in step with the server's messages. A record refreshes a unit that
 * is already there, replaces a waiting record, takes over an offline NPC nearby or joins the
 * queue, from which Update builds a few bodies a frame. CommitNpc ties a body to a server id;
 * Remove breaks that tie and leaves the body to LetGo, which destroys it or hands it back. Region
 * lists drop units that are no longer named and ask for ids that have none. Units, queue and
 * targetables are all matched by server id, so a change to one often has to reach the others.
 */
#include "world/npc/npc_world.h"

#include "boot/mobile_perf.h"
#include "engine/base/log.h"
#include "kit/guarded.h"
#include "kit/pick.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "model/zones/zone_catalog.h"
#include "net/records/loot_records.h"
#include "world/nameplates/nameplate.h"
#include "world/npc/map_shape_visual.h"
#include "world/npc/npc_catalog.h"
#include "world/npc/npc_special.h"
#include "world/npc/npc_symbol_fx.h"
#include "world/npc/npc_unit.h"
#include "world/npc/npc_visual.h"
#include "world/npc/npc_wander.h"
#include "world/units/character_ground_snap.h"
#include "world/units/ground_probe.h"
#include "world/units/loot_chest.h"
#include "world/world_bootstrap.h"

namespace {

constexpr float kTakeOverDistance = 3.5f;

Vec3 PositionOf(const auto& record) { return {record.X, record.Y, record.Z}; }

template <class... T>
void DestroyComponents(Node& node) {
  const auto destroy = [](const auto& component) {
    if (component) Destroy(*component);
  };
  (destroy(node.Get<T>()), ...);
}

// Compares ids, not objects, so it still works after the unit has left the map of units, as in
// DespawnCorpse.
void ClearTargetIf(int16_t serverId) {
  if (QelTargetable::Current && QelTargetable::Current->ServerId == serverId) QelTargetable::Clear();
}

// Two objects never answer to one server id.
void PurgeStaleSid(int16_t serverId, const Node& keep) {
  // Matches are gathered first and changed afterwards, so that destroying components can't disturb
  // the walk over the live list. Id 0 matches nothing, since it marks a targetable that has no
  // server id.
  std::vector<Ref<QelTargetable>> stale;
  for (QelTargetable* other : QelTargetable::Live())
    if (serverId != 0 && other->ServerId == serverId && !other->IsPlayer && &other->node() != &keep)
      stale.push_back(other);
  for (const auto& other : stale) {
    // The node stays in the scene. It loses its unit, and its targetable is emptied so that it no
    // longer answers to the id.
    other->ServerId = 0;
    other->Hp = 0;
    other->HpMax = 0;
    other->IsDead = false;
    other->BundleId = 0;
    DestroyComponents<QelNpcUnit>(other->node());
    if (QelTargetable::Current == other) QelTargetable::Clear();
  }
}

void SyncTargetable(QelNpcUnit& unit, const QelNpcInfoPacket& record) {
  QelTargetable& selectable = unit.EnsureTargetable();
  selectable.ServerId = unit.ServerId;
  selectable.ProtoId = unit.ProtoId;
  selectable.ManualSelect = record.ManualSelect != 0;
  selectable.NpcType = unit.NpcType;
  selectable.Level = unit.Level;
  selectable.IsDead = unit.IsDead;
  selectable.BundleId = unit.BundleId;
  // A nation of 0 leaves the one already set. Callers that want 0 to count write it to the
  // targetable themselves.
  if (record.Nation != 0) selectable.Nation = record.Nation;
  // A unit without hit points doesn't wipe known ones: if the targetable holds an HpMax of 500,
  // both values stay. Only a targetable that has none yet gets its Hp set to 0 here.
  if (unit.HpMax > 0 || selectable.HpMax < 1) {
    selectable.Hp = unit.HpMax > 0 ? unit.Hp : 0;
    selectable.HpMax = unit.HpMax;
  }
  selectable.DisplayName = QelNpcWorld::ResolveDisplayName(unit.ProtoId, unit.PictureId, unit.IsHostile());
  NpcVisual::ShowName(selectable);
  QelNpcSymbolFx::Attach(unit);
}

// Looks for an NPC of the same prototype that has no server id yet, so that the record can take it
// over and no double appears beside it. Targets and monster stone zones are left out.
QelTargetable* FindOfflineMatch(const QelNpcInfoPacket& record) {
  if (record.IsTarget || QelZoneCatalog::IsMonsterStoneZone(QelPlayerState::Current().Zone)) return nullptr;
  const auto placeOf = [&](const QelTargetable* npc) {
    const bool fits = npc->ServerId < 1 && !npc->IsPlayer && npc->ProtoId == record.ProtoId && npc->ProtoId != 0;
    return fits ? std::optional(npc->node().WorldPos()) : std::nullopt;
  };
  // Held in a local because Nearest returns a pointer into it. Only the nearest candidate is
  // measured: at 3.4 away it is taken over, at exactly 3.5 it is not.
  const auto live = QelTargetable::Live();
  const auto* nearest = Nearest(live, PositionOf(record), {.flat = true}, placeOf);
  const bool near = nearest && FlatDistance((*nearest)->node().WorldPos(), PositionOf(record)) < kTakeOverDistance;
  return near ? *nearest : nullptr;
}

Ref<Node> TryAnvil(const NpcVisual::Placement& at) {
  const auto* world = QelWorldBootstrap::Instance();
  const std::string mapId = world && !world->CurrentMapId().empty() ? world->CurrentMapId() : "rezaded";
  return QelMapShapeVisual::TrySpawn(QelMapShapeVisual::AnvilShape, mapId, at.position, at.rotation, at.parent);
}

// Each attempt runs only if those before it gave nothing, so the warning means that a capsule is
// standing in the world for this prototype.
Node& MakeBody(const QelNpcInfoPacket& record, std::string_view name, const NpcVisual::Placement& at) {
  Ref<Node> body;
  if (QelNpcSpecial::IsAnvilProto(record.ProtoId, record.NpcType, name)) body = TryAnvil(at);
  if (!body) body = NpcVisual::TryLook(QelNpcCatalog::TryGetLookId(record.ProtoId, record.PictureId), at);
  if (!body) body = NpcVisual::TryAvatar(QelNpcCatalog::TryGetAvatarChrId(record.ProtoId), at);
  if (body) return *body;
  LogWarning("[Npc] No Nodes/chr/npc look for proto={} picture={}", record.ProtoId, record.PictureId);
  return NpcVisual::Capsule(at);
}

}  // namespace

void QelNpcWorld::Created() {
  // The instance is asked for at each call, not captured, so the hook gives null when there is no
  // world.
  QelTargetable::findNpc = [](int16_t serverId) { return Instance() ? Instance()->FindTargetable(serverId) : nullptr; };
}

std::vector<Ref<QelNpcUnit>> QelNpcWorld::Units() const {
  std::vector<Ref<QelNpcUnit>> units;
  units.reserve(_bySid.size());
  for (const auto& [serverId, unit] : _bySid)
    if (unit) units.push_back(unit);
  return units;
}

// A null entry looks the same to callers as a missing one. KeepOnly clears the null ones out.
QelNpcUnit* QelNpcWorld::TryGet(int16_t serverId) const {
  const auto found = _bySid.find(serverId);
  return found == _bySid.end() ? nullptr : found->second.get();
}

QelTargetable* QelNpcWorld::FindTargetable(int16_t serverId) const {
  const QelNpcUnit* unit = TryGet(serverId);
  return unit ? unit->Targetable() : nullptr;
}

std::string QelNpcWorld::ResolveDisplayName(int32_t protoId, int32_t pictureId, bool isMonster,
                                            std::string_view current) {
  // Names that start like the fallback built below don't count as names, and neither does a
  // current name in angle brackets. Prototype 1200 without a usable name becomes "Mob_1200" if it
  // is a monster, else "Npc_1200".
  const auto usable = [](std::string_view name) {
    return !name.empty() && !BeginsFold(name, "Mob_") && !BeginsFold(name, "Npc_");
  };
  if (std::string name = QelNpcCatalog::TryGetNpcName(protoId, pictureId); usable(name)) return name;
  if (usable(current) && !(current.starts_with('<') && current.ends_with('>'))) return std::string(current);
  return fmt::format("{}_{}", isMonster ? "Mob" : "Npc", protoId);
}

void QelNpcWorld::Update() {
  // Building bodies is spread over frames: with 3 a frame, 10 waiting records take 4 frames. A
  // record whose id already has a unit is dropped but still uses up its turn.
  for (int turn = 0; turn < SpawnsPerFrame && !_spawnQueue.empty(); ++turn) {
    const QelNpcInfoPacket record = std::move(_spawnQueue.front());
    _spawnQueue.pop_front();
    if (!TryGet(record.ServerId)) CommitNpc(record, SpawnVisual(record));
  }
}

void QelNpcWorld::LateUpdate() {
  if (_lodPass.Due(Clock::Real())) QelMobilePerf::TickWorldLod();
}

void QelNpcWorld::ResnapAll() {
  for (const auto& unit : Units())
    QelCharacterGroundSnap::AlignPivotToGround(unit->node(), unit->node().WorldPos().y, 2.8f);
}

// ---- Coming

void QelNpcWorld::HandleNpcInOut(QelByteBuffer& body) {
  constexpr uint8_t kIn = 1, kOut = 2, kRespawn = 3, kWarp = 4;
  // An empty body gives an empty kind, which matches none of the constants. Entering, respawning
  // and warping all go to Upsert, which finds out for itself whether the NPC is known.
  const auto kind = body.Opt<uint8_t>();
  if (kind == kOut && body.Has(sizeof(int16_t))) return Remove(body.Get<int16_t>());
  if (kind == kIn || kind == kRespawn || kind == kWarp)
    Guarded(fmt::format("[NpcWorld] NpcIn parse failed type={}", kind), [&] { Upsert(body.Get<QelNpcInfoPacket>()); });
}

void QelNpcWorld::HandleNpcReqInBatch(QelByteBuffer& body) {
  if (!body.Has(sizeof(uint32_t))) return;
  Guarded("[NpcWorld] NpcReqIn batch parse failed", [&] {
    const uint32_t count = _region.ReadBatch<QelNpcInfoPacket>(body, [&](const auto& record) { Upsert(record); });
    LogInfo("[NpcWorld] NpcReqIn batch count={} live={} remain={}", count, _bySid.size(), body.Remaining());
  });
}

// The pointer leads into the queue and is good only until the queue next changes, so callers write
// through it at once.
QelNpcInfoPacket* QelNpcWorld::Queued(int16_t serverId) {
  const auto found = std::ranges::find(_spawnQueue, serverId, &QelNpcInfoPacket::ServerId);
  return found == _spawnQueue.end() ? nullptr : &*found;
}

// Units and queue are searched before an offline NPC is considered, so an id that already has a
// unit or a waiting record is never queued a second time.
void QelNpcWorld::Upsert(const QelNpcInfoPacket& record) {
  if (QelNpcUnit* unit = TryGet(record.ServerId)) {
    PurgeStaleSid(record.ServerId, unit->node());
    // The unit may be a corpse that KeepOnly left standing and asked for again, so it is brought
    // back to life before the record is applied.
    unit->Revive();
    unit->UpdateFromServer(record);
    unit->MoveTo(PositionOf(record), 0);
    SyncTargetable(*unit, record);
  } else if (QelNpcInfoPacket* queued = Queued(record.ServerId)) {
    *queued = record;
  } else if (QelTargetable* offline = FindOfflineMatch(record)) {
    // Written even when it is 0, which SyncTargetable would skip, so that the offline nation
    // doesn't outlive the takeover.
    offline->Nation = record.Nation;
    // From here on the server moves this NPC. Strolling would pull the same node elsewhere.
    if (const auto wander = offline->node().Get<QelNpcWander>()) wander->SetEnabled(false);
    CommitNpc(record, offline->node());
  } else {
    _spawnQueue.push_back(record);
  }
}

Node& QelNpcWorld::SpawnVisual(const QelNpcInfoPacket& record) {
  const float height = QelGroundProbe::TryGetWalkHeight(record.X, record.Z, record.Y).value_or(record.Y);
  const std::string name = ResolveDisplayName(record.ProtoId, record.PictureId, record.IsTarget);
  Node& body = MakeBody(record, name, {{record.X, height, record.Z}, Yaw(record.Direction), &node()});
  // A piece of the map keeps its own name, scale and children; only other bodies are changed here.
  if (!QelMapShapeVisual::IsBoundMapShape(body)) {
    // The scale is a percentage: 150 gives 1.5. Values up to 5, and those that turn negative in
    // the cast, leave the body's scale alone.
    if (const auto percent = int16_t(record.ScaleId); percent > 5) body.SetScale(Vec3(percent / 100.f));
    body.SetName(fmt::format("{}_sid{}", name, record.ServerId));
    QelNpcTableWeapons::HideWeaponVisuals(body);
  }
  QelNpcAnimEventSink::Ensure(body);
  NpcVisual::EnsureTargetCollider(body);
  body.Need<QelTargetable>().Nation = record.Nation;
  return body;
}

void QelNpcWorld::CommitNpc(const QelNpcInfoPacket& record, Node& body) {
  auto& unit = body.Need<QelNpcUnit>();
  // A piece of the map that stood for another id until now stands for this one alone.
  if (TryGet(unit.ServerId) == &unit) _bySid.erase(unit.ServerId);
  // Bind comes after the old entry is erased, because the unit's previous id is needed to find
  // that entry.
  unit.Bind(record);
  unit.MoveTo(PositionOf(record), 0);
  SyncTargetable(unit, record);
  // The body's own targetable carries the id by now, so the body is passed along to be spared.
  PurgeStaleSid(record.ServerId, body);
  _bySid[record.ServerId] = unit;
  if (QelMobilePerf::VerboseLog)
    LogInfo("[NpcWorld] IN sid={} proto={} pid={} lv={} isTarget={} manual={} pos=({:.1f},{:.1f})", record.ServerId,
            record.ProtoId, record.PictureId, record.Level, record.IsTarget, record.ManualSelect, record.X, record.Z);
}

// ---- Staying

void QelNpcWorld::HandleNpcRegion(QelByteBuffer& body) {
  if (auto listed = _region.Read(body)) KeepOnly(std::move(*listed));
}

// Matched ids are struck off the list, and what is left is asked for: with living units 1, 2 and 3
// and a list of 2, 3 and 4, unit 1 is removed and 4 is requested. Removal waits until after the
// loop because Remove erases from the map being walked.
void QelNpcWorld::KeepOnly(RegionSync::Ids listed) {
  if (listed.empty()) return Clear();
  std::vector<int16_t> gone;
  for (const auto& [serverId, unit] : _bySid) {
    if (unit && unit->IsDead) continue;  // a corpse stays, and is asked for again when its id is listed
    if (!unit || !listed.erase(serverId)) gone.push_back(serverId);
  }
  for (int16_t serverId : gone) Remove(serverId);
  _region.Ask(listed);
}

void QelNpcWorld::HandleNpcMove(const QelNpcMovePacket& move) {
  if (QelNpcUnit* unit = TryGet(move.ServerId)) {
    unit->MoveTo(PositionOf(move), move.Speed);
    QelTargetable* selectable = unit->Targetable();
    if (!move.HasTargetFlag || !selectable || selectable->ServerIsTarget() == move.IsTarget) return;
    LogInfo("[Target] sid={} isTarget={} from=NpcMove", move.ServerId, move.IsTarget);
    selectable->SetServerIsTarget(move.IsTarget);
  } else if (QelNpcInfoPacket* queued = Queued(move.ServerId)) {
    // There is no body to move yet, so the waiting record is corrected and the NPC will appear at
    // its new place.
    queued->X = move.X;
    queued->Y = move.Y;
    queued->Z = move.Z;
    if (move.HasTargetFlag) queued->IsTarget = move.IsTarget;
  }
}

void QelNpcWorld::HandleDead(int16_t serverId) {
  ClearTargetIf(serverId);
  if (QelNpcUnit* unit = TryGet(serverId)) unit->MarkDead();
}

void QelNpcWorld::HandleItemDrop(const QelItemDropPacket& drop) {
  QelNpcUnit* unit = TryGet(drop.NpcServerId);
  if (!unit) return;
  // Kept on the unit as well as on the targetable, since SyncTargetable copies it from the unit
  // and would otherwise overwrite the targetable's value.
  unit->BundleId = drop.BundleId;
  unit->MarkDead();
  unit->EnsureTargetable().BundleId = drop.BundleId;
  QelLootChest::Spawn(unit->node(), drop.BundleId, drop.NpcServerId);
}

// ---- Leaving

void QelNpcWorld::Remove(int16_t serverId) {
  // A queued record has to go too, or Update would later build an NPC that has already left.
  std::erase_if(_spawnQueue, [&](const QelNpcInfoPacket& record) { return record.ServerId == serverId; });
  ClearTargetIf(serverId);
  QelNpcUnit* unit = TryGet(serverId);
  _bySid.erase(serverId);
  if (unit) LetGo(*unit);
}

// Only what the world has made is destroyed. The rest goes back to the map or the spawner, alive and opaque.
void QelNpcWorld::LetGo(QelNpcUnit& unit) {
  Node& body = unit.node();
  const bool ofMap = QelMapShapeVisual::IsBoundMapShape(body);
  // SpawnVisual passes this world's node as the parent, so that parent marks a body made here. A
  // body with another parent is kept.
  if (!ofMap && body.Parent() == &node()) return Destroy(body);
  unit.Revive();
  unit.SetIdle();
  // Without a server id the NPC fits FindOfflineMatch again and can be taken over another time.
  if (QelTargetable* selectable = unit.Targetable()) selectable->ServerId = 0;
  Destroy(unit);
  if (!ofMap) return;
  QelMapShapeVisual::EnsureRenderersEnabled(body);
  DestroyComponents<QelNameplate, QelNpcSymbolFxHost, QelTargetable>(body);
}

// Remove erases the entry it is given, so the loop starts from the first one each time and holds
// no iterator across the erase.
void QelNpcWorld::Clear() {
  _spawnQueue.clear();
  while (!_bySid.empty()) Remove(_bySid.begin()->first);
}

void QelNpcWorld::ClearAndAskAgain() {
  // The ids are copied before Clear empties both containers. KeepOnly then finds no units to match
  // and asks for every id.
  RegionSync::Ids known;
  for (const auto& [serverId, unit] : _bySid) known.insert(serverId);
  for (const QelNpcInfoPacket& record : _spawnQueue) known.insert(record.ServerId);
  Clear();
  KeepOnly(std::move(known));
}

void QelNpcWorld::DespawnCorpse(int16_t serverId, Node* corpse) {
  if (serverId != 0) _bySid.erase(serverId);
  ClearTargetIf(serverId);
  if (!corpse) return;
  // The selection may sit on a node inside the corpse, so its parents are searched as well. The
  // starting node is read once, which lets the walk go on after the selection is cleared.
  for (const Node* above = QelTargetable::Current ? &QelTargetable::Current->node() : nullptr; above;
       above = above->Parent())
    if (above == corpse) QelTargetable::Clear();
  // A piece of the map is handed back through LetGo. Any other corpse is destroyed, whoever its
  // parent is.
  const auto unit = corpse->Get<QelNpcUnit>();
  if (unit && QelMapShapeVisual::IsBoundMapShape(*corpse))
    LetGo(*unit);
  else
    Destroy(*corpse);
}
