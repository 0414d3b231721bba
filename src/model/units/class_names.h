#pragma once

std::string QelClassName(uint16_t classId);         // "Assassin"; empty for 0, which is none
std::string_view QelClassFamily(uint16_t classId);  // "Rogue" for an assassin; empty for an unknown class
