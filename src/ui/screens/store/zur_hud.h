// QelZurHud: the host of the older cash shop, which is a template of the packs: see zur.h.
//
//   QelZurHud::Show();
#pragma once
#include "kit/singleton.h"
#include "ui/core/kit/template_window.h"

class QelZurHud : public TemplateWindow, public Singleton<QelZurHud> {
 public:
  using Base = TemplateWindow;
  QelZurHud() : TemplateWindow({.name = "ZUR", .order = 8420, .asAuthored = true}) {}

  static void Toggle() { Ensure().PresentOrDismiss(); }
  static void Show() { Ensure().Present(); }
  static void Hide() {
    if (auto* host = Instance()) host->Dismiss();
  }
};
