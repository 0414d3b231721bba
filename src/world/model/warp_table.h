#pragma once

// Where the warp gates lead, from the table WARP_LIST. The server names destinations by their ids only.
namespace QelWarpTable {
struct Entry {
  uint32_t id = 0;
  std::string name, description;
  int32_t zone = 0;  // of the gate
  uint32_t pay = 0;
  int32_t level = 0, maxLevel = 0, reqLoyalty = 0;
  int32_t maxUser = 0;
  bool hidden = false;
  std::string image;
};

// The destination of a full id, or of one that counts within the gate; none for an unknown id.
const Entry* TryResolve(uint32_t warpId, int zone, int gateObject);
void LogMiss(uint32_t warpId, int zone, int gateObject);  // once per id
}  // namespace QelWarpTable
