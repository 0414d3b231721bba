/*
 * Turns file keys into requests to the configured patch server; the caller may still change the
 * spec before sending it.
 */
#include "boot/r2_client.h"

#include "boot/client_config.h"
#include "engine/base/text.h"
#include "kit/engine.h"

bool QelR2Client::Enabled() { return !Config().patchUrl.empty(); }

std::string QelR2Client::PublicUrl(std::string_view key) {
  if (BeginsFold(key, "https://") || BeginsFold(key, "http://")) return std::string(key);
  // Trimming both sides leaves exactly one slash between the base address and the key.
  return TrimEnd(Config().patchUrl, "/") + "/" + TrimStart(key, "/");
}

void QelR2Client::Authorize(HttpSpec& spec) { spec.headers.emplace_back(kPatchHeader, Config().patchToken); }

HttpSpec QelR2Client::Get(std::string_view key, std::string destFile) {
  HttpSpec spec{.url = PublicUrl(key), .toFile = std::move(destFile)};
  Authorize(spec);
  return spec;
}
