/*
 * Fills a record from JSON whose "type" member names the record's class; a text without that
 * member throws, and one that names another class returns false with the record untouched.
 */
#include "engine/assets/data_asset.h"

#include "engine/assets/field_reader.h"
#include "engine/base/json.h"

namespace engine {

bool detail::ReadDataAsset(const AssetSource& source, const std::type_info& type, const FieldList& fields,
                           void* record) {
  JsonDocument document(source.Text());
  simdjson::dom::object from;
  std::string_view name;
  if (document.Root().get(from) || from["type"].get(name)) throw JsonError("no data asset");
  if (name != ClassName(type)) return false;
  FieldReader reader;
  reader.complain = ProblemsOf(source.path);
  reader.ReadMembers(from, fields, record, {"type"});
  return true;
}

}  // namespace engine
