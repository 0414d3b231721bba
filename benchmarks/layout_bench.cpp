// What a window of the interface costs when it is built from its layout, and each time it opens again.
#include <benchmark/benchmark.h>

#include "benchmarks/limits.h"
#include "engine/assets/assets.h"
#include "engine/platform/files.h"
#include "support/pack_maker.h"
#include "support/temp_folder.h"
#include "support/ui_stage.h"
#include "ui/core/uif/uif_builder.h"
#include "ui/core/uif/uif_json.h"

namespace {

// As rich as the largest windows: images, texts and buttons with four states in groups.
std::string MakeLayout(int elements) {
  // The "%" is no JSON: Replace puts the number of a state there before the text is parsed.
  constexpr const char* kImage = R"({"type":"image","reserved":%,"texture":"textures/kit.png","uv":[0.1,0.2,0.3,0.4],
      "region":{"left":10,"top":20,"width":110,"height":36}})";
  std::string images, children;
  for (const char* state : {"0", "1", "2", "3"}) images += Replace(kImage, "%", state) + ",";
  // One group stands for four elements: itself, an image, a text and a button, so 400 elements
  // give 100 groups, group0 to group396. The button's four state images come on top. Every image
  // and group leaves a comma behind it, the last one too, so the text needs a parser that accepts
  // trailing commas.
  for (int i = 0; i < elements; i += 4)
    children += fmt::format(
        R"({{"type":"base","id":"group{0}","region":{{"left":10,"top":20,"width":300,"height":40}},"children":[{1},
        {{"type":"string","id":"text{0}","text":"Strength {0}","fontHeight":12,"color":4293780664,"region":{{"left":10,"top":20,"width":110,"height":36}}}},
        {{"type":"button","id":"btn{0}","region":{{"left":10,"top":20,"width":110,"height":36}},"children":[{2}]}}]}},)",
        i, Replace(kImage, "%", "0"), images);
  return R"({"root":{"type":"base","region":{"width":1024,"height":600},"children":[)" + children + "]}}";
}

struct World : engine::Stage {
  World() {
    // The folder lives only as long as this constructor, so the picture is read into the pack
    // before it ends.
    TempFolder folder;
    std::string file = folder / "kit.png";
    WritePng(file, 64, 64, std::vector<Pixel>(64 * 64));
    SetBuiltIn(OpenPack({{"UI/Login/textures/kit.png", *Files::Read(file)}}));
  }
  // The built-in pack outlives a stage unless it is taken away here, and the next case would still
  // see it.
  ~World() { SetBuiltIn(nullptr); }
};

void ParseLayout(benchmark::State& state) {
  std::string text = MakeLayout(400);
  for (auto _ : state) benchmark::DoNotOptimize(QelUifJson::ParseFile(text));
  state.SetBytesProcessed(int64_t(text.size()) * int64_t(state.iterations()));
}
BENCHMARK(ParseLayout)->Unit(benchmark::kMicrosecond);

// Parses once before the loop, so that the time is that of building nodes alone.
void BuildLayout(benchmark::State& state) {
  World world;
  auto file = QelUifJson::ParseFile(MakeLayout(400));
  for (auto _ : state) {
    QelUifBuilder::BuildResult ui;
    auto group = QelUifBuilder::AppendScreenGroup(*file, world.root, ui, "Group", false);
    // Tearing down is kept out of the time. Without it the groups would pile up under the same
    // root, and each iteration would start with a fuller one.
    state.PauseTiming();
    Destroy(group->node());
    Lifecycle::FreeDestroyed();
    state.ResumeTiming();
  }
}
BENCHMARK(BuildLayout)->Unit(benchmark::kMicrosecond);

// Switches off and on in one iteration, so that each begins with an active group and the figure
// covers both halves.
void HideAndShowLayout(benchmark::State& state) {
  World world;
  QelUifBuilder::BuildResult ui;
  Node& group =
      QelUifBuilder::AppendScreenGroup(*QelUifJson::ParseFile(MakeLayout(400)), world.root, ui, "Group", false)->node();
  for (auto _ : state) {
    group.SetActive(false);
    group.SetActive(true);
  }
}
BENCHMARK(HideAndShowLayout)->Unit(benchmark::kMicrosecond);

const Limits limits{{"BuildLayout", 2ms}, {"HideAndShowLayout", 100us}};

}  // namespace
