// QelWarpGateHud: an "Open" button over each warp gate near the player. A tap asks the server where the gate leads.
#pragma once
#include "engine/render/camera.h"
#include "kit/singleton.h"
#include "kit/timing.h"
#include "net/records/in_flight.h"
#include "ui/core/kit/panel.h"

class QelWarpGateHud : public Component, public Singleton<QelWarpGateHud> {
 public:
  // A list has come. False when it was asked for in a zone that the character has left meanwhile.
  bool TakeList() { return _list.TakeUnlessDropped(); }

  void LateUpdate();

 private:
  // What the player sees of a gate, and the button over it once he has come near.
  struct Visual {
    Ref<Node> node;
    int nation = 0;  // 0: of both
    Ref<Node> root, button;
    Vec3 head{0};
    Every headDue{2};
  };

  void RefreshVisuals();
  void ScanScene(std::vector<Visual>& found);
  void MakeButton(Visual&, int nation);
  void PlaceButton(Visual&, const Camera&);
  void OnOpenClicked(Ref<Node> visual, int nation);

  Panel _overlay;
  std::vector<Visual> _visuals;
  Every _rebuild{1}, _sceneScan{15};
  int32_t _lastGateVersion = -1;
  uint8_t _lastZone = 0;
  InFlight<> _list;  // of a gate's destinations
  EndsWith _zoneLeft{GameScope::Zone, [this] { _list.Drop(); }};
};
