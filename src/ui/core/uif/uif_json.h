// Reads layout files.
#pragma once
#include "ui/core/uif/uif_file.h"

namespace QelUifJson {

// None when the text doesn't begin with an object. Throws std::runtime_error, with the place, for a malformed one.
std::optional<QelUifFile> ParseFile(std::string_view text);

// From the packs. None, and one line in the log, when it is missing or broken: `broken` comes before the reason.
std::optional<QelUifFile> Load(std::string_view path, std::string_view missing, std::string_view broken);

}  // namespace QelUifJson
