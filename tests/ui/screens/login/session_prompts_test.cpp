/*
 * Takes one prompt object through the password, clan, order and hair questions, and checks what it
 * says and whether it stays open. Answers go in through the first row and the OK button, and
 * refusals are read from the message bus. The questions follow one another on the same object, so
 * each starts from what the last one left.
 */
#include "ui/screens/login/session_prompts.h"

#include <doctest/doctest.h>

#include "model/chat/msg_bus.h"
#include "support/ui_screen.h"
#include "ui/core/kit/find_element.h"

TEST_CASE("the session's questions") {
  Screen screen;
  auto* prompts = QelSessionPrompts::Ensure();
  REQUIRE(prompts);
  std::string told;
  auto listener = QelMsgBus::OnMsgOutput.Listen([&](const QelMsgBus::Line& line) { told = line.Text; });
  const auto part = [&](const char* name) { return FindElement(screen.root, name, {.by = By::Name}); };
  const auto field = [&](int row) { return part(fmt::format("Row{}", row).c_str())->Below<InputField>(); };
  const auto confirm = [&](const char* text) {
    // Cleared first, so that an OK which says nothing gives an empty text and not the previous
    // message.
    told.clear();
    field(0)->Set(text);
    part("OK")->Get<Button>()->Click();
    return told;
  };

  prompts->OnSecondPassword(0);
  CHECK(field(0)->content == InputField::Content::MaskedDigits);
  for (const char* wrong : {"1234567", "123456789", "1234567x"}) CHECK(confirm(wrong) == "Password must be 8 digits.");
  screen.Save("prompt_password");
  for (const bool down : {true, false}) {
    PostInput({.kind = InputEvent::Kind::Key, .down = down, .key = Key::Escape});
    screen.Frame();
  }
  screen.Touch({nullptr});
  CHECK(prompts->IsOpen());
  // Result 2 empties the field and keeps the question open; result 1 closes it.
  prompts->OnSecondPassword(2);
  CHECK((told == "Second password is invalid." && prompts->IsOpen() && field(0)->Value().empty()));
  prompts->OnSecondPassword(1);
  CHECK((told == "Second password accepted." && !prompts->IsOpen()));

  prompts->OpenClan();
  // The first has four characters but only two without its spaces; the second has 21.
  for (const char* wrong : {" ab ", "abcdefghijklmnopqrstu"})
    CHECK(confirm(wrong) == "Clan name must be 3–20 characters.");

  const std::array<std::string, 4> names{"Brann", "Sela", "", "Odo"};
  prompts->OpenArrange(names);
  screen.Save("prompt_order");
  CHECK(part("Info")->Get<Text>()->Get() == "1 Brann\n2 Sela\n3 empty\n4 Odo");
  // Rows count from 0, so Row3 is the fourth and last place.
  CHECK((field(3)->Value() == "4" && part("Row3")->Active() && !part("Row4")->Active()));
  prompts->OnArrangeResult(4);
  CHECK((told == "At least two characters are required." && !prompts->IsOpen()));

  prompts->OpenHair("Sela", 1, 190, 60, 40, 2, false);
  screen.Save("prompt_hair");
  CHECK(QelSessionPrompts::Ensure() == prompts);

  // On another canvas it is made anew, and nothing of it is left when the first is shown again.
  screen.root.SetActive(false);
  // Ensure has to follow hudCanvas to the new canvas, and the prompt must go from the old one
  // although that is inactive.
  hudCanvas = Node::Create("Hud", &screen.scene).Add<Canvas>().node();
  QelSessionPrompts::Ensure()->OpenClan();
  CHECK((hudCanvas->Find("SessionPrompt") && !screen.root.Find("SessionPrompt")));
}
