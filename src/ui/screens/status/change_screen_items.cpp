// The items that begin a change, known by their ids or by their names.
#include "engine/base/text.h"
#include "items/service/item_service.h"
#include "kit/pick.h"
#include "model/items/item_database.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/screens/status/change_screen.h"

namespace {

constexpr uint32_t kGenderChange = 810594000;
constexpr uint32_t kNationTransfers[] = {800016000, 800360000, 810096000, 900045000};
constexpr uint32_t kJobChanges[] = {800560000, 800570000};

// Null both when the item service blocks the change and when no client passes the gameplay gate;
// the Begin methods turn either case into false.
QelGameClient* ClientForChange() {
  return QelItemService::BlocksMadClassChange() ? nullptr : GameClient(Gate::Gameplay);
}

}  // namespace

// Falls back on the raw SzName when the display name is empty. Id 0 gives an empty name, which the
// name tests below then fail to match.
std::string QelChangeScreen::ItemName(uint32_t itemId) {
  if (itemId == 0) return "";
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  const std::string name = item.DisplayName();
  return name.empty() && item.Basic ? std::string(item.Basic->SzName) : name;
}

bool QelChangeScreen::IsGenderChangeItem(uint32_t itemId) {
  return itemId == kGenderChange || BeginsFold(ItemName(itemId), "Gender Change");
}

bool QelChangeScreen::IsNationTransferItem(uint32_t itemId) {
  return std::ranges::count(kNationTransfers, itemId) > 0 ||
         ContainsAny(ItemName(itemId), {"Nation Transfer", "Exile Application"});
}

// The listed ids pass before the database is asked. Another item needs both the class value 255
// and the name, so the name alone is not enough.
bool QelChangeScreen::IsJobChangeItem(uint32_t itemId) {
  constexpr uint8_t kNoClass = 255;
  if (std::ranges::count(kJobChanges, itemId) > 0) return true;
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  return item.Basic && item.Basic->ByNeedClass == kNoClass && BeginsFold(ItemName(itemId), "Job Change");
}

// The order matters: a gender change item is refused even if its remark would match, and a job
// change item is accepted before the lookup, so a listed id counts even when it has no Basic
// record.
bool QelChangeScreen::IsBreakableExchangeItem(uint32_t itemId) {
  constexpr uint8_t kPackageAttachPoint = 100;
  if (itemId == 0 || IsGenderChangeItem(itemId)) return false;
  if (IsJobChangeItem(itemId)) return true;
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  if (!item.Basic) return false;
  const std::string name = ItemName(itemId);
  return item.Basic->ByAttachPoint == kPackageAttachPoint ||
         (ContainsFold(name, "pathos") && ContainsAny(name, {"glove", "aurora"})) ||
         ContainsAny(item.Basic->SzRemark, {"right-click", "right click"});
}

// False means only that there was no client. While an earlier request is busy this returns true
// without sending again, and since _opening is static and shared, a pending nation dialog holds
// back a gender request too.
bool QelChangeScreen::BeginGender(int bagSlot, uint32_t itemId) {
  QelGameClient* game = ClientForChange();
  if (!game || _opening.Busy()) return game != nullptr;
  _opening.Begin();
  game->SendStoreItemExchangeList(bagSlot, itemId, true);
  return true;
}

bool QelChangeScreen::BeginNation() {
  QelGameClient* game = ClientForChange();
  if (!game || _opening.Busy()) return game != nullptr;
  _opening.Begin();
  game->SendNationTransferDialog();
  return true;
}
