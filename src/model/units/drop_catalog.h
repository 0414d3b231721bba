// QelDropCatalog: what a monster or NPC may drop. The game's tables hold no drops, so it knows only what it is given.
//
//   if (const auto* drops = QelDropCatalog::Current().TryGetDrops(protoId, true)) Show(drops->Entries, drops->Money);
#pragma once

struct QelDropEntry {
  uint32_t ItemId = 0;
  int32_t SlotPct = 0;    // hundredths of a percent
  int32_t GroupSize = 1;  // items that share this chance

  float EffectivePercent() const { return float(SlotPct) / 100 / float(std::max(GroupSize, 1)); }
};

class QelDropCatalog {
 public:
  static constexpr int32_t GroupIdLimit = 100'000'000;  // a slot's item below it is a group

  struct ProtoRow {
    int32_t drop = 0;  // its table; 0 for none
    int32_t money = 0;
  };
  struct Slot {
    int32_t item = 0;
    int32_t pct = 0;
  };
  struct Tables {
    std::map<int32_t, ProtoRow> protos;
    std::map<int32_t, std::vector<Slot>> drops;
  };
  using Groups = std::map<int32_t, std::vector<int32_t>>;
  struct Source {
    Tables monsters;
    Tables npcs;
    Groups groups;
    Groups randomGroups;  // monsters look here first
  };
  struct Drops {
    std::vector<QelDropEntry> Entries;  // the likeliest first
    int32_t Money = 0;
  };

  static QelDropCatalog& Current();

  void Fill(Source);
  const Drops* TryGetDrops(int32_t protoId, bool isMonster);  // none when it drops nothing
  bool HasDrops(int32_t protoId, bool isMonster) { return TryGetDrops(protoId, isMonster); }

 private:
  Drops Resolve(int32_t protoId, bool isMonster) const;
  void AddSlot(const Slot&, bool isMonster, Drops&) const;

  Source _source;
  std::map<std::pair<int32_t, bool>, Drops> _resolved;
};
