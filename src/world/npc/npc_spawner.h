// QelNpcSpawner: while there is no game server, fills a map with the NPCs of its spawns file, a few in each frame and
// only around the camera.
//
//   QelNpcSpawner::Attach(mapRoot, "rezaded");
//   for (auto& spawn : QelNpcSpawner::ReadSpawns("rezaded")) ...
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"
#include "kit/timing.h"

namespace engine {
class Animator;
class Renderer;
}  // namespace engine

class QelNpcSpawner : public Component {
 public:
  static constexpr float SpawnRadius = 80;
  static constexpr float HideRadius = 100;
  static constexpr int SpawnPerFrame = 2;
  static constexpr int ScanPerFrame = 48;

  struct SpawnEntry {
    int32_t npcId = 0;
    int32_t sPid = 0;  // its look
    std::string name;
    std::string chrId;
    bool isMonster = false;
    int32_t actType = 0;
    float x = 0, y = 0, z = 0;
    float yaw = 0;
    float scale = 0;
    int32_t instance = 0;
    static void Fields(FieldList&);
  };

  static QelNpcSpawner& Attach(Node& mapRoot, std::string_view mapId);
  // Those of a zone, for several may share the map. None without a usable file.
  static std::vector<SpawnEntry> ReadSpawns(std::string_view mapId, int zoneId = 0);
  static void RefreshAllSymbols();
  static float SampleGroundY(float x, float z, float fallbackY);
  static std::vector<Ref<Renderer>> BodyRenderers(Node& npc);

  void SpawnAll(std::string_view mapId);
  void Queue(std::vector<SpawnEntry>, std::string_view mapId);  // instead of what it had
  void Clear();

  void Update();

 private:
  struct Spawned {
    Ref<Node> npc;
    Ref<Animator> animator;
    std::vector<Ref<Renderer>> renderers;
    bool takenOver = false;  // by the server
  };
  struct Tally {
    int fromLook = 0;
    int fromParts = 0;
    int skipped = 0;
    bool logged = false;
  };

  void Drain(Vec3 camera);
  void LogSummary();
  bool SpawnOne(const SpawnEntry&, Vec3 camera);
  Node& MakeBody(const SpawnEntry&, int32_t lookId);
  static void ApplyDistance(Spawned&, Vec3 camera);
  static void ApplyVisual(const Spawned&, bool near);

  std::string _queueMap;
  std::vector<SpawnEntry> _queue;
  std::vector<bool> _born;
  size_t _scan = 0;
  Tally _tally;
  std::vector<Spawned> _spawned;
  Every _distancePass{0.25};
};
