/*
 * Implements the scene tree: searches by name or component class, sibling order, world transforms
 * and moves between parents. Names are shared records, so a name search looks its text up once and
 * then compares pointers. Setters of local values go through Moved, which marks the subtree stale,
 * and World rebuilds a matrix when it is next read. Changes of parent or active state end in
 * Lifecycle::RefreshBelow, which tells the components.
 */
#include "engine/scene/node.h"

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/physics/collider.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/scene_store.h"
#include "engine/ui/canvas.h"

namespace engine {

// Names are stored once, so that comparing two of them compares pointers, with or without case.
struct NameRecord {
  std::string text;
  // Points to the record itself when the text is already folded, so it is set for each name that
  // Intern returns.
  const NameRecord* folded;
};

namespace {

TextMap<std::unique_ptr<NameRecord>>& Names() {
  static auto& names = *new TextMap<std::unique_ptr<NameRecord>>;
  return names;
}

// Adds nothing, so a search for unknown text doesn't grow the table; null means that no node ever
// had this name.
const NameRecord* Lookup(std::string_view text) {
  auto found = Names().find(text);
  return found == Names().end() ? nullptr : found->second.get();
}

// If FoldKey turns "Lamp" into "lamp", the record of "Lamp" points to that of "lamp", which points
// to itself and ends the recursion.
const NameRecord* Intern(std::string_view text) {
  if (auto* known = Lookup(text)) return known;
  auto& record = Names()[std::string(text)];
  record = std::make_unique<NameRecord>(std::string(text), nullptr);
  std::string folded = FoldKey(text);
  record->folded = folded == text ? record.get() : Intern(folded);
  return Lookup(text);
}

Node* FindBelow(const Node& node, auto&& matches) {
  if (matches(node)) return const_cast<Node*>(&node);
  for (Node* child : node.Children())
    if (Node* found = FindBelow(*child, matches)) return found;
  return nullptr;
}

// Of canvases with equal orders the one moved last lies on top.
void RaiseCanvas(const Node& moved) {
  if (auto* canvas = moved.rect ? moved.rect->Part<Canvas>() : nullptr) canvas->Raise();
}

}  // namespace

Node::Node(std::string_view name) : _name(Intern(name)) {}

Node& Node::Create(std::string_view name, Node* parent) {
  Node& made = Lifecycle::MakeLoose(name);
  Lifecycle::Attach(made, parent);
  return made;
}

const std::string& Node::Name() const { return _name->text; }
void Node::SetName(std::string_view name) { _name = Intern(name); }

bool Node::Named(std::string_view name, Case c) const {
  return c == Case::Exact ? _name->text == name : EqualFold(_name->text, name);
}

// For "A/B" the first pass takes "A" and leaves "B"; the last pass finds no slash and takes the
// rest. An empty path gives the node itself. Only the first sibling of a name is entered, so a "B"
// under a second "A" isn't found.
Ref<Node> Node::Child(std::string_view path) const {
  const Node* at = this;
  while (at && !path.empty()) {
    auto slash = path.find('/');
    const NameRecord* name = Lookup(path.substr(0, slash));
    auto found = std::ranges::find_if(at->_children, [&](Node* n) { return name && n->_name == name; });
    at = found == at->_children.end() ? nullptr : *found;
    path = slash == path.npos ? "" : path.substr(slash + 1);
  }
  return const_cast<Node*>(at);
}

Ref<Node> Node::Find(std::string_view text, Case c) const {
  if (c == Case::Exact) {
    const NameRecord* name = Lookup(text);
    return name ? FindBelow(*this, [&](const Node& n) { return n._name == name; }) : nullptr;
  }
  // Intern stores the folded form along with each name, so null here rules out a match in any
  // case.
  const NameRecord* folded = Lookup(FoldKey(text));
  return folded ? FindBelow(*this, [&](const Node& n) { return n._name->folded == folded; }) : nullptr;
}

Ref<Node> Node::FindActive(std::string_view text) {
  const NameRecord* name = Lookup(text);
  if (!name) return nullptr;
  // An inactive node fails the match, yet the search still descends through it.
  for (const SceneRecord& scene : SceneStore::Get().scenes)
    for (Node* root : scene.roots)
      if (Node* found = FindBelow(*root, [&](const Node& n) { return n._name == name && n._active; })) return found;
  return nullptr;
}

bool Node::IsWithin(const Node& root) const {
  const Node* node = this;
  while (node && node != &root) node = node->_parent;
  return node;
}

int Node::Index() const {
  auto siblings = _parent ? std::span<Node* const>(_parent->_children) : GetScene().Roots();
  auto at = std::ranges::find(siblings, this);
  // A node that its list doesn't hold reports 0, just like a first sibling.
  return at == siblings.end() ? 0 : int(at - siblings.begin());
}

void Node::SetIndex(int index) {
  auto& siblings = _parent ? _parent->_children : SceneStore::Get().RootsOf(*this);
  auto from = std::ranges::find(siblings, this);
  if (from == siblings.end()) return;
  // A negative or too large index means last. With A B C D, moving A to 2 rotates A B C to the
  // left and gives B C A D; moving D to 1 gives A D B C.
  int last = int(siblings.size()) - 1, at = index < 0 || index > last ? last : index;
  auto to = siblings.begin() + at;
  if (from < to)
    std::rotate(from, from + 1, to + 1);
  else
    std::rotate(to, from, from + 1);
  if (at == last) RaiseCanvas(*this);
}

void Node::SetActive(bool active) {
  if (_activeSelf == active) return;
  _activeSelf = active;
  Lifecycle::RefreshBelow(*this);
}

void Node::SetLayerBelow(uint8_t value) {
  layer = value;
  for (Node* child : _children) child->SetLayerBelow(value);
}

// A stale node has only stale nodes below it, so marking stops at the first one.
void Node::Moved() {
  ++_version;
  // The nodes below can be skipped: reading World on one of them would have cleared this flag too,
  // so none holds a fresh matrix. The version above rises regardless.
  if (_stale) return;
  _stale = true;
  if (!_components.empty()) Collider::NodeMoved(*this);
  for (Node* child : _children) child->Moved();
}

void Node::SetPos(Vec3 pos) {
  _pos = pos;
  Moved();
}
void Node::SetRot(Quat rot) {
  _rot = rot;
  Moved();
}
void Node::SetScale(Vec3 scale) {
  _scale = scale;
  Moved();
}

const Mat4& Node::World() const {
  if (!_stale) return _world;
  glm::mat3 turn = glm::mat3_cast(_rot);
  // Scaling the columns of the rotation gives translation * rotation * scale without multiplying
  // three matrices.
  Mat4 local(Vec4(turn[0] * _scale.x, 0), Vec4(turn[1] * _scale.y, 0), Vec4(turn[2] * _scale.z, 0), Vec4(_pos, 1));
  // The parent's matrix is made fresh first, so a fresh node never keeps a stale parent; Moved
  // relies on that.
  _world = _parent ? _parent->World() * local : local;
  _stale = false;
  return _world;
}

Quat Node::WorldRot() const { return _parent ? _parent->WorldRot() * _rot : _rot; }

Vec3 Node::WorldScale() const {
  const Mat4& m = World();
  // Lengths have no sign, so a scale of -2 reads as 2.
  return {glm::length(Vec3(m[0])), glm::length(Vec3(m[1])), glm::length(Vec3(m[2]))};
}

// Goes through the parent's whole matrix: under an unrotated parent at x 10 with scale 2, world x
// 14 becomes local x 2.
void Node::SetWorldPos(Vec3 pos) { SetPos(_parent ? _parent->ToLocal(pos) : pos); }
void Node::SetWorldRot(Quat rot) { SetRot(_parent ? glm::inverse(_parent->WorldRot()) * rot : rot); }
Vec3 Node::ToLocal(Vec3 point) const { return Vec3(glm::inverse(World()) * Vec4(point, 1)); }
Vec3 Node::DirToWorld(Vec3 dir) const { return WorldRot() * dir; }
Vec3 Node::DirToLocal(Vec3 dir) const { return glm::inverse(WorldRot()) * dir; }

Scene Node::GetScene() const { return SceneStore::Get().SceneOf(*this); }

void Node::SetParent(Node* parent, Keep keep) {
  if (parent == _parent) return;
  // Starts at the new parent itself, so this also refuses a node as its own parent. A cycle would
  // make each walk up the parents endless.
  for (Node* above = parent; above; above = above->_parent)
    if (above == this) return LogWarning("[Scene] \"" + Name() + "\" can't go under itself");
  if (_destroyedBegan || !Alive())
    return LogWarning("[Scene] \"" + Name() + "\" is being destroyed and stays where it is");
  if (parent && !parent->Alive())
    return LogWarning("[Scene] \"" + Name() + "\" can't go under an object that is destroyed");
  // Must be read before Unlink, while the old parent still counts.
  Vec3 pos = WorldPos(), scale = WorldScale();
  Quat rot = WorldRot();
  Lifecycle::Unlink(*this);
  Lifecycle::Link(*this, parent);
  if (keep == Keep::World) {
    SetWorldPos(pos);
    SetWorldRot(rot);
    // A world scale of 6 under a parent of scale 2 becomes 3; the floor keeps a parent scale of 0
    // from dividing by zero.
    SetScale(scale / (parent ? glm::max(parent->WorldScale(), Vec3(1e-6f)) : Vec3(1)));
  }
  RaiseCanvas(*this);
  // Comes last, so that components hear of the new parent when the node's place is final.
  Lifecycle::RefreshBelow(*this);
}

namespace detail {

Component* FindBelow(const Node& node, const ComponentClass& wanted, Inactive inactive) {
  // Active covers all parents, so nothing below an inactive node can be active and the whole
  // branch is skipped.
  if (inactive == Inactive::No && !node.Active()) return nullptr;
  if (Component* found = FindOn(node, wanted)) return found;
  for (Node* child : node.Children())
    if (Component* found = FindBelow(*child, wanted, inactive)) return found;
  return nullptr;
}

void Collect(Node& node, const ComponentClass& wanted, Inactive inactive, std::vector<Ref<Component>>& into) {
  if (inactive == Inactive::No && !node.Active()) return;
  for (Component* c : node.Components())
    if (c->Class().Is(wanted)) into.push_back(*c);
  for (Node* child : node.Children()) Collect(*child, wanted, inactive, into);
}

}  // namespace detail
}  // namespace engine
