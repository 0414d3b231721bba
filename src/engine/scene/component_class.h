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

// For each callback name: does T have a member of that name, public or not (deriving from T and from a class that has
// the name makes it ambiguous), and is it T's own or inherited.
#define QEL_CALLBACK(Name, Arguments, Passed, Shape)                                                                \
  struct Name##Name {                                                                                               \
    int Name;                                                                                                       \
  };                                                                                                                \
  template <class T>                                                                                                \
  struct Probe##Name : T, Name##Name {};                                                                            \
  template <class T>                                                                                                \
  constexpr auto Find##Name() {                                                                                     \
    using Call = void (*)(Component&, Arguments);                                                                   \
    if constexpr (requires { &Probe##Name<T>::Name; }) {                                                            \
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

// `using Needs = UiRect;` or `using Needs = std::tuple<UiRect, Canvas>;`
template <class T>
struct NeedsOf {
  static void Add(std::vector<const ComponentClass*>&) {}
};

std::string ClassName(const std::type_info&);
// Refuses a class whose `Base` isn't the one it derives from: the callbacks between would be lost.
void CheckBase(const std::type_info& type, const std::type_info& base);
void Announce(ComponentClass&);  // files find it by name from here on, the loop calls it

template <class T>
std::unique_ptr<ComponentClass> Describe();

}  // namespace detail

template <class T>
ComponentClass& ClassOf() {
  static ComponentClass& description = *[] {
    auto* made = detail::Describe<T>().release();  // kept for the run: late destructors still ask
    detail::Announce(*made);
    return made;
  }();
  return description;
}

namespace detail {

template <class... N>
void AddNeeds(std::vector<const ComponentClass*>& needs, std::type_identity<std::tuple<N...>>) {
  (needs.push_back(&ClassOf<N>()), ...);
}
template <class N>
void AddNeeds(std::vector<const ComponentClass*>& needs, std::type_identity<N>) {
  needs.push_back(&ClassOf<N>());
}

// A class may take along a mixin that is no component: `class QelNotify : public Component, public
// Singleton<QelNotify>`. Its BeforeCreated(T&) runs first of all, its AfterDestroyed(T&) last.
template <class T>
concept HasMixin = requires(T& t) {
  T::Mixin::BeforeCreated(t);
}
&&std::derived_from<T, typename T::Mixin>;

template <class T>
const FieldList& FieldsOfClass();  // field_types.h

template <class T>
std::unique_ptr<ComponentClass> Describe() {
  using Base = typename BaseOf<T>::Type;
  auto c = std::make_unique<ComponentClass>();
  c->name = ClassName(typeid(T));
  if constexpr (!std::same_as<T, Component>) {
    CheckBase(typeid(T), typeid(Base));
    c->base = &ClassOf<Base>();
    c->calls = c->base->calls;
    c->pointerCalls = c->base->pointerCalls;
    c->needs = c->base->needs;
    if constexpr (requires { typename T::Needs; }) AddNeeds(c->needs, std::type_identity<typename T::Needs>());
    if constexpr (!std::is_abstract_v<T> && std::is_default_constructible_v<T>)
      c->make = [] { return static_cast<Component*>(new T); };
    if constexpr (requires { T::kUpdateOrder; }) c->updateOrder = T::kUpdateOrder;
    if constexpr (requires { T::kLateOrder; }) c->lateOrder = T::kLateOrder;
    if constexpr (requires(FieldList & f) { T::Fields(f); }) c->fields = &FieldsOfClass<T>;
    if constexpr (HasMixin<T>) {
      c->calls[0].insert(c->calls[0].begin(), [](Component& t, bool) { T::Mixin::BeforeCreated(static_cast<T&>(t)); });
    }
    ComponentClass::Call own[] = {FindCreated<T>(),   FindEnabled<T>(),    FindDisabled<T>(),  FindStarted<T>(),
                                  FindUpdate<T>(),    FindLateUpdate<T>(), FindDestroyed<T>(), FindAppQuit<T>(),
                                  FindAppPaused<T>(), FindAppFocus<T>()};
    for (size_t i = 0; i < std::size(own); ++i)
      if (own[i]) c->calls[i].push_back(own[i]);
    if constexpr (HasMixin<T>) {
      c->calls[size_t(Callback::Destroyed)].push_back(
          [](Component& t, bool) { T::Mixin::AfterDestroyed(static_cast<T&>(t)); });
    }
    if constexpr (std::derived_from<T, PointerComponent> && !std::same_as<T, PointerComponent>) {
      ComponentClass::PointerCall pointer[] = {FindOnPointerEnter<T>(), FindOnPointerExit<T>(),
                                               FindOnPointerDown<T>(),  FindOnPointerUp<T>(),
                                               FindOnPointerClick<T>(), FindOnInitializePotentialDrag<T>(),
                                               FindOnBeginDrag<T>(),    FindOnDrag<T>(),
                                               FindOnEndDrag<T>(),      FindOnDrop<T>()};
      bool any = false;
      for (size_t i = 0; i < std::size(pointer); ++i) {
        if (pointer[i]) c->pointerCalls[i].push_back(pointer[i]);
        any |= !c->pointerCalls[i].empty();
      }
      if (!any) throw std::logic_error(c->name + " takes pointers but has no handler for them");
    }
  }
  return c;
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
