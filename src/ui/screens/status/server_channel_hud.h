// QelServerChannelHud: the server's standing notices, as a stack of bars at the top right that folds under its header.
// It begins below the auto-hunt's small bar and the channel badge.
//
//   QelServerChannelHud::Deliver(QelServerChannelHud::kAdd, "Event", "Double experience|Until Sunday");
//   if (auto* bars = QelServerChannelHud::Instance()) HangBelow(bars->NoticeStackBottom());
#pragma once
#include "engine/scene/step.h"
#include "kit/singleton.h"
#include "net/records/game_scope.h"
#include "ui/core/notice_bar.h"
#include "ui/core/uif/uif_builder.h"

class QelServerChannelHud : public Component, public Singleton<QelServerChannelHud> {
 public:
  static constexpr uint8_t kAdd = 1, kRemove = 2;
  // A notice takes the place of the one with its title.
  static void Deliver(uint8_t action, const std::string& title, const std::string& message);

  void Bind(const QelUifBuilder::BuildResult& index, int nation);
  void ApplyNation(int nation);
  void Update();
  void Relayout();
  void Refresh() { Relayout(); }
  void ApplyLayoutOffset() { Relayout(); }
  Ref<UiRect> NoticeStackBottom() const { return _bottom; }  // the lowest bar; none without any
  Node* LayoutCanvas() const { return _canvas.get(); }

  // No bar shows these two.
  void SetChannel(uint32_t number);  // from 1
  void SetServerClock(const std::string& clock) { _serverClock = clock; }

 private:
  struct Row {
    std::string key, title, message;
    NoticeBar bar;
  };

  void ApplyRightTopNotice(uint8_t action, const std::string& title, const std::string& message);
  void AddOrUpdate(const std::string& key, const std::string& title, const std::string& message);
  void MakeBar(Row& row);
  void RemoveRow(std::string key);
  static void ForgetNotices();
  void PublishTexts() const;
  Row* FindRow(std::string_view key);
  NoticeBar CreateBar(std::string_view key, std::function<void()> onTap);
  Panel Room();

  UiRect* PlaceGenie() const;
  float RowStartY(bool belowGenie);
  void SyncNoticeHeader();
  void Settle();
  Step CoSettleNotices();

  void ToggleFold();
  void ToggleDetail(const std::string& key);
  void ShowDetail(const Row&);
  void HideDetail();

  Ref<Node> _canvas;
  std::shared_ptr<Texture> _atlas;
  int _nation = 1;
  uint32_t _channel = 1;
  std::string _serverClock;
  static inline std::vector<Row> _rows;  // in the order of their arrival; they outlast the interface with its bars
  NoticeBar _header;
  bool _noticesOpen = false;
  NoticeDetail _detail;
  std::string _detailOpenKey;
  Ref<UiRect> _bottom;
  Vec2 _roomSize{0};
  StepHandle _settleCo;
  static inline const EndsWith _server{GameScope::Server, [] { ForgetNotices(); }};
};
