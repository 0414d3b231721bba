/*
 * Loads the plug table from the packs once and answers lookups by plug file or by look id. The
 * first lookup builds an index over both lists, and later ones reuse it. A look id leads to a plug
 * name, which then takes the same path as a direct plug lookup.
 */
#include "fx/fx_plug_table.h"

#include "boot/pack.h"
#include "engine/base/log.h"

namespace {

constexpr std::string_view kPath = "Fx/QelFxPlugTable";

std::shared_ptr<QelFxPlugTable> LoadTable() {
  auto table = QelPack::Load<QelFxPlugTable>(kPath);
  if (!table) LogWarning("[Fx] {} is missing: worn models carry no effects", kPath);
  return table;
}

}  // namespace

void QelFxPlugTable::Part::Fields(FieldList& f) {
  f("bundle", &Part::bundle)("refIndex", &Part::refIndex)("offsetPos", &Part::offsetPos);
  f("offsetDir", &Part::offsetDir)("scale", &Part::scale)("valueRef", &Part::valueRef);
}

void QelFxPlugTable::Entry::Fields(FieldList& f) { f("plug", &Entry::plug)("parts", &Entry::parts); }
void QelFxPlugTable::LookLink::Fields(FieldList& f) { f("lookId", &LookLink::lookId)("plug", &LookLink::plug); }
void QelFxPlugTable::Fields(FieldList& f) { f("entries", &QelFxPlugTable::entries)("looks", &QelFxPlugTable::looks); }

const QelFxPlugTable* QelFxPlugTable::Instance() {
  static const std::shared_ptr<QelFxPlugTable> table = LoadTable();
  return table.get();
}

// Without a slash, find_last_of gives npos, and adding 1 wraps to 0, so a bare name is kept whole.
std::string QelFxPlugTable::KeyOf(std::string_view plugFile) {
  const std::string path = Trim(plugFile);
  const std::string file = path.substr(path.find_last_of("/\\") + 1);
  return Lower(file.substr(0, file.find('.')));
}

// The index points into `entries`, so that list must not change after the first lookup. When a
// plug or look id occurs twice, the later one wins.
const QelFxPlugTable::Index& QelFxPlugTable::Build() const {
  if (_index) return *_index;
  Index index;
  for (const Entry& entry : entries)
    if (!entry.plug.empty()) index.byPlug[entry.plug] = &entry;
  for (const LookLink& link : looks) index.plugOfLook[link.lookId] = link.plug;
  return _index.emplace(std::move(index));
}

const QelFxPlugTable::Entry* QelFxPlugTable::Find(std::string_view plug) const {
  const auto& byPlug = Build().byPlug;
  // Only the searched name is reduced to its stem. An entry whose own plug held a folder or an
  // extension would not be found.
  const auto found = byPlug.find(KeyOf(plug));
  return found == byPlug.end() ? nullptr : found->second;
}

const QelFxPlugTable::Entry* QelFxPlugTable::FindForLook(int32_t lookId) const {
  const auto& plugOfLook = Build().plugOfLook;
  const auto found = plugOfLook.find(lookId);
  return found == plugOfLook.end() ? nullptr : Find(found->second);
}
