// CapeCatalog: the personal capes, as models and patterns to choose from. Cape 1205 is model 5 with pattern 12.
//
//   const CapeCatalog catalog(QelTovriksCapeTable::CopyPersonal());
//   game.SendPersonalCape(catalog.IdOf(modelIndex, patternIndex), rgba);
#pragma once
#include "data/tovriks_cape_table.h"

class CapeCatalog {
 public:
  struct Cape {
    int32_t id = 0, type = 0;

    int32_t Model() const { return (id % 100 + 100) % 100; }
    int32_t Pattern() const { return id / 100; }
    bool SameModel(const Cape& other) const { return type == other.type && Model() == other.Model(); }
  };

  CapeCatalog() = default;
  explicit CapeCatalog(std::span<const QelTovriksCapeTable::Cape* const> rows);  // by id

  const std::vector<Cape>& Models() const { return _models; }  // the first cape of each
  const std::vector<int32_t>& Patterns() const { return _patterns; }

  // These take places in the two lists.
  size_t PatternOf(size_t model) const;
  int16_t IdOf(size_t model, size_t pattern) const;  // the model's own when it lacks that pattern; 0 without models

 private:
  std::vector<Cape> _capes, _models;
  std::vector<int32_t> _patterns;
};
