/*
 * Holds private lines back until the server's confirmed partner is theirs. Request and Send put
 * lines into _waiting, AskNext asks for the partner of the first one, and Answer sends or drops
 * that partner's lines and asks for the next. While _asked is set no other question goes out, so
 * Answer or Clear has to come before the queue moves on.
 */
#include "ui/screens/chat/private_lines.h"

#include "engine/base/clock.h"
#include "kit/engine.h"
#include "kit/same_name.h"

void PrivateLines::Request(Line line) {
  if (_waiting.size() < kMostWaiting) _waiting.push_back(std::move(line));
  AskNext();
}

void PrivateLines::Send(Line line) {
  // A pending question may change the recipient on the server, so even a line to the confirmed
  // partner queues until it is answered.
  if (_asked.empty() && SameName(line.partner, _confirmed))
    _server.send(line);
  else
    Request(std::move(line));
}

void PrivateLines::Answer(bool ok, const std::string& partner) {
  _confirmed = ok ? partner : "";
  if (_confirmed.empty()) {
    Take(std::exchange(_asked, ""));
  } else if (SameName(_confirmed, _asked)) {
    _asked.clear();
    for (const Line& line : Take(_confirmed))
      if (!line.text.empty()) _server.send(line);
  }
  // Any other confirmation is a late or a repeated one: the server is about to change the partner again.
  AskNext();
}

bool PrivateLines::Overdue() const { return !_asked.empty() && Clock::Game() >= _answerBy; }

void PrivateLines::Clear() {
  _waiting.clear();
  _asked.clear();
  _confirmed.clear();
}

std::vector<PrivateLines::Line> PrivateLines::Take(const std::string& partner) {
  const auto isTheirs = [&](const Line& line) { return SameName(line.partner, partner); };
  std::vector<Line> theirs;
  std::ranges::copy_if(_waiting, std::back_inserter(theirs), isTheirs);
  std::erase_if(_waiting, isTheirs);
  return theirs;
}

void PrivateLines::AskNext() {
  if (!_asked.empty() || _waiting.empty()) return;
  _asked = _waiting.front().partner;
  _answerBy = Clock::Game() + kAnswerSeconds;
  _server.ask(_asked);
}
