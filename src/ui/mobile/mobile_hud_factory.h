// Builds the plain pieces of the phone's HUD, for packs that have no layouts of them. A built piece has the elements
// and the names of an authored one, so that whoever binds it needn't know which it got.
//
//   auto bar = QelMobileHudFactory::TryInstantiate("HotkeyHud", canvas);
//   if (!bar) bar = QelMobileHudFactory::BuildHotkeyHud(canvas);
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace QelMobileHudFactory {

Ref<Node> TryInstantiate(std::string_view name, Node& canvas);  // from "UI/Mobile/"; it is no fault when there is none
void ReapplySprites(Node& root);                                // gives an authored layout the HUD's present art

Node& BuildHotkeyHud(Node& canvas);
Node& BuildEditBanner(Node& parent);  // hidden
Node& BuildMobileTouch(Node& canvas);
Node& BuildServerChannel(Node& canvas);
Node& BuildQuestTracker(Node& canvas);
Node& BuildPill(Node& parent, std::string_view label, float y);

// Where the parts of the plain bar begin, from the lower right corner. The settings button is in the cluster, above
// those that turn the page; the target button stands between these and the slots.
inline constexpr Vec2 kClusterHome{-10, 76}, kSettingsHome{-430, 262}, kTargetHome{-362, 138};
inline constexpr Vec2 kStickHome{168, 362};  // of the plain stick, from the lower left corner: above the chat

// The slots fan out round the attack button. The place is measured from the cluster's lower right corner.
Vec2 DefaultSlotPos(int index, int visibleCount, float scale = 1);

// While the HUD's layout is being edited, the element drags the target, or else itself.
void MakeDraggable(Node& element, std::string_view widgetId, UiRect* target = nullptr);

}  // namespace QelMobileHudFactory
