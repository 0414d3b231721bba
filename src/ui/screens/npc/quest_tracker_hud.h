// QelQuestTrackerHud: a short list of the running quests, each a row that leads the way. The HUD leaves it out.
//
//   tracker.Wire(layout);
//   tracker.Refresh();
#pragma once
#include "kit/singleton.h"
#include "ui/core/kit/panel.h"

class QelQuestTrackerHud : public Component, public Singleton<QelQuestTrackerHud> {
 public:
  static constexpr size_t MaxRows = 5;
  static constexpr std::string_view RootName = "QuestTracker";
  struct TrackEntry {
    uint16_t QuestId = 0;
    uint8_t State = 0;
    std::string Title, Progress;
  };

  void Bind(Node& canvas);  // hides its layout and switches it off
  void Wire(Node& root);
  void Refresh();
  void ToggleHidden();
  static std::vector<TrackEntry> BuildEntries();  // those that are ready first
  static std::string Truncate(std::string_view text, int most);

 private:
  struct RowUi {
    Ref<Node> Go;
    Ref<Image> Bg;
    Ref<Text> Title, Progress;
    uint16_t QuestId = 0;
  };

  void WireRow(RowUi& row, Node& element);
  void Paint(RowUi& row, const TrackEntry* entry) const;
  void ApplyFold();
  static void OnRowClicked(const RowUi& row);

  Ref<Node> _root, _panel, _toggleBtn;
  Ref<Text> _toggleLabel, _header;
  std::array<RowUi, MaxRows> _rows;
  bool _hidden = false;
};
