#pragma once

std::string QelClassName(uint16_t classId);  // "Assassin"; empty for 0, which is none
