/*
 * Turns values into JSON by walking their type descriptions, with no code of its own for each
 * struct. WriteValue chooses a writer by kind; records and arrays call it again for their parts,
 * and everything is appended to one string. The value pointers carry no type, so the description
 * passed along must match the memory. Reading is left to FieldReader.
 */
#include "engine/base/json.h"

#include "engine/assets/field_reader.h"
#include "engine/base/text.h"

namespace engine {
namespace {

void WriteText(std::string& out, std::string_view text) {
  out += '"';
  for (char c : text) {
    if (c == '"' || c == '\\') {
      out += '\\';
      out += c;
    } else if (uint8_t(c) < 32)
      fmt::format_to(std::back_inserter(out), "\\u{:04x}", c);
    else
      out += c;
  }
  out += '"';
}

template <class T>
void WriteNumber(std::string& out, const void* value) {
  T number = *static_cast<const T*>(value);
  if constexpr (std::is_floating_point_v<T>)
    if (!std::isfinite(number) || number == 0) number = 0;  // JSON has no word for it, and none for -0
  fmt::format_to(std::back_inserter(out), "{}", number);
}

void WriteFloats(std::string& out, const void* value, std::initializer_list<const char*> names) {
  auto* floats = static_cast<const float*>(value);
  char before = '{';
  for (const char* name : names) {
    fmt::format_to(std::back_inserter(out), "{}\"{}\":", std::exchange(before, ','), name);
    WriteNumber<float>(out, floats++);
  }
  out += '}';
}

void WriteValue(std::string& out, const FieldType& type, const void* value, std::span<const char* const> enumNames);

void WriteRecord(std::string& out, const FieldList& list, const void* record) {
  char before = '{';
  for (const Field& field : list.fields) {
    out += std::exchange(before, ',');
    WriteText(out, field.name);
    out += ':';
    WriteValue(out, *field.type, static_cast<const char*>(record) + field.offset, field.enumNames);
  }
  // The opening brace is written only along with the first field, so a record without fields needs
  // both here.
  out += before == '{' ? "{}" : "}";
}

// Steps through the elements by their size in bytes, as their C++ type isn't known here.
void WriteArray(std::string& out, const FieldType& type, const void* value) {
  auto* element = static_cast<const char*>(type.data(value));
  out += '[';
  for (size_t i = 0, n = type.count(value); i < n; ++i, element += type.element->size) {
    if (i) out += ',';
    WriteValue(out, *type.element, element, {});
  }
  out += ']';
}

// Copies an enum of up to 8 bytes into the low end of a zeroed number, which relies on a
// little-endian processor. A value beyond the names, such as a one-byte -1 read as 255, is written
// as an empty text.
void WriteEnum(std::string& out, const FieldType& type, const void* value, std::span<const char* const> names) {
  uint64_t index = 0;
  std::memcpy(&index, value, type.size);
  WriteText(out, index < names.size() ? names[index] : "");
}

void WriteValue(std::string& out, const FieldType& type, const void* value, std::span<const char* const> enumNames) {
  using K = FieldType::Kind;
  // A new kind needs its case here: without one nothing is written after the name and the colon,
  // and the text is no longer JSON.
  switch (type.kind) {
    case K::Bool: out += *static_cast<const bool*>(value) ? "true" : "false"; return;
    case K::I8: return WriteNumber<int8_t>(out, value);
    case K::U8: return WriteNumber<uint8_t>(out, value);
    case K::I16: return WriteNumber<int16_t>(out, value);
    case K::U16: return WriteNumber<uint16_t>(out, value);
    case K::I32: return WriteNumber<int32_t>(out, value);
    case K::U32: return WriteNumber<uint32_t>(out, value);
    case K::I64: return WriteNumber<int64_t>(out, value);
    case K::U64: return WriteNumber<uint64_t>(out, value);
    case K::Float: return WriteNumber<float>(out, value);
    case K::Double: return WriteNumber<double>(out, value);
    case K::Text: return WriteText(out, *static_cast<const std::string*>(value));
    case K::Enum: return WriteEnum(out, type, value, enumNames);
    case K::Vec2: return WriteFloats(out, value, {"x", "y"});
    case K::Vec3: return WriteFloats(out, value, {"x", "y", "z"});
    case K::Vec4: return WriteFloats(out, value, {"x", "y", "z", "w"});
    case K::Color: return WriteFloats(out, value, {"r", "g", "b", "a"});
    case K::Rect: return WriteFloats(out, value, {"x", "y", "width", "height"});
    case K::AssetRef: return WriteText(out, *type.assetPath(value));
    case K::Record: return WriteRecord(out, type.record(), value);
    case K::Array: return WriteArray(out, type, value);
    case K::Node:
    case K::Component:
    case K::Asset:
    case K::Argument: out += "null";  // only files made by hand have these
  }
}

}  // namespace

// The text is parsed before Read starts, so one that fails to parse leaves the value untouched.
void Json::ReadInto(std::string_view text, const FieldType& type, void* value) {
  JsonDocument document(text);
  FieldReader().Read(document.Root(), type, value);
}

std::string Json::WriteFrom(const FieldType& type, const void* value) {
  std::string out;
  WriteValue(out, type, value, {});
  return out;
}

}  // namespace engine
