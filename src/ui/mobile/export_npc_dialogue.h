// The window in which an NPC speaks and offers its services. Its screen fills and shows it.
//
//   _root = QelQelmExportNpcDialogue::Ensure(canvas);
//   Button& trade = QelQelmExportNpcDialogue::MakeNamedButton(*_root->Find("PanelButtons"), "Trade", "Trade");
#pragma once
#include "engine/scene/node.h"
#include "engine/ui/controls.h"
#include "kit/engine.h"

namespace QelQelmExportNpcDialogue {

inline constexpr std::string_view RootName = "NpcDialogue";
inline constexpr float WindowWidth = 304, FrameWidth = 300.4f, FrameHeight = 206.5f;
inline constexpr float WellHeight = 100, FooterHeight = 47.5f;
inline constexpr float ButtonWidth = 294.8f, ButtonHeight = 27.9f;
inline constexpr Color Welcome = Rgb(0xC2E8EF), ButtonText = Rgb(0xF7EE9D);

Ref<Node> Ensure(Node& canvas);  // a new one each time, hidden; none without its art
engine::Button& MakeNamedButton(Node& parent, std::string_view name, std::string_view label);  // hidden

// Other windows borrow these.
std::shared_ptr<Sprite> Button();
std::shared_ptr<Sprite> MsgMenu();  // a frame, to be sliced

}  // namespace QelQelmExportNpcDialogue
