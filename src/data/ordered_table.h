// The container of the game tables.
#pragma once

/// Rows by key, walked in the order in which their keys first came. A key that comes again keeps its place and its row
/// object, which takes all values of the new row. Rows never move: a pointer to one is valid as long as the table.
///
///   if (const TABLE_NPC* npc = db->m_NpcArray.Find(id)) ...
///   for (const TABLE_NPC& npc : db->m_NpcArray) ...
template <class K, class Row>
class OrderedTable {
  using Blocks = std::vector<std::vector<Row>>;

 public:
  using RowClass = Row;

  template <class R, class Block>
  struct Iterator {
    Block block;
    size_t at = 0;
    R& operator*() const { return (*block)[at]; }
    Iterator& operator++() {
      if (++at == block->size()) *this = {block + 1};
      return *this;
    }
    bool operator==(const Iterator&) const = default;
  };

  OrderedTable() = default;
  OrderedTable(const OrderedTable&) = delete;
  OrderedTable& operator=(const OrderedTable&) = delete;

  Row& Put(K key, Row&& row) {
    if (_size * 4 >= _slots.size() * 3) Grow();
    Slot& slot = _slots[SlotOf(key)];
    if (slot.row) return *slot.row = std::move(row);
    if (_blocks.empty() || _blocks.back().size() == _blocks.back().capacity())
      _blocks.emplace_back().reserve(std::clamp<size_t>(_size, 4, 256));
    slot = {key, &_blocks.back().emplace_back(std::move(row))};
    ++_size;
    return *slot.row;
  }

  Row* Find(K key) { return _size ? _slots[SlotOf(key)].row : nullptr; }
  const Row* Find(K key) const { return _size ? _slots[SlotOf(key)].row : nullptr; }
  size_t size() const { return _size; }

  auto begin() { return Iterator<Row, typename Blocks::iterator>{_blocks.begin()}; }
  auto end() { return Iterator<Row, typename Blocks::iterator>{_blocks.end()}; }
  auto begin() const { return Iterator<const Row, typename Blocks::const_iterator>{_blocks.begin()}; }
  auto end() const { return Iterator<const Row, typename Blocks::const_iterator>{_blocks.end()}; }

 private:
  struct Slot {
    K key;
    Row* row = nullptr;
  };

  // Where the key is, or the free place where it belongs.
  size_t SlotOf(K key) const {
    size_t last = _slots.size() - 1, at = (static_cast<uint64_t>(key) * 0x9E3779B97F4A7C15 >> 32) & last;
    while (_slots[at].row && _slots[at].key != key) at = (at + 1) & last;
    return at;
  }

  void Grow() {
    std::vector<Slot> old(std::max<size_t>(8, _slots.size() * 2));
    old.swap(_slots);
    for (const Slot& slot : old)
      if (slot.row) _slots[SlotOf(slot.key)] = slot;
  }

  Blocks _blocks;  // each is filled within the room it began with
  std::vector<Slot> _slots;
  size_t _size = 0;
};
