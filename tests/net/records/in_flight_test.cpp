/*
 * Pins how InFlight pairs answers, which carry no request of their own, with the requests in the
 * order they were begun. A request leaves the queue by being taken, by a scope that ends or by
 * growing too old. Age depends on the shared Clock, LastAnsweredPing and OnRequestsWait, which the
 * cases drive by hand.
 */
#include "net/records/in_flight.h"

#include <doctest/doctest.h>

#include "model/chat/msg_bus.h"

TEST_CASE("an answer belongs to the oldest request, also when that isn't wanted any more") {
  InFlight<int> move;
  move.Begin(3);
  CHECK(move.Busy());
  CHECK(move.Take() == 3);
  CHECK(!move.Busy());

  move.Begin(4);
  move.Begin(5);
  // The first answer is that of 4, which Begin(5) replaced, so it is used up without a value.
  // BeginAnother below keeps both requests wanted.
  CHECK(!move.Take());
  CHECK(move.Take() == 5);

  move.BeginAnother(4);
  move.BeginAnother(5);
  CHECK(move.Take() == 4);
  CHECK(move.Take() == 5);

  move.Begin(6);
  move.Drop();
  CHECK(!move.Busy());
  CHECK(!move.TakeUnlessDropped());
  CHECK(move.TakeUnlessDropped());  // nobody asked

  move.Begin(7);
  move.Begin(8);
  // Naming the answered request skips the older ones, so nothing of 7 is left to claim a later
  // answer.
  CHECK(move.Take(8));  // 7 was never answered
  CHECK(!move.Take());

  move.Begin(9);
  OnScopeEnded(GameScope::Connection);
  CHECK(!move.Take());
}

TEST_CASE("an answer may be late until a later ping has been answered, and for a second at least") {
  double now = 0;
  Clock::SetSource({[&now] { return now; }, {}});
  // Begins 1, lets time pass, begins 2 and tells whose answer the next one is taken for; 0 means
  // it went to the dropped request.
  const auto nextAnswerIsOf = [&](bool dropped, double pingAfter, double secondsLater) {
    InFlight<int> move(0.5, "");
    move.Begin(1);
    if (dropped) move.Drop();
    LastAnsweredPing = Clock::Real() + pingAfter;
    now += secondsLater;
    OnRequestsWait(secondsLater);
    move.Begin(2);
    return move.Take().value_or(0);
  };
  for (const bool dropped : {false, true}) {
    const int first = dropped ? 0 : 1;
    // The later ping alone isn't enough: at 0.9 seconds the answer still goes to request 1, at 1.1
    // to request 2.
    CHECK(nextAnswerIsOf(dropped, 0.5, 0.9) == first);
    CHECK(nextAnswerIsOf(dropped, 0.5, 1.1) == 2);
    CHECK(nextAnswerIsOf(dropped, -0.1, 19) == first);  // the line stalls
    CHECK(nextAnswerIsOf(dropped, -0.1, 21) == 2);      // the server doesn't answer pings any more
  }

  // Of two equal requests the first was never answered.
  InFlight<int> order(0.5, "");
  order.Begin(1);
  LastAnsweredPing = Clock::Real() + 1;
  now += 2;
  OnRequestsWait(2);
  order.Begin(1);
  CHECK(order.Take(1));
  CHECK(!order.Busy());
  LastAnsweredPing = 0;
  // The source captures the local now, so it must be replaced before the case returns.
  Clock::SetSource({});
}

TEST_CASE("a request without an answer makes room for the next") {
  InFlight<int> move(2, "Nothing came.");
  std::string told;
  const Token lines = QelMsgBus::OnMsgOutput.Listen([&](const QelMsgBus::Line& line) { told += line.Text + ";"; });
  const auto wait = [&] {
    OnRequestsWait(1);
    return move.Busy();
  };
  move.Begin(3);
  CHECK(wait());
  // The second of two seconds is up: the request stops being busy and the message appears, once.
  CHECK(!wait());
  CHECK(!wait());
  CHECK(told == "Nothing came.;");
  CHECK(move.Take() == 3);  // late

  move.Begin(4);
  move.Drop();
  // A dropped request runs out without the message, and the next answer belongs to 5.
  OnRequestsWait(2);
  move.Begin(5);
  CHECK(move.Take() == 5);
  CHECK(told == "Nothing came.;");
}
