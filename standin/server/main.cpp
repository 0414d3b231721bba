// The stand-in servers: qel_standin FOLDER [SETTINGS]
// FOLDER holds the sample world's server files. SETTINGS is the client's own file: what both must agree on stands
// there. The first line on standard output is JSON with the ports. The program ends with the one that started it.
#include <signal.h>
#include <sys/prctl.h>

#include "boot/client_config.h"
#include "data/game_database_loader.h"
#include "engine/assets/assets.h"
#include "engine/platform/files.h"
#include "standin/server/server.h"

int main(int count, char** arguments) try {
  prctl(PR_SET_PDEATHSIG, SIGTERM);
  if (count < 2) throw std::runtime_error("usage: qel_standin FOLDER [SETTINGS]");
  if (count > 2) Config() = ClientConfig::Load(arguments[2]);
  SetBuiltIn(PackFile::Open(Files::Join(arguments[1], "tables.pack")));
  if (!QelGameDatabaseLoader::Db()) throw std::runtime_error("The game's tables can't be read");
  Server server(arguments[1]);
  fmt::print("{{\"login\": {}, \"game\": {}, \"control\": {}}}\n", server.Port(PortKind::Login),
             server.Port(PortKind::Game), server.Port(PortKind::Control));
  std::fflush(stdout);
  server.Run();
} catch (const std::exception& error) {
  fmt::print(stderr, "{}\n", error.what());
  return 1;
}
