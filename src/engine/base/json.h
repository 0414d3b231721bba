// Plain JSON records: any struct with Fields, vectors of them, or single values.
#pragma once
#include "engine/assets/fields.h"

namespace engine {

struct JsonError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

namespace Json {

void ReadInto(std::string_view text, const FieldType&, void* value);  // throws JsonError for a broken text
std::string WriteFrom(const FieldType&, const void* value);

// None for an empty text. Missing members and members of a wrong kind keep their defaults, unknown ones are ignored.
template <class T>
std::optional<T> Read(std::string_view text) {
  if (text.empty()) return std::nullopt;
  T value{};
  ReadInto(text, detail::TypeOf<T>(), &value);
  return value;
}

template <class T>
std::string Write(const T& value) {
  return WriteFrom(detail::TypeOf<T>(), &value);
}

}  // namespace Json

}  // namespace engine
