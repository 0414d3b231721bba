/*
 * Drives the widgets of the boot screen and decides what the start button does. Others report
 * through the setters, which skip widgets the scene lacks. The button has two roles that exclude
 * each other: it runs an action given to SetStartAction, or it loads the login scene once
 * SetStartEnabled(true) was called.
 */
#include "boot/boot_view.h"

#include "boot/r2_client.h"
#include "engine/base/text.h"
#include "engine/platform/device.h"
#include "engine/scene/node.h"
#include "engine/scene/scenes.h"
#include "kit/engine.h"

namespace {

void SetLine(Ref<Text> line, std::string_view value) {
  if (line) line->Set(value);
}

}  // namespace

QelBootView::QelBootView() : androidVersionUrl(QelR2Client::PublicUrl("android-version.json")) {}

void QelBootView::Fields(FieldList& f) {
  f("websiteUrl", &QelBootView::websiteUrl)("loginSceneName", &QelBootView::loginSceneName);
  f("androidVersionUrl", &QelBootView::androidVersionUrl);
  f("progressBar", &QelBootView::progressBar)("progressFill", &QelBootView::progressFill);
  f("statusText", &QelBootView::statusText)("fileText", &QelBootView::fileText);
  f("speedText", &QelBootView::speedText)("checkText", &QelBootView::checkText);
  f("startButton", &QelBootView::startButton)("websiteButton", &QelBootView::websiteButton)("exitButton",
                                                                                            &QelBootView::exitButton);
}

void QelBootView::Created() {
  if (startButton) startButton->onClick.Set(*this, &QelBootView::OnStart);
  if (websiteButton) websiteButton->onClick.Set(*this, &QelBootView::OnWebsite);
  if (exitButton) exitButton->onClick.Set(*this, Device::Quit);
  // Kept before anyone changes it, so that SetStartEnabled(true) can bring the scene's wording
  // back after "Tekrar dene" or "Kur".
  if (auto label = startButton ? startButton->node().Below<Text>() : nullptr) _startLabel = label->Get();
  SetStartEnabled(false);
  SetProgress(0);
  for (auto line : {fileText, speedText, checkText, statusText}) SetLine(line, "");
}

void QelBootView::SetStatus(std::string_view value) { SetLine(statusText, value); }
void QelBootView::SetFile(std::string_view value) { SetLine(fileText, value); }
void QelBootView::SetSpeed(std::string_view value) { SetLine(speedText, value); }
void QelBootView::SetCheck(std::string_view value) { SetLine(checkText, value); }

void QelBootView::SetProgress(float zeroToOne) {
  zeroToOne = std::clamp(zeroToOne, 0.f, 1.f);
  if (progressBar) progressBar->Set(zeroToOne);
  if (progressFill) progressFill->fill = zeroToOne;
}

void QelBootView::SetStartEnabled(bool enabled) {
  // Must come before the two lines below: SetStartAction without an action clears _updatesReady
  // and turns the button off, which they then set right.
  if (enabled) SetStartAction(nullptr, _startLabel);
  _updatesReady = enabled;
  if (startButton) startButton->interactable = enabled;
}

void QelBootView::SetStartAction(std::function<void()> action, std::string_view label) {
  _startOverride = std::move(action);
  // The login must not open by this button while another action stands in for it, nor after that
  // action is taken away, until SetStartEnabled(true).
  _updatesReady = false;
  if (!startButton) return;
  startButton->interactable = bool(_startOverride);
  // An empty label leaves the present wording in place.
  if (!label.empty()) SetLine(startButton->node().Below<Text>(), label);
}

void QelBootView::OnStart() {
  if (auto action = _startOverride)  // a copy: it may set another one
    action();
  else if (_updatesReady && !loginSceneName.empty())
    Scenes::Load(loginSceneName);
}

void QelBootView::OnWebsite() {
  if (!Blank(websiteUrl)) Device::OpenUrl(Trim(websiteUrl));
}
