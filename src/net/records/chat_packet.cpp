/*
 * Reads or writes a chat line whose layout depends on its type byte, so Type goes first and picks
 * the branch. Notices and kills have their own helpers.
 */
#include "net/records/chat_packet.h"

#include "net/records/ingress_state.h"
#include "net/wire/one_line.h"

using namespace QelChatType;

void QelChatPacket::Fields(QelRecordIo& io) {
  io(Type);
  switch (Type) {
    case Private:
      io(Nation, SenderId);
      OneLine(io, Sender, Message);
      if (io.Has(8, HasRankSymbols)) io(TovriksSymbol, PersonalSymbol, NameColor);
      break;
    case Quest:
    case Notice: Announcement(io); break;
    case Battle: Kill(io); break;
    case ChaosDestroy:
      io(Sender, Nation);
      // Only the name travels; the sentence is made here, once Sender is known.
      Message = Sender + " has been destroyed.";
      break;
    case Voice:
      if (io.Reading()) QelIngressState::Current().ApplyVoice(io.Body());
      break;
    default: {
      io(Nation, SenderId);
      OneLine(io, Sender, Message);
      const bool ranked = Type == General || Type == Party || Type == Shout || Type == Tovriks || Type == Alliance;
      if (ranked && io.Has(4, HasRankSymbols)) io(TovriksSymbol, PersonalSymbol);
    }
  }
  // Reached only when nothing above threw, so a line that broke off midway keeps false.
  Handled = true;
}

void QelChatPacket::Announcement(QelRecordIo& io) {
  io.Opt(SubOp);
  // Only these three kinds name a nation and sender before the text.
  if ((SubOp == 1 || SubOp == 4 || SubOp == 5) && io.Has(3)) io(Nation, Sender);
  io.Opt(Message);
  if (Message.empty()) Message = Sender;
}

void QelChatPacket::Kill(QelRecordIo& io) {
  io(SubOp, SenderId, Sender, Nation, Assist, TargetId, TargetName, TargetNation);
  // Two bytes each on the wire, though the fields are wider.
  if (io.Has(4)) io.As<uint16_t>(DeathX, DeathY);
  DeathNotice = true;
}
