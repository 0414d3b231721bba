// QelCharacterSelectScreen: the account's characters, one of which is selected. The account flow says what its buttons do.
#pragma once
#include "engine/component.h"
#include "kit/engine.h"

struct QelCharSelectInfo;

class QelCharacterSelectScreen : public Component {
 public:
  std::function<void()> OnBack, OnCreate, OnStart, OnExit, OnDelete;

  bool Show(int nation);  // false when it can't open
  void Hide();            // with the hall
  void HidePanel();       // the hall stays
  void SetNetworkCharacters(const std::vector<QelCharSelectInfo>&);

  int SelectedSlotIndex() const;
  bool SelectedSlotIsEmpty() const;
  std::string SelectedCharacterName() const;
  std::string SelectedAvatarId() const;                       // empty: none
  int SelectedZoneId() const;                                 // 0: unknown
  const QelCharSelectInfo* SelectedNetworkCharacter() const;  // none: the slot is empty

  // Asks for a new name in place of one that the server refuses.
  void PromptRename(const std::string& currentName);
  void HideRename();
  void RenameFailed(const std::string& message);
};
