// TargetFrame: the elements of the target bar, from its template or else built in code. It knows no units.
//
//   auto& frame = TargetFrame::Make(hudCanvas);
//   frame.Pressed.Add(*this, &QelTargetBarHud::OnAction);
//   frame.SetName("Marsh Toad", kRed);
//   frame.SetFill(0.5f);
//   frame.node().SetActive(true);
#pragma once
#include "engine/scene/event.h"
#include "engine/scene/node.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "kit/engine.h"

enum class TargetAction : uint8_t { Whisper, Trade, Party, Clan, AddFriend, Chest, Count };

class TargetFrame : public Component {
 public:
  static TargetFrame& Make(Node& canvas);  // hidden at first

  Event<TargetAction> Pressed;

  void SetName(std::string_view name, Color color);
  void SetHpText(std::string_view text);
  void SetFill(float ratio);
  void SetGhost(float ratio);  // the trailing bar behind the filling
  void ShowBar();
  void TintFill(Color color);       // of the template's bar
  void TintPlainFill(float ratio);  // the other one turns orange near the end

  bool HasActionRow() const { return bool(_actions); }
  void ShowActionRow(bool shown);
  void ShowAction(TargetAction action, bool shown);

 private:
  void BindExport();
  void BindHealthBar(Node& root);
  void EnsureAddFriend(Node& root);
  void Wire(Node& button, TargetAction action);
  void Build();
  void BuildActionRow();
  void BuildChestButton(Node& parent);
  Ref<Node>& ButtonOf(TargetAction action) { return _buttons[size_t(action)]; }

  bool _exportMode = false;
  float _barFullWidth = 260;
  Ref<Text> _name, _hpText;
  Ref<Slider> _slider;
  Ref<UiRect> _fillRect;
  Ref<Image> _fillImage, _ghostImage;     // the template's
  Ref<TexImage> _plainFill, _plainGhost;  // those built in code
  Ref<Node> _actions;
  std::array<Ref<Node>, size_t(TargetAction::Count)> _buttons;
};
