/*
 * Checks how long the loading screen stays up, with a clock that the test moves itself. The
 * Loading fixture feeds its own time to Clock, and Pass moves that time in small steps with a
 * frame for each. The overlay is made from the small layout in the pack, so the pack is set before
 * the first Show. Overlay, OnScreen and Bar need an overlay that exists.
 */
#include "ui/core/loading_overlay.h"

#include <doctest/doctest.h>

#include "model/texts/ui_text.h"
#include "support/pack_maker.h"
#include "support/ui_screen.h"
#include "ui/core/notify.h"

namespace {

struct Loading : Screen {
  double now = 100;
  Loading() {
    RegisterUi();
    Clock::SetSource({[this] { return now; }, {}});
  }
  ~Loading() {
    // The overlay is freed here so that the next case starts without one. The clock source reads
    // now through this fixture, so it has to be replaced before the fixture is gone.
    if (auto* overlay = QelLoadingOverlay::Instance()) Destroy(overlay->node());
    Lifecycle::FreeDestroyed();
    Clock::SetSource({});
  }
  void Pass(double seconds) {
    // Adding 0.05 again and again gathers rounding errors, and the margin of 0.001 keeps them from
    // costing an extra frame. Pass(0.1) runs two frames.
    for (double end = now + seconds; now < end - 0.001;) {
      now += 0.05;
      Frame();
    }
  }
  static Node& Overlay() { return *QelLoadingOverlay::Instance()->node().Child("QelLoadingOverlay"); }
  static bool OnScreen() { return Overlay().Active(); }
  static float Bar() {
    auto bar = Overlay().Find("filll");
    return bar ? bar->Get<Image>()->fill : -1;
  }
};

// The parts of the layout that the overlay looks for.
// clang-format off
constexpr const char* kLayout = R"json({"name":"Any","components":[{"type":"UiRect"}],"children":[
  {"name":"versionText (1)","components":[{"type":"UiRect"},{"type":"Text"}]},
  {"name":"versionText","components":[{"type":"UiRect"},{"type":"Text"}]},
  {"name":"filll","components":[{"type":"UiRect"},{"type":"Image"}]}]})json";
// clang-format on

}  // namespace

TEST_CASE_FIXTURE(Loading, "the loading screen stays for its shortest time, and as long as anybody needs it") {
  SetBuiltIn(OpenPack({{"UI/QelmExport/Loading/Loading.prefab", kLayout}}));
  QelLoadingOverlay::Hide();  // before there is one
  QelLoadingOverlay::Show("", 0.35f);
  CHECK(Overlay().Find("versionText (1)")->Get<Text>()->Get() == "Loading data...");
  CHECK(Overlay().Find("versionText")->Get<Text>()->Get() == "ver " + Device::Version());
  Pass(0.1);
  QelLoadingOverlay::Hide();
  Pass(0.2);
  // 0.3 of the 0.35 seconds have passed: IsVisible already says no, but the picture is still
  // there. At 0.4 it is gone.
  CHECK((OnScreen() && !QelLoadingOverlay::IsVisible() && Bar() > 0.5f));
  Pass(0.1);
  CHECK(!OnScreen());

  QelLoadingOverlay::Show("Reconnecting", 0.2f);
  Pass(12);
  CHECK(Bar() == doctest::Approx(0.42f));
  CHECK(Overlay().Find("versionText (1)")->Get<Text>()->Get() != "Reconnecting");
  QelLoadingOverlay::SetProgress(0.9f, "Rivers");
  CHECK(Bar() == doctest::Approx(0.78f));
  // Two calls of Show are open now, so the first Hide leaves the screen up and the second takes it
  // down.
  QelLoadingOverlay::Show("", 0);
  QelLoadingOverlay::Hide();
  CHECK(OnScreen());
  QelLoadingOverlay::Hide();
  CHECK(!OnScreen());
  QelLoadingOverlay::Hide();  // one too many does nothing

  QelLoadingOverlay::Show("", 1);
  QelLoadingOverlay::Hide();
  QelLoadingOverlay::Show("Again", 1);  // while it closes
  Pass(2);
  CHECK(OnScreen());
  // Fail closes the screen at once, although the last Show has had no Hide, and hands its message
  // to the notice box.
  QelLoadingOverlay::Fail("The world is gone.", "");
  bool told = false;
  QelNotify::Instance()->node().Each<Text>([&](Text& text) { told |= text.Get() == "The world is gone."; });
  CHECK((!OnScreen() && told));
  Destroy(QelNotify::Instance()->node());
}
