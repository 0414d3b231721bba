#pragma once
#include "engine/base/random.h"
#include "engine/base/threads.h"
#include "engine/platform/tcp_stream.h"
#include "net/wire/zarn_codec.h"

// One connection to a login or game server. A thread of its own receives; the owner takes the messages on the main
// thread.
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

  // Ends an earlier connection first. Blocks; throws when it fails.
  void Connect(const std::string& host, int port, int timeoutMs = kDefaultConnectTimeoutMs);
  // Silent. When it returns, the receive thread has ended and no message is left. Main thread only.
  void Disconnect();

  bool IsConnected() const { return _running; }
  // Never throws: a message that can't be sent is dropped and reported.
  void Send(const QelPacket& packet);
  std::optional<QelPacket> TryDequeue();

  uint16_t SendCounter() const { return _sendCounter; }
  const std::string& RemoteEndPoint() const { return _remoteEndPoint; }

  // Writes every message to the log, without those parts that carry a password or code.
  inline static std::atomic<bool> TraceEnabled = false;
  static constexpr size_t TraceMaxBytes = 256;
  static constexpr int kDefaultConnectTimeoutMs = 15000;

 private:
  void RecvLoop();
  bool ParseFrames();
  void Report(const std::string& text) const;

  std::optional<engine::TcpStream> _stream;
  engine::Worker _recvThread;
  std::atomic<bool> _running = false;
  std::string _remoteEndPoint;

  std::mutex _sendLock;  // guards the three below and writing to the stream
  uint16_t _sendCounter = 0;
  engine::Random _rng;

  QelReceiveBuffer _rx;  // the receive thread's own, as is the count of bad frames in a row
  int _badFrames = 0;

  std::mutex _queueLock;
  std::vector<QelPacket> _received;
  std::vector<QelPacket> _taken;  // the main thread's: emptied one by one, then exchanged for what has come in
  size_t _nextTaken = 0;
};
