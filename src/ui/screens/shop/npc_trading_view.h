// NpcTradingView: the elements of the exported shop, and what they show. A part that the layout lacks is skipped.
//
//   _view.Bind(root, *this);
//   _view.ShowWares([this](int index) { return WareAt(index); });
//   if (!_view.sellQuestion.Ask("3 items", kWhite, total)) Send();
#pragma once
#include "engine/ui/graphic.h"
#include "engine/ui/input_field.h"
#include "ui/core/kit/panel.h"

class NpcTradingView {
 public:
  struct Question {
    Ref<Node> panel;
    Ref<Text> name;
    Ref<Text> price;
    bool Ask(std::string_view what, Color color, int64_t gold) const;  // false when the layout can't
  };
  struct Slot {
    Ref<Node> node;
    Ref<TexImage> icon;
    Ref<Image> frame;
    Ref<Text> count;
    Ref<Text> plus;
  };

  void Bind(Node& root, Component& owner);
  void ShowWares(const std::function<uint32_t(int)>& wareAt) const;
  void ShowPage(int page, int pages) const;
  void ShowBag(const std::function<bool(int)>& isMarked) const;  // with the gold and the weight
  void ShowTotal(int64_t gold) const;

  bool AskAmount(int suggested, std::function<std::string(int amount)> question);  // false when the layout can't
  int Amount(int max) const;                                                       // as typed, from 1 to `max`
  void HideDialogs() const;

  Ref<Node> wareContainer;
  Ref<Node> bagContainer;
  std::vector<Slot> wares;
  std::vector<Slot> bag;
  Ref<Node> amountPanel;
  Question sellQuestion;
  Question buyQuestion;

 private:
  void ShowAmountQuestion() const;

  Ref<Text> _gold;
  Ref<Text> _weight;
  Ref<Text> _page;
  Ref<Text> _total;
  Ref<InputField> _amount;
  Ref<Text> _amountText;
  std::function<std::string(int)> _amountQuestion;
};
