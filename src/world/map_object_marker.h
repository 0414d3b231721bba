#pragma once
#include "engine/assets/fields.h"
#include "engine/scene/component.h"
#include "kit/engine.h"

// Names the shape that an object of the map was made from.
class QelMapObjectMarker : public Component {
 public:
  std::string shapeName;
  static void Fields(FieldList& f) { f("shapeName", &QelMapObjectMarker::shapeName); }
};
