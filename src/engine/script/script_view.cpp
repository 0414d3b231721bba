/*
 * Finds what scripts name on the screen and tells whether a finger could reach it. A Target is
 * parsed from a word, Candidates gathers the nodes that fit it, PlaceOf gives each a point in
 * pixels, and WhyHidden and Cover look for a reason against it; FindSpot counts those that pass up
 * to the number asked for. SpotOf and DescribeScreen put nodes through the same checks. Places
 * count from the bottom left, except a Target's own point.
 */
#include "engine/script/script_view.h"

#include "engine/base/text.h"
#include "engine/physics/collider.h"
#include "engine/platform/device.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_store.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"

namespace engine {

std::function<std::string_view(const Node&)> elementId;

namespace {

std::optional<Vec2> ParsePoint(std::string_view text) {
  auto parts = Split(text, ",");
  auto x = Parse<float>(parts[0]), y = parts.size() == 2 ? Parse<float>(parts[1]) : std::nullopt;
  return x && y ? std::optional(Vec2(*x, *y)) : std::nullopt;
}

std::string WithoutTags(std::string_view text) {
  std::string plain;
  // A bracket that opens none of these tags is kept as text and passed one letter at a time, so
  // the search goes on right behind it.
  while (!text.empty()) {
    auto end = text.find('>');
    auto tag = text.starts_with('<') && end != text.npos ? TrimStart(text.substr(1, end - 1), "/") : "";
    if (tag == "b" || tag == "i" || tag == "u" || tag.starts_with("color") || tag.starts_with("size")) {
      text.remove_prefix(end + 1);
    } else {
      plain += text[0];
      text.remove_prefix(1);
    }
  }
  return plain;
}

std::string TextOf(const Text& text) { return text.rich ? WithoutTags(text.Get()) : text.Get(); }

bool IsNamed(const Node& node, std::string_view name) {
  return name == "*" || node.Name() == name || (elementId && elementId(node) == name);
}

bool Fits(const Node& node, std::span<const std::string> names) {
  if (!IsNamed(node, names.back())) return false;
  // The names are used up from the right, and nodes between may be skipped: for Shop/Btn_Buy in a
  // tree of Shop, Row, Btn_Buy, Row is passed over and Shop leaves one name, which means that all
  // were found.
  for (const Node* above = node.Parent(); above && names.size() > 1; above = above->Parent())
    if (IsNamed(*above, names[names.size() - 2])) names = names.first(names.size() - 1);
  return names.size() == 1;
}

void Walk(Node& node, const auto& visit) {
  visit(node);
  for (Node* child : node.Children()) Walk(*child, visit);
}

void WalkAll(const auto& visit) {
  for (auto& scene : SceneStore::Get().scenes)
    for (Node* root : scene.roots) Walk(*root, visit);
}

bool Below(const Node* node, const Node& above) {
  while (node && node != &above) node = node->Parent();
  // A node counts as below itself; a null one is below nothing.
  return node;
}

// Why a player can't see an element; empty when it can be seen.
std::string WhyHidden(const Node& node, Vec2 at) {
  Vec2 screen = Device::ScreenSize();
  if (at.x < 0 || at.y < 0 || at.x >= screen.x || at.y >= screen.y) return "lies outside the screen";
  float alpha = 1;
  for (const Node* above = &node; above; above = above->Parent()) {
    if (!above->ActiveSelf())
      return above == &node ? "is switched off" : fmt::format("is hidden: \"{}\" is switched off", above->Name());
    auto group = above->Get<CanvasGroup>();
    // Groups multiply, so two of 0.1 make 0.01, which is under the 0.02 that counts as faded out.
    if (group && group->IsEnabled()) alpha *= group->alpha;
    auto clip = above->Get<ClipRect>();
    if (clip && clip->IsEnabled() && !above->rect->Contains(at))
      return fmt::format("is cut off by \"{}\"", above->Name());
    // Just a root canvas hides its elements here by being disabled; a disabled one inside another
    // is passed over.
    auto canvas = above->Get<Canvas>();
    if (canvas && !canvas->IsEnabled() && canvas->IsRoot())
      return fmt::format("is hidden: its canvas \"{}\" is disabled", above->Name());
  }
  return alpha < 0.02f ? "is faded out" : "";
}

// What lies over an element at a point, so that it can't be touched there.
Node* Cover(const Node& node, Vec2 at, bool shownText) {
  auto hits = ui::HitAll(at);
  if (hits.empty()) return nullptr;
  Node* top = hits.front().get();
  const auto layer = node.Above<Canvas>(), topLayer = top->Above<Canvas>();
  if (layer && !layer->takesHits && topLayer && topLayer->order < layer->order) return nullptr;  // it lies below
  Node* taker = ui::HandlerAbove(*top, PointerKind::Click).get();
  const Node& around = shownText && node.Parent() ? *node.Parent() : node;  // a caption often lies beside its button
  // Nothing covers the element when what was hit is part of it, holds it, or passes its click to a
  // handler around it, as a picture beside a caption in one button does.
  return Below(top, around) || Below(&node, *top) || (taker && Below(&node, *taker)) ? nullptr : top;
}

// The middle of its body, since an object's own position is mostly on the ground.
Vec3 MiddleOf(const Node& node) {
  if (auto collider = node.Below<Collider>(Inactive::No)) return collider->Bounds().Center();
  if (auto renderer = node.Below<Renderer>(Inactive::No)) return renderer->Bounds().Center();
  return node.WorldPos();
}

std::optional<Vec2> PlaceOf(const Node& node, Vec2 inside) {
  if (node.rect) {
    auto corners = node.rect->Corners();
    // Corner 1 is the upper left, 2 the upper right and 0 the lower left, so inside.y counts
    // downwards. With left 100, top 300 and a size of 200 by 50, an inside of 0.8,0.5 gives
    // 260,275.
    return corners[1] + (corners[2] - corners[1]) * inside.x + (corners[0] - corners[1]) * inside.y;
  }
  Ref<Camera> camera = Camera::Main();
  // Without a camera z is -1, which counts as behind it.
  Vec3 seen = camera ? camera->WorldToScreen(MiddleOf(node)) : Vec3(-1);
  return seen.z > 0 ? std::optional(Vec2(seen)) : std::nullopt;
}

TextMap<ScriptPlace::Finder>& Finders() {
  // Made at first use, since ScriptPlace constants in other files may fill it while globals are
  // still being built.
  static TextMap<ScriptPlace::Finder> finders;
  return finders;
}

std::vector<Node*> NearestFirst(std::vector<Node*> nodes) {
  if (Ref<Camera> camera = Camera::Main()) {
    const Vec3 eye = camera->node().WorldPos();
    std::ranges::stable_sort(nodes, {}, [&](const Node* node) { return glm::distance(eye, node->WorldPos()); });
  }
  return nodes;
}

std::vector<Node*> Candidates(const Target& target) {
  const std::string& name = target.names.back();
  // For unit:Toad the finder of "unit" is asked for "Toad". When no such kind is known, the whole
  // word is searched for as a node's name.
  if (const size_t colon = name.find(':'); colon != name.npos && !target.shownText)
    if (const auto finder = Finders().find(name.substr(0, colon)); finder != Finders().end())
      return NearestFirst(finder->second(name.substr(colon + 1)));
  // Equal texts win over those that just contain the wanted one: "Buy" finds "Buy" and not "Buy
  // all", unless no text is exactly "Buy".
  std::vector<Node*> found, partly;
  WalkAll([&](Node& node) {
    if (!target.shownText) {
      if (Fits(node, target.names)) found.push_back(&node);
    } else if (auto text = node.Get<Text>()) {
      std::string shown = TextOf(*text);
      if (shown == target.names[0]) found.push_back(&node);
      if (shown.find(target.names[0]) != shown.npos) partly.push_back(&node);
    }
  });
  return found.empty() ? partly : found;
}

}  // namespace

ScriptPlace::ScriptPlace(std::string_view kind, Finder find) { Finders()[std::string(kind)] = find; }

std::vector<Node*> FindNodes(std::string_view name) {
  // The target's number and inner point are dropped, so a name with #2 still gives every node that
  // fits. A bare point gives none.
  const Target target(name, false);
  return target.point ? std::vector<Node*>() : Candidates(target);
}

Target::Target(std::string_view word, bool isText) : shownText(isText) {
  if (isText) {
    names = {std::string(word)};
    return;
  }
  if ((point = ParsePoint(word))) return;
  if (auto at = word.rfind('@'); at != word.npos)
    if (auto place = ParsePoint(word.substr(at + 1))) {
      inside = *place;
      word = word.substr(0, at);
    }
  if (auto hash = word.rfind('#'); hash != word.npos)
    if (auto n = Parse<size_t>(word.substr(hash + 1)); n && *n > 0) {
      number = *n;
      word = word.substr(0, hash);
    }
  names = Split(word, "/");
}

std::optional<Spot> FindSpot(const Target& target, std::string& why) {
  // A bare point is taken as it is, with no look at what lies there.
  if (target.point) return Spot{{target.point->x, Device::ScreenSize().y - target.point->y}, nullptr};
  size_t seen = 0;
  why = target.shownText ? "no such text" : "nothing has that name";
  for (Node* node : Candidates(target)) {
    auto at = PlaceOf(*node, target.inside);
    std::string reason = at ? WhyHidden(*node, *at) : "is behind the camera";
    // Things in the world, which have no rect, are not tested for cover.
    Node* cover = reason.empty() && node->rect ? Cover(*node, *at, target.shownText) : nullptr;
    if (cover) reason = fmt::format("is covered by \"{}\"", cover->Name());
    // Just nodes that can be reached are counted, so #2 means the second of those and not the
    // second in the tree.
    if (reason.empty() && ++seen == target.number) return Spot{*at, *node};
    if (!reason.empty()) why = fmt::format("it {}", reason);
  }
  if (seen) why = fmt::format("there are only {} of them", seen);
  return {};
}

std::string ShownText(const Node& node) {
  if (auto field = node.Get<InputField>()) return field->Value();
  auto text = node.Below<Text>(Inactive::No);
  return text ? TextOf(*text) : "";
}

std::vector<Node*> ActiveControls() {
  std::vector<Node*> controls;
  for (Component* c : ClassOf<PointerComponent>().live)
    if (c->Running() && c->node().rect) controls.push_back(&c->node());
  return controls;
}

std::optional<Spot> SpotOf(Node& control) {
  // Needs a control with a rect, as ActiveControls gives, since PlaceOf then always has a place.
  const Vec2 at = *PlaceOf(control, Vec2(0.5f));
  if (!WhyHidden(control, at).empty() || Cover(control, at, false)) return std::nullopt;
  return Spot{at, control};
}

std::string DescribeScreen(size_t most) {
  struct Line {
    Vec2 at;
    std::string text;
  };
  std::vector<Line> lines;
  WalkAll([&](Node& node) {
    auto control = node.Get<PointerComponent>();
    auto text = node.Get<Text>();
    if (!node.rect || (!control && !text)) return;
    Vec2 at = *PlaceOf(node, Vec2(0.5f));
    if (!WhyHidden(node, at).empty() || Cover(node, at, !control)) return;
    if (!control && node.Above<PointerComponent>()) return;  // told with its control
    std::string line = node.Name();
    if (auto id = elementId ? elementId(node) : ""; !id.empty() && id != node.Name()) line += fmt::format(" ({})", id);
    if (std::string shown = ShownText(node); !shown.empty()) line += fmt::format(" \"{}\"", shown);
    if (auto usable = node.Get<Control>(); usable && !usable->Usable()) line += " [off]";
    lines.push_back({at, line});
  });
  // y counts upwards, so the greater comes first.
  std::ranges::stable_sort(lines, [](const Line& a, const Line& b) { return a.at.y > b.at.y; });
  std::string all;
  for (size_t i = 0; i < std::min(lines.size(), most); ++i) all += fmt::format("  {}\n", lines[i].text);
  if (lines.size() > most) all += fmt::format("  and {} more\n", lines.size() - most);
  return all.empty() ? "  nothing to read or to tap\n" : all;
}

}  // namespace engine
