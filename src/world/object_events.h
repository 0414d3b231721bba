// The objects of a map that the server knows, such as its warp gates.
#pragma once

namespace engine {
class FieldList;
}

struct ObjectEvent {
  static constexpr int32_t kWarpGate = 5, kActive = 1;

  int32_t zoneId = 0;  // 0: in every zone of the map
  int32_t belong = 0;  // the nation that owns it; 0: both
  int32_t index = 0, type = 0, controlNpcId = 0, status = 0;
  float x = 0, y = 0, z = 0;
  std::string name;
  std::string shape;  // the name of its model in the map

  bool IsOpenGate() const { return type == kWarpGate && status == kActive; }
  static void Fields(engine::FieldList&);
};

// From the map's file when that has a gate, else from the zone's rows of the table OBJECT_EVENT.
std::vector<ObjectEvent> LoadObjectEvents(std::string_view mapId, int zoneId);
