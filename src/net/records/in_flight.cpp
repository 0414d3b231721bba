#include "net/records/in_flight.h"

#include "model/chat/msg_bus.h"

bool AnswerMayCome(double sentAt, double secondsLeft) {
  constexpr double kLeastSeconds = 1;   // a server may answer pings at once, and need a moment for its other work
  constexpr double kLongestStall = 20;  // after which the line counts as lost
  const bool answersPings = LastAnsweredPing > 0;  // not every server does
  if (LastAnsweredPing > sentAt) return Clock::Real() - sentAt < kLeastSeconds;
  return secondsLeft > (answersPings ? -kLongestStall : 0);
}

void TellUnanswered(std::string_view line) {
  if (!line.empty()) QelMsgBus::System(line);
}
