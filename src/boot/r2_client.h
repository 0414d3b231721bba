// The patch server, where the content comes from. Every request to it carries the access token.
//   auto spec = QelR2Client::Get("patch/android/manifest.json");
//   spec.timeout = 20;
//   _request = Http::Send(std::move(spec));
#pragma once
#include "engine/platform/http.h"

namespace QelR2Client {

inline constexpr const char* kPatchHeader = "X-Vorneth";

bool Enabled();                               // there is a patch server
std::string PublicUrl(std::string_view key);  // of a file there; a full address stays as it is
void Authorize(engine::HttpSpec& spec);       // adds the token
engine::HttpSpec Get(std::string_view key, std::string destFile = "");

}  // namespace QelR2Client
