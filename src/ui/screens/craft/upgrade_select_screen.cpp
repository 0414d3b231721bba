/*
 * Shows a small choice window and hands the chosen number to the caller's callback. Bind remembers
 * the built layout and wires its buttons; Open stores the callback and shows the window. A button
 * then leads through Pick to the answer, while closing drops the callback unanswered.
 */
#include "ui/screens/craft/upgrade_select_screen.h"

#include "engine/base/log.h"
#include "ui/core/ui_groups.h"
#include "ui/core/uif/ui_element.h"
#include "ui/screens/craft/layout_slot.h"

namespace {

constexpr std::string_view kPickButtons[] = {"upgrade_1", "upgrade_2", "upgrade_3"};
constexpr Vec2 kUsualStep{0, -36};
constexpr Color kButtonColor{0.16f, 0.12f, 0.08f, 0.95f};
constexpr Look kReverseLabel{.text = {1, 0.92f, 0.55f}, .size = 12};

// A missing first button, or two buttons less than one unit apart, gives no usable direction, so
// the usual step is taken. With buttons at y 40 and y 0 the step is -40.
Vec2 StepBetween(const Ref<Node>& first, const UiRect& second) {
  const Vec2 step = first ? second.Pos() - first->rect->Pos() : Vec2(0);
  return glm::length(step) < 1 ? kUsualStep : step;
}

}  // namespace

void QelUpgradeSelectScreen::Bind(const QelUifBuilder::BuildResult& build) {
  // Only the address is kept and Open may use it again, so the build result must outlive this
  // screen.
  _build = &build;
  Wire();
  Hide();
}

void QelUpgradeSelectScreen::Open(int16_t npcSid, std::function<void(uint8_t)> onPick) {
  // Tries the wiring once more when the window has no root yet.
  if (!_window.Root() && _build) Wire();
  // The callback has to be stored first, because the fallback below answers through it.
  _onPick.Wait(std::move(onPick));
  if (!_window.Root()) {
    LogError("[UpgradeSelect] UIF missing — Group_Co_UpgradeSelect");
    return _onPick.Answer(0);
  }
  _window.Root()->SetActive(true);
  _window.Root()->SetIndex(-1);
  LogInfo("[UpgradeSelect] Open npc={}", npcSid);
}

void QelUpgradeSelectScreen::Hide() {
  _window.Hide();
  _onPick.Forget();
}

void QelUpgradeSelectScreen::Pick(uint8_t index) {
  // Hidden before the answer, so the callback already finds this window closed.
  _window.Hide();
  _onPick.Answer(index);
}

void QelUpgradeSelectScreen::Wire() {
  if (!_window.Bind(*_build, QelUiGroups::UpgradeSelect)) return;
  Node& root = *_window.Root();
  // Must come before the loop, which then finds and wires an added third button like the others.
  EnsureReverseButton(root);
  for (uint8_t pick = 0; pick < std::size(kPickButtons); ++pick)
    WireButton(FindElement(root, kPickButtons[pick]), *this, [this, pick] { Pick(pick); });
  WireButton(FindElement(root, "btn_close"), *this, [this] { Hide(); });
}

// Older layouts know only two kinds of upgrade.
void QelUpgradeSelectScreen::EnsureReverseButton(Node& root) {
  const auto second = FindElement(root, "upgrade_2");
  if (!second || FindElement(root, "upgrade_3")) return;
  const Vec2 step = StepBetween(FindElement(root, "upgrade_1"), *second->rect);
  const auto image = second->Get<Image>();
  Place place = Place::Of(*second->rect);
  // The new button continues the row: second position plus the distance from first to second.
  place.pos += step;
  const Panel button = Panel(root, *this).AddBox("upgrade_3", place, {.color = image ? image->color : kButtonColor});
  button.node().Add<QelUiElement>().Set("upgrade_3", "button");
  button.AddLabel("label", Stretched(), "Upgrade Reverse", kReverseLabel);
  // The close button moves on by the same step, and the window grows by its height to make room.
  if (const auto close = FindElement(root, "btn_close")) close->rect->SetPos(close->rect->Pos() + step);
  root.rect->SetSize(root.rect->Size() + Vec2(0, std::abs(step.y)));
}
