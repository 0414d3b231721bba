/*
 * Runs all requests on one worker thread with curl's multi interface. Http::Send queues an
 * HttpTransfer and wakes the worker, which starts it, lets curl call back with headers and body,
 * and stores the outcome before it sets `done`. HttpRequest only looks at the transfer: until
 * `done` it may read nothing but the atomic fields. Both sides hold the transfer by shared
 * pointer, so a request can be destroyed at any time; that sets `cancelled`, and the worker clears
 * up later.
 */
#include "engine/platform/http.h"

#include <curl/curl.h>

#include "engine/base/background.h"
#include "engine/base/text.h"
#include "engine/base/threads.h"
#include "engine/platform/files.h"

namespace engine {
namespace {

// Silence is less than one byte a second over this whole time. It ends a stalled transfer even
// when the spec sets no timeout.
constexpr long kConnectTimeout = 30, kSilenceTimeout = 60;  // seconds
constexpr std::size_t kLargestBody = 64 << 20;              // in memory; more goes to a file

}  // namespace

/// One request on its way. The atomic fields are shared; all others belong to the worker until `done`, then to whoever
/// asks.
class HttpTransfer {
 public:
  // Opens the file already on the sender's thread. A failure stays in `error`, and Carrier::Send
  // then never starts the transfer.
  explicit HttpTransfer(HttpSpec newSpec, std::string trustFile)
      : spec(std::move(newSpec)), _trustFile(std::move(trustFile)) {
    if (spec.toFile.empty()) return;
    try {
      _file = std::make_unique<FileWriter>(spec.toFile);
    } catch (const FileError& failure) {
      error = failure.what();
    }
  }

  const HttpSpec spec;
  std::atomic<bool> done = false, cancelled = false;
  std::atomic<std::int64_t> received = 0, total = -1;
  int status = 0;
  std::string error, body;
  FoldMap<std::string> headers;

  // Runs on the worker. curl gets `this` as a bare pointer, so the transfer must outlive the
  // handle; the carrier's list of active ones sees to that.
  CURL* Start() {
    _easy.reset(curl_easy_init());
    CURL* easy = _easy.get();
    // curl_easy_setopt is variadic and can't convert its argument, hence the exact long values
    // below. The timeout is rounded up, because 0.0004 seconds cut to 0 ms would mean no limit at
    // all.
    const auto set = [easy](CURLoption option, auto value) { curl_easy_setopt(easy, option, value); };
    set(CURLOPT_PRIVATE, this);
    set(CURLOPT_URL, spec.url.c_str());
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, long(spec.maxRedirects));
    set(CURLOPT_NOBODY, long(spec.head));
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_QUICK_EXIT, 1L);  // a cancelled name look-up must not hold up the others
    set(CURLOPT_TIMEOUT_MS, long(std::ceil(spec.timeout * 1000)));
    set(CURLOPT_CONNECTTIMEOUT, kConnectTimeout);
    set(CURLOPT_LOW_SPEED_LIMIT, 1L);
    set(CURLOPT_LOW_SPEED_TIME, kSilenceTimeout);
    set(CURLOPT_ERRORBUFFER, _reason);
    if (!_trustFile.empty()) set(CURLOPT_CAINFO, _trustFile.c_str());
    // Appending returns the head of the list, so ownership is let go and taken again each time.
    // curl doesn't copy the list: it has to live as long as the handle.
    for (const auto& [name, value] : spec.headers)
      _lines.reset(curl_slist_append(_lines.release(), (name + ": " + value).c_str()));
    set(CURLOPT_HTTPHEADER, _lines.get());
    set(
        CURLOPT_PREREQFUNCTION,
        +[](void* self, char*, char*, int, int) { return static_cast<HttpTransfer*>(self)->TakeRequest(); });
    set(CURLOPT_PREREQDATA, this);
    set(
        CURLOPT_HEADERFUNCTION, +[](char* data, std::size_t, std::size_t size, void* self) {
          // curl passes one header line a call, and its item size is always 1, so the third
          // argument is the length in bytes.
          static_cast<HttpTransfer*>(self)->TakeHeader({data, size});
          return size;
        });
    set(CURLOPT_HEADERDATA, this);
    set(
        CURLOPT_WRITEFUNCTION, +[](char* data, std::size_t, std::size_t size, void* self) {
          // Any count other than the one given makes curl break off the transfer.
          return static_cast<HttpTransfer*>(self)->TakeBody({data, size}) ? size : 0;
        });
    set(CURLOPT_WRITEDATA, this);
    return easy;
  }

  CURL* Easy() const { return _easy.get(); }

  void Finish(CURLcode result) {
    long code = 0;
    curl_easy_getinfo(_easy.get(), CURLINFO_RESPONSE_CODE, &code);
    status = int(code);
    // A reason noted by a callback goes first, since curl then reports only that the callback
    // stopped it. "The answer is too large" thus isn't replaced by a general write error.
    if (error.empty() && result != CURLE_OK) error = *_reason ? _reason : curl_easy_strerror(result);
    if (error.empty() && status >= 400) error = fmt::format("HTTP status {}", status);
    try {
      // Only a good answer is worth flushing, and a full disk found here still turns it into a
      // failure.
      if (_file && error.empty()) _file->Finish();
    } catch (const FileError& failure) {
      error = failure.what();
    }
    Release();
  }

  // The order matters. The handle goes before the lines it points to, and the file is closed
  // before `done`, so whoever sees `done` finds it complete. No result may be written after that.
  void Release() {
    _easy.reset();
    _lines.reset();
    _file.reset();
    done = true;
    _pending.reset();
  }

 private:
  // Called before each request of a chain of redirects.
  int TakeRequest() {
    const char* url = "";
    curl_easy_getinfo(_easy.get(), CURLINFO_EFFECTIVE_URL, &url);
    const bool secure = BeginsFold(url, "https:");
    // `_secure` tells of the request before this one and starts as false, so the first may use
    // either scheme. From http to https is fine; https and then http stops before the request is
    // sent.
    if (_secure && !secure) error = fmt::format("Redirect from https to {} refused", url);
    _secure = secure;
    return error.empty() ? CURL_PREREQFUNC_OK : CURL_PREREQFUNC_ABORT;
  }

  void TakeHeader(std::string_view line) {
    if (line.starts_with("HTTP/")) headers.clear();  // the next answer of a chain of redirects
    // Only the first colon divides: "Date: 10:20:30" keeps "10:20:30" whole. The status line and
    // the blank last line have none, and of a repeated header the last value stays.
    if (const std::size_t colon = line.find(':'); colon != line.npos)
      headers[Trim(line.substr(0, colon))] = Trim(line.substr(colon + 1));
  }

  // Catches everything, because an exception must not pass through curl's C code.
  bool TakeBody(std::string_view data) try {
    if (cancelled) return false;
    // Stays -1 when the server names no length, which Progress() shows as unknown.
    curl_off_t length = -1;
    curl_easy_getinfo(_easy.get(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
    total = length;
    received += std::int64_t(data.size());
    if (_file)
      _file->Write(data);
    else if (body.size() + data.size() > kLargestBody)
      throw FileError("The answer is too large");
    else
      body += data;
    return true;
  } catch (const std::exception& failure) {
    error = failure.what();
    return false;
  }

  struct Free {
    void operator()(CURL* easy) const { curl_easy_cleanup(easy); }
    void operator()(curl_slist* list) const { curl_slist_free_all(list); }
  };
  std::string _trustFile;
  std::unique_ptr<FileWriter> _file;
  std::unique_ptr<curl_slist, Free> _lines;
  // Declared after the lines, so that destruction too frees the handle first.
  std::unique_ptr<CURL, Free> _easy;
  char _reason[CURL_ERROR_SIZE] = "";
  bool _secure = false;
  std::optional<Background::Pending> _pending{std::in_place};
};

namespace {

/// The thread that carries all transfers.
class Carrier {
 public:
  static Carrier& Instance() {
    static Carrier carrier;
    return carrier;
  }

  std::shared_ptr<HttpTransfer> Send(HttpSpec spec) {
    // The lock also covers the trust file, which each transfer copies: a later SetTrustFile leaves
    // those already sent as they are.
    std::lock_guard lock(_mutex);
    auto transfer = std::make_shared<HttpTransfer>(std::move(spec), _trustFile);
    if (transfer->error.empty())
      _new.push_back(transfer);
    else
      transfer->Release();
    Wake();
    return transfer;
  }

  void SetTrustFile(std::string file) {
    std::lock_guard lock(_mutex);
    _trustFile = std::move(file);
  }

  // The one call on the multi handle that other threads may make. A wake-up between two polls
  // isn't lost: the next poll returns at once.
  void Wake() { curl_multi_wakeup(_multi); }

 private:
  Carrier() {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    _multi = curl_multi_init();
    // Comes last, since the thread uses the multi handle from its first round.
    _worker = Worker("Http", [this](std::stop_token stop) { Run(stop); });
  }
  ~Carrier() {
    _worker.Stop();
    curl_multi_cleanup(_multi);
  }

  void Run(std::stop_token stop) {
    // Without this a stop could wait out the poll, up to a second.
    const std::stop_callback wake(stop, [this] { Wake(); });
    while (!stop.stop_requested()) {
      StartNew();
      std::erase_if(_active, [this](const auto& transfer) {
        // End returns true just to serve here: a cancelled transfer is ended and dropped from the
        // list in one step.
        return transfer->cancelled && End(*transfer, CURLE_ABORTED_BY_CALLBACK);
      });
      int running = 0;
      // Doesn't block. The callbacks of all transfers run inside this call, so a slow one holds up
      // the rest.
      curl_multi_perform(_multi, &running);
      EndFinished();
      curl_multi_poll(_multi, nullptr, 0, 1000, nullptr);
    }
    // Whoever still asks sees these as done, with an error.
    for (const auto& transfer : _active) End(*transfer, CURLE_ABORTED_BY_CALLBACK);
    _active.clear();
  }

  void StartNew() {
    std::lock_guard lock(_mutex);
    for (auto& transfer : _new) {
      curl_multi_add_handle(_multi, transfer->Start());
      _active.push_back(std::move(transfer));
    }
    _new.clear();
  }

  void EndFinished() {
    int left = 0;
    while (const CURLMsg* message = curl_multi_info_read(_multi, &left)) {
      HttpTransfer* finished = nullptr;
      curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &finished);
      // Copied first, because removing the handle in End makes the message invalid.
      const CURLcode result = message->data.result;
      End(*finished, result);
      // This may destroy the transfer if its request is gone, so the pointer is only compared.
      std::erase_if(_active, [finished](const auto& transfer) { return transfer.get() == finished; });
    }
  }

  bool End(HttpTransfer& transfer, CURLcode result) {
    // The handle must leave the multi handle before Finish frees it.
    curl_multi_remove_handle(_multi, transfer.Easy());
    transfer.Finish(result);
    return true;
  }

  CURLM* _multi;
  std::mutex _mutex;  // guards the next two
  std::vector<std::shared_ptr<HttpTransfer>> _new;
  std::string _trustFile;
  std::vector<std::shared_ptr<HttpTransfer>> _active;  // the worker's own
  Worker _worker;
};

}  // namespace

std::unique_ptr<HttpRequest> Http::Send(HttpSpec spec) {
  // The constructor is private, out of reach for std::make_unique; this function is a friend.
  return std::unique_ptr<HttpRequest>(new HttpRequest(Carrier::Instance().Send(std::move(spec))));
}

void Http::SetTrustFile(std::string file) { Carrier::Instance().SetTrustFile(std::move(file)); }

HttpRequest::HttpRequest(std::shared_ptr<HttpTransfer> transfer) : _transfer(std::move(transfer)) {}

HttpRequest::~HttpRequest() {
  // Set before the wake-up, so that the worker finds it. Nobody waits here: a file may still
  // receive a block shortly afterwards.
  _transfer->cancelled = true;
  if (!Done()) Carrier::Instance().Wake();
}

bool HttpRequest::Done() const { return _transfer->done; }
std::int64_t HttpRequest::Received() const { return _transfer->received; }

float HttpRequest::Progress() const {
  // A finished request counts as 1 even if its length was never known. Otherwise 50 of 200 bytes
  // give 0.25, and a failed one stays where it stopped.
  if (Ok()) return 1;
  const std::int64_t total = _transfer->total;
  return total > 0 ? float(double(Received()) / double(total)) : -1;
}

// `done` is read first, here and below: it is what makes the worker's plain fields readable on
// this thread.
bool HttpRequest::Ok() const { return Done() && _transfer->error.empty(); }
int HttpRequest::Status() const { return Done() ? _transfer->status : 0; }
std::string HttpRequest::Error() const { return Done() ? _transfer->error : ""; }
std::string HttpRequest::Body() const { return Done() ? _transfer->body : ""; }

std::string HttpRequest::Header(std::string_view name) const {
  if (!Done()) return "";
  const auto found = _transfer->headers.find(name);
  return found == _transfer->headers.end() ? "" : found->second;
}

}  // namespace engine
