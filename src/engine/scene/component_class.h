// What the engine knows of each component class, gathered at compile time when the class is first used.
#pragma once
#include "engine/scene/component.h"

namespace engine {

struct PointerEvent;
class PointerComponent;

enum class Callback : uint8_t {
  Created,
  Enabled,
  Disabled,
  Started,
  Update,
  LateUpdate,
  Destroyed,
  AppQuit,
  AppPaused,
  AppFocus,
  Count
};

struct ComponentClass {
  using Call = void (*)(Component&, bool);
  using PointerCall = void (*)(Component&, PointerEvent&);
  using Make = Component* (*)();

  std::string name;  // as files write it: "Button", "QelKeepAwake.Host"
  const ComponentClass* base = nullptr;
  Make make = nullptr;  // none for abstract classes
  std::vector<const ComponentClass*> needs;
  const FieldList& (*fields)() = nullptr;
  int updateOrder = 0, lateOrder = 0;
  std::array<std::vector<Call>, size_t(Callback::Count)> calls;  // the base's first
  std::array<std::vector<PointerCall>, 10> pointerCalls;

  // The live ones, derived classes included, in creation order; dead ones stay in until the frame ends.
  std::vector<Component*> live;
  std::vector<Component*> updating, updatingLate;  // running ones of exactly this class, holes while the frame lasts
  bool unsorted = false, unsortedLate = false, anyDead = false;
  int64_t updateNs = 0, lateNs = 0;

  bool Is(const ComponentClass& other) const {
    for (auto* c = this; c; c = c->base)
      if (c == &other) return true;
    return false;
  }
};

namespace detail {

template <class C, class R, class... A>
C OwnerOf(R (C::*)(A...));
template <class C, class R, class... A>
C OwnerOf(R (C::*)(A...) const);

// Whether T has a member of a callback's name, public or not: deriving from T and from a class that has the name makes
// the name ambiguous.
struct CallbackNames {
  int Created, Enabled, Disabled, Started, Update, LateUpdate, Destroyed, AppQuit, AppPaused, AppFocus;
  int OnPointerEnter, OnPointerExit, OnPointerDown, OnPointerUp, OnPointerClick, OnInitializePotentialDrag, OnBeginDrag,
      OnDrag, OnEndDrag, OnDrop;
};
template <class T>
struct Probe : T, CallbackNames {};

// The call of T's own callback of that name; none when it has none or inherits it.
#define QEL_CALLBACK(Name, Arguments, Passed, Shape)                                                                \
  template <class T>                                                                                                \
  consteval auto Find##Name() {                                                                                     \
    using Call = void (*)(Component&, Arguments);                                                                   \
    if constexpr (requires { &Probe<T>::Name; }) {                                                                  \
      return Call(nullptr);                                                                                         \
    } else {                                                                                                        \
      static_assert(                                                                                                \
          requires(T & t, Arguments a) { t.Name Passed; }, #Name " must be public and have the form " #Name Shape); \
      if constexpr (std::same_as<decltype(OwnerOf(&T::Name)), T>)                                                   \
        return Call([](Component& c, [[maybe_unused]] Arguments a) { static_cast<T&>(c).Name Passed; });            \
      else                                                                                                          \
        return Call(nullptr);                                                                                       \
    }                                                                                                               \
  }
QEL_CALLBACK(Created, bool, (), "()")
QEL_CALLBACK(Enabled, bool, (), "()")
QEL_CALLBACK(Disabled, bool, (), "()")
QEL_CALLBACK(Started, bool, (), "()")
QEL_CALLBACK(Update, bool, (), "()")
QEL_CALLBACK(LateUpdate, bool, (), "()")
QEL_CALLBACK(Destroyed, bool, (), "()")
QEL_CALLBACK(AppQuit, bool, (), "()")
QEL_CALLBACK(AppPaused, bool, (a), "(bool)")
QEL_CALLBACK(AppFocus, bool, (a), "(bool)")
QEL_CALLBACK(OnPointerEnter, PointerEvent&, (a), "(PointerEvent&)")
QEL_CALLBACK(OnPointerExit, PointerEvent&, (a), "(PointerEvent&)")
QEL_CALLBACK(OnPointerDown, PointerEvent&, (a), "(PointerEvent&)")
QEL_CALLBACK(OnPointerUp, PointerEvent&, (a), "(PointerEvent&)")
QEL_CALLBACK(OnPointerClick, PointerEvent&, (a), "(PointerEvent&)")
QEL_CALLBACK(OnInitializePotentialDrag, PointerEvent&, (a), "(PointerEvent&)")
QEL_CALLBACK(OnBeginDrag, PointerEvent&, (a), "(PointerEvent&)")
QEL_CALLBACK(OnDrag, PointerEvent&, (a), "(PointerEvent&)")
QEL_CALLBACK(OnEndDrag, PointerEvent&, (a), "(PointerEvent&)")
QEL_CALLBACK(OnDrop, PointerEvent&, (a), "(PointerEvent&)")
#undef QEL_CALLBACK

template <class T>
struct BaseOf {
  using Type = Component;
};
template <class T>
requires requires { typename T::Base; } &&(!std::same_as<typename T::Base, T>)struct BaseOf<T> {
  using Type = typename T::Base;
};

// All that the compiler can tell about a class, as plain values: the code that uses them then exists only once.
struct ClassTraits {
  using Getter = ComponentClass& (*)();
  const std::type_info* type = nullptr;
  const std::type_info* baseType = nullptr;
  Getter base = nullptr;
  Getter needs[4] = {};
  ComponentClass::Make make = nullptr;
  const FieldList& (*fields)() = nullptr;
  int updateOrder = 0, lateOrder = 0;
  ComponentClass::Call beforeCreated = nullptr, afterDestroyed = nullptr;
  std::array<ComponentClass::Call, size_t(Callback::Count)> calls = {};
  std::array<ComponentClass::PointerCall, 10> pointerCalls = {};
  bool takesPointers = false;
};

std::string ClassName(const std::type_info&);

// Makes the class known: files find it by name from here on, and the loop calls it.
ComponentClass& Describe(const ClassTraits&);

template <class T>
consteval ClassTraits TraitsOf();

}  // namespace detail

template <class T>
ComponentClass& ClassOf() {
  static constexpr detail::ClassTraits kTraits = detail::TraitsOf<T>();
  static ComponentClass& description = detail::Describe(kTraits);
  return description;
}

namespace detail {

// `using Needs = UiRect;` or `using Needs = std::tuple<UiRect, Canvas>;`
template <class... N>
consteval void SetNeeds(ClassTraits& traits, std::type_identity<std::tuple<N...>>) {
  int next = 0;
  for (ClassTraits::Getter need : {&ClassOf<N>...}) traits.needs[next++] = need;
}
template <class N>
consteval void SetNeeds(ClassTraits& traits, std::type_identity<N>) {
  traits.needs[0] = &ClassOf<N>;
}

// A class may take along a mixin that is no component, as Singleton<T> is. Its BeforeCreated(T&) runs first of all, its
// AfterDestroyed(T&) last.
template <class T>
concept HasMixin = std::derived_from<T, typename T::Mixin>;

template <class T>
const FieldList& FieldsOfClass();  // field_types.h

template <class T>
consteval ClassTraits TraitsOf() {
  using Base = typename BaseOf<T>::Type;
  ClassTraits traits{.type = &typeid(T)};
  if constexpr (!std::same_as<T, Component>) {
    traits.baseType = &typeid(Base);
    traits.base = &ClassOf<Base>;
    if constexpr (requires { typename T::Needs; }) SetNeeds(traits, std::type_identity<typename T::Needs>());
    if constexpr (requires { new T; }) traits.make = [] { return static_cast<Component*>(new T); };
    if constexpr (requires { T::kUpdateOrder; }) traits.updateOrder = T::kUpdateOrder;
    if constexpr (requires { T::kLateOrder; }) traits.lateOrder = T::kLateOrder;
    if constexpr (requires(FieldList & f) { T::Fields(f); }) traits.fields = &FieldsOfClass<T>;
    if constexpr (HasMixin<T>) {
      traits.beforeCreated = [](Component& c, bool) { T::Mixin::BeforeCreated(static_cast<T&>(c)); };
      traits.afterDestroyed = [](Component& c, bool) { T::Mixin::AfterDestroyed(static_cast<T&>(c)); };
    }
    traits.calls = {FindCreated<T>(),    FindEnabled<T>(),   FindDisabled<T>(), FindStarted<T>(),   FindUpdate<T>(),
                    FindLateUpdate<T>(), FindDestroyed<T>(), FindAppQuit<T>(),  FindAppPaused<T>(), FindAppFocus<T>()};
    if constexpr (std::derived_from<T, PointerComponent> && !std::same_as<T, PointerComponent>) {
      traits.takesPointers = true;
      traits.pointerCalls = {FindOnPointerEnter<T>(), FindOnPointerExit<T>(),  FindOnPointerDown<T>(),
                             FindOnPointerUp<T>(),    FindOnPointerClick<T>(), FindOnInitializePotentialDrag<T>(),
                             FindOnBeginDrag<T>(),    FindOnDrag<T>(),         FindOnEndDrag<T>(),
                             FindOnDrop<T>()};
    }
  }
  return traits;
}

}  // namespace detail

template <class... T>
void Register() {
  (ClassOf<T>(), ...);
}

template <class T, class F>
void All(F f) {
  auto& live = ClassOf<T>().live;
  for (size_t i = 0, n = live.size(); i < n; ++i)
    if (live[i]->Listed()) f(static_cast<T&>(*live[i]));
}

template <class T>
Ref<T> First() {
  for (Component* c : ClassOf<T>().live)
    if (c->Listed()) return static_cast<T&>(*c);
  return nullptr;
}

}  // namespace engine
