/*
 * Sorts cape ids into models (the last two digits, together with the type) and patterns (the
 * hundreds), and turns a choice of both back into an id.
 */
#include "ui/screens/store/cape_catalog.h"

CapeCatalog::CapeCatalog(std::span<const QelTovriksCapeTable::Cape* const> rows) {
  constexpr int32_t kNotForSale = 99;
  std::set<int32_t> patterns;
  for (const auto* row : rows) {
    const Cape cape{.id = row->Id, .type = row->CapeType};
    if (cape.id == 0 || cape.Model() == kNotForSale) continue;
    _capes.push_back(cape);
    patterns.insert(cape.Pattern());
    if (std::ranges::none_of(_models, [&](const Cape& model) { return model.SameModel(cape); }))
      _models.push_back(cape);
  }
  _patterns.assign(patterns.begin(), patterns.end());
}

size_t CapeCatalog::PatternOf(size_t model) const {
  if (model >= _models.size()) return 0;
  // The search always succeeds, since the constructor takes the pattern of each cape that it
  // keeps.
  return size_t(std::ranges::find(_patterns, _models[model].Pattern()) - _patterns.begin());
}

int16_t CapeCatalog::IdOf(size_t model, size_t pattern) const {
  if (_models.empty()) return 0;
  const Cape& first = _models[std::min(model, _models.size() - 1)];
  // Places past the end count as the last one.
  const int32_t wanted = _patterns[std::min(pattern, _patterns.size() - 1)];
  for (const Cape& cape : _capes)
    if (cape.SameModel(first) && cape.Pattern() == wanted) return int16_t(cape.id);
  return int16_t(first.id);
}
