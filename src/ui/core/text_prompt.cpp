#include "ui/core/text_prompt.h"

#include "engine/base/text.h"
#include "engine/scene/node.h"
#include "engine/ui/canvas.h"

namespace {
constexpr Look kGround = look::Framed({0.08f, 0.09f, 0.12f, 0.96f}),
               kEdit = look::Framed({0.15f, 0.16f, 0.2f}, look::kField);
constexpr Look kAnswer = look::Framed({0.25f, 0.28f, 0.35f});
}  // namespace

QelTextPrompt::QelTextPrompt()
    : CodeWindow({.name = "TextPrompt",
                  .place = Centred(360, 140),
                  .layer = {5200},
                  .frame = kGround,
                  .behind = Behind::Dimmed,
                  .closesOnTapBeside = true}) {}

QelTextPrompt* QelTextPrompt::Ensure(Node* hint) {
  Node* root = hudCanvas.get();
  if (!root && hint) {
    auto canvas = hint->Above<Canvas>();
    root = canvas ? &canvas->node() : hint;
  }
  if (!root) return nullptr;
  if (auto there = root->Below<QelTextPrompt>()) return there.get();
  Node& host = Node::Create("TextPromptHost", root);
  host.Add<UiRect>().Stretch();
  return &host.Add<QelTextPrompt>();
}

void QelTextPrompt::Build(Panel window) {
  _title = window.AddLabel("Title", At(12, 10, 336, 28), "", look::kCaption);
  _input = window.AddInput("Edit", At(30, 46, 300, 32), "", kEdit);
  _input->limit = 20;
  window.AddButton("OK", At(55, 96, 110, 30), "OK", kAnswer, [this] { Ok(); });
  window.AddButton("Cancel", At(195, 96, 110, 30), "Cancel", kAnswer, [this] { Cancel(); });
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
  _input->CaretToEnd();
}

void QelTextPrompt::Closed() {
  _onOk = nullptr;
  _onCancel = nullptr;
}

void QelTextPrompt::Ok() {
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
