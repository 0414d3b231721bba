// QelLootButtonHud: the chest that appears while loot lies within reach. A tap takes all of it, without a window.
//
//   QelLootButtonHud::Ensure(&root).Bind(hudCanvas);
#pragma once
#include "engine/scene/node.h"
#include "engine/ui/canvas.h"
#include "kit/engine.h"
#include "kit/singleton.h"
#include "ui/core/kit/pixel_box.h"

class QelLootButtonHud : public Component, public Singleton<QelLootButtonHud> {
 public:
  static constexpr std::string_view ObjectName = "LootChestButton";

  void Bind(Node& canvas);
  static void OnClick();
  PixelBox Place() const;  // also while it isn't shown

  void LateUpdate();

 private:
  void Wire(Node& face);

  Ref<CanvasGroup> _group;  // on the button
};
