/*
 * Fills a map with NPCs from its spawns file and keeps their display in step with the camera.
 * SpawnAll queues the entries, or none during a game on a server, and Update then works in two
 * beats: Drain builds a few near entries in each frame, and a slower pass shows, hides or stills
 * what has been built. _queue and _born run in parallel, so an entry is tried once at most. An NPC
 * that the server has taken over is shown once more and then left alone by the distance pass.
 */
#include "world/npc/npc_spawner.h"

#include "boot/mobile_perf.h"
#include "boot/pack.h"
#include "boot/settings.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/render/animation.h"
#include "engine/render/camera.h"
#include "model/units/targetable.h"
#include "model/zones/zone_catalog.h"
#include "net/session/net_session.h"
#include "world/nameplates/nameplate.h"
#include "world/npc/npc_catalog.h"
#include "world/npc/npc_symbol_fx.h"
#include "world/npc/npc_unit.h"
#include "world/npc/npc_visual.h"
#include "world/npc/npc_wander.h"
#include "world/units/unit_bounds.h"

namespace {

struct SpawnFile {
  int32_t zoneId = 0;  // whose they are; 0: any zone's
  std::vector<QelNpcSpawner::SpawnEntry> spawns;
  static void Fields(FieldList& f) { f("zoneId", &SpawnFile::zoneId)("spawns", &SpawnFile::spawns); }
};

// Height counts here, unlike in the spawn check of Drain, which measures along the ground.
bool IsNear(const Node& npc, Vec3 camera) { return glm::distance(npc.WorldPos(), camera) <= QelMobilePerf::AnimCull(); }

void MakeSelectable(Node& npc, const QelNpcSpawner::SpawnEntry& entry, const std::string& idText) {
  auto& selectable = npc.Need<QelTargetable>();
  selectable.ProtoId = entry.npcId;
  selectable.DisplayName = entry.name.empty() ? idText : entry.name;
  selectable.SetServerIsTarget(entry.isMonster);
  NpcVisual::ShowName(selectable);
  if (!entry.isMonster) QelNpcSymbolFx::AttachFriendly(npc);
}

}  // namespace

void QelNpcSpawner::SpawnEntry::Fields(FieldList& f) {
  using E = SpawnEntry;
  f("npcId", &E::npcId)("sPid", &E::sPid)("name", &E::name)("chrId", &E::chrId)("isMonster", &E::isMonster);
  f("actType", &E::actType)("x", &E::x)("y", &E::y)("z", &E::z)("yaw", &E::yaw)("scale", &E::scale);
  f("instance", &E::instance);
}

QelNpcSpawner& QelNpcSpawner::Attach(Node& mapRoot, std::string_view mapId) {
  auto& spawner = Node::Create(fmt::format("NpcSpawns_{}", mapId), &mapRoot).Add<QelNpcSpawner>();
  spawner.SpawnAll(mapId);
  return spawner;
}

std::vector<QelNpcSpawner::SpawnEntry> QelNpcSpawner::ReadSpawns(std::string_view mapId, int zoneId) {
  const auto file = QelPack::Load<TextAsset>(fmt::format("Maps/{}/spawns", QelZoneCatalog::ResourceMapId(mapId)));
  if (!file) return {};
  try {
    auto [owner, spawns] = Json::Read<SpawnFile>(file->text).value_or(SpawnFile());
    if (spawns.empty()) LogWarning("[Npc] Empty spawns for '{}'", mapId);
    // Entries are dropped only if both zones are known and differ: asking for zone 5 in a file of
    // zone 7 gives none, while a 0 on either side accepts the file.
    if (zoneId != 0 && owner != 0 && owner != zoneId) spawns.clear();
    return spawns;
  } catch (const JsonError& error) {
    LogWarning("[Npc] Unreadable spawns for '{}': {}", mapId, error.what());
    return {};
  }
}

void QelNpcSpawner::SpawnAll(std::string_view mapId) {
  const auto* session = QelNetSession::Instance();
  // Queue is called even with nothing to spawn, because it also removes the NPCs of an earlier
  // map.
  Queue(session && session->Game() ? std::vector<SpawnEntry>() : ReadSpawns(mapId), mapId);
}

// Clear must come before the new entries are stored, since it empties the queue too. The fresh
// tally lets the summary be logged once for the new queue.
void QelNpcSpawner::Queue(std::vector<SpawnEntry> entries, std::string_view mapId) {
  Clear();
  _queue = std::move(entries);
  _born.assign(_queue.size(), false);
  _queueMap = mapId;
  _tally = {};
}

void QelNpcSpawner::Clear() {
  // The list is emptied before the nodes are destroyed, so code that runs during the destruction
  // finds no half-dead entries. NPCs that were destroyed elsewhere have an empty reference.
  for (const Spawned& spawned : std::exchange(_spawned, {}))
    if (spawned.npc) Destroy(*spawned.npc);
  _queue.clear();
  _born.clear();
  _scan = 0;
}

void QelNpcSpawner::Update() {
  const auto camera = Camera::Main();
  if (!camera) return;
  const Vec3 eye = camera->node().WorldPos();
  // The queue stays after everything near has been built, because the camera may come close to the
  // remaining entries later.
  if (!_queue.empty()) Drain(eye);
  if (!_distancePass.Due(Clock::Real())) return;
  for (Spawned& spawned : _spawned)
    if (spawned.npc) ApplyDistance(spawned, eye);
}

// ---- Building

void QelNpcSpawner::Drain(Vec3 camera) {
  // Two limits hold per frame: 48 entries looked at and 2 built. If nothing is built, a queue of
  // 480 is gone through in ten frames, and the next frame notes the wrap. A queue shorter than 48
  // may be passed several times in a frame, which _born makes harmless.
  bool wrapped = false;
  for (int examined = 0, built = 0; examined < ScanPerFrame && built < SpawnPerFrame; ++examined) {
    if (_scan >= _queue.size()) {
      _scan = 0;
      wrapped = true;
    }
    const size_t index = _scan++;
    const SpawnEntry& entry = _queue[index];
    // Written as a negated comparison so that a position that is not a number is passed over as
    // well.
    if (_born[index] || !(GroundDistance({entry.x, 0, entry.z}, camera) <= SpawnRadius)) continue;
    // Marked before building, so that an entry without any look is not tried again each round.
    // Such an entry doesn't use up the build limit either.
    _born[index] = true;
    if (SpawnOne(entry, camera)) ++built;
  }
  if (wrapped && !std::exchange(_tally.logged, true)) LogSummary();
}

void QelNpcSpawner::LogSummary() {
  LogInfo("[Npc] Zone spawns map='{}' near={} looks={} parts={} skipped={} entries={} radius={}", _queueMap,
          _spawned.size(), _tally.fromLook, _tally.fromParts, _tally.skipped, _queue.size(), SpawnRadius);
}

float QelNpcSpawner::SampleGroundY(float x, float z, float fallbackY) {
  // Without ground the height from the file is used if it is above 0.01, else 10: a y of 3.5 stays
  // 3.5, and a y of 0 becomes 10.
  return GroundHeight(x, z, {{.fromY = 80, .reach = 200, .preferY = fallbackY}})
      .value_or(fallbackY > 0.01f ? fallbackY : 10);
}

// Tries the ready-made look, then the avatar from parts, and ends with a capsule, so there is
// always a body. The capsule is counted under parts in the tally.
Node& QelNpcSpawner::MakeBody(const SpawnEntry& entry, int32_t lookId) {
  const NpcVisual::Placement at{{entry.x, SampleGroundY(entry.x, entry.z, entry.y), entry.z}, Yaw(entry.yaw), &node()};
  if (const auto look = NpcVisual::TryLook(lookId, at)) {
    ++_tally.fromLook;
    return *look;
  }
  ++_tally.fromParts;
  if (const auto avatar = NpcVisual::TryAvatar(entry.chrId, at)) return *avatar;
  LogWarning("[Npc] No Nodes/chr/npc look for npcId={} sPid={}", entry.npcId, entry.sPid);
  return NpcVisual::Capsule(at);
}

bool QelNpcSpawner::SpawnOne(const SpawnEntry& entry, Vec3 camera) {
  const int32_t lookId = QelNpcCatalog::TryGetLookId(entry.npcId, entry.sPid);
  // Only an entry with neither a look nor a character id is skipped. One whose character can't be
  // built still gets the capsule.
  if (lookId < 1 && entry.chrId.empty()) {
    ++_tally.skipped;
    return false;
  }
  Node& npc = MakeBody(entry, lookId);
  const std::string idText = lookId >= 1 ? std::to_string(lookId) : entry.chrId;
  npc.SetName(fmt::format("{}_{}_{}_{}", entry.isMonster ? "Mob" : "Npc", entry.npcId, idText, entry.instance));
  // A scale that is missing or close to 0 means normal size. A scale of about 1 is not applied,
  // which keeps the size that the body came with.
  const float scale = entry.scale > 0.01f ? entry.scale : 1;
  if (std::abs(scale - 1) > 0.01f) npc.SetScale(Vec3(scale));
  NpcVisual::EnsureTargetCollider(npc);
  QelNpcAnimEventSink::Ensure(npc);
  QelNpcTableWeapons::HideWeaponVisuals(npc);
  MakeSelectable(npc, entry, idText);
  // Monsters always wander; others do so only with an actType from 1 to 99.
  if (entry.isMonster || (entry.actType >= 1 && entry.actType <= 99))
    npc.Need<QelNpcWander>().Configure(npc.WorldPos(), scale, entry.actType);

  // The renderers are gathered after the steps above, so parts that those have disabled stay out
  // of the list and are not switched on later.
  _spawned.push_back({.npc = npc, .animator = npc.Below<Animator>(), .renderers = BodyRenderers(npc)});
  // Applied at once, because the next distance pass may be a quarter of a second away.
  ApplyVisual(_spawned.back(), IsNear(npc, camera));
  return true;
}

// Parts that the look keeps hidden are no part of the body: the distance pass would show them.
std::vector<Ref<Renderer>> QelNpcSpawner::BodyRenderers(Node& npc) {
  std::vector<Ref<Renderer>> renderers;
  npc.Each<Renderer>([&](Renderer& part) {
    if (part.IsEnabled() && !ContainsFold(part.node().Name(), "collision")) renderers.push_back(part);
  });
  return renderers;
}

// ---- Showing by distance

void QelNpcSpawner::ApplyDistance(Spawned& spawned, Vec3 camera) {
  Node& npc = *spawned.npc;
  const auto selectable = npc.Get<QelTargetable>();
  // The exchange returns the state of the last pass, so the moment of the takeover is noticed
  // exactly once.
  const bool wasTakenOver = std::exchange(spawned.takenOver, selectable && selectable->ServerId >= 1);
  if (spawned.takenOver) {
    // The NPC world knows nothing of what was hidden here, and would never show it again.
    if (!wasTakenOver) ApplyVisual(spawned, true);
    return;
  }
  const float distance = glm::distance(npc.WorldPos(), camera);
  // The gap between the two radii prevents flicker at the edge: an NPC at 90 stays as it was,
  // hidden or shown, until it passes 100 or comes within 80.
  if (distance > HideRadius) npc.SetActive(false);
  if (distance <= SpawnRadius) npc.SetActive(true);
  if (npc.Active()) ApplyVisual(spawned, IsNear(npc, camera));
}

// Near NPCs are always visible. With CrowdFit the renderers stay on at any distance, and a far NPC
// still counts as visible while one of its parts is seen; otherwise its animator, nameplate and
// symbol are switched off. The caller must make sure that the NPC still exists.
void QelNpcSpawner::ApplyVisual(const Spawned& spawned, bool near) {
  bool visible = near;
  for (const auto& part : spawned.renderers) {
    if (!part) continue;
    part->SetEnabled(near || QelSettings::CrowdFit);
    visible |= QelSettings::CrowdFit && part->Seen();
  }
  if (const auto animator = spawned.animator; animator && animator->IsEnabled() != visible) {
    if (!visible) animator->Evaluate(0);  // so that it stops in a whole pose
    animator->SetEnabled(visible);
  }
  // Wandering depends on nearness, not on being seen, and stops for an NPC that the server has
  // taken over.
  if (const auto wander = spawned.npc->Get<QelNpcWander>()) wander->SetNear(near && !spawned.takenOver);
  if (const auto plate = spawned.npc->Get<QelNameplate>()) plate->SetLodVisible(visible);
  if (const auto symbol = spawned.npc->Get<QelNpcSymbolFxHost>()) symbol->SetShown(visible);
}

// Attaches the symbols anew for what the running spawners have built, and sets at once whether
// they show. Without a camera they are hidden; NPCs taken over by the server are left out.
void QelNpcSpawner::RefreshAllSymbols() {
  const auto camera = Camera::Main();
  All<QelNpcSpawner>([&](QelNpcSpawner& spawner) {
    if (!spawner.Running()) return;
    for (const Spawned& spawned : spawner._spawned) {
      if (!spawned.npc || spawned.takenOver) continue;
      Node& npc = *spawned.npc;
      QelNpcSymbolFx::AttachFriendly(npc);
      if (const auto symbol = npc.Get<QelNpcSymbolFxHost>())
        symbol->SetShown(camera && npc.Active() && IsNear(npc, camera->node().WorldPos()));
    }
  });
}
