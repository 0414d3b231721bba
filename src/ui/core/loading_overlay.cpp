/*
 * Covers the screen while the game loads, with a bar that runs after a target and a line of text.
 * Show and Hide count nested loads in _depth: the first Show resets the bar, and the last Hide
 * closes the screen at once or leaves it up until _closeAt. In between, Update moves the bar,
 * which creeps while _waiting is set and follows SetProgress after that. The layout is kept once
 * it has been loaded.
 */
#include "ui/core/loading_overlay.h"

#include "boot/pack.h"
#include "boot/ui_fonts.h"
#include "engine/assets/template.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "model/texts/ui_text.h"
#include "ui/core/kit/optional_element.h"
#include "ui/core/kit/panel.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/layout_components.h"
#include "ui/core/notify.h"

namespace {

constexpr const char* kLayout = "UI/QelmExport/Loading/Loading";
constexpr QelText::Words kHints[] = {QelText::LoadingCharacter, QelText::LoadingTerrain, QelText::LoadingTile,
                                     QelText::LoadingLightmap,  QelText::LoadingRiver,   QelText::LoadingData};
constexpr double kHintSeconds = 1.15;
constexpr float kCreepTo = 0.42f, kCreepPerSecond = 0.04f;

}  // namespace

void QelLoadingOverlay::Show(std::string_view message, float minSeconds) { Ensure().Begin(message, minSeconds); }
void QelLoadingOverlay::Hide() {
  if (auto* overlay = Instance()) overlay->End();
}

void QelLoadingOverlay::SetProgress(float share, std::string_view message) {
  auto& it = Ensure();
  it._waiting = false;
  it._target = std::clamp(share, 0.f, 1.f);
  if (!message.empty()) it.Say(message);
  // A bar that lags by more than 0.15 jumps to 0.12 short of the target: with 0.1 shown and 0.6
  // wanted it goes to 0.48 and glides from there.
  if (it._target - it._shown > 0.15f) it._shown = it._target - 0.12f;
  it.MoveBar(0);
}

void QelLoadingOverlay::Fail(std::string_view message, std::string_view detail) {
  auto& it = Ensure();
  // Drops all open loads at once. A Hide that still follows finds the count at 0 and the layer
  // off, and merely hides it again.
  it._depth = 0;
  it.HideNow();
  QelNotify::Ok(QelText::ConnectFail(), message, detail);
}

void QelLoadingOverlay::Created() {
  // One below the invitations and questions, which can therefore still appear over it.
  _layer = AddLayer(node(), "QelLoadingOverlay", {.order = kAboveWindows - 1});
  Panel(*_layer, *this).AddBox("Dim", Stretched(), {.color = kBlack});
  _layer->SetActive(false);
}

void QelLoadingOverlay::Begin(std::string_view message, float minSeconds) {
  // A nested Show replaces the shortest time, which still counts from the first Show.
  _minSeconds = std::max(minSeconds, 0.05f);
  const bool first = _depth++ == 0;
  const bool complete = LoadLayout();
  if (first) {
    _shownAt = _hintAt = Clock::Real();
    _waiting = true;
    _hint = 0;
    _target = 0.08f;
    _shown = 0;
    if (complete) PickBackground();
  }
  Say(message.empty() ? QelText::LoadingData() : std::string(message));
  MoveBar(0);
  _layer->SetActive(true);
}

// The bar still runs to its end while the shortest time isn't over.
void QelLoadingOverlay::End() {
  if (_depth > 0 && --_depth > 0) return;
  const double left = _minSeconds - (Clock::Real() - _shownAt);
  if (left <= 0.02 || !_layer->ActiveSelf()) return HideNow();
  _waiting = false;
  _target = 1;
  // After 0.05 s of a shortest 0.2 s, the screen stays for another 0.15 s, in which the bar can
  // cover 0.45 at 3 per second. A shorter rest is stretched to 0.12 s.
  _closeAt = Clock::Real() + std::max(left, 0.12);
}

void QelLoadingOverlay::HideNow() {
  _layer->SetActive(false);
  _waiting = false;
  _target = _shown = 0;
}

void QelLoadingOverlay::Update() {
  if (!_layer->ActiveSelf()) return;
  const float seconds = float(Clock::RealDelta());
  if (_depth > 0) {
    if (_waiting) Creep(seconds);
    // The further the bar lags, the faster it goes: 2 per second when 0.5 behind, but no slower
    // than 0.35 once it is within 0.0875.
    MoveBar(seconds * std::max(0.35f, 4 * std::abs(_target - _shown)));
  } else {
    MoveBar(seconds * 3);
    if (Clock::Real() >= _closeAt) HideNow();
  }
}

void QelLoadingOverlay::Creep(float seconds) {
  // From 0.08 the target takes 8.5 s to reach 0.42, where it waits for real progress. The outer
  // max keeps it from ever moving back.
  _target = std::max(_target, std::min(_target + kCreepPerSecond * seconds, kCreepTo));
  if (Clock::Real() - _hintAt <= kHintSeconds) return;
  _hintAt = Clock::Real();
  _hint = (_hint + 1) % int(std::size(kHints));
  Say(kHints[_hint]());
}

void QelLoadingOverlay::Say(std::string_view message) {
  if (_message) _message->Set(message);
}

void QelLoadingOverlay::MoveBar(float step) {
  // The step limits the move in both directions, and a smaller gap is closed exactly, so the bar
  // doesn't overshoot. A step of 0 only writes the current share to the image.
  _shown += std::clamp(_target - _shown, -step, step);
  if (_bar) _bar->fill = _shown;
}

// Without it the screen is just black.
bool QelLoadingOverlay::LoadLayout() {
  if (_layout) return true;
  auto source = QelPack::Load<Template>(kLayout);
  if (!source) {
    LogError("[Loading] Missing Resources/{}", kLayout);
    return false;
  }
  _layout = source->Make(&*_layer);
  _layout->SetName("Loading");
  _layout->rect->Stretch().SetScale(Vec2(1));

  const Ref<Text> version = PartOf<Text>(_layout->Find("versionText"));
  if (version) WriteVersion(*version);
  _message = PartOf<Text>(_layout->Find("versionText (1)"));
  // A layout without a separate message text shows the messages in place of the version.
  if (!_message) _message = version;
  if (_message) {
    _message->rich = true;
    _message->size = 18;
    _message->style = FontStyle::Bold;
    QelUiFonts::Apply(*_message);
  }
  _bar = PartOf<Image>(_layout->Find("filll"));
  return true;
}

// Never the same image twice in a row.
void QelLoadingOverlay::PickBackground() {
  auto child = _layout->Child("Loading");
  auto image = child ? child->Get<Image>() : nullptr;
  const auto all = QelPack::LoadAll<Sprite>("UI/LoadingBg");
  if (!image || all.empty()) return;
  const int count = int(all.size()), picked = _random.Below(count);
  // After image 2 of 3, another 2 becomes (2 + 1) % 3 = 0. The initial -1 matches no pick, so the
  // first one stands.
  _background = picked == _background ? (picked + 1) % count : picked;
  image->sprite = all[size_t(_background)];
  image->keepAspect = true;
  image->SetEnabled(true);
}
