/*
 * Finds the object events of a map from three sources in turn: the map's packed text, the built-in
 * asset and the rows of a table. A file counts only if it holds an open gate with an index above
 * 0; otherwise the next source is tried. The table comes last, needs a zone id of at least 1 and
 * is returned with or without a gate.
 */
#include "world/object_events.h"

#include "boot/pack.h"
#include "data/zarn_json.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "model/zones/zone_catalog.h"
#include "world/map_data_files.h"

namespace {

using Keys = std::initializer_list<std::string_view>;

struct EventsFile {
  std::vector<ObjectEvent> events;
  static void Fields(FieldList& f) { f("events", &EventsFile::events); }
};

// One usable gate lets the whole list through, other objects included. Absent or empty text gives
// an empty list silently; the warning is for text that fails to parse.
std::vector<ObjectEvent> EventsWithGate(const std::shared_ptr<TextAsset>& text, std::string_view mapId) {
  if (!text || text->text.empty()) return {};
  const auto file = ParseMapJson<EventsFile>(text->text);
  if (!file) LogWarning("[Warp] The object events of map '{}' can't be read.", mapId);
  const auto isGate = [](const ObjectEvent& event) { return event.IsOpenGate() && event.index > 0; };
  return file && std::ranges::any_of(file->events, isGate) ? file->events : std::vector<ObjectEvent>();
}

// Tables of different ages spell their columns differently. The first spelling that the row has counts.
int32_t Whole(const ZarnRow& row, Keys keys, int32_t otherwise = 0) {
  for (std::string_view key : keys)
    if (row.contains(key)) return QelZarnJson::I(row, key, otherwise);
  return otherwise;
}

float Number(const ZarnRow& row, Keys keys) {
  for (std::string_view key : keys) {
    const auto value = row.find(key);
    // Unlike in Whole, a column that is present but null is passed over: with "fPosX" null and "x"
    // holding 12.5, the result is 12.5. Text that isn't a number ends the search with 0.
    if (value != row.end() && !value->second.As<std::monostate>())
      return Parse<float>(QelZarnJson::S(row, key)).value_or(0);
  }
  return 0;
}

std::vector<ObjectEvent> EventsFromTable(int zoneId) {
  const std::string table = "OBJECT_EVENT";
  if (!QelZarnJson::HasRows(table) && !QelPack::Load<TextAsset>("Data/Zarn/" + table)) return {};
  std::vector<ObjectEvent> events;
  for (const ZarnRow& row : QelZarnJson::Rows(table)) {
    // A row with none of these columns gives 0 and is skipped, as LoadObjectEvents asks only for
    // zones from 1 up.
    if (Whole(row, {"ZoneID", "ZoneId", "zoneId", "SourceZoneID"}) != zoneId) continue;
    // A missing status column counts as active, so a gate from such a table is open. The other
    // columns fall back to 0.
    events.push_back({.zoneId = zoneId,
                      .belong = Whole(row, {"byBelong", "Belong", "belong", "Nation"}),
                      .index = Whole(row, {"sIndex", "Index", "index", "EventIndex", "EventID"}),
                      .type = Whole(row, {"sType", "Type", "type"}),
                      .controlNpcId = Whole(row, {"sControlNpcID", "ControlNpcID", "controlNpcId"}),
                      .status = Whole(row, {"sStatus", "Status", "status"}, ObjectEvent::kActive),
                      .x = Number(row, {"fPosX", "PosX", "x", "X"}),
                      .y = Number(row, {"fPosY", "PosY", "y", "Y"}),
                      .z = Number(row, {"fPosZ", "PosZ", "z", "Z"})});
  }
  return events;
}

}  // namespace

void ObjectEvent::Fields(FieldList& f) {
  f("zoneId", &ObjectEvent::zoneId)("belong", &ObjectEvent::belong)("index", &ObjectEvent::index);
  f("type", &ObjectEvent::type)("controlNpcId", &ObjectEvent::controlNpcId)("status", &ObjectEvent::status);
  f("x", &ObjectEvent::x)("y", &ObjectEvent::y)("z", &ObjectEvent::z);
  f("name", &ObjectEvent::name)("shape", &ObjectEvent::shape);
}

std::vector<ObjectEvent> LoadObjectEvents(std::string_view mapId, int zoneId) {
  const auto packed = LoadMapText(mapId, "object_events");
  auto events = EventsWithGate(packed, mapId);
  const auto builtIn =
      BuiltIn().Find<TextAsset>(fmt::format("Maps/{}/object_events", QelZoneCatalog::ResourceMapId(mapId)));
  // Both lookups may yield the same asset, which is then not parsed, or warned about, twice.
  if (events.empty() && builtIn != packed) events = EventsWithGate(builtIn, mapId);
  return events.empty() && zoneId >= 1 ? EventsFromTable(zoneId) : events;
}
