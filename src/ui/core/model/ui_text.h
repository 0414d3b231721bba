#pragma once
#include "data/model/zarn_tables.h"
#include "engine/format.h"

// The client's own texts. The game's text table may have another wording for each.
namespace QelText {

/// Words of the code, or the table's version of them.
inline std::string L(std::string_view words) { return QelZarnTables::Prefer(words); }

inline std::string ConnectFail() { return L("Connection failed."); }
inline std::string LoggingIn() { return L("Logging in..."); }
inline std::string ConnectionPleaseWait() { return L("Connection Please Wait..."); }
inline std::string LoadingCharacter() { return L("Loading Character Data..."); }
std::string ForAuthCode(uint8_t code);  // what the login server's answer means

constexpr int32_t IdExpGain = 3007, IdExpLoss = 3008;
constexpr int32_t IdHpDamage = 3009, IdHpRecovered = 3010, IdSpRecovered = 3013, IdSpUsed = 3014;

/// A numbered line with its arguments: Line(QelText::IdHpDamage, "{0} HP Damage", 25). The pattern counts when the table has none.
template <class... A>
std::string Line(int32_t textId, std::string_view pattern, const A&... args) {
  std::string text = QelZarnTables::Format(textId, {ToText(args)...});
  if (!text.empty()) return text;
  return sizeof...(args) ? Fill(pattern, args...) : std::string(pattern);
}

}  // namespace QelText
