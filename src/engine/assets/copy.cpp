#include "engine/assets/fields.h"
#include "engine/scene/lifecycle.h"

namespace engine {
namespace {

// The copy of each object, by the object's slot. Kept for its memory; entries of earlier runs don't count. A vector
// would hold up a frame for milliseconds when it grows, as there are hundreds of thousands of slots.
struct Twin {
  uint32_t run = 0;
  Object* copy = nullptr;
};
std::deque<Twin> twins;
uint32_t lastRun = 0;

class Copier {
 public:
  Node& Run(Node& source, Node* parent) {
    Node& copy = CopyShape(source, parent);
    for (auto [from, to] : _components) CopyFields(*from, *to);
    return copy;
  }

 private:
  // First every object, then the fields, since they refer to each other.
  Node& CopyShape(Node& source, Node* parent) {
    Node& copy = Lifecycle::MakeLoose(source.Name(), parent);
    copy.layer = source.layer;
    copy.mainCamera = source.mainCamera;
    copy.SetPos(source.Pos());
    copy.SetRot(source.Rot());
    copy.SetScale(source.Scale());
    copy.SetActive(source.ActiveSelf());
    Remember(source, copy);
    for (Component* c : source.Components()) {
      Component& twin = Lifecycle::AddLoose(copy, c->Class());
      twin.SetEnabled(c->IsEnabled());
      Remember(*c, twin);
      _components.emplace_back(c, &twin);
    }
    for (Node* child : source.Children()) CopyShape(*child, &copy);
    return copy;
  }

  void CopyFields(const Component& source, Component& copy) {
    if (!source.Class().fields) return;
    for (const Field& f : source.Class().fields().fields) {
      char* to = reinterpret_cast<char*>(&copy) + f.offset;
      f.type->copy(to, reinterpret_cast<const char*>(&source) + f.offset);
      Turn(*f.type, to);
    }
  }

  // References that point into the source are turned to its copy; all others stay.
  void Turn(const FieldType& type, void* field) {
    if (type.object) {
      Object* old = type.object(field);
      if (old && old->Slot() < twins.size() && twins[old->Slot()].run == _run)
        type.setObject(field, twins[old->Slot()].copy);
    } else if (type.record) {
      for (const Field& f : type.record().fields) Turn(*f.type, static_cast<char*>(field) + f.offset);
    } else if (type.element && (type.element->object || type.element->record || type.element->element)) {
      size_t count = type.count(field);
      auto* at = static_cast<char*>(type.resize(field, count));
      for (size_t i = 0; i < count; ++i) Turn(*type.element, at + i * type.element->size);
    }
  }

  void Remember(const Object& source, Object& copy) {
    if (twins.size() <= source.Slot()) twins.resize(source.Slot() + 1);
    twins[source.Slot()] = {_run, &copy};
  }

  std::vector<std::pair<Component*, Component*>> _components;
  uint32_t _run = ++lastRun;
};

}  // namespace

Node& Lifecycle::CopyLoose(Node& source, Node* parent) { return Copier().Run(source, parent); }

Node& Copy(Node& source, Node* parent, CopyAs as) {
  Node& copy = Lifecycle::CopyLoose(source);
  if (as == CopyAs::Inactive) copy.SetActive(false);
  Lifecycle::Attach(copy, parent);
  return copy;
}

}  // namespace engine
