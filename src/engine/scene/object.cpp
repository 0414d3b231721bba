#include "engine/scene/object.h"

#include "engine/scene/ref.h"

namespace engine {

RefSlot* refSlots = nullptr;

namespace {

// `refSlots` points to its entries, so that references read them without a call.
struct SlotTable {
  uint32_t count = 1, capacity = 0;
  std::vector<uint32_t> free;
  std::unique_ptr<RefSlot[]> slots;

  SlotTable() { Grow(1 << 12); }
  void Grow(uint32_t size) {
    auto bigger = std::make_unique<RefSlot[]>(size);
    if (slots) std::copy_n(slots.get(), count, bigger.get());
    slots = std::move(bigger);
    refSlots = slots.get();
    capacity = size;
  }
  uint32_t Take() {
    if (!free.empty()) {
      uint32_t slot = free.back();
      free.pop_back();
      return slot;
    }
    if (count == capacity) Grow(capacity * 2);
    return count++;
  }
};

SlotTable& Slots() {
  static SlotTable& table = *new SlotTable;  // never freed: references are read until the very end
  return table;
}

[[maybe_unused]] const bool kSlotsReady = (Slots(), true);  // empty references are read before there is any object

}  // namespace

uint32_t NewId() {
  static std::atomic<uint32_t> last = 0;
  return ++last;
}

Object::Object() : _slot(Slots().Take()), _id(NewId()) { refSlots[_slot] = {this, _id}; }

Object::~Object() { Forget(); }

bool Object::Alive() const { return refSlots[_slot].id == _id; }

void Object::Forget() {
  if (!Alive()) return;
  refSlots[_slot] = {};
  Slots().free.push_back(_slot);
}

}  // namespace engine
