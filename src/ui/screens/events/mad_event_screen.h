// QelMadEventScreen: the choice of a borrowed character in the class-pick event. It opens when the server offers its
// list, unless the player has died and has asked to get the last choice again.
//
//   QelMadEventScreen::Ensure(&root);      // it listens from now on
#pragma once
#include "kit/singleton.h"
#include "net/records/in_flight.h"
#include "net/records/ingress_state.h"
#include "ui/core/kit/code_window.h"

class QelInventoryPortrait;

class QelMadEventScreen : public CodeWindow, public Singleton<QelMadEventScreen> {
 public:
  using Base = CodeWindow;
  QelMadEventScreen();

  bool IsVisible() const { return IsOpen(); }
  void Show() { Open(); }
  void Hide() { Close(); }
  void CatchUp();  // with a list that came while the game was being entered

  void SelectFamily(int index);
  void SelectJob(int index);
  void Confirm();
  void ToggleAuto();

  void Created();
  void Destroyed();

 private:
  void OnList();
  void OnResult(uint8_t result);
  void OnCleared();
  bool Send(uint32_t id);

  void Build(Panel window) override;
  void BuildFooter(const Panel& window);
  void Opened() override;
  void Closed() override;
  void RefreshPreview();
  const QelMadClassChoice* Chosen() const;

  Panel _jobContent;
  Ref<TexImage> _preview;
  Ref<Toggle> _check;
  std::vector<Ref<Image>> _classImages, _jobImages;
  std::vector<QelMadClassChoice> _jobs;  // of the family that is shown
  Ref<QelInventoryPortrait> _portrait;
  int _job = 0;
  bool _auto = false;
  bool _unanswered = false;  // the last list
  InFlight<> _choice;
  EndsWith _connection{GameScope::Connection, [this] { _unanswered = false; }};
};
