// QelFxPlugTable: the effects that a worn model or an NPC's look carries for as long as it is shown.
//
//   {"type": "QelFxPlugTable", "looks": [{"lookId": 4104, "plug": "golem"}],
//    "entries": [{"plug": "golem", "parts": [{"bundle": "fx\\embers.fxb", "refIndex": 3, "scale": 1.5}]}]}
#pragma once
#include "engine/assets/data_asset.h"
#include "engine/base/math.h"
#include "engine/base/text.h"
#include "kit/engine.h"

struct QelFxPlugTable : DataAsset<QelFxPlugTable> {
  struct Part {
    std::string bundle;
    int32_t refIndex = 0;  // the joint that it follows
    Vec3 offsetPos{0};
    Vec3 offsetDir{0, 0, 1};
    float scale = 1;
    int32_t valueRef = -1;
    static void Fields(FieldList&);
  };
  struct Entry {
    std::string plug;  // the stem of its file
    std::vector<Part> parts;
    static void Fields(FieldList&);
  };
  struct LookLink {
    int32_t lookId = 0;
    std::string plug;
    static void Fields(FieldList&);
  };
  std::vector<Entry> entries;
  std::vector<LookLink> looks;
  static void Fields(FieldList&);

  static const QelFxPlugTable* Instance();              // none when the packs lack it; they are asked once
  static std::string KeyOf(std::string_view plugFile);  // "Item\Wing.v2.plug" gives "wing"
  const Entry* Find(std::string_view plug) const;
  const Entry* FindForLook(int32_t lookId) const;

 private:
  struct Index {
    FoldMap<const Entry*> byPlug;
    std::unordered_map<int32_t, std::string> plugOfLook;
  };
  const Index& Build() const;
  mutable std::optional<Index> _index;
};
