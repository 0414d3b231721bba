#pragma once
#include "engine/base/random.h"
#include "engine/base/threads.h"
#include "engine/platform/tcp_stream.h"
#include "net/wire/zarn_codec.h"

// One connection to a login or game server. A thread of its own connects and receives; the owner takes the messages on
// the main thread.
//
//   socket.Connect("192.0.2.10", 15100);
//   co_await Until([this] { return !socket.IsConnecting(); });
//   if (!socket.ConnectError().empty()) ...
//   while (auto message = socket.TryDequeue()) ...               // every frame
class QelSocket {
 public:
  // Set both before connecting. The connection was lost: called once, on the receive thread.
  std::function<void()> OnDisconnected;
  // Something went wrong that the log should know: called on the thread that noticed.
  std::function<void(const std::string& text)> OnError;

  QelSocket() = default;
  ~QelSocket() { Disconnect(); }
  QelSocket(const QelSocket&) = delete;
  QelSocket& operator=(const QelSocket&) = delete;

  // Ends an earlier connection first, and begins a new one.
  void Connect(const std::string& host, int port, int timeoutMs = kDefaultConnectTimeoutMs);
  // Silent. When it returns, the receive thread has ended and no message is left. Main thread only.
  void Disconnect();

  bool IsConnecting() const { return _state == State::Connecting; }
  const std::string& ConnectError() const { return _connectError; }  // once it isn't connecting; empty: it was open
  bool IsConnected() const { return _state == State::Open; }
  // Lost or closed, and nothing that came is left to take: an answer that is awaited can't come any more.
  bool IsOver() const { return _state == State::Closed && _received.empty() && _taken.empty(); }
  // Never throws: a message that can't be sent is dropped and reported.
  void Send(const QelPacket& packet);
  // The next of those that had come when the last row was over. Each row ends with none, so that a flood can't hold its
  // frame.
  std::optional<QelPacket> TryDequeue();

  uint16_t SendCounter() const { return _sendCounter; }
  const std::string& RemoteEndPoint() const { return _remoteEndPoint; }

  // Writes every message to the log, without those parts that carry a password or code.
  inline static std::atomic<bool> TraceEnabled = false;
  static constexpr size_t TraceMaxBytes = 256;
  static constexpr int kDefaultConnectTimeoutMs = 15000;
  // The thread reads on only when less waits: the rest stays with the server.
  static constexpr size_t kMostWaiting = 16 << 20;

 private:
  enum class State : uint8_t { Closed, Connecting, Open };

  void Run(const std::string& host, int port, double timeout, const std::stop_token& stop);
  void Receive(const std::stop_token& stop);
  bool ParseFrames(const std::stop_token& stop);
  bool Queue(QelPacket packet, const std::stop_token& stop);
  void Report(const std::string& text) const;

  std::optional<engine::TcpStream> _stream;
  engine::Worker _thread;
  std::atomic<State> _state = State::Closed;
  std::string _remoteEndPoint, _connectError;

  std::mutex _sendLock;  // guards the two below and writing to the stream
  uint16_t _sendCounter = 0;
  engine::Random _rng;

  QelReceiveBuffer _rx;  // the receive thread's own, as is the count of bad frames in a row
  int _badFrames = 0;

  std::mutex _queueLock;
  std::condition_variable_any _queueHasRoom;
  std::vector<QelPacket> _received;
  size_t _receivedBytes = 0;
  std::vector<QelPacket> _taken;  // the main thread's: emptied one by one, then exchanged for what has come in
  size_t _nextTaken = 0;
};
