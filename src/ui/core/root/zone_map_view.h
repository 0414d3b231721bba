// ZoneMapView: stands beside a GUIMap in a template that serves all zones. It shows the picture of the zone that the
// player is in, keeps the player in view however far the map is zoomed, and keeps the labels at their size, with their
// names apart.
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

class GUIMap;

class ZoneMapView : public Component {
 public:
  void LateUpdate();

 private:
  void ShowPicture(const GUIMap&);
  std::string _mapId;
};
