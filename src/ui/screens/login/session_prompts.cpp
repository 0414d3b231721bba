/*
 * Runs one small window of up to six text rows that serves five questions: second password, tag,
 * clan name, hair and slot order. Show sets the mode and empties the rows, the Open methods then
 * fill in known values, and Confirm sends by mode. Password and slot order stay open until an
 * answer comes, with _answer holding back a second send, while the other three close on sending.
 */
#include "ui/screens/login/session_prompts.h"

#include "engine/base/text.h"
#include "kit/code_text.h"
#include "model/chat/msg_bus.h"
#include "model/texts/ui_text.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/core/login_groups.h"
#include "ui/core/notify.h"
#include "world/world_bootstrap.h"

namespace {

constexpr float kInfoTop = 50, kRowPitch = 42, kBelowRows = 66;

// On the canvas that the player looks at.
Node* Host() {
  // An absent or inactive game canvas gives way to the HUD canvas, which may itself be null.
  auto canvas = QelUiPanels::FindGameCanvas();
  return canvas && canvas->Active() ? canvas.get() : hudCanvas.get();
}

// Among the characters no window shows the game's lines.
void Tell(std::string_view text) {
  QelMsgBus::System(text);
  if (!hudCanvas || !hudCanvas->Active()) QelNotify::Info(text);
}

}  // namespace

QelSessionPrompts::QelSessionPrompts()
    : CodeWindow({.name = "SessionPrompt", .place = Centred(420, 460), .layer = {5200}, .behind = Behind::Dimmed}) {}

QelSessionPrompts* QelSessionPrompts::Ensure() {
  Node* host = Host();
  if (!host) return nullptr;
  const auto there = First<QelSessionPrompts>();
  // An inactive prompt is destroyed and a new one stands on the present host, so a pointer kept
  // from an earlier Ensure may be gone.
  if (there && there->node().Active()) return there.get();
  if (there) Destroy(*there);
  return &host->Add<QelSessionPrompts>();
}

void QelSessionPrompts::Build(Panel window) {
  _window = *window.node().rect;
  _title = window.AddLabel("Title", At(20, 14, 380, 32), "", look::kCaption);
  _info =
      window.AddParagraph("Info", At(20, kInfoTop, 380, 96), "", {.color = kClear, .size = 16, .align = Align::Upper});
  Panel rows = window.AddGroup("Rows", At(0, 0, 420, 0));
  _rows = *rows.node().rect;
  for (size_t i = 0; i < kRows; ++i) {
    Panel row = rows.AddGroup(fmt::format("Row{}", i), At(30, kRowPitch * float(i), 360, 36));
    _labels[i] = row.AddLabel("Label", At(0, 0, 100, 36));
    _fields[i] = row.AddInput("Field", At(100, 0, 260, 36));
  }
  window.AddButton("OK", Pinned({0.5f, 0}, {-74, 16}, 136, 40), "OK", look::kMainButton, [this] { Confirm(); });
  window.AddButton("Cancel", Pinned({0.5f, 0}, {74, 16}, 136, 40), "Cancel", [this] { Cancel(); });
}

void QelSessionPrompts::Show(Mode mode, std::string_view title, std::string_view info,
                             std::initializer_list<std::string_view> labels) {
  Open();
  // Gives up the wait of the question before, so that its late answer does not close this one in
  // OnArrangeResult.
  _answer.Drop();
  _mode = mode;
  _title->Set(title);
  _info->rich = false;
  _info->Set(info);
  for (size_t i = 0; i < kRows; ++i) {
    const bool used = i < labels.size();
    _labels[i]->Set(used ? labels.begin()[i] : "");
    _labels[i]->node().Parent()->SetActive(used);
    // The same fields serve each mode, so the content kind is set again every time; otherwise a
    // tag asked after a password would be masked digits.
    _fields[i]->content = mode == Mode::Password ? InputField::Content::MaskedDigits : InputField::Content::Any;
    _fields[i]->Set("");
  }
  // With info text 20 high, top is 50 + 20 + 14 = 84, and five rows make the window 84 + 5 × 42 +
  // 66 = 360 high.
  const float top = kInfoTop + _info->Preferred(380).y + 14;
  _rows->SetPos({0, -top});
  _window->SetSize({420, top + kRowPitch * float(labels.size()) + kBelowRows});
}

// Call it after Show, which empties the fields. firstRow plus the count of numbers must not exceed
// kRows.
void QelSessionPrompts::Fill(std::initializer_list<int> numbers, size_t firstRow) {
  for (const int number : numbers) _fields[firstRow++]->Set(std::to_string(number));
}

void QelSessionPrompts::Cancel() {
  // Only the password question tells the client that it was left; the others just close.
  if (auto* game = _mode == Mode::Password ? GameClient(Gate::Connected) : nullptr) game->ClearAfterSecondPassword();
  Hide();
}

// ---- What is asked

void QelSessionPrompts::OpenPassword() {
  Show(Mode::Password, "Second password", "Enter 8 digits.", {"Password"});
  _fields[0]->Focus();
}

void QelSessionPrompts::OpenTag() {
  const auto& player = QelPlayerState::Current();
  const uint32_t color = player.TagColorArgb;
  Show(Mode::Tag, "Tag", "Text and color R G B A.", {"Tag", "R", "G", "B", "A"});
  _fields[0]->Set(player.Tag);
  // The color is packed as ARGB but shown as R G B A: 0xFF336699 fills in 51, 102, 153, 255. Row 0
  // holds the tag, so the numbers start at row 1.
  Fill({uint8_t(color >> 16), uint8_t(color >> 8), uint8_t(color), uint8_t(color >> 24)}, 1);
}

void QelSessionPrompts::OpenClan() { Show(Mode::Clan, "Clan name", "3–20 characters.", {"Clan name"}); }

void QelSessionPrompts::OpenPlayersHair() {
  const QelPlayerState& player = QelPlayerState::Current();
  OpenHair(player.Name, player.Face, player.HairR, player.HairG, player.HairB, player.Hair, true);
}

void QelSessionPrompts::OpenHair(std::string name, uint8_t face, uint8_t r, uint8_t g, uint8_t b, uint8_t hair,
                                 bool inGame) {
  _hairName = std::move(name);
  _hairInGame = inGame;
  _looks = {face, r, g, b, hair};
  Show(Mode::Hair, "Hair", _hairName.empty() ? "Face, color and hair style." : _hairName,
       {"Face", "R", "G", "B", "Hair"});
  Fill({face, r, g, b, hair});
}

void QelSessionPrompts::RequestArrange() {
  auto* game = GameClient(Gate::Gameplay);
  // _names is static because the request can go out before a window exists. A second request is
  // held back until OpenArrange takes the reply.
  if (!game || _names.Busy()) return;
  _names.Begin();
  game->SendArrangeDialog();
}

void QelSessionPrompts::OpenArrange(std::span<const std::string> names) {
  _names.Take();
  std::string slots;
  for (size_t i = 0; i < 4; ++i)
    slots += fmt::format("{}{} {}", i ? "\n" : "", i + 1, i < names.size() && !names[i].empty() ? names[i] : "empty");
  Show(Mode::Arrange, "Slot order", slots, {"Slot 1", "Slot 2", "Slot 3", "Slot 4"});
  Fill({1, 2, 3, 4});
}

// ---- What is sent

std::string QelSessionPrompts::Field(size_t row) const { return _fields[row]->Value(); }

// Text that is no number counts as 0. Clamping comes before the cast in Byte, so 300 becomes 255
// and not 44.
int QelSessionPrompts::Number(size_t row, int least, int most) const {
  return std::clamp(Parse<int>(Field(row)).value_or(0), least, most);
}

void QelSessionPrompts::Confirm() {
  if (_mode == Mode::Password) return ConfirmPassword();
  if (_mode == Mode::Tag) return ConfirmTag();
  if (_mode == Mode::Clan) return ConfirmClan();
  _mode == Mode::Hair ? ConfirmHair() : ConfirmArrange();
}

void QelSessionPrompts::ConfirmPassword() {
  const std::string password = Field(0);
  if (password.size() != 8 || password.find_first_not_of("0123456789") != password.npos)
    return Tell("Password must be 8 digits.");
  auto* game = GameClient(Gate::Connected);
  if (!game || _answer.Busy()) return;
  _answer.Begin();
  game->SendSecondPassword(password);
}

void QelSessionPrompts::ConfirmTag() {
  auto* game = GameClient(Gate::Gameplay);
  if (!game) return;
  game->SendTagChange(Field(0), Byte(1), Byte(2), Byte(3), Byte(4));
  Hide();
}

void QelSessionPrompts::ConfirmClan() {
  // Trimmed before counting, so spaces at the ends cannot help a short name to three.
  const std::string name = Trim(Field(0));
  if (Units(name) < 3 || Units(name) > 20) return Tell("Clan name must be 3–20 characters.");
  auto* game = GameClient(Gate::Gameplay);
  if (!game) return;
  game->SendClanNameChange(name);
  Hide();
}

void QelSessionPrompts::ConfirmHair() {
  if (QelNetSession::Ensure().IsSigningIn()) return Tell(QelText::ConnectionPleaseWait());
  auto* game = GameClient(Gate::Connected);
  Hide();
  if (!game) return Tell(QelText::ConnectionClosed());  // the hall may stand without a line
  // Kept because the reply brings only a result code; TakeLooks copies these into the player's
  // state after a success.
  _looks = {Byte(0), Byte(1), Byte(2), Byte(3), Byte(4)};
  game->SendChangeHair(_hairName, _looks.face, _looks.r, _looks.g, _looks.b, _looks.hair);
}

void QelSessionPrompts::ConfirmArrange() {
  auto* game = GameClient(Gate::Gameplay);
  if (!game || _answer.Busy()) return;
  _answer.Begin();
  game->SendArrangeChange({Slot(0), Slot(1), Slot(2), Slot(3)});
}

// ---- What comes of it

void QelSessionPrompts::OnSecondPassword(uint8_t result) {
  // 0 and 2 ask again with an empty field, 1 goes on, and 3 clears the step since no password is
  // set. Another code only closes the window.
  _answer.Take();
  if (result == 2) Tell("Second password is invalid.");
  if (result == 0 || result == 2) return OpenPassword();
  // Hide and not Cancel: in password mode Cancel would call ClearAfterSecondPassword, even after
  // an accepted password.
  Hide();
  auto* game = GameClient(Gate::Connected);
  if (result == 1) {
    Tell("Second password accepted.");
    if (game) game->ContinueAfterSecondPassword();
  } else if (result == 3) {
    Tell("No second password is set.");
    if (game) game->ClearAfterSecondPassword();
  }
}

void QelSessionPrompts::OnHairResult(uint8_t result) {
  if (result != 0) return Tell("Hair change failed.");
  _hairInGame ? TakeLooks() : QelNetSession::Ensure().RequestCharacters();
  Tell("Hair and face updated.");
  Hide();
}

void QelSessionPrompts::TakeLooks() {
  auto& player = QelPlayerState::Current();
  player.Face = _looks.face;
  player.Hair = _looks.hair;
  player.HairR = _looks.r;
  player.HairG = _looks.g;
  player.HairB = _looks.b;
  // Comes after the five fields, so that whoever it notifies sees the whole new look.
  player.Changed();
  if (auto* world = QelWorldBootstrap::Instance()) world->RefreshLocalAppearance();
}

void QelSessionPrompts::OnArrangeResult(uint8_t result) {
  static constexpr CodeText kTexts[] = {
      {1, "Character slots reordered."}, {3, "Arrange line is missing."}, {4, "At least two characters are required."}};
  // Closes only if the wait was not dropped, since by then the window may show another question.
  // The text is told either way, and a code outside the table, such as 2, gives the general
  // failure.
  if (_answer.TakeUnlessDropped()) Hide();
  Tell(TextFor(kTexts, result, "Slot order failed."));
}
