#pragma once

// Opcodes as the log shows them: "Chat(0x10)", or "0x0F" for one without a name.
namespace QelOpcodeNames {
std::string GameName(uint8_t opcode);
std::string LoginName(uint8_t opcode);
}  // namespace QelOpcodeNames
