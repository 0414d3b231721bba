// The engine's core against plain C++ in the same run: each figure follows its peer.
#include <benchmark/benchmark.h>

#include "benchmarks/heap.h"
#include "benchmarks/limits.h"
#include "engine/assets/assets.h"
#include "engine/assets/field_reader.h"
#include "engine/assets/template.h"
#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/scene/event.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/step.h"
#include "support/pack_maker.h"

using namespace engine;

namespace {

struct Owner : Component {};

// Changed by the calls, step routines and listeners alike. Their work is a mere addition, so the
// time measured is that of reaching them.
int count = 0;

// The endings hit:1 and hit:0 come from ArgName and Arg, and allocations is a counter that
// AssetByName sets. These strings must change along with them.
const Limits limits{{"StepsResumed", 5, "FunctionCalls"},       {"EventToEight", 2, "EightFunctions"},
                    {"FrameOf20000Nodes", 1.5, "VirtualCalls"}, {"MovingNodes", 2, "MatrixProducts"},
                    {"AssetByName/hit:1", 2, "HashMap/hit:1"},  {"AssetByName/hit:0", 2, "HashMap/hit:0"},
                    {"AssetByName/hit:1.allocations", 0},       {"AssetByName/hit:0.allocations", 0},
                    {"TemplateLoaded", 1.5, "ParseAndMake"}};

// ---- 1,000 step routines, each resumed once a frame, against calls through std::function.

void FunctionCalls(benchmark::State& state) {
  std::vector<std::function<void()>> calls;
  for (int i = 0; i < 1000; ++i) calls.emplace_back([i] { count += i; });
  for (auto _ : state)
    for (auto& call : calls) call();
}
BENCHMARK(FunctionCalls);

// The loop has no end of its own, so all routines stay suspended between frames and one start
// serves the whole run.
Step Counting(Ref<Owner>) {
  for (;;) {
    ++count;
    co_await NextFrame();
  }
}

void StepsResumed(benchmark::State& state) {
  auto& owner = Node::Create("owner").Add<Owner>();
  for (int i = 0; i < 1000; ++i) Start(owner, Counting(owner));
  for (auto _ : state) {
    // The routines wait for the next frame, so the clock has to move on before Steps::Run. Each
    // iteration then resumes all 1,000 once.
    Clock::NextFrame();
    Steps::Run();
  }
  Lifecycle::DestroyEverything();
}
BENCHMARK(StepsResumed);

// ---- An event with 8 listeners, against 8 calls through std::function.

void EightFunctions(benchmark::State& state) {
  std::vector<std::function<void(int)>> calls;
  for (int i = 0; i < 8; ++i) calls.emplace_back([](int by) { count += by; });
  for (auto _ : state)
    for (auto& call : calls) call(3);
}
BENCHMARK(EightFunctions);

void EventToEight(benchmark::State& state) {
  Node& node = Node::Create("owner");
  Event<int> event;
  // Each listener gets an Owner of its own, all on one node. One event(3) therefore adds 24 to
  // count, the same as a round of EightFunctions.
  for (int i = 0; i < 8; ++i) event.Add(node.Add<Owner>(), [](int by) { count += by; });
  for (auto _ : state) event(3);
  Lifecycle::DestroyEverything();
}
BENCHMARK(EventToEight);

// ---- 5,000 updates of 20 classes among 20,000 objects, against a loop over virtual calls.

struct Virtual {
  // The objects are deleted through pointers to this base, which needs a virtual destructor.
  virtual ~Virtual() = default;
  virtual void Update() = 0;
};
// The number only makes 20 distinct classes out of one body, each with its own Update.
template <int>
struct VirtualKind : Virtual {
  int own = 0;
  void Update() override { ++own; }
};
template <int>
struct UpdateKind : Component {
  int own = 0;
  void Update() { ++own; }
};
using Kinds = std::make_integer_sequence<int, 20>;

void VirtualCalls(benchmark::State& state) {
  std::vector<std::unique_ptr<Virtual>> all;
  // The fold makes one object of each kind, 250 times over, which gives 5,000. Neighbours in the
  // list differ in class, so successive calls go to different functions.
  for (int i = 0; i < 250; ++i) [&]<int... Kind>(std::integer_sequence<int, Kind...>) {
      (all.push_back(std::make_unique<VirtualKind<Kind>>()), ...);
    }
  (Kinds());
  for (auto _ : state)
    for (auto& one : all) one->Update();
}
BENCHMARK(VirtualCalls);

void FrameOf20000Nodes(benchmark::State& state) {
  // Each round adds 20 nodes with an update and 60 plain ones, so 250 rounds give 20,000 nodes, of
  // which 5,000 have work to do.
  for (int i = 0; i < 250; ++i) {
    [&]<int... Kind>(std::integer_sequence<int, Kind...>) { (Node::Create("node").Add<UpdateKind<Kind>>(), ...); }
    (Kinds());
    for (int plain = 0; plain < 60; ++plain) Node::Create("node");
  }
  for (auto _ : state) {
    // The stages of a whole frame. RunStarted comes before the updates and again before the late
    // ones, so that what was made in between can start. There are no steps or late updates here,
    // so those stages show what they cost when idle.
    Clock::NextFrame();
    Lifecycle::RunStarted();
    Lifecycle::RunUpdates();
    Steps::Run();
    Lifecycle::RunStarted();
    Lifecycle::RunLateUpdates();
    Lifecycle::FreeDestroyed();
  }
  Lifecycle::DestroyEverything();
}
BENCHMARK(FrameOf20000Nodes);

// ---- World places of 20,000 moving objects in trees of depth 8, against the bare matrix products.

constexpr int kDepth = 8, kTrees = 20000 / kDepth;

void MatrixProducts(benchmark::State& state) {
  struct Place {
    Vec3 pos{1, 2, 3}, scale{1};
    Quat rot{1, 0, 0, 0};
    Mat4 world{1};
  };
  // Eight neighbours form one chain from the root down. A parent always lies just before its child
  // and is already computed in this pass: place 9 builds on place 8, and place 16 is a root again.
  std::vector<Place> places(kDepth * kTrees);
  float time = 0;
  for (auto _ : state) {
    time += 0.1f;
    for (size_t i = 0; i < places.size(); ++i) {
      Place& p = places[i];
      p.pos.x = time;
      glm::mat3 turn = glm::mat3_cast(p.rot);
      Mat4 local(Vec4(turn[0] * p.scale.x, 0), Vec4(turn[1] * p.scale.y, 0), Vec4(turn[2] * p.scale.z, 0),
                 Vec4(p.pos, 1));
      p.world = i % kDepth ? places[i - 1].world * local : local;
    }
    benchmark::DoNotOptimize(places.data());
  }
}
BENCHMARK(MatrixProducts);

void MovingNodes(benchmark::State& state) {
  std::vector<Node*> nodes;
  // nodes.back() is reached only when i isn't a multiple of 8, so it is never asked of the empty
  // list. The chains have the same shape as in MatrixProducts.
  for (int i = 0; i < kDepth * kTrees; ++i) nodes.push_back(&Node::Create("n", i % kDepth ? nodes.back() : nullptr));
  float time = 0;
  for (auto _ : state) {
    time += 0.1f;
    // All nodes move before any world place is read. In a single loop, reads would fall between
    // the moves.
    for (Node* node : nodes) node->SetPos({time, 2, 3});
    for (Node* node : nodes) benchmark::DoNotOptimize(&node->World());
  }
  Lifecycle::DestroyEverything();
}
BENCHMARK(MovingNodes);

// ---- Assets found by name among 5,000, against a hash map.

struct Names {
  std::vector<std::string> hits, misses;
  Names() {
    for (int i = 0; i < 5000; ++i) {
      hits.push_back(fmt::format("Assets/Resources/Chr/Parts/{}/part_{}", i % 70, i));
      // A miss shares its whole length with a real name and differs only in the ending, so
      // comparing from the front can't rule it out early.
      misses.push_back(hits.back() + "_s");
    }
  }
  auto& Asked(bool hit) const { return hit ? hits : misses; }
};
const Names& AllNames() {
  static const Names names;
  return names;
}

void HashMap(benchmark::State& state) {
  auto& names = AllNames().Asked(state.range(0));
  TextMap<std::shared_ptr<TextAsset>> map;
  // The map always holds the hits, even when misses are asked for, so both cases search a full
  // table.
  for (auto& name : AllNames().hits) map[name] = std::make_shared<TextAsset>();
  size_t i = 0;
  for (auto _ : state) {
    // 1237 shares no factor with 5000, so the steps reach every name before one comes again, and
    // neighbours in the list don't follow each other. The indices begin 1237, 2474, 3711, 4948,
    // 1185.
    auto found = map.find(std::string_view(names[(i += 1237) % names.size()]));
    // Copying the pointer is deliberate: it counts a reference, as handing out an asset does.
    auto asset = found == map.end() ? nullptr : found->second;
    benchmark::DoNotOptimize(asset);
  }
}
BENCHMARK(HashMap)->ArgName("hit")->Arg(1)->Arg(0);

void AssetByName(benchmark::State& state) {
  auto& names = AllNames().Asked(state.range(0));
  std::vector<std::pair<std::string, std::string>> files;
  // The files carry an extension, but the names asked for below leave it out.
  for (auto& name : AllNames().hits) files.emplace_back(name + ".txt", "text");
  auto pack = OpenPack(files);
  // Every asset is asked for once beforehand, so work done at first use stays out of the timing
  // and out of the allocation count.
  for (auto& name : AllNames().hits) pack->Find<TextAsset>(name);
  size_t i = 0;
  const int64_t before = Heap::calls;
  for (auto _ : state) {
    auto asset = pack->Find<TextAsset>(names[(i += 1237) % names.size()]);
    benchmark::DoNotOptimize(asset);
  }
  // The sum over the whole run, not for each iteration. The limit of 0 thus forbids even a single
  // allocation in the loop.
  state.counters["allocations"] = static_cast<double>(Heap::calls - before);
}
BENCHMARK(AssetByName)->ArgName("hit")->Arg(1)->Arg(0);

// ---- A template of 200 buttons, against its bare parse and the same objects made by code.

struct Box : Component {
  Color color;
  std::string text;
  float size = 14;
  bool hit = true;
  // Ties the keys of the template's text to the members. ShopOf200 writes no "hit", so that one
  // keeps its default.
  static void Fields(FieldList& f) {
    f("color", &Box::color)("text", &Box::text)("size", &Box::size)("hit", &Box::hit);
  }
};
struct Press : Component {
  Ref<Box> target;
  int action = 0;
  static void Fields(FieldList& f) { f("target", &Press::target)("action", &Press::action); }
};

// The file, mapped as it comes from a pack.
AssetSource ShopOf200() {
  // The text names its components by type, so both have to be registered before a template is
  // loaded from it.
  Register<Box, Press>();
  std::string text = R"({"name":"Shop","children":[)";
  for (int i = 0; i < 200; ++i)
    text += fmt::format(
        R"({}{{"name":"Buy{}","pos":[{},20,0],"components":[{{"type":"Box","color":"#3A2F1CFF","text":"Buy","size":18}},)"
        R"({{"type":"Press","target":"/Shop/#{}","action":{}}}],"children":[{{"name":"Label","pos":[4,4,0]}}]}})",
        i ? "," : "", i, i * 30, i, i);
  // The archive goes into the source as well, because the path and the bytes are taken from it.
  auto archive = Archive::FromBytes(MakePack({{"Shop.prefab", text + "]}"}}));
  return {archive, archive->Files()[0].path, archive->Files()[0].bytes};
}

void ParseAndMake(benchmark::State& state) {
  AssetSource shop = ShopOf200();
  for (auto _ : state) {
    // The document isn't used any further. It stands for the parsing that a template can't avoid,
    // and the objects are then made by hand with the same values.
    JsonDocument document(shop.Text());
    Node& root = Node::Create("Shop");
    for (int i = 0; i < 200; ++i) {
      Node& button = Node::Create(fmt::format("Buy{}", i), &root);
      button.SetPos({i * 30, 20, 0});
      auto& box = button.Add<Box>();
      box.color = Rgb(0x3A2F1C);
      box.text = "Buy";
      box.size = 18;
      auto& press = button.Add<Press>();
      press.target = box;
      press.action = i;
      Node::Create("Label", &button).SetPos({4, 4, 0});
    }
    // Only the making is compared, so the clock stands still while the objects go. TemplateLoaded
    // treats its reset in the same way.
    state.PauseTiming();
    Lifecycle::DestroyEverything();
    state.ResumeTiming();
  }
}
BENCHMARK(ParseAndMake);

void TemplateLoaded(benchmark::State& state) {
  AssetSource shop = ShopOf200();
  for (auto _ : state) {
    auto loaded = Template::Load(shop);
    state.PauseTiming();
    loaded.reset();
    state.ResumeTiming();
  }
}
BENCHMARK(TemplateLoaded);

void TemplateCopied(benchmark::State& state) {
  // Loaded once, outside the timing. The template serves every iteration, although the copies made
  // from it are destroyed each time.
  auto shop = Template::Load(ShopOf200());
  for (auto _ : state) {
    shop->Make();
    state.PauseTiming();
    Lifecycle::DestroyEverything();
    state.ResumeTiming();
  }
}
BENCHMARK(TemplateCopied);

}  // namespace
