/*
 * Turns the tables given to Fill into a sorted list for a unit when it is first asked for, and
 * keeps that list until the next Fill. A unit leads to its slots, and a slot to one item or to a
 * group.
 */
#include "model/units/drop_catalog.h"

namespace {

template <class Row>
const Row* Find(const std::map<int32_t, Row>& rows, int32_t id) {
  const auto found = rows.find(id);
  return found == rows.end() ? nullptr : &found->second;
}

}  // namespace

QelDropCatalog& QelDropCatalog::Current() {
  static QelDropCatalog catalog;
  return catalog;
}

void QelDropCatalog::Fill(Source source) {
  _source = std::move(source);
  // The kept lists came from the old tables. Pointers from TryGetDrops end here.
  _resolved.clear();
}

const QelDropCatalog::Drops* QelDropCatalog::TryGetDrops(int32_t protoId, bool isMonster) {
  // A unit without drops is kept too, so it is resolved only once.
  const auto [entry, isNew] = _resolved.try_emplace({protoId, isMonster});
  Drops& drops = entry->second;
  if (isNew) drops = Resolve(protoId, isMonster);
  return !drops.Entries.empty() || drops.Money > 0 ? &drops : nullptr;
}

QelDropCatalog::Drops QelDropCatalog::Resolve(int32_t protoId, bool isMonster) const {
  const Tables& tables = isMonster ? _source.monsters : _source.npcs;
  const ProtoRow* proto = Find(tables.protos, protoId);
  if (!proto) return {};
  Drops drops{.Money = proto->money};
  if (const auto* slots = proto->drop != 0 ? Find(tables.drops, proto->drop) : nullptr)
    for (const Slot& slot : *slots) AddSlot(slot, isMonster, drops);
  std::ranges::stable_sort(drops.Entries, std::greater(), &QelDropEntry::EffectivePercent);
  return drops;
}

void QelDropCatalog::AddSlot(const Slot& slot, bool isMonster, Drops& drops) const {
  if (slot.item == 0 || slot.pct == 0) return;
  if (slot.item >= GroupIdLimit) return drops.Entries.push_back({.ItemId = uint32_t(slot.item), .SlotPct = slot.pct});
  const auto* group = isMonster ? Find(_source.randomGroups, slot.item) : nullptr;
  // A missing or empty random group falls back to the common ones.
  if (!group || group->empty()) group = Find(_source.groups, slot.item);
  if (!group) return;
  // A slot of 1000 with 4 items leaves each 10 / 4 = 2.5 percent.
  for (int32_t item : *group)
    drops.Entries.push_back({.ItemId = uint32_t(item), .SlotPct = slot.pct, .GroupSize = int32_t(group->size())});
}
