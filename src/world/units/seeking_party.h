#pragma once

class QelNameplate;

// Who looks for a party says so above the head.
namespace QelSeekingParty {

constexpr uint8_t NeedNone = 1, NeedSeeking = 2, NeedMembers = 3;
constexpr bool IsSeeking(uint8_t needParty) { return needParty == NeedSeeking || needParty == NeedMembers; }

void Show(int16_t socketId, uint8_t needParty);  // of the own character or another player
void ClearOverhead(int16_t socketId);

void ApplyNeedParty(QelNameplate& plate, uint8_t needParty, int level);
std::string FormatInfo(int level);  // which levels would fit

}  // namespace QelSeekingParty
