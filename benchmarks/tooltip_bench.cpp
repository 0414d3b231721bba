// An item's tooltip, from its id to the laid out lines, with the sample world's tables.
#include <benchmark/benchmark.h>

#include "benchmarks/limits.h"
#include "data/game_database_loader.h"
#include "engine/assets/assets.h"
#include "items/tooltip/item_tooltip_ui.h"
#include "model/items/item_database.h"
#include "support/ui_stage.h"

namespace {

struct SampleWorld : engine::Stage {
  SampleWorld() { Use(PackFile::Open("build/sample/app/application.pack")); }
  ~SampleWorld() { Use(nullptr); }

  static void Use(std::shared_ptr<PackFile> application) {
    SetBuiltIn(std::move(application));
    QelGameDatabaseLoader::Reset();
    QelItemDatabase::Invalidate();
  }
};

// The two longest ones take turns, so that every line is laid out anew.
void ShowTooltip(benchmark::State& state) {
  constexpr std::array<uint32_t, 2> kItems = {110010101, 120010000};
  SampleWorld world;
  auto& tooltip = QelItemTooltipUi::Ensure(&world.root);
  size_t turn = 0;
  for (auto _ : state) {
    tooltip.Show({.itemId = kItems[++turn % kItems.size()], .showSet = true}, {500, 500});
    ui::UpdateNow();
    ui::Paint();
  }
  int lines = 0;
  tooltip.node().Each<Text>([&](Text& text) { lines += text.node().Active(); });
  if (lines < 8) state.SkipWithError("the sample world's items are missing");
}

BENCHMARK(ShowTooltip)->Unit(benchmark::kMicrosecond);
const Limits limits{{"ShowTooltip", 1ms}};

}  // namespace
