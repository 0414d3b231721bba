// BDWScreen: the component of the exported window in which players queue for the border war. It counts the signup down
// and shows how many of each nation are waiting.
//
//   screen.StartWindow(120);
//   screen.SetNationCounts(7, 5);
#pragma once
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "kit/engine.h"

class BDWScreen : public Component {
 public:
  Ref<Text> mainText;         // the countdown
  Ref<Text> katilButtonName;  // the button's label
  Ref<Text> rizadText, varevadText;
  Ref<Button> katilButton;
  Ref<Node> bdwsceenn;  // what is shown and hidden

  void StartWindow(int remainingTime);
  void SetJoined(bool joined);
  void SetNationCounts(int rizad, int varevad);
  void PressButton();
  void ForceClose();

  void Created();
  void Update();
  static void Fields(FieldList&);

 private:
  void PreparePanel();
  UiRect* FindPanel() const;
  void RefreshTexts();

  int remainTime = 0;
  int _rizadCount = 0, _varevadCount = 0;
  bool katildi = false;  // the player is in the queue
  bool isOpen = false;
  double _nextTick = 0;
};
