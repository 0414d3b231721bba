// What is known of a set's clips beyond their movements: when they strike, how they blend in, whether they loop.
#pragma once
#include "engine/base/text.h"
#include "kit/engine.h"
#include "world/avatar/body/anim_timing.h"

namespace engine {
class FieldList;
}

// A set's manifest, in frames of the timeline that its clips were cut from.
struct QelChrManifest {
  struct ClipRow {
    std::string name;
    int32_t index = 0;  // the number before the name of a body's own clip
    float start = 0, end = 0, fps = 0, blend = QelAnimTiming::DefaultBlend, strike0 = 0, strike1 = 0;
    bool loop = false;
    static void Fields(FieldList&);
  };
  std::vector<ClipRow> clips;
  static void Fields(FieldList&);
};

class QelChrAnimMeta {
 public:
  static const QelChrAnimMeta& Load(std::string_view animSet);  // read once; empty for a set without a manifest

  void Fill(const QelChrManifest&);  // of clips with one name the first counts
  std::optional<QelClipMeta> TryGet(std::string_view state) const;
  size_t Count() const { return _byName.size(); }

  struct Index {
    std::string name;
    int32_t index;
  };
  const std::vector<Index>& Indexes() const { return _indexes; }  // in the manifest's order

 private:
  std::string _animSet;
  TextMap<QelClipMeta> _byName;
  std::vector<Index> _indexes;
};
