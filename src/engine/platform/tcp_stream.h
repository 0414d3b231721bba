// TCP over IPv4, blocking: meant for a thread of its own.
#pragma once

namespace engine {

struct NetError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

/// An open connection. One thread may read while another writes; destroy it only when both are done:
/// Shutdown(), wait for the reading thread, then let go of the stream. When what was written doesn't reach the other
/// side within 15 s, the line is dead, and reading throws.
class TcpStream {
 public:
  /// Blocks for the name look-up and then at most `timeout` seconds. Throws NetError;
  /// "Connect timeout host:port" when time is up, `stop` is asked for, or the host has no IPv4 address.
  static TcpStream Connect(const std::string& host, int port, double timeout = 15, std::stop_token stop = {});

  TcpStream(TcpStream&& other) noexcept : _socket(std::exchange(other._socket, -1)) {}
  TcpStream& operator=(TcpStream&& other) noexcept;
  ~TcpStream();

  /// Waits for the first bytes; 0 = closed by the peer or shut down here. Throws NetError.
  std::size_t Read(std::span<std::uint8_t> into);
  /// All of them. Throws NetError, also when the peer takes nothing for 10 s.
  void Write(std::span<const std::uint8_t> bytes);
  void Shutdown();  // from any thread: ends the connection and wakes the reader

 private:
  explicit TcpStream(int socket);
  friend class TcpListener;

  int _socket;
};

/// Accepts connections from this machine only: for tests and stand-in servers.
class TcpListener {
 public:
  explicit TcpListener(int port = 0);  // 0 = any free port. Throws NetError
  ~TcpListener();
  TcpListener(const TcpListener&) = delete;
  TcpListener& operator=(const TcpListener&) = delete;

  int Port() const { return _port; }
  std::optional<TcpStream> Accept();  // waits; none after Shutdown
  void Shutdown();                    // from any thread

 private:
  int _socket, _port;
};

}  // namespace engine
