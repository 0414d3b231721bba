// Items that open a window or ask the server something when they are used.
#include "items/service/item_service.h"
#include "ui/screens/events/monster_stone_hud.h"
#include "ui/screens/inventory/vip_warehouse_screen.h"
#include "ui/screens/login/session_prompts.h"
#include "ui/screens/market/merchant_scroll_screen.h"
#include "ui/screens/npc/npc_ui_controller.h"
#include "ui/screens/store/package_exchange_screen.h"
#include "world/ports.h"

namespace {

enum ItemId : uint32_t {
  kNameChange = 800032000,
  kClanNameChange = 800086000,
  kCharacterOrder = 800444000,
  kNameTag = 800580000,
  kMerchantSearch = 810166000,
  kHairChange = 810340000,
};

// True means the id is one of these, even when the screen's instance is null and nothing opens, so
// UseSpecialItem stops there. Only an id outside the list gives false and lets the later checks
// run.
bool UseById(uint32_t itemId) {
  switch (itemId) {
    case kNameChange:
      if (auto* npcs = QelNpcUiController::Instance()) npcs->OpenNameChange();
      return true;
    case kMerchantSearch:
      if (auto* search = QelMerchantScrollScreen::Instance()) search->Open();
      return true;
    case kCharacterOrder: QelSessionPrompts::RequestArrange(); return true;
    case kClanNameChange:
      if (auto* prompts = QelSessionPrompts::Ensure()) prompts->OpenClan();
      return true;
    case kNameTag:
      if (auto* prompts = QelSessionPrompts::Ensure()) prompts->OpenTag();
      return true;
    case kHairChange:
      if (auto* prompts = QelSessionPrompts::Ensure()) prompts->OpenPlayersHair();
      return true;
    default: return false;
  }
}

}  // namespace

// Kept apart from UseSpecialItem, which never calls it. True once the item is a monster stone and
// the prompt has been asked for.
bool PromptMonsterStone(const QelItemResolved& item) {
  if (!QelMonsterStoneHud::IsMonsterStone(item)) return false;
  QelMonsterStoneHud::Ensure().Prompt(item.ItemId, item.DisplayName());
  return true;
}

// The checks run in order and the first match ends the use. A VIP key goes first and needs the bag
// index for its prompt. The package exchange comes last, so its answer is the answer for an item
// nobody else claimed.
bool UseSpecialItem(int bagIndex, const QelItemResolved& item) {
  if (QelVipWarehouseScreen::TryUseKeyFromBag(bagIndex, item.ItemId)) return true;
  if (UseById(item.ItemId)) return true;
  if (QelItemService::IsPersonalCapeVoucher(item.ItemId, item.DisplayName())) {
    OpenCapeShop();
    return true;
  }
  return QelPackageExchangeScreen::TryOpenFromBag(bagIndex, item.ItemId);
}
