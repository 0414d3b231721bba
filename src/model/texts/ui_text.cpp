/*
 * Turns the login server's answer codes into messages, and logs which of the client's fixed texts
 * the game's text table has word for word. The messages pass through the same exact lookup that
 * the audit uses, so the log shows which texts are treated as the table's own.
 */
#include "model/texts/ui_text.h"

#include "engine/base/log.h"
#include "engine/ui/text.h"
#include "kit/code_text.h"

namespace QelText {
namespace {

// The table is matched byte for byte, double spaces included, so rewording a row can change
// whether its text is bound.
constexpr CodeText kAuthTexts[] = {
    {2, NoAccount.english},
    {3, "Invalid password; please try again. If you still cannot login, you may need to update your password."},
    {4, AccountBlocked.english},
    {5, "The account is currently in use. Please try again to disconnect the previous connection."},
    {6, "Please verify your email address to complete the account activation."},
    {11, "You have too many connections. Please try again later."},
    {12, "You are taken to the blacklist. You can't log in to the game."},
    {15, "Please accept the user agreement to continue."},
    {16, "OTP required: enter the OTP code in the password field and press Login."},
    {17, "Error! OTP"},
    {18, "Error! OTP"},
    {19, "This is an outdated version. Please install the newest client."},
    {21, "Password reset required: enter a new password in the password field and press Login."},
    {22, "For security reasons you need to change your password on our website before logging in."},
    {255, LoginFailed.english},
};

// The audit covers just these and the login texts; a constant missing here still works but isn't
// logged.
constexpr Words kFixedTexts[] = {
    ConnectFail,      LoggingIn,         LoginFailed,           NoAccount,         WrongPassword,
    AccountBlocked,   AlreadyConnected,  ServerError,           ConnectionClosed,  SkillFailTooFar,
    SkillFailCasting, SkillFailNoEffect, SkillFailMiss,         SkillFailEndCombo, SkillFailWrongClass,
    SkillFailMp,      SkillFailNoArrow,  SkillFailSit,          SelectTargetFirst, LoadingData,
    LoadingCharacter, LoadingTerrain,    LoadingLightmap,       LoadingRiver,      LoadingTile,
    ClanDenyLowLevel, ClanDenyLowGold,   ClanDenyAlreadyJoined, ClanInputName,
};

// Counts bytes: 72 stay as they are, while 73 are cut to 69 and three dots, which makes 72 again.
std::string Shortened(std::string_view text) {
  return text.size() < 73 ? std::string(text) : std::string(text.substr(0, 69)) + "...";
}

}  // namespace

std::string Shown(std::string_view words) { return engine::EscapeTags(words); }

std::string ForAuthCode(uint8_t code) { return L(TextFor(kAuthTexts, code, ServerError.english)); }

void AuditOnce() {
  static bool done = false;
  // The flag is set before the tables are asked. A call made while they aren't ready logs each
  // text as kept and is not repeated later.
  if (std::exchange(done, true)) return;
  std::vector<std::string_view> texts;
  for (const Words& words : kFixedTexts) texts.push_back(words.english);
  // Of the fifteen login rows three reuse constants from above, and codes 17 and 18 share one
  // text, so eleven are added.
  for (const CodeText& row : kAuthTexts)
    if (std::ranges::find(texts, row.text) == texts.end()) texts.push_back(row.text);
  int bound = 0;
  for (std::string_view text : texts) {
    // A text that several table rows share has no single id and therefore counts as kept.
    const auto id = QelZarnTables::TryExactId(text);
    bound += id.has_value();
    LogInfo(id ? fmt::format("[Texts] bind id={} '{}'", *id, Shortened(text))
               : fmt::format("[Texts] keep '{}'", Shortened(text)));
  }
  LogInfo("[Texts] bound={} kept={}", bound, int(texts.size()) - bound);
}

}  // namespace QelText
