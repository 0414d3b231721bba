// The panel that stands while another player has not answered the request to trade. Its button withdraws the request.
//
//   QelTradeSendedHud::Hook();      // once; it follows the trade's state from then on
#pragma once

namespace QelTradeSendedHud {

void Hook();
void Unhook();
void Show(std::string_view partnerName);
void Hide();

}  // namespace QelTradeSendedHud
