/*
 * Decides which items count as gems or as unique, and turns the exchange's result codes into chat
 * messages. The item tests look the id up in the item database and keep no state. Succeeded and
 * TellResult read the same codes, so a new success code has to be added to both.
 */
#include "ui/screens/craft/piece_rules.h"

#include "kit/amount_text.h"
#include "kit/code_text.h"
#include "model/chat/msg_bus.h"
#include "model/items/item_database.h"

namespace {

constexpr uint8_t kSilentSuccess = 4;
constexpr CodeText kResults[] = {
    {1, "Chaotic exchange succeeded."}, {3, "Chaotic exchange succeeded."},
    {5, "You need {0} coins!"},         {6, "You need {0} coins for this exchange!"},
    {7, "Your inventory is full!"},     {8, "Your bank is full!"},
    {9, "Your VIP storage is full!"},   {10, "Your clan bank is full!"},
};

}  // namespace

bool PieceRules::IsGem(uint32_t itemId) {
  constexpr uint32_t kGemEffect = 251;
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  return item.IsStackable() && item.Basic->DwEffectID2 == kGemEffect;
}

// Base grade and the extension's part are added before the comparison: 1 + 3 gives 4 and passes,
// as does a plain 4 without an extension.
bool PieceRules::IsUniqueItem(uint32_t itemId) {
  constexpr int kUniqueGrade = 4, kReverseUniqueGrade = 12;
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  if (!item.Ok()) return false;
  const int grade = item.Basic->ByGrade + (item.Ext ? item.Ext->BySoulBind : 0);
  return grade == kUniqueGrade || grade == kReverseUniqueGrade;
}

bool PieceRules::Succeeded(uint8_t op) { return op == 1 || op == 3 || op == kSilentSuccess; }

void PieceRules::TellResult(uint8_t op, uint32_t reqCoins) {
  if (op == kSilentSuccess) return;
  // The coin amount goes to every text, and those without {0} ignore it. A code missing from the
  // table gets the failure text.
  QelMsgBus::System(fmt::format(fmt::runtime(TextFor(kResults, op, "Chaotic exchange failed.")), Grouped(reqCoins)));
}
