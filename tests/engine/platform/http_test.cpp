/*
 * Runs the HTTP client against servers on this machine. Server answers plain requests from a
 * thread with bytes fixed beforehand, and SecureServer runs openssl as a child process that serves
 * files. Fetch sends a request and waits for its end, after which the cases compare body, headers
 * and error text, and look at what the server received.
 */
#include "engine/platform/http.h"

#include <doctest/doctest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

#include "engine/base/text.h"
#include "engine/base/threads.h"
#include "engine/platform/files.h"
#include "engine/platform/tcp_stream.h"
#include "support/temp_folder.h"

using namespace engine;

namespace {

/// Answers each path with fixed bytes and closes. A path without an answer is left hanging.
class Server {
 public:
  explicit Server(std::map<std::string, std::string, std::less<>> answers) : _answers(std::move(answers)) {
    _worker = Worker("Server", [this](std::stop_token) {
      while (auto stream = _listener.Accept()) Serve(std::move(*stream));
    });
  }
  // Makes Accept return nothing, which ends the thread's loop; without it the worker could never
  // be joined.
  ~Server() { _listener.Shutdown(); }

  std::string Url(std::string_view path) const { return fmt::format("http://127.0.0.1:{}{}", _listener.Port(), path); }
  // Returns a copy made under the lock, since the server's thread may write the next request
  // meanwhile.
  std::string LastRequest() {
    std::lock_guard lock(_mutex);
    return _request;
  }

 private:
  void Serve(TcpStream stream) {
    std::string request;
    std::array<std::uint8_t, 4096> buffer;
    // A request may arrive in pieces; an empty line ends its headers. Bodies aren't read, as no
    // case sends one.
    while (request.find("\r\n\r\n") == request.npos) {
      const std::size_t n = stream.Read(buffer);
      if (n == 0) return;
      request.append(buffer.begin(), buffer.begin() + std::ptrdiff_t(n));
    }
    {
      std::lock_guard lock(_mutex);
      _request = request;
    }
    // The second word of "GET /ok HTTP/1.1" is the path.
    const auto answer = _answers.find(Split(request, " ").at(1));
    if (answer == _answers.end()) {
      // Kept open, since a closed connection would be an error at once and not a timeout. The
      // thread is free for the next client.
      _hanging.push_back(std::move(stream));
    } else {
      stream.Write({reinterpret_cast<const std::uint8_t*>(answer->second.data()), answer->second.size()});
      stream.Shutdown();
    }
  }

  std::map<std::string, std::string, std::less<>> _answers;
  std::mutex _mutex;
  std::string _request;
  std::vector<TcpStream> _hanging;
  TcpListener _listener;
  // Stays the last member, so it is destroyed first and the thread ends while all that it uses
  // still exists.
  Worker _worker;
};

// Each header must bring its own line end, because the empty line before the body follows them
// directly.
std::string Answer(std::string_view status, std::string_view headers, std::string_view body) {
  return fmt::format("HTTP/1.1 {}\r\nConnection: close\r\nContent-Length: {}\r\n{}\r\n{}", status, body.size(), headers,
                     body);
}

std::unique_ptr<HttpRequest> Fetch(HttpSpec spec) {
  auto request = Http::Send(std::move(spec));
  // Gives up after 2000 * 5 ms, so about 10 seconds; the REQUIRE then fails instead of the test
  // hanging.
  for (int i = 0; i < 2000 && !request->Done(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(5));
  REQUIRE(request->Done());
  return request;
}

}  // namespace

TEST_CASE("HTTP against a local server") {
  TempFolder folder;
  Server server({{"/ok", Answer("200 OK", "ETag: \"7\"\r\n", "hello")},
                 {"/moved", Answer("302 Found", "Location: /ok\r\nETag: old\r\n", "not this")},
                 {"/loop", Answer("302 Found", "Location: /loop\r\n", "")},
                 {"/missing", Answer("404 Not Found", "", "page")},
                 {"/cut", "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nonly this"},
                 {"/local", Answer("302 Found", "Location: file:///etc/hostname\r\n", "")}});

  SUBCASE("a body, through a redirect") {
    const auto request = Fetch({.url = server.Url("/moved"), .headers = {{"X-Token", "abc"}}});
    CHECK(request->Ok());
    CHECK(request->Status() == 200);
    CHECK(request->Body() == "hello");
    // Found whatever the case of its name, and taken from the last answer: the redirect had sent
    // "old".
    CHECK(request->Header("etag") == "\"7\"");
    CHECK(request->Received() == 5);
    // The last request is the one after the redirect, so the header went along to the new address.
    CHECK(server.LastRequest().find("X-Token: abc\r\n") != std::string::npos);
  }
  SUBCASE("headers alone") {
    const auto request = Fetch({.url = server.Url("/ok"), .head = true});
    CHECK(request->Ok());
    // The length that a body would have, though none comes.
    CHECK(request->Header("Content-Length") == "5");
    CHECK(request->Body() == "");
    CHECK(server.LastRequest().starts_with("HEAD /ok"));
  }
  SUBCASE("into a file") {
    const auto request = Fetch({.url = server.Url("/ok"), .toFile = folder / "pack"});
    CHECK(request->Ok());
    CHECK(Files::Read(folder / "pack") == "hello");
  }
  SUBCASE("failures have a reason") {
    struct Row {
      HttpSpec spec;
      std::string reason;
    };
    // Only a part of each error is compared. "/cut" promises 100 bytes and sends the 9 of "only
    // this", so 91 remain; "/hang" has no answer, so it is left open. For the last row any error
    // will do.
    for (const auto& [spec, reason] :
         std::initializer_list<Row>{{{.url = server.Url("/missing")}, "HTTP status 404"},
                                    {{.url = server.Url("/loop")}, "Maximum (8) redirects followed"},
                                    {{.url = server.Url("/cut")}, "91 bytes remaining"},
                                    {{.url = server.Url("/hang"), .timeout = 0.1}, "timed out"},
                                    {{.url = server.Url("/local")}, "not supported"},
                                    {{.url = server.Url("/ok"), .toFile = "/dev/full"}, "No space left"},
                                    {{.url = server.Url("/ok"), .toFile = folder / "a/b"}, "No such file"},
                                    {{.url = ""}, ""}}) {
      CAPTURE(spec.url);
      const auto request = Fetch(spec);
      CHECK(!request->Ok());
      CHECK(!request->Error().empty());
      CAPTURE(request->Error());
      CHECK(ContainsFold(request->Error(), reason));
    }
  }
  SUBCASE("destroyed on its way") {
    // The request is destroyed while the server still holds it, and must not touch the file
    // afterwards, when the next one writes there.
    Http::Send({.url = server.Url("/hang"), .toFile = folder / "pack"}).reset();
    CHECK(Fetch({.url = server.Url("/ok"), .toFile = folder / "pack"})->Ok());  // the same file, at once
    CHECK(Files::Read(folder / "pack") == "hello");
  }
}

namespace {

/// An HTTPS server whose answers are the files of a folder.
class SecureServer {
 public:
  explicit SecureServer(const std::string& folder) {
    REQUIRE(std::system(("cd " + folder +
                         " && openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:P-256 -nodes -keyout key.pem "
                         "-out cert.pem -subj /CN=127.0.0.1 -addext subjectAltName=IP:127.0.0.1 2> /dev/null")
                            .c_str()) == 0);
    // The system picks a free port; the listener is gone at the end of the statement, so openssl
    // can take it over.
    port = TcpListener().Port();
    // Output still in the buffers would be copied into the child and come out twice.
    std::fflush(nullptr);
    _process = fork();
    if (_process == 0) {
      const std::string address = fmt::format("127.0.0.1:{}", port);
      if (chdir(folder.c_str()) == 0 && freopen("/dev/null", "w", stdout) && freopen("/dev/null", "w", stderr))
        execlp("openssl", "openssl", "s_server", "-accept", address.c_str(), "-cert", "cert.pem", "-key", "key.pem",
               "-HTTP", nullptr);
      // Reached only if something above failed. Plain exit would run the exit handlers of the test
      // program in the child as well.
      _exit(1);
    }
  }
  ~SecureServer() {
    kill(_process, SIGKILL);
    // Collects the dead child, which would otherwise stay behind as a zombie.
    waitpid(_process, nullptr, 0);
  }

  int port;

 private:
  pid_t _process;
};

}  // namespace

TEST_CASE("HTTPS: only trusted servers, and no way back to HTTP") {
  TempFolder folder;
  Server plain({{"/ok", Answer("200 OK", "", "in the clear")}});
  SecureServer secure(folder.Path());
  // With -HTTP openssl sends a file just as it is, so it holds a whole answer with status and
  // headers.
  Files::Write(folder / "ok", Answer("200 OK", "", "safe"));
  Files::Write(folder / "away", Answer("302 Found", "Location: " + plain.Url("/ok") + "\r\n", ""));
  const auto url = [&](std::string_view path) { return fmt::format("https://127.0.0.1:{}{}", secure.port, path); };

  std::unique_ptr<HttpRequest> request;
  // Until openssl listens, connecting fails; any other error means that it is up. 200 tries with
  // 20 ms between them give it at least 4 seconds.
  for (int i = 0; i < 200 && (!request || ContainsFold(request->Error(), "connect to"));
       ++i) {  // until the server is up
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    request = Fetch({.url = url("/ok")});
  }
  // The certificate is signed by itself, so nobody vouches for it until it becomes the trust file.
  CHECK(ContainsFold(request->Error(), "certificate"));

  Http::SetTrustFile(folder / "cert.pem");
  CHECK(Fetch({.url = url("/ok")})->Body() == "safe");
  request = Fetch({.url = url("/away")});
  CHECK(!request->Ok());
  CHECK(request->Error() == "Redirect from https to " + plain.Url("/ok") + " refused");
  // The plain server never saw a request: the redirect is refused before anything is sent.
  CHECK(plain.LastRequest() == "");
  Http::SetTrustFile("");
}
