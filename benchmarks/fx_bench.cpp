// The effects of the sample world in a large fight. They are ticked, and drawn with the rasteriser off.
#include <benchmark/benchmark.h>

#include "benchmarks/limits.h"
#include "boot/pack.h"
#include "engine/gpu/gpu.h"
#include "engine/platform/files.h"
#include "engine/render/camera.h"
#include "engine/render/particle_system.h"
#include "engine/render/render.h"
#include "engine/scene/lifecycle.h"
#include "fx/fx_mgr.h"
#include "fx/fx_table.h"
#include "support/game_tables.h"
#include "support/ground.h"

namespace {

constexpr float kFrame = 1.f / 60;

// Mostly blows, and one effect in twenty that covers an area.
constexpr std::string_view kMix[] = {"hit",       "hit_back",   "hit",         "hit_back",   "hit",
                                     "hit_back",  "burst_fire", "burst_frost", "burst_bolt", "burst_dark",
                                     "cast",      "cast_holy",  "heal",        "aura",       "aura_shell",
                                     "aura_wind", "fly_bolt",   "fly_arrow",   "glow_tail",  "ground_ring"};

// The ids count from 1 in the order of kMix, so "hit" at index 0 is effect 1 and "ground_ring" is
// effect 20. TriggerNext relies on this when it passes kind + 1.
std::string EffectRows() {
  std::string rows;
  for (size_t i = 0; i < std::size(kMix); ++i)
    rows += fmt::format(R"({}{{"EffectID":{},"FileName_0":"{}"}})", i ? ',' : '[', i + 1, kMix[i]);
  return rows + "]";
}

bool OpenSampleEffects() {
  // The folders are shared by the whole program, so they are put back whether or not the bundle
  // opens. The sample path is relative and depends on the directory that the benchmark is started
  // from.
  const Files::Folders before{Files::DataFolder(), Files::ApplicationFolder(), Files::StreamingFolder()};
  Files::SetFolders({.data = "build/sample"});
  const bool open = QelPack::OpenBundle(QelPack::kFxBundleName);
  Files::SetFolders(before);
  return open;
}

class Fight {
 public:
  Fight() {
    Gpu::OpenHeadless(64, 64);
    // A setting of the whole program, which the destructor turns on again for the benchmarks that
    // follow.
    Gpu::rasterizes = false;
    RegisterScene3d();
    RegisterFx();
    findAsset = QelPack::Find;
    // Flat ground: 64 cells a side need 65 heights, and all of them are 0.
    _ground.Hills({-32, 0, -32}, {64, 1, 64}, std::vector<float>(65 * 65));
    Node& eye = Node::Create("Eye", &_ground.root);
    eye.SetPos({0, 9, -16});
    eye.SetEuler({30, 0, 0});
    QelFxActor::CameraOverride = eye.Add<Camera>();
    for (int i = 0; i < 40; ++i) {
      _units.push_back(&Node::Create("Unit", &_ground.root));
      // Five rows of eight units, 2 apart and roughly around the origin. Unit 13 is in column 5 of
      // row 1 and stands at x = 2, z = -2.
      _units.back()->SetPos(Vec3(i % 8 - 4, 0, i / 8 - 2) * 2.f);
    }
  }
  ~Fight() {
    Gpu::rasterizes = true;
    Destroy(effects.node());
  }

  QelFxBundle* TriggerNext() {
    const size_t kind = _count % std::size(kMix);
    // As 7 and 40 share no factor, the source goes through all units before one comes again. The
    // target is 19 places on and so is never the source itself. With _count at 3 the source is
    // unit 21 and the target unit 0. The whole sequence repeats after 40 triggers.
    Node& source = *_units[_count * 7 % _units.size()];
    Node& target = *_units[(_count * 7 + 19) % _units.size()];
    ++_count;
    const int32_t move = kMix[kind].starts_with("fly") ? QelFxBundle::MoveFlex : QelFxBundle::MoveNone;
    return effects.TriggerBundle(int32_t(kind + 1), source, QelFxActor::JointCenter, target, QelFxActor::JointCenter, 0,
                                 move);
  }

  // Declared before effects, so the table of effects is in place when the manager is fetched.
  // Members go in reverse, after the destructor has destroyed the manager's node.
  GameTables tables{{{"EFFECT", EffectRows()}}, {QelFxTable::Invalidate}};
  QelFxMgr& effects = QelFxMgr::Ensure();

 private:
  TestGround _ground;
  std::vector<Node*> _units;
  size_t _count = 0;
};

// Whatever ends is replaced in the same frame, and that counts too.
void LiveEffects(benchmark::State& state) {
  if (!OpenSampleEffects()) return state.SkipWithError("there is no sample world in build/sample");
  Fight fight;
  const auto frame = [&] {
    // Ends at the full number of live effects, or as soon as a trigger returns null, which would
    // otherwise keep the loop going forever.
    while (fight.effects.Live().size() < QelFxMgr::MaxLive && fight.TriggerNext()) {
    }
    fight.effects.Tick(kFrame);
    All<ParticleSystem>([](ParticleSystem& system) { system.Advance(kFrame); });
    Scene3d::Draw();
    Lifecycle::FreeDestroyed();
  };
  // Two seconds of play before the timing, so that effects of different length no longer start and
  // end together.
  for (int i = 0; i < 120; ++i) frame();
  for (auto _ : state) frame();
  // Counts what the last frame's camera saw, as proof that the measured frames had something to
  // draw.
  int drawn = 0;
  All<Renderer>([&](Renderer& renderer) { drawn += renderer.Seen(); });
  state.counters["drawn"] = drawn;
}
BENCHMARK(LiveEffects)->Unit(benchmark::kMillisecond);

// With its stop and its way back into the pool.
void TriggerPooledEffect(benchmark::State& state) {
  if (!OpenSampleEffects()) return state.SkipWithError("there is no sample world in build/sample");
  Fight fight;
  for (auto _ : state) {
    fight.TriggerNext()->Stop(true);
    // A tick of no length lets the manager do its round without ageing anything. Each iteration
    // thus ends where it began, and the number of live effects doesn't grow.
    fight.effects.Tick(0);
  }
}
BENCHMARK(TriggerPooledEffect)->Unit(benchmark::kMicrosecond);

const Limits limits{{"LiveEffects", 1.5ms}, {"TriggerPooledEffect", 20us}};

}  // namespace
