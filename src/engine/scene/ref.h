// Ref<T>: a weak reference to a scene object or component. Reads as none once the object is destroyed.
//
//   Ref<Button> _ok;                     // 8 bytes, freely copied, never dangles
//   if (_ok) _ok->SetEnabled(false);     // `->` on none throws MissingRef, which the guards of the client log
#pragma once
#include "engine/scene/object.h"

namespace engine {

struct MissingRef : std::logic_error {
  MissingRef() : std::logic_error("missing object") {}
};

struct RefSlot {
  Object* object;
  uint32_t id;
};
extern RefSlot* refSlots;  // slot 0 is always empty

template <class T>
class Ref {
 public:
  constexpr Ref(std::nullptr_t = nullptr) {}
  Ref(T& object) : _slot(object._slot), _id(object._id) {}
  Ref(T* object) {
    if (object) *this = Ref(*object);
  }
  template <class U>
  requires(std::derived_from<U, T> && !std::same_as<U, T>) Ref(Ref<U> other) : _slot(other._slot), _id(other._id) {}

  explicit operator bool() const { return refSlots[_slot].id == _id && _id; }
  T* get() const { return *this ? static_cast<T*>(refSlots[_slot].object) : nullptr; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!*this) throw MissingRef();
    return *static_cast<T*>(refSlots[_slot].object);
  }
  bool operator==(const Ref& other) const { return get() == other.get(); }  // a dead reference equals none
  bool operator==(const T* object) const { return get() == object; }
  bool operator==(std::nullptr_t) const { return !*this; }

 private:
  template <class>
  friend class Ref;
  uint32_t _slot = 0, _id = 0;
};

}  // namespace engine
