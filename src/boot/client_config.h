#pragma once

// What differs between one installation and the next. Read once at the start; the file's keys are these names.
struct ClientConfig {
  static ClientConfig Load(const std::string& file);  // JSON; throws with the file, the key and what is wrong

  std::string dataFolder;               // what the client keeps: packs, preferences, secrets
  std::string applicationFolder = ".";  // what was installed: "application.pack", loose files
  uint32_t installedCode = 0;           // its version code, where no phone's installer knows it; 0 = unknown

  std::string patchUrl;    // base address of the content; empty: nothing is patched
  std::string patchToken;  // sent with every request to it
  std::string trustFile;   // certificates to trust besides the system's; empty: none

  std::string loginHost;  // dotted IPv4
  uint16_t loginPort = 15150;
  std::string patchHost;  // a probe at the login screen tells the log whether this port answers
  uint16_t patchPort = 15100;
  std::array<uint8_t, 3> patchProbe{};
  uint16_t gamePort = 0;  // replaces the port from the server list unless 0

  // Agreed with the login and game servers.
  uint32_t clientChecksum = 0;
  std::array<uint8_t, 9> sendTable{}, receiveTable{};  // scramble the frames
  std::array<uint8_t, 32> passwordKey{};

  bool packetTrace = false;  // every message goes to the log in hex
};

// The one in force. Only main and tests write it.
inline ClientConfig& Config() {
  static ClientConfig config;
  return config;
}
