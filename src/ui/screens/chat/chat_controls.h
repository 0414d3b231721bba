// Makes the controls of a chat layout usable, whatever state its author left them in, and adds those that it lacks.
//
//   InputField& input = ChatControls::EnsureEditInput(root);
//   ChatControls::HardenInput(input);
#pragma once
#include "engine/scene/node.h"
#include "engine/ui/controls.h"
#include "kit/engine.h"

namespace ChatControls {

// By the id of an element, ignoring case.
Ref<Text> FindText(Node& root, std::string_view id);      // a shown one rather than a hidden one
Ref<Button> FindButton(Node& root, std::string_view id);  // its own, or the first below it
Ref<Toggle> FindToggle(Node& root, std::string_view id);

void HardenSelectable(Control&);
void HardenInput(InputField&);
InputField& EnsureEditInput(Node& root);
void ShrinkEditForSend(InputField&);
Button& EnsureSendButton(Node& root);
void EnsureChatScrollbar(ScrollView&);

// The smallest chat window, for a HUD without a layout of one.
struct PlainWindow {
  Node& root;
  Text& log;
  InputField& input;
};
PlainWindow BuildPlainWindow(Node& canvas);

}  // namespace ChatControls
