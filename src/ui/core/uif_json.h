// Reads layout files.
#pragma once
#include "ui/core/uif_file.h"

namespace QelUifJson {

// None when the text doesn't begin with an object. Throws std::runtime_error, with the place, for a malformed one.
std::optional<QelUifFile> ParseFile(std::string_view text);

}  // namespace QelUifJson
