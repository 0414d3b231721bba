/*
 * Wires two alternative layouts to the same handlers and shows whichever one can be had. Show asks
 * for the bank layout first and falls back on the HUD group, which is looked up in the build
 * result that Bind has stored. Opening the warehouse and founding a clan both hide the menu before
 * they go on, and Hide covers both layouts, so callers need not know which one is up.
 */
#include "ui/screens/inventory/inn_screen.h"

#include "engine/base/log.h"
#include "kit/amount_text.h"
#include "model/chat/msg_bus.h"
#include "model/texts/ui_text.h"
#include "model/units/player_state.h"
#include "ui/core/kit/code_window.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/notify.h"
#include "ui/core/ui_groups.h"
#include "ui/mobile/export_window.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/screens/npc/npc_ui_controller.h"
#include "ui/screens/npc/npc_windows.h"
#include "ui/screens/social/create_clan_name_screen.h"

namespace {

// Empty when the player may found one.
std::string WhyNoClan(const QelPlayerState& player) {
  // The first check that fails gives the answer, so a player who lacks both level and gold reads
  // only about the level.
  if (player.Level < QelText::ClanLevelLimit) return QelText::ClanDenyLowLevel();
  if (player.Gold < uint32_t(QelText::ClanCost)) return Fill(QelText::ClanDenyLowGold(), Grouped(QelText::ClanCost));
  return player.TovriksId > 0 ? QelText::ClanDenyAlreadyJoined() : "";
}

}  // namespace

void QelInnScreen::Bind(const QelUifBuilder::BuildResult& hud) {
  _build = &hud;
  BindGroup();
}

void QelInnScreen::BindGroup() {
  _group.Bind(*_build, QelUiGroups::Inn);
  _group.OnClick("btn_close", *this, &QelInnScreen::Hide);
  _group.OnClick("btn_warehouse", *this, &QelInnScreen::OpenWarehouse);
  _group.OnClick("btn_makeclan", *this, &QelInnScreen::OnMakeClan);
  _group.Hide();
}

void QelInnScreen::BindBank(Node* bankRoot) {
  _bankRoot = bankRoot;
  if (!_bankRoot) return;
  WireBank();
  _bankRoot->SetActive(false);
}

void QelInnScreen::WireBank() {
  const auto wire = [this](std::string_view name, void (QelInnScreen::*action)()) {
    if (auto control = _bankRoot->Find(name, Case::Ignore)) OnClick(*control, *this, action, Tap::Make);
  };
  if (auto store = _bankRoot->Find("powerupStore", Case::Ignore)) store->SetActive(false);
  for (std::string_view name : {"access storage", "Access Storage.", "Confirm"})
    wire(name, &QelInnScreen::OpenWarehouse);
  wire("walk away", &QelInnScreen::Hide);
}

// Searches upward from the HUD group for a canvas, else takes the HUD's own. With neither, the
// bank root stays empty and the next Show tries again.
void QelInnScreen::EnsureBank() {
  if (_bankRoot) return;
  const auto above = _group.Root() ? _group.Root()->Parent()->Above<Canvas>() : nullptr;
  if (Node* canvas = above ? &above->node() : hudCanvas.get()) BindBank(QelQelmExportBankUi::Ensure(*canvas).get());
}

void QelInnScreen::Show() {
  NpcWindows::Hide(NpcWindows::Dialogue);
  EnsureBank();
  if (_bankRoot) {
    _group.Hide();
    WireBank();
    _bankRoot->SetActive(true);
    QelMobilePanelLayout::RaisePanel(_bankRoot->Need<UiRect>());
    _bankRoot->Get<WindowFrame>()->dismiss = [this] { Hide(); };
    return LogInfo("[Inn] BankUI shown");
  }
  // The group may not have been found when Bind ran, so it is looked up once more. BindGroup
  // leaves it hidden, hence the activation below.
  if (!_group.Root() && _build) BindGroup();
  Node* group = _group.Root();
  // With no layout at all the menu is skipped and the warehouse opens directly.
  if (!group) return OpenWarehouse();
  group->SetActive(true);
  QelMobilePanelLayout::RaisePanel(*group->rect);
  LogInfo("[Inn] CoInn shown");
}

void QelInnScreen::Hide() {
  if (_bankRoot) _bankRoot->SetActive(false);
  _group.Hide();
}

bool QelInnScreen::IsVisible() const { return (_bankRoot && _bankRoot->ActiveSelf()) || _group.IsVisible(); }

void QelInnScreen::OpenWarehouse() {
  Hide();
  const auto* npcs = QelNpcUiController::Instance();
  // Without a controller there is no active NPC to name, and the request carries 0.
  QelNpcUiController::RequestWarehouseOpen(npcs ? npcs->ActiveNpcSid() : 0);
}

void QelInnScreen::OnMakeClan() {
  Hide();
  if (const std::string refusal = WhyNoClan(QelPlayerState::Current()); !refusal.empty())
    return QelNotify::Ok("", refusal);
  if (auto* dialog = QelCreateClanNameScreen::Instance())
    dialog->Open(QelText::ClanInputName());
  else
    QelMsgBus::System("Clan name window is missing.");
}
