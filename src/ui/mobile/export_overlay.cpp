#include "ui/mobile/export_overlay.h"

#include "boot/mobile_perf.h"
#include "boot/pack.h"
#include "engine/assets/template.h"
#include "engine/base/log.h"
#include "kit/guarded.h"
#include "ui/core/kit/template_mount.h"
#include "ui/core/safe_area.h"
#include "ui/core/ui_groups.h"
#include "ui/core/uif/ui_element.h"
#include "ui/mobile/ornate_hud.h"

namespace {

constexpr std::string_view kMoveName = "MoveController", kMovePath = "UI/QelmExport/MoveController/MoveController";
constexpr int kAboveGenie = 360;
constexpr Mount kControls{.path = "UI/QelmExport/Controls/Controls",
                          .layerName = "Controls",
                          .windowName = "ControlsPanel",
                          .layer = {.order = 94}};

Ref<Canvas> moveCanvas;
bool moveUnderHud = false;
std::optional<int> forcedMoveOrder;

Node& HostOf(Node& canvas) { return canvas.Parent() ? *canvas.Parent() : canvas; }

Ref<Node> FindOverlay(Node& canvas, std::string_view name) {
  for (Node* parent : {&HostOf(canvas), &canvas})
    if (auto overlay = QelSafeArea::Find(*parent, name); overlay && overlay->rect) return overlay;
  return nullptr;
}

Canvas& PrepareOverlay(Node& overlay, const Node& hudCanvas, int order, std::string_view groupId) {
  overlay.SetLayerBelow(hudCanvas.layer);
  Canvas& canvas = MakeLayer(overlay, {.order = order});
  canvas.SetEnabled(true);
  canvas.takesHits = true;
  overlay.rect->SetScale(Vec2(1)).SetPivot(Vec2(0.5f)).Stretch();
  overlay.SetActive(true);
  if (auto& marker = overlay.Need<QelUiElement>(); marker.id.empty()) marker.Set(groupId, "Group");
  return canvas;
}

int UnforcedMoveOrder() {
  return moveUnderHud ? QelQelmExportMoveController::SortBehindSheet : QelQelmExportMoveController::SortNormal;
}

void ApplyMoveSort() {
  if (moveCanvas) moveCanvas->order = forcedMoveOrder.value_or(UnforcedMoveOrder());
}

bool IsHealthyControls(Node& overlay) {
  auto panel = QelSafeArea::Find(overlay, kControls.windowName);
  return overlay.Get<Canvas>() && panel && panel->rect && panel->rect->Pivot() == Vec2(0);
}

Ref<Node> MountControls(Node& canvas) {
  auto overlay = FindOverlay(canvas, kControls.layerName);
  if (overlay && !IsHealthyControls(*overlay)) Destroy(*overlay);
  if (!overlay) {
    auto made = MountTemplate(HostOf(canvas), kControls);
    if (!made) return nullptr;
    QelMobilePerf::DisableHudAnimators(*made);
    made->SetActive(true);
    overlay = made->Parent();
  }
  PrepareOverlay(*overlay, canvas, kControls.layer.order, QelUiGroups::Controls);
  auto panel = QelSafeArea::Find(*overlay, kControls.windowName);
  QelOrnateHud::ApplyControls(*panel);
  return panel;
}

}  // namespace

Ref<Node> QelQelmExportMoveController::Ensure(Node& canvas) {
  auto overlay = FindOverlay(canvas, kMoveName);
  if (!overlay) {
    auto source = QelPack::Load<Template>(kMovePath);
    if (!source) {
      LogError("[{}] Missing prefab Resources/{}", kMoveName, kMovePath);
      return nullptr;
    }
    overlay = source->Make(&HostOf(canvas));
    overlay->SetName(kMoveName);
  }
  moveCanvas = PrepareOverlay(*overlay, canvas, UnforcedMoveOrder(), QelUiGroups::MoveController);
  if (auto safe = overlay->Child(QelSafeArea::kNode); safe && safe->rect) QelSafeArea::Apply(*safe->rect);
  return overlay;
}

void QelQelmExportMoveController::SetSortUnderHud(bool underHud) {
  moveUnderHud = underHud;
  ApplyMoveSort();
}

void QelQelmExportMoveController::SetSortOrder(int order) {
  forcedMoveOrder = order >= 0 ? std::optional(order) : std::nullopt;
  ApplyMoveSort();
}

void QelQelmExportMoveController::ClearSortOrder() { SetSortOrder(-1); }

void QelQelmExportMoveController::SetAboveGenie(bool above) {
  if (moveCanvas && !forcedMoveOrder) moveCanvas->order = above ? kAboveGenie : UnforcedMoveOrder();
}

Ref<Node> QelQelmExportControls::Ensure(Node& canvas) {
  Ref<Node> panel;
  Guarded("[Controls] Ensure failed (HUD kept)", [&] { panel = MountControls(canvas); });
  return panel;
}
