/*
 * Opens windows side by side on a 1000 by 500 stage, runs one update of WindowPlaces and compares
 * where they end up. The order in the list is the order of opening, and later windows keep their
 * place while an older one moves aside or is covered.
 */
#include "ui/mobile/window_places.h"

#include <doctest/doctest.h>

#include "support/ui_stage.h"

TEST_CASE("windows that are open together lie beside each other, or the later ones alone are shown") {
  struct Span {
    float left, right;
  };
  struct Row {
    const char* what;
    std::vector<Span> opened;
    const char* places;
  };
  // In the first row 600 units fit left of 700, ending just short of it at 699. In the second only
  // 400 are free between 300 and 700. In the third the older window needs 400, but just 250 are
  // free on either side.
  for (const Row& row : {
           Row{"one in the middle gives way to one at the side", {{200, 800}, {700, 1000}}, "99 700 "},
           Row{"between two at the sides there is no room", {{200, 800}, {0, 300}, {700, 1000}}, "covered 0 700 "},
           Row{"a later one that makes room for an older one isn't the only one in its way",
               {{300, 700}, {250, 350}, {650, 750}},
               "covered 250 650 "},
       }) {
    Stage stage({1000, 500});
    std::vector<Ref<WindowFrame>> frames;
    for (const auto& [left, right] : row.opened)
      frames.emplace_back(stage.Add<WindowFrame>({left, 100}, {right - left, 300}));
    WindowPlaces places;
    places.Update();
    // A covered window is written as a word and a visible one as its rounded left edge, each with
    // a space after it, so the expected strings end in one too.
    std::string found;
    for (const auto& frame : frames)
      found += frame->covered ? "covered " : fmt::format("{} ", std::round(frame->node().rect->Pos().x));
    INFO(row.what);
    CHECK(found == row.places);
  }
}
