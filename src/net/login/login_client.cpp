/*
 * Sends account requests to the login server and brings its answers back to the callbacks waiting
 * for them. A request stores its callback first and sends second. Update then drains the socket's
 * queue into Handle, which picks a reader by opcode; the reader keeps what it learned in the Last
 * fields and answers the pending callback. Login has to come before SendOtp and SendPasswordReset,
 * because both repeat the account and hash it stored.
 */
#include "net/login/login_client.h"

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "kit/engine.h"
#include "net/wire/login_opcodes.h"
#include "net/wire/opcode_names.h"

QelLoginClient::QelLoginClient() {
  _socket.OnError = [](const std::string& text) { LogWarning("[QelLogin] {}", text); };
}

// Whatever goes to this server may carry a password or code.
template <class... T>
void QelLoginClient::Send(LoginOpcode opcode, T&&... fields) {
  QelPacket packet(opcode, std::forward<T>(fields)...);
  packet.HasSecret = true;
  _socket.Send(packet);
}

void QelLoginClient::Login(const std::string& account, const std::string& hashedPassword, uint64_t hwid,
                           uint8_t clientType, uint32_t checksum,
                           std::function<void(bool, uint8_t, const std::string&)> onDone) {
  // The callback is in place before the packet leaves, so an answer can't arrive with nobody
  // waiting.
  _loginPending.Wait(std::move(onDone));
  LastAccount = account;
  LastHashedPassword = hashedPassword;
  // Cleared before the new attempt: HandleLogin sets the hours only on success, so after a refusal
  // they read 0 and not the last account's.
  LastPremiumHours = 0;
  LastAuthCode = 0;
  LogInfo("[QelLogin] Login account='{}' type={}", account, clientType);
  Send(LoginOpcode::AccountLogin, account, hashedPassword, hwid, clientType, checksum);
}

void QelLoginClient::SendOtp(const std::string& otp, std::function<void(uint8_t)> onDone) {
  _otpPending.Wait(std::move(onDone));
  Send(LoginOpcode::OtpPassword, LastAccount, LastHashedPassword, otp);
}

void QelLoginClient::SendPasswordReset(const std::string& newPassword, const std::string& newPasswordAgain,
                                       std::function<void(uint8_t)> onDone) {
  _pwResetPending.Wait(std::move(onDone));
  Send(LoginOpcode::PasswordReset, LastAccount, LastHashedPassword, newPassword, newPasswordAgain);
}

void QelLoginClient::RequestServerList(std::function<void(const std::vector<QelServerInfo>&)> onDone) {
  _serverListPending.Wait(std::move(onDone));
  Send(LoginOpcode::ServerList);
}

void QelLoginClient::Update() {
  while (auto message = _socket.TryDequeue()) {
    // The try stands inside the loop, so a body that can't be read or a callback that throws costs
    // only its own message and the rest of the queue is still handled.
    try {
      Handle(*message);
    } catch (const std::exception& error) {
      LogWarning("[QelLogin] Handle {} threw: {}", QelOpcodeNames::LoginName(message->Opcode), error.what());
    }
  }
}

void QelLoginClient::Handle(QelPacket& message) {
  QelByteBuffer& body = message.Body;
  // A lambda, so the name is looked up only in the branches that log it.
  const auto name = [&] { return QelOpcodeNames::LoginName(message.Opcode); };
  // For answers that are a single result byte: the code goes to the callback as it came, and
  // judging it is left to the caller.
  const auto answer = [&](const char* what, Pending<uint8_t>& pending) {
    const auto result = body.Opt<uint8_t>();
    LogInfo("[QelLogin] {} result={}", what, result);
    pending.Answer(result);
  };
  switch (LoginOpcode{message.Opcode}) {
    case LoginOpcode::AccountLogin: return HandleLogin(body);
    case LoginOpcode::ServerList: return HandleServerList(body);
    case LoginOpcode::OtpPassword: return answer("OTP", _otpPending);
    case LoginOpcode::PasswordReset: return answer("PasswordReset", _pwResetPending);
    case LoginOpcode::Register: return LogInfo("[QelLogin] Ignored {} ({} B)", name(), body.Remaining());
    default: LogInfo("[QelLogin] Unhandled opcode {}", name());
  }
}

void QelLoginClient::HandleLogin(QelByteBuffer& body) {
  LastAuthCode = body.Get<uint8_t>();
  const auto hours = body.Opt<int16_t>();
  const auto name = body.Opt<std::string>();
  // Only 1 is success; any other code is a refusal and is passed on. Code 5, for example, reaches
  // the callback as false, 5, "auth=5".
  const bool ok = LastAuthCode == 1;
  if (ok) {
    LastPremiumHours = hours;
    ServerAccountName = name;
    LogInfo("[QelLogin] Auth OK account='{}' (server: '{}') premiumHours={}", LastAccount, name, hours);
  } else {
    LogInfo("[QelLogin] Auth failed result={}", LastAuthCode);
  }
  _loginPending.Answer(ok, LastAuthCode, ok ? "OK" : fmt::format("auth={}", LastAuthCode));
}

void QelLoginClient::HandleServerList(QelByteBuffer& body) {
  // Filled as a local first, so a body that throws midway leaves LastServerList as it was.
  std::vector<QelServerInfo> servers;
  QelRecordIo(body, QelRecordIo::kRead).List<uint8_t>(servers);
  LastLoginTitle = body.Opt<std::string>();
  LastNews = ParseLoginNotice(body.Opt<std::string>());
  LastServerList = std::move(servers);
  LogInfo("[QelLogin] ServerList count={} news={} title='{}'", LastServerList.size(), LastNews.size(), LastLoginTitle);
  // The callback gets a reference to the member itself, which the next list overwrites; whoever
  // needs the servers longer must copy them.
  _serverListPending.Answer(LastServerList);
}

std::vector<QelLoginNewsItem> QelLoginClient::ParseLoginNotice(std::string_view notice) {
  constexpr size_t kMost = 3;
  std::vector<QelLoginNewsItem> news;
  const auto parts = Split(notice, "#");
  // Titles stand at even places and their texts right after, so a title without a text is dropped:
  // "A#B#C" gives only A with B. Writing i + 1 < size instead of i < size - 1 keeps the unsigned
  // size from wrapping at zero.
  for (size_t i = 0; i + 1 < parts.size() && news.size() < kMost; i += 2) {
    // The notice spells a line break as a backslash and an n; here the two become a real one.
    QelLoginNewsItem item{Trim(parts[i]), Replace(Trim(parts[i + 1]), "\\n", "\n")};
    // A pair is dropped only when both halves are empty, and then it doesn't count towards the
    // three.
    if (!item.Title.empty() || !item.Message.empty()) news.push_back(std::move(item));
  }
  return news;
}
