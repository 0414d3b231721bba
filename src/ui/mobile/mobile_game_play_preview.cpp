/*
 * Brings up a flat HUD canvas from a packed template and lets it replace the classic bars.
 * FindOrCreate is the common way in: it returns the canvas that exists, or mounts the template and
 * completes it with the factory. EnsurePanels then hides its groups unless the preview constant is
 * on, while Enable hides the classic bars and binds the state bar and command bar to the new
 * elements.
 */
#include "ui/mobile/mobile_game_play_preview.h"

#include "boot/pack.h"
#include "engine/assets/template.h"
#include "engine/base/log.h"
#include "engine/ui/canvas.h"
#include "model/units/player_state.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/root/cmd_bar.h"
#include "ui/core/safe_area.h"
#include "ui/core/ui_groups.h"
#include "ui/mobile/mobile_game_play_factory.h"
#include "ui/screens/status/state_bar_hud.h"

using namespace QelMobileGamePlayFactory;
using namespace QelUiGroups;

namespace {

constexpr std::string_view kBars[] = {StateBar.Ka, StateBar.El, Cmd.Ka, Cmd.El};

void Stretch(Node& canvas) {
  if (canvas.rect) canvas.rect->SetScale(Vec2(1)).SetPivot(Vec2(0.5f)).Stretch();
}

Ref<Node> FindOrCreate(Node& hudCanvas) {
  constexpr int kOrder = 220;
  if (const auto found = QelMobileGamePlayPreview::FindCanvas(hudCanvas)) return found;
  const auto source = QelPack::Load<Template>(ResourcePath);
  if (!source) return nullptr;
  // Mounted beside the classic canvas, or inside it when that has no parent. FindCanvas looks in
  // the same two places.
  Node& flat = source->Make(hudCanvas.Parent() ? hudCanvas.Parent() : &hudCanvas);
  flat.SetName(CanvasName);
  Stretch(flat);
  if (const auto canvas = flat.Get<Canvas>()) {
    canvas->ownOrder = true;
    canvas->order = kOrder;
  }
  Polish(flat);
  EnsureInventories(flat);
  EnsureSkills(flat);
  return flat;
}

void HideClassicChrome(Node& hudCanvas) {
  // All matches are hidden here, while SetGroupActive stops at the first.
  for (std::string_view id : kBars)
    for (const auto& bar : FindElements(hudCanvas, id, {.fold = Case::Exact})) bar->SetActive(false);
}

// Both nations play with the second one's bars.
void ApplyNation(Node& flat) {
  for (const OfNation& bar : {StateBar, Cmd}) {
    SetGroupActive(flat, bar.Ka, false);
    SetGroupActive(flat, bar.El, true);
  }
}

}  // namespace

Ref<Node> QelMobileGamePlayPreview::FindCanvas(Node& hudCanvas) {
  auto flat = QelSafeArea::Find(hudCanvas, CanvasName);
  if (!flat && hudCanvas.Parent()) flat = QelSafeArea::Find(*hudCanvas.Parent(), CanvasName);
  if (!flat) flat = Node::FindActive(CanvasName);
  if (flat) Stretch(*flat);
  return flat;
}

Ref<Node> QelMobileGamePlayPreview::EnsurePanels(Node& hudCanvas) {
  const auto flat = FindOrCreate(hudCanvas);
  if (!flat || QelUiSkin::PreviewMobile) return flat;
  for (std::string_view id : kBars) SetGroupActive(*flat, id, false);
  for (std::string_view id : {MobileInventory, MobileSkill}) SetGroupActive(*flat, id, false);
  return flat;
}

void QelMobileGamePlayPreview::TryEnable(Node& hudCanvas) {
  if (QelUiSkin::PreviewMobile) Enable(hudCanvas);
}

void QelMobileGamePlayPreview::SuppressClassic(Node& hudCanvas) {
  if (QelUiSkin::PreviewMobile) HideClassicChrome(hudCanvas);
}

void QelMobileGamePlayPreview::Enable(Node& hudCanvas) {
  const auto flat = FindOrCreate(hudCanvas);
  // This check comes before HideClassicChrome, so without the template the player still has the
  // classic bars.
  if (!flat) {
    return LogWarning(
        "[GameUi] Mobile preview is on, but UI/Mobile/MobileGamePlayCanvas is missing. Run Qel → UI → Bake "
        "MobileGamePlayCanvas. Classic HUD stays visible.");
  }
  SetGroupActive(*flat, MobileInventory, true);
  HideClassicChrome(hudCanvas);
  // Collected before ApplyNation, so the index is taken before the first nation's bars are
  // switched off.
  auto index = QelUifBuilder::CollectFromHierarchy(*flat);
  ApplyNation(*flat);
  QelStateBarHud* state = QelStateBarHud::Instance();
  if (state) state->Bind(index);
  if (auto* commands = QelCmdBar::Instance()) commands->Bind(index);
  // Refreshed after the binding, so that the newly bound elements take the current player's
  // values.
  if (state) state->Refresh(QelPlayerState::Current());
  LogInfo("[GameUi] MobileGamePlayCanvas preview on (classic windows stay).");
}
