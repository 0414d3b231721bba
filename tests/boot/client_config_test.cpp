/*
 * Writes small JSON texts to a temporary file, loads them with ClientConfig::Load and checks the
 * values, a default and the complaints. Complaint turns the exception of a failed load into plain
 * text that can be compared.
 */
#include "boot/client_config.h"

#include <doctest/doctest.h>

#include <fstream>

namespace {

// A settings file of its own for each text.
struct File {
  // The stream is a temporary, so it is flushed and closed at the end of this statement, before
  // Load reads the file.
  explicit File(std::string_view text) { std::ofstream(path) << text; }
  ~File() { std::remove(path.c_str()); }
  // The name holds only the process id, so two Files alive at once would share one path.
  std::string path = fmt::format("/tmp/client_config_test_{}.json", getpid());
};

std::string Complaint(std::string_view text) {
  const File file(text);
  try {
    ClientConfig::Load(file.path);
  } catch (const std::runtime_error& error) {
    const std::string what = error.what();
    // Drops what stands before the first ": ", so that the rows needn't know the file's name.
    return what.substr(what.find(": ") + 2);
  }
  return "none";
}

}  // namespace

TEST_CASE("the settings come from one file, which other programs share") {
  const File file(R"({"loginHost": "127.0.0.1", "loginPort": 4000, "clientChecksum": 4294967295,
                      "sendTable": [1,2,3,4,5,6,7,8,255], "packetTrace": true, "standInSeed": 7})");
  const auto config = ClientConfig::Load(file.path);
  CHECK(config.loginHost == "127.0.0.1");
  CHECK(config.loginPort == 4000);
  // The text gives no patchPort, so this is the default.
  CHECK(config.patchPort == 15100);
  CHECK(config.clientChecksum == 0xFFFFFFFF);
  CHECK(config.sendTable[8] == 255);
  CHECK(config.packetTrace);
}

TEST_CASE("a wrong setting says which and why") {
  // 65536 is one past the range. A number written as text gets the same complaint and isn't
  // converted.
  CHECK(Complaint(R"({"loginPort": 65536})") == "\"loginPort\" must be a number from 0 to 65535");
  CHECK(Complaint(R"({"loginPort": "80"})") == "\"loginPort\" must be a number from 0 to 65535");
  CHECK(Complaint(R"({"sendTable": [1, 2]})") == "\"sendTable\" must be 9 numbers");
  CHECK(Complaint(R"({"sendTable": [1, 2, 3, 4, 5, 6, 7, 8, 256]})") == "\"sendTable\" must be a number from 0 to 255");
  // For broken JSON only the failure counts, not its wording.
  CHECK(Complaint(R"({"loginHost": )") != "none");
  CHECK_THROWS_AS(ClientConfig::Load("/nowhere/settings.json"), std::runtime_error);
}
