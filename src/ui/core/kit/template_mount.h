// Puts a window that was made as a template on a layer of its own.
#pragma once
#include "ui/core/kit/panel.h"

struct Mount {
  std::string_view path;        // "UI/QelmExport/BankUI/BankUI"
  std::string_view layerName;   // by which it is found again
  std::string_view windowName;  // of the copy
  Layer layer;
};

// The window; it is hidden when it is new. None, and one line in the log, without the template.
Ref<Node> MountTemplate(Node& host, const Mount&);
