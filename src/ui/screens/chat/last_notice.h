// LastNotice: the strip at the chat window through which the newest notice runs once. A new one takes its place.
//
//   strip.Bind(*panel.Find("LastNotice"));
//   strip.Show("The war begins in ten minutes.");
#pragma once
#include "engine/scene/node.h"
#include "engine/ui/text.h"
#include "kit/engine.h"

class LastNotice : public Component {
 public:
  void Bind(Node& strip);
  void Show(const std::string& notice);

  void Update();

 private:
  float Width() const { return _strip->rect->Local().size.x; }
  void Start(const std::string& notice);

  Ref<Node> _strip;
  Ref<Text> _text;
  std::string _waiting;  // until the strip has a width
  bool _running = false;
  float _fromX = 0, _toX = 0, _elapsed = 0, _duration = 0;
};
