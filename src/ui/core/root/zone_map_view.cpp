/*
 * Keeps the zone map readable while it is zoomed. Each LateUpdate shows the picture of the current
 * map, moves the sheet so that the player's marker is as near the middle as the edges allow, and
 * undoes the zoom on the marker and the labels. Names are then kept apart, and once their areas
 * are settled the tap areas are fitted around them. Marker, labels and picture come from the
 * GUIMap on the same node.
 */
#include "ui/core/root/zone_map_view.h"

#include "boot/pack.h"
#include "engine/ui/text.h"
#include "model/zones/zone_catalog.h"
#include "ui/core/root/gui_map.h"
#include "world/world_bootstrap.h"

namespace {

// The comparison is strict, so rectangles that merely share an edge do not meet.
bool Meet(const Rect& a, const Rect& b) {
  return glm::all(glm::lessThan(a.pos, b.Max())) && glm::all(glm::lessThan(b.pos, a.Max()));
}

// What takes a label's taps lies over its name, or over a dot that has none. It is as large as a fingertip where that
// takes no tap from another name.
void FitTouch(const Node& label, Vec2 dot, const Rect& area, std::span<const Rect> names) {
  constexpr float kMost = 24, kStep = 8;
  const auto touch = label.Child("Touch");
  if (!touch || !touch->rect) return;
  const auto grown = [&](float by) { return Rect{area.pos - by, area.size + 2 * by}; };
  const auto meetsAnother = [&](float by) {
    return std::ranges::any_of(names, [&](const Rect& name) { return name != area && Meet(grown(by), name); });
  };
  // Tries margins of 24, 16, 8 and 0. If even the bare area meets another name, the margin ends at
  // -8 and the touch part is switched off.
  float by = kMost;
  while (by >= 0 && meetsAnother(by)) by -= kStep;
  touch->SetActive(by >= 0);
  touch->rect->SetSize(grown(by).size).SetPos(grown(by).Center() - dot);
}

// A name that would run into another one moves to the other side of its dot. Where there is no room either, the dot
// stands alone until the map is zoomed in.
void KeepNamesApart(const Node& labels, Vec2 zoom) {
  constexpr float kDot = 10, kGap = 8;
  std::vector<Rect> taken;
  std::vector<std::pair<const Node*, Rect>> areas;
  for (const Node* label : labels.Children()) {
    const auto name = label->Below<Text>();
    if (!name || !label->rect) continue;
    UiRect& place = *name->node().rect;
    // The labels undo the zoom on themselves, so their positions are scaled here while the sizes
    // of their names are not.
    const Vec2 dot = label->rect->Pos() * zoom;
    const Vec2 size = name->Preferred(place.Size().x) + Vec2(kGap, 0);
    const auto on = [&](bool upper) { return Rect{dot + Vec2(-size.x / 2, upper ? kDot : -kDot - size.y), size}; };
    const auto isFree = [&](bool upper) {
      return std::ranges::none_of(taken, [&](const Rect& other) { return Meet(on(upper), other); });
    };
    const bool wasUpper = place.Pos().y > 0;
    // The side in use is tried first, so a name does not jump while it has room. Earlier labels
    // claim their space before later ones.
    const bool upper = isFree(wasUpper) ? wasUpper : !wasUpper;
    name->SetEnabled(isFree(upper));
    areas.emplace_back(label, name->IsEnabled() ? on(upper) : Rect{dot - kDot, Vec2(2 * kDot)});
    if (!name->IsEnabled()) continue;
    taken.push_back(on(upper));
    if (upper == wasUpper) continue;
    place.SetPos(-place.Pos());
    name->align = upper ? Align::Lower : Align::Upper;
  }
  for (const auto& [label, area] : areas) FitTouch(*label, label->rect->Pos() * zoom, area, taken);
}

}  // namespace

void ZoneMapView::LateUpdate() {
  const auto map = node().Get<GUIMap>();
  if (!map || !map->PlayerIndicator || !map->HeatMapTransform || !node().rect) return;
  ShowPicture(*map);
  UiRect& sheet = *node().rect;
  UiRect& marker = *map->PlayerIndicator->node().rect;
  const Vec2 zoom = sheet.Scale();
  // Half of what the zoom adds: a sheet 400 wide may shift by 200 either way at zoom 2, and not at
  // all at zoom 1 or less.
  const Vec2 beyondEdge = glm::max(sheet.Local().size * (zoom - 1.f) / 2.f, Vec2(0));
  sheet.SetPos(glm::clamp(-marker.Pos() * zoom, -beyondEdge, beyondEdge));
  marker.SetScale(1.f / zoom);
  for (Node* label : map->HeatMapTransform->Children())
    if (label->rect) label->rect->SetScale(1.f / zoom);
  KeepNamesApart(*map->HeatMapTransform, zoom);
}

void ZoneMapView::ShowPicture(const GUIMap& map) {
  const auto* world = QelWorldBootstrap::Instance();
  if (!world || world->CurrentMapId() == _mapId || !map.Map) return;
  // Noted before the picture is sought, so a failed search is not repeated until the map changes.
  _mapId = world->CurrentMapId();
  const auto child = map.Map->node().Child("Image");
  const auto picture = child ? child->Get<Image>() : nullptr;
  if (!picture) return;
  picture->sprite =
      QelPack::Load<Sprite>(fmt::format("Maps/{}/terrain_color_lit", QelZoneCatalog::ResourceMapId(_mapId)));
  picture->SetEnabled(bool(picture->sprite));
}
