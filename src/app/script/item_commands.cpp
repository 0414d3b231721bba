// Script commands for the own character's items.
#include "engine/base/text.h"
#include "engine/script/script.h"
#include "items/service/item_service.h"
#include "items/tooltip/item_tooltip_ui.h"
#include "ui/core/root/game_ui.h"

namespace {

int Whole(const ScriptWord& word) { return ToInt(word.Number()); }

QelItemData At(SlotRef::Container container, const std::string& index) {
  const QelItemData* slot = SlotRef{container, Whole({index})}.Slot();
  if (!slot) throw ScriptError("there is no such slot");
  return *slot;
}

uint32_t ItemId(const ScriptWord& word) {
  const auto id = Parse<uint32_t>(word.text);
  if (!id) throw ScriptError("that is no item id");
  return *id;
}

void Handle(Script&, ScriptWords words) {
  static const std::map<std::string, bool (*)(int)> kActions = {
      {"equip", QelItemService::TryEquipFromBag},
      {"unequip", QelItemService::TryUnequipToBag},
      {"use", QelItemService::TryUseBag},
      {"destroy", QelItemService::TryDestroyBag},
  };
  const auto action = kActions.find(words[0].text);
  if (action == kActions.end()) throw ScriptError("there is no such action");
  action->second(Whole(words[1]));
}

void Move(Script&, ScriptWords words) { QelItemService::TryMoveBag(Whole(words[0]), Whole(words[1])); }

void ShowTooltip(Script& script, ScriptWords words) {
  auto& tooltip = QelItemTooltipUi::Ensure(&QelGameUi::Ensure().HudRoot());
  tooltip.Show({.itemId = ItemId(words[0]), .showSet = true}, script.Find(words[1]).at);
  script.Frame();
}

const ScriptCommand kCommands[] = {
    {"item", "ACTION SLOT", Handle},
    {"shift", "FROM TO", Move},
    {"tooltip", "ITEM PLACE", ShowTooltip},
};

const ScriptValue kValues[] = {
    {"bag", [](const std::string& slot) { return std::to_string(At(SlotRef::Bag, slot).ItemId); }},
    {"bag.count", [](const std::string& slot) { return At(SlotRef::Bag, slot).Count; }},
    {"worn", [](const std::string& slot) { return std::to_string(At(SlotRef::Equipped, slot).ItemId); }},
    {"items.busy", QelItemService::MoveBusy},
};

}  // namespace
