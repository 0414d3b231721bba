/*
 * Connects the session's events about NPCs, quests, the session's prompts, character changes and
 * official merchants to the windows that answer them. Most packets go unchanged to one method of
 * the NPC controller. Prompts and the change screen need a parent in the interface, so two helpers
 * look it up when the packet arrives and drop the packet if there is none.
 */
#include "app/routes/routes.h"
#include "model/quests/quest_state.h"
#include "net/records/item_upgrade_packet.h"
#include "net/records/merchant_records.h"
#include "net/records/warehouse_packet.h"
#include "ui/core/root/game_ui.h"
#include "ui/screens/login/session_prompts.h"
#include "ui/screens/market/merchant_scroll_screen.h"
#include "ui/screens/npc/local_command_screens.h"
#include "ui/screens/npc/npc_ui_controller.h"
#include "ui/screens/status/change_screen.h"
#include "world/ports.h"

namespace {

// To the window of the session's questions, when there is a canvas for it.
template <class A>
auto ToPrompts(void (QelSessionPrompts::*operation)(A)) {
  // Stripping const and reference from the parameter lets one helper fit methods that take their
  // argument by value or by const reference. The window is looked up on each call, not at
  // registration.
  return [operation](const std::remove_cvref_t<A>& answer) {
    if (auto* prompts = QelSessionPrompts::Ensure()) (prompts->*operation)(answer);
  };
}

// It is made on the root of the game's interface, and not without one.
template <class... P>
auto ToChangeScreen(void (QelChangeScreen::*handle)(P...)) {
  // The root is looked up for each packet, because the interface may not exist when the routes are
  // set.
  return [handle](P... a) {
    if (auto* ui = QelGameUi::Instance()) (QelChangeScreen::Ensure(&ui->node()).*handle)(a...);
  };
}

}  // namespace

void SetNpcRoutes(QelNetSession& session) {
  QelGameEvents& on = session.Events;

  // NPCs and the windows that they open.
  on.OnTradeNpc.Set(session, ToWindow(&QelNpcUiController::HandleTradeNpc));
  on.OnItemTradeResult.Set(session, ToWindow(&QelNpcUiController::HandleItemTrade));
  on.OnSelectMsg.Set(session, ToWindow(&QelNpcUiController::HandleSelectMsg));
  on.OnWarehouse.Set(session, ToWindow(&QelNpcUiController::HandleWarehouse));
  // The quest state takes the packet before the window does, so the window's handler runs with the
  // state already updated.
  on.OnQuest.Set(session, [](const QelQuestPacket& quest) {
    QelQuestState::Current().Apply(quest);
    ToWindow (&QelNpcUiController::HandleQuest)(quest);
  });
  on.OnItemUpgrade.Set(session, ToWindow(&QelNpcUiController::HandleItemUpgrade));
  on.OnClassChange.Set(session, ToWindow(&QelNpcUiController::HandleClassChange));
  on.OnAllPointChange.Set(session, ToWindow(&QelNpcUiController::HandleAllPointChange));
  on.OnAllSkillPtChange.Set(session, ToWindow(&QelNpcUiController::HandleAllSkillPtChange));
  // The name result reaches the NPC window only while the gameplay gate yields a client.
  on.OnNameChange.Set(session, [](uint8_t code, const std::string& name) {
    const bool inHall = !GameClient(Gate::Gameplay);  // which answers for itself
    if (!inHall) ToWindow (&QelNpcUiController::HandleNameChange)(code, name);
  });
  // A second listener on the same event, independent of the gate above: code 31 during gameplay
  // reaches the NPC window and also opens the tag prompt. Ensure() is called for that code alone,
  // so other results do not bring up the prompts.
  on.OnNameChange.Add(session, [](uint8_t sub, const std::string&) {
    constexpr uint8_t kTagWanted = 31;
    auto* prompts = sub == kTagWanted ? QelSessionPrompts::Ensure() : nullptr;
    if (prompts) prompts->OpenTag();
  });
  on.OnSecondPassword.Set(session, ToPrompts(&QelSessionPrompts::OnSecondPassword));
  on.OnHairResult.Set(session, ToPrompts(&QelSessionPrompts::OnHairResult));
  on.OnArrangeResult.Set(session, ToPrompts(&QelSessionPrompts::OnArrangeResult));
  // Passes the whole list of names to the prompts, or drops it when they cannot be had.
  on.OnArrangeNames.Set(session, [](const std::vector<std::string>& names) {
    if (auto* prompts = QelSessionPrompts::Ensure()) prompts->OpenArrange(names);
  });
  on.OnNationTransfer.Set(session, ToWindow(&QelNpcUiController::HandleNationTransfer));
  on.OnJobChange.Set(session, ToWindow(&QelLocalCommandScreens::HandleJobChange));
  // Both answers share one change screen, fetched under the interface's root node.
  on.OnGenderChange.Set(session, ToChangeScreen(&QelChangeScreen::HandleGender));
  on.OnStoreResult.Set(session, ToChangeScreen(&QelChangeScreen::HandleStore));
  on.OnCapeShop.Set(session, OpenCapeShop);
  on.OnMerchantOfficialList.Set(session, ToWindow(&QelMerchantScrollScreen::HandleList));
  on.OnMerchantOfficialFail.Set(session, ToWindow(&QelMerchantScrollScreen::HandleFail));
}
