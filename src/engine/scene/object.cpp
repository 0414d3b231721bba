#include "engine/scene/object.h"

#include "engine/scene/ref.h"

namespace engine {

RefSlot* refSlots = nullptr;

namespace {

// Grows by doubling into new memory; old tables are kept, so a table read while it grows is still whole.
struct SlotTable {
  uint32_t count = 1, capacity = 0;
  std::vector<uint32_t> free;
  std::vector<std::unique_ptr<RefSlot[]>> tables;

  SlotTable() { Grow(1 << 12); }
  void Grow(uint32_t size) {
    auto bigger = std::make_unique<RefSlot[]>(size);
    std::copy_n(refSlots, refSlots ? count : 0, bigger.get());
    refSlots = bigger.get();
    capacity = size;
    tables.clear();
    tables.push_back(std::move(bigger));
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

const bool kSlotsReady = (Slots(), true);

}  // namespace

uint32_t NewId() {
  static std::atomic<uint32_t> last = 0;
  return ++last;
}

Object::Object() : _slot(Slots().Take()), _id(NewId()) {
  static_cast<void>(kSlotsReady);
  refSlots[_slot] = {this, _id};
}

Object::~Object() { Forget(); }

bool Object::Alive() const { return refSlots[_slot].id == _id; }

void Object::Forget() {
  if (!Alive()) return;
  refSlots[_slot] = {};
  Slots().free.push_back(_slot);
}

}  // namespace engine
