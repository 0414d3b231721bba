// QelDailyQuestHud: the table of today's automatic quests. Each opening asks the server for the list; a tap on a row
// starts that quest.
//
//   QelDailyQuestHud::Ensure().Toggle();
#pragma once
#include "kit/singleton.h"
#include "ui/core/kit/code_window.h"

struct QelQuestAutoEntry;

class QelDailyQuestHud : public CodeWindow, public Singleton<QelDailyQuestHud> {
 public:
  using Base = CodeWindow;
  struct ZonePick {
    uint8_t ZoneId = 0;
    std::string Label;
  };

  QelDailyQuestHud();

  void Toggle() { ToggleOpen(); }
  void Refresh();
  void SelectZoneFilter(std::optional<int> zoneId);  // none: all zones
  void ToggleZoneDrop();

  static std::string TruncateLabel(std::string_view text, size_t maxChars);
  static std::string FormatQuestTime(const QelQuestAutoEntry& entry);
  static std::vector<ZonePick> CollectQuestZones();

  void Created();

 private:
  void Build(Panel window) override;
  void BuildHeader(const Panel& window);
  void Opened() override;
  void Closed() override;
  void PlaceBelowStateBar();
  void AddRow(const QelQuestAutoEntry& entry, int number);
  void AddZoneEntry(std::string_view label, std::optional<int> zoneId);
  void StartQuest(uint16_t questNum);
  bool PassesZoneFilter(const QelQuestAutoEntry& entry) const;

  Panel _rows;
  Panel _zoneList;
  Ref<ScrollView> _scroll;
  Ref<Node> _zoneDrop;
  Ref<Text> _note, _footer, _zoneHeader;
  std::optional<int> _zoneFilterId;
};
