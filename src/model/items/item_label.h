// How a list of rewards or wares names an item. An item that the tables lack is named by its id.
#pragma once

struct ItemLabel {
  explicit ItemLabel(uint32_t itemId);

  std::string name, remark;
  uint32_t iconId = 0;
};
