// QelMapHud: the window with the zone's map. What it shows is its template's matter: see gui_map.h.
//
//   QelMapHud::Toggle();
#pragma once
#include "kit/singleton.h"
#include "ui/core/kit/template_window.h"

class QelMapHud : public TemplateWindow, public Singleton<QelMapHud> {
 public:
  using Base = TemplateWindow;
  QelMapHud() : TemplateWindow({.name = "Map", .order = 8300, .scale = 0.9f}) {}

  static void Toggle() { Ensure().PresentOrDismiss(); }
  static void Show() { Ensure().Present(); }
  static void Hide() {
    if (auto* map = Instance()) map->Dismiss();
  }
};
