// sources: src/[b-z]*/**/*.cpp src/app/routes/*.cpp
// Any text as each of the JSON files in a map's folder, and as those of a set of animations.
#include <SDL_log.h>

#include "engine/base/json.h"
#include "engine/physics/queries.h"
#include "engine/render/camera.h"
#include "engine/scene/lifecycle.h"
#include "support/game_tables.h"
#include "ui/core/root/gui_map.h"
#include "world/avatar/body/chr_anim_meta.h"
#include "world/map_collision.h"
#include "world/map_data_files.h"
#include "world/npc/npc_avatar_factory.h"
#include "world/npc/npc_spawner.h"
#include "world/terrain_material_binder.h"
#include "world/warp_gate_spawner.h"

namespace {

constexpr const char* kMap = "fuzz";

void BuildMap() {
  Node& map = Node::Create("Map");
  auto& terrain = Node::Create("Terrain", &map).Add<Terrain>();
  // Four heights, all zero: flat ground, whatever the files say.
  terrain.heights = HeightMap::Make(std::vector<float>(4));
  // Without metadata the check gets null and has to say no, because the next line dereferences
  // meta.
  if (const auto meta = QelTerrainMeta::Load(kMap); QelTerrainMaterialBinder::IsColormapMode(meta ? &*meta : nullptr))
    QelTerrainMaterialBinder::ApplyToTerrain(terrain, kMap, *meta);
  QelMapCollision::AttachFromResources(map, kMap);
  // Straight down from 500 to -500, through whatever collision was just attached.
  Physics::Ray({0.5f, 500, 0.5f}, {0, -1, 0}, 1000);
  QelWarpGateSpawner::Attach(map, kMap, 21, {});
  auto& spawner = QelNpcSpawner::Attach(map, kMap);
  for (int frame = 0; frame < 3; ++frame) spawner.Update();
  Destroy(map);
}

void ReadAnimations(std::string_view text, const std::string& set) {
  try {
    // The manifest is read straight from the text, the skeleton by way of the pack, where the file
    // of this set holds the same text.
    if (const auto manifest = Json::Read<QelChrManifest>(text)) QelChrAnimMeta().Fill(*manifest);
    QelNpcAvatarFactory::GetSkeletonBindposes(set);
  } catch (const JsonError&) {
  }
}

}  // namespace

extern "C" int LLVMFuzzerInitialize(int*, char***) {
  SDL_LogSetAllPriority(SDL_LOG_PRIORITY_CRITICAL);
  // Static, so that the tables are still there for every later input.
  static const GameTables tables;
  QelGameDatabaseLoader::Db();
  Node::Create("Eye").Add<Camera>();
  return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const char* bytes, size_t size) {
  static int runs = 0;
  const std::string text(bytes, size);
  // The first input gets Chr/Anims/1/skeleton.json, the second Chr/Anims/2/skeleton.json. Under
  // one name, later inputs would meet the skeleton of the first.
  const std::string set = std::to_string(++runs);  // what was read of a set stays
  std::vector<std::pair<std::string, std::string>> files{{fmt::format("Chr/Anims/{}/skeleton.json", set), text}};
  for (const char* name : {"terrain", "collision", "spawns", "object_events"})
    files.emplace_back(fmt::format("Maps/{}/{}.json", kMap, name), text);
  // BuildMap and ReadAnimations have their files looked up by name, so the pack must be in place
  // before either runs.
  SetBuiltIn(OpenPack(files));
  BuildMap();
  GUIMap::ReadWorldSize(text, text);
  ReadAnimations(text, set);
  Lifecycle::FreeDestroyed();
  return 0;
}
