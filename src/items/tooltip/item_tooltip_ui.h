// QelItemTooltipUi: the one tooltip for items. It stands near the touch or docks beside a window.
//
//   auto& tooltip = QelItemTooltipUi::Ensure(hudCanvas.get());
//   tooltip.SetDockAnchor(window.rect);
//   tooltip.Show(TooltipItem::Of(item), event.pos, true);
//
// The next tap hides a plain one. One with an action is pinned: it stays until a button or Escape is pressed.
#pragma once
#include "items/tooltip/item_tooltip_builder.h"
#include "kit/singleton.h"
#include "ui/core/kit/panel.h"

class QelItemTooltipUi : public Component, public Singleton<QelItemTooltipUi> {
 public:
  using Action = std::function<void()>;
  static constexpr size_t MaxLines = 48;

  static QelItemTooltipUi& Ensure(Node* canvasRoot);
  static void HideAny();  // without making a tooltip where there is none

  void Show(const TooltipItem&, Vec2 screenPos, bool dock = false);
  void ShowShop(uint32_t itemId, Vec2 screenPos, Action onBuy);
  void ShowAction(uint32_t itemId, Vec2 screenPos, std::string_view actionLabel, Action onAction);
  void ShowMerchant(uint32_t itemId, uint32_t price, std::string_view currency, Vec2 screenPos, Action onBuy);
  void ShowLines(const TooltipLines&, Vec2 screenPos, bool dock, Action onBuy = {}, std::string_view actionLabel = "");
  void Hide();
  void SetDockAnchor(Ref<UiRect> window) { _dockAnchor = window; }

  bool IsOpen() const { return _panel && node().ActiveSelf(); }
  bool IsPinned() const { return bool(_onBuy); }

  void LateUpdate();

 private:
  struct Row {
    Ref<Node> node;
    Ref<TexImage> icon;
    Ref<Text> label;
  };

  void Build();
  void BuildActions();
  Row BuildRow(size_t index);
  void Fill(const TooltipLines&);
  void RunAction();
  void PrepareHost();
  void Place();
  void MoveInside(Vec2 pivot, Vec2 position);
  Vec2 NudgeOffHotkeys(Vec2 position);

  Panel _panel, _actions;
  std::vector<Row> _rows;  // as many as were ever needed
  Ref<Text> _buyLabel;
  Action _onBuy;
  Ref<UiRect> _dockAnchor;
  Vec2 _screenPos{0};
  bool _docked = false;
  int _shownFrame = -1;
};
