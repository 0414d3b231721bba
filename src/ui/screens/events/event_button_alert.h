// QelEventButtonAlert: a red dot and a pulse on the events button while an event is about to start.
//
//   QelEventButtonAlert::Attach(button);
#pragma once
#include "engine/ui/graphic.h"
#include "kit/engine.h"
#include "kit/timing.h"

class QelEventButtonAlert : public Component {
 public:
  static void Attach(Node& button);

  void Created();
  void Update();

 private:
  Ref<Image> _face;
  Ref<TexImage> _dot;
  Color _base = kWhite;
  Every _check{1};
  bool _soon = false;
};
