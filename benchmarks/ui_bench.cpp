// The interface's share of a frame, without the graphics device.
#include <benchmark/benchmark.h>

#include "benchmarks/limits.h"
#include "engine/ui/controls.h"
#include "support/ui_stage.h"

using namespace engine;

namespace {

// Windows full of texts and images, as a busy screen shows them.
struct Screen : Stage {
  // Filled window by window and row by row, 30 to a window. Frame walks through it by index.
  std::vector<Text*> texts;
  std::vector<Node*> windows;

  Screen(int windowCount, bool outlines) : Stage({1920, 1080}) {
    for (int w = 0; w < windowCount; ++w) {
      // Ten windows to a row: window 23 stands at 570, 210. A hundred of them fill 1895 by 1045 of
      // the 1920 by 1080 stage.
      Node& window = Add<Image>({float(w % 10) * 190, float(w / 10) * 105}, {185, 100}).node();
      windows.push_back(&window);
      for (int row = 0; row < 10; ++row) {
        Node& line = Add<UiRect>({2, float(row) * 10}, {180, 10}, &window).node();
        // The two images take the first 20 of a line's width. The texts follow at 20, 72 and 124,
        // and the last ends at 174 of 180.
        for (int i = 0; i < 2; ++i) Add<Image>({float(i) * 10, 0}, {9, 9}, &line).color = Rgb(0x886633);
        for (int i = 0; i < 3; ++i) {
          auto& text = Add<Text>({20 + float(i) * 52, 0}, {50, 10}, &line);
          text.Set(fmt::format("Sword +{} {}", i, row));
          text.align = Align::Center;
          text.wrap = false;
          if (outlines) text.node().Add<Outline>();
          texts.push_back(&text);
        }
      }
    }
  }
};

// Each frame changes the next 100 of the 3000 texts and comes round after 30 frames. The number
// keeps rising, so that a text isn't set to what it shows already. The Paint before the loop keeps
// the first drawing of the whole screen out of the time.
void Frame(benchmark::State& state) {
  Screen screen(100, state.range(0));
  ui::Paint();
  size_t changed = 0;
  int number = 0;
  for (auto _ : state) {
    for (int i = 0; i < 100; ++i, changed = (changed + 1) % screen.texts.size())
      screen.texts[changed]->Set(fmt::format("Hits {}", ++number));
    ui::UpdateNow();
    ui::Paint();
  }
  state.counters["texts"] = double(screen.texts.size());
}
BENCHMARK(Frame)->ArgName("outlines")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);
const Limits limits{{"Frame/outlines:0", 2ms}};

// Each of them holds 50 texts and images.
void BuildWindow(benchmark::State& state) {
  // The screen dies at the end of each iteration, so the figure holds building and tearing down.
  for (auto _ : state) Screen screen(1, false);
}
BENCHMARK(BuildWindow)->Unit(benchmark::kMicrosecond);

void HideAndShowWindow(benchmark::State& state) {
  Screen screen(1, false);
  for (auto _ : state) {
    screen.windows[0]->SetActive(false);
    screen.windows[0]->SetActive(true);
  }
}
BENCHMARK(HideAndShowWindow)->Unit(benchmark::kMicrosecond);

void MeasureText(benchmark::State& state) {
  Stage stage;
  auto& text = stage.Add<Text>({0, 0}, {100, 100});
  // Repeats twelve characters until there are enough and cuts the rest: for 61, six repeats make
  // 72, cut to 61.
  std::string words;
  while (words.size() < size_t(state.range(0))) words += "twelve chars";
  words.resize(size_t(state.range(0)));
  for (auto _ : state) benchmark::DoNotOptimize(text.Measure(words, 300));
}
BENCHMARK(MeasureText)->Arg(12)->Arg(61)->Arg(620);

void HitNothing(benchmark::State& state) {
  Screen screen(100, false);
  ui::Paint();
  // The point lies left of and above the first window, which starts at 0, 0, so no window of the
  // screen contains it.
  for (auto _ : state) benchmark::DoNotOptimize(ui::HitAll({-5, -5}));
}
BENCHMARK(HitNothing)->Unit(benchmark::kMicrosecond);

}  // namespace
