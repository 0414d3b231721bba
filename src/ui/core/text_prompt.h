// QelTextPrompt: asks the player for one line of text, in the middle of the screen.
//
//   if (auto* prompt = QelTextPrompt::Ensure(&node())) prompt->Show("Whisper", "Name", [this](const std::string& name)
//       { Whisper(name); });
#pragma once
#include "net/records/game_scope.h"
#include "ui/core/kit/code_window.h"

class QelTextPrompt : public CodeWindow {
 public:
  using Base = CodeWindow;
  QelTextPrompt();

  // On the HUD canvas; without one, on the canvas around `hint`. None without either.
  static QelTextPrompt* Ensure(Node* hint);

  // `onOk` gets the text without blanks at its ends, which may be empty. A tap beside the prompt calls nobody.
  void Show(std::string_view title, std::string_view placeholder, std::function<void(const std::string&)> onOk,
            std::function<void()> onCancel = nullptr);
  void Prefill(std::string_view text);  // after Show
  void Hide() { Close(); }

 private:
  void Build(Panel window) override;
  void Closed() override;
  void Ok();
  void Cancel();

  Ref<Text> _title;
  Ref<InputField> _input;
  std::function<void(const std::string&)> _onOk;
  std::function<void()> _onCancel;
  EndsWith _connection{GameScope::Connection, [this] { Close(); }};
};
