// Any text as a record. What was read and written comes back the same.
#include "engine/base/json.h"

using namespace engine;

namespace {

// Holds records of its own type in inner, so a text can nest as deep as the reader lets it. Fields
// ties the keys to the members for reading and writing alike.
struct Record {
  enum class Kind : uint8_t { Plain, Round };
  bool flag = false;
  int8_t tiny = 0;
  uint64_t large = 0;
  float number = 0;
  double exact = 0;
  std::string text;
  Kind kind = Kind::Plain;
  Vec3 place{0};
  Color color;
  Rect rect;
  std::vector<std::vector<float>> rows;
  std::vector<Record> inner;
  static void Fields(FieldList& f) {
    f("flag", &Record::flag)("tiny", &Record::tiny)("large", &Record::large)("number", &Record::number)("exact",
                                                                                                        &Record::exact);
    f("text", &Record::text).Enum("kind", &Record::kind, {"plain", "round"});
    f("place", &Record::place)("color", &Record::color)("rect", &Record::rect)("rows", &Record::rows)("inner",
                                                                                                      &Record::inner);
  }
};

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const char* bytes, size_t size) {
  try {
    if (auto record = Json::Read<Record>({bytes, size})) {
      // The input itself is no measure, since its spacing or order of keys may differ from what
      // Write makes. So the first written text is read and written once more, and these two texts
      // must match byte for byte.
      const std::string written = Json::Write(*record);
      if (Json::Write(*Json::Read<Record>(written)) != written) __builtin_trap();
    }
  } catch (const JsonError&) {
  }
  return 0;
}
