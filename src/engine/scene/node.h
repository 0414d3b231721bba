// Node: an object of a scene: a name, a place in space, components, children.
//
//   Node& lamp = Node::Create("Lamp", &street);      // no parent: a root of the active scene
//   lamp.SetPos({0, 3, 0});
//   lamp.Add<Light>().color = kWarm;
//   Destroy(lamp);                                   // gone for every observer at once
#pragma once
#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace engine {

class UiRect;
class Scene;

enum class Case { Exact, Ignore };
enum class Keep { Local, World };        // which values stay when the parent changes
enum class CopyAs { Source, Inactive };  // active as the source is, or switched off
enum class Inactive { Yes, No };         // whether a search looks at inactive objects

class Node : public Object {
 public:
  static Node& Create(std::string_view name, Node* parent = nullptr);

  const std::string& Name() const;
  bool Named(std::string_view name, Case = Case::Exact) const;
  void SetName(std::string_view);

  template <class T>
  T& Add();  // its created callback has run when this returns, on an active object
  template <class T>
  T& Need();  // the one it has, or a new one
  template <class T>
  Ref<T> Get() const;
  template <class T>
  Ref<T> Above(Inactive = Inactive::Yes) const;  // itself, then its parents
  template <class T>
  Ref<T> Below(Inactive = Inactive::Yes) const;  // itself, then depth first
  template <class T, class F>
  void Each(F f, Inactive = Inactive::Yes);  // f(T&), itself and below; f may create and destroy
  std::span<Component* const> Components() const { return _components; }

  Ref<Node> Child(std::string_view path) const;                     // "A/B": direct children by name
  Ref<Node> Find(std::string_view name, Case = Case::Exact) const;  // itself, then depth first
  static Ref<Node> FindActive(std::string_view name);               // in all scenes, active objects only

  Node* Parent() const { return _parent; }
  bool IsWithin(const Node& root) const;  // it is the root or lies below it
  std::span<Node* const> Children() const { return _children; }
  void SetParent(Node*, Keep = Keep::Local);
  int Index() const;
  void SetIndex(int);  // place among its siblings; -1 = last, drawn on top
  Scene GetScene() const;

  void SetActive(bool);
  bool ActiveSelf() const { return _activeSelf; }
  bool Active() const { return _active; }  // itself and all its parents

  // Place, relative to the parent. World values are right at once, on inactive objects too.
  Vec3 Pos() const { return _pos; }
  Quat Rot() const { return _rot; }
  Vec3 Scale() const { return _scale; }
  void SetPos(Vec3);
  void SetRot(Quat);
  void SetScale(Vec3);
  void SetEuler(Vec3 degrees) { SetRot(FromEuler(degrees)); }
  Vec3 WorldPos() const { return Vec3(World()[3]); }
  Quat WorldRot() const;
  Vec3 WorldScale() const;  // length of each axis
  void SetWorldPos(Vec3);
  void SetWorldRot(Quat);
  const Mat4& World() const;
  Vec3 ToWorld(Vec3 point) const { return Vec3(World() * Vec4(point, 1)); }
  Vec3 ToLocal(Vec3 point) const;
  Vec3 DirToWorld(Vec3) const;
  Vec3 DirToLocal(Vec3) const;
  Vec3 Forward() const { return WorldRot() * Vec3(0, 0, 1); }
  uint32_t PlaceVersion() const { return _version; }  // changes whenever World() does: for caches built on it

  uint8_t layer = 0;            // 0..31
  void SetLayerBelow(uint8_t);  // itself and everything under it
  bool mainCamera = false;      // the one tag there is

  UiRect* rect = nullptr;  // set as soon as the object has a rectangle

 private:
  friend class Lifecycle;
  friend class Component;
  friend struct SceneStore;
  explicit Node(std::string_view name);
  void Moved();

  const struct NameRecord* _name;
  Node* _parent = nullptr;
  std::vector<Node*> _children;
  std::vector<Component*> _components;
  int _scene = 0;  // of a root; 0 = in none: a template's source, or still being built
  bool _activeSelf = true, _active = false;
  bool _dying = false, _destroyedBegan = false;
  Vec3 _pos{0}, _scale{1};
  Quat _rot{1, 0, 0, 0};
  mutable Mat4 _world{1};
  mutable bool _stale = true;
  uint32_t _version = 1;
};

// Takes effect at the call for every observer: unlinked, disabled, destroyed callbacks run, references read none.
void Destroy(Object&);
// A deep copy: the fields of each class are copied, references inside point into the copy, run-time listeners stay
// behind.
Node& Copy(Node& source, Node* parent, CopyAs = CopyAs::Source);

}  // namespace engine

#include "engine/scene/node_templates.h"
