// QelCmdBar: gives the buttons of the bar at the bottom of the HUD their actions and captions.
//
//   QelCmdBar::Ensure(&gameUi).Bind(hudIndex);
#pragma once
#include "kit/engine.h"
#include "kit/singleton.h"
#include "ui/core/uif/uif_builder.h"

class QelCmdBar : public Component, public Singleton<QelCmdBar> {
 public:
  void Bind(const QelUifBuilder::BuildResult& index);
};
