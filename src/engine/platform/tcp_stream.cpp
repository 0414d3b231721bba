/*
 * Wraps POSIX sockets: TcpStream is a connection over IPv4, TcpListener accepts them on the
 * loopback address. Connect works without blocking so that it can keep to a time limit and heed a
 * stop, then makes the socket blocking for Read and Write. Each object owns its descriptor and
 * closes it in its destructor; Shutdown only ends the traffic, so another thread still inside a
 * call wakes up with a valid descriptor.
 */
#include "engine/platform/tcp_stream.h"

#include <fcntl.h>
#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

namespace engine {
namespace {

constexpr timeval kWriteTimeout{10, 0};  // a peer that reads nothing must not stop the program for ever
constexpr unsigned kDeadLineMs = 15000;  // the system itself would try for a quarter of an hour

[[noreturn]] void Fail(int reason) { throw NetError(std::generic_category().message(reason)); }

std::optional<sockaddr_in> Resolve(const std::string& host, int port) {
  addrinfo hints{};
  hints.ai_family = AF_INET;
  hints.ai_socktype = SOCK_STREAM;
  addrinfo* found = nullptr;
  const int error = getaddrinfo(host.c_str(), nullptr, &hints, &found);
  // Connect reports this case like a timeout; other look-up errors throw here with their own
  // message.
  if (error == EAI_NODATA || error == EAI_ADDRFAMILY) return {};  // the host is known, but not under IPv4
  if (error != 0) throw NetError(host + ": " + gai_strerror(error));
  sockaddr_in address;
  // Only the first address found is used. It is copied because freeaddrinfo releases the list it
  // lies in.
  std::memcpy(&address, found->ai_addr, sizeof address);
  address.sin_port = htons(std::uint16_t(port));
  freeaddrinfo(found);
  return address;
}

// Waits in slices of at most 100 ms, so a stop is noticed about that soon: a timeout of 0.25 s
// takes slices of 100, 100 and 50. The steady clock isn't moved when the system time is set.
bool WaitUntilConnected(int socket, double timeout, const std::stop_token& stop) {
  using std::chrono::steady_clock, std::chrono::milliseconds;
  const auto end = steady_clock::now() + std::chrono::duration<double>(timeout);
  while (!stop.stop_requested()) {
    // Rounded up, so that a rest below a millisecond still waits instead of spinning.
    const auto left = std::chrono::ceil<milliseconds>(end - steady_clock::now());
    pollfd waiting{socket, POLLOUT, 0};
    const int ready = ::poll(&waiting, 1, int(std::clamp(left, milliseconds(0), milliseconds(100)).count()));
    // A refused connection makes the socket ready too, so true means only that the attempt is
    // over; Connect then asks for its result.
    if (ready > 0) return true;
    if (left.count() <= 0 || (ready < 0 && errno != EINTR)) return false;
  }
  return false;
}

sockaddr_in Loopback(int port) {
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(std::uint16_t(port));
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  return address;
}

}  // namespace

TcpStream::TcpStream(int socket) : _socket(socket) {
  // `errno` still holds the reason from the call that gave the socket.
  if (_socket < 0) Fail(errno);
  const int on = 1;
  ::setsockopt(_socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
  ::setsockopt(_socket, SOL_SOCKET, SO_SNDTIMEO, &kWriteTimeout, sizeof kWriteTimeout);
  ::setsockopt(_socket, IPPROTO_TCP, TCP_USER_TIMEOUT, &kDeadLineMs, sizeof kDeadLineMs);
}

TcpStream& TcpStream::operator=(TcpStream&& other) noexcept {
  // The old socket moves to `other` and is closed when that is destroyed.
  std::swap(_socket, other._socket);
  return *this;
}

TcpStream::~TcpStream() {
  if (_socket >= 0) ::close(_socket);
}

TcpStream TcpStream::Connect(const std::string& host, int port, double timeout, std::stop_token stop) {
  const std::string late = fmt::format("Connect timeout {}:{}", host, port);
  const auto address = Resolve(host, port);
  if (!address) throw NetError(late);
  // From here on the stream owns the socket, so each throw below closes it.
  TcpStream stream(::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0));
  if (::connect(stream._socket, reinterpret_cast<const sockaddr*>(&*address), sizeof *address) != 0) {
    // The normal answer of a socket that doesn't block: the attempt goes on in the background.
    if (errno != EINPROGRESS) Fail(errno);
    if (!WaitUntilConnected(stream._socket, timeout, stop)) throw NetError(late);
    int error = 0;
    socklen_t size = sizeof error;
    ::getsockopt(stream._socket, SOL_SOCKET, SO_ERROR, &error, &size);
    if (error != 0) Fail(error);
  }
  ::fcntl(stream._socket, F_SETFL, ::fcntl(stream._socket, F_GETFL) & ~O_NONBLOCK);
  return stream;
}

// `into` must not be empty, since the 0 it gives would look like the end of the connection.
std::size_t TcpStream::Read(std::span<std::uint8_t> into) {
  for (;;) {
    const ssize_t n = ::recv(_socket, into.data(), into.size(), 0);
    if (n >= 0) return std::size_t(n);
    if (errno != EINTR) Fail(errno);
  }
}

void TcpStream::Write(std::span<const std::uint8_t> bytes) {
  while (!bytes.empty()) {
    // May take only a part, so the loop sends the rest, and the time limit starts anew with each
    // call. Without MSG_NOSIGNAL, a connection closed by the peer would end the program with
    // SIGPIPE.
    const ssize_t n = ::send(_socket, bytes.data(), bytes.size(), MSG_NOSIGNAL);
    if (n >= 0) {
      bytes = bytes.subspan(std::size_t(n));
    } else if (errno != EINTR) {
      // A send that runs into SO_SNDTIMEO reports EAGAIN, which would read oddly in a message. The
      // reason is kept before Shutdown can change `errno`.
      const int reason = errno == EAGAIN ? ETIMEDOUT : errno;
      Shutdown();  // half of it may be out: what came next would be read as nonsense
      Fail(reason);
    }
  }
}

void TcpStream::Shutdown() { ::shutdown(_socket, SHUT_RDWR); }

TcpListener::TcpListener(int port) : _socket(::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
  // Lets a port be bound again while old connections on it are still winding down.
  const int on = 1;
  ::setsockopt(_socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
  sockaddr_in address = Loopback(port);
  socklen_t size = sizeof address;
  auto* plain = reinterpret_cast<sockaddr*>(&address);
  // getsockname fills in the port that the system chose when 0 was asked for.
  if (::bind(_socket, plain, size) != 0 || ::listen(_socket, 16) != 0 || ::getsockname(_socket, plain, &size) != 0) {
    // Kept before close can change it. The socket is closed by hand, as a constructor that throws
    // runs no destructor.
    const int reason = errno;
    ::close(_socket);
    throw NetError(fmt::format("Port {}: {}", port, std::generic_category().message(reason)));
  }
  _port = ntohs(address.sin_port);
}

TcpListener::~TcpListener() { ::close(_socket); }

std::optional<TcpStream> TcpListener::Accept() {
  for (;;) {
    const int socket = ::accept4(_socket, nullptr, nullptr, SOCK_CLOEXEC);
    if (socket >= 0) return TcpStream(socket);
    // An interruption, or a peer that gave up before it was accepted, is no reason to end; other
    // errors, such as the one after Shutdown, are.
    if (errno != EINTR && errno != ECONNABORTED) return {};
  }
}

void TcpListener::Shutdown() { ::shutdown(_socket, SHUT_RDWR); }

}  // namespace engine
