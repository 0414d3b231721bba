#include "ui/core/root/zone_map_view.h"

#include "boot/pack.h"
#include "model/zones/zone_catalog.h"
#include "ui/core/root/gui_map.h"
#include "world/world_bootstrap.h"

void ZoneMapView::LateUpdate() {
  const auto map = node().Get<GUIMap>();
  if (!map || !map->PlayerIndicator || !map->HeatMapTransform || !node().rect) return;
  ShowPicture(*map);
  UiRect& sheet = *node().rect;
  UiRect& marker = *map->PlayerIndicator->node().rect;
  const Vec2 zoom = sheet.Scale();
  const Vec2 beyondEdge = glm::max(sheet.Local().size * (zoom - 1.f) / 2.f, Vec2(0));
  sheet.SetPos(glm::clamp(-marker.Pos() * zoom, -beyondEdge, beyondEdge));
  marker.SetScale(1.f / zoom);
  for (Node* label : map->HeatMapTransform->Children())
    if (label->rect) label->rect->SetScale(1.f / zoom);
}

void ZoneMapView::ShowPicture(const GUIMap& map) {
  const auto* world = QelWorldBootstrap::Instance();
  if (!world || world->CurrentMapId() == _mapId || !map.Map) return;
  _mapId = world->CurrentMapId();
  const auto child = map.Map->node().Child("Image");
  const auto picture = child ? child->Get<Image>() : nullptr;
  if (!picture) return;
  picture->sprite =
      QelPack::Load<Sprite>(fmt::format("Maps/{}/terrain_color_lit", QelZoneCatalog::ResourceMapId(_mapId)));
  picture->SetEnabled(bool(picture->sprite));
}
