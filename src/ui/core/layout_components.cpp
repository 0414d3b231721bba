/*
 * Gives small layout components their behaviour: laying content out again, swelling at a press,
 * reading a whole number from an input field and writing the version. They work independently of
 * each other and share no state.
 */
#include "ui/core/layout_components.h"

#include <charconv>
#include <numbers>

#include "engine/base/clock.h"
#include "engine/platform/device.h"
#include "engine/scene/node.h"
#include "engine/ui/layout.h"
#include "kit/amount_text.h"

namespace {

// The limit applies to the squared length, so a scale shorter than 0.01 counts as unset.
bool IsUnset(Vec3 scale) { return glm::dot(scale, scale) < 0.0001f; }

}  // namespace

void ContentFitterRefresh::RefreshContentFitters() { node().Each<UiRect>(ui::Rebuild); }

void ImageBouncingEffects::Created() {
  if (IsUnset(originalScale)) originalScale = Vec3(node().rect->Scale(), 1);
}

void ImageBouncingEffects::OnPointerDown(PointerEvent&) {
  // The earlier swell is stopped first, so that two never write the scale in turn. The new one
  // starts from originalScale, not from the current scale, so quick presses don't add up.
  _bounce.Stop();
  _bounce = Start(*this, Boing());
}

Step ImageBouncingEffects::Boing() {
  constexpr double kSeconds = 0.18, kSwell = 0.12;
  if (IsUnset(originalScale)) originalScale = Vec3(1);
  for (double t = 0; t < kSeconds; co_await NextFrame()) {
    t += Clock::RealDelta();
    // Half a sine wave: 12% larger at 0.09 s, and back to the start at 0.18 s.
    const double swell = kSwell * std::sin(std::numbers::pi * t / kSeconds);
    node().rect->SetScale(Vec2(originalScale) * float(1 + swell));
  }
  // The last frame can pass 0.18 s, where the sine is below zero, so the exact scale is put back.
  node().rect->SetScale(Vec2(originalScale));
}

void ImageBouncingEffects::Fields(FieldList& f) { f("originalScale", &ImageBouncingEffects::originalScale); }

void InputFormatter::Started() {
  if (!inputField) inputField = node().Get<InputField>();
  if (inputField) inputField->content = InputField::Content::Whole;
}

int InputFormatter::GetValue() const {
  if (!inputField) return 0;
  const std::string digits = DigitsOnly(inputField->Value());
  int value = 0;  // stays when the digits can't be read
  std::from_chars(digits.data(), digits.data() + digits.size(), value);
  return value;
}

void InputFormatter::Fields(FieldList& f) { f("inputField", &InputFormatter::inputField); }

void LoadingScreen::Fields(FieldList& f) {
  f("bg", &LoadingScreen::bg)("loadingGame", &LoadingScreen::loadingGame);
  f("teleport", &LoadingScreen::teleport)("loadingArea", &LoadingScreen::loadingArea);
}

void WriteVersion(Text& text) {
  if (text.Get().empty() || text.Get() == "ver") text.Set("ver " + Device::Version());
}

void versionText::Started() {
  if (const auto text = node().Get<Text>()) WriteVersion(*text);
}
