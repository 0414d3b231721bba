// QelMapRuntimeLoader: loads one map's template by itself, wherever a scene object carries it. World entry has a path
// of its own.
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

class QelMapRuntimeLoader : public Component {
 public:
  std::string mapId = "rezaded";
  Ref<Node> mapRoot;  // none: the map goes below this object

  void LoadMap(const std::string& id);  // takes the place of the last one
  void Started() { LoadMap(mapId); }
  static void Fields(FieldList&);

 private:
  Ref<Node> _loaded;
};
