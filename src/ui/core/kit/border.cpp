/*
 * Frames a panel with four thin images, each stretched along one edge by its anchors and deaf to
 * touches.
 */
#include "ui/core/kit/border.h"

#include "ui/core/kit/panel.h"

void QelUiPanel::AddBorder(Node& panel, Color color, float thickness) {
  struct Edge {
    const char* name;
    Vec2 min, max;
  };
  for (const Edge& edge : {Edge{"BorderL", {0, 0}, {0, 1}},
                           {"BorderR", {1, 0}, {1, 1}},
                           {"BorderT", {0, 1}, {1, 1}},
                           {"BorderB", {0, 0}, {1, 0}}}) {
    auto& strip = Node::Create(edge.name, &panel).Add<Image>();
    // Equal x anchors mean an upright edge, whose width is the thickness. The 0 leaves the length
    // to the anchors.
    const Vec2 across = edge.min.x == edge.max.x ? Vec2(thickness, 0) : Vec2(0, thickness);
    Place{edge.min, edge.max, Vec2(0.5f), Vec2(0), across}.Put(*strip.node().rect);
    strip.color = color;
    strip.hit = false;
  }
}
