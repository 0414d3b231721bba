// QelSlavePazarHud: a selling stall on an exported layout. It has no advert, sells for gold only and ends with the
// connection, though its counter looks like an offline one.
//
//   QelSlavePazarHud::Ensure().BeginOpen();
#pragma once
#include "engine/scene/node.h"
#include "kit/singleton.h"
#include "ui/screens/own_stall/selling_stall.h"

class PazarKurUI;

class QelSlavePazarHud : public Component, public SellingStall, public Singleton<QelSlavePazarHud> {
 public:
  QelSlavePazarHud() : SellingStall(true) {}

  bool IsVisible() const { return _root && _root->ActiveSelf(); }

 private:
  void Mount();
  void ShowSetUp() override;
  void HideSetUp() override;
  void SlotsChanged() override;
  void AddRefused() override;
  void CancelRefused(int16_t result) override;
  void Sold(uint32_t itemId, const std::string& buyer) override;

  Ref<Node> _root;
  Ref<PazarKurUI> _ui;
};
