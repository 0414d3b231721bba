// Object: what a Ref can point at. Node and Component derive from it.
#pragma once

namespace engine {

uint32_t NewId();  // one counter for objects, components and assets; unique for the run, never reused

class Object {
 public:
  virtual ~Object();
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;

  uint32_t Id() const { return _id; }
  uint32_t Slot() const { return _slot; }  // a small number, unique among the living: an index for side tables
  bool Alive() const;  // false from the end of its destruction on; the memory stays valid until the frame ends

 protected:
  Object();

 private:
  template <class>
  friend class Ref;
  friend class Lifecycle;
  void Forget();  // from here on references read none
  uint32_t _slot, _id;
};

}  // namespace engine
