// Puts a window that was made as a template on a layer of its own.
#pragma once
#include "ui/core/kit/panel.h"

struct Mount {
  std::string_view path;        // "UI/QelmExport/BankUI/BankUI"
  std::string_view layerName;   // by which it is found again
  std::string_view windowName;  // of the copy
  Layer layer;
  std::string_view logTag;  // when it is not the layer's name
};

// The window; it is hidden when it is new. None, and one line in the log, without the template.
Ref<Node> MountTemplate(Node& host, const Mount&);

// Enters a window into the HUD's index. One that has brought an id along keeps it.
void TagAsGroup(Node& window, std::string_view groupId);
