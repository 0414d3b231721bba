// Loads generated tables of realistic size into typed rows: with our reader, and with two JSON libraries that fill the
// same rows.
#include <benchmark/benchmark.h>

#include "benchmarks/heap.h"
#include "benchmarks/limits.h"
#include "data/columns.h"
#include "data/ordered_table.h"

#ifdef __x86_64__
#define RAPIDJSON_SSE2
#include <rapidjson/document.h>
#pragma GCC target("avx2,bmi,pclmul,lzcnt,popcnt")  // the instructions that simdjson is made for
// simdjson's on-demand reader is bound to one implementation at compile time, so it has to be
// named before simdjson.h is included. A processor without AVX2 can't run this build of the
// benchmark.
#define SIMDJSON_BUILTIN_IMPLEMENTATION haswell
#else
#include <rapidjson/document.h>
#endif
#include <simdjson.h>

namespace {

// ---- Rows like those of the game, each with its fields once for all readers.

struct Item {
  // The width of a field also decides its made-up values, because Writer::U looks at the size of
  // the type. One byte gets numbers below 100, two bytes below 3000 and four below 900000, so each
  // fits its field, signed ones too.
  uint32_t id = 0, resource = 0, icon = 0, sound[2] = {}, effect[2] = {}, loyalty = 0, brightness = 0;
  std::string name, remark;
  uint8_t kind = 0, slot = 0, race = 0, job = 0, countable = 0, levels[2] = {}, rank = 0, title = 0, stats[5] = {},
          rate = 0, souls = 0;
  uint16_t damage = 0, durability = 0, weight = 0, delay = 0, range = 0;
  int16_t defense = 0, bonus[6] = {};

  // C is the Writer when the text is made and one of the readers when it is loaded. The order of
  // these calls is therefore the order of the keys in the text, and Simdjson, which only searches
  // forward, depends on it. The id must stay first, since Writer numbers the first column of a
  // row.
  template <class C>
  static void Fields(C& c, Item& r) {
    c.U("ItemID", r.id);
    c.U("Ext", r.rate);
    c.S("strName", r.name);
    c.S("strDesc", r.remark);
    c.U("ItemResource", r.resource);
    c.U("ItemIcon", r.icon);
    c.U("SoundID1", r.sound[0]);
    c.U("SoundID2", r.sound[1]);
    c.U("Kind", r.kind);
    c.U("Slot", r.slot);
    c.U("Race", r.race);
    c.U("Class", r.job);
    c.I("Damage", r.damage);
    c.U("Delay", r.delay);
    c.U("Range", r.range);
    c.U("Weight", r.weight);
    c.I("Duration", r.durability);
    c.I("Ac", r.defense);
    c.U("Countable", r.countable);
    c.U("Effect1", r.effect[0]);
    c.U("Effect2", r.effect[1]);
    c.U("ReqLevel", r.levels[0]);
    c.U("ReqLevelMax", r.levels[1]);
    c.U("ReqRank", r.rank);
    c.U("ReqTitle", r.title);
    c.U("ReqStr", r.stats[0]);
    c.U("ReqSta", r.stats[1]);
    c.U("ReqDex", r.stats[2]);
    c.U("ReqIntel", r.stats[3]);
    c.U("ReqCha", r.stats[4]);
    c.I("FireR", r.bonus[0]);
    c.I("ColdR", r.bonus[1]);
    c.I("LightningR", r.bonus[2]);
    c.I("MagicR", r.bonus[3]);
    c.I("CurseR", r.bonus[4]);
    c.I("PoisonR", r.bonus[5]);
    c.U("BrightnessType", r.brightness);
    c.U("SoulCount", r.souls);
    c.U("ReqLoyalty", r.loyalty);
    c.U("ItemRate", r.rate);
  }
};

struct Skill {
  // Fields gives each index from 0 to 23 to one column, so a new column needs a larger array.
  uint32_t id = 0, values[24] = {};
  std::string name, description;

  template <class C>
  static void Fields(C& c, Skill& r) {
    c.U("SkillID", r.id);
    c.S("strName", r.name);
    c.S("strDescription", r.description);
    c.U("SelfAnimID1", r.values[0]);
    c.U("SelfAnimID2", r.values[1]);
    c.U("SelfFX1", r.values[2]);
    c.U("SelfPart1", r.values[3]);
    c.U("SelfFX2", r.values[4]);
    c.U("SelfPart2", r.values[5]);
    c.U("FlyingFX", r.values[6]);
    c.U("TargetFX", r.values[7]);
    c.U("TargetPart", r.values[8]);
    c.U("Target", r.values[9]);
    c.U("NeedLevel", r.values[10]);
    c.U("NeedSkill", r.values[11]);
    c.U("ExhaustMSP", r.values[12]);
    c.U("ExhaustHP", r.values[13]);
    c.U("NeedItem", r.values[14]);
    c.U("CastTime", r.values[15]);
    c.U("ReCastTime", r.values[16]);
    c.U("Type1", r.values[17]);
    c.U("Type2", r.values[18]);
    c.U("TypeCancelDuration", r.values[19]);
    c.U("ValidDist", r.values[20]);
    c.U("QuestID", r.values[21]);
    c.U("IconID", r.values[22]);
    c.U("SoulCount", r.values[23]);
  }
};

struct Text {
  uint32_t id = 0;
  std::string text;

  template <class C>
  static void Fields(C& c, Text& r) {
    c.U("TextID", r.id);
    c.S("TextString", r.text);
  }
};

// ---- Made-up tables. Most numbers are small or 0, as in the game's.

struct Writer {
  // Holds the whole table so far. It must not be empty when Name is called, which looks at its
  // last character.
  std::string text;
  uint32_t seed = 1;
  uint32_t id = 0;

  // A linear congruential generator whose product wraps at 32 bits. The division drops the low 16
  // bits, which repeat soonest. From seed 1 the next seed is 1015568748, which gives 15496, then
  // 108472, and with below = 3 the result is 1. The fixed seed makes the same tables in every run.
  // A below of 0 would divide by zero.
  uint32_t Next(uint32_t below) { return (seed = seed * 1664525 + 1013904223) / 65536 * 7 % below; }
  void Name(const char* name) {
    text += text.back() == '{' ? fmt::format("\"{}\":", name) : fmt::format(",\"{}\":", name);
  }
  template <class T>
  void U(const char* name, T&) {
    Name(name);
    // Only the first key of a row directly follows the brace, without a comma. That column becomes
    // the id and counts 1000, 2000, 3000 and so on, so ids are unique and ascending. In other
    // columns Next(3) leaves about a third at 0.
    bool first = text.ends_with("{\"" + std::string(name) + "\":");
    text += std::to_string(first     ? id += 1000
                           : Next(3) ? Next(sizeof(T) == 1   ? 100
                                            : sizeof(T) == 2 ? 3000
                                                             : 900000)
                                     : 0);
  }
  template <class T>
  void I(const char* name, T& field) {
    U(name, field);
  }
  void S(const char* name, std::string&) {
    static constexpr std::string_view kWords[] = {"Sword",  "of",      "the", "northern", "lake,",
                                                  "raises", "defence", "by",  "points",   "K\u0131l\u0131\u00E7"};
    // Columns such as strName get two words, and the others, such as strDesc and TextString, get 4
    // to 19. Names draw from the first nine words only, so the letters outside ASCII turn up just
    // in the long texts. No word needs escaping in JSON.
    bool brief = std::string_view(name).ends_with("Name");
    Name(name);
    text += '"';
    for (uint32_t words = brief ? 2 : 4 + Next(16); words; --words) (text += kWords[Next(brief ? 9 : 10)]) += ' ';
    text += '"';
  }
};

template <class Row>
const std::string& Table(int rows) {
  // There is one text for each Row type, made at the first call. The row count of that call holds
  // for good, and a later call with another number gets the same text.
  static const std::string text = [&] {
    Writer writer;
    writer.text = "[";
    for (int i = 0; i < rows; ++i) {
      Row row;
      writer.text += i ? ",\n{" : "{";
      Row::Fields(writer, row);
      writer.text += '}';
    }
    writer.text += ']';
    // simdjson reads in blocks beyond the end of its input, so it needs allocated room there. Load
    // passes the capacity on and so avoids a padded copy.
    writer.text.reserve(writer.text.size() + simdjson::SIMDJSON_PADDING);
    // A member of a local object isn't moved by a plain return. The copy would lose the spare
    // capacity reserved above.
    return std::move(writer.text);
  }();
  return text;
}

// ---- The readers.

struct Ours {
  template <class Row>
  static void Load(const std::string& text, OrderedTable<uint32_t, Row>& table) {
    CustomJSONFile file(text, "BENCH");
    Columns columns(file);
    while (columns.NextRow()) {
      Row row;
      Row::Fields(columns, row);
      // Reading the id beside the move is sound in either order: std::move is only a cast, and a
      // moved Row keeps its integer id.
      table.Put(row.id, std::move(row));
    }
  }
};

struct Simdjson {
  // A cursor into the text rather than a parsed tree. Its values are read once, going forward.
  simdjson::ondemand::object object;
  template <class T>
  void U(std::string_view name, T& field) {
    // find_field goes on from the last field read and doesn't return to the start, which is fast
    // as long as Fields asks in the order of the text. The conversion throws if the field is
    // missing or isn't an integer.
    field = static_cast<T>(int64_t(object.find_field(name)));
  }
  template <class T>
  void I(std::string_view name, T& field) {
    U(name, field);
  }
  // The view points into the parser's own buffer, so the assignment has to copy the characters.
  void S(std::string_view name, std::string& field) { field = std::string_view(object.find_field(name)); }

  template <class Row>
  static void Load(const std::string& text, OrderedTable<uint32_t, Row>& table) {
    static simdjson::ondemand::parser parser;  // keeps its memory from one load to the next
    auto document =
        parser.iterate(text.data(), text.size(), text.capacity());  // Writer leaves the room it wants behind the text
    for (auto value : document.get_array()) {
      Simdjson columns{value.get_object()};
      Row row;
      Row::Fields(columns, row);
      table.Put(row.id, std::move(row));
    }
  }
};

struct RapidJson {
  const rapidjson::Value& row;
  template <class T>
  void U(const char* name, T& field) {
    // operator[] compares the keys from the first member on, so a column far back in a row costs
    // more than an early one.
    field = static_cast<T>(row[name].GetInt64());
  }
  template <class T>
  void I(const char* name, T& field) {
    U(name, field);
  }
  void S(const char* name, std::string& field) { field.assign(row[name].GetString(), row[name].GetStringLength()); }

  template <class Row>
  static void Load(const std::string& text, OrderedTable<uint32_t, Row>& table) {
    rapidjson::Document document;
    // The whole tree is built before the first row is filled, so at its peak the heap holds both
    // the tree and the rows.
    document.Parse(text.data(), text.size());
    for (const auto& value : document.GetArray()) {
      RapidJson columns{value};
      Row row;
      Row::Fields(columns, row);
      table.Put(row.id, std::move(row));
    }
  }
};

// ---- The measurements.

constexpr int kItems = 60000, kSkills = 30000, kTexts = 60000;

struct Tables {
  OrderedTable<uint32_t, Item> items, variants;  // two tables with much the same columns, and the largest by far
  OrderedTable<uint32_t, Skill> skills;
  OrderedTable<uint32_t, Text> texts;
};

template <class Reader>
void LoadTables(benchmark::State& state) {
  // Besides counting, this makes all the texts before the clock starts. Items count twice because
  // they are loaded into two tables.
  size_t bytes = 2 * Table<Item>(kItems).size() + Table<Skill>(kSkills).size() + Table<Text>(kTexts).size();
  int64_t rows = 0, peak = 0;
  for (auto _ : state) {
    int64_t before = Heap::current;
    // The peak is set back to the present level, so that it shows this iteration alone.
    Heap::peak = before;
    auto tables = std::make_unique<Tables>();
    Reader::Load(Table<Item>(kItems), tables->items);
    Reader::Load(Table<Item>(kItems), tables->variants);
    Reader::Load(Table<Skill>(kSkills), tables->skills);
    Reader::Load(Table<Text>(kTexts), tables->texts);
    // Freeing the tables isn't part of loading. The heap is read while they still live but the
    // readers' locals are gone, and the last iteration's figures are the ones reported.
    state.PauseTiming();
    rows = Heap::current - before;
    peak = Heap::peak - before;
    tables.reset();
    state.ResumeTiming();
  }
  state.SetBytesProcessed(static_cast<int64_t>(bytes * state.iterations()));
  state.counters["text_MB"] = static_cast<double>(bytes) / 1e6;
  state.counters["rows_MB"] = static_cast<double>(rows) / 1e6;
  state.counters["peak_MB"] = static_cast<double>(peak) / 1e6;
}

// The part before a dot is a benchmark's name and the part after it is one of its counters.
// Renaming either has to be done here as well.
const Limits limits{{"LoadTables<Ours>", 1.5, "LoadTables<Simdjson>"},
                    {"LoadTables<Ours>", 0.2, "LoadTables<RapidJson>"},
                    {"LoadTables<Ours>.peak_MB", 2, "LoadTables<Ours>.rows_MB"}};

}  // namespace

BENCHMARK(LoadTables<Ours>)->Unit(benchmark::kMillisecond);
BENCHMARK(LoadTables<Simdjson>)->Unit(benchmark::kMillisecond);
BENCHMARK(LoadTables<RapidJson>)->Unit(benchmark::kMillisecond);
