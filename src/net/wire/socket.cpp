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
  Disconnect();
  auto stream = TcpStream::Connect(host, port, (timeoutMs < 1 ? kDefaultConnectTimeoutMs : timeoutMs) / 1000.0);
  {
    std::lock_guard lock(_sendLock);
    _stream = std::move(stream);
    _sendCounter = 0;
  }
  _remoteEndPoint = fmt::format("{}:{}", host, port);
  _badFrames = 0;
  _running = true;
  _recvThread = Worker("QelSocketRecv", [this](std::stop_token) { RecvLoop(); });
  LogInfo("[QelNet] Connected {}", _remoteEndPoint);
}

void QelSocket::Disconnect() {
  _running = false;
  if (_stream) _stream->Shutdown();
  _recvThread.Stop();
  {
    std::lock_guard lock(_sendLock);
    _stream.reset();
  }
  _rx = {};
  _received.clear();
  _taken.clear();
  _nextTaken = 0;
}

void QelSocket::Send(const QelPacket& packet) {
  const auto body = packet.Body.Bytes();
  if (!_running) return Report(fmt::format("Send: not connected (0x{:02X} dropped)", packet.Opcode));
  if (body.size() > QelZarnCodec::MaxSendBody)
    return Report(fmt::format("Send: packet 0x{:02X} too large ({} B), dropped", packet.Opcode, body.size()));
  Trace("SEND : ", packet.Opcode, body, packet.HasSecret ? 0 : TraceMaxBytes);
  std::lock_guard lock(_sendLock);
  try {
    const auto frame = QelZarnCodec::EncodeFrame(packet, _sendCounter, Clock::TickMs(), NextRand(_rng));
    if (_stream) _stream->Write(frame);
  } catch (const NetError& error) {
    Report(std::string("Send: ") + error.what());
  }
}

std::optional<QelPacket> QelSocket::TryDequeue() {
  if (_nextTaken == _taken.size()) {
    _taken.clear();
    _nextTaken = 0;
    std::lock_guard lock(_queueLock);
    _taken.swap(_received);
  }
  if (_nextTaken == _taken.size()) return {};
  return std::move(_taken[_nextTaken++]);
}

void QelSocket::RecvLoop() {
  try {
    while (_running) {
      const size_t bytes = _stream->Read(_rx.Room());
      _rx.Added(bytes);
      if (bytes == 0 || !ParseFrames()) break;
    }
  } catch (const std::exception& error) {
    if (_running) Report(error.what());
  }
  // Disconnect has cleared the flag already when it was the one to end this.
  if (_running.exchange(false) && OnDisconnected) OnDisconnected();
}

bool QelSocket::ParseFrames() {
  while (_running) {
    const QelFrame frame = QelZarnCodec::TryDecodeFrame(_rx.Waiting());
    if (frame.result == DecodeResult::NeedMore) return true;
    _rx.Drop(frame.consumed);
    if (frame.result == DecodeResult::Ok) {
      _badFrames = 0;
      Trace("RECV : ", frame.opcode, frame.body, TraceMaxBytes);
      std::lock_guard lock(_queueLock);
      _received.push_back(QelPacket::FromBody(frame.opcode, frame.body));
      continue;
    }
    Report(fmt::format("Frame: {} (rx={})", Name(frame.result), _rx.Waiting().size()));
    if (++_badFrames == kMostBadFrames) {
      Report("Frame: too many bad frames, disconnecting");
      return false;
    }
  }
  return false;
}

void QelSocket::Report(const std::string& text) const {
  if (OnError) OnError(text);
}
