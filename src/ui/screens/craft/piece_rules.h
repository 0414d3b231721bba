// What both windows of the chaotic exchange know about pieces and about the server's answer.
#pragma once

namespace PieceRules {

bool IsGem(uint32_t itemId);  // what can be exchanged
bool IsUniqueItem(uint32_t itemId);
bool Succeeded(uint8_t op);
void TellResult(uint8_t op, uint32_t reqCoins);

}  // namespace PieceRules
