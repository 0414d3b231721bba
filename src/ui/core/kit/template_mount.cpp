/*
 * Finds a window by name on its named layer, or puts a hidden copy of the template there, so
 * mounting it again gives the same window.
 */
#include "ui/core/kit/template_mount.h"

#include "boot/pack.h"
#include "engine/assets/template.h"
#include "engine/base/log.h"
#include "ui/core/safe_area.h"
#include "ui/core/uif/ui_element.h"

Ref<Node> MountTemplate(Node& host, const Mount& mount) {
  if (auto layer = QelSafeArea::Find(host, mount.layerName))
    if (auto window = QelSafeArea::Find(*layer, mount.windowName)) return window;
  // Loaded before the layer is made, so that a missing template leaves no empty layer behind.
  auto source = QelPack::Load<Template>(mount.path);
  if (!source) {
    LogError("[{}] Missing prefab Resources/{}", mount.logTag.empty() ? mount.layerName : mount.logTag, mount.path);
    return nullptr;
  }
  Node& layer = AddLayer(host, mount.layerName, mount.layer);
  Node& window = source->Make(&layer, CopyAs::Inactive);
  window.SetName(mount.windowName);
  return window;
}

void TagAsGroup(Node& window, std::string_view groupId) {
  if (auto& tag = window.Need<QelUiElement>(); tag.id.empty()) tag.Set(groupId, "Group");
}
