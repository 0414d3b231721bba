// PrivateLines: private lines on their way to the server. A line names no recipient: it goes to the partner whom the
// server confirmed last. So lines wait here while their partner is asked for, and one partner is asked for at a time.
//
//   PrivateLines lines({.ask = AskServerFor, .send = SendLine});
//   lines.Send({"Tove", "Hello"});     // asks for Tove
//   lines.Answer(true, "Tove");        // sends "Hello"
#pragma once

class PrivateLines {
 public:
  static constexpr double kAnswerSeconds = 5;
  static constexpr size_t kMostWaiting = 32;

  struct Line {
    std::string partner;
    std::string text;    // empty: only the partner is chosen
    bool shown = false;  // it stands in the partner's window already
    bool reply = false;  // written there, so the main chat goes on as it was
  };
  struct Server {
    std::function<void(const std::string& partner)> ask;
    std::function<void(const Line&)> send;
  };
  explicit PrivateLines(Server server) : _server(std::move(server)) {}

  void Request(Line);  // after a new confirmation, whoever was confirmed last
  void Send(Line);     // at once when its partner is the confirmed one

  // A confirmation sends that partner's lines, a refusal drops those of the one asked for.
  void Answer(bool ok, const std::string& partner);
  bool Overdue() const;  // the answer hasn't come in time
  void Clear();

  const std::string& Asked() const { return _asked; }
  bool AsksForReply() const { return !_asked.empty() && !_waiting.empty() && _waiting.front().reply; }

 private:
  std::vector<Line> Take(const std::string& partner);
  void AskNext();

  Server _server;
  std::vector<Line> _waiting;
  std::string _asked, _confirmed;
  double _answerBy = 0;
};
