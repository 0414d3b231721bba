// Layouts that lie on canvases of their own beside the HUD's, so that they sort independently of it. `Ensure` mounts
// one unless it is there and answers its panel; none when the packs don't have it.
//
//   if (auto panel = QelQelmExportControls::Ensure(hudCanvas)) CombatButtons::Wire(*panel);
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace engine {
class Template;
}

// The stick.
namespace QelQelmExportMoveController {

inline constexpr int SortNormal = 220, SortUnderWindows = 80;

Ref<Node> Ensure(Node& canvas);
void SetUnderWindow(bool under);
void SetAboveGenie(bool above);

}  // namespace QelQelmExportMoveController

// The combat buttons and skill slots.
namespace QelQelmExportControls {

inline constexpr int kAboveAllControls = 227;  // the stick and the camera's buttons, too

Ref<Node> Ensure(Node& canvas);

}  // namespace QelQelmExportControls

// The buttons that tilt and zoom the camera.
namespace QelQelmExportCameraControls {

Ref<Node> Ensure(Node& canvas);
void SnapUnderRealm();  // hangs them below the notices at the top right, or else below the channel's row

}  // namespace QelQelmExportCameraControls

// All below are hidden when they are new: their screens show them.

namespace QelQelmExportTarget {
Ref<Node> Ensure(Node& canvas);
}

namespace QelQelmExportChatNew {

Ref<Node> Ensure(Node& canvas);
std::shared_ptr<Template> LoadLinePrefab();

}  // namespace QelQelmExportChatNew

namespace QelQelmExportCharacterInfo {

inline constexpr std::string_view InnerPanel = "CharacterInfoPanel";
inline constexpr float OpenX = 338;

Ref<Node> Ensure(Node& canvas);

}  // namespace QelQelmExportCharacterInfo

namespace QelQelmExportInventory {

inline constexpr std::string_view InnerPanel = "EquipmentPanel";
inline constexpr float OpenX = 326;

Ref<Node> Ensure(Node& canvas);

}  // namespace QelQelmExportInventory

namespace QelQelmExportPremiumCharacter {

inline constexpr std::string_view InnerPanel = "PremiumCharacter";
inline constexpr float OpenX = -360;

Ref<Node> Ensure(Node& canvas);

}  // namespace QelQelmExportPremiumCharacter

namespace QelQelmExportHudWindow {

// Follows "A/B", ignoring case. Each name is a child, or else anything deeper.
Ref<Node> FindPath(Node& root, std::string_view path);
// Shows a window with its inner panel at the place where the layout's own animation would have taken it.
void Reveal(Node& host, std::string_view innerPanelName, float openX);

}  // namespace QelQelmExportHudWindow
