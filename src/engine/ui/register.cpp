/*
 * Registers the interface's component types in one call: places and drawing, then controls, then
 * layout.
 */
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/ui.h"

void engine::RegisterUi() {
  Register<UiRect, Canvas, CanvasGroup, ClipRect, Image, TexImage, Text, Outline>();
  Register<Button, Toggle, ToggleGroup, Slider, InputField, Scrollbar, ScrollView>();
  Register<Stack, Grid, LayoutItem, Fitter>();
}
