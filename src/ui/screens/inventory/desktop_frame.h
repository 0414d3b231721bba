// Frames and slot pictures for windows that are built in code.
//
//   QelDesktopInventory::BindStretchFrame(panel);      // for an element that wasn't made with one of the kit's frames
//   QelInvSlotView::Create(window, at, 48, QelDesktopInventory::SlotBagArt());
//
// What the application package has no picture for is painted here, pixel by pixel, when it is first needed.
#pragma once
#include "engine/gpu/texture.h"
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace QelDesktopInventory {

using Art = std::shared_ptr<Texture>;

// These show the kit's window frame behind the panel's content. Only without the kit is a studded band painted.
void DrawFrame(Node& panel, float width, float height);  // for a panel that keeps this size
void BindStretchFrame(Node& panel);                      // follows the panel; once is enough
void RefreshStretchFrame(Node& panel);                   // after its size has changed

Art LoadTex(std::string_view path);  // a picture of the application package, or none
Art SkinArt(std::string_view name);  // the same below "UI/InventorySkin/"
Art SlotBagArt();

struct Skin {
  Art Frame;  // may be none
  Art Equip;
  Art Bag;
  Art Trash;
  Art Arrow;
  Art Chest;
  Art Arrange;
  Art Close;
};
Skin LoadSkin();

// ---- The painted pictures
Art EquipFrame();
Art BagFrame();
Art TrashArt();
Art ArrowButton();
Art ChestButton();
Art ArrangeButton();
Art CloseButton();
Art EdgeH();
Art EdgeV();
Art CornerTex();

}  // namespace QelDesktopInventory
