/*
 * Queues invitations for one popup: Ask adds or replaces, ShowFirst shows the front one, and
 * TakeAnswer removes it and moves on. The queue is emptied when the connection ends.
 */
#include "ui/screens/social/invitations.h"

#include "model/chat/msg_bus.h"
#include "net/records/game_scope.h"

namespace Invitations {
namespace {

std::deque<Invitation> waiting;  // the first is shown
const EndsWith connection{GameScope::Connection, [] { waiting.clear(); }};

void ShowFirst();

void TakeAnswer(bool accept) {
  if (waiting.empty()) return;
  // The answer is called last, on an invitation already out of the queue, so it may call Ask
  // itself.
  const Invitation answered = std::move(waiting.front());
  waiting.pop_front();
  ShowFirst();
  answered.answer(accept);
}

void ShowFirst() {
  if (waiting.empty()) return;
  // A copy, because TakeAnswer moves the original away.
  const Invitation first = waiting.front();
  if (first.show(first.name, TakeAnswer)) return;
  QelMsgBus::System(fmt::format("{} {} (UI unavailable — auto-declined)", first.name, first.wish));
  TakeAnswer(false);
}

}  // namespace

void Ask(Invitation invitation) {
  // The show function tells the kinds apart. A replaced invitation keeps its turn, and is shown
  // again if it was in front.
  const auto same = std::ranges::find(waiting, invitation.show, &Invitation::show);
  const bool isFirst = same == waiting.begin();  // also when there is none yet
  if (same == waiting.end())
    waiting.push_back(std::move(invitation));
  else
    *same = std::move(invitation);
  if (isFirst) ShowFirst();
}

}  // namespace Invitations
