// HTTP and HTTPS in the background. Ask a request once a frame whether it is done; destroying it cancels it.
//   _request = Http::Send({.url = address, .timeout = 20});
//   co_await Until([this] { return _request->Done(); });
//   if (_request->Ok()) Show(_request->Body());
#pragma once

namespace engine {

struct HttpSpec {
  std::string url;
  bool head = false;   // asks for the headers alone
  double timeout = 0;  // seconds for the whole transfer; 0 = as long as bytes keep coming
  int maxRedirects = 8;
  std::vector<std::pair<std::string, std::string>> headers;
  // Takes the body instead of Body(), however large. What a failed request leaves there is incomplete.
  std::string toFile;
};

class HttpRequest;

namespace Http {

/// Redirects are followed, but never from https to http. Every failure, also of writing the file, ends in Error().
std::unique_ptr<HttpRequest> Send(HttpSpec spec);

/// For requests sent from now on: a file with the certificates to trust instead of the system's.
void SetTrustFile(std::string file);

}  // namespace Http

class HttpRequest {
 public:
  ~HttpRequest();

  bool Done() const;
  std::int64_t Received() const;  // bytes of the body so far
  float Progress() const;         // 0 to 1; below 0 as long as the length is unknown

  // The result, empty until Done().
  bool Ok() const;            // the answer arrived whole, with a status below 400
  int Status() const;         // 0 without an answer
  std::string Error() const;  // why it isn't Ok
  std::string Body() const;
  std::string Header(std::string_view name) const;  // any case; empty when absent

 private:
  explicit HttpRequest(std::shared_ptr<class HttpTransfer> transfer);
  friend std::unique_ptr<HttpRequest> Http::Send(HttpSpec spec);

  std::shared_ptr<HttpTransfer> _transfer;
};

}  // namespace engine
