/*
 * Carries messages over one TCP connection, with a thread that connects and receives while the
 * owner sends and takes. On that thread Run connects, Receive reads into _rx, ParseFrames cuts out
 * the frames and Queue stores them under _queueLock, until TryDequeue exchanges the whole batch
 * for its empty one. The state tells the owner how far it got: Connecting, then Open, or Closed on
 * failure or loss. Disconnect ends the thread before it clears anything that thread uses, and
 * Connect begins with it, so two connections never overlap.
 */
#include "net/wire/socket.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "kit/engine.h"

namespace {

constexpr int kMostBadFrames = 6;

// From 268,435,455 to 2,147,483,646.
uint32_t NextRand(Random& rng) { return static_cast<uint32_t>(rng.Unit() * 1879048192 + 268435455); }

void Trace(const char* direction, uint8_t opcode, std::span<const uint8_t> body, size_t maxBytes) {
  if (QelSocket::TraceEnabled) LogInfo(direction + QelZarnCodec::ToHex(opcode, body, maxBytes));
}

}  // namespace

void QelSocket::Connect(const std::string& host, int port, int timeoutMs) {
  // Must come first: the counters and _remoteEndPoint below are reset without a lock, which is
  // right only while no receive thread runs.
  Disconnect();
  _sendCounter = 0;
  _badFrames = 0;
  _remoteEndPoint = fmt::format("{}:{}", host, port);
  // Set before the thread begins, or it could overwrite the Open or Closed that the thread has
  // already stored.
  _state = State::Connecting;
  const double timeout = (timeoutMs < 1 ? kDefaultConnectTimeoutMs : timeoutMs) / 1000.0;
  // The host is captured by copy, since the caller's string may be gone before the thread gets to
  // it.
  _thread = Worker("QelSocketRecv", [=, this](std::stop_token stop) { Run(host, port, timeout, stop); });
}

void QelSocket::Disconnect() {
  // The thread goes first: after this it can't set the state back to Open, and the buffers and
  // queues below have no second user.
  _thread.Stop();
  _state = State::Closed;
  {
    // A Send on another thread may be writing to the stream just now.
    std::lock_guard lock(_sendLock);
    _stream.reset();
  }
  _connectError.clear();
  _rx = {};
  _received.clear();
  _receivedBytes = 0;
  _taken.clear();
  _nextTaken = 0;
}

void QelSocket::Send(const QelPacket& packet) {
  const auto body = packet.Body.Bytes();
  if (!IsConnected()) return Report(fmt::format("Send: not connected (0x{:02X} dropped)", packet.Opcode));
  if (body.size() > QelZarnCodec::MaxSendBody)
    return Report(fmt::format("Send: packet 0x{:02X} too large ({} B), dropped", packet.Opcode, body.size()));
  // For a message with a secret the limit is 0 bytes, so that its body stays out of the log.
  Trace("SEND : ", packet.Opcode, body, packet.HasSecret ? 0 : TraceMaxBytes);
  // Held from numbering to writing, so that the frames of two senders can't go out in another
  // order than their counters.
  std::lock_guard lock(_sendLock);
  try {
    const auto frame = QelZarnCodec::EncodeFrame(packet, _sendCounter, Clock::TickMs(), NextRand(_rng));
    // The stream may have gone since the check above, which ran without the lock.
    if (_stream) _stream->Write(frame);
  } catch (const NetError& error) {
    Report(std::string("Send: ") + error.what());
  }
}

std::optional<QelPacket> QelSocket::TryDequeue() {
  // With three messages waiting, three calls return them, the fourth returns none and only the
  // fifth fetches what came meanwhile.
  if (_taken.empty()) {
    std::lock_guard lock(_queueLock);
    _taken.swap(_received);
    // The room is free again at the exchange, not as each message is taken, so up to another
    // kMostWaiting can gather while this batch is worked through.
    _receivedBytes = 0;
    _queueHasRoom.notify_one();
  }
  if (_nextTaken < _taken.size()) return std::move(_taken[_nextTaken++]);
  _taken.clear();
  _nextTaken = 0;
  return {};
}

// ---- The receive thread

void QelSocket::Run(const std::string& host, int port, double timeout, const std::stop_token& stop) {
  try {
    _stream = TcpStream::Connect(host, port, timeout, stop);
  } catch (const std::exception& error) {
    // Stored before the state changes, because the owner reads the error as soon as it sees that
    // the connecting is over. OnDisconnected isn't called for a connection that never opened.
    _connectError = error.what();
    _state = State::Closed;
    return;
  }
  // Read blocks until something comes, so a stop request has to shut the stream down to wake it.
  // If the stop came before this line, the callback runs right here.
  const std::stop_callback wakeUp(stop, [this] { _stream->Shutdown(); });
  LogInfo("[QelNet] Connected {}", _remoteEndPoint);
  _state = State::Open;
  Receive(stop);
  // An end that the owner asked for stays silent; only a lost connection is announced.
  if (stop.stop_requested()) return;
  // Comes before the callback, which thus finds IsConnected() false.
  _state = State::Closed;
  if (OnDisconnected) OnDisconnected();
}

void QelSocket::Receive(const std::stop_token& stop) {
  try {
    while (!stop.stop_requested()) {
      const size_t bytes = _stream->Read(_rx.Room());
      _rx.Added(bytes);
      // A read of 0 bytes means that the other side has closed.
      if (bytes == 0 || !ParseFrames(stop)) return;
    }
  } catch (const std::exception& error) {
    // After a stop request an error is to be expected from the shutdown, so it isn't reported.
    if (!stop.stop_requested()) Report(error.what());
  }
}

// False: this connection is over.
bool QelSocket::ParseFrames(const std::stop_token& stop) {
  for (;;) {
    const QelFrame frame = QelZarnCodec::TryDecodeFrame(_rx.Waiting());
    // The beginning of a frame stays in _rx until the next read brings more of it.
    if (frame.result == DecodeResult::NeedMore) return true;
    _rx.Drop(frame.consumed);
    if (frame.result == DecodeResult::Ok) {
      _badFrames = 0;
      Trace("RECV : ", frame.opcode, frame.body, TraceMaxBytes);
      if (!Queue(QelPacket::FromBody(frame.opcode, frame.body), stop)) return false;
      continue;
    }
    Report(fmt::format("Frame: {} (rx={})", Name(frame.result), _rx.Waiting().size()));
    // Counts bad frames in a row, as each good one sets it back to 0: five bad, one good and five
    // bad go on, while a sixth in a row ends the connection.
    if (++_badFrames == kMostBadFrames) {
      Report("Frame: too many bad frames, disconnecting");
      return false;
    }
  }
}

// Waits for room. False: it was asked to stop meanwhile.
bool QelSocket::Queue(QelPacket packet, const std::stop_token& stop) {
  std::unique_lock lock(_queueLock);
  // The test is whether there is room now, not whether this message fits, so the sum can exceed
  // the limit by one message, and a very large one can't wait forever.
  if (!_queueHasRoom.wait(lock, stop, [this] { return _receivedBytes < kMostWaiting; })) return false;
  // The size of the object counts too, so that a flood of messages without a body also fills the
  // room.
  _receivedBytes += sizeof packet + packet.Body.Size();
  _received.push_back(std::move(packet));
  return true;
}

void QelSocket::Report(const std::string& text) const {
  if (OnError) OnError(text);
}
