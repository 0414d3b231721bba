// sources: src/data/zarn_json.cpp src/data/json_value.cpp src/engine/**/*.cpp
// Any bytes as JSON of unknown content.
#include "data/zarn_json.h"

extern "C" int LLVMFuzzerTestOneInput(const char* bytes, size_t size) {
  std::string_view text(bytes, size);
  QelZarnJson::Deserialize(text);
  if (auto rows = QelZarnJson::RowsFromText(text)) {
    for (const ZarnRow& row : *rows) {
      for (const auto& [key, value] : row) {
        QelZarnJson::S(row, key);
        QelZarnJson::I(row, key);
        QelZarnJson::U(row, key);
      }
    }
  }
  return 0;
}
