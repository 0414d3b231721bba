// A file from the patch server. It takes its place only when it has arrived whole.
//
//   FileDownload download("packs/gamedata_ui", file);
//   for (; download.Running(); co_await NextFrame()) view.SetProgress(download.Progress());
//   if (!download.Finish()) LogWarning(download.Error());
#pragma once
#include "engine/platform/http.h"

class FileDownload {
 public:
  FileDownload(std::string_view key, std::string file);
  ~FileDownload();  // an unfinished one leaves nothing behind

  bool Running() const { return _request && !_request->Done(); }
  float Progress() const;              // 0 to 1
  std::optional<std::string> Speed();  // some three times a second: "1.25 MB/s"
  bool Finish();                       // puts the file in place. False: there is none, and Error tells why
  const std::string& Error() const { return _error; }

 private:
  std::string Unfinished() const { return _file + ".tmp"; }
  std::string _file, _error;
  std::unique_ptr<engine::HttpRequest> _request;
  double _sampledAt;
  std::int64_t _sampled = 0;
};

std::string FormatSpeed(double bytesPerSecond);
