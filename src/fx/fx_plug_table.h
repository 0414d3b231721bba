// QelFxPlugTable: the effects that a worn model carries for as long as it is shown.
#pragma once
#include "engine/base/math.h"
#include "kit/engine.h"

struct QelFxPlugTable {
  struct Part {
    std::string bundle;
    int32_t refIndex = 0;  // the joint that it follows
    Vec3 offsetPos{0};
    float scale = 1;
  };
  struct Entry {
    std::string plug;
    std::vector<Part> parts;
  };

  static const QelFxPlugTable* Instance();  // none when the packs lack it
  const Entry* Find(std::string_view plug) const;
};
