#include "ui/core/kit/template_mount.h"

#include "boot/pack.h"
#include "engine/assets/template.h"
#include "engine/base/log.h"
#include "ui/core/safe_area.h"

Ref<Node> MountTemplate(Node& host, const Mount& mount) {
  if (auto layer = QelSafeArea::Find(host, mount.layerName))
    if (auto window = QelSafeArea::Find(*layer, mount.windowName)) return window;
  auto source = QelPack::Load<Template>(mount.path);
  if (!source) {
    LogError("[{}] Missing prefab Resources/{}", mount.layerName, mount.path);
    return nullptr;
  }
  Node& layer = AddLayer(host, mount.layerName, mount.layer);
  Node& window = source->Make(&layer, CopyAs::Inactive);
  window.SetName(mount.windowName);
  return window;
}
