// Popups that are made from templates, and their parts by exact name. A part that the layout lacks is skipped.
//
//   _popup = QelQelmUiUtil::Mount("UI/QelmExport/QuestNotice/QuestNotice", "QuestNotice");
//   QelQelmUiUtil::SetText(*_popup, "TextName", name);
//   QelQelmUiUtil::WireButton(*_popup, "ButtonClose", [this] { Hide(); });
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace engine {
class Button;
}

namespace QelQelmUiUtil {

Ref<Node> HudCanvas();  // outside the game any canvas that is shown

// A new copy on the HUD's canvas with each call, hidden. Scale 1 leaves it as the template has it.
Ref<Node> Mount(std::string_view resourcePath, std::string_view name, float scale = 1);
// Scales a panel that was designed for this size, so that its canvas has room for it.
void FitToCanvas(Node& panel, float designWidth, float designHeight, float maxScale);

void SetText(const Node& root, std::string_view childName, std::string_view value);
void SetActiveChild(const Node& root, std::string_view childName, bool active);
// The action is all that the button does from now on. It is kept as long as the button lives.
Ref<Button> WireButton(const Node& root, std::string_view childName, std::function<void()> action);

}  // namespace QelQelmUiUtil
