/*
 * Shows a stall's set-up window from an exported layout and turns the stall's events into system
 * messages. The window is mounted by the first ShowSetUp and kept; later calls only refresh and
 * raise it. HideSetUp merely deactivates it, so SlotsChanged can still reach the PazarKurUI below
 * it.
 */
#include "ui/screens/market/slave_pazar_hud.h"

#include "engine/base/log.h"
#include "model/chat/msg_bus.h"
#include "ui/core/kit/window_frame.h"
#include "ui/mobile/export_popup.h"
#include "ui/mobile/ui_window.h"
#include "ui/screens/market/pazar_tool_tip_hud.h"
#include "ui/screens/market/pazar_util.h"
#include "ui/screens/own_stall/pazar_kur_ui.h"

namespace {

constexpr std::string_view kResourcePath = "UI/QelmExport/SlavePazar/SlavePazar";

}  // namespace

// When the layout is missing, _root stays empty and the next ShowSetUp tries again.
void QelSlavePazarHud::Mount() {
  _root = QelQelmUiUtil::Mount(kResourcePath, "SlavePazar");
  if (!_root) return LogError("[SlavePazar] {} is missing", kResourcePath);
  UIWindow::Pin(*_root);
  _root->Need<WindowFrame>().dismiss = [this] { AskToCloseDraft(); };
  if (_root->rect) _root->rect->SetScale(Vec2(1));
  _ui = _root->Below<PazarKurUI>();
}

// Without its window the player could neither go on nor walk away.
void QelSlavePazarHud::ShowSetUp() {
  if (!_root) Mount();
  if (!_root) {
    QelMsgBus::System("SlavePazar UI missing.");
    return RequestClose();
  }
  // Refreshed while still hidden, so old slots don't flash up.
  if (_ui) _ui->refresh();
  _root->SetActive(true);
  _root->SetIndex(-1);
}

void QelSlavePazarHud::HideSetUp() {
  // The tooltip is shared with other stall screens, so it is hidden only if this window was up.
  // The test has to come before the window is deactivated.
  if (IsVisible()) QelPazarToolTipHud::Hide();
  if (_root) _root->SetActive(false);
}

void QelSlavePazarHud::SlotsChanged() {
  if (_ui) _ui->refresh();
}

void QelSlavePazarHud::AddRefused() { QelMsgBus::System("Could not add item to merchant."); }

void QelSlavePazarHud::CancelRefused(int16_t result) { QelMsgBus::System(fmt::format("Cancel failed ({}).", result)); }

void QelSlavePazarHud::Sold(uint32_t itemId, const std::string& buyer) {
  const std::string name = QelmPazarUtil::ItemName(itemId);
  QelMsgBus::System(buyer.empty() ? fmt::format("Sold {}.", name) : fmt::format("{} bought {}.", buyer, name));
}
