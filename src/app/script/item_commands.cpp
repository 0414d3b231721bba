// Script commands for the own character's items.
#include "app/script/whole_number.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/script/script.h"
#include "items/service/item_service.h"
#include "items/tooltip/item_tooltip_ui.h"
#include "model/items/belongings_text.h"
#include "model/units/player_state.h"
#include "ui/core/root/game_ui.h"
#include "ui/mobile/export_overlay.h"
#include "ui/screens/inventory/countable_qty_popup.h"
#include "ui/screens/inventory/vip_warehouse_screen.h"
#include "ui/screens/inventory/warehouse_screen.h"

namespace {

// Turns a null slot into a script error and returns the item by copy, so callers hold no pointer
// into a container that may change later.
QelItemData At(SlotRef::Container container, const std::string& index) {
  const QelItemData* slot = SlotRef{container, Whole(index)}.Slot();
  if (!slot) throw ScriptError("there is no such slot");
  return *slot;
}

// Looks the action up by its word and runs it on the slot number. The bool it returns isn't passed
// on, so a script has to learn the outcome from values such as `bag` or `worn`.
void Handle(Script&, ScriptWords words) {
  static const std::map<std::string, bool (*)(int)> kActions = {
      {"equip", QelItemService::TryEquipFromBag},       {"unequip", QelItemService::TryUnequipToBag},
      {"undress", QelItemService::TryUnequipCospToBag}, {"use", QelItemService::TryUseBag},
      {"destroy", QelItemService::TryDestroyBag},
  };
  const auto action = kActions.find(words[0].text);
  if (action == kActions.end()) throw ScriptError("there is no such action");
  action->second(Whole(words[1].text));
}

void Move(Script&, ScriptWords words) { QelItemService::TryMoveBag(Whole(words[0].text), Whole(words[1].text)); }

void ShowTooltip(Script& script, ScriptWords words) {
  auto& tooltip = QelItemTooltipUi::Ensure(&QelGameUi::Ensure().HudRoot());
  // The tooltip is placed where the script finds PLACE on the screen, so that has to be there
  // already.
  tooltip.Show({.itemId = Whole<uint32_t>(words[0].text), .showSet = true}, script.Find(words[1]).at);
  script.Frame();
}

// Builds one text from the client's state and one from the server's answers, and is done once they
// are equal. Both are made anew at each try, as either side may still be catching up.
void AwaitSameBelongings(Script& script, ScriptWords) {
  std::string why;
  script.Await(why, [&] {
    std::string here = BelongingsText(QelPlayerState::Current());
    std::string there = script.AskServer("belongings");
    // The stored items count only while their window is visible. Both texts grow under the same
    // test, so a hidden window is left out of both and can't make them differ.
    if (const auto* warehouse = QelWarehouseScreen::Instance(); warehouse && warehouse->IsVisible()) {
      // The comparison is of plain text, so labels and spaces matter: with 500 coins this adds `
      // inn=500` and then the slots, and the answer to `stored` has to begin with `inn=500`.
      here += fmt::format(" inn={}{}", warehouse->InnCoins(), SlotsText("stored", warehouse->Items()));
      there += " " + script.AskServer("stored");
    }
    if (const auto* vault = QelVipWarehouseScreen::Instance(); vault && vault->IsVisible()) {
      here += " vault:" + SlotsText("slot", vault->Items());
      there += " " + script.AskServer("in-vault");
    }
    // Filled before the comparison, so that after a failed try the message holds the very texts
    // that differed.
    why = fmt::format("the client has\n{}\nand the server\n{}", here, there);
    return here == there;
  });
}

void AskQuantity(Script& script, ScriptWords words) {
  auto* popup = QelCountableQtyPopup::Instance();
  if (!popup) throw ScriptError("there is no popup outside the game");
  // The answer reaches the script through the log alone. The closing semicolon keeps a search for
  // `quantity=1;` from matching `quantity=12;`.
  const auto told = [](int amount) { LogInfo("quantity={};", amount); };
  // Any second word turns the last argument on, whatever it says. The command goes on after one
  // frame and doesn't wait for an answer.
  popup->Show(
      "How many?", Whole(words[0].text), told, [] { LogInfo("quantity=none;"); }, words.size() > 1);
  script.Frame();
}

// Nothing in the game opens it.
void ShowEquipmentPanel(Script& script, ScriptWords) {
  const auto panel = QelQelmExportInventory::Ensure(QelGameUi::Ensure().HudRoot());
  if (!panel) throw ScriptError("the packs don't have it");
  panel->SetActive(true);
  QelPlayerState::Current().Changed();
  script.Frame();
}

const ScriptCommand kCommands[] = {
    {"same-items", "", AwaitSameBelongings},
    {"ask-quantity", "MAX [grouped]", AskQuantity},
    {"equipment-panel", "", ShowEquipmentPanel},
    {"item", "ACTION SLOT", Handle},
    {"shift", "FROM TO", Move},
    {"tooltip", "ITEM PLACE", ShowTooltip},
};

const ScriptValue kValues[] = {
    {"bag", [](const std::string& slot) { return std::to_string(At(SlotRef::Bag, slot).ItemId); }},
    {"bag.count", [](const std::string& slot) { return At(SlotRef::Bag, slot).Count; }},
    {"worn", [](const std::string& slot) { return std::to_string(At(SlotRef::Equipped, slot).ItemId); }},
    {"costume", [](const std::string& slot) { return std::to_string(At(SlotRef::Costume, slot).ItemId); }},
    {"magic", [](const std::string& slot) { return std::to_string(At(SlotRef::MagicBag, slot).ItemId); }},
    {"items.busy", QelItemService::MoveBusy},
};

}  // namespace
