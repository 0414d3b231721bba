// sources: src/data/json_table_file.cpp src/data/json_value.cpp src/engine/base/text.cpp
// Any bytes as a game table: every value of every row is read as every kind.
#include "data/json_table_file.h"

extern "C" int LLVMFuzzerTestOneInput(const char* bytes, size_t size) {
  std::string text(bytes, size);
  try {
    CustomJSONFile file(text, "FUZZ");
    const JSONValue* values[] = {&file["a"], &file["ItemID"], &file["a name of more than 16 letters"]};
    while (file.NextRow()) {
      for (const JSONValue* value : values) {
        (void)value->ToString();
        for (const JSONValue& element : value->GetArray()) (void)element.GetObject();
        for (const auto& [key, member] : value->GetObject()) (void)member.GetArray();
        (void)(value->GetInt() + value->GetDouble() + value->GetUInt());
      }
    }
  } catch (const JSONFormatError&) {
  }
  return 0;
}
