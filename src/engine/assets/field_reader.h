// FieldReader: writes JSON values into fields. Serves plain records, templates, scenes and data assets.
// For sources only: it brings the JSON library.
#pragma once
#include <simdjson.h>

#include "engine/assets/fields.h"

namespace engine {

class FieldReader {
 public:
  using Value = simdjson::dom::element;

  std::function<Node*(std::string_view path)> findNode;      // not set: references stay none
  std::function<void(const std::string& problem)> complain;  // not set: what can't be used is left out without a word

  // A value of a wrong kind leaves the field as it is.
  void Read(Value, const FieldType&, void* field, std::span<const char* const> enumNames = {}) const;
  void ReadMembers(simdjson::dom::object, const FieldList&, void* record,
                   std::initializer_list<std::string_view> except = {}) const;

 private:
  void ReadArray(simdjson::dom::array, const FieldType&, void* field) const;
  void ReadReference(std::string_view path, const FieldType&, void* field) const;
  void ReadEnum(std::string_view text, const FieldType&, void* field, std::span<const char* const> names) const;
};

// For `complain`: writes each problem of a file to the log once.
std::function<void(const std::string& problem)> ProblemsOf(std::string_view file);

// The parsed text; what it gives is valid as long as the document. Throws JsonError.
class JsonDocument {
 public:
  explicit JsonDocument(std::string_view text);
  simdjson::dom::element Root() const { return _root; }

 private:
  simdjson::dom::parser _parser;
  simdjson::dom::element _root;
};

}  // namespace engine
