// QelGenieHud: the bar by which the player starts and stops the automatic hunt. It keeps the hunt's hours and options
// in step with the server, and opens the options window.
//
//   if (auto* genie = QelGenieHud::Instance(); genie && genie->TryDropItemAt(finger, itemId)) return;
#pragma once
#include "kit/singleton.h"
#include "net/records/genie_wire.h"
#include "net/records/in_flight.h"
#include "ui/core/uif/uif_builder.h"

class QelGameClient;
class QelGenieOptions;
class QelGeniePanel;

class QelGenieHud : public Component, public Singleton<QelGenieHud> {
 public:
  QelGenieHud();
  void Bind(const QelUifBuilder::BuildResult& build, int nation);
  void ApplyNation(int nation);

  // ---- Starting and stopping
  void SendStart();
  void SendStop();  // by its button, which rests while the controls are being arranged
  void Stop();
  void UiSpirit();
  void NotifyStopped(std::string_view reason);    // by the hunt itself, which has left for town
  static std::string_view WhyNotStart();          // for the player; empty when the hunt may start
  static bool TryUseGenieSpirit(QelGameClient*);  // true when the request has gone out
  double RemainSeconds() const { return _remainSec; }
  bool HasRemainingTime() const { return _remainSec > 1; }

  // ---- The options. They aren't saved before the server's are known, which they would overwrite, nor while an event
  // lends a class: what is set for that ends with it.
  const QelGenieOptions& Options() const { return *_opt; }
  bool OptionsReady() const { return _optionsLoaded && !_ownOptions; }
  void SaveOptionsIfNeeded();
  bool TryAssignSlot(int uiSlot, uint32_t id);
  void ClearSlot(int uiSlot) { TryAssignSlot(uiSlot, 0); }

  // ---- The options window. A drop is true when it hit a slot, even one that refuses it.
  void TogglePanel();
  bool TryDropSkillAt(Vec2 screen);
  bool TryDropItemAt(Vec2 screen, uint32_t itemId);
  void SetShiftedForInventory(bool open, float occupiedWidth);
  void SetShiftedForSkill(bool open, float occupiedWidth);

  void OnStatus(bool on, uint16_t hours);  // the server's word about the own hunt

  void Created();
  void Update();

 private:
  enum class Awaiting : uint8_t { Nothing, Spirit, Start };

  void ResolveGroups(int nation);
  void HideAuthoredOptions();
  void AttachDragHandle();
  void RefreshLabels();
  void TakeKnownHours();

  void Await(Awaiting answer);
  void RequestStart(QelGameClient& game);
  void CheckPendingStart();
  void BeginLocal();
  void EndLocal();
  void ApplyServerHours(uint16_t hours);

  void RequestOptions();
  void CheckPendingOptions();
  void FollowEvent();
  void ApplyInset();

  void OnTime(uint16_t hours);
  void OnOptions(const QelGenieWire& wire);
  void OnResourceNotice(int32_t noticeId, const std::string& text);

  const QelUifBuilder::BuildResult* _build = nullptr;  // the root's, on whose object this lives
  Ref<UiRect> _subRoot;
  Ref<Text> _progressText;
  Ref<QelUiProgress> _progress;
  std::optional<std::pair<int, bool>> _shown;  // the hours on the bar, and whether the hunt ran

  bool _active = false;
  double _remainSec = 0;
  Awaiting _awaiting = Awaiting::Nothing;
  static inline InFlight<> _spirit{10, ""};  // which may work without a word
  double _startDeadline = 0;

  std::shared_ptr<QelGenieOptions> _opt;
  std::optional<QelGenieWire> _ownOptions;  // kept while an event lends a class
  bool _optionsLoaded = false;
  std::optional<double> _optionsDeadline;  // of the oldest request for them

  Ref<QelGeniePanel> _sheet;
  float _shiftInvW = 0;
  float _shiftSkillW = 0;
  EndsWith _connection{GameScope::Connection, [this] {
                         _awaiting = Awaiting::Nothing;
                         EndLocal();
                         _optionsDeadline.reset();
                       }};
};
