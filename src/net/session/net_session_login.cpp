#include "boot/client_config.h"
#include "engine/base/random.h"
#include "kit/code_text.h"
#include "kit/engine.h"
#include "net/game_client/game_client.h"
#include "net/login/login_client.h"
#include "net/login/password_hash.h"
#include "net/session/net_session.h"

namespace {

constexpr uint8_t kAccepted = 1, kOtpWanted = 16, kOtpError = 17, kNewPasswordWanted = 21;

std::string Numbered(std::span<const CodeText> texts, uint8_t result, fmt::format_string<uint8_t&> otherwise) {
  const auto text = TextFor(texts, result);
  return text.empty() ? fmt::format(otherwise, result) : std::string(text);
}

}  // namespace

void QelNetSession::BeginLogin(const std::string& account, const std::string& password) {
  if (!useNetwork) return Fail("Network disabled");
  Account.Account = account;
  Account.HashedPassword = QelPasswordHash::Hash(password);
  QelSocket::TraceEnabled = Config().packetTrace;
  LastAuthCode = 0;
  _entry.reset();
  CloseGameConnection();  // else the server would find the account in use
  if (_login) _login->Disconnect();
  _login = std::make_shared<QelLoginClient>();
  _activeLoginHost = WithRandomLastOctet(Config().loginHost);
  ConnectLogin([this] {
    _login->Login(Account.Account, Account.HashedPassword, Hwid(), clientType, Config().clientChecksum,
                  In(NetStep::Account, &QelNetSession::HandleAccount));
    Await(NetStep::Account);
  });
}

// The last part of a dotted address is one of the login server's many.
std::string QelNetSession::WithRandomLastOctet(const std::string& host) {
  const size_t dot = host.rfind('.');
  if (dot == host.npos || dot + 1 == host.size()) return host;
  return host.substr(0, dot + 1) + std::to_string(Random().Between(150, 250));
}

void QelNetSession::ConnectLogin(std::function<void()> then) {
  Status(fmt::format("Connecting login {}:{}…", _activeLoginHost, Config().loginPort));
  _connecting.Stop();
  Await(NetStep::LoginConnect);
  _connecting = Start(*this, CoConnectLogin(std::move(then)));
}

Step QelNetSession::CoConnectLogin(std::function<void()> then) {
  _login->Connect(_activeLoginHost, Config().loginPort);
  co_await Until([this] { return !_login->IsConnecting(); });
  const std::string why = _login->ConnectError();
  if (why.empty()) co_return then();
  LastAuthCode = kNoConnection;
  GiveUp(why);
}

void QelNetSession::HandleAccount(bool ok, uint8_t code, const std::string& message) {
  LastAuthCode = code;
  if (ok) {
    Account.PremiumHours = _login->LastPremiumHours;
    Status("Login OK");
    return RequestServerListAndFinish();
  }
  Status(fmt::format("Login failed result={}", code));
  if (code != kNewPasswordWanted) _login->Disconnect();
  Await(NetStep::Player);
  if (code == kNewPasswordWanted) OnLoginNeedPasswordReset();
  if (code == kOtpWanted) OnLoginNeedOtp();
  Fail(message);
}

void QelNetSession::RequestServerListAndFinish() {
  _login->RequestServerList(In(NetStep::ServerList, &QelNetSession::HandleServerList));
  Await(NetStep::ServerList);
}

void QelNetSession::HandleServerList(const std::vector<QelServerInfo>& servers) {
  _servers = servers;
  LastNews = _login->LastNews;
  Status(fmt::format("Servers: {} News: {}", _servers.size(), LastNews.size()));
  _login->Disconnect();
  Await(NetStep::Player);
  OnServerList(_servers);
  OnLoginSuccess();
}

void QelNetSession::SubmitOtp(const std::string& otp) {
  if (!_login || Account.Account.empty()) return Fail("Login first.");
  const auto send = [this, otp] {
    Status("Sending OTP…");
    _login->SendOtp(otp, In(NetStep::Otp, &QelNetSession::HandleOtp));
    Await(NetStep::Otp);
  };
  if (_login->IsConnected()) return send();
  ConnectLogin(send);  // to the server that asked for the code
}

void QelNetSession::HandleOtp(uint8_t result) {
  if (result == 1) {
    Status("OTP OK");
    return RequestServerListAndFinish();
  }
  _login->Disconnect();
  LastAuthCode = kOtpError;
  OnLoginNeedOtp();
  GiveUp(OtpResultText(result));
}

void QelNetSession::SubmitPasswordReset(const std::string& newPassword, const std::string& newPasswordAgain) {
  if (!_login || !_login->IsConnected()) return Fail("Password reset session expired; login again.");
  Status("Sending password reset…");
  _login->SendPasswordReset(newPassword, newPasswordAgain,
                            In(NetStep::PasswordReset, &QelNetSession::HandlePasswordReset));
  Await(NetStep::PasswordReset);
}

// Also a success is told as a failure: the player signs in again with the new password.
void QelNetSession::HandlePasswordReset(uint8_t result) {
  static constexpr uint8_t kTryAnother[] = {0, 6, 7};
  if (result == 1) LastAuthCode = kAccepted;
  std::ranges::count(kTryAnother, result) ? OnLoginNeedPasswordReset() : _login->Disconnect();
  GiveUp(PasswordResetText(result));
}

std::string QelNetSession::OtpResultText(uint8_t result) {
  static constexpr CodeText kTexts[] = {
      {0, "Error! OTP"},
      {2, "Error! OTP number is incorrect."},
      {3, "Error! OTP number can't be reused."},
      {4, "Error! OTP login error. Time sync is required."},
      {10, "OTP login failed with unknown issue. Please contact customer service."},
  };
  return Numbered(kTexts, result, "OTP failed ({}).");
}

std::string QelNetSession::PasswordResetText(uint8_t result) {
  static constexpr CodeText kTexts[] = {
      {0, "Password is not changed, please check your information!"},
      {1, "Password changed successfully. Please re-login!"},
      {2, "Account is not found, please re-login!"},
      {3, "You are not authorized to perform this action!"},
      {4, "For security reasons, please set a new password on our website."},
      {5, "Old password is invalid!"},
      {6, "New password and new password again do not match!"},
      {7, "Your new password cannot be the same as your old password."},
  };
  return Numbered(kTexts, result, "Password reset failed ({}).");
}
