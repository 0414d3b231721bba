// A gate of the current map that leads to other places.
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

class QelWarpGate : public Component {
 public:
  static std::span<QelWarpGate* const> Active() {
    return _active;
  }                                   // the enabled ones, in the order in which they came
  static inline int32_t Version = 0;  // changes with them, and with what they say

  // Which of the zone's gates a list of destinations belongs to: its owner. 0 when all have the same.
  static int32_t GateObjectFor(uint16_t eventIndex);

  int16_t EventIndex = 0;  // its name for the server
  int16_t Belong = 0;      // the nation that owns it; 0: everybody
  int16_t Status = 0, ControlNpcId = 0;
  int32_t ZoneId = 0;
  float SourceX = 0, SourceZ = 0;  // where the server has it
  Ref<Node> ButtonAnchor;          // what the player sees of it, if it was found
  std::string DisplayName, ShapeStem;

  Vec3 Source() const { return {SourceX, 0, SourceZ}; }
  bool OpenTo(int nation) const { return nation == 0 || Belong == 0 || Belong == nation; }

  void Enabled();
  void Disabled();

 private:
  static inline std::vector<QelWarpGate*> _active;
};
