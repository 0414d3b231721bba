/*
 * Makes the labels, lines, buttons, fields, pagers and dialogs that the book's pages share, and
 * puts a check of the name before a few social actions. The builders add nodes to the given panel
 * and hand back what the caller will change later; no state is kept here. A dialog is built once,
 * hidden, and then switched with ShowDialog and HideDialog.
 */
#include "ui/screens/status/book/book_widgets.h"

#include "engine/base/text.h"
#include "model/chat/msg_bus.h"
#include "model/texts/ui_text.h"
#include "net/game_client/game_client.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/question.h"
#include "ui/screens/social/party_actions.h"
#include "ui/screens/social/social_actions.h"

namespace {

constexpr Look kPrevious{.sprite = "left36_normal", .pressed = "left36_down"};
constexpr Look kNext{.sprite = "right36_normal", .pressed = "right36_down"};
constexpr float kLineSize = 13;

// Reads "0" until the page sets it. The caption replaces the node name "Label" that Book::Label
// gives.
Text& Value(const Panel& panel, std::string_view caption, const Place& place) {
  Text& value = Book::Label(panel, "0", place, kLineSize, Book::ValueColor, Align::Right);
  value.node().SetName(caption);
  return value;
}

}  // namespace

Text& Book::Label(const Panel& panel, std::string_view text, const Place& place, float size, Color color, Align align) {
  return panel.AddLabel("Label", place, text, {.text = color, .size = size, .style = FontStyle::Bold, .align = align});
}

// The box takes no hits, so a line drawn across a control does not block taps on it.
void Book::GoldLine(const Panel& panel, const Place& place, Color color) {
  panel.AddBox("GoldLine", place, {.color = color}).node().Get<Image>()->hit = false;
}

void Book::Rule(const Panel& panel, float y) { GoldLine(panel, At(12, y, 448, 1), RuleColor); }

// Values end at 128 + 96 = 224 and 348 + 108 = 456. They are aligned to the right, so the digits
// of several lines meet at those edges.
std::pair<Ref<Text>, Ref<Text>> Book::Pair(const Panel& panel, std::string_view left, std::string_view right, float y) {
  Label(panel, left, At(14, y, 128, 22), kLineSize, LabelColor);
  Label(panel, right, At(236, y, 128, 22), kLineSize, LabelColor);
  return {Value(panel, left, At(128, y, 96, 22)), Value(panel, right, At(348, y, 108, 22))};
}

Text& Book::Full(const Panel& panel, std::string_view caption, float y) {
  Label(panel, caption, At(14, y, 150, 22), kLineSize, LabelColor);
  return Value(panel, caption, At(168, y, 286, 22));
}

// The letters follow the height: a button 26 high gets size 13, one 24 high gets 12.
Button& Book::TextButton(const Panel& panel, std::string_view caption, const Place& place, Action action) {
  const Look words{.text = look::kGold, .size = place.size.y > 24 ? 13.f : 12.f, .style = FontStyle::Bold};
  return panel.AddButton(caption, place, caption, look::Framed(ButtonColor, words), std::move(action));
}

void Book::Highlight(Button& button, bool on) { button.node().Get<Image>()->color = on ? ButtonOn : ButtonColor; }

InputField& Book::Field(const Panel& panel, const Place& place) {
  const Look look{.sprite = look::kField.sprite,
                  .text = ValueColor,
                  .size = kLineSize,
                  .style = FontStyle::Bold,
                  .align = Align::Left};
  InputField& field = panel.AddInput("Field", place, "", look);
  field.limit = 20;
  return field;
}

// Reports steps of -1 and +1 and leaves the rest to the caller, who keeps the page and writes its
// number into the returned text. The arrows hold separate copies of turn. The number is centred on
// 214 + 22 = 236, half of Width.
Text& Book::Pager(const Panel& panel, float y, std::function<void(int)> turn) {
  panel.AddButton("Previous", At(182, y - 1, 28, 28), "", kPrevious, [=] { turn(-1); });
  panel.AddButton("Next", At(262, y - 1, 28, 28), "", kNext, [=] { turn(+1); });
  Text& number = Label(panel, "1", At(214, y, 44, 26), 14, ValueColor, Align::Center);
  number.node().SetName("PageNumber");
  return number;
}

Panel Book::Dialog(const Panel& book, std::string_view name, float width, float height) {
  const Panel dialog = book.AddBox(name, Centred(width, height), look::kFrame);
  dialog.node().SetActive(false);
  // The closing callback holds its own copy of the panel, so it still works when the local one is
  // gone.
  MarkQuestion(dialog.node(), [dialog] { HideDialog(dialog); });
  return dialog;
}

void Book::ShowDialog(const Panel& dialog) {
  dialog.node().SetActive(true);
  dialog.node().SetIndex(-1);
}

// A dialog that was not built yet is an empty Panel and is passed over, so hiding it early does no
// harm.
void Book::HideDialog(const Panel& dialog) {
  if (dialog) dialog.node().SetActive(false);
}

void Book::Whisper(const std::string& selectedName) {
  if (selectedName.empty()) return QelMsgBus::System("Select a name first.");
  Social::Whisper(selectedName);
}

void Book::Party(const std::string& selectedName) {
  if (selectedName.empty()) return QelMsgBus::System("Select a name first.");
  QelPartyActions::InviteTargetOrSelected(selectedName);
}

// The name is trimmed once and copied into the callback, so the clan that is founded is the one
// named in the question, even if the field is edited meanwhile: " Wolves " is asked about and
// founded as "Wolves".
void Book::CreateClan(const std::string& typedName) {
  if (Blank(typedName)) return QelMsgBus::System("Enter a clan name.");
  const std::string name = Trim(typedName);
  QelQuestion::Ask(fmt::format("Found the clan {} for {} coins?", name, Grouped(QelText::ClanCost)),
                   [name] { Social::FoundClan(name); });
}
