/*
 * Turns a socket's bytes into messages or lines, and sends answers through a queue of timed
 * pieces. Receive fills _in, from which NextMessage takes frames and NextLine takes text. Send
 * encodes an answer, spoils it as the faults ask and hands it to Write, which only queues it.
 * Nothing reaches the socket until Flush finds a piece due.
 */
#include "standin/server/connection.h"

#include <sys/socket.h>
#include <unistd.h>

#include "engine/base/clock.h"
#include "kit/engine.h"

Connection::~Connection() { close(_socket); }

bool Connection::Receive() {
  constexpr int kMostReads = 64;  // a flood must not keep the others waiting
  for (int i = 0; i < kMostReads; ++i) {
    const auto room = _in.Room();
    const ssize_t bytes = recv(_socket, room.data(), room.size(), 0);
    // If an earlier round has read something, that counts as success, so it can be handled first.
    // The end shows at the next call.
    if (bytes <= 0) return i > 0 || (bytes < 0 && (errno == EAGAIN || errno == EINTR));
    _in.Added(bytes);
    if (static_cast<size_t>(bytes) < room.size()) break;
  }
  return true;
}

std::optional<QelPacket> Connection::NextMessage() {
  const QelFrame frame = QelZarnCodec::TryDecodeClientFrame(_in.Waiting(), _counter);
  _in.Drop(frame.consumed);
  if (frame.result == DecodeResult::NeedMore) return {};
  if (frame.result != DecodeResult::Ok)
    throw std::runtime_error(fmt::format("a client sent a wrong frame: {}", Name(frame.result)));
  return QelPacket::FromBody(frame.opcode, frame.body);
}

bool Connection::HasLine() {
  const auto waiting = _in.Waiting();
  return std::ranges::find(waiting, '\n') != waiting.end();
}

std::optional<std::string> Connection::NextLine() {
  if (!HasLine()) return {};
  const auto waiting = _in.Waiting();
  const auto end = std::ranges::find(waiting, '\n');
  std::string line(waiting.begin(), end);
  // One more than the line, for its newline.
  _in.Drop(line.size() + 1);
  return line;
}

void Connection::Send(QelPacket packet, ConnectionFaults& faults) {
  if (observer && portKind == PortKind::Game) observer(packet);
  // The exchange clears the flag, so just one answer loses half its body: 10 bytes become 5.
  if (std::exchange(cut, false))
    packet = QelPacket::FromBody(packet.Opcode, packet.Body.Bytes().first(packet.Body.Size() / 2));
  auto frame = QelZarnCodec::EncodeServerFrame(packet, {++_sent, _sent * 7919, _sent * 104729});
  if (std::exchange(faults.badFooter, false)) frame.back() ^= 1;
  frame.insert(frame.begin(), std::exchange(faults.garbage, 0), 0x5A);
  Write(frame, faults);
  // The same frame again, with the same _sent, not a newly encoded one.
  if (std::exchange(twice, false)) Write(frame, faults);
}

void Connection::Write(std::string_view text) {
  Write({reinterpret_cast<const uint8_t*>(text.data()), text.size()}, {});
}

void Connection::Write(std::span<const uint8_t> bytes, const ConnectionFaults& faults) {
  double at = Clock::Real() + (portKind == PortKind::Control ? 0 : std::max(faults.delayMs, distanceMs)) / 1000.0;
  // Never due before the piece ahead of it, so a shorter delay can't reorder answers.
  if (!_out.empty()) at = std::max(at, _out.back().at);
  // With a split of 4, 10 bytes leave as 4, 4 and 2.
  while (faults.split > 0 && bytes.size() > faults.split) {
    _out.push_back({at, {bytes.begin(), bytes.begin() + faults.split}});
    bytes = bytes.subspan(faults.split);
    at += 0.001;  // or they would arrive together
  }
  _out.push_back({at, {bytes.begin(), bytes.end()}});
}

void Connection::Break() {
  // With the queue empty and _closing set, the next Flush returns false at once.
  _out.clear();
  Close();
}

bool Connection::Flush() {
  while (!_out.empty() && _out.front().at <= Clock::Real()) {
    auto& bytes = _out.front().bytes;
    const ssize_t sent = send(_socket, bytes.data(), bytes.size(), MSG_NOSIGNAL);
    if (sent < 0) return errno == EAGAIN || errno == EINTR;
    bytes.erase(bytes.begin(), bytes.begin() + sent);
    // The socket took only a part. The rest stays at the front for the next call.
    if (!bytes.empty()) return true;
    _out.pop_front();
  }
  return !_closing || !_out.empty();
}
