// QelCharacterCreateScreen: the player makes a character for an empty slot, and sees it meanwhile. It sends nothing.
//
//   screen.OnCreate = [](const QelNewCharRequest& request) { ... };
//   screen.Show(nation, slot);                     // nothing of an earlier visit is left
//   screen.Interrupt();                            // except after this: then the next one goes on with it
#pragma once
#include "engine/scene/node.h"
#include "engine/ui/controls.h"
#include "engine/ui/input_field.h"
#include "kit/engine.h"
#include "ui/screens/login/character_draft.h"

class QelCharacterCreateScreen : public Component {
 public:
  std::function<void()> OnCancel;
  std::function<void(const QelNewCharRequest&)> OnCreate;

  void Show(int nation, int slot);
  void Hide();
  void Interrupt();
  bool IsOpen() const { return _group && _group->Active(); }
  void SetSlotIndex(int slot);
  int SlotIndex() const { return _slotIndex; }

  void LateUpdate();

 private:
  bool Bind();
  void BindTexts();
  void BindPreviewImage();
  void WireButtons();
  void BindRaceSlots();
  void OnTap(std::string_view id, std::function<void()> action);
  void RememberLayout();
  int ColumnOf(const Rect& panel) const;
  void FitToScreen();

  void SelectRace(const CharacterDraft::Race& race);
  void SelectJob(CharacterDraft::Job job);
  void AdjustStat(size_t stat, int delta);
  void SubmitCreate();

  void ShowChoices();
  void ShowStats();
  void ShowStyle();
  void Describe(const CharacterDraft::Description& description);
  void RefreshPreview();

  CharacterDraft _draft;
  int _slotIndex = 0;
  bool _interrupted = false;
  Ref<Node> _group;
  Ref<InputField> _editName;
  Ref<Text> _descText;
  Ref<TexImage> _previewImage;
  std::vector<Ref<Node>> _raceSlots;  // from the top down
  struct Part {
    Ref<UiRect> rect;
    Vec2 home;   // as the layout has it
    Rect panel;  // the one that it is a piece of, or else itself, as a share of the layout
    int column;  // left, middle or right
  };
  std::vector<Part> _parts;
  Vec2 _layoutSize{0};
  Vec2 _fitted{0};  // the canvas that the parts were last spread over
};
