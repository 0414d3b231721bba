/*
 * Gives the buttons of the command bar their click actions and, where a table row carries one,
 * their captions. Bind goes through the bars of both nations, looks up each row's id below the bar
 * and hands the row's plain function pointer to the click. OnUi and OnPlayer turn member functions
 * into such pointers and look up their object at the moment of the tap, so binding doesn't depend
 * on the player being there yet.
 */
#include "ui/core/root/cmd_bar.h"

#include "engine/base/log.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/panel.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/root/cmd_actions.h"
#include "ui/core/root/exit_game_hud.h"
#include "ui/core/root/game_ui.h"
#include "ui/core/root/settings_hud.h"
#include "ui/core/ui_groups.h"
#include "world/units/local_player.h"

namespace {

constexpr Look kAddedLabel{.text = {1, 0.92f, 0.55f}, .size = 11};

// The member function is a template argument, not a captured value, so each instance is an
// ordinary function that fits BarButton::action and the table can stay constexpr.
template <auto Operation>
void OnPlayer() {
  if (auto* player = QelLocalPlayer::Find())
    (player->*Operation)();
  else
    LogWarning("[Cmd] Local player not ready");
}

template <auto Operation>
void OnUi() {
  if (auto* ui = QelGameUi::Instance()) (ui->*Operation)();
}

struct BarButton {
  std::string_view id;
  void (*action)();
  std::string_view label = "";
  bool replacesLabel = false;
};

constexpr BarButton kButtons[] = {
    {"btn_inventory", OnUi<&QelGameUi::ToggleInventory>, "Inventory"},
    {"btn_character", OnUi<&QelGameUi::ToggleCharacterSheet>, "Character"},
    {"btn_map", OnUi<&QelGameUi::ToggleMiniMap>, "Map"},
    {"btn_exit", QelExitGameHud::Toggle, "Exit"},
    {"btn_skill", OnUi<&QelGameUi::ToggleSkillTree>, "Skill"},
    {"btn_option", QelSettingsHud::Toggle, "Command"},
    {"btn_sit", OnPlayer<&QelLocalPlayer::ToggleSitStand>},
    {"btn_stand", OnPlayer<&QelLocalPlayer::ToggleSitStand>},
    {"btn_run", OnPlayer<&QelLocalPlayer::ToggleRunWalk>},
    {"btn_walk", OnPlayer<&QelLocalPlayer::ToggleRunWalk>},
    {"btn_attack", QelCmdActions::SendTown, "Town"},
    {"btn_camera", OnPlayer<&QelLocalPlayer::CycleCamera>},
    {"btn_invite", QelCmdActions::OpenMerchant, "Pazar"},
    {.id = "btn_disband", .action = QelSettingsHud::Toggle, .label = "Option", .replacesLabel = true},
    {"btn_control", QelCmdActions::TradeOrNpc, "Trade"},
};

// A button without a text gets a new one. An existing text keeps its words unless it is blank or
// the row insists: "btn_disband" ends up as "Option" whatever its layout says, while "btn_map"
// becomes "Map" only if it was blank.
void EnsureButtonLabel(Button& button, const BarButton& row) {
  const auto text = button.node().Below<Text>();
  if (!text) {
    Panel(button.node(), button).AddLabel("Label", Stretched(), row.label, kAddedLabel);
    return;
  }
  if (row.replacesLabel || Blank(text->Get())) text->Set(row.label);
  text->align = Align::Center;
  text->hit = false;
  // Only small print grows: 10 becomes 11, while 12 stays as the layout has it.
  if (text->size <= 10) text->size = kAddedLabel.size;
  QelUifBuilder::EnsureTextOutline(*text);
  text->color = QelUifBuilder::MakeReadableTextColor(text->color);
}

}  // namespace

void QelCmdBar::Bind(const QelUifBuilder::BuildResult& index) {
  for (std::string_view group : {QelUiGroups::Cmd.Ka, QelUiGroups::Cmd.El}) {
    const auto bar = index.ById[group];
    if (!bar) continue;
    // Set once per bar found, so with both present the El bar's rectangle remains, as it comes
    // last in the loop.
    windowFoot = *bar->node().rect;
    for (const BarButton& row : kButtons)
      EachElement(bar->node(), row.id, [&](Node& element) {
        const auto button = element.Get<Button>();
        if (!button) return;
        OnClick(element, *this, row.action);
        if (!row.label.empty()) EnsureButtonLabel(*button, row);
      });
  }
}
