/*
 * Builds the widget sheet for three screen sizes, lets it run for a few frames and checks that a
 * picture of the full size comes out.
 */
#include "engine/ui/widget_sheet.h"

#include <doctest/doctest.h>

#include "engine/base/clock.h"
#include "support/ui_stage.h"

using namespace engine;

// Draws everything once, on a wide phone too. IMAGES=folder keeps the images.
TEST_CASE("the widget sheet") {
  for (Vec2 size : {Vec2(1920, 1080), Vec2(2340, 1080), Vec2(1280, 720)}) {
    Stage stage(size);
    Node& sheet = MakeWidgetSheet();
    for (int frame = 0; frame < 3; ++frame) {
      Clock::NextFrame();
      Lifecycle::RunLateUpdates();
      ui::UpdateNow();
      stage.Screenshot();
    }
    auto pixels = stage.Screenshot();
    CHECK(pixels.size() == size_t(size.x * size.y));
    if (auto* folder = getenv("IMAGES"))
      CHECK(WritePng(fmt::format("{}/widgets_{}x{}.png", folder, size.x, size.y), int(size.x), int(size.y), pixels));
    // The sheet has a root of its own outside the stage, so it is removed before the next size
    // builds another.
    Destroy(sheet);
  }
}
