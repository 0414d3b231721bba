/*
 * Works out which canvas is outermost, how far it is scaled and where it lies on the screen, and
 * lists the fields of canvases, groups and clips. Scale and OnScreen follow the root's settings,
 * so nested canvases share them.
 */
#include "engine/ui/canvas.h"

#include "engine/platform/device.h"
#include "engine/scene/node.h"

namespace engine {

bool Canvas::IsRoot() const {
  for (Node* n = node().Parent(); n; n = n->Parent())
    if (n->rect && n->rect->Part<Canvas>()) return false;
  return true;
}

Canvas* Canvas::Root() {
  Canvas* root = this;
  for (Node* n = node().Parent(); n; n = n->Parent())
    if (auto* above = n->rect ? n->rect->Part<Canvas>() : nullptr) root = above;
  return root;
}

float Canvas::Scale() const {
  const Canvas& root = *const_cast<Canvas*>(this)->Root();
  if (!root.fitScreen) return 1;
  // A 1920x1080 screen over a reference of 960x1080 gives shares of 2 and 1: a match of 0 scales
  // by 2, 1 by 1, and 0.5 by about 1.41. The lower bound of 1 prevents a division by zero.
  Vec2 share = glm::max(Device::ScreenSize(), Vec2(1)) / glm::max(root.reference, Vec2(1));
  return std::pow(share.x, 1 - root.match) * std::pow(share.y, root.match);
}

UiPlace Canvas::OnScreen() const {
  float scale = Scale();
  Vec2 size = Device::ScreenSize() / scale;
  // The area is centred on zero in canvas units; the scale and the shift to the screen's middle
  // turn it into pixels.
  return {{-size * 0.5f, size}, {{scale, 0}, {0, scale}, Device::ScreenSize() * 0.5f}};
}

void Canvas::Raise() {
  // One counter for all canvases, so the one raised last has the highest number.
  static uint32_t last = 0;
  _shown = ++last;
}

void Canvas::Enabled() { Raise(); }

void Canvas::Fields(FieldList& f) {
  f("order", &Canvas::order)("ownOrder", &Canvas::ownOrder)("takesHits", &Canvas::takesHits);
  f("fitScreen", &Canvas::fitScreen)("reference", &Canvas::reference)("match", &Canvas::match);
}

void CanvasGroup::Fields(FieldList& f) {
  f("alpha", &CanvasGroup::alpha)("interactable", &CanvasGroup::interactable);
  f("blocksHits", &CanvasGroup::blocksHits)("ignoreAbove", &CanvasGroup::ignoreAbove);
}

void ClipRect::Fields(FieldList& f) { f("round", &ClipRect::round); }

}  // namespace engine
