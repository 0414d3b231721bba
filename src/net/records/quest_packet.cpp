#include "net/records/quest_packet.h"

namespace {

struct Reward {
  QelQuestGiveItem item;
  void Fields(QelRecordIo& io) {
    io(item.ItemId);
    io.As<int32_t>(item.Count);
  }
};

struct DailyReward {
  QelQuestGiveItem item;
  void Fields(QelRecordIo& io) {
    io(item.ItemId);
    io.Skip(4);
    io.As<int32_t>(item.Count);
    io.Skip(6);
    item.Count = std::max(item.Count, 1u);
  }
};

// The items under the form in which this message carries them; item 0 is none.
template <class Count, class Row>
void Items(QelRecordIo& io, std::vector<QelQuestGiveItem>& items, size_t bytes) {
  std::vector<Row> rows;
  for (const auto& item : items) rows.push_back({item});
  io.List<Count>(rows, bytes);
  items.clear();
  for (const Row& row : rows)
    if (row.item.ItemId != 0) items.push_back(row.item);
}

}  // namespace

void QelQuestPacket::Fields(QelRecordIo& io) {
  io.Opt(Opcode);
  switch (Opcode) {
    case QelQuestOpcode::QuestList:
      io.Opt(ResetList);
      if (io.Has(2)) io.List<uint16_t>(List, 3);
      break;
    case QelQuestOpcode::EventState: io.Opt(QuestId, State); break;
    case QelQuestOpcode::NpcMenus: io.Opt(QuestHelperId, NpcId); break;
    case QelQuestOpcode::CountPanel: CountPanel(io); break;
    case QelQuestOpcode::RewardList:
      if (io.Has(1)) Items<uint8_t, Reward>(io, GiveItems, 8);
      break;
    case QelQuestOpcode::ShowMap: io.Opt(QuestHelperId); break;
    case QelQuestOpcode::QuestAutoUnitCount: {
      auto count = wire::Nearest<uint8_t>(AutoUnits.size());
      io.Opt(count, AutoTitle);
      io.Rows(AutoUnits, count, 8);
      break;
    }
    case QelQuestOpcode::QuestAuto: Auto(io); break;
  }
}

void QelQuestPacket::CountPanel(QelRecordIo& io) {
  io.Opt(KillSubOpcode, QuestId);
  if (KillSubOpcode == QelQuestCountPanelSub::Update) io.Opt(KillGroup, KillCount);
  if (KillSubOpcode != QelQuestCountPanelSub::Init) return;
  for (uint16_t& count : KillCounts) io.Opt(count);
  HasKillCounts = true;
}

void QelQuestPacket::Auto(QelRecordIo& io) {
  io.Opt(QuestAutoSub);
  if (QuestAutoSub == 2 && io.Has(2)) return Items<uint16_t, DailyReward>(io, GiveItems, 18);
  if (QuestAutoSub != 1 || !io.Has(2)) return;
  auto count = wire::Nearest<uint16_t>(AutoQuestList.size());
  io(count);
  io.Rows(AutoQuestList, count, 4, [&](QelQuestAutoEntry& quest) { return quest.Fields(io); });
}

bool QelQuestAutoEntry::Fields(QelRecordIo& io) {
  io(QuestNum);
  io.Opt(Name);
  if (!io.Has(6)) return false;
  io(ZoneId, Nation, LevelMin, LevelMax);
  io.Opt(ReqLoyaltyMonthly, PlayMode);
  for (auto& group : Groups)
    if (io.Has(8)) io(group.UnitId, group.Max, group.Count);
  if (io.Has(22)) {
    io(RewardItemId);
    io.Skip(4);
    io(RewardCount);
    io.Skip(6);
    io(QuestTime, RemainingTime);
  }
  return true;
}
