// QelRepairMenuScreen: names the cost of a repair, and has the shop send it when the player agrees.
//
//   if (auto* prompt = QelRepairMenuScreen::Instance()) prompt->Prompt(order, cost);
#pragma once
#include "engine/ui/text.h"
#include "kit/engine.h"
#include "kit/singleton.h"
#include "ui/screens/shop/repair_order.h"

class QelRepairMenuScreen : public Component, public Singleton<QelRepairMenuScreen> {
 public:
  void Bind(Node& canvas);  // builds the prompt, unless it stands
  void Prompt(const RepairOrder& order, uint32_t cost);
  void Hide();
  bool IsVisible() const { return _root && _root->ActiveSelf(); }
  bool BlocksScreen(Vec2 point) const;

 private:
  void Confirm();
  Node& Box() const;  // without what darkens the rest

  Ref<Node> _root;
  Ref<Text> _price;
  std::optional<RepairOrder> _order;
};
