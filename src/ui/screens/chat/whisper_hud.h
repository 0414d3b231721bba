// QelWhisperHud: private conversations in windows of the HUD's own layouts, for a chat without an area of private
// messages. Whoever wants to whisper goes through the chat:
//
//   QelChatHud::Instance()->SelectWhisperTarget("Tove", "Hello");
#pragma once
#include "kit/singleton.h"
#include "net/records/game_scope.h"
#include "ui/core/uif/uif_builder.h"

class WhisperSession;

class QelWhisperHud : public Component, public Singleton<QelWhisperHud> {
 public:
  void Bind(const QelUifBuilder::BuildResult&, Node& canvas);
  void HideAll();  // and forgets them

  // The window opens, always expanded, when the server has confirmed the partner.
  void OpenOrFocus(std::string_view name, bool expand, std::string_view firstMessage);
  void OnChatTargetResult(bool ok, std::string_view name);
  void HandlePrivateChat(std::string_view sender, std::string_view message, bool fromSelf);

  void Update();
  void Destroyed() { HideAll(); }

 private:
  void EnsureTemplates(const QelUifBuilder::BuildResult&);
  WhisperSession* EnsureSession(const std::string& name);
  void CloseSession(WhisperSession&);
  void Relayout();

  Ref<Node> _canvas;
  Ref<UiRect> _openTemplate, _closeTemplate;
  std::vector<Ref<WhisperSession>> _sessions;  // the oldest first
  FoldSet _opening;                            // partners whose confirmation opens their window
  EndsWith _connection{GameScope::Connection, [this] { _opening.clear(); }};
};
