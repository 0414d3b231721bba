// The items that a buying stall may ask for, by the names of their base items.
//
//   const BuyingCatalog& catalog = BuyingCatalog::Current();
//   const auto hits = catalog.Search("sword");
//   const auto ids = catalog.ItemsAt(hits[0], hits[0].Levels().front(), BuyingCatalog::Grade::Basic);
#pragma once

class CGameDatabase;

class BuyingCatalog {
 public:
  static constexpr size_t kMostHits = 40, kMostItems = 40;

  enum class Grade : uint8_t { Basic, Property, Reverse };
  struct Variant {
    uint32_t ItemId = 0;
    int32_t Level = 0;
    Grade Type = Grade::Basic;
  };
  struct OrgEntry {
    uint32_t BaseId = 0;
    std::string Name;
    std::vector<Variant> Items;

    std::vector<int32_t> Levels() const;  // of its basic variants, or else of all; ascending
  };

  static const BuyingCatalog& Current();  // of the game's tables, made anew when they change
  explicit BuyingCatalog(const CGameDatabase*);

  // Names that begin with the text, then those that have it further on.
  std::vector<OrgEntry> Search(std::string_view query) const;
  // A basic level that the table doesn't list gives the item's plain upgrade.
  std::vector<uint32_t> ItemsAt(const OrgEntry&, int32_t level, Grade) const;

 private:
  std::optional<uint32_t> PlainUpgrade(uint32_t baseId, int32_t level) const;

  const CGameDatabase* _db = nullptr;
  std::vector<OrgEntry> _entries;  // by name
};
