// Where elements of the interface lie on the screen, and what they show:
//
//   check centre.x Group_El_StateBar == 640 2
//   check overlaps "BuffHud TargetPanel Group_El_StateBar" == ""
//   check off_screen "BuffHud TargetPanel Group_El_StateBar" == ""
//   check filled Progress_HP == 0.5 0.01        how full a bar is drawn, from 0 to 1
//   remove PMArea                               leaves the client as a pack without that layout would
#include "engine/base/text.h"
#include "engine/platform/device.h"
#include "engine/scene/node.h"
#include "engine/script/script.h"
#include "engine/ui/graphic.h"
#include "engine/ui/input_field.h"
#include "kit/engine.h"
#include "ui/core/uif/ui_progress.h"

namespace {

// The first of that name that is switched on.
Node& ActiveElement(const std::string& name) {
  for (Node* element : FindNodes(name))
    if (element->Active() && element->rect) return *element;
  throw ScriptError(name + " is not shown");
}

// In pixels from the bottom left. No element here is turned.
Rect BoundsOf(const std::string& name) {
  const auto corners = ActiveElement(name).rect->Corners();
  return {corners[0], corners[2] - corners[0]};
}

// From the upper edge, as scripts name places.
float CentreY(const std::string& name) { return Device::ScreenSize().y - BoundsOf(name).Center().y; }

std::string Overlaps(const std::string& list) {
  const auto names = Split(list, " ");
  for (size_t first = 0; first < names.size(); ++first)
    for (size_t second = 0; second < first; ++second) {
      const Rect a = BoundsOf(names[first]);
      const Rect b = BoundsOf(names[second]);
      const Vec2 common = glm::min(a.Max(), b.Max()) - glm::max(a.pos, b.pos);
      if (common.x > 0.5f && common.y > 0.5f) return names[second] + " " + names[first];
    }
  return "";
}

// A phone's case may cover the rims of the screen.
std::string OffScreen(const std::string& list) {
  const Rect screen = Device::SafeArea();
  for (const std::string& name : Split(list, " ")) {
    const Rect element = BoundsOf(name);
    const Vec2 over = glm::max(screen.pos - element.pos, element.Max() - screen.Max());
    if (std::max(over.x, over.y) > 0.5f) return name;
  }
  return "";
}

float FilledShare(const std::string& name) {
  const Node& bar = ActiveElement(name);
  if (const auto progress = bar.Get<QelUiProgress>(); progress && progress->fill)
    return progress->fill->node().rect->Local().size.x / progress->fullWidth;
  if (const auto image = bar.Get<Image>(); image && image->kind == Image::Kind::Filled) return image->fill;
  return bar.rect->AnchorMax().x;  // a slider's filling
}

int CountActive(const std::string& name) { return int(std::ranges::count_if(FindNodes(name), &Node::Active)); }

void Remove(Script&, ScriptWords words) {
  const auto found = FindNodes(words[0].text);
  if (found.empty()) throw ScriptError("there is no such object");
  Destroy(*found.front());
}

const ScriptCommand kRemove("remove", "NAME", Remove);

const ScriptValue kValues[] = {
    {"active", CountActive},
    {"centre.x", [](const std::string& name) { return BoundsOf(name).Center().x; }},
    {"centre.y", CentreY},
    {"filled", FilledShare},
    {"left", [](const std::string& name) { return BoundsOf(name).pos.x; }},
    {"off_screen", OffScreen},
    {"overlaps", Overlaps},
    {"typed", [] { return ui::Focused() ? ui::Focused()->Value() : "(no focus)"; }},  // in the field with the focus
    {"width", [](const std::string& name) { return BoundsOf(name).size.x; }},
};

}  // namespace
