/*
 * Looks up opcode names, where 0xFA differs between game and login and unnamed opcodes stay bare
 * hex.
 */
#include "net/wire/opcode_names.h"

#include <doctest/doctest.h>

TEST_CASE("each server has its own names for the opcodes") {
  CHECK(QelOpcodeNames::GameName(0x2E) == "Notice(0x2E)");
  CHECK(QelOpcodeNames::GameName(0x0F) == "0x0F");
  CHECK(QelOpcodeNames::GameName(0xFA) == "Zarn(0xFA)");
  CHECK(QelOpcodeNames::LoginName(0xFA) == "OtpPassword(0xFA)");
}
