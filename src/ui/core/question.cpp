/*
 * Shows a question with two buttons and keeps the function for a yes until it is answered or the
 * window closes.
 */
#include "ui/core/question.h"

#include "ui/core/kit/window_frame.h"

QelQuestion::QelQuestion()
    : CodeWindow({.name = "Question", .place = Centred(400, 170), .layer = {kAboveWindows}, .behind = Behind::Dimmed}) {
}

void QelQuestion::Ask(std::string_view question, std::function<void()> yes) {
  QelQuestion& box = Ensure();
  if (!box.Open()) return;
  box._yes.Wait(std::move(yes));
  box._question->Set(question);
}

void QelQuestion::Build(Panel window) {
  SetScale(1.3f);
  _question = window.AddParagraph("Text", At(24, 20, 352, 80), "", {.color = kClear, .size = 17});
  window.AddButton("Yes", At(50, 112, 140, 40), "Yes", look::kMainButton, [this] {
    // Taken out before Close, because Closed forgets _yes. The answer runs last, when the window
    // is already shut.
    Pending<> yes = std::exchange(_yes, {});
    Close();
    yes.Answer();
  });
  window.AddButton("No", At(210, 112, 140, 40), "No", [this] { Close(); });
}
