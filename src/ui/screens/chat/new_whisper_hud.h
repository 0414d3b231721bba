// QelNewWhisperHud: asks for the name of a whisper partner.
//
//   if (!QelNewWhisperHud::TryShow(owner)) AskInAPlainPrompt();
#pragma once

namespace QelNewWhisperHud {

bool TryShow(std::string_view prefill = "");  // false without its layout
void Submit();
void Hide();

}  // namespace QelNewWhisperHud
