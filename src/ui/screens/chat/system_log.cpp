/*
 * Keeps the newest 60 system messages and writes them into one text. Append only stores a line and
 * marks the log dirty; LateUpdate then joins the lines once for the frame, however many came, and
 * rebuilds the parent's layout. Bind has to come first, since Append ignores lines until there is
 * a text.
 */
#include "ui/screens/chat/system_log.h"

#include "boot/ui_fonts.h"
#include "engine/scene/node.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "ui/screens/chat/chat_text.h"

void SystemLog::Bind(Text& text) {
  _text = text;
  text.rich = true;
  text.font = QelUiFonts::Bold();
  text.style = FontStyle::Bold;
  text.lineSpacing = 1.02f;
  text.color = kWhite;
  while (auto rim = text.node().Get<Outline>()) Destroy(*rim);
  Clear();
}

void SystemLog::Append(const QelMsgBus::Line& line) {
  if (!_text || line.Text.empty()) return;
  _lines.push_back(QelChatText::RichLine(line));
  if (_lines.size() > MsgOutputMaxLines) _lines.pop_front();
  _dirty = true;
}

void SystemLog::Clear() {
  _lines.clear();
  if (_text) _text->Set("");
}

bool SystemLog::IsSeen() const {
  const auto group = _text ? _text->node().Above<CanvasGroup>() : nullptr;
  // A group at alpha 0.9 already counts as hiding the log; without a group only the node's own
  // activity decides.
  return _text && _text->node().Active() && (!group || group->alpha == 1);
}

void SystemLog::LateUpdate() {
  if (!_text || !std::exchange(_dirty, false)) return;
  _text->wrap = _text->cut = true;
  _text->Set(QelChatText::JoinLogsWithinBudget(_lines));
  if (const Node* parent = _text->node().Parent(); parent && parent->rect) ui::Rebuild(*parent->rect);
}
