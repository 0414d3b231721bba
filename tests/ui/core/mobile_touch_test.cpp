/*
 * Checks that buttons enlarged for touch keep their middle, do not grow again on a second pass,
 * and take their texts along.
 */
#include "ui/core/mobile_touch.h"

#include <doctest/doctest.h>

#include "engine/ui/controls.h"
#include "support/ui_stage.h"

TEST_CASE("buttons grow around their middle, once, and their texts stand there") {
  Stage stage;
  auto& outer = stage.Add<Button>({10, 10}, {100, 40});
  auto& label = stage.Add<Text>({0, 0}, {20, 10}, &outer.node());
  auto& inner = stage.Add<Button>({0, 0}, {0, 40}, &outer.node());
  auto& kept = stage.Add<Text>({3, 4}, {20, 10}, &inner.node());
  QelMobileTouch::EnlargeButtons(stage.root, 1.01f);
  CHECK(outer.node().rect->Size() == Vec2(100, 40));
  for (int i = 0; i < 2; ++i) {
    QelMobileTouch::EnlargeButtons(stage.root);
    // The sides become 100 * 1.3 = 130 and 40 * 1.3 = 52, and the second pass must not turn 130
    // into 169. The position is now the middle, 10 + 50 and 10 + 20.
    CHECK((outer.node().rect->Size() == Vec2(130, 52) && outer.node().rect->Pos() == Vec2(60, 30)));
  }
  CHECK((label.align == Align::Center && label.node().rect->Local().size == Vec2(130, 52)));
  // A button without width is left as it is, and so is the text on it.
  CHECK((inner.node().rect->Size() == Vec2(0, 40) && kept.node().rect->Pos() == Vec2(3, 4)));
}
