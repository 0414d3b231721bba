/*
 * Parses a binary table of skin weights and copies the matching entry into a mesh. TryApply has
 * EnsureTable load the table on first use, and later calls share it until Reset drops it. Read
 * consumes its input from the front, field by field, so the order of the Take calls is the file
 * format. Paths go through Norm both when stored and when looked up, or the keys would not meet.
 */
#include "model/items/item_weights.h"

#include "engine/assets/assets.h"
#include "kit/guarded.h"

namespace {

constexpr std::string_view kMagic = "QWTB";
constexpr size_t kHeaderSize = 12;
// 4 * 2 bytes of bones and 4 * 1 of weights; ReadVertices has to consume exactly this much per
// vertex.
constexpr size_t kBytesPerVertex = 12;
constexpr uint32_t kVersion = 1;
constexpr uint32_t kMaxEntries = 20'000;
constexpr uint32_t kMaxVertices = 200'000;

std::optional<QelItemWeights::Table> table;

std::string_view Take(std::string_view& bytes, size_t size) {
  if (size > bytes.size()) throw std::runtime_error("it ends inside an entry");
  const std::string_view taken = bytes.substr(0, size);
  bytes.remove_prefix(size);
  return taken;
}

template <class T>
T Take(std::string_view& bytes) {
  T value;
  // Copied with memcpy because paths of odd length leave the numbers unaligned.
  std::memcpy(&value, Take(bytes, sizeof value).data(), sizeof value);
  return value;
}

std::vector<SkinWeight> ReadVertices(std::string_view bytes) {
  std::vector<SkinWeight> vertices(bytes.size() / kBytesPerVertex);
  for (SkinWeight& vertex : vertices) {
    for (uint16_t& bone : vertex.bone) bone = Take<uint16_t>(bytes);
    // Maps 0 to 255 onto 0 to 1: 51 becomes 0.2.
    for (float& weight : vertex.weight) weight = float(Take<uint8_t>(bytes)) / 255;
  }
  return vertices;
}

const QelItemWeights::Table& EnsureTable() {
  if (table) return *table;
  // Filled before the search, so a missing file leaves an empty table and isn't looked for again.
  table.emplace();
  if (const auto file = BuiltIn().Find<TextAsset>(QelItemWeights::ResourcePath))
    Guarded("[ItemGlb] Weight table unreadable", [&] { table = QelItemWeights::Read(file->text); });
  return *table;
}

}  // namespace

QelItemWeights::Table QelItemWeights::Read(std::string_view bytes) {
  if (bytes.size() < kHeaderSize || Take(bytes, kMagic.size()) != kMagic) return {};
  const auto version = Take<uint32_t>(bytes);
  const auto entries = Take<uint32_t>(bytes);
  if (version != kVersion || entries > kMaxEntries) return {};
  Table read;
  for (uint32_t i = 0; i < entries; ++i) {
    const auto pathLength = Take<uint16_t>(bytes);
    const std::string path = Norm(Take(bytes, pathLength));
    const auto vertices = Take<uint32_t>(bytes);
    // A count out of range ends the reading but keeps the entries before it.
    if (vertices < 1 || vertices > kMaxVertices) break;
    read[path] = ReadVertices(Take(bytes, vertices * kBytesPerVertex));
  }
  return read;
}

bool QelItemWeights::TryApply(Mesh& mesh, std::string_view assetPath) {
  if (assetPath.empty() || mesh.positions.empty()) return false;
  const Table& known = EnsureTable();
  const auto entry = known.find(Norm(assetPath));
  // Weights belong to vertices by index alone, so the counts must agree.
  if (entry == known.end() || entry->second.size() != mesh.positions.size()) return false;
  mesh.weights = entry->second;
  return true;
}

std::string QelItemWeights::Norm(std::string_view assetPath) { return Replace(assetPath, "\\", "/"); }

void QelItemWeights::Reset() { table.reset(); }
