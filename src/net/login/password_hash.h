#pragma once

// What the servers get in place of a password.
namespace QelPasswordHash {
std::string Hash(std::string_view password);  // only its first 36 bytes count
}
