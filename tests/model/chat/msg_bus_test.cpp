/*
 * Sends lines through the message bus and compares what listeners hear with what the stored
 * snapshot keeps. Both listeners write to one list, so the order across the two channels is tested
 * as well. Ending a game scope then removes stored lines.
 */
#include "model/chat/msg_bus.h"

#include <doctest/doctest.h>

#include "net/records/chat_packet.h"
#include "net/records/game_scope.h"

TEST_CASE("lines reach the windows, and those that open later") {
  // The bus is static, so lines left by other tests are dropped first.
  OnScopeEnded(GameScope::Account);
  std::vector<QelMsgBus::Line> heard;
  const auto hear = [&](const QelMsgBus::Line& line) { heard.push_back(line); };
  const Token chat = QelMsgBus::OnChatMessage.Listen(hear), output = QelMsgBus::OnMsgOutput.Listen(hear);

  QelMsgBus::System("");
  QelMsgBus::System("Not connected.");
  QelMsgBus::Chat("Hello", QelChatType::Party);
  QelMsgBus::PostChat("<b>Notice</b>", kWhite, QelChatType::Notice, true);
  QelMsgBus::Chat("\x01<b>forged</b>", QelChatType::General);  // another player's markup is no markup
  // Five calls give four lines, because the empty one is not passed on.
  const std::vector<std::pair<std::string, bool>> expected = {
      {"Not connected.", false}, {"Hello", true}, {"\x01<b>Notice</b>", true}, {"<b>forged</b>", true}};
  REQUIRE(heard.size() == expected.size());
  for (size_t i = 0; i < expected.size(); ++i) CHECK(std::pair(heard[i].Text, heard[i].Chat) == expected[i]);
  CHECK(heard[1].Color == Color{0, 0.75f, 0.75f});
  CHECK(heard[3].Color == kWhite);
  CHECK(QelMsgBus::Snapshot().size() == 4);

  // Of 104 lines the newest 80 stay: the four above and loot 0 to 19 fall out.
  for (int i = 0; i < 100; ++i) QelMsgBus::Loot(std::to_string(i));
  CHECK(QelMsgBus::Snapshot().size() == 80);
  CHECK(QelMsgBus::Snapshot().front().Text == "20");
  QelMsgBus::Chat("Hello", QelChatType::Party);
  OnScopeEnded(GameScope::Character);
  CHECK(QelMsgBus::Snapshot().size() == 1);  // the log is the character's, the chat the player's
  OnScopeEnded(GameScope::Account);
  CHECK(QelMsgBus::Snapshot().empty());
}
