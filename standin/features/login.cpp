// The login server: checks the account and hands out the list of game servers.
#include "net/login/password_hash.h"
#include "net/records/account_session.h"
#include "net/wire/login_opcodes.h"
#include "standin/server/feature.h"

namespace {

// Checks an account by name and password for three kinds of message: login, one-time code and
// password reset. Checked reads both from the front of the message, so its callers read on from
// there, and only when it has found the account. Login and one-time code note the result in
// client.account, which a failed check sets back to null. The commands make accounts and describe
// them.
enum Login : uint8_t { Accepted = 1, NoAccount, WrongPassword };
constexpr std::string_view kOtp = "123456";

// Whose account and password stand at the front of the message.
Account* Checked(Server& server, QelByteBuffer& in, uint8_t& refusal) {
  Account* account = server.FindAccount(in.Get<std::string>());
  // Set before the password is compared, so it says WrongPassword even on success. Callers have to
  // go by the pointer and not by this code.
  refusal = account ? WrongPassword : NoAccount;
  // The password is read only for a known account. The message carries its hash, so the stored one
  // is hashed before they are compared.
  return account && in.Get<std::string>() == QelPasswordHash::Hash(account->password) ? account : nullptr;
}

void OnLogin(Server& server, Connection& client, QelByteBuffer& in) {
  uint8_t result;
  client.account = Checked(server, in, result);
  // A right password is not enough: the account's own state decides, and only Accepted brings the
  // hours and the name.
  if (client.account) result = client.account->login;
  if (result != Accepted) return server.Send(client, LoginOpcode::AccountLogin, result);
  server.Send(client, LoginOpcode::AccountLogin, result, Hero::kPremiumHours, client.account->name);
}

void OnOtp(Server& server, Connection& client, QelByteBuffer& in) {
  uint8_t refusal;
  client.account = Checked(server, in, refusal);
  const bool right = client.account && in.Get<std::string>() == kOtp;
  server.Send(client, LoginOpcode::OtpPassword, uint8_t(right ? 1 : 2));
}

void OnPasswordReset(Server& server, Connection& client, QelByteBuffer& in) {
  enum : uint8_t { Changed = 1, NotAllowed = 3, Different = 6, SameAsBefore };
  uint8_t result = NotAllowed;
  if (Account* account = Checked(server, in, result)) {
    const auto wanted = in.Get<std::string>(), again = in.Get<std::string>();
    // Two different entries give 6, a repeat of the current password gives 7, and only what passes
    // both tests is a change and gives 1.
    result = wanted != again ? Different : wanted == account->password ? SameAsBefore : Changed;
    if (result == Changed) {
      account->password = wanted;
      // The reset also lifts whatever state made OnLogin refuse the account.
      account->login = Accepted;
    }
  }
  server.Send(client, LoginOpcode::PasswordReset, result);
}

void OnServerList(Server& server, Connection& client, QelByteBuffer&) {
  // Both rows carry this port, so either choice leads to the same game server.
  const auto port = static_cast<uint16_t>(server.Port(PortKind::Game));
  const std::array servers = {
      QelServerInfo{"127.0.0.1", port, "Amber Coast", 1, "Haldor", "The harbour is open.\\nBring your own boat.",
                    "Edmar", "All to the pass!"},
      QelServerInfo{"127.0.0.1", port, "Slate Isles", 2, "Torfin", "", "", ""},
  };
  server.Send(
      client, LoginOpcode::ServerList, ListOf<uint8_t>(servers), "The Amber Coast",
      "Welcome#The town of Amber Haven greets all travellers.#Tonight#Say .event race to begin\\nthe Marsh Cull.");
}

void NewAccount(Server& server, Words words) {
  if (server.FindAccount(words[1])) throw std::runtime_error("there is one");
  server.accounts.emplace_back().name = words[1];
}

std::string AccountState(Server& server, Words words) {
  Account* account = server.FindAccount(words[1]);
  if (!account) throw Wrong(words[1]);
  std::vector<std::string> names;
  for (size_t place = 0; place < Account::kPlaces; ++place) names.push_back(account->At(place).Name);
  return fmt::format("nation={} characters={}", account->nation, fmt::join(names, ","));
}

const FeatureRegistration kLogin({
    .routes =
        {
            {LoginOpcode::AccountLogin, OnLogin},
            {LoginOpcode::ServerList, OnServerList},
            {LoginOpcode::OtpPassword, OnOtp},
            {LoginOpcode::PasswordReset, OnPasswordReset},
        },
    .commands =
        {
            {"account", "NAME", "makes one that has chosen nothing yet", NewAccount},
            {"state", "ACCOUNT", "what is known of it", AccountState},
        },
});

}  // namespace
