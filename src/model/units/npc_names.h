#pragma once

std::string QelNpcName(int32_t protoId);  // of a kind of unit, as the player reads it; empty when the tables have none
