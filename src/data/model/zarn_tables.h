#pragma once

// Names and texts from the game tables.
class QelZarnTables {
 public:
  static std::optional<std::string> TryGetZoneLookMap(int32_t lookId);  // the map of a zone's look, none for an unknown look
};
