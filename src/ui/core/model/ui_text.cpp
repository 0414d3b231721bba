/*
 * Turns the answer code of a login into a sentence for the player. A fixed table gives the English
 * words, and L then lets the game's own text table replace them.
 */
#include "ui/core/model/ui_text.h"

#include "kit/code_text.h"

// Code 3 gives the text about the password. A code without a row, such as 7, gives the one about
// the selected server, and that fallback passes through L as well.
std::string QelText::ForAuthCode(uint8_t code) {
  static constexpr CodeText kTexts[] = {
      {2, "No such registered ID"},
      {3, "Invalid password; please try again. If you still cannot login, you may need to update your password."},
      {4, "Your account is currently blocked. Please contact customer support."},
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
      {255, "Log in failed.  Please contact customer service."},
  };
  return L(TextFor(kTexts, code, "There is an error in the selected server."));
}
