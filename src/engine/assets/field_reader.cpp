/*
 * Turns parsed JSON into raw writes at field addresses, steered by the FieldType of each field.
 * Read picks the setter by kind and is called again by ReadMembers for records and by ReadArray
 * for vectors, so nested data needs no code of its own. Member names, enum words, assets and
 * references that lead nowhere are reported through `complain`, if it is set, and reading goes on
 * with the next value.
 */
#include "engine/assets/field_reader.h"

#include <charconv>

#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/scene/node.h"

namespace engine {

using simdjson::dom::array;
using simdjson::dom::object;
using Value = FieldReader::Value;

JsonDocument::JsonDocument(std::string_view text) {
  if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);  // a byte-order mark
  auto error = _parser.parse(text.data(), text.size()).get(_root);
  // simdjson refuses a text that isn't valid UTF-8, so that one error gets a second try. Its
  // strings are copied into the parser's own buffer, so `repaired` may go at the end of the block.
  if (error == simdjson::UTF8_ERROR) {
    std::string repaired = Repaired(std::string(text));
    error = _parser.parse(repaired).get(_root);
  }
  if (error) throw JsonError(simdjson::error_message(error));
}

std::function<void(const std::string&)> ProblemsOf(std::string_view file) {
  return [file = std::string(file)](const std::string& problem) {
    constexpr size_t kMostProblems = 2000;  // a file from outside may hold any number
    // One set for all files, so the limit counts their lines together: after 2000 different ones
    // nothing more is logged.
    static auto& told = *new TextSet;
    std::string line = fmt::format("[Scene] {}: {}", file, problem);
    if (told.size() < kMostProblems && told.insert(line).second) LogWarning(line);
  };
}

namespace {

// A number comes as int64, as uint64 when it is above the int64 range, or as a double, whose
// fraction is cut: 3.7 gives 3. What T can't hold is dropped, not wrapped: 300 leaves a uint8_t as
// it was. The bound of 9e18 is tested before the cast, since converting a double beyond int64 is
// undefined.
template <class T>
void SetWhole(Value value, void* field) {
  int64_t whole;
  uint64_t large;
  double fraction;
  if (!value.get(whole)) {
    if (std::in_range<T>(whole)) *static_cast<T*>(field) = T(whole);
  } else if (!value.get(large)) {
    if (std::in_range<T>(large)) *static_cast<T*>(field) = T(large);
  } else if (!value.get(fraction) && std::abs(fraction) < 9e18 && std::in_range<T>(int64_t(fraction))) {
    *static_cast<T*>(field) = T(int64_t(fraction));
  }
}

// Json is the type asked of the parser, T that of the field: a float is read as double, then
// narrowed.
template <class T, class Json = T>
void Set(Value value, void* field) {
  Json read;
  if (!value.get(read)) *static_cast<T*>(field) = T(read);
}

// [1, 2, 3] or {"x":1, "y":2, "z":3}
void SetFloats(Value value, void* field, size_t count, std::span<const std::string_view> names) {
  auto* floats = static_cast<float*>(field);
  // Values past the last float are dropped. For a Vec2 the key "z" gives 2 and is ignored; an
  // unknown key gives 4, which is too far for every count. Floats that aren't mentioned keep their
  // value.
  auto put = [&](size_t at, Value one) {
    if (at < count) Set<float, double>(one, floats + at);
  };
  if (array list; !value.get(list)) {
    size_t at = 0;
    for (Value one : list) put(at++, one);
  } else if (object members; !value.get(members)) {
    for (auto member : members) put(size_t(std::ranges::find(names, member.key) - names.begin()), member.value);
  }
}

constexpr std::string_view kAxes[] = {"x", "y", "z", "w"}, kChannels[] = {"r", "g", "b", "a"},
                           kSides[] = {"x", "y", "width", "height"};

// "#3A2F1CFF"; the last two digits may be missing
void SetColor(Value value, void* field) {
  std::string_view text;
  if (value.get(text)) return SetFloats(value, field, 4, kChannels);
  uint32_t rgba = 0;
  // Parsing starts behind the '#' and must reach the end, so a single character that is no hex
  // digit refuses the whole text.
  const char *begin = text.data() + 1, *end = text.data() + text.size();
  if ((text.size() != 7 && text.size() != 9) || text[0] != '#' || std::from_chars(begin, end, rgba, 16).ptr != end)
    return;
  // "#3A2F1C" is read as 0x3A2F1C and becomes 0x3A2F1CFF, which is full alpha.
  if (text.size() == 7) rgba = rgba << 8 | 255;
  *static_cast<Color*>(field) = Rgb(rgba >> 8, float(rgba & 255) / 255);
}

void SetArgument(Value value, void* field) {
  auto& argument = *static_cast<CallArgument*>(field);
  // A fraction, or a whole number beyond int, fits none of the three cases and leaves the argument
  // as it was.
  if (value.is_bool())
    argument = bool(value);
  else if (int64_t number; !value.get(number) && std::in_range<int>(number))
    argument = int(number);
  else if (std::string_view text; !value.get(text))
    argument = std::string(text);
}

}  // namespace

void FieldReader::Read(Value value, const FieldType& type, void* field, std::span<const char* const> enumNames) const {
  using K = FieldType::Kind;
  std::string_view text;
  switch (type.kind) {
    case K::Bool: return Set<bool>(value, field);
    case K::I8: return SetWhole<int8_t>(value, field);
    case K::U8: return SetWhole<uint8_t>(value, field);
    case K::I16: return SetWhole<int16_t>(value, field);
    case K::U16: return SetWhole<uint16_t>(value, field);
    case K::I32: return SetWhole<int32_t>(value, field);
    case K::U32: return SetWhole<uint32_t>(value, field);
    case K::I64: return SetWhole<int64_t>(value, field);
    case K::U64: return SetWhole<uint64_t>(value, field);
    case K::Float: return Set<float, double>(value, field);
    case K::Double: return Set<double>(value, field);
    case K::Vec2: return SetFloats(value, field, 2, kAxes);
    case K::Vec3: return SetFloats(value, field, 3, kAxes);
    case K::Vec4: return SetFloats(value, field, 4, kAxes);
    case K::Rect: return SetFloats(value, field, 4, kSides);
    case K::Color: return SetColor(value, field);
    case K::Argument: return SetArgument(value, field);
    case K::Array:
      if (array list; !value.get(list)) ReadArray(list, type, field);
      return;
    case K::Record:
      if (object members; !value.get(members)) ReadMembers(members, type.record(), field);
      return;
    default: break;
  }
  // The kinds that are left all come as a string. An empty asset path counts as none given and
  // isn't reported.
  if (value.get(text)) return;
  if (type.kind == K::Text)
    *static_cast<std::string*>(field) = text;
  else if (type.kind == K::Enum)
    ReadEnum(text, type, field, enumNames);
  else if (type.kind == K::Node || type.kind == K::Component)
    ReadReference(text, type, field);
  else if (!text.empty() && !type.setAsset(field, text) && complain)
    complain(fmt::format("there is no \"{}\"", text));
}

void FieldReader::ReadMembers(object members, const FieldList& list, void* record,
                              std::initializer_list<std::string_view> except) const {
  const auto& fields = list.fields;
  size_t at = 0;  // files mostly hold the members in the order of the table
  for (auto [name, value] : members) {
    if (std::ranges::count(except, name)) continue;
    // The search starts at the field matched last and wraps round; `tried` ends it after one full
    // turn. With fields a, b, c and `at` on b, finding a compares b, c, a. An unknown name leaves
    // `at` where it was, and an empty table is never indexed.
    size_t tried = 0;
    for (; tried < fields.size() && fields[at].name != name; ++tried)
      if (++at == fields.size()) at = 0;
    if (tried < fields.size())
      Read(value, *fields[at].type, static_cast<char*>(record) + fields[at].offset, fields[at].enumNames);
    else if (complain)
      complain(fmt::format("no field \"{}\"", name));
  }
}

void FieldReader::ReadArray(array list, const FieldType& type, void* field) const {
  size_t count = 0;
  for ([[maybe_unused]] Value one : list) ++count;
  char* at = static_cast<char*>(type.resize(field, 0));
  at = static_cast<char*>(type.resize(field, count));  // emptied first: missing members get their defaults
  // `at` stays valid through the loop, as reading an element may resize vectors inside it but not
  // this one.
  for (Value one : list) {
    Read(one, *type.element, at);
    at += type.element->size;
  }
}

void FieldReader::ReadEnum(std::string_view text, const FieldType& type, void* field,
                           std::span<const char* const> names) const {
  // The position in the names is the value: with "simple", "sliced", "filled", the text "filled"
  // stores 2. The enumerators must therefore count up from 0 in the order of the names. The copy
  // takes the first type.size bytes of the int64, which are its low ones on a little-endian
  // machine.
  int64_t index = std::ranges::find(names, text) - names.begin();
  if (index < std::ssize(names))
    std::memcpy(field, &index, type.size);
  else if (complain)
    complain(fmt::format("no value \"{}\"", text));
}

// The path names a node even when the field wants a component, which is then looked for on that
// node. An empty path leaves the field alone, but one that leads nowhere sets it to none, whatever
// a default had put there.
void FieldReader::ReadReference(std::string_view path, const FieldType& type, void* field) const {
  if (!findNode || path.empty()) return;
  Object* object = findNode(path);
  if (object && type.component) object = detail::FindOn(static_cast<Node&>(*object), *type.component());
  type.setObject(field, object);
  if (!object && complain) complain(fmt::format("nothing fits at \"{}\"", path));
}

}  // namespace engine
