/*
 * Mounts the HUD's overlays and some windows from templates, each on a canvas with a sort order of
 * its own. The constant tables describe them, and the file's own `Ensure` finds an overlay or
 * mounts it, then puts its canvas settings back in order on each call. The stick takes a similar
 * path without a table. Its canvas and two flags, and the camera's panel, are remembered here, so
 * that later calls can sort or move them without being handed a node.
 */
#include "ui/mobile/export_overlay.h"

#include "boot/mobile_perf.h"
#include "boot/pack.h"
#include "engine/assets/template.h"
#include "engine/base/log.h"
#include "kit/guarded.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/template_mount.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/safe_area.h"
#include "ui/core/ui_groups.h"
#include "ui/mobile/ornate_hud.h"
#include "ui/screens/status/sag_ust_yeni_hud.h"
#include "ui/screens/status/server_channel_hud.h"
#include "world/camera_controls.h"

namespace {

// With no `isHealthy`, an overlay that is found is kept whatever its state.
struct Overlay {
  Mount mount;
  std::string_view groupId;  // by which the HUD's index knows it; windows have none
  bool shownWhenNew = false;
  // One that fails this test is mounted anew. The panel is none when the overlay has lost it.
  bool (*isHealthy)(const Node& overlay, const UiRect* panel) = nullptr;
};

// A camera panel further left than this is thrown away and mounted again: x = -10 passes, x = -250
// does not.
constexpr float kStaleCameraX = -200;

constexpr int kChatOrder = -20;
constexpr Overlay kChat{
    .mount = {"UI/QelmExport/ChatNew/ChatNew", "ChatNew", "ChatNewPanel", {.order = kChatOrder}},
    .groupId = QelUiGroups::ChatNew,
};
constexpr Overlay kControls{
    .mount = {"UI/QelmExport/Controls/Controls", "Controls", "ControlsPanel", {.order = 94}},
    .groupId = QelUiGroups::Controls,
    .shownWhenNew = true,
    .isHealthy = [](const Node& overlay,
                    const UiRect* panel) { return overlay.Get<Canvas>() && panel && panel->Pivot() == Vec2(0); },
};
constexpr Overlay kTarget{
    .mount = {"UI/QelmExport/Target/Target", "Target", "TargetHud", {.order = 190}},
    .groupId = "Group_Co_Target",
    .isHealthy = [](const Node& overlay, const UiRect* panel) { return overlay.Get<Canvas>() && panel; },
};
// A lost panel counts as healthy here, so the overlay itself may be answered. The camera's
// `Ensure` checks the name for that reason.
constexpr Overlay kCamera{
    .mount = {.path = "UI/QelmExport/CameraControls/CameraControls",
              .layerName = "CameraControlsOverlay",
              .windowName = "CameraControls",
              .layer = {.order = 226},
              .logTag = "CameraControls"},
    .groupId = QelUiGroups::CameraControls,
    .shownWhenNew = true,
    .isHealthy = [](const Node&, const UiRect* panel) { return !panel || panel->Pos().x >= kStaleCameraX; },
};
constexpr Overlay kCharacterInfo{
    .mount = {"UI/QelmExport/CharacterInfo/CharacterInfo", "CharacterInfo", "CharacterInfoPanelRoot", {.order = 240}},
};
constexpr Overlay kInventory{
    .mount = {"UI/QelmExport/Equipment/Equipment", "Equipment", "EquipmentPanelRoot", {.order = 240}},
};
constexpr Overlay kPremiumCharacter{
    .mount = {"UI/QelmExport/PremiumCharacter/PremiumCharacter",
              "PremiumCharacter",
              "PremiumCharacterPanel",
              {.order = 250}},
};

// The stick's template is an overlay by itself.
constexpr std::string_view kMoveName = "MoveController", kMovePath = "UI/QelmExport/MoveController/MoveController";
// Higher than any other order in these tables, the highest of which is 250.
constexpr int kAboveGenie = 360;

Ref<Canvas> moveCanvas;
bool moveUnderWindow = false, moveAboveGenie = false;
Ref<UiRect> cameraPanel;

// Overlays become siblings of the HUD's canvas. A canvas without a parent has to hold them itself.
Node& HostOf(Node& canvas) { return canvas.Parent() ? *canvas.Parent() : canvas; }

// Looks beside the canvas first, then inside it. An overlay found inside stays there, and one
// without a rect is passed over, since `Prepare` uses the rect unchecked.
Ref<Node> FindOverlay(Node& canvas, std::string_view name) {
  for (Node* parent : {&HostOf(canvas), &canvas})
    if (auto overlay = QelSafeArea::Find(*parent, name); overlay && overlay->rect) return overlay;
  return nullptr;
}

UiRect* FindPanel(const Node& overlay, const Mount& mount) {
  const auto panel = QelSafeArea::Find(overlay, mount.windowName);
  return panel ? panel->rect : nullptr;
}

// Runs for found overlays too, so a changed order, scale or pivot is put back each time. Windows,
// which have no group, leave before the activation and so stay open or closed as they were. A HUD
// overlay is switched on, but its panel's own state is not touched.
Canvas& Prepare(Node& overlay, const Node& hudCanvas, int order, std::string_view groupId) {
  overlay.SetLayerBelow(hudCanvas.layer);
  Canvas& canvas = MakeLayer(overlay, {.order = order});
  canvas.SetEnabled(true);
  canvas.takesHits = true;
  overlay.rect->SetScale(Vec2(1)).SetPivot(Vec2(0.5f)).Stretch();
  if (groupId.empty()) return canvas;
  overlay.SetActive(true);
  TagAsGroup(overlay, groupId);
  return canvas;
}

// The panel, or the overlay when that has lost it.
Ref<Node> Ensure(Node& canvas, const Overlay& kind) {
  auto overlay = FindOverlay(canvas, kind.mount.layerName);
  // This counts on the reference reading as none after `Destroy`, so that the branch below mounts
  // the replacement.
  if (overlay && kind.isHealthy && !kind.isHealthy(*overlay, FindPanel(*overlay, kind.mount))) Destroy(*overlay);
  if (!overlay) {
    const auto made = MountTemplate(HostOf(canvas), kind.mount);
    if (!made) return nullptr;
    QelMobilePerf::DisableHudAnimators(*made);
    // Only a new panel gets its first visibility here. One that was found keeps what its screen
    // has set.
    made->SetActive(kind.shownWhenNew);
    // The mount answers the panel, while `Prepare` needs the overlay around it.
    overlay = made->Parent();
  }
  Prepare(*overlay, canvas, kind.mount.layer.order, kind.groupId);
  UiRect* panel = FindPanel(*overlay, kind.mount);
  return panel ? panel->node() : *overlay;
}

// Being under a window outranks being above the genie: with both flags set the order is 80, with
// only the second 360, with neither 220.
int MoveOrder() {
  if (moveUnderWindow) return QelQelmExportMoveController::SortUnderWindows;
  return moveAboveGenie ? kAboveGenie : QelQelmExportMoveController::SortNormal;
}

// Puts the panel's upper right corner below the lower right one of another element.
bool TryPlaceBelow(UiRect& panel, const Ref<UiRect>& above, float gap) {
  constexpr size_t kLowerRight = 3;
  const UiRect* overlay = panel.node().Parent() ? panel.node().Parent()->rect : nullptr;
  if (!overlay || !above || !above->node().Active()) return false;
  // Pending layout has to be applied first, or the corners below would be those of an earlier
  // arrangement.
  ui::UpdateNow();
  const Vec2 corner = overlay->ToLocal(above->Corners()[kLowerRight]);
  // The anchors are the overlay's centre, where `Prepare` has put its pivot too, so the local
  // point serves as the position. A corner at (300, 200) with a gap of 4 puts the panel's upper
  // right corner at (300, 196).
  panel.SetAnchors(Vec2(0.5f), Vec2(0.5f)).SetPivot({1, 1}).SetPos(corner - Vec2(0, gap));
  return true;
}

Ref<UiRect> NoticeStackBottom() {
  const auto* bars = QelServerChannelHud::Instance();
  return bars ? bars->NoticeStackBottom() : nullptr;
}

Ref<UiRect> RealmRect() {
  const auto* badge = QelSagUstYeniHud::Instance();
  return badge ? badge->RealmRect() : nullptr;
}

}  // namespace

// Both flags are cleared before the order is worked out, so the stick starts at 220 after each
// successful call. A caller that wants it elsewhere must use the setters afterwards.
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
  moveUnderWindow = moveAboveGenie = false;
  moveCanvas = Prepare(*overlay, canvas, MoveOrder(), QelUiGroups::MoveController);
  if (auto safe = overlay->Child(QelSafeArea::kNode); safe && safe->rect) QelSafeArea::Apply(*safe->rect);
  return overlay;
}

// The order is worked out from both flags, so taking the stick from under a window returns it to
// 360 if it is still meant to be above the genie.
void QelQelmExportMoveController::SetUnderWindow(bool under) {
  moveUnderWindow = under;
  if (moveCanvas) moveCanvas->order = MoveOrder();
}

void QelQelmExportMoveController::SetAboveGenie(bool above) {
  moveAboveGenie = above;
  if (moveCanvas) moveCanvas->order = MoveOrder();
}

Ref<Node> QelQelmExportControls::Ensure(Node& canvas) {
  Ref<Node> panel;
  // If the styling fails, the caller gets none although the panel may already be mounted.
  const bool sound = Guarded("[Controls] Ensure failed (HUD kept)", [&] {
    panel = ::Ensure(canvas, kControls);
    if (panel) QelOrnateHud::ApplyControls(*panel);
  });
  return sound ? panel : nullptr;
}

Ref<Node> QelQelmExportCameraControls::Ensure(Node& canvas) {
  Ref<Node> panel;
  const bool sound = Guarded("[CameraControls] Ensure failed (HUD kept)", [&] {
    panel = ::Ensure(canvas, kCamera);
    // `::Ensure` may answer the overlay in place of a lost panel. Without the name check the whole
    // overlay would be moved below the notices.
    cameraPanel = panel && panel->Named(kCamera.mount.windowName) ? panel->rect : nullptr;
    if (cameraPanel) panel->Need<HudPart>();
    // Reads `cameraPanel`, so it has to come after the assignment.
    SnapUnderRealm();
  });
  return sound ? panel : nullptr;
}

// Tries the notices, then the realm's badge, then a fixed place 10 in from the right and 248 down.
// Does nothing until `Ensure` has stored a panel, and may be called again whenever the elements
// above have moved.
void QelQelmExportCameraControls::SnapUnderRealm() {
  constexpr float kBelowNotices = 4, kBelowRealm = 6;
  constexpr Vec2 kTopRight{1, 1}, kAlone{-10, -248};
  if (!cameraPanel) return;
  UiRect& panel = cameraPanel->SetScale(Vec2(1)).SetTurn(0);
  if (!TryPlaceBelow(panel, NoticeStackBottom(), kBelowNotices) && !TryPlaceBelow(panel, RealmRect(), kBelowRealm))
    panel.PinTo(kTopRight).SetPos(kAlone);
  if (const auto buttons = panel.node().Get<UICameraControls>()) buttons->FitToButtons();
}

Ref<Node> QelQelmExportTarget::Ensure(Node& canvas) {
  Ref<Node> panel;
  // The outcome needs no check: `panel` is assigned last, so it is still none if the mounting
  // fails.
  Guarded("[Target] Ensure failed (HUD kept)", [&] { panel = ::Ensure(canvas, kTarget); });
  return panel;
}

Ref<Node> QelQelmExportChatNew::Ensure(Node& canvas) { return ::Ensure(canvas, kChat); }

std::shared_ptr<Template> QelQelmExportChatNew::LoadLinePrefab() {
  return QelPack::Load<Template>("UI/QelmExport/ChatNew/SlotChat");
}

Ref<Node> QelQelmExportCharacterInfo::Ensure(Node& canvas) { return ::Ensure(canvas, kCharacterInfo); }
Ref<Node> QelQelmExportInventory::Ensure(Node& canvas) { return ::Ensure(canvas, kInventory); }
Ref<Node> QelQelmExportPremiumCharacter::Ensure(Node& canvas) { return ::Ensure(canvas, kPremiumCharacter); }

// For "Top/Close" it finds "Top", then looks for "Close" inside it. An empty name gives none, so
// "", "/A" and "A/" all fail. The first match is final: if the rest isn't below it, no other node
// of that name is tried.
Ref<Node> QelQelmExportHudWindow::FindPath(Node& root, std::string_view path) {
  const size_t slash = path.find('/');
  const std::string_view name = path.substr(0, slash);
  if (name.empty()) return nullptr;
  const auto children = root.Children();
  const auto child = std::ranges::find_if(children, [&](const Node* node) { return node->Named(name, Case::Ignore); });
  // A direct child wins over a deeper node with the same name.
  const Ref<Node> found = child != children.end() ? Ref<Node>(*child) : root.Find(name, Case::Ignore);
  return found && slash != path.npos ? FindPath(*found, path.substr(slash + 1)) : found;
}

// The host is shown before the inner panel is looked up, so it stays open with only a warning if
// that is missing. The animators are disabled so that they can't move the panel away from `openX`.
// Its height is kept: (-500, 20) becomes (338, 20) for an `openX` of 338.
void QelQelmExportHudWindow::Reveal(Node& host, std::string_view innerPanelName, float openX) {
  host.SetActive(true);
  QelMobilePerf::DisableHudAnimators(host);
  const auto inner = FindElement(host, innerPanelName, {.by = By::Name});
  if (!inner) return LogWarning("[{}] Inner panel '{}' missing", host.Name(), innerPanelName);
  inner->SetActive(true);
  if (inner->rect) inner->rect->SetPos({openX, inner->rect->Pos().y});
  LogInfo("[{}] Revealed '{}' x={}", host.Name(), innerPanelName, openX);
}
