/*
 * Leads the own character to a quest's monsters or NPC. GoToQuest picks the kind of goal, and once
 * a place is found Begin stores the trip. From then on Update re-aims at the nearest fitting unit
 * on a timer and checks the distance, until Arrive selects a monster or opens the talk. These
 * steps share _trip, which is empty while nobody travels; Cancel empties it together with the
 * arrows and the player's move target.
 */
#include "world/quest_goto.h"

#include "data/rows/quest_rows.h"
#include "kit/pick.h"
#include "model/chat/msg_bus.h"
#include "model/quests/quest_catalog.h"
#include "model/quests/quest_state.h"
#include "model/quests/quest_texts.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "net/session/net_session.h"
#include "world/npc/npc_catalog.h"
#include "world/npc/npc_spawner.h"
#include "world/npc/npc_world.h"
#include "world/ports.h"
#include "world/quest_path_arrows.h"
#include "world/units/local_player.h"
#include "world/world_bootstrap.h"

namespace {

constexpr std::string_view kUnnamedMonsters = "quest monsters";

std::string_view NameOr(std::string_view name, std::string_view otherwise) { return name.empty() ? otherwise : name; }

// Those that are still to be hunted.
std::set<int32_t> MonstersOf(uint16_t questId) {
  std::set<int32_t> ids;
  const TABLE_QUEST_MONSTER* row = questId ? QelQuestCatalog::TryGetMonster(questId) : nullptr;
  // Without a kill record a group counts 0 kills. A group that asks for 5 drops out at the fifth
  // kill, as 5 > 5 is false.
  const QelQuestState::Kills* kills = QelQuestState::Current().TryGetKills(questId);
  for (size_t group = 0; row && group < row->iMonsterID.size(); ++group)
    if (row->iMonsterCount[group] > (kills ? (*kills)[group] : 0))
      ids.insert(row->iMonsterID[group].begin(), row->iMonsterID[group].end());
  // A zero left in a group's ids must not match a unit or a spawn.
  ids.erase(0);
  return ids;
}

// The reference leads to a static list that the next call after a change of map or zone replaces,
// so keep no pointers into it.
const std::vector<QelNpcSpawner::SpawnEntry>& SpawnsOfCurrentZone() {
  static std::pair<std::string, uint8_t> cached;
  static std::vector<QelNpcSpawner::SpawnEntry> spawns;
  const std::pair place(QelWorldBootstrap::Ensure().CurrentMapId(), QelPlayerState::Current().Zone);
  // The exchange stores the new key and returns the old one, so a single test also updates the
  // cache. The first key, no map and zone 0, fits the list that starts empty.
  if (std::exchange(cached, place) == place) return spawns;
  const auto& [map, zone] = place;
  spawns = map.empty() ? std::vector<QelNpcSpawner::SpawnEntry>() : QelNpcSpawner::ReadSpawns(map, zone);
  return spawns;
}

// Returns false so that a caller can report and leave in one statement.
bool Fail(std::string_view why) {
  QelMsgBus::System(why);
  return false;
}

}  // namespace

// ServerIsTarget has to agree with toMonsters, so an id that occurs among both monsters and NPCs
// still finds the right kind.
QelTargetable* QelQuestGoto::Trip::NearestUnit(Vec3 from) const {
  const auto units = QelTargetable::Live();
  const auto* nearest = Nearest(units, from, {}, [this](const QelTargetable* unit) {
    const bool wanted = unit->ServerIsTarget() == toMonsters && !unit->IsDead && protoIds.contains(unit->ProtoId);
    return wanted ? std::optional(unit->node().WorldPos()) : std::nullopt;
  });
  // The search yields a pointer to the list's element, which is a pointer itself.
  return nearest ? *nearest : nullptr;
}

// A quest whose groups all have their kills gives an empty set and leads to the NPC, even if its
// state isn't Ready yet.
bool QelQuestGoto::GoToQuest(uint16_t questId, uint8_t state) {
  const bool hunts = state != QelQuestState::Ready && QelQuestCatalog::HasHuntOrCollect(questId);
  std::set<int32_t> monsters = hunts ? MonstersOf(questId) : std::set<int32_t>();
  return monsters.empty() ? GoToNpc(questId) : GoToMonsters(std::move(monsters));
}

// A live monster goes first. The zone's spawn points are the fallback, so a hunt can set out
// before any monster is in view.
bool QelQuestGoto::GoToMonsters(std::set<int32_t> protoIds) {
  QelLocalPlayer* player = QelLocalPlayer::Find();
  if (!player) return false;
  const Vec3 here = player->node().WorldPos();
  Trip trip{.protoIds = std::move(protoIds), .toMonsters = true};
  if (const QelTargetable* monster = trip.NearestUnit(here)) {
    trip.target = monster->node().WorldPos();
    Begin(*player, std::move(trip), NameOr(monster->DisplayName, kUnnamedMonsters));
    return true;
  }
  const auto* spawn = Nearest(SpawnsOfCurrentZone(), here, {.flat = true}, [&](const QelNpcSpawner::SpawnEntry& entry) {
    const bool wanted = entry.isMonster && trip.protoIds.contains(entry.npcId);
    return wanted ? std::optional(Vec3(entry.x, entry.y, entry.z)) : std::nullopt;
  });
  if (!spawn) return Fail("Quest monsters are not in this zone.");
  trip.target = {spawn->x, spawn->y, spawn->z};
  Begin(*player, std::move(trip), NameOr(QelNpcCatalog::TryGetNpcName(spawn->npcId), kUnnamedMonsters));
  return true;
}

// Needs a live NPC, as spawn points aren't consulted here. Proto id 0 counts as none.
bool QelQuestGoto::GoToNpc(uint16_t questId) {
  const uint16_t protoId = questId ? QelQuestCatalog::TryResolveQuestNpc(questId).value_or(0) : 0;
  if (!protoId) return Fail("No quest NPC found for this quest.");
  QelLocalPlayer* player = QelLocalPlayer::Find();
  if (!player) return false;
  Trip trip{.protoIds = {protoId}};
  const QelTargetable* npc = trip.NearestUnit(player->node().WorldPos());
  if (!npc) {
    const std::string name = QelQuestTexts::ResolveQuestNpcName(questId);
    return Fail(name.empty() ? fmt::format("Quest NPC (proto {}) is not in this zone.", protoId)
                             : name + " is not nearby — travel closer / change zone.");
  }
  trip.npcSid = npc->ServerId;
  trip.target = npc->node().WorldPos();
  Begin(*player, std::move(trip),
        NameOr(npc->DisplayName, NameOr(QelNpcCatalog::TryGetNpcName(protoId), fmt::format("Npc_{}", protoId))));
  return true;
}

void QelQuestGoto::Begin(QelLocalPlayer& player, Trip trip, std::string_view name) {
  // The parameter is read before it is moved away; the lines after that use _trip.
  player.BeginJourney(trip.target);
  _trip = std::move(trip);
  // This passes null when the trip leads to a spawn point without a live monster.
  QelTargetable::Select(_trip->NearestUnit(player.node().WorldPos()));
  _repath.Reset();
  QelQuestPathArrows::Show(_trip->target);
  QelMsgBus::System(fmt::format("Going to {}…", name));
}

void QelQuestGoto::Update() {
  if (!_trip) return;
  QelLocalPlayer* player = QelLocalPlayer::Find();
  if (!player || QelPlayerState::Current().IsDead) return Cancel();
  // Aiming comes before the distance check, so arrival is judged by the newest target.
  if (_repath.Due(Clock::Game())) Aim(*player);
  const float distance = FlatDistance(player->node().WorldPos(), _trip->target);
  // With the default distances, a hunt has arrived at 3 units from its target, while a walk to an
  // NPC goes on to 2.35.
  if (distance <= (_trip->toMonsters ? mobArriveDistance : arriveDistance)) Arrive(*player);
}

// Without a live unit the target stays where it was.
void QelQuestGoto::Aim(QelLocalPlayer& player) {
  if (const QelTargetable* unit = _trip->NearestUnit(player.node().WorldPos())) {
    // The id changes with the position, so that Arrive talks to the very NPC the character walked
    // to.
    _trip->npcSid = unit->ServerId;
    _trip->target = unit->node().WorldPos();
    player.SetQuestMoveTarget(_trip->target);
  }
  QelQuestPathArrows::UpdateTarget(_trip->target);
}

void QelQuestGoto::Arrive(QelLocalPlayer& player) {
  // Taken out first, because Cancel resets _trip and the rest still needs its data.
  const Trip trip = std::move(*_trip);
  Cancel();
  const Vec3 here = player.node().WorldPos();
  if (trip.toMonsters) {
    if (QelTargetable* monster = trip.NearestUnit(here)) return QelTargetable::Select(monster);
    return QelMsgBus::System("Arrived — quest monsters spawn around here.");
  }
  if (!GameClient(Gate::Gameplay) || trip.npcSid <= 0) return;
  // Almost on top of the NPC there is no usable direction. The factor (1, 0, 1) drops the height,
  // so the character turns without tilting.
  if (FlatDistance(here, trip.target) > 0.1f)
    player.node().SetWorldRot(LookRotation((trip.target - here) * Vec3(1, 0, 1)));
  TalkToNpc(trip.npcSid, QelNpcWorld::Ensure().TryGet(trip.npcSid));  // so that no earlier NPC takes the answer
  QelMsgBus::System("Talking…");
}

// Also runs when the Body scope ends, with or without a trip.
void QelQuestGoto::Cancel() {
  _trip.reset();
  QelQuestPathArrows::Hide();
  if (QelLocalPlayer* player = QelLocalPlayer::Find()) player->ClearQuestMoveTarget();
}
