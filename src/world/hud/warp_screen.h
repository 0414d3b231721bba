// QelWarpScreen: the destinations that the server offers: of the warp gate that the player has opened
// (QelWarpTable::OpenGate), of an NPC or a scroll.
#pragma once
#include "kit/singleton.h"
#include "net/records/zone_records.h"
#include "ui/core/kit/code_window.h"
#include "ui/core/uif/uif_builder.h"

class QelWarpScreen : public CodeWindow, public Singleton<QelWarpScreen> {
 public:
  using Base = CodeWindow;
  QelWarpScreen();

  void Bind(const QelUifBuilder::BuildResult& hud);
  void Show(const std::vector<QelWarpInfo>& destinations);
  void HandleResult(uint8_t reason, uint8_t minLevel);

  void Created();
  void Update();

 private:
  void Build(Panel window) override;
  void Closed() override { _gatePlace.reset(); }
  void RememberGate();
  void Select(int row);
  void Confirm();

  Panel _list;
  Ref<Text> _agreement;
  std::vector<QelWarpInfo> _items;
  std::vector<Ref<Button>> _rows;
  int _selected = 0;
  std::string _destinationName;  // the last one that was confirmed
  std::optional<Vec3> _gatePlace;
};
