/*
 * Builds object trees from JSON in two passes. Build makes the nodes and components, parents
 * first, and notes in _fillings which JSON belongs to which component. FillSome writes the fields
 * afterwards, when every object that a path may name exists; so all calls of Add come before it,
 * and the parsed document must live until it is through. _roots owns the trees until Finish hands
 * them over, and the destructor discards what is left, also after an exception.
 */
#include "engine/assets/tree_reader.h"

#include <charconv>

#include "engine/assets/template.h"
#include "engine/base/json.h"
#include "engine/scene/class_registry.h"
#include "engine/scene/lifecycle.h"
#include "engine/ui/rect.h"

namespace engine {

using simdjson::dom::array;
using simdjson::dom::element;
using simdjson::dom::object;

// What a file says of an object itself.
struct NodeValues {
  std::string name, fromTemplate, fromLayout, group;
  bool active = true, mainCamera = false;
  uint8_t layer = 0;
  Vec3 pos{0}, rot{0}, scale{1};

  static void Fields(FieldList& f) {
    f("name", &NodeValues::name)("active", &NodeValues::active)("layer", &NodeValues::layer)("mainCamera",
                                                                                             &NodeValues::mainCamera);
    f("pos", &NodeValues::pos)("rot", &NodeValues::rot)("scale", &NodeValues::scale);
    f("template", &NodeValues::fromTemplate)("layout", &NodeValues::fromLayout)("group", &NodeValues::group);
  }
  void TakeFrom(const Node& node) {
    name = node.Name();
    active = node.ActiveSelf();
    mainCamera = node.mainCamera;
    layer = node.layer;
    pos = node.Pos();
    rot = ToEuler(node.Rot());
    scale = node.Scale();
  }
  void GiveTo(Node& node) const {
    if (node.Name() != name) node.SetName(name);
    node.SetActive(active);
    node.mainCamera = mainCamera;
    // Keeps the layer within 0 to 31: 33 becomes 1.
    node.layer = uint8_t(layer & 31);
    node.SetPos(pos);
    node.SetScale(scale);
    // A copied node may be turned although the file asks for 0; the second test sees to it that it
    // is turned back.
    if (rot != Vec3(0) || node.Rot() != Quat(1, 0, 0, 0)) node.SetEuler(rot);
  }
};

namespace {

Node* Named(std::span<Node* const> nodes, std::string_view name) {
  auto found = std::ranges::find_if(nodes, [&](Node* n) { return n->Name() == name; });
  return found == nodes.end() ? nullptr : *found;
}

// A few small files that name each other could ask for more than any memory or stack holds.
constexpr int kMostOpenFiles = 16, kMostCopied = 200'000, kDeepest = 500;
int openFiles = 0;

// None gives 0, a root 1, its child 2.
int DepthOf(const Node* node) { return node ? 1 + DepthOf(node->Parent()) : 0; }

}  // namespace

TreeReader::TreeReader(std::string_view file) {
  // Begin loads templates while this reader is still open, so the count tells how deep files lie
  // within files. It is raised after the throw, because no destructor runs for a constructor that
  // has thrown.
  if (openFiles == kMostOpenFiles) throw JsonError("it lies within too many other files");
  ++openFiles;
  // Holds `this`, so the reader must stay at its address.
  _reader.findNode = [this](std::string_view path) { return FindNode(path); };
  _reader.complain = ProblemsOf(file);
}

TreeReader::~TreeReader() {
  --openFiles;
  for (Node* root : _roots) Lifecycle::Discard(*root);
}

void TreeReader::Add(element root) {
  object from;
  if (root.get(from)) throw JsonError("no object in it");
  Build(from, nullptr);
}

void TreeReader::Build(object from, Node* parent) {
  auto read = [&](NodeValues& values) {
    _reader.ReadMembers(from, FieldsOf<NodeValues>(), &values, {"rect", "components", "children"});
  };
  NodeValues values;
  read(values);
  Node* node = Begin(values, parent);
  if (!node) return;
  // The first reading told what to copy. Now the copy's own values replace the defaults and the
  // JSON is read over them: with a template on layer 5 and a file that gives just "pos", the layer
  // stays 5.
  if (!values.fromTemplate.empty() || !values.fromLayout.empty()) {
    values.TakeFrom(*node);  // what isn't said here stays as it is there
    read(values);
  }
  values.GiveTo(*node);
  if (object rect; !from["rect"].get(rect)) {
    // A rect that came with a copy is filled further, not added twice.
    if (!node->rect) Lifecycle::AddLoose(*node, ClassOf<UiRect>());
    _fillings.push_back({node->rect, rect});
  }
  if (array list; !from["components"].get(list)) AddComponents(list, *node);
  // These come in addition to the children that a template has brought.
  if (array list; !from["children"].get(list))
    for (element one : list)
      if (object child; !one.get(child)) Build(child, node);
}

// The object itself: a new one, or a copy of what another file holds.
Node* TreeReader::Begin(const NodeValues& values, Node* parent) {
  Node* made = nullptr;
  if (!values.fromTemplate.empty()) {
    if (auto other = LoadAsset<Template>(values.fromTemplate)) {
      // Before the copy, so that one too large throws before it takes any memory.
      Allow(other->Source(), DepthOf(parent));
      made = &Lifecycle::CopyLoose(other->Source(), parent);
    }
  } else if (!values.fromLayout.empty()) {
    // A layout is built into a parent, so the root of a file can't be one.
    if (parent && buildLayout) made = buildLayout(*parent, values.fromLayout, values.group);
  } else {
    made = &Lifecycle::MakeLoose(values.name, parent);
  }
  if (!made)
    _reader.complain(
        fmt::format("there is no \"{}\"", values.fromTemplate.empty() ? values.fromLayout : values.fromTemplate));
  else if (!parent)
    _roots.push_back(made);
  return made;
}

// _copied runs on over all templates of this reader: two copies of 150,000 objects together exceed
// the limit. Both tests come before the children, so the recursion ends soon after the deepest
// level allowed.
void TreeReader::Allow(const Node& source, int depth) {
  if (++_copied > kMostCopied) throw JsonError("its templates hold too many objects");
  if (depth > kDeepest) throw JsonError("its objects lie too deep");
  for (const Node* child : source.Children()) Allow(*child, depth + 1);
}

void TreeReader::AddComponents(array list, Node& node) {
  std::vector<Component*> spare;  // came along because others need them; the file may go on to describe them
  for (element one : list) {
    std::string_view name;
    object from;
    if (one.get(from) || from["type"].get(name)) continue;
    const ComponentClass* type = FindClass(name);
    if (type && type->make)
      _fillings.push_back({&Claim(*type, node, spare), from});
    else
      _reader.complain(fmt::format("there is no component \"{}\"", name));
  }
}

// AddLoose may add other components along with the one asked for, which has to be the last. The
// others go to `spare`, and a later entry of such a class takes the one waiting there instead of
// making a second. Each is handed out once, so two entries of one class get two components. Those
// of a copied template never get into `spare`.
Component& TreeReader::Claim(const ComponentClass& type, Node& node, std::vector<Component*>& spare) {
  for (Component*& c : spare)
    if (c && &c->Class() == &type) return *std::exchange(c, nullptr);
  size_t before = node.Components().size();
  Component& made = Lifecycle::AddLoose(node, type);
  auto added = node.Components().subspan(before);
  spare.insert(spare.end(), added.begin(), added.end() - 1);
  return made;
}

// Does at most `components` fillings and goes on from there at the next call, so the work can be
// split; true means that all are done.
bool TreeReader::FillSome(size_t components) {
  static const FieldList none;
  for (; components > 0 && _filled < _fillings.size(); --components) {
    const auto [component, from] = _fillings[_filled++];
    const auto* type = &component->Class();
    // "type" and "enabled" are in no component's table and would be reported as unknown.
    _reader.ReadMembers(from, type->fields ? type->fields() : none, component, {"type", "enabled"});
    if (bool enabled; !from["enabled"].get(enabled)) component->SetEnabled(enabled);
  }
  return _filled == _fillings.size();
}

std::vector<Node*> TreeReader::Finish() {
  FillSome(_fillings.size());
  // Leaves _roots empty, so that the destructor doesn't discard what the caller now owns.
  return std::exchange(_roots, {});
}

// Goes down one level for each part: "/Shop/#1" takes the root named Shop, then its second child.
// Of equal names the first wins, and a number reaches the others. A path that doesn't begin with
// '/' finds nothing.
Node* TreeReader::FindNode(std::string_view path) const {
  std::span<Node* const> level = _roots;
  Node* found = nullptr;
  while (path.starts_with('/')) {
    // For the last part find gives npos, and one less is still longer than any path, so substr
    // takes all that is left.
    auto name = path.substr(1, path.find('/', 1) - 1);
    path.remove_prefix(1 + name.size());
    size_t index = 0;
    // Something like "#1a" isn't a number to its end and is looked up as a name.
    if (name.starts_with('#') && std::from_chars(name.begin() + 1, name.end(), index).ptr == name.end())
      found = index < level.size() ? level[index] : nullptr;
    else
      found = Named(level, name);
    if (!found) return nullptr;
    level = found->Children();
  }
  return found;
}

}  // namespace engine
