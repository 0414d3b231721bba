#pragma once

// The event that using an object of a zone starts. None is known so far, so it is always the caller's own guess.
namespace QelObjectEventTable {

inline std::map<std::pair<int32_t, int32_t>, uint16_t> ByKey;  // {zone, or 0 for every one; prototype of the object}

inline uint16_t Resolve(int32_t zone, int32_t protoId, uint16_t otherwise) {
  for (const int32_t where : {zone, 0})
    if (const auto found = ByKey.find({where, protoId}); found != ByKey.end()) return found->second;
  return otherwise;
}

}  // namespace QelObjectEventTable
