/*
 * Shows the two nation buttons and passes the choice to the owner through callbacks. Show binds
 * the window the first time, clears both buttons and opens it; a click goes through SelectNation,
 * which marks the button and then calls OnNationSelected. Closing is left to the owner, through
 * Hide.
 */
#include "ui/screens/login/nation_select_screen.h"

#include "engine/base/log.h"
#include "ui/core/login_groups.h"
#include "ui/core/uif/ui_button_visual.h"

namespace {

constexpr std::string_view kGroup = "Group_NationSelect", kLayout = "UI/NationSelect/re_nation_select";
constexpr std::string_view kRizadButton = "btn_rizad_selection", kVarevadButton = "btn_vuzi_selection";

}  // namespace

bool QelNationSelectScreen::Bind() {
  // A bound root means the click handlers are already attached, so a second Show does not add them
  // again. A failed Bind returns false and is tried afresh at the next Show.
  if (_window.Root()) return true;
  const auto canvas = QelUiPanels::FindGameCanvas();
  if (!canvas) return false;
  const auto group =
      QelUiPanels::FindOrBuildGroup(*canvas, kGroup, kLayout, fmt::format("[QelUI] Missing Resources/{}.json", kLayout),
                                    "[QelUI] Nation select UIF JSON parse failed: ");
  if (!group || !_window.Bind(QelUifBuilder::CollectFromHierarchy(*group), kGroup)) return false;
  _window.OnClick(kRizadButton, *this, [this] { SelectNation(NationRizad); });
  _window.OnClick(kVarevadButton, *this, [this] { SelectNation(NationVarevad); });
  _window.OnClick("btn_back", *this, [this] {
    LogInfo("[QelUI] Nation select back");
    if (OnBack) OnBack();
  });
  return true;
}

void QelNationSelectScreen::Show() {
  if (auto canvas = QelUiPanels::FindGameCanvas()) QelUiPanels::HideAuthPanels(*canvas);
  if (!Bind()) return LogError("[QelUI] Group_NationSelect missing — import Nation Select into GameCanvas.");
  // 0 is neither nation, so both buttons start off, whatever was chosen before.
  ShowChoice(0);
  _window.Show(0);
}

void QelNationSelectScreen::Hide() { _window.Hide(); }

void QelNationSelectScreen::SelectNation(int nation) {
  LogInfo("[QelUI] Nation selected: {} ({})", nation == NationRizad ? "Rizad" : "Varevad", nation);
  ShowChoice(nation);
  if (OnNationSelected) OnNationSelected(nation);
}

void QelNationSelectScreen::ShowChoice(int nation) {
  _window.Each([&](Node& root) {
    if (auto visual = FindElement<QelUiButtonVisual>(root, kRizadButton)) visual->SetOn(nation == NationRizad);
    if (auto visual = FindElement<QelUiButtonVisual>(root, kVarevadButton)) visual->SetOn(nation == NationVarevad);
  });
}
