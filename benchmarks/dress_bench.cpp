// Dressing a body in parts that another body has worn before.
#include <benchmark/benchmark.h>

#include "benchmarks/limits.h"
#include "support/wardrobe.h"

namespace {

// A body from the pool gets armour, face, hair, weapons, wings, cape and clan addon, and goes back.
void DressBody(benchmark::State& state) {
  using namespace QelPlayerEquipApplier;
  constexpr ClanLook kMember{.clanId = 7, .clanName = "Tide", .nation = 2, .clanGrade = 3, .capeId = 212, .level = 60};
  constexpr size_t kTrianglesOfAModel = 500;
  Wardrobe wardrobe(kTrianglesOfAModel);
  wardrobe.WearEverything();
  Node& body = Wardrobe::MakeBody();
  wardrobe.PutOn(body);
  if (!body.Find("Plug_RH_1_1001_00_0")) return state.SkipWithError("the body isn't dressed");
  for (auto _ : state) {
    ForceRestoreBaseMeshes(body, Wardrobe::kAvatar);
    wardrobe.PutOn(body);
    ApplyFaceHair(body, Wardrobe::kAvatar, 1, 1);
    ApplyClanVisuals(body, Wardrobe::kAvatar, kMember);
    Lifecycle::FreeDestroyed();
  }
}

BENCHMARK(DressBody)->Unit(benchmark::kMicrosecond);
const Limits limits{{"DressBody", 500us}};

}  // namespace
