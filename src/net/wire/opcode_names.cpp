/*
 * Gives the log a readable form of a message's first byte. Two tables with an entry for each byte
 * value, one per kind of server, are filled at compile time from the same lists that make the
 * enums, so a new row there gets its name here by itself.
 */
#include "net/wire/opcode_names.h"

#include "net/wire/login_opcodes.h"
#include "net/wire/opcodes.h"

namespace {

using Names = std::array<const char*, 256>;

// ROW(0x10, Chat) becomes names[0x10] = "Chat"; so the array that is being filled must be called
// `names`.
#define QEL_NAME_ROW(code, name) names[code] = #name;
constexpr Names kGame = [] {
  Names names{};
  QEL_GAME_OPCODES(QEL_NAME_ROW)
  return names;
}();
// A table of its own, because the servers use the same bytes differently: 0xF2 is Register here
// and LoginServer in the game's list.
constexpr Names kLogin = [] {
  Names names{};
  QEL_LOGIN_OPCODES(QEL_NAME_ROW)
  return names;
}();
#undef QEL_NAME_ROW

std::string Named(const Names& names, uint8_t opcode) {
  // An entry that no row filled is null, and then the number stands alone. A uint8_t can't reach
  // past the 256 entries.
  return names[opcode] ? fmt::format("{}(0x{:02X})", names[opcode], opcode) : fmt::format("0x{:02X}", opcode);
}

}  // namespace

std::string QelOpcodeNames::GameName(uint8_t opcode) { return Named(kGame, opcode); }
std::string QelOpcodeNames::LoginName(uint8_t opcode) { return Named(kLogin, opcode); }
