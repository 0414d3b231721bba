// QelChatHud: the chat window. Lines come in from the server and the message bus, and what the player types goes out on
// a channel or to a whisper partner. It shows itself on the exported layout, else on the nation's group of the HUD,
// else on a plain window built in code.
//
//   QelChatHud::Accept(packet);
//   if (auto* chat = QelChatHud::Instance()) chat->SelectWhisperTarget("Tove");
#pragma once
#include "engine/scene/step.h"
#include "engine/ui/pointer.h"
#include "kit/singleton.h"
#include "net/records/game_scope.h"
#include "ui/core/uif/uif_builder.h"

class ChatLog;
class LastNotice;
class PrivateLines;
class SystemLog;
struct QelChatPacket;
class QelChatHud : public Component, public Singleton<QelChatHud> {
 public:
  QelChatHud();
  ~QelChatHud() override;

  // ---- Layouts (chat_hud.cpp)
  void Bind(const QelUifBuilder::BuildResult&, int nation);
  void Bind(Node& canvas);  // one without an index
  void ApplyNation(int nation);
  UiRect* Root() const { return _root.get(); }
  Node& Lines() const { return _chatPanel ? *_chatPanel : _root->node(); }
  Ref<Node> Logs() const { return _logsPanel; }
  void FocusInput();
  void OnEditClicked() { FocusInput(); }

  // The panels of the exported layout.
  void SetChatNewVisible(bool show);
  void SetLogsVisible(bool show);
  void SetChatNewTab(int tab, uint8_t sendType);
  void RefreshChatNewTabs();
  void RestoreChatNewPanels();
  void ToggleAutoScroll();

  // ---- Its place (chat_hud_place.cpp)
  void Shift(float distance);  // to the right of its home
  void Fold(bool folded);      // only its field is left
  void PrepareForLayoutEdit();
  void AdoptPlace(Vec2 anchored);
  void BringToFront();

  // ---- What comes in (chat_hud_intake.cpp)
  static void Accept(const QelChatPacket& line);             // kept until there is a window
  static void StripRightTopLines();                          // those that repeat a notice at the top right
  static void DeliverSlavePrivate(const std::string& text);  // a notice to the offline stall, as a private line
  void RebuildLogText(bool stickBottom);

  // ---- What goes out (chat_hud_send.cpp)
  void TrySendChat(std::string_view text);
  void SetChatMode(uint8_t type);
  void SelectWhisperTarget(std::string_view name, std::string_view firstMessage = "");
  void PromptWhisperName();
  void ApplyChatTargetResult(bool ok, const std::string& name);
  const std::string& WhisperTarget() const { return _whisperTarget; }
  PrivateLines& Whispers() const { return *_whispers; }
  static void EchoPrivateLocal(std::string_view peer, std::string_view message);

  void Created();
  void Update();
  void LateUpdate();
  void Disabled();

 private:
  struct ChannelButton {
    Ref<Button> button;
    uint8_t type = 0;
  };

  bool TryBindChatNew(Node& canvas);
  void BindChatNewLines(Node& panel);
  void BindChatNewButtons(Node& panel);
  void BindLogsPanel(Node& panel);
  void BindPmArea(Node& panel);
  bool TryBindUif(const QelUifBuilder::BuildResult&, int nation);
  void BindProcedural(Node& canvas);
  void RebindControls(Node& root);
  void UseInput(InputField&);
  void UseClassicLog(Node& root, Ref<Text>, float leftInset);
  void WireButton(Ref<Button>, std::function<void()> action);
  void WireListenToggle(Node& root, std::string_view id, bool& flag);
  void FinishBinding();
  Step FocusAfterEnter();

  void EnsureHome();

  void Subscribe();
  void HandleChat(QelChatPacket line);
  void HandlePrivate(QelChatPacket& line);
  void ForgetWhispers();

  void OnSubmit(const std::string& text);
  bool TryHandleWhisperCommand(const std::string& line);
  bool TryHandleAtWhisper(const std::string& line);
  void SendOn(uint8_t type, const std::string& line);
  void ClearInput();
  void RefreshChannelVisuals();

  Ref<UiRect> _root;
  Ref<InputField> _input;
  Ref<Node> _chatPanel, _showButton, _logsPanel;
  Ref<ChatLog> _log;
  Ref<SystemLog> _systemLog;
  Ref<LastNotice> _lastNotice;
  bool _bound = false, _chatNew = false;

  std::vector<ChannelButton> _channels;
  uint8_t _chatType = 1;
  std::string _whisperTarget;
  std::unique_ptr<PrivateLines> _whispers;
  double _ignoreSubmitUntil = 0;
  bool _focusPending = false;
  bool _wasTyping = false;  // in any field, when the last frame ended

  std::optional<Vec2> _rootHome;
  float _shift = 0;
  bool _folded = false;
  std::vector<Ref<Node>> _foldedAway;

  EndsWith _connection{GameScope::Connection, [this] { ForgetWhispers(); }};
};

// On the input field: a tap there brings the chat to the front and gives it the focus.
class QelChatInputClick : public PointerComponent {
 public:
  Ref<QelChatHud> Owner;
  void OnPointerClick(PointerEvent&) {
    if (Owner) Owner->FocusInput();
  }
};
