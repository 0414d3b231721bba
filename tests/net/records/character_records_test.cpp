/*
 * Reads hex bodies into the records for the character list, character selection, nation transfer,
 * gender change and server list, and checks single fields of each. Numbers in the bodies are
 * little-endian. Shortened bodies show which fields survive when the data ends early.
 */
#include "net/records/character_records.h"

#include "net/records/account_session.h"
#include "net/records/nation_transfer_packet.h"
#include "support/record_bytes.h"

TEST_CASE("the places of the character list") {
  const std::string looks = "0c d200 3c 01 0a0b0c 03 15 01 0300 332211ff 04";
  const auto ada =
      ThereAndBack<QelCharSelectInfo>("0300 416461" + looks + "a1000000 05000000" + Zeros(64) + "a2000000 06000000");
  CHECK(ada.Name == "Ada");
  CHECK(ada.HairPacked() == 0x0A0B0C);
  CHECK(ada.NationFromRace() == 2);
  // The bytes 33 22 11 ff are one little-endian number, so the last byte, ff, ends up on top.
  CHECK(ada.CapeColor == 0xFF112233);
  CHECK(ada.Equips[9].Durability == 6);
  CHECK(ThereAndBack<QelCharSelectInfo>(Zeros(100)).IsEmpty());
}

TEST_CASE("answers about a character") {
  const auto selected = ThereAndBack<QelSelCharResult>("01 15 02000000 0000803f 00000040 00004040 01");
  CHECK(selected.Zone == 21);
  CHECK(selected.Z == 3);
  CHECK(selected.VictoryNation == 1);
  // The data ends inside the second coordinate. The result byte still counts, but the zone is
  // given up although its byte came.
  const auto cut = Body("01 15 02000000 0000803f 00").Get<QelSelCharResult>();
  CHECK(cut.Ok());
  CHECK(cut.Zone == 0);
  CHECK(Body("").Get<QelSelCharResult>().FailText() == "Character selection failed.");

  const auto transfer = ThereAndBack<QelNationTransferPacket>("01 01 01 0200 0100 41 02 0c d200 05 0a0b0c 03");
  CHECK(transfer.Chars.at(0).Race == 12);
  CHECK(transfer.Chars[0].Hair == 3);
  CHECK(ThereAndBack<QelNationTransferPacket>("03 01").Chars.empty());
  CHECK(ThereAndBack<QelGenderResult>("01 0500 0c 01 0a0b0c 03").HairB == 12);
  // The last hair byte is missing, so even the socket id, which came whole, stays 0.
  CHECK(Body("01 0500 0c 01 0a0b0c").Get<QelGenderResult>().SocketId == 0);
}

TEST_CASE("a game server in the list") {
  const auto server = ThereAndBack<QelServerInfo>("0100 31 2e3b 0200 5331 0700 0100 41 0100 42 0100 43 0100 44 01 02");
  CHECK(server.Port == 15150);
  CHECK(server.VuziNotice == "D");
  CHECK(server.Type == 2);
}
