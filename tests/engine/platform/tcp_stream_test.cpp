/*
 * Connects a client and a listener inside one process and checks reads, writes and shutdowns on
 * real sockets. A read that returns 0 means that the other side has ended; failures arrive as
 * NetError.
 */
#include "engine/platform/tcp_stream.h"

#include <doctest/doctest.h>

using namespace engine;

TEST_CASE("TCP: bytes both ways, an end from the other side, an end from another thread") {
  TcpListener listener;
  TcpStream client = TcpStream::Connect("localhost", listener.Port());
  auto server = listener.Accept();
  REQUIRE(server);
  std::array<std::uint8_t, 8> buffer{};

  client.Write(std::vector<std::uint8_t>{1, 2, 3});
  CHECK(server->Read(buffer) == 3);
  CHECK(buffer[2] == 3);

  // The pause lets the Read below start to wait first, so Shutdown has to wake it.
  std::jthread other([&] {
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    client.Shutdown();
  });
  CHECK(client.Read(buffer) == 0);
  CHECK(server->Read(buffer) == 0);
  other.join();

  const std::vector<std::uint8_t> much(100'000);
  server.reset();
  // The first writes may still succeed, because the system takes bytes before it learns that the
  // other end is gone; hence the loop.
  CHECK_THROWS_AS(for (int i = 0; i < 100; ++i) client.Write(much), NetError);  // an error, not a signal

  std::jthread closer([&] { listener.Shutdown(); });
  CHECK(!listener.Accept());
}

TEST_CASE("TCP: a connect that fails says why") {
  // The listener is a temporary and dies with this statement, which leaves a port where nobody
  // listens.
  const int port = TcpListener().Port();  // closed again
  CHECK_THROWS_WITH_AS(TcpStream::Connect("127.0.0.1", port), "Connection refused", NetError);
  CHECK_THROWS_WITH_AS(TcpStream::Connect("::1", port), fmt::format("Connect timeout ::1:{}", port).c_str(), NetError);
  CHECK_THROWS_AS(TcpStream::Connect("no.such.host.invalid", port), NetError);
}
