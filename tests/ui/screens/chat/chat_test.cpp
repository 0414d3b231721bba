/*
 * Checks the chat from its text rules up to the window that shows it. The first cases pass strings
 * through QelChatText; then PrivateLines and SystemLog are driven by hand, and finally QelChatHud
 * receives packets, keeps the lines and draws them into whichever window it is bound to. Player,
 * message bus and chat are shared between cases, so they are restored or reset where a case
 * depends on them. Colours are stripped before most comparisons, which leaves the plain wording.
 */
#include <doctest/doctest.h>

#include "model/chat/msg_bus.h"
#include "model/units/player_state.h"
#include "net/records/chat_packet.h"
#include "support/ui_screen.h"
#include "ui/core/uif/ui_element.h"
#include "ui/screens/chat/chat_hud.h"
#include "ui/screens/chat/chat_size_adjuster.h"
#include "ui/screens/chat/chat_text.h"
#include "ui/screens/chat/private_lines.h"
#include "ui/screens/chat/system_log.h"

using namespace QelChatText;

namespace {

Node& Tagged(Node& parent, std::string_view id) {
  Node& element = Node::Create(id, &parent);
  element.Add<UiRect>().SetSize({300, 200});
  element.Add<QelUiElement>().Set(id, "");
  return element;
}

// Feeds a packet straight to the chat, as if it had just arrived from Tove.
void Hear(uint8_t type, const std::string& message) {
  QelChatHud::Accept({.Type = type, .Sender = "Tove", .Message = message});
}

}  // namespace

TEST_CASE("a death is told by who or what caused it") {
  QelChatPacket death{.Nation = 1, .SenderId = 4, .Sender = " <Vey> ", .TargetName = "Tove", .TargetNation = 2};
  death.Assist = "[Osk]";
  death.DeathX = 12;
  death.DeathY = 34;
  // Blanks and brackets round a name are trimmed away, for the helper as well.
  CHECK(StripRich(FormatDeathNotice(death)) == "Vey defeated Tove (12, 34) Osk");
  CHECK(FormatDeathNotice(death).starts_with("<color=#FF5A3C>Vey</color>"));
  death.Sender = "Guard <b>Tower";
  // Brackets inside the name are replaced, so the name can't act as a rich text tag. This wording
  // leaves out the place and the helper.
  CHECK(StripRich(FormatDeathNotice(death)) == "Tove has been defeated by ‹Guard [b]Tower›");
  CHECK(FormatDeathNotice({}) == "");
}

TEST_CASE("chat lines are reworded and cut") {
  auto& me = QelPlayerState::Current();
  // Saves the player's id and name and sets the test's own in one step; the tie below puts them
  // back.
  const auto before = std::pair(std::exchange(me.SocketId, 7), std::exchange(me.Name, "Brann"));
  CHECK(ResolveKillIds("! ###7  killed by Orc in 0### !") == "! ### Brann killed by Orc in 0! ### !");
  // The last "in" before the closing marks introduces the number, so "Orc in 1" is the killer's
  // whole name. Both notices in the line are resolved.
  CHECK(ResolveKillIds("####7 killed by Orc in 1 in 0 ! ### ###7 killed by A in 0###") ==
        "#### Brann killed by Orc in 1 in 0! ### ### Brann killed by A in 0! ###");
  std::tie(me.SocketId, me.Name) = before;

  const std::string scrambled = ScrambleCrossNation("aa aa");
  CHECK(Units(scrambled) == 5);
  CHECK(Split(scrambled, " ").size() == 2);
  // The two words were equal, so the replacement depends on the place in the line, while the blank
  // and the length are kept.
  CHECK(Split(scrambled, " ")[0] != Split(scrambled, " ")[1]);
  CHECK(SlaveMerchantBody("slave merchant: Sold out ") == "Sold out");
  // The sender ends at the first " : ", so further ones belong to the message.
  CHECK(SenderOf("<color=#FFFFFF>Orc : a : b</color>") == "Orc");
  CHECK(SenderOf("No sender") == "");

  const std::string half(4000, 'h');
  // The newest lines are kept, up to 8000 characters. A second half would exceed that, and
  // collecting stops there: "old" is left out although it would fit.
  CHECK(JoinLogsWithinBudget({"old", half, half, "new"}) == half + "\nnew");
  // A single line that is too long loses its beginning, not its end.
  CHECK(JoinLogsWithinBudget({"old", "cut" + half + half}) == half + half);
}

TEST_CASE("no player's line holds the others up") {
  std::string heads, ends;
  for (int i = 0; i < 3000; ++i) {
    heads += "### 7 killed by Orc ";
    ends += " in 7";
  }
  const std::string blanks(60000, ' '), start = "### 7 killed by";
  const auto begin = std::chrono::steady_clock::now();
  // None of these is a complete notice, so each has to come back unchanged. They repeat a
  // beginning or an end thousands of times, or leave long gaps, on which a search that starts over
  // at every position would take quadratic time.
  for (const std::string& line : {start + blanks, start + " a" + blanks + "in" + blanks, heads, start + " a" + ends})
    CHECK(ResolveKillIds(line) == line);
  CHECK(std::chrono::steady_clock::now() - begin < std::chrono::milliseconds(200));
}

TEST_CASE("private lines wait for their own partner") {
  std::string told;
  PrivateLines lines({.ask = [&](const std::string& partner) { told += "?" + partner + " "; },
                      .send = [&](const PrivateLines::Line& line) { told += line.text + " "; }});
  lines.Send({"Tove", "t1"});
  lines.Send({"Nobody", "n1"});
  lines.Send({"Rusk", "r1"});
  lines.Send({"tove", "t2"});
  // The answer releases both waiting lines for Tove, as names are compared without regard to case,
  // and then the next partner is asked for.
  lines.Answer(true, "Tove");
  lines.Send({"Tove", "t3"});  // the server is about to turn to another partner
  // Nobody is being asked for now, so an answer that names Tove must not release t3.
  lines.Answer(true, "Tove");  // the same answer once more
  CHECK(std::exchange(told, "") == "?Tove t1 t2 ?Nobody ");
  // A refusal drops the lines for the partner in question and moves on to the next.
  lines.Answer(false, "");
  lines.Answer(true, "Rusk");
  lines.Answer(true, "Tove");
  // Tove is the current partner, so the line goes out without asking.
  lines.Send({"Tove", "t4"});
  CHECK(std::exchange(told, "") == "?Rusk r1 ?Tove t3 t4 ");
  lines.Clear();
  // Clearing forgets the current partner too, so even Tove is asked for again.
  lines.Send({"Tove", "t5"});
  CHECK(told == "?Tove ");
}

TEST_CASE("a line that the system log gains leaves those before it in sight") {
  Screen screen;
  auto& view = screen.Add<ScrollView>({0, 0}, {300, 200});
  // Held by its lower end, as the layout has it.
  Node& lines = Node::Create("Lines", &view.node());
  lines.Need<UiRect>().SetAnchors({0, 1}, {1, 1}).SetPivot({0, 0}).SetPos({0, 0}).SetSize({0, 0});
  auto& stack = lines.Add<Stack>();
  stack.controlWidth = stack.expandWidth = stack.controlHeight = true;
  lines.Add<Fitter>().height = true;
  view.content = *lines.rect;
  auto& log = screen.root.Add<SystemLog>();
  log.Bind(screen.Add<Text>({0, 0}, {300, 20}, &lines));
  for (const char* line : {"One", "Two", "Three"}) {
    log.Append({.Text = line});
    screen.Frame();
    // With its pivot at the lower end the list grows upwards, so unless it is moved down the first
    // lines would leave the view at the top. Its upper edge has to stay on the view's, at 200.
    CHECK(lines.rect->ToScreen(lines.rect->Local().Max()).y == doctest::Approx(view.node().rect->ToScreen({0, 200}).y));
  }
}

TEST_CASE("a panel that the chat has enlarged stays so") {
  Screen screen;
  UiRect& panel = Node::Create("Chat", hudCanvas.get()).Add<UiRect>().SetSize({200, 100});
  Node& handle = Node::Create("Adjuster", &panel.node());
  handle.Add<UiRect>();
  QelChatSizeAdjuster::Bind(handle, &panel);
  // The size is changed after binding, so an adjuster that reapplied the size it first saw would
  // undo it in the next frame.
  panel.SetSize({700, 270});
  screen.Frame();
  CHECK(panel.Size() == Vec2(700, 270));
}

TEST_CASE("without its exported layout the chat uses the nation's group, or builds itself") {
  Screen screen;
  // The chat is shared, and doctest runs this body anew for each subcase, so what was gathered for
  // the account is dropped first.
  OnScopeEnded(GameScope::Account);
  Node& canvas = AddLayer(screen.scene, "HudCanvas", {});
  auto& chat = QelChatHud::Ensure(&screen.scene);

  SUBCASE("a plain window") {
    chat.Bind(canvas);
    Hear(QelChatType::General, "Anybody?");
    screen.Frame();
    CHECK(StripRich(canvas.Find("Log")->Get<Text>()->Get()) == "Tove : Anybody?");

    chat.TrySendChat("Hello");
    CHECK(QelMsgBus::Snapshot().back().Text == "Cannot send chat (not connected).");
  }

  SUBCASE("a group's switches filter its log, and the other nation's takes over") {
    for (std::string_view id : {"Group_Ka_Chat", "Group_El_Chat"}) {
      Node& group = Tagged(canvas, id);
      Tagged(group, "text0").Add<Text>();
      Tagged(group, "btn_check_shout").Add<Button>();
    }
    chat.Bind(QelUifBuilder::CollectFromHierarchy(canvas), 1);
    Hear(QelChatType::Shout, "loud");
    Hear(QelChatType::General, "calm");
    chat.ApplyNation(2);
    // The lines arrived while the first nation's group was bound, yet they appear in the new one:
    // the chat keeps them itself and not in the window.
    Node& group = chat.Root()->node();
    CHECK(group.Name() == "Group_El_Chat");
    CHECK(!canvas.Child("Group_Ka_Chat")->ActiveSelf());
    // The test made no edit0, so the chat has added the input field, and it receives the focus.
    CHECK(ui::Focused() == group.Find("edit0")->Get<InputField>());
    // The switch starts on: the first click hides the shout and the second brings it back in its
    // old place.
    for (std::string_view shown : {"Tove : calm", "Tove : loud\nTove : calm"}) {
      group.Find("btn_check_shout")->Get<Button>()->Click();
      screen.Frame();
      CHECK(StripRich(group.Find("text0")->Get<Text>()->Get()) == shown);
    }
  }
}
