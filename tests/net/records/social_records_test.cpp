/*
 * Reads message bodies written out as hex and checks what chat, party, letter, clan and king
 * records make of them. Numbers have their low byte first, and a text comes after its own length,
 * so 0200 426f is "Bo". Bodies that are damaged, or whose meaning hangs on a flag set beforehand,
 * go through Body. Much of what is checked is how reading ends: which fields may be missing at the
 * tail, which values are clamped, and when a short body gives an empty record instead of a partial
 * one.
 */
#include "net/records/chat_packet.h"
#include "net/records/clan_records.h"
#include "net/records/king_packet.h"
#include "net/records/letter_message.h"
#include "net/records/party_records.h"
#include "support/record_bytes.h"

TEST_CASE("chat lines of every shape") {
  // The tail is optional in two steps, first two 16-bit symbols, then a colour. ff00aa00 with its
  // low byte first is 0x00AA00FF, hence NameColor 0xAA00FF. The bodies below stop before the
  // symbols or before the colour, and HasRankSymbols tells the two apart.
  const auto whisper = ThereAndBack<QelChatPacket>("02 01 0700 0200 426f 0200 6869 0100 0200 ff00aa00");
  CHECK(whisper.Sender == "Bo");
  CHECK(whisper.PersonalSymbol == 2);
  CHECK(whisper.NameColor == 0xAA00FF);
  CHECK(!ThereAndBack<QelChatPacket>("01 01 0700 0200 426f 0200 6869").HasRankSymbols);
  CHECK(ThereAndBack<QelChatPacket>("05 01 0700 0200 426f 0200 6869 0100 0200").HasRankSymbols);
  CHECK(ThereAndBack<QelChatPacket>("07 01 0700 0200 426f 0200 6869").Message == "hi");
  // Between the two letters come a line feed, two blanks, a tab and 0xA0. The whole run becomes a
  // single blank.
  const auto forged = Body("07 01 0700 0300 420d6f 0700 680a202009a069").Get<QelChatPacket>();
  CHECK(forged.Message == "h i");  // no line of its own, nor one by blanks

  CHECK(ThereAndBack<QelChatPacket>("12 02 0200 6869").Message == "hi");
  CHECK(Body("12 01 02 0200 426f").Get<QelChatPacket>().Message == "Bo");
  // The body holds a name and one more byte; the sentence is put together in reading.
  CHECK(ThereAndBack<QelChatPacket>("1b 0200 426f 01").Message == "Bo has been destroyed.");

  const auto kill = ThereAndBack<QelChatPacket>("1a 01 0700 0200 426f 01 0000 0800 0100 41 02 0a00 ffff");
  CHECK(kill.DeathNotice);
  CHECK(kill.TargetName == "A");
  CHECK(kill.DeathY == 65535);
  // Without its two coordinates the notice is still read, and they stay 0.
  CHECK(Body("1a 01 0700 0200 426f 01 0000 0800 0100 41 02").Get<QelChatPacket>().DeathX == 0);
}

TEST_CASE("a party, its members and its board") {
  const std::string bo = "0700 01 0200 426f 64000000 32000000 0a cf00 0a000000 05000000 01 2c01 d4fe 01";
  // After the shared part come a count of skills, four bytes for each, and five progress bytes,
  // here 1 0 1 0 1. The rank symbol d4fe is -300 and is clamped to -128, the lowest signed byte.
  const auto member = ThereAndBack<QelPartyMemberPacket>(bo + "01 01000000 01 00 01 00 01");
  CHECK(member.Name == "Bo");
  CHECK(member.Hp == 50);
  CHECK(member.LoyaltySymbolRank() == -128);
  CHECK(member.Progress == std::array{true, false, true, false, true});
  // Three skills are announced, but what follows is one whole skill and two bytes, too few for a
  // second. The skill is kept, and the 01 left over becomes the first progress flag.
  const auto cut = Body(bo + "03 01000000 0100").Get<QelPartyMemberPacket>();
  CHECK(cut.Skills.size() == 1);
  CHECK(cut.Progress[0]);
  // A negative socket id ends this record: nothing follows fbff, which is -5. A listed member is
  // different, for it has the id -1 and still goes on with its name and the rest.
  CHECK(ThereAndBack<QelPartyMemberPacket>("fbff").SocketId == -5);
  CHECK(ThereAndBack<QelPartyListedMember>("ffff" + bo.substr(4) + "00 00 00 00 00 00").Name == "Bo");

  CHECK(Body("0700 64000000").Get<QelPartyHpChangePacket>().HpMax == 100);
  CHECK(ThereAndBack<QelPartyHpTextPacket>("00 02 05000000 0200 426f").Damage == 5);
  CHECK(Body("").Get<QelPartyPermitPacket>().InviterSocketId == -1);

  const std::string entry = "0200 426f cf000000 0a 00 03 0200 6869 15 04 01 00";
  const auto board = ThereAndBack<QelPartyBbsList>("01 0b 01 0100 0100 0900" + entry);
  REQUIRE(board.Entries.size() == 1);
  CHECK(board.PageCount == 9);
  CHECK(board.Entries[0].ClassId == 207);
  CHECK(board.Entries[0].Note == "hi");
  const std::string odd = "0000 70110100 0a 00 03 0000 15 04 01 00",
                    odder = "0100 41" + odd.substr(4);  // no name, and class 70000
  // Both entries have a class that doesn't fit 16 bits. The nameless one is dropped, the other
  // stays with its class clamped to 65535.
  const auto known = Body("01 0b 01 0100 0200 0900" + odd + odder).Get<QelPartyBbsList>().Entries;
  REQUIRE(known.size() == 1);
  CHECK(known[0].ClassId == 65535);
  // A third byte of 0, or a second one of 02 instead of 0b, leaves the board empty although a full
  // entry follows.
  CHECK(Body("01 0b 00 0100 0100 0900" + entry).Get<QelPartyBbsList>().Entries.empty());
  CHECK(Body("01 02 01 0100 0100 0900" + entry).Get<QelPartyBbsList>().Entries.empty());
}

TEST_CASE("letters: a list is read whole or not at all") {
  // Two values here don't come out as sent. The 40000 days (409c) are clamped to 32767, and the
  // status 0 is filled in by the kind of list: 1 under 02, 2 under 03.
  const std::string plain = "01000000 00 0200 6869 0200 426f 01 05000000 409c";
  const std::string gift =
      "02000000 03 0200 6869 0200 426f 02 a1000000 01000000 02000000 0300 04000000"
      "0100 0200 0300 0400 0500 06 0700000000000000 05000000 0a00";
  QelByteBuffer list = Body("02 01 02" + plain + gift);
  const auto letters = list.Get<QelLetterMessage>();
  CHECK(letters.Kind == QelLetterKind::List);
  REQUIRE(letters.Mails.size() == 2);
  CHECK(letters.Mails[0].Status == 1);
  CHECK(letters.Mails[0].RemainingDay == 32767);
  CHECK(!letters.Mails[0].HasItem());
  CHECK(letters.Mails[1].Count == 2);
  CHECK(letters.Mails[1].Serial == 7);
  CHECK(ThereAndBack<QelLetterMessage>("02 01 01" + gift).Mails.size() == 1);
  CHECK(Body("03 01 01" + plain).Get<QelLetterMessage>().Mails[0].Status == 2);

  const std::string controls = "01000000 01 0400 6869017f 0000 01 05000000 0a00";
  CHECK(Body("02 01 01" + controls).Get<QelLetterMessage>().Mails.at(0).Subject == "hi ");
  // 161 letters are announced and sent, one more than is kept. The reader must still step over the
  // last one, or the fields behind it would be read out of place.
  const std::string endless = "01000000 01 a100" + std::string(161 * 2, '6') + "0000 01 05000000 0a00";
  CHECK(Body("02 01 01" + endless).Get<QelLetterMessage>().Mails.at(0).Subject.size() == 160);
  // One byte too many, one mail too few, 51 mails announced with one sent, and no count at all: a
  // mail that was read whole is thrown away too, while Kind still says List.
  for (const std::string& damaged : {"01" + plain + "00", "02" + plain, "33" + plain, std::string()}) {
    const auto message = Body("02 01" + damaged).Get<QelLetterMessage>();
    CHECK(message.Kind == QelLetterKind::List);
    CHECK(message.Mails.empty());
  }

  CHECK(ThereAndBack<QelLetterMessage>("01 01 0200 426f").Sender == "Bo");
  CHECK(ThereAndBack<QelLetterMessage>("05 01 09000000 0200 6869").Body == "hi");
  // Unlike the mails, a cut list of ids keeps what was whole: two are announced, 9 is complete,
  // and the two bytes after it are no id.
  CHECK(Body("07 02 09000000 0a00").Get<QelLetterMessage>().Deleted == std::vector<uint32_t>{9});
  // 02 alone lacks its second byte and is a Fail, while 02 01 with nothing behind it counted as an
  // empty list above.
  for (const char* unknown : {"", "08", "02"}) CHECK(Body(unknown).Get<QelLetterMessage>().Kind == QelLetterKind::Fail);
}

TEST_CASE("what the clan's messages carry") {
  using namespace QelTovriksPackets;
  // The online member is sent with 9 hours, which come out as 0 because he is there. The offline
  // one has ffffffff, clamped to 2147483647 so that it doesn't turn negative.
  const std::string online = "0700 01000000 0200 426f 01 0a cf00 0000 09000000";
  const std::string offline = "ffff 02000000 0100 41 02 0b cf00 0200 6869 ffffffff";
  const auto list =
      ThereAndBack<QelTovriksMemberListPacket>("01 3200 0200 6869 05000000 06000000 01 0200" + online + offline);
  CHECK(list.OnlineCount == 1);
  CHECK(list.Notice == "hi");
  CHECK(list.Members[0].OfflineHours == 0);
  CHECK(list.Members[1].OfflineHours == 2147483647);
  // With 02 in front the list isn't read: 50 stands in the body, yet Capacity stays 0.
  CHECK(Body("02 3200").Get<QelTovriksMemberListPacket>().Capacity == 0);

  CHECK(ThereAndBack<GradeChangeAll>("0200 0500 01 02 0600 03 04").Clans[1].Rank == 4);
  // The bytes don't say which answer they are. Register has to be set before Fields runs; without
  // it the same body leaves SocketId at 0.
  CHECK(Body("00 0100 0300 0700 0500").Get<MarkResult>().SocketId == 0);
  MarkResult registered;
  registered.Register = true;
  Body("00 0100 0300 0700 0500").Fields(registered);
  CHECK(registered.SocketId == 7);
  CHECK(registered.ClanId == 5);

  // The first byte chooses the width of the id: 0500 after 00, 05000000 after 01. Three bytes
  // announced with two sent give an empty Raw, not a shorter one.
  CHECK(ThereAndBack<MarkBlob>("00 0100 0500 0300 0200 aabb").Raw == std::vector<uint8_t>{0xAA, 0xBB});
  CHECK(ThereAndBack<MarkBlob>("01 0100 05000000 0300 0000").PlayerId == 5);
  CHECK(Body("00 0100 0500 0300 0300 aabb").Get<MarkBlob>().Raw.empty());

  const auto alliance = ThereAndBack<AllianceList>("01 0200 6869 0500 0100 4b 00 01 02 0200 426f");
  CHECK(alliance.Clans[0].Members[0].Name == "Bo");
  CHECK(ThereAndBack<Points>("01 05000000 06000000").ClanPoint == 6);
  CHECK(!Body("01 0500").Get<Points>().Ok);
  CHECK(ThereAndBack<Donate>("01 05000000 06000000 01 07000000").Donated == 7);
  CHECK(ThereAndBack<PointsList>("01 0200 426f 07000000").Members[0].Points == 7);
  CHECK(ThereAndBack<HandoverList>("01 0100 0200 426f").Names[0] == "Bo");
  CHECK(ThereAndBack<Handover>("0100 41 0100 42").NewLeader == "B");
  CHECK(ThereAndBack<Memo>("02 01 0100 41 0100 42").B == "B");
  CHECK(ThereAndBack<CapeNpc>("05000000 06000000").Loyalty == 6);
  // The board has two clans and no count of them; the second one here is nothing but zeros.
  CHECK(ThereAndBack<WarBoard>("01 0500 0600 0700 0100 4b ff 0000 0000 0000 0000 00").Clans[0].Unk2 == -1);
  CHECK(Body("").Get<WarBoard>().Clans.size() == 2);

  std::string ranks;
  // Six equal rows, with no nation in them. It follows from the place: the fifth row belongs to
  // nation 1, the sixth to nation 2.
  for (int i = 0; i < 6; ++i) ranks += "0100 0200 0100 4b 0300";
  const auto top = ThereAndBack<Top10>(ranks);
  CHECK(top.Clans[4].Nation == 1);
  CHECK(top.Clans[5].Nation == 2);
}

TEST_CASE("the message about kings is told from others of its opcode") {
  auto read = [](std::string_view hex) {
    QelByteBuffer body = Body(hex);
    return QelKingPacket::TryRead(body);
  };
  CHECK(read("01 00000000 02 02 426f 01 41"));
  CHECK(read("01 00000000 02 02 426f 05 41"));  // the second is cut short
  // Refused are an empty body, another first byte, a missing count, a count of 0, 65 names where
  // one follows, and a first name without letters.
  for (const char* other :
       {"", "02 00000000 01 01 41", "01 00000000", "01 00000000 00", "01 00000000 41 01 41", "01 00000000 01 00"})
    CHECK(!read(other));
}
