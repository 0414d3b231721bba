// What a player sees on the screen, for scripts: elements found by name, id or shown text, and why one can't be tapped.
#pragma once
#include "engine/base/math.h"
#include "engine/scene/ref.h"

namespace engine {

class Node;

// "Btn_Ok", "Shop/Btn_Buy#2" (below Shop, the second one), "Slider@0.8,0.5" (a point in it, from its upper left
// corner), "960,540" (pixels from the upper left, as in a screenshot), "unit:Toad" (see ScriptPlace), or a text that is
// shown.
struct Target {
  Target(std::string_view word, bool shownText);
  std::vector<std::string> names;  // the last is its own, the others are above it
  bool shownText = false;
  size_t number = 1;
  Vec2 inside{0.5f};
  std::optional<Vec2> point;  // from the upper left corner
};

struct Spot {
  Vec2 at{0};  // pixels from the bottom left
  Ref<Node> node;
};

// The place of what is visible and takes a touch there. Else none, and the reason in `why`.
std::optional<Spot> FindSpot(const Target&, std::string& why);

std::vector<Node*> ActiveControls();        // all that is switched on and hears fingers, whether it is seen or not
std::optional<Spot> SpotOf(Node& control);  // none when no finger can reach it

// A kind of things in the world that scripts name as KIND:NAME.
//   const ScriptPlace kUnit("unit", FindUnits);
struct ScriptPlace {
  using Finder = std::vector<Node*> (*)(const std::string& name);
  ScriptPlace(std::string_view kind, Finder find);
};

std::vector<Node*> FindNodes(std::string_view name);  // named as for a Target, seen or not; "*": all
std::string ShownText(const Node&);                   // of the first text on or below it, without tags
std::string DescribeScreen(size_t most = SIZE_MAX);   // the controls and texts on it, from top to bottom

// An element's id beside its name. The client's interface kit sets it.
extern std::function<std::string_view(const Node&)> elementId;

}  // namespace engine
