/*
 * Carries an NPC menu, whose flag decides which fields follow the event id.
 */
#include "net/records/select_msg_packet.h"

void QelSelectMsgPacket::Fields(QelRecordIo& io) {
  io(Flag, EventSid);
  switch (Flag) {
    case 2:
    case 3:
    case 19:
    case 20: {
      io(QuestId, HeaderTextId);
      io.As<uint8_t>(ButtonCount);
      // The announced count may exceed the array, so the ids pass through a vector and only the
      // first twelve are kept.
      std::vector<int32_t> ids(ButtonTextIds.begin(), ButtonTextIds.end());
      io.Rows(ids, ButtonCount, 4);
      std::copy_n(ids.begin(), std::min(ids.size(), ButtonTextIds.size()), ButtonTextIds.begin());
      break;
    }
    case 4:
    case 5:
      ButtonCount = 2;
      io(QuestId, HeaderTextId, ButtonTextIds[0], ButtonTextIds[1]);
      break;
    case 21: io(QuestId, HeaderTextId, CategoryType); break;
  }
}
