// Items and skills put together from tables of the game's size.
#include <benchmark/benchmark.h>

#include "benchmarks/limits.h"
#include "engine/base/random.h"
#include "model/items/item_database.h"
#include "model/skills/skill_database.h"
#include "support/game_tables.h"

namespace {

constexpr int kItems = 10000, kSkills = 5000;

// A table of rows, each from its number.
std::string Table(int count, auto row) {
  // A row gives its fields without braces. The comma goes before each row but the first, so a
  // count of 0 gives "[]".
  std::string text = "[";
  for (int i = 0; i < count; ++i) text += (i ? ",{" : "{") + row(i) + "}";
  return text + "]";
}

// Each item has a variant, every tenth a set and a skill that it triggers.
void ResolveItems(benchmark::State& state) {
  auto item = [](int i) {
    return fmt::format(R"("ItemID":{},"Ext":{},"strName":"Sword of the lake")", (i + 1) * 1000, i % 200);
  };
  // Spreads the variants over 200 extension groups: item 201 has Ext 1, and its variant has the
  // index 1 * 1,000,000 + 1 + 1 = 1,000,002 and points back to item 202,000.
  auto variant = [](int i) {
    return fmt::format(R"("ItemIndex":{},"ItemOrg":{})", i % 200 * 1'000'000 + i / 200 + 1, (i + 1) * 1000);
  };
  // The index is the id of every tenth item: set 1 has (10 + 1) * 1000 = 11,000, which is item
  // number 10. The skills below use the same numbers.
  auto set = [](int i) { return fmt::format(R"("SetIndex":{},"SetName":"Set {}")", (i * 10 + 1) * 1000, i); };
  auto skill = [](int i) { return fmt::format(R"("ItemID":{},"SkillID":{})", (i * 10 + 1) * 1000, 500'000 + i); };
  GameTables tables({{"ITEM_ORG", Table(kItems, item)},
                     {"ITEM_EXTENSION", Table(kItems, variant)},
                     {"SET_ITEM", Table(kItems / 10, set)},
                     {"ITEM_OP", Table(kItems / 10, skill)}});
  std::vector<uint32_t> ids;
  // The id of an item with its variant is the sum of both: item 201 gives 202,000 + 2 = 202,002.
  // The variant's part ends at 50, so it doesn't run into the next item's thousand.
  for (int i = 0; i < kItems; ++i) ids.push_back((i + 1) * 1000 + i / 200 + 1);
  engine::Random random(1);
  // Shuffles from the back, so that the lookups don't follow the order of the tables. The fixed
  // seed gives each run the same order.
  for (size_t i = ids.size(); i > 1; --i) std::swap(ids[i - 1], ids[random.Below(static_cast<int>(i))]);
  // Stops here when the tables didn't arrive, or the loop would time lookups that find nothing.
  if (!QelItemDatabase::Resolve(ids[0]).Ext) return state.SkipWithError("no such item");
  for (auto _ : state)
    for (uint32_t id : ids) benchmark::DoNotOptimize(QelItemDatabase::Resolve(id));
  // The rate is turned upside down into seconds for one item: an iteration of 2 ms over 10,000
  // items is shown as 200 ns.
  state.counters["each"] =
      benchmark::Counter(kItems, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}

// All skills anew, in steps: a frame has room for one.
void LoadSkills(benchmark::State& state) {
  auto skill = [](int i) {
    return fmt::format(R"("SkillID":{},"strName":"Blow","Type1":3,"Type2":4,"ExhaustItem1":{})", 101'001 + i, i);
  };
  auto type = [](int i) { return fmt::format(R"("SkillID":{},"Duration":{},"Radius":5)", 101'001 + i, i); };
  GameTables tables({{"SKILL_MAGIC_MAIN", Table(kSkills, skill)},
                     {"SKILL_MAGIC_3", Table(kSkills, type)},
                     {"SKILL_MAGIC_4", Table(kSkills, type)}},
                    {QelSkillDatabase::Invalidate});
  // Two loads whose longest steps took 3 and 5 ms give 3 ms. The start value is larger than a real
  // step can be.
  double longest = 1e9;  // in the quietest of the runs
  for (auto _ : state) {
    QelSkillDatabase::Invalidate();
    double step = 0;
    for (bool done = false; !done;) {
      const auto start = std::chrono::steady_clock::now();
      done = QelSkillDatabase::TickLoad();
      step = std::max(step, std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    }
    longest = std::min(longest, step);
  }
  // A load that stopped early would look fast, so the number of skills is checked before the
  // figure counts.
  if (QelSkillDatabase::Ordered().size() != kSkills) state.SkipWithError("skills are missing");
  state.counters["longest_step"] = longest;
}

BENCHMARK(ResolveItems)->Unit(benchmark::kMicrosecond);
BENCHMARK(LoadSkills)->Unit(benchmark::kMillisecond);
const Limits limits{{"ResolveItems.each", 300ns}, {"LoadSkills", 20ms}, {"LoadSkills.longest_step", 4ms}};

}  // namespace
