// How fields.h turns a member's type into a description that one reader, one writer and one copier share.
#pragma once
#include "engine/assets/fields.h"
#include "engine/scene/component_class.h"

namespace engine {

// Describes a C++ type at run time through plain functions on untyped addresses. Which of them are
// set follows from the kind, and a null one means that the type has no such side, so callers test
// `object`, `record` or `element` before they use it.
struct FieldType {
  enum class Kind : uint8_t {
    Bool,
    I8,
    U8,
    I16,
    U16,
    I32,
    U32,
    I64,
    U64,
    Float,
    Double,
    Text,
    Enum,
    Vec2,
    Vec3,
    Vec4,
    Color,
    Rect,
    Node,
    Component,
    Asset,
    AssetRef,
    Record,
    Argument,
    Array
  };
  Kind kind;
  size_t size;
  const ComponentClass* (*component)() = nullptr;                  // Ref<component>: its class
  Object* (*object)(const void* field) = nullptr;                  // what a reference points at
  void (*setObject)(void* field, Object* object) = nullptr;        // of the right class, or none
  bool (*setAsset)(void* field, std::string_view path) = nullptr;  // false: there is no such asset
  const std::string* (*assetPath)(const void* field) = nullptr;    // AssetRef
  const FieldList& (*record)() = nullptr;
  const FieldType* element = nullptr;              // arrays
  void* (*resize)(void* array, size_t) = nullptr;  // returns the first element
  size_t (*count)(const void* array) = nullptr;
  const void* (*data)(const void* array) = nullptr;
  void (*copy)(void* to, const void* from) = nullptr;
};

namespace detail {

// RefOf, SharedOf, AssetRefOf and VectorOf recognise a wrapper at compile time: kIs tells whether
// T is one, and Type, where there is one, is what it wraps.
template <class T>
struct RefOf {
  static constexpr bool kIs = false;
};
template <class T>
struct RefOf<Ref<T>> {
  static constexpr bool kIs = true;
  using Type = T;
};
template <class T>
struct SharedOf {
  static constexpr bool kIs = false;
};
template <class T>
struct SharedOf<std::shared_ptr<T>> {
  static constexpr bool kIs = true;
  using Type = T;
};
template <class T>
struct AssetRefOf {
  static constexpr bool kIs = false;
};
template <class T>
struct AssetRefOf<AssetRef<T>> {
  static constexpr bool kIs = true;
};
template <class T>
struct VectorOf {
  static constexpr bool kIs = false;
};
template <class T>
struct VectorOf<std::vector<T>> {
  static constexpr bool kIs = true;
  using Type = T;
};

template <class T>
constexpr FieldType::Kind NumberKind() {
  using K = FieldType::Kind;
  if constexpr (std::is_floating_point_v<T>) return sizeof(T) == 4 ? K::Float : K::Double;
  // Goes by size and sign, so that `long` finds its kind on every platform. Sizes 1, 2, 4, 8 have
  // bit widths 1, 2, 3, 4, so a uint32_t takes kUnsigned[2], which is U32.
  constexpr K kSigned[] = {K::I8, K::I16, K::I32, K::I64}, kUnsigned[] = {K::U8, K::U16, K::U32, K::U64};
  return (std::is_signed_v<T> ? kSigned : kUnsigned)[std::bit_width(sizeof(T)) - 1];
}

template <class T>
const FieldList& FieldsOfClass() {
  return FieldsOf<T>();
}

// Declared ahead, since MakeType and TypeOf call each other for the elements of vectors.
template <class T>
const FieldType& TypeOf();

template <class T>
FieldType MakeType() {
  using K = FieldType::Kind;
  // Record is what remains when no test below fits; such a type must have a static Fields, or it
  // doesn't compile.
  FieldType t{K::Record, sizeof(T)};
  // Plain assignment: strings and vectors are duplicated, a shared_ptr goes on sharing its asset,
  // and a Ref still points at the old object until the copier turns it.
  t.copy = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
  // Before the arithmetic types, as bool is one of them and would come out as U8.
  if constexpr (std::same_as<T, bool>)
    t.kind = K::Bool;
  else if constexpr (std::is_enum_v<T>)
    t.kind = K::Enum;
  else if constexpr (std::is_arithmetic_v<T>)
    t.kind = NumberKind<T>();
  else if constexpr (std::same_as<T, std::string>)
    t.kind = K::Text;
  else if constexpr (std::same_as<T, Vec2>)
    t.kind = K::Vec2;
  else if constexpr (std::same_as<T, Vec3>)
    t.kind = K::Vec3;
  else if constexpr (std::same_as<T, Vec4>)
    t.kind = K::Vec4;
  else if constexpr (std::same_as<T, Color>)
    t.kind = K::Color;
  else if constexpr (std::same_as<T, Rect>)
    t.kind = K::Rect;
  else if constexpr (std::same_as<T, CallArgument>)
    t.kind = K::Argument;
  else if constexpr (RefOf<T>::kIs) {
    using To = typename RefOf<T>::Type;
    t.kind = K::Node;
    if constexpr (!std::same_as<To, Node>) {
      t.kind = K::Component;
      t.component = [] { return static_cast<const ComponentClass*>(&ClassOf<To>()); };
    }
    t.object = [](const void* field) -> Object* { return static_cast<const T*>(field)->get(); };
    // The cast is unchecked: the caller must pass null or an object that really is a To.
    t.setObject = [](void* field, Object* object) { *static_cast<T*>(field) = static_cast<To*>(object); };
  } else if constexpr (SharedOf<T>::kIs) {
    t.kind = K::Asset;
    t.setAsset = [](void* field, std::string_view path) {
      auto& asset = *static_cast<T*>(field);
      // The former asset is let go even when the load yields none.
      asset = LoadAsset<typename SharedOf<T>::Type>(path);
      return bool(asset);
    };
  } else if constexpr (AssetRefOf<T>::kIs) {
    t.kind = K::AssetRef;
    // Keeps the path without loading, so a missing asset goes unnoticed here.
    t.setAsset = [](void* field, std::string_view path) {
      static_cast<T*>(field)->path = path;
      return true;
    };
    t.assetPath = [](const void* field) { return &static_cast<const T*>(field)->path; };
  } else if constexpr (VectorOf<T>::kIs) {
    using E = typename VectorOf<T>::Type;
    static_assert(!std::same_as<E, bool>, "std::vector<bool> has no elements to write to; use uint8_t");
    t.kind = K::Array;
    t.element = &TypeOf<E>();
    // The returned pointer holds until the next resize, and may be null when n is 0.
    t.resize = [](void* array, size_t n) {
      auto& v = *static_cast<T*>(array);
      v.resize(n);
      return static_cast<void*>(v.data());
    };
    t.count = [](const void* array) { return static_cast<const T*>(array)->size(); };
    t.data = [](const void* array) { return static_cast<const void*>(static_cast<const T*>(array)->data()); };
  } else {
    // The function is stored, not called. Calling it here would start an endless circle for a
    // struct that holds a vector of itself: its table needs the vector's type, which needs this
    // one.
    t.record = &FieldsOf<T>;
  }
  return t;
}

template <class T>
const FieldType& TypeOf() {
  static const FieldType type = MakeType<T>();
  return type;
}

// The offset counts from the start of C, the class that declares the member, while readers and the
// copier add it to the address of the whole object. So C must lie at the very start of each class
// whose table includes its fields, as a first base does in single inheritance.
template <class C, class M>
size_t OffsetOf(M C::*member) {
  // Components can't be made without a node, so the offset is taken on raw memory of the right alignment.
  alignas(C) static char memory[sizeof(C)];
  auto* object = reinterpret_cast<C*>(memory);
  return size_t(reinterpret_cast<char*>(&(object->*member)) - memory);
}

// Takes a method's type apart. For a method that takes const std::string&, Argument is
// std::string, the form in which CallArgument holds it. Only void, non-const methods with at most
// one parameter match.
template <class>
struct OperationOf;
template <class C>
struct OperationOf<void (C::*)()> {
  using Class = C;
  using Argument = void;
};
template <class C, class A>
struct OperationOf<void (C::*)(A)> {
  using Class = C;
  using Argument = std::remove_cvref_t<A>;
};

}  // namespace detail

template <class C, class M>
FieldList& FieldList::operator()(const char* name, M C::*field) {
  fields.push_back({name, detail::OffsetOf(field), &detail::TypeOf<M>(), {}});
  return *this;
}

template <class C, class E>
FieldList& FieldList::Enum(const char* name, E C::*field, std::initializer_list<const char*> names) {
  // A Field has just a span of the names, so the list itself keeps them. A deque doesn't move its
  // elements when it grows at the end, so earlier spans stay valid. A copied FieldList would still
  // point at the names of the first.
  const auto& kept = _enums.emplace_back(names);
  fields.push_back({name, detail::OffsetOf(field), &detail::TypeOf<E>(), kept});
  return *this;
}

template <auto Operation>
FieldList& FieldList::Call(const char* name) {
  using O = detail::OperationOf<decltype(Operation)>;
  // The operation is a template argument, so the lambda captures nothing and fits a plain function
  // pointer. An argument of another type than the method takes means no call; a method without
  // parameters runs whatever the argument is.
  calls.emplace_back(name, [](Component& c, [[maybe_unused]] const CallArgument& argument) {
    auto& target = static_cast<typename O::Class&>(c);
    if constexpr (std::is_void_v<typename O::Argument>)
      (target.*Operation)();
    else if (auto* value = std::get_if<typename O::Argument>(&argument))
      (target.*Operation)(*value);
  });
  return *this;
}

template <class T>
const FieldList& FieldsOf() {
  // T::Fields must not ask for FieldsOf<T>() itself, as that would enter the initialisation of
  // this static again.
  static const FieldList list = [] {
    FieldList made;
    T::Fields(made);
    return made;
  }();
  return list;
}

}  // namespace engine
