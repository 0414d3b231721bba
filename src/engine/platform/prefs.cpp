/*
 * Keeps small typed values in a map in memory, reads them from a text file on first use and writes
 * them back from a background thread. The public functions all go through one Store, whose _mutex
 * guards the map and the flags. Set, Delete and Rename only mark the map as changed. Save asks the
 * writer thread for a Flush, while Flush and Close write on the thread that calls them.
 */
#include "engine/platform/prefs.h"

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/base/threads.h"
#include "engine/platform/files.h"

namespace engine {
namespace {

using Value = std::variant<int, float, std::string>;
using Values = std::map<std::string, Value, std::less<>>;

constexpr auto kPause = std::chrono::milliseconds(500);

// The file has a line for each value: its type, its key and itself, with tabs between them.
constexpr std::string_view kTypes = "ift";

// The backslash must come first: done later, it would double the ones put in for newlines and
// tabs. Escaped keys and texts hold no raw tab or newline, so a line always splits into three
// fields.
std::string Escaped(std::string_view text) {
  return Replace(Replace(Replace(text, "\\", "\\\\"), "\n", "\\n"), "\t", "\\t");
}

// One pass from the left, so that a doubled backslash followed by n reads as a backslash and an n,
// not as a newline. A lone backslash at the very end stays as it is.
std::string Unescaped(std::string_view text) {
  std::string plain;
  for (std::size_t i = 0; i < text.size(); ++i) {
    const bool escaped = text[i] == '\\' && i + 1 < text.size();
    const char c = escaped ? text[++i] : text[i];
    plain += escaped && c == 'n' ? '\n' : escaped && c == 't' ? '\t' : c;
  }
  return plain;
}

std::string ToLines(const Values& values) {
  std::string lines;
  for (const auto& [key, value] : values) {
    const std::string text = value.index() == 2 ? Escaped(std::get<2>(value))
                                                : std::visit([](const auto& v) { return fmt::format("{}", v); }, value);
    // The index of the variant picks the letter, so the order of the types in Value and the
    // letters of kTypes must change together.
    lines += fmt::format("{}\t{}\t{}\n", kTypes[value.index()], Escaped(key), text);
  }
  return lines;
}

// A letter other than these three gives nothing, and FromLines counts the line as damaged.
std::optional<Value> ReadValue(std::string_view type, std::string_view text) {
  if (type == "i") return Parse<int>(text);
  if (type == "f") return Parse<float>(text);
  if (type == "t") return Unescaped(text);
  return {};
}

Values FromLines(std::string_view lines, const std::string& file) {
  Values values;
  int broken = 0;
  // Only lines that end in a newline are read. With "i\ta\t5\nf\tb" the value a is 5, and the
  // cut-off rest stays in `lines` and counts as one damaged line below.
  for (std::size_t end; (end = lines.find('\n')) != lines.npos; lines.remove_prefix(end + 1)) {
    const auto fields = Split(lines.substr(0, end), "\t");
    const auto value = fields.size() == 3 ? ReadValue(fields[0], fields[2]) : std::nullopt;
    if (value)
      values[Unescaped(fields[1])] = *value;
    else
      ++broken;
  }
  if (broken + !lines.empty() > 0) LogWarning("{}: {} damaged lines left out", file, broken + !lines.empty());
  return values;
}

class Store {
 public:
  static Store& Instance() {
    static Store store;
    return store;
  }
  ~Store() { Close(); }

  template <class T>
  T Get(std::string_view key, T otherwise) {
    std::lock_guard lock(_mutex);
    const auto found = Loaded().find(key);
    // Gives null when the value has another type: an int read as a float yields the default,
    // without conversion.
    const T* value = found == _values->end() ? nullptr : std::get_if<T>(&found->second);
    return value ? *value : otherwise;
  }

  bool Has(std::string_view key) {
    std::lock_guard lock(_mutex);
    return Loaded().contains(key);
  }

  void Set(std::string_view key, Value value) {
    std::lock_guard lock(_mutex);
    Loaded().insert_or_assign(std::string(key), std::move(value));
    _changed = true;
  }

  void Delete(std::string_view key) {
    std::lock_guard lock(_mutex);
    if (const auto found = Loaded().find(key); found != _values->end()) {
      _values->erase(found);
      _changed = true;
    }
  }

  // Renaming a key to itself must stop early, or the erase below would remove the value.
  void Rename(std::string_view key, std::string_view to) {
    std::lock_guard lock(_mutex);
    const auto found = Loaded().find(key);
    if (found == _values->end() || key == to) return;
    _values->insert_or_assign(std::string(to), std::move(found->second));
    // Inserting into a map leaves its iterators valid, so `found` still points at the old entry.
    _values->erase(found);
    _changed = true;
  }

  void Save() {
    std::lock_guard lock(_mutex);
    if (!_changed) return;
    _asked = true;
    if (!_started) _writer = Worker("Preferences", [this](std::stop_token stop) { WriteWhenAsked(stop); });
    _started = true;
    _wake.notify_one();
  }

  // Takes the text under _mutex but writes the file without it, so readers and setters don't wait
  // for the disk. _writing is taken before _mutex, and both at once only in that order.
  void Flush() {
    std::lock_guard writing(_writing);  // the latest values are written last
    std::string lines;
    {
      std::lock_guard lock(_mutex);
      _asked = false;
      // Cleared before the write: a change made meanwhile sets it again and isn't lost. When it is
      // set, _values is loaded, since the setters load first.
      if (!std::exchange(_changed, false)) return;
      lines = ToLines(*_values);
    }
    try {
      Files::Write(File(), lines);
    } catch (const std::exception& error) {
      LogWarning("Preferences not saved: {}", error.what());
      std::lock_guard lock(_mutex);
      // Nothing asks the writer again here; the next Save or Flush makes a new attempt.
      _changed = true;
    }
  }

  void Close() {
    _writer.Stop();
    Flush();
    std::lock_guard lock(_mutex);
    _started = _changed = false;
    _values.reset();
  }

 private:
  static std::string File() { return Files::Join(Files::DataFolder(), "preferences.txt"); }

  // The caller must hold _mutex. Without a file the map starts empty.
  Values& Loaded() {
    if (!_values) _values = FromLines(Files::Read(File()).value_or(""), File());
    return *_values;
  }

  void WriteWhenAsked(std::stop_token stop) {
    std::unique_lock lock(_mutex);
    // When a stop comes while a save is still asked for, the wait returns true, and it is written
    // before the thread ends.
    while (_wake.wait(lock, stop, [this] { return _asked; })) {
      lock.unlock();
      Flush();
      lock.lock();
      // The condition is never true, so only a stop cuts the pause short. Saves that come during
      // it are gathered into one write.
      _wake.wait_for(lock, stop, kPause, [] { return false; });
    }
  }

  std::mutex _mutex, _writing;
  std::condition_variable_any _wake;
  std::optional<Values> _values;
  bool _changed = false, _asked = false, _started = false;
  // Declared last and so destroyed first, before the members its thread uses.
  Worker _writer;
};

}  // namespace

int Prefs::Int(std::string_view key, int otherwise) { return Store::Instance().Get(key, otherwise); }
float Prefs::Float(std::string_view key, float otherwise) { return Store::Instance().Get(key, otherwise); }
std::string Prefs::Text(std::string_view key, std::string_view otherwise) {
  return Store::Instance().Get(key, std::string(otherwise));
}
bool Prefs::Has(std::string_view key) { return Store::Instance().Has(key); }
void Prefs::SetInt(std::string_view key, int value) { Store::Instance().Set(key, value); }
void Prefs::SetFloat(std::string_view key, float value) { Store::Instance().Set(key, value); }
void Prefs::SetText(std::string_view key, std::string_view value) { Store::Instance().Set(key, std::string(value)); }
void Prefs::Delete(std::string_view key) { Store::Instance().Delete(key); }
void Prefs::Rename(std::string_view key, std::string_view to) { Store::Instance().Rename(key, to); }
void Prefs::Save() { Store::Instance().Save(); }
void Prefs::Flush() { Store::Instance().Flush(); }
void Prefs::Close() { Store::Instance().Close(); }

}  // namespace engine
