/*
 * Plays the server on one connection for a test: what the stream brings gathers in a buffer,
 * client frames are decoded from it, and replies are encoded before they are written.
 */
#pragma once
#include <doctest/doctest.h>

#include "engine/platform/tcp_stream.h"
#include "net/wire/zarn_codec.h"

// The server's end of one connection.
class Peer {
 public:
  explicit Peer(engine::TcpStream stream) : _stream(std::move(stream)) {}

  // Waits for the client's next message; none when it is gone.
  std::optional<QelPacket> Receive() {
    for (;;) {
      // One read may bring several messages or half of one, so the buffer is tried before the
      // stream.
      const QelFrame frame = QelZarnCodec::TryDecodeClientFrame(_rx.Waiting(), _counter);
      _rx.Drop(frame.consumed);
      if (frame.result == DecodeResult::Ok) return QelPacket::FromBody(frame.opcode, frame.body);
      REQUIRE(frame.result == DecodeResult::NeedMore);
      const size_t bytes = _stream.Read(_rx.Room());
      if (bytes == 0) return {};
      _rx.Added(bytes);
    }
  }
  void Write(std::span<const uint8_t> bytes) { _stream.Write(bytes); }
  void Send(const QelPacket& packet) { Write(QelZarnCodec::EncodeServerFrame(packet, {1, 2, 3})); }
  void Close() { _stream.Shutdown(); }

 private:
  engine::TcpStream _stream;
  QelReceiveBuffer _rx;
  uint16_t _counter = 0;
};
