// QelInnScreen: the inn keeper's menu: open the warehouse, found a clan, or leave. It is the exported bank layout
// wherever that can be had, and else the inn's group of the HUD.
//
//   if (auto* inn = QelInnScreen::Instance()) inn->Show();
#pragma once
#include "kit/singleton.h"
#include "ui/core/kit/layout_screen.h"

class QelInnScreen : public Component, public Singleton<QelInnScreen> {
 public:
  void Bind(const QelUifBuilder::BuildResult& hud);  // which has to outlive the menu
  void BindBank(Node* bankRoot);

  void Show();
  void Hide();
  bool IsVisible() const;

  void OpenWarehouse();
  void OnMakeClan();

 private:
  void BindGroup();
  void EnsureBank();
  void WireBank();

  const QelUifBuilder::BuildResult* _build = nullptr;
  LayoutScreen _group;
  Ref<Node> _bankRoot;
};
