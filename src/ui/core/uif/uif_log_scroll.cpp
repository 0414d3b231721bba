/*
 * Turns a plain log panel into a scrolling one. Ensure nests a host, a clipping viewport and a
 * content node in the panel and moves the text into the innermost; WireScrollbar then makes the
 * layout's own images work as bar, handle and arrows. The nodes are looked up by name before they
 * are created. Text and content start with a provisional height of 40, until RefreshContentHeight
 * measures the text.
 */
#include "ui/core/uif/uif_log_scroll.h"

#include "engine/ui/canvas.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/safe_area.h"

namespace {

Node& Child(Node& parent, std::string_view name) {
  auto there = QelSafeArea::Find(parent, name);
  Node& node = there ? *there : Node::Create(name, &parent);
  node.Need<UiRect>();
  return node;
}

void HangFromTop(Node& node) {
  node.rect->SetAnchors({0, 1}, {1, 1}).SetPivot({0.5f, 1}).SetPos({0, 0}).SetSize({0, 40});
}

void Hold(Node& content, Text& log) {
  if (log.node().Parent() == &content) return;
  log.node().SetParent(&content);
  HangFromTop(log.node());
}

// The part of a layout's bar that looks like its handle.
UiRect* FindHandle(Node& bar) {
  UiRect* found = nullptr;
  // In a bar 200 high, children above 20 and below 170 qualify, which leaves out small arrows and
  // a track of full length. Of several the last one wins.
  float longest = 0.85f * bar.rect->Local().size.y;
  for (Node* child : bar.Children())
    if (child->rect && child->rect->Local().size.y > 20 && child->rect->Local().size.y < longest) found = child->rect;
  if (!found && !bar.Children().empty())
    bar.Each<TexImage>([&](TexImage& image) {
      float height = image.node().rect->Local().size.y;
      if (height >= 12 && height <= 80) found = image.node().rect;
    });
  return found;
}

UiRect& MakeHandle(Node& bar) {
  Node& thumb = Child(bar, "Thumb");
  thumb.rect->SetAnchors({0, 0.3f}, {1, 0.7f}).SetOffsets({0, 0}, {0, 0});
  thumb.Add<Image>().color = {0.75f, 0.65f, 0.35f, 0.9f};
  return *thumb.rect;
}

Scrollbar& MakeScrollbar(Node& node) {
  UiRect* found = FindHandle(node);
  UiRect& handle = found ? *found : MakeHandle(node);
  handle.Stretch();  // a layout's handle has a size of its own, which the bar would add to
  auto& bar = node.Add<Scrollbar>();
  // A handle without a picture still needs a Graphic to take touches and to be the bar's target,
  // so it gets one that is almost invisible.
  if (!handle.Part<Graphic>()) handle.node().Add<Image>().color = kWhite.WithAlpha(0.01f);
  handle.Part<Graphic>()->hit = true;
  bar.target = *handle.Part<Graphic>();
  bar.handle = handle;
  return bar;
}

void WireArrowButtons(Node& node, Scrollbar& bar) {
  Button *up = nullptr, *down = nullptr;  // the first and the last: the handle between them may be a button too
  node.Each<Button>([&](Button& arrow) {
    if (&arrow.node() != &node) (up ? down : up) = &arrow;
  });
  // The value is 1 at the top and 0 at the bottom, hence the plus for up. From 0.95 a click on it
  // ends at 1, not 1.07.
  const auto wire = [&](Button* arrow, float step) {
    if (arrow) OnClick(arrow->node(), bar, [&bar, step] { bar.Set(glm::clamp(bar.Value() + step, 0.f, 1.f)); });
  };
  wire(up, 0.12f);
  wire(down, -0.12f);
}

}  // namespace

ScrollView& QelUifLogScroll::Ensure(Node& panel, Text& log, std::string_view scrollbarId, float bottomPad,
                                    float leftPad) {
  Node& host = Child(panel, "LogScrollHost");
  // A finished view is returned as it is, so other pads or another bar have no effect in later
  // calls.
  if (auto built = host.Get<ScrollView>(); built && built->content) return *built;
  if (auto old = panel.Get<ScrollView>()) Destroy(*old);
  host.rect->SetAnchors({0, 0}, {1, 1}).SetOffsets({0, bottomPad}, {0, -2});
  Node& viewport = Child(host, "LogViewport");
  viewport.rect->SetAnchors({0, 0}, {1, 1}).SetOffsets({leftPad, 0}, {-6, -2});
  viewport.Need<ClipRect>();
  log.align = Align::UpperLeft;
  log.wrap = log.rich = true;
  log.cut = log.hit = false;
  Node& content = Child(viewport, "LogContent");
  HangFromTop(content);
  Hold(content, log);

  auto& scroll = host.Need<ScrollView>();
  scroll.content = *content.rect;
  scroll.wheel = 28;
  scroll.inertia = true;
  if (auto bar = FindElement(panel, scrollbarId)) {
    bar->SetIndex(-1);
    WireScrollbar(scroll, *bar);
  }
  host.SetIndex(0);
  return scroll;
}

void QelUifLogScroll::WireScrollbar(ScrollView& scroll, Node& node) {
  node.Each<Graphic>([](Graphic& graphic) { graphic.hit = true; });
  auto there = node.Get<Scrollbar>();
  Scrollbar& bar = there ? *there : MakeScrollbar(node);
  bar.onlyWhenNeeded = false;
  scroll.bar = bar;
  WireArrowButtons(node, bar);
}

void QelUifLogScroll::RefreshContentHeight(Text& log, ScrollView& scroll, bool stickToBottom) {
  if (!scroll.content) return;
  // Measured at the text's present width, since wrapping depends on it: 100 becomes 104, and 10 is
  // raised to 24. The position is set last because it refers to the new height.
  float height = std::max(log.Preferred(log.node().rect->Local().size.x).y + 4, 24.f);
  log.node().rect->SetLength(Axis::Y, height);
  scroll.content->SetSize({0, height});
  if (stickToBottom) scroll.SetPosition(0);
}
