// QelCharacterSelectScreen: the account's characters, one of which is selected, before the hall in which they stand.
// The account flow says what its buttons do.
#pragma once
#include "engine/scene/step.h"
#include "engine/ui/controls.h"
#include "kit/engine.h"
#include "net/records/character_records.h"
#include "net/records/in_flight.h"

class QelCharacterSelectScreen : public Component {
 public:
  std::function<void()> OnBack, OnCreate, OnStart, OnExit, OnDelete;

  bool Show(int nation);                                             // false when it can't open
  void Hide();                                                       // with the hall
  void HidePanel();                                                  // the hall stays
  void SetNetworkCharacters(const std::vector<QelCharSelectInfo>&);  // seen with the next Show
  void Prefer(const std::string& character);                         // is selected when the hall opens next

  int SelectedSlotIndex() const { return _slotIndex; }
  bool SelectedSlotIsEmpty() const { return Selected().level < 1; }
  const std::string& SelectedCharacterName() const { return Selected().name; }
  const std::string& SelectedAvatarId() const { return Selected().avatarId; }  // empty: none
  int SelectedZoneId() const;                                                  // 0: unknown
  const QelCharSelectInfo* SelectedNetworkCharacter() const;                   // none: the slot is empty

  // Asks for a new name in place of one that the server refuses.
  void PromptRename(const std::string& currentName);
  void HideRename();
  void RenameFailed(const std::string& message);

  void LateUpdate() { FitToScreen(); }

 private:
  struct Slot {
    std::string name, job;
    int level = 0;  // below 1: nobody
    std::string avatarId;
  };
  const Slot& Selected() const { return _slots[size_t(_slotIndex)]; }

  size_t PreferredSlot() const;
  bool Bind();
  void Wire();
  void PlaceActionButtons();
  void PlaceArrows();
  void FitToScreen();
  Button& ActionButton(std::string_view id, std::string_view caption, std::function<void()> action);

  Step CoShowHall(int nation);
  void StepTo(int direction);  // -1 left, 1 right
  void Refresh();
  void StartOrCreate();
  void OpenSelectedHair();
  void Tell(std::string_view text, float smallest = 0);  // 0: what is too long goes on in the next line
  void BuildRename();
  void ConfirmRename();

  Ref<Node> _group;
  Vec2 _layoutSize{0};  // none: it covers the screen by itself
  Ref<Text> _info;
  std::array<Slot, 3> _slots{{{"HeroOne", "Warrior", 60}, {"(empty)"}, {"AltChar", "Rogue", 23}}};
  std::vector<QelCharSelectInfo> _netChars;
  bool _fromNetwork = false;
  int _slotIndex = 0;
  StepHandle _hall;

  Ref<Node> _rename;
  Ref<InputField> _newName;
  std::string _renameFrom;
  InFlight<> _renaming{10, [this] { Tell("The server has not answered. Please try again."); }};
};
