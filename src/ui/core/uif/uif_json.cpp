/*
 * Turns the text of a layout file straight into QelUifFile records, in one pass and with no
 * document tree in between. Load fetches the text and turns failures into log lines, while
 * ParseFile lets them through to its caller. Inside Reader, File, Object and Members walk the
 * brackets and hand each key to the converter for its field. They share the position _at: whatever
 * reads a value leaves _at just behind it, so a member's handler has to consume one value even
 * when nobody wants it.
 */
#include "ui/core/uif/uif_json.h"

#include "boot/pack.h"
#include "data/json_value.h"
#include "engine/base/log.h"
#include "engine/base/text.h"

namespace {

struct Nested {};  // an object or a list that nobody wanted
using Value = std::variant<std::monostate, bool, int64_t, double, std::string, Nested>;

bool IsDigit(char c) { return c >= '0' && c <= '9'; }

// Reads from the front to the back, straight into the records. Commas before a closing bracket and whatever follows the
// first value are accepted; of members with the same name the last one counts.
class Reader {
 public:
  explicit Reader(std::string_view text) : _text(text) {}

  std::optional<QelUifFile> File() {
    if (Next() != '{') {
      // A text that begins with some other value is still read through, so that a malformed one
      // throws instead of passing as merely none. An empty text gives none.
      if (_at < _text.size()) AnyValue();
      return {};
    }
    QelUifFile file;
    Members([&](std::string_view key) {
      if (key == "source") return void(file.source = Text());
      if (key == "formatVersion") return void(file.formatVersion = Whole<int32_t>());
      if (key == "root") return void(file.root = Object<QelUifNode>());
      AnyValue();
    });
    return file;
  }

 private:
  // Objects and lists both count. The file's object is level 1, the root 2, its list of children
  // 3, a child 4, so elements can nest 100 deep.
  static constexpr int kDeepest = 200;  // far beyond any layout, and no danger to the stack

  void Read(QelUifNode& node, std::string_view key) {
    if (key == "type") return void(node.type = Text());
    if (key == "id") return void(node.id = Text());
    if (key == "region") return void(node.region = Object<QelUifRegion>());
    if (key == "style") return void(node.style = Whole<int32_t>());
    if (key == "reserved") return void(node.reserved = Whole<int32_t>());
    if (key == "tooltip") return void(node.tooltip = Text());
    if (key == "texture") return void(node.texture = Text());
    if (key == "uv") return void(node.uv = List<float>([this] { return Fraction(); }));
    if (key == "animFrame") return void(node.animFrame = Fraction());
    if (key == "text") return void(node.text = Text());
    if (key == "font") return void(node.font = Text());
    if (key == "fontHeight") return void(node.fontHeight = Whole<int32_t>());
    if (key == "fontFlags") return void(node.fontFlags = Whole<int32_t>());
    // Needs 64 bits: opaque white, 0xFFFFFFFF, is 4294967295, which Whole<int32_t> would refuse.
    if (key == "color") return void(node.color = Whole<int64_t>());
    if (key == "clickRegion") return void(node.clickRegion = List<int32_t>([this] { return Whole<int32_t>(); }));
    if (key == "children") return Children(node);
    AnyValue();
  }

  void Read(QelUifRegion& region, std::string_view key) {
    static constexpr std::pair<std::string_view, int32_t QelUifRegion::*> kMembers[] = {
        {"left", &QelUifRegion::left},     {"top", &QelUifRegion::top},     {"right", &QelUifRegion::right},
        {"bottom", &QelUifRegion::bottom}, {"width", &QelUifRegion::width}, {"height", &QelUifRegion::height}};
    for (auto& [name, member] : kMembers)
      if (key == name) return void(region.*member = Whole<int32_t>());
    AnyValue();
  }

  // None when the value is something else.
  template <class Record>
  std::optional<Record> Object() {
    // The unwanted value has to be passed over, or Members would look for the next comma in the
    // middle of it.
    if (Next() != '{') {
      AnyValue();
      return std::nullopt;
    }
    Record record;
    Members([&](std::string_view key) { Read(record, key); });
    return record;
  }

  template <class T, class F>
  std::vector<T> List(F element) {
    std::vector<T> list;
    if (Next() != '[') {
      AnyValue();
      return list;
    }
    Elements([&] { list.push_back(element()); });
    return list;
  }

  void Children(QelUifNode& node) {
    // A second list of children replaces the first instead of adding to it. Entries that are no
    // objects are dropped: [{}, null, {}] gives two children.
    node.children.clear();
    if (Next() != '[') return void(AnyValue());
    Elements([&] {
      if (auto child = Object<QelUifNode>()) node.children.push_back(std::move(*child));
    });
  }

  // ---- Grammar

  [[noreturn]] void Fail(std::string_view what) const {
    throw std::runtime_error(fmt::format("{} at {}", what, Units(_text.substr(0, _at))));
  }

  // The next character that is no space, or 0 at the end.
  char Next() {
    // Only peeks: _at moves past spaces and stays on the character found. Printable ASCII is
    // answered at once; the rest goes through TakeChar, so that a space of several bytes is
    // skipped as a whole.
    while (_at < _text.size()) {
      if (_text[_at] > ' ' && _text[_at] < 127) return _text[_at];
      std::string_view rest = _text.substr(_at);
      if (!IsSpace(TakeChar(rest))) return _text[_at];
      _at = _text.size() - rest.size();
    }
    return 0;
  }

  // From an opening bracket to behind the closing one.
  template <class F>
  void Enclosed(char close, const char* problem, F each) {
    if (++_depth > kDeepest) Fail("Nested too deep");
    // The ++_at steps over the opening bracket in the first round and over a comma in later ones.
    // In [1,] the second round finds the closing bracket and stops before each() is called, which
    // is also how an empty list ends.
    do {
      ++_at;
      if (Next() == close) break;
      each();
    } while (Next() == ',');
    if (Next() != close) Fail(problem);
    ++_at;
    --_depth;
  }

  template <class F>
  void Members(F take) {
    Enclosed('}', "Expected ',' or '}'", [&] {
      std::string key = Quoted();
      if (Next() != ':') Fail("Expected ':'");
      ++_at;
      take(std::string_view(key));
    });
  }

  template <class F>
  void Elements(F take) {
    Enclosed(']', "Expected ',' or ']'", take);
  }

  // A text without an end goes on to the end of the file.
  std::string Quoted() {
    if (Next() != '"') Fail("Expected string");
    size_t start = ++_at;
    while (_at < _text.size() && _text[_at] != '"') {
      // The order of these tests counts: substr throws when it starts beyond the end, and only
      // after a u has been seen does _at + 2 surely lie within the text.
      if (_text[_at] == '\\' && _text.substr(_at + 1, 1) == "u" && !IsUnit(_text.substr(_at + 2, 4)))
        Fail("Invalid escape");
      // An escape takes two steps, so that an escaped quote doesn't end the text. A backslash as
      // the very last character leads one beyond the end, which the min below takes back.
      _at += _text[_at] == '\\' ? 2 : 1;
    }
    _at = std::min(_at, _text.size());
    std::string text = DecodeJsonText(_text.substr(start, _at - start));
    _at = std::min(_at + 1, _text.size());
    return text;
  }
  static bool IsUnit(std::string_view digits) {
    return digits.size() == 4 && digits.find_first_not_of("0123456789abcdefABCDEF") == digits.npos;
  }

  Value AnyValue() {
    char first = Next();
    if (first == '{') {
      Members([this](std::string_view) { AnyValue(); });
      return Nested();
    }
    if (first == '[') {
      Elements([this] { AnyValue(); });
      return Nested();
    }
    if (first == '"') return Quoted();
    if (first == 't' || first == 'f' || first == 'n') return Literal();
    // Any other character is left to Number, so a stray one is reported as an invalid number.
    if (first) return Number();
    return {};
  }

  Value Literal() {
    auto take = [this](std::string_view word) { return _text.substr(_at).starts_with(word) && (_at += word.size()); };
    if (take("true")) return true;
    if (take("false")) return false;
    if (take("null")) return {};
    Fail("Invalid literal");
  }

  Value Number() {
    size_t start = _at;
    auto take = [this](std::string_view any) {
      return _at < _text.size() && any.find(_text[_at]) != any.npos && ++_at;
    };
    auto digits = [this] {
      while (_at < _text.size() && IsDigit(_text[_at])) ++_at;
    };
    take("-");
    digits();
    bool whole = true;
    if (take(".")) {
      digits();
      whole = false;
    }
    if (take("eE")) {
      take("+-");
      digits();
      whole = false;
    }
    std::string_view number = _text.substr(start, _at - start);
    // A whole number that Parse can't give as int64_t is tried again as double; 1.5 and 1e3 go to
    // double at once.
    if (whole)
      if (auto value = Parse<int64_t>(number)) return *value;
    if (auto value = Parse<double>(number)) return *value;
    // Back to the beginning, so that the error names the place where the number starts and not
    // where it ends.
    _at = start;
    Fail("Invalid number");
  }

  // ---- Values of one kind, from whatever stands there

  std::string Text() {
    Value value = AnyValue();
    if (auto text = std::get_if<std::string>(&value)) return std::move(*text);
    if (auto truth = std::get_if<bool>(&value)) return *truth ? "True" : "False";
    if (auto whole = std::get_if<int64_t>(&value)) return std::to_string(*whole);
    if (auto number = std::get_if<double>(&value)) return fmt::format("{}", *number);
    return {};
  }

  // Fractions go to the nearest whole number, halves to the even one.
  template <class T>
  T Whole() {
    Value value = AnyValue();
    if (auto whole = std::get_if<int64_t>(&value); whole && std::in_range<T>(*whole)) return T(*whole);
    if (auto truth = std::get_if<bool>(&value)) return *truth;
    if (auto text = std::get_if<std::string>(&value))
      if (auto number = Parse<T>(*text)) return *number;
    // One above the largest T, reached by way of half of it because a double can't hold the
    // largest int64_t exactly. For int32_t: 2147483647 / 2 + 1 = 1073741824, doubled 2147483648.
    // NaN fails both comparisons below and so ends in Fail.
    constexpr double kEnd = double(std::numeric_limits<T>::max() / 2 + 1) * 2;
    if (auto number = std::get_if<double>(&value))
      if (double whole = RoundEven(*number); whole >= -kEnd && whole < kEnd) return T(whole);
    if (value.index() == 0) return 0;
    Fail("Expected a whole number");
  }

  float Fraction() {
    Value value = AnyValue();
    if (auto whole = std::get_if<int64_t>(&value)) return float(*whole);
    // 1e39 is a valid double but too large for float: it ends in Fail instead of becoming
    // infinite.
    if (auto number = std::get_if<double>(&value); number && std::abs(*number) <= std::numeric_limits<float>::max())
      return float(*number);
    if (auto truth = std::get_if<bool>(&value)) return *truth;
    if (auto text = std::get_if<std::string>(&value))
      if (auto number = Parse<float>(*text)) return *number;
    if (value.index() == 0) return 0;
    Fail("Expected a number");
  }

  std::string_view _text;
  size_t _at = 0;
  int _depth = 0;
};

}  // namespace

std::optional<QelUifFile> QelUifJson::ParseFile(std::string_view text) { return Reader(text).File(); }

std::optional<QelUifFile> QelUifJson::Load(std::string_view path, std::string_view missing, std::string_view broken) {
  auto text = QelPack::Load<TextAsset>(path);
  if (!text) {
    LogError(missing);
    return std::nullopt;
  }
  try {
    auto file = ParseFile(text->text);
    // A text that is no object, and a root that is null or of another kind, also end up at the "no
    // root" line below.
    if (file && file->root) return file;
    LogError("{}no root", broken);
  } catch (const std::runtime_error& error) {
    LogError("{}{}", broken, error.what());
  }
  return std::nullopt;
}
