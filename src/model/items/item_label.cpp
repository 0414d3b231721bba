/*
 * Resolves the id once and copies its texts; a known item with a blank name also shows its id.
 */
#include "model/items/item_label.h"

#include "model/items/item_database.h"

ItemLabel::ItemLabel(uint32_t itemId) {
  if (const QelItemResolved item = QelItemDatabase::Resolve(itemId); item.Ok()) {
    name = item.DisplayName();
    remark = item.Basic->SzRemark;
    iconId = item.IconId();
  }
  if (name.empty()) name = std::to_string(itemId);
}
