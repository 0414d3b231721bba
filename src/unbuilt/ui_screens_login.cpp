// Stands in for src/ui/screens/login until it is built.
#include "kit/unbuilt.h"
#include "ui/core/notify.h"
#include "ui/screens/login/auth_flow.h"
#include "ui/screens/login/character_hall.h"
#include "ui/screens/login/character_select_screen.h"

// Both arguments are ignored; the player gets a notice, so the request doesn't end in silence.
void QelAuthFlow::OpenCharacterCreate(int, int) {
  Unbuilt("QelAuthFlow::OpenCharacterCreate");
  QelNotify::Info("New characters can't be made yet. That comes with a later version.");
}

// The answer is false for any argument, so a caller must be ready for the screen not to open.
bool QelCharacterSelectScreen::Show(int) { return Unbuilt("QelCharacterSelectScreen::Show", false); }
void QelCharacterSelectScreen::Hide() { Unbuilt("QelCharacterSelectScreen::Hide"); }
void QelCharacterSelectScreen::HidePanel() { Unbuilt("QelCharacterSelectScreen::HidePanel"); }
// The list is dropped and not stored, so the selection getters below answer the same before and
// after this call.
void QelCharacterSelectScreen::SetNetworkCharacters(const std::vector<QelCharSelectInfo>&) {
  Unbuilt("QelCharacterSelectScreen::SetNetworkCharacters");
}
// Index 0 goes with the true from SelectedSlotIsEmpty: the first slot counts as selected, but
// nobody is in it.
int QelCharacterSelectScreen::SelectedSlotIndex() const { return Unbuilt("QelCharacterSelectScreen::SelectedSlotIndex", 0); }
bool QelCharacterSelectScreen::SelectedSlotIsEmpty() const { return Unbuilt("QelCharacterSelectScreen::SelectedSlotIsEmpty", true); }
std::string QelCharacterSelectScreen::SelectedCharacterName() const {
  return Unbuilt("QelCharacterSelectScreen::SelectedCharacterName", std::string());
}
std::string QelCharacterSelectScreen::SelectedAvatarId() const {
  return Unbuilt("QelCharacterSelectScreen::SelectedAvatarId", std::string());
}
int QelCharacterSelectScreen::SelectedZoneId() const { return Unbuilt("QelCharacterSelectScreen::SelectedZoneId", 0); }
// Null agrees with the empty slot above; callers must test it before they read the character.
const QelCharSelectInfo* QelCharacterSelectScreen::SelectedNetworkCharacter() const {
  return Unbuilt("QelCharacterSelectScreen::SelectedNetworkCharacter", static_cast<const QelCharSelectInfo*>(nullptr));
}
void QelCharacterSelectScreen::PromptRename(const std::string&) { Unbuilt("QelCharacterSelectScreen::PromptRename"); }
void QelCharacterSelectScreen::HideRename() { Unbuilt("QelCharacterSelectScreen::HideRename"); }
void QelCharacterSelectScreen::RenameFailed(const std::string&) { Unbuilt("QelCharacterSelectScreen::RenameFailed"); }

void QelChrSelectThroneRoom::HideIfPresent() { Unbuilt("QelChrSelectThroneRoom::HideIfPresent"); }
// The callback must hold a function, since calling an empty std::function throws. It runs before
// this method returns, and without that call whatever the caller put in it would never happen.
void QelChrSelectAvatars::BeginEnterGame(int, std::function<void()> onBlack) {
  Unbuilt("QelChrSelectAvatars::BeginEnterGame");
  onBlack();  // as for a seat without an avatar
}
