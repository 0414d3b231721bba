#pragma once

// What is what for rays, sweeps and the character that walks.
namespace QelPhysicsLayers {

constexpr uint8_t Map = 8;   // ground and buildings
constexpr uint8_t Pawn = 9;  // the own character
constexpr uint8_t Npc = 10;  // units and warp gates

constexpr uint32_t MapMask = 1u << Map;
constexpr uint32_t StopsPawn = ~(1u << Pawn | 1u << Npc);  // the character walks through units

}  // namespace QelPhysicsLayers
