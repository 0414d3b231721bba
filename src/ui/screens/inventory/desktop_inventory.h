// The inventory's window: portrait, equipment, gold, weight, bag, and the question before an item is destroyed. It is
// only laid out here; QelInventoryScreen finds its parts by their names, fills them and says what they do.
//
//   Node& window = QelDesktopInventory::Build(hudCanvas);
#pragma once
#include "ui/core/kit/panel.h"

namespace QelDesktopInventory {

struct Metrics {
  float Cell;
  float Stride;
  float TitleH;
  float PortraitW;
  float BlockH;  // of the portrait and the equipment together
  float BlockW;
  float BagW;
  float BagH;
  float Width;
  float Height;
};

// The window that is there as long as it fits the view; else a new one, which is hidden.
Node& Build(Node& parent);
Vec2 ViewSize(const Node& parent);
Metrics LayoutTall(float viewHeight);
bool Fits(const UiRect& window, Vec2 view);

// Parts that the costume panel has too.
Panel AddFramed(Node& parent, std::string_view name, Vec2 size);  // in the upper right corner
Panel AddSlot(const Panel& parent, std::string_view name, Vec2 at, float cell, std::shared_ptr<Texture> art);
Button& SkinButton(const Panel& parent, std::string_view name, const Place&, std::shared_ptr<Texture>);

}  // namespace QelDesktopInventory
