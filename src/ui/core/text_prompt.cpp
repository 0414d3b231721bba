/*
 * Builds one prompt per root on demand, shows it with a pair of callbacks and hands the trimmed
 * text to the first on OK. The callbacks serve one showing: Closed drops both, so closing by any
 * way other than the two buttons calls neither.
 */
#include "ui/core/text_prompt.h"

#include "engine/base/text.h"
#include "engine/scene/node.h"
#include "engine/ui/canvas.h"
#include "ui/core/kit/window_frame.h"

QelTextPrompt::QelTextPrompt()
    : CodeWindow({.name = "TextPrompt",
                  .place = Centred(360, 140),
                  .layer = {kAboveWindows},
                  .behind = Behind::Dimmed,
                  .closesOnTapBeside = true}) {}

QelTextPrompt* QelTextPrompt::Ensure(Node* hint) {
  Node* root = hudCanvas.get();
  if (!root && hint) {
    auto canvas = hint->Above<Canvas>();
    root = canvas ? &canvas->node() : hint;
  }
  if (!root) return nullptr;
  // An existing prompt below the root is reused, so a second Show on it replaces the texts and
  // callbacks of the first.
  if (auto there = root->Below<QelTextPrompt>()) return there.get();
  Node& host = Node::Create("TextPromptHost", root);
  host.Add<UiRect>().Stretch();
  return &host.Add<QelTextPrompt>();
}

void QelTextPrompt::Build(Panel window) {
  _title = window.AddLabel("Title", At(12, 10, 336, 28), "", look::kCaption);
  _input = window.AddInput("Edit", At(30, 44, 300, 36));
  _input->limit = 20;
  window.AddButton("OK", At(55, 92, 120, 36), "OK", look::kMainButton, [this] { Ok(); });
  window.AddButton("Cancel", At(185, 92, 120, 36), "Cancel", [this] { Cancel(); });
}

void QelTextPrompt::Show(std::string_view title, std::string_view placeholder,
                         std::function<void(const std::string&)> onOk, std::function<void()> onCancel) {
  Open();
  _onOk = std::move(onOk);
  _onCancel = std::move(onCancel);
  _title->Set(title);
  _input->Set("");
  _input->placeholder->Set(placeholder);
  _input->Focus();
}

void QelTextPrompt::Prefill(std::string_view text) {
  if (!_input) return;
  _input->Set(text);
  _input->Focus();
}

void QelTextPrompt::Closed() {
  _onOk = nullptr;
  _onCancel = nullptr;
}

void QelTextPrompt::Ok() {
  // Taken out before Close, as Closed clears the members. The call comes last, so that it may show
  // this prompt again without its new callbacks being wiped.
  auto call = std::move(_onOk);
  std::string text = Trim(_input->Value());
  Close();
  if (call) call(text);
}

void QelTextPrompt::Cancel() {
  auto call = std::move(_onCancel);
  Close();
  if (call) call();
}
