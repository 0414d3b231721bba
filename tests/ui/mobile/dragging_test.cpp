/*
 * Drags widgets, panels and windows with a simulated finger and checks where they settle, what is
 * saved and what follows them. Desk supplies the HUD canvas, 100-unit squares to drag and a
 * four-step gesture, and reads the stored layout back through QelHudLayout. The editing flag and
 * the stored layout outlive a case, so its destructor resets both. The last cases check smaller
 * pieces: the bounce of a pressed image, the reading of an amount and the names of camps.
 */
#include <doctest/doctest.h>

#include "engine/platform/prefs.h"
#include "model/zones/military_camp.h"
#include "support/ui_screen.h"
#include "ui/core/layout_components.h"
#include "ui/mobile/free_drag.h"
#include "ui/mobile/hud_panel_drag.h"
#include "ui/mobile/hud_place.h"
#include "ui/mobile/ui_window.h"
#include "ui/screens/hotkeys/hud_layout_edit.h"

namespace {

bool Near(Vec2 a, Vec2 b) { return glm::distance(a, b) < 0.01f; }

// It does nothing with a drop; being there is enough to make its node count as a slot, from which
// a window can't be dragged.
struct DropTarget : PointerComponent {
  void OnDrop(PointerEvent&) {}
};

// One unit is one pixel.
struct Desk : Screen {
  Node& hud = AddLayer(scene, "HudCanvas", {.order = 100});

  ~Desk() {
    QelHudLayout::Editing = false;
    Prefs::SetText(QelHudLayout::PrefsKey(), "");
  }
  UiRect& Square(Vec2 lowerLeft, Node* parent = nullptr, float size = 100) {
    return *Add<Image>(lowerLeft, Vec2(size), parent ? parent : &hud).node().rect;
  }
  // The drag begins 50 pixels to the right of the press, and goes on by `by` from there.
  void Drag(Vec2 press, Vec2 by) {
    // The 50 units only start the drag and don't move the widget: its path is `by` alone.
    const Vec2 begin = press + Vec2(50, 0);
    // This frame lets components that were just added, and rects that were just moved, take effect
    // before the press looks for its target.
    Frame();
    for (auto [at, phase] : {std::pair{press, TouchPhase::Began}, std::pair{begin, TouchPhase::Moved},
                             std::pair{begin + by, TouchPhase::Moved}, std::pair{begin + by, TouchPhase::Ended}}) {
      PostTouch(1, at, phase);
      Frame();
    }
  }
  std::vector<QelHudWidgetPos> Saved() { return QelHudLayout::Load().widgets; }
};

}  // namespace

TEST_CASE_FIXTURE(Desk, "a freely dragged widget is saved under its id, and kept on the screen when it asks for that") {
  UiRect& widget = Square({500, 500});
  auto& drag = widget.node().Add<QelFreeDrag>();
  Drag({510, 590}, {-540, 0});
  // 500 - 540 = -40. Without an id the widget moves but nothing is stored.
  CHECK((Near(widget.Pos(), {-40, 500}) && Saved().empty()));

  drag.WidgetId = "buffs";
  Drag({10, 590}, {-50, 0});
  CHECK((Near(widget.Pos(), {-90, 500}) && Saved().at(0).x == doctest::Approx(-90)));

  drag.KeepOnScreen = true;
  Drag({5, 510}, {-20, 560});
  // Unchecked, the drag would end at (-110, 1060). The limits leave 58 of the widget's 100 units
  // in view: -42 + 100 = 58 at the left, 1080 - 1022 = 58 at the top.
  CHECK((Near(widget.Pos(), {-42, 1022}) && Saved().at(0).y == doctest::Approx(1022)));

  widget.SetPos({-42.4f, 500});
  QelFreeDrag::ClampToCanvas(widget);
  // 0.4 units beyond the limit is tolerated, so a widget at the edge isn't shifted by rounding.
  CHECK(widget.Pos().x == -42.4f);
}

TEST_CASE_FIXTURE(Desk, "a bound widget takes its followers along, moves only while editing, and finds home again") {
  Prefs::SetText(QelHudLayout::PrefsKey(), R"({"widgets":[{"id":"probe","x":540,"y":500}]})");
  UiRect& widget = Square({500, 500});
  // An empty reference among the followers has to be skipped.
  const Ref<UiRect> followers[] = {Square({900, 100}), nullptr};
  QelHudPlace::BindGroup(widget, "probe", followers);
  Drag({550, 550}, {100, 0});
  // The stored x of 540 shifts the widget by 40 and the follower with it, from 900 to 940. The
  // drag adds nothing, as editing is off.
  CHECK((Near(widget.Pos(), {540, 500}) && Near(followers[0]->Pos(), {940, 100})));

  QelHudLayout::Editing = true;
  // Called after the flag has changed, so that the widgets' readiness to take touches matches it.
  QelHudWidgetDrag::RefreshRaycasts();
  Drag({550, 510}, {100, 560});
  // The widget is stopped at 1022 after 522 of the 560 units. The follower gets the shift that was
  // really made, 100 + 522 = 622, so the group keeps its shape.
  CHECK((Near(widget.Pos(), {640, 1022}) && Near(followers[0]->Pos(), {1040, 622})));
  CHECK(Saved().at(0).y == doctest::Approx(1022));
  QelHudPlace::RestoreDefaults();
  // Home is where the group stood before the stored position was applied, not the 540 it was
  // loaded with.
  CHECK((Near(widget.Pos(), {500, 500}) && Near(followers[0]->Pos(), {900, 100})));

  QelHudPlace::Bind(widget, "probe");
  QelHudPlace::Bind(widget, "probe");
  QelHudPlace::RestoreDefaults();
  // Binding again neither adds a second child nor takes a moved position for home.
  CHECK((Near(widget.Pos(), {500, 500}) && widget.node().Children().size() == 1));
}

TEST_CASE_FIXTURE(Desk, "panels keep clear of each other and inside their parent") {
  QelHudPanelDrag::Register(Square({590, 510}));
  UiRect& panel = Square({0, 0});
  UiRect& list = Square({0, 0}, &panel.node());
  // The huge square reaches far below the panel, but it is clipped, so it must not count towards
  // the room the panel takes.
  list.node().Add<ClipRect>();
  Square({0, -4000}, &list.node(), 5000);
  // The registered panel covers x 590 to 690 and y 510 to 610, and a gap of 8 is kept: 590 - 8 -
  // 100 = 482. From (600, 520) the ways right and up are both 98 long, and up wins with 610 + 8 =
  // 618.
  const std::pair<Vec2, Vec2> rows[] = {
      {{500, 500}, {482, 500}},  // the shorter way out
      {{600, 520}, {600, 618}},  // upwards, when both are as long
      {{1900, -30}, {1820, 0}},
  };
  for (auto [dropped, settled] : rows) {
    QelHudPanelDrag::PlaceClear(panel.SetPos(dropped));
    CHECK(Near(panel.Pos(), settled));
  }

  int released = 0;
  auto& drag = panel.node().Add<QelHudPanelDrag>();
  drag.Released.Add(drag, [&] { ++released; });
  Drag({1830, 50}, {0, 7});
  // A move of 7 is still taken for a tap: the panel stays, no release is reported and the click
  // goes through.
  CHECK((Near(panel.Pos(), {1820, 0}) && released == 0 && !drag.ConsumeClick()));
  Drag({1830, 50}, {30, 300});
  // A real drag swallows the one click that follows it; asking a second time yields false. x stays
  // at 1820, held by the parent's edge.
  CHECK((Near(panel.Pos(), {1820, 300}) && released == 1 && drag.ConsumeClick() && !drag.ConsumeClick()));
}

TEST_CASE_FIXTURE(Desk, "a layout's outermost window is dragged, but not by a slot and not once it is pinned") {
  UiRect& outer = Square({0, 0}, nullptr, 600);
  UiRect& inner = Square({0, 0}, &outer.node(), 500);
  Square({300, 300}, &inner.node()).node().Add<DropTarget>();
  outer.node().Add<UIWindow>();
  inner.node().Add<UIWindow>();
  Drag({50, 50}, {100, 100});
  // The inner position is relative to the outer window, so zero means that it was carried along
  // and not dragged itself.
  CHECK((Near(outer.Pos(), {100, 100}) && Near(inner.Pos(), {0, 0})));
  // The slot was carried to 400 to 500 on both axes, so this press lands on it. The check at the
  // end covers both this drag and the one after pinning.
  Drag({410, 450}, {100, 100});
  UIWindow::Pin(outer.node());
  Drag({150, 150}, {100, 100});
  CHECK(Near(outer.Pos(), {100, 100}));
}

TEST_CASE_FIXTURE(Desk, "a pressed image comes back to its own scale") {
  // A scale other than 1 shows that the bounce returns to what the image had, not to a fixed
  // value.
  UiRect& image = Square({0, 0}).SetScale(Vec2(2));
  PointerEvent press;
  auto& bounce = image.node().Add<ImageBouncingEffects>();
  Frame();
  bounce.OnPointerDown(press);
  Clock::Skip(0.2);
  Frame();
  Frame();
  CHECK(image.Scale() == Vec2(2));
}

TEST_CASE_FIXTURE(Desk, "an amount is read from its digits alone") {
  auto& amount = Square({0, 0}).node().Add<InputFormatter>();
  CHECK(amount.GetValue() == 0);
  amount.inputField = amount.node().Add<InputField>();
  // A minus sign is dropped like any other character. 2147483648 is one more than a 32-bit int can
  // hold and gives 0 instead of wrapping round.
  for (auto [text, value] : {std::pair{"1,250 gold", 1250}, {"-7", 7}, {"none", 0}, {"2147483648", 0}}) {
    amount.inputField->Set(text);
    CHECK(amount.GetValue() == value);
  }
}

TEST_CASE("a camp is named after its group and its place in it") {
  // Zone 3 belongs to no group and gets an empty label.
  for (auto [zone, label] : {std::pair{6, "Vavuruda 3"}, {13, "Voridi 2"}, {21, "Rezaded 1"}, {3, ""}})
    CHECK(QelMilitaryCamp::LabelForZone(zone) == label);
}
