// sources: src/net/[lrw]*/*.cpp src/model/**/*.cpp src/data/**/*.cpp src/boot/*.cpp src/kit/*.cpp src/engine/**/*.cpp
// What the login server may send: the first byte is the opcode, the rest its body. Somebody waits for each answer.
#include <SDL_log.h>

#include "net/login/login_client.h"

extern "C" int LLVMFuzzerInitialize(int*, char***) {
  SDL_LogSetAllPriority(SDL_LOG_PRIORITY_CRITICAL);
  return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  if (size == 0) return 0;
  QelLoginClient client;
  const auto ignore = [](uint8_t) {};
  client.Login("ada", "hash", 1, 2, 3, [](bool, uint8_t, const std::string&) {});
  client.SendOtp("123456", ignore);
  client.SendPasswordReset("new", "new", ignore);
  client.RequestServerList([](const std::vector<QelServerInfo>& servers) {
    if (servers.size() > 255) __builtin_trap();
  });
  QelPacket message = QelPacket::FromPayload({bytes, size});
  try {
    client.Handle(message);
  } catch (const std::runtime_error&) {
  }
  if (client.LastNews.size() > 3) __builtin_trap();
  return 0;
}
