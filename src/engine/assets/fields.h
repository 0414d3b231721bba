// One table of fields per class serves scene and template files, deep copies and plain JSON records.
//
//   static void Fields(FieldList& f) {
//     Graphic::Fields(f);                                            // the base's first
//     f("sprite", &Image::sprite)("fill", &Image::fill);
//     f.Enum("kind", &Image::kind, {"simple", "sliced", "filled"});
//     f.Call<&ZUR::ZurYukle>("ZurYukle");                            // what a stored action may call
//   }
//
// Kinds: bool, whole numbers, float, double, std::string, Vec2 Vec3 Vec4 Color Rect, Ref<Node>, Ref<component>,
// std::shared_ptr<asset> (loaded with the file), AssetRef<asset> (loaded on first use), structs that have Fields,
// StoredCall, and std::vector of any of these. Fields are written raw, before the created callback. In a component's
// table the names "type" and "enabled" are taken.
#pragma once
#include "engine/assets/asset.h"
#include "engine/base/math.h"
#include "engine/scene/ref.h"

namespace engine {

class Node;
class Component;
class FieldList;
struct FieldType;

// The argument of a stored action: none, a switch, a number or a text.
using CallArgument = std::variant<std::monostate, bool, int, std::string>;

// An action stored in a layout: {"at":"/Shop/Sure","call":"SetActive","arg":true}
struct StoredCall {
  Ref<Node> at;
  std::string call;
  CallArgument arg;
  void Run() const;  // one warning when the target or the operation is missing
  static void Fields(FieldList&);
};

struct Field {
  std::string_view name;
  size_t offset;
  const FieldType* type;
  std::span<const char* const> enumNames;
};

class FieldList {
 public:
  template <class C, class M>
  FieldList& operator()(const char* name, M C::*field);
  template <class C, class E>
  FieldList& Enum(const char* name, E C::*field, std::initializer_list<const char*> names);
  template <auto Operation>
  FieldList& Call(const char* name);

  std::vector<Field> fields;
  std::vector<std::pair<const char*, void (*)(Component&, const CallArgument&)>> calls;

 private:
  std::deque<std::vector<const char*>> _enums;
};

// The table of a record or component class, made once.
template <class T>
const FieldList& FieldsOf();

}  // namespace engine

#include "engine/assets/field_types.h"
