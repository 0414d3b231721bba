#pragma once
#include <doctest/doctest.h>

#include <filesystem>

#include "boot/client_config.h"
#include "engine/base/json.h"
#include "engine/platform/files.h"
#include "engine/script/control_port.h"
#include "support/temp_folder.h"

// The stand-in servers with the sample world's server files, in a process of their own that ends with this one.
class Standin {
 public:
  struct Ports {
    uint16_t login = 0, game = 0, control = 0;
    static void Fields(engine::FieldList& f) {
      f("login", &Ports::login)("game", &Ports::game)("control", &Ports::control);
    }
  };

  Standin() {
    REQUIRE(std::system(("cd content && /usr/bin/python3 -m gen.server " + _folder.Path()).c_str()) == 0);
    const std::string settings = _folder / "settings.json";
    engine::Files::Write(settings,
                         R"({"sendTable": [1, 2, 3, 4, 5, 6, 7, 8, 9], "receiveTable": [9, 8, 7, 6, 5, 4, 3, 2, 1],
      "passwordKey": [0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20, 21, 22, 23, 24, 25, 26, 27, 28, 29, 30, 31]})");
    Config() = ClientConfig::Load(settings);
    const auto program = std::filesystem::read_symlink("/proc/self/exe").replace_filename("qel_standin").string();
    _process = popen(("exec " + program + " " + _folder.Path() + " " + settings).c_str(), "r");
    std::array<char, 200> line{};
    REQUIRE(fgets(line.data(), line.size(), _process));
    ports = *engine::Json::Read<Ports>(line.data());
    Config().loginHost = "127.0.0.1";
    Config().loginPort = ports.login;
    _control.emplace(ports.control);
    Tell("freeze");  // what a test hears is what it has caused; "run SECONDS" lets time pass
  }
  ~Standin() {
    _control->Tell("quit");
    CHECK_MESSAGE(pclose(_process) == 0, "the servers broke down, or a request had no route");
    Config() = {};
  }

  std::string Tell(const std::string& command) { return _control->Ask(command); }

  std::string Tables() const { return _folder / "tables.pack"; }  // the game's, as an application package

  Ports ports;

 private:
  TempFolder _folder;
  FILE* _process = nullptr;
  std::optional<engine::ControlPort> _control;
};
