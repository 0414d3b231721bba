#pragma once

// CRC-32 as in IEEE 802.3.
namespace QelCrc32 {
uint32_t Compute(std::span<const uint8_t> bytes, uint32_t startVal);  // the bare register, without the final inversion
uint32_t ComputeIeee(std::span<const uint8_t> bytes);
}  // namespace QelCrc32
