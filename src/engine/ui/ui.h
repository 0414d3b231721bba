// The interface. Each element is an object with a rectangle; what it shows and does are components on it:
//
//   places     rect.h     UiRect: anchors, pivot, position, size
//   layers     canvas.h   Canvas over the screen, CanvasGroup to fade or lock a subtree, ClipRect
//   looks      graphic.h  Image, TexImage, Outline;  text.h  Text
//   controls   controls.h Button, Toggle, Slider, InputField, ScrollView and Scrollbar
//   order      layout.h   Stack, Grid, Fitter
//   touches    pointer.h  for elements of your own that are tapped, dragged or dropped on
//
//   Node& window = Node::Create("Gate");
//   window.Add<Canvas>().fitScreen = true;                       // 1920 x 1080 units, whatever the screen
//   Node& panel = Node::Create("Panel", &window);
//   panel.Add<Image>().color = Rgb(0x241C16);
//   panel.rect->SetSize({420, 180});                             // in the middle, unless anchors say otherwise
//   Node& open = Node::Create("Open", &panel);
//   open.Add<Text>().Set("Open the gate");
//   open.Add<Button>().onClick.Add(*this, [this] { OpenGate(); });
#pragma once
#include "engine/ui/layout.h"

namespace engine {
void RegisterUi();  // makes its component classes known to files
}

// The loop's steps, with UpdateNow (layout) before Draw.
namespace engine::ui {

void Dispatch();                   // touches, mouse and keys, to the elements that the last drawn frame showed
void Paint();                      // what Draw does before it talks to the graphics device
void Draw(int width, int height);  // over what the cameras have drawn

}  // namespace engine::ui
