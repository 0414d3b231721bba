// The client of the login server, which checks the account and hands out the list of game servers. The session makes a
// new one for every attempt. Each kind of request keeps one callback: a new request replaces it, the answer takes it
// out and calls it.
#pragma once
#include "kit/pending.h"
#include "net/records/account_session.h"
#include "net/wire/socket.h"

enum class LoginOpcode : uint8_t;

class QelLoginClient {
 public:
  QelLoginClient();

  void Connect(const std::string& host, int port) { _socket.Connect(host, port); }  // begins to
  bool IsConnecting() const { return _socket.IsConnecting(); }
  const std::string& ConnectError() const { return _socket.ConnectError(); }
  void Disconnect() { _socket.Disconnect(); }  // silent
  bool IsConnected() const { return _socket.IsConnected(); }
  bool IsOver() const { return _socket.IsOver(); }  // and all that came was handled
  void Update();                                    // once a frame: handles all that has come
  void Handle(QelPacket& message);

  void Login(const std::string& account, const std::string& hashedPassword, uint64_t hwid, uint8_t clientType,
             uint32_t checksum, std::function<void(bool ok, uint8_t code, const std::string& message)> onDone);
  // Both go with the account and password of the last login.
  void SendOtp(const std::string& otp, std::function<void(uint8_t)> onDone);
  void SendPasswordReset(const std::string& newPassword, const std::string& newPasswordAgain,
                         std::function<void(uint8_t)> onDone);
  void RequestServerList(std::function<void(const std::vector<QelServerInfo>&)> onDone);

  // "Title#Text#Title#Text": the first three, without empty ones.
  static std::vector<QelLoginNewsItem> ParseLoginNotice(std::string_view notice);

  // What it was last told.
  std::vector<QelServerInfo> LastServerList;
  std::vector<QelLoginNewsItem> LastNews;
  std::string LastLoginTitle;
  int16_t LastPremiumHours = 0;
  std::string LastAccount, LastHashedPassword;
  std::string ServerAccountName;  // the account as the server writes it
  uint8_t LastAuthCode = 0;

 private:
  void HandleLogin(QelByteBuffer& body);
  void HandleServerList(QelByteBuffer& body);
  template <class... T>
  void Send(LoginOpcode opcode, T&&... fields);

  QelSocket _socket;
  Pending<bool, uint8_t, const std::string&> _loginPending;
  Pending<uint8_t> _otpPending, _pwResetPending;
  Pending<const std::vector<QelServerInfo>&> _serverListPending;
};
