/*
 * Downloads into a ".tmp" file beside the target and moves it into place once the request has
 * succeeded. The constructor starts the request, the caller polls, and Finish does the move. If
 * the start fails there is no request: Running is false at once, and Finish returns false with the
 * error kept.
 */
#include "boot/file_download.h"

#include "boot/r2_client.h"
#include "engine/base/clock.h"
#include "engine/platform/files.h"
#include "kit/engine.h"

namespace {

constexpr double kSampleEvery = 0.3;

}  // namespace

FileDownload::FileDownload(std::string_view key, std::string file) : _file(std::move(file)), _sampledAt(Clock::Real()) {
  try {
    Files::MakeFolderFor(_file);
    _request = Http::Send(QelR2Client::Get(key, Unfinished()));
  } catch (const FileError& error) {
    _error = error.what();
  }
}

FileDownload::~FileDownload() {
  // The request is let go before the file it writes to is deleted.
  _request.reset();
  try {
    Files::Delete(Unfinished());
  } catch (const FileError&) {  // the next download replaces it
  }
}

float FileDownload::Progress() const { return _request ? std::max(_request->Progress(), 0.f) : 0; }

std::optional<std::string> FileDownload::Speed() {
  // Gives the mean since the last sample, not since the start: 393216 bytes in 0.3 s are 1310720 a
  // second, "1.25 MB/s". A call that comes too early leaves the sample as it was.
  double passed = Clock::Real() - _sampledAt;
  if (!_request || passed < kSampleEvery) return {};
  auto received = _request->Received();
  _sampledAt += passed;
  return FormatSpeed(double(received - std::exchange(_sampled, received)) / passed);
}

bool FileDownload::Finish() {
  if (!_request) return false;
  _error = _request->Error();
  try {
    if (_request->Ok()) Files::Move(Unfinished(), _file);
  } catch (const FileError& error) {
    // A file that arrived but can't be moved counts as a failure too.
    _error = error.what();
  }
  return _error.empty();
}

// 1536 gives "1.5 KB/s", 512 gives "512 B/s", and less than one byte "0 KB/s".
std::string FormatSpeed(double bytesPerSecond) {
  constexpr double kKb = 1024, kMb = kKb * 1024;
  if (bytesPerSecond >= kMb) return fmt::format("{:.2f} MB/s", bytesPerSecond / kMb);
  if (bytesPerSecond >= kKb) return fmt::format("{:.1f} KB/s", bytesPerSecond / kKb);
  return bytesPerSecond < 1 ? "0 KB/s" : fmt::format("{} B/s", int(bytesPerSecond));
}
