/*
 * Moves each handled canvas's children into one "SafeArea" node, whose anchors follow the visible
 * part of the screen, and stretches full-screen backgrounds back over the whole canvas. The driver
 * runs late in the frame: a change of screen, safe area or setting refits everything, while other
 * frames only take in new children. Both ways go through Fit, which ensures the node, moves the
 * children and then refits the backgrounds. Code that looks up a canvas child by path has to use
 * Find, since the child may have been moved.
 */
#include "ui/core/safe_area.h"

#include "boot/settings.h"
#include "engine/platform/device.h"
#include "engine/scene/node.h"
#include "engine/ui/canvas.h"

namespace {

// Only RefreshLoose consults these names; FitBelow takes in root canvases directly below the
// game's interface whatever they are called.
constexpr std::string_view kUntouched[] = {"NameplateCanvas", "SkillDragGhost", "QelLoadingOverlay", "SplashCanvas"};

float Squared(Vec2 v) { return glm::dot(v, v); }

// Tolerates anchors up to 2% off the edges and offsets shorter than 4 units, compared as squares
// to spare the root.
bool IsFullStretch(const UiRect& rect) {
  Vec2 min = rect.AnchorMin(), max = rect.AnchorMax();
  return std::max(min.x, min.y) <= 0.02f && std::min(max.x, max.y) >= 0.98f && Squared(rect.OffsetMin()) < 16 &&
         Squared(rect.OffsetMax()) < 16;
}

// Over the whole canvas, seen from inside the safe area.
void Bleed(UiRect& rect, const UiRect& safe) {
  // A child's anchor a lands at min + a * size on the canvas, so this solves for 0 and 1. With a
  // safe area from 0.05 to 0.95, the anchors become about -0.056 and 1.056. A sliver below 0.05
  // would blow up the division, so the child then just fills the safe area.
  Vec2 min = safe.AnchorMin(), size = safe.AnchorMax() - min;
  if (std::min(size.x, size.y) < 0.05f)
    rect.SetAnchors({0, 0}, {1, 1});
  else
    rect.SetAnchors(-min / size, (Vec2(1) - min) / size).SetPivot(Vec2(0.5f));
  rect.SetOffsets({0, 0}, {0, 0});
}

void RefreshBleeds(const UiRect& safe) {
  for (Node* child : safe.node().Children()) {
    if (!child->rect) continue;
    bool marked = bool(child->Get<QelSafeAreaBleed>());
    // The mark stays on the node, so a background is stretched again on later passes without being
    // tested anew. A child marked elsewhere is stretched whatever its anchors are.
    if (!marked && IsFullStretch(*child->rect)) {
      marked = true;
      child->Add<QelSafeAreaBleed>();
    }
    if (marked) Bleed(*child->rect, safe);
  }
}

UiRect& EnsureNode(Node& canvas, bool apply) {
  auto there = canvas.Child(QelSafeArea::kNode);
  bool made = !there || !there->rect;
  if (made) {
    there = Node::Create(QelSafeArea::kNode, &canvas);
    there->layer = canvas.layer;
    there->Add<UiRect>();
  }
  // A new node is fitted even without `apply`, as it has no valid anchors yet.
  if (made || apply) QelSafeArea::Apply(*there->rect);
  return *there->rect;
}

void Fit(Node& canvas, bool apply) {
  UiRect& safe = EnsureNode(canvas, apply);
  for (size_t i = 0; i < canvas.Children().size();) {
    Node* child = canvas.Children()[i];
    // SetParent takes the child out of this list, so the index advances only past the safe area
    // itself. From [A, SafeArea, B], A and B move in that order.
    child == &safe.node() ? void(++i) : child->SetParent(&safe.node());
  }
  RefreshBleeds(safe);
}

void FitBelow(Node& gameUi, bool apply) {
  for (size_t i = 0; i < gameUi.Children().size(); ++i)
    if (auto canvas = gameUi.Children()[i]->Get<Canvas>(); canvas && canvas->IsRoot()) Fit(canvas->node(), apply);
}

}  // namespace

void QelSafeArea::Refresh(Node& gameUi) {
  FitBelow(gameUi, true);
  RefreshLoose(true);
}

void QelSafeArea::AdoptNew(Node& gameUi) { FitBelow(gameUi, false); }

void QelSafeArea::RefreshLoose(bool apply) {
  All<Canvas>([&](Canvas& canvas) {
    if (canvas.IsRoot() && std::ranges::find(kUntouched, canvas.node().Name()) == std::end(kUntouched))
      Fit(canvas.node(), apply);
  });
}

void QelSafeArea::Apply(UiRect& safeArea) {
  Vec2 min{0}, max{1};
  if (QelSettings::NotchSafe) {
    // At least 1 pixel a side, so that a screen without a size doesn't divide by zero. On a screen
    // 2000 wide, a safe area from 100 to 1900 gives anchors 0.05 and 0.95.
    Vec2 screen = glm::max(Device::ScreenSize(), Vec2(1));
    min = Device::SafeArea().pos / screen;
    max = Device::SafeArea().Max() / screen;
  }
  safeArea.SetScale(Vec2(1)).SetPivot(Vec2(0.5f)).SetAnchors(min, max).SetOffsets({0, 0}, {0, 0});
}

Ref<Node> QelSafeArea::Find(const Node& node, std::string_view path) {
  if (path.empty()) return nullptr;
  auto found = node.Child(path);
  // A direct child wins over one of the same path in the safe area. A path that already starts
  // with "SafeArea" isn't tried a second time inside it.
  if (found || path.substr(0, path.find('/')) == kNode) return found;
  auto safe = node.Child(kNode);
  return safe ? safe->Child(path) : nullptr;
}

UiRect& QelSafeArea::Bounds(UiRect& canvas) {
  auto safe = canvas.node().Child(kNode);
  return safe && safe->rect ? *safe->rect : canvas;
}

void QelSafeArea::PlaceAtScreenCenter(UiRect& rect) {
  Node* parent = rect.node().Parent();
  if (!parent || !parent->rect) return;
  Vec2 size = rect.Local().size;
  if (std::min(size.x, size.y) < 2) size = rect.Size();
  Rect room = parent->rect->Local();
  Vec2 center = parent->rect->ToLocal(Device::ScreenSize() / 2.f);
  // The position counts from the parent's middle, where the rect is pinned, so the parent's centre
  // is taken off.
  rect.PinTo(Vec2(0.5f)).SetSize(glm::abs(size)).SetPos(center - room.Center());
}

void QelSafeAreaDriver::LateUpdate() {
  Vec2 screen = Device::ScreenSize();
  Rect safe = Device::SafeArea();
  // `_screen` starts at -1, which no real screen matches, so the first frame does a full refresh.
  if (screen != _screen || safe != _safe || QelSettings::NotchSafe != _notchSafe) {
    _screen = screen;
    _safe = safe;
    _notchSafe = QelSettings::NotchSafe;
    QelSafeArea::Refresh(node());
  } else {
    QelSafeArea::AdoptNew(node());
    // Searching all canvases is left to every 16th quiet frame; the interface's own are looked at
    // in each.
    if (++_frames % 16 == 0) QelSafeArea::RefreshLoose(false);
  }
}
