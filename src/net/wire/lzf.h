#pragma once

namespace QelLzf {
// Unpacks LZF data that must give exactly `size` bytes; none when it doesn't.
std::optional<std::vector<uint8_t>> Decompress(std::span<const uint8_t> input, size_t size);
}  // namespace QelLzf
