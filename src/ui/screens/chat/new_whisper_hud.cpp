/*
 * Mounts the name prompt on first use and keeps it, so that later calls just switch it on and off.
 * TryShow fills and focuses the field; Submit hides the prompt and hands the name to the chat
 * window, which picks the whisper partner.
 */
#include "ui/screens/chat/new_whisper_hud.h"

#include "engine/ui/input_field.h"
#include "ui/mobile/export_popup.h"
#include "ui/screens/chat/chat_hud.h"

namespace {

Ref<Node> root;
Ref<InputField> input;

bool EnsureMounted() {
  if (root) return true;
  root = QelQelmUiUtil::Mount("UI/QelmExport/newWhisper/newWhisper", "newWhisper", 1);
  if (!root) return false;
  root->rect->Stretch();
  if (auto menu = root->Find("menu")) QelQelmUiUtil::FitToCanvas(*menu, 687, 329, 0.5f);
  auto to = root->Find("to");
  input = to ? to->Below<InputField>() : nullptr;
  // A layout without a field below "to" may have it elsewhere. With none at all the prompt still
  // shows, and Submit passes an empty name.
  if (!input) input = root->Below<InputField>();
  QelQelmUiUtil::WireButton(*root, "start", QelNewWhisperHud::Submit);
  QelQelmUiUtil::WireButton(*root, "cancel", QelNewWhisperHud::Hide);
  return true;
}

}  // namespace

bool QelNewWhisperHud::TryShow(std::string_view prefill) {
  if (!EnsureMounted()) return false;
  root->SetActive(true);
  root->SetIndex(-1);
  if (input) {
    input->Set(prefill);
    input->Focus();
  }
  return true;
}

void QelNewWhisperHud::Submit() {
  const std::string name = input ? input->Value() : "";
  Hide();
  if (auto* chat = QelChatHud::Instance()) chat->SelectWhisperTarget(name);
}

void QelNewWhisperHud::Hide() {
  if (root) root->SetActive(false);
}
