/*
 * Fills a ClientConfig from a JSON file and refuses values of the wrong type, size or range. Load
 * parses the file and hands each known key to KeyReader, whose overloads pick the check by the
 * type of the field. A failure anywhere ends the whole load with an error that names the file, so
 * no half-read settings are returned.
 */
#include "boot/client_config.h"

#include <simdjson.h>

namespace {

// Takes the known keys out of the file; one that is missing keeps its default.
class KeyReader {
 public:
  explicit KeyReader(const simdjson::dom::object& root) : _root(root) {}

  void operator()(const char* key, std::string& text) const {
    if (Find(key)) text = Take<std::string_view>(key, _value, "a text");
  }
  // A bool would also fit the number template below; this plain overload wins and so demands true
  // or false.
  void operator()(const char* key, bool& flag) const {
    if (Find(key)) flag = Take<bool>(key, _value, "true or false");
  }
  template <class T>
  void operator()(const char* key, T& number) const {
    if (Find(key)) number = Number<T>(key, _value);
  }
  template <size_t N>
  void operator()(const char* key, std::array<uint8_t, N>& table) const {
    if (!Find(key)) return;
    const auto values = Take<simdjson::dom::array>(key, _value, "a list");
    // A list of 8 for a table of 9 is refused, not padded.
    if (values.size() != N) throw Wrong(key, fmt::format("{} numbers", N));
    std::transform(values.begin(), values.end(), table.begin(),
                   [&](const auto& value) { return Number<uint8_t>(key, value); });
  }

 private:
  // Leaves what it finds in _value for the Take that follows, hence the mutable. A key set to null
  // counts as found and then fails in Take.
  bool Find(const char* key) const { return _root[key].get(_value) == simdjson::SUCCESS; }

  template <class T>
  static T Number(const char* key, const simdjson::dom::element& value) {
    constexpr uint64_t kMost = std::numeric_limits<T>::max();
    const auto expected = fmt::format("a number from 0 to {}", kMost);
    // Read as an unsigned 64-bit number, which already refuses negative numbers and fractions.
    const auto number = Take<uint64_t>(key, value, expected);
    // A port of 70000 exceeds 65535 and is refused here; the cast alone would turn it into 4464.
    if (number > kMost) throw Wrong(key, expected);
    return static_cast<T>(number);
  }
  template <class T>
  static T Take(const char* key, const simdjson::dom::element& value, std::string_view expected) {
    T result;
    if (value.get(result) != simdjson::SUCCESS) throw Wrong(key, expected);
    return result;
  }
  static std::runtime_error Wrong(const char* key, std::string_view expected) {
    return std::runtime_error(fmt::format("\"{}\" must be {}", key, expected));
  }

  // Not a copy: the object and the parser behind it must outlive the reader.
  const simdjson::dom::object& _root;
  mutable simdjson::dom::element _value;
};

// A key that isn't listed here is passed over without an error, so a misspelled one leaves the
// default in force.
void ReadKeys(const KeyReader& read, ClientConfig& config) {
  read("dataFolder", config.dataFolder);
  read("applicationFolder", config.applicationFolder);
  read("installedCode", config.installedCode);
  read("patchUrl", config.patchUrl);
  read("patchToken", config.patchToken);
  read("trustFile", config.trustFile);
  read("loginHost", config.loginHost);
  read("loginPort", config.loginPort);
  read("patchHost", config.patchHost);
  read("patchPort", config.patchPort);
  read("patchProbe", config.patchProbe);
  read("gamePort", config.gamePort);
  read("clientChecksum", config.clientChecksum);
  read("sendTable", config.sendTable);
  read("receiveTable", config.receiveTable);
  read("passwordKey", config.passwordKey);
  read("packetTrace", config.packetTrace);
}

}  // namespace

ClientConfig ClientConfig::Load(const std::string& file) {
  ClientConfig config;
  try {
    // Owns the memory that root points into, so it has to live until ReadKeys has copied the
    // values.
    simdjson::dom::parser parser;
    const simdjson::dom::object root = parser.load(file);
    ReadKeys(KeyReader(root), config);
  } catch (const std::exception& error) {
    throw std::runtime_error(fmt::format("Settings file {}: {}", file, error.what()));
  }
  return config;
}
