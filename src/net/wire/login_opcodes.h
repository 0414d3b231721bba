// The same as opcodes.h for the login server.
#pragma once

// clang-format off
#define QEL_LOGIN_OPCODES(ROW) \
  ROW(0xF2, Register)                 ROW(0xF3, AccountLogin)             ROW(0xF5, ServerList)                \
  ROW(0xFA, OtpPassword)              ROW(0xFB, PasswordReset)
// clang-format on

#define QEL_ENUM_ROW(code, name) name = code,
enum class LoginOpcode : uint8_t { QEL_LOGIN_OPCODES(QEL_ENUM_ROW) };
#undef QEL_ENUM_ROW
