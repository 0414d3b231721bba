/*
 * Runs the event's join window with its countdown, its nation counts and one button that joins or
 * cancels. StartWindow sets the time and shows the window, Update counts down, and ForceClose ends
 * it. The setters store their values and repaint through RefreshTexts, which skips texts that the
 * layout lacks. The button only sends a request through QelBdwScreenHud; the label changes when
 * SetJoined is called.
 */
#include "ui/screens/events/bdw_screen.h"

#include "engine/assets/fields.h"
#include "kit/timing.h"
#include "ui/core/kit/panel.h"
#include "ui/core/kit/window_frame.h"
#include "ui/mobile/ui_window.h"
#include "ui/screens/events/bdw_screen_hud.h"

namespace {

constexpr float WindowScale = 0.7f;
constexpr Look kRizadCount{.text = {0.85f, 0.22f, 0.18f}, .size = 16, .style = FontStyle::Bold, .align = Align::Right};
constexpr Look kVarevadCount{.text = {0.25f, 0.48f, 0.92f}, .size = 16, .style = FontStyle::Bold, .align = Align::Left};

// The layout's own, or a new one in the letters of the panel's first text.
Ref<Text> EnsureCountText(const Panel& panel, std::string_view name, float x, const Look& look) {
  if (const auto child = panel.node().Child(name))
    if (const auto text = child->Get<Text>()) return text;
  // Looked up before the label is added, or the search could find the new, still unstyled text.
  const auto sample = panel.node().Below<Text>();
  Text& text = panel.AddLabel(name, Centred(180, 32, {x, -8}), "", look);
  if (sample) {
    text.font = sample->font;
    text.size = sample->size;
  }
  return text;
}

}  // namespace

void BDWScreen::Fields(FieldList& f) {
  f("mainText", &BDWScreen::mainText)("katilButtonName", &BDWScreen::katilButtonName);
  f("rizadText", &BDWScreen::rizadText)("varevadText", &BDWScreen::varevadText);
  f("katilButton", &BDWScreen::katilButton)("bdwsceenn", &BDWScreen::bdwsceenn);
}

void BDWScreen::Created() {
  if (katilButton) {
    // Earlier handlers are removed first, so one press leads to one call.
    katilButton->onClick.Clear();
    katilButton->onClick.Add(*this, &BDWScreen::PressButton);
  }
  PreparePanel();
}

// The button's parent is the best sign of the visible panel. Next comes the first active child of
// bdwsceenn, then bdwsceenn itself; without that node the component's own rect is used. The result
// can be null.
UiRect* BDWScreen::FindPanel() const {
  if (const Node* parent = katilButton ? katilButton->node().Parent() : nullptr; parent && parent->rect)
    return parent->rect;
  if (!bdwsceenn) return node().rect;
  for (const Node* child : bdwsceenn->Children())
    if (child->rect && child->ActiveSelf()) return child->rect;
  return bdwsceenn->rect;
}

// May run repeatedly: the drag handle and the count texts are added only when they are missing, so
// Created, StartWindow and SetNationCounts can all call it.
void BDWScreen::PreparePanel() {
  UiRect* rect = FindPanel();
  if (!rect) return;
  rect->SetScale(Vec2(WindowScale));
  const Panel panel(rect->node(), *this);
  panel.node().Need<UIWindow>();
  panel.node().Need<HudPart>();
  if (!panel.node().Child("DragHandle")) panel.AddBox("DragHandle", Stretched(), {.color = kClear}).node().SetIndex(0);
  if (!rizadText) rizadText = EnsureCountText(panel, "RizadCount", -120, kRizadCount);
  if (!varevadText) varevadText = EnsureCountText(panel, "VaRevadCount", 120, kVarevadCount);
}

void BDWScreen::StartWindow(int remainingTime) {
  remainTime = std::max(remainingTime, 0);
  isOpen = true;
  // The first second is taken off one second from now, on the real clock.
  _nextTick = Clock::Real() + 1;
  if (bdwsceenn) bdwsceenn->SetActive(true);
  PreparePanel();
  RefreshTexts();
}

void BDWScreen::ForceClose() {
  // Joining ends with the window, so the next one starts with the button on "Join".
  isOpen = katildi = false;
  if (bdwsceenn) bdwsceenn->SetActive(false);
}

void BDWScreen::SetJoined(bool joined) {
  katildi = joined;
  RefreshTexts();
}

void BDWScreen::SetNationCounts(int rizad, int varevad) {
  _rizadCount = std::max(rizad, 0);
  _varevadCount = std::max(varevad, 0);
  // Tries again to create the texts, in case no panel was found earlier.
  if (!rizadText || !varevadText) PreparePanel();
  RefreshTexts();
}

void BDWScreen::RefreshTexts() {
  constexpr int kHour = 3600;
  // Whole hours are left out: 3725 seconds are shown as 125.
  if (mainText) mainText->Set(MinutesSeconds(remainTime % kHour));
  if (katilButtonName) katilButtonName->Set(katildi ? "Cancel" : "Join");
  if (rizadText) rizadText->Set(fmt::format("Rizad  {}", _rizadCount));
  if (varevadText) varevadText->Set(fmt::format("Va Revad  {}", _varevadCount));
}

void BDWScreen::PressButton() {
  QelBdwScreenHud* hud = QelBdwScreenHud::Instance();
  if (!hud) return;
  // katildi stays as it is here, so a second press before SetJoined sends the same request again.
  if (katildi)
    hud->SendDisband();
  else
    hud->SendJoin();
}

// Seconds that passed while the program was in the background count too.
void BDWScreen::Update() {
  if (!isOpen || Clock::Real() < _nextTick) return;
  // One second is due, plus each whole second of delay. With _nextTick at 10 and the clock at
  // 13.4, passed is 4 and the next tick is at 14, so no fraction gets lost.
  const int passed = 1 + int(Clock::Real() - _nextTick);
  _nextTick += passed;
  remainTime -= passed;
  // Closes before repainting, so a time below zero never reaches the text.
  if (remainTime <= 0) return ForceClose();
  RefreshTexts();
}
