// QelCosplayHud: the panel beside the inventory with the costumes and the two magic bags. It is only laid out here;
// QelInventoryScreen finds its slots by their names and fills them.
//
//   QelCosplayHud::Ensure(inventory).Toggle();
#pragma once
#include "kit/singleton.h"
#include "ui/core/kit/panel.h"

class QelCosplayHud : public Component, public Singleton<QelCosplayHud> {
 public:
  static QelCosplayHud& Ensure(Node& inventory);  // which it belongs to; a new one is hidden

  Node& Root() const { return node(); }
  bool IsOpen() const { return node().ActiveSelf(); }

  void Toggle();
  void Hide() { node().SetActive(false); }
  void SetChecks(bool helmetShown, bool cospreShown);
  void ShowBag(int index);

 private:
  struct Bag {
    Ref<Graphic> face;
    Ref<Node> grid;
  };

  void AddCostumes(const Panel&);
  void AddBag(const Panel&, int index, Vec2 buttonSize);

  std::array<Bag, 2> _bags;
  Ref<Node> _helmMark;
  Ref<Node> _minervaMark;
};
