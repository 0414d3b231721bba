#pragma once

struct QelItemBasic;

// An item of the tables, resolved from its id.
struct QelItemResolved {
  uint32_t ItemId = 0;
  const QelItemBasic* Basic = nullptr;
  bool Ok() const { return Basic != nullptr; }
};

class QelItemDatabase {
 public:
  static QelItemResolved Resolve(uint32_t itemId);
  static const QelItemBasic* FindBasic(uint32_t baseId);  // none for an unknown one
  static uint8_t ClassOf(uint32_t itemId);                // 0 for an unknown one
};
