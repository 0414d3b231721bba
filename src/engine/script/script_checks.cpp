// The commands of scripts that wait for something or look at it: the screen, the log, and values.
#include <malloc.h>
#include <sys/resource.h>

#include "engine/assets/asset.h"
#include "engine/base/text.h"
#include "engine/gpu/image_file.h"
#include "engine/platform/files.h"
#include "engine/scene/class_registry.h"
#include "engine/scene/node.h"
#include "engine/scene/scenes.h"
#include "engine/script/script.h"
#include "engine/script/script_log.h"
#include "engine/ui/controls.h"

namespace engine {
namespace {

// ---- The screen

void No(Script& script, ScriptWords words) {
  // A quoted word is looked for as shown text, a bare one as a name, id or point. An element that
  // is hidden, covered or off the screen counts as gone too, since FindSpot then gives no spot.
  const Target target(words[0].text, words[0].quoted);
  std::string whyNot;
  script.Await("it is still there", [&] { return !FindSpot(target, whyNot); });
}

// With three words the middle one must be "contains"; with two, the shown text must equal the last
// word. The reason is rewritten at each try, so it tells the latest state.
void ShowsText(Script& script, ScriptWords words) {
  const bool partly = words.size() > 2;
  if (partly && words[1].text != "contains") throw ScriptError("only \"contains\" may stand before the text");
  const Target target(words[0].text, words[0].quoted);
  const std::string& wanted = words.back().text;
  std::string why;
  script.Await(why, [&] {
    const auto spot = FindSpot(target, why);  // each time, since lists make their rows anew
    if (!spot) return false;
    const std::string shown = spot->node ? ShownText(*spot->node) : "";
    why = fmt::format("it shows \"{}\"", shown);
    return partly ? shown.find(wanted) != shown.npos : shown == wanted;
  });
}

// The element is looked up once, but its node and components are tested anew at each try, since it
// may go away meanwhile. Without a Toggle, on and off both fail; without a Control, usable and
// unusable do.
void Is(Script& script, ScriptWords words) {
  const Ref<Node> node = script.Find(words[0]).node;
  const std::string& wanted = words[1].text;
  const bool ofToggle = wanted == "on" || wanted == "off";
  if (!ofToggle && wanted != "usable" && wanted != "unusable") throw ScriptError("there is no such state");
  script.Await("it is not " + wanted, [&] {
    const auto toggle = node ? node->Get<Toggle>() : nullptr;
    const auto control = node ? node->Get<Control>() : nullptr;
    if (ofToggle) return toggle && toggle->IsOn() == (wanted == "on");
    return control && control->Usable() == (wanted == "usable");
  });
}

void InScene(Script& script, ScriptWords words) {
  std::string why;
  script.Await(why, [&] {
    why = fmt::format("the scene is \"{}\"", Scenes::Active().Name());
    return Scenes::Find(words[0].text).Valid();
  });
}

void Ends(Script& script, ScriptWords) {
  script.Await("the client goes on", [&] { return script.ClientHasQuit(); });
}

// ---- Screenshots

std::vector<Pixel> ReadScreenshot(const Script& script, const std::string& name) {
  const auto file = Files::Read(script.ScreenshotFile(name));
  if (!file) throw ScriptError("there is no screenshot " + name);
  return DecodeImage(std::as_bytes(std::span(*file)));
}

// By more than what moves a little in every frame, such as shades and dither.
bool LookDifferent(const Pixel& a, const Pixel& b) {
  // The channel that differs most decides: 100 against 116 still looks the same, 100 against 117
  // doesn't.
  constexpr int kNoticed = 16;
  return std::max({std::abs(a.r - b.r), std::abs(a.g - b.g), std::abs(a.b - b.b)}) > kNoticed;
}

void Differ(Script& script, ScriptWords words) {
  const auto one = ReadScreenshot(script, words[0].text);
  const auto other = ReadScreenshot(script, words[1].text);
  if (one.size() != other.size()) throw ScriptError("they are not of one size");
  size_t different = 0;
  for (size_t i = 0; i < one.size(); ++i) different += LookDifferent(one[i], other[i]);
  // For example, 50 of 1000 pixels make 5%, which is enough for a wanted 5, since just a smaller
  // share fails.
  const float percent = 100 * float(different) / float(one.size());
  LogInfo("[Script] {:.2f}% of {} and {} differ", percent, words[0].text, words[1].text);
  if (percent < words[2].Number()) throw ScriptError(fmt::format("only {:.2f}% of the pixels differ", percent));
}

// ---- The log

void Logged(Script& script, ScriptWords words) {
  // Each search starts after the line found last, so the same text asked for twice needs two
  // lines. The line found no longer counts as an error.
  script.Await("no such line was logged", [&] { return script.Log().FindNext(words[0].text); });
}

// Looks once, without waiting, through every line so far, those found by Logged included.
void NeverLogged(Script& script, ScriptWords words) {
  if (script.Log().Holds(words[0].text)) throw ScriptError("such a line was logged");
}

// ---- Values

struct ValueRow {
  bool takesArgument;
  std::function<std::string(const std::string&)> read;
};

std::map<std::string, ValueRow, std::less<>>& Values() {
  // Made at the first call, so that ScriptValue::Add works while the globals of other files are
  // still being built, in an order that isn't fixed.
  static std::map<std::string, ValueRow, std::less<>> values;
  return values;
}

// Takes a value's name and its argument off the words.
std::function<std::string()> TakeValue(Script& script, ScriptWords& words) {
  // The server isn't in the table, so the iterator may be the end and must not be read when
  // ofServer is set.
  const bool ofServer = words[0].text == "server";
  const auto found = Values().find(words[0].text);
  if (!ofServer && found == Values().end()) {
    std::string names = "server";
    for (const auto& [name, value] : Values()) names += " " + name;
    throw ScriptError("there is no such value, but these: " + names);
  }
  // For "count Toad == 3" the length is 2, the argument is "Toad", and the caller's words shrink
  // to "== 3". With a length of 1 the argument is the value's own name.
  const size_t length = ofServer || found->second.takesArgument ? 2 : 1;
  if (words.size() < length) throw ScriptError("the value takes an argument");
  const std::string argument = words[length - 1].text;
  words = words.subspan(length);
  if (ofServer) return [&script, argument] { return script.AskServer(argument); };
  return [found, argument] { return found->second.read(argument); };
}

// Waits until there is a value that `fits`.
std::string AwaitValue(Script& script, const std::function<std::string()>& read,
                       const std::function<bool(const std::string&)>& fits) {
  std::string value;
  std::string why;
  script.Await(why, [&] {
    // Just the reading is guarded: its ScriptError means to wait on, while one from the
    // comparison, such as an unknown operator, isn't caught here.
    try {
      value = read();
    } catch (const ScriptError& none) {
      why = none.what();
      return false;
    }
    why = "it is " + value;
    return fits(value);
  });
  return value;
}

// "0.5", or "2%" of what is wanted.
double Tolerance(const std::string& text, double wanted) {
  if (!text.ends_with('%')) return ScriptWord{text}.Number();
  // For a wanted -50, 2% gives 2 / 100 * 50 = 1. Without the absolute value the tolerance would be
  // negative and no number could be equal.
  return ScriptWord{text.substr(0, text.size() - 1)}.Number() / 100 * std::abs(wanted);
}

// The comparison is "OPERATOR WANTED [TOLERANCE]".
bool Compare(const std::string& value, ScriptWords comparison) {
  if (comparison.size() < 2) throw ScriptError("a comparison is missing");
  const std::string& sign = comparison[0].text;
  const std::string& wanted = comparison[1].text;
  if (sign == "contains") return value.find(wanted) != value.npos;
  const auto left = Parse<double>(value);
  const auto right = Parse<double>(wanted);
  const double tolerance = comparison.size() > 2 ? Tolerance(comparison[2].text, right.value_or(0)) : 0;
  // Two numbers are compared as such, so "1.0" equals "1"; otherwise the texts must be the same.
  const bool equal = left && right ? std::abs(*left - *right) <= tolerance : value == wanted;
  if (sign == "==") return equal;
  if (sign == "!=") return !equal;
  if (!left || !right) throw ScriptError(fmt::format("{} {} {} can't be told", value, sign, wanted));
  // The tolerance widens all four order checks: with 0.5, a value of 10.4 still passes as less
  // than 10.
  if (sign == "<") return *left < *right + tolerance;
  if (sign == "<=") return *left <= *right + tolerance;
  if (sign == ">") return *left > *right - tolerance;
  if (sign == ">=") return *left >= *right - tolerance;
  throw ScriptError("there is no such comparison");
}

void Check(Script& script, ScriptWords words) {
  // Must come first: it cuts the value off the words, and what is left is the comparison that the
  // lambda reads.
  const auto read = TakeValue(script, words);
  AwaitValue(script, read, [&](const std::string& value) { return Compare(value, words); });
}

std::string Read(Script& script, ScriptWords words) {
  // Any value fits, so this waits just until reading no longer throws.
  return AwaitValue(script, TakeValue(script, words), [](const std::string&) { return true; });
}

// The right side is evaluated first, so a variable isn't made or changed when the reading throws.
void Keep(Script& script, ScriptWords words) { script.variables[words[0].text] = Read(script, words.subspan(1)); }
void Print(Script& script, ScriptWords words) { LogInfo("[Script] {} = {}", words[0].text, Read(script, words)); }

void Figure(Script& script, ScriptWords words) {
  LogInfo("[Figure] {} {}", words[0].text, Read(script, words.subspan(1)));
}

size_t CountComponents(const std::string& className) {
  const ComponentClass* type = FindClass(className);  // unknown until the first is made
  // An unknown class counts as 0 and is no error, so a misspelled name gives 0 too.
  return type ? std::ranges::count_if(type->live, &Component::Listed) : 0;
}

size_t HeapBytes() {
  const auto heap = mallinfo2();
  // Blocks that malloc maps on their own aren't part of uordblks, so hblkhd is added.
  return heap.uordblks + heap.hblkhd;
}

long MostResidentMegabytes() {
  rusage usage{};
  getrusage(RUSAGE_SELF, &usage);
  // Linux gives the peak in kilobytes, so 204800 becomes 200. Being a peak, it doesn't fall when
  // memory is freed.
  return usage.ru_maxrss / 1024;
}

Vec3 PositionOf(const std::string& name) {
  // A name that isn't found throws, which makes a check wait for it. Of several nodes the first
  // counts, which for a KIND:NAME is the nearest to the camera.
  const auto nodes = FindNodes(name);
  if (nodes.empty()) throw ScriptError("nothing has that name");
  return nodes.front()->WorldPos();
}

const ScriptValue kValues[] = {
    {"count", CountComponents},
    {"assets", Asset::Alive},
    {"memory", HeapBytes},
    {"resident", MostResidentMegabytes},
    {"nodes", [](const std::string& name) { return FindNodes(name).size(); }},
    {"x", [](const std::string& name) { return PositionOf(name).x; }},
    {"y", [](const std::string& name) { return PositionOf(name).y; }},
    {"z", [](const std::string& name) { return PositionOf(name).z; }},
};

const ScriptCommand kCommands[] = {
    {"see", "PLACE", [](Script& script, ScriptWords words) { script.Find(words[0]); }},
    {"no", "PLACE", No},
    {"text", "PLACE [contains] TEXT", ShowsText},
    {"is", "PLACE on|off|usable|unusable", Is},
    {"scene", "NAME", InScene},
    {"differ", "SCREENSHOT OTHER PERCENT", Differ},
    {"ends", "", Ends},
    {"list", "", [](Script&, ScriptWords) { LogInfo("[Script] on the screen:\n{}", DescribeScreen()); }},
    {"log", "TEXT", Logged},
    {"nolog", "TEXT", NeverLogged},
    {"allow", "TEXT", [](Script& script, ScriptWords words) { script.Log().allowed.push_back(words[0].text); }},
    {"forbid", "TEXT", [](Script& script, ScriptWords words) { script.Log().forbidden.push_back(words[0].text); }},
    {"check", "VALUE [ARGUMENT] COMPARISON WANTED [TOLERANCE]", Check},
    {"keep", "NAME VALUE [ARGUMENT]", Keep},
    {"set", "NAME TEXT", [](Script& script, ScriptWords words) { script.variables[words[0].text] = words[1].text; }},
    {"figure", "NAME VALUE [ARGUMENT]", Figure},
    {"print", "VALUE [ARGUMENT]", Print},
};

}  // namespace

void ScriptValue::Add(std::string_view name, bool takesArgument, std::function<std::string(const std::string&)> read) {
  // A logic_error and not a ScriptError, since a doubled name is a mistake in the program and
  // nothing a script could wait for.
  if (!Values().try_emplace(std::string(name), ValueRow{takesArgument, std::move(read)}).second)
    throw std::logic_error(fmt::format("Two script values are called {}", name));
}

}  // namespace engine
