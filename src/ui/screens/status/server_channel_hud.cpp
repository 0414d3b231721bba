/*
 * Stacks the server's notices as bars at the top right, under a header that folds them, with a
 * panel for the details of one. Deliver takes each notice, keeps its texts out of the chat and
 * passes it to ApplyRightTopNotice, which changes _rows, publishes the texts and lays the stack
 * out. Relayout works out all positions afresh from the genie's box and the badge above, so it may
 * be called at any time after Bind. _rows outlasts a Bind, which only makes new bars for it.
 * _detailOpenKey names the notice whose details are open, and is empty when none are.
 */
#include "ui/screens/status/server_channel_hud.h"

#include "boot/pack.h"
#include "engine/base/log.h"
#include "engine/gpu/texture.h"
#include "engine/platform/prefs.h"
#include "model/chat/msg_bus.h"
#include "model/chat/top_notices.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/safe_area.h"
#include "ui/core/ui_groups.h"
#include "ui/mobile/export_overlay.h"
#include "ui/screens/chat/chat_hud.h"
#include "ui/screens/hotkeys/hud_layout_edit.h"
#include "ui/screens/status/sag_ust_yeni_hud.h"

namespace {

constexpr std::string_view kPrefsNoticesOpen = "QelHud.NoticesOpen";
constexpr Vec2 kGenieSize{169, 38};
constexpr float kTopPad = 4, kRightPad = 6, kRowGap = 2;
constexpr size_t kMostBars = 48;  // far more than a screen shows
constexpr int kSettleFrames = 4;

// The first folder that has the picture wins. With none, CreateBar logs an error and gives back an
// empty bar.
std::shared_ptr<Texture> LoadAtlas() {
  for (std::string_view folder : {"ElMaintopNotice", "KaMaintopNotice", "CoEventPremium"})
    if (auto atlas = QelPack::Load<Texture>(fmt::format("UI/{}/textures/by_zefo3", folder))) return atlas;
  return nullptr;
}

void PlaceTopRight(UiRect& rect, Vec2 size, float y) {
  Pinned({1, 1}, {-kRightPad, y}, size.x, size.y).Put(rect.SetScale(Vec2(1)));
}

// Negative below the room's top: with the top at 500 and the element's lower edge at 410 it gives
// -90.
float BottomFromTop(const UiRect& room, const UiRect& element) {
  return room.ToLocal(element.Corners()[0]).y - room.Local().Max().y;
}

}  // namespace

void QelServerChannelHud::Deliver(uint8_t action, const std::string& title, const std::string& message) {
  if (action == kRemove) {
    QelTopNotices::ForgetNeedle(title);
    QelTopNotices::ForgetNeedle(message);
  } else {
    QelTopNotices::RememberNeedle(title);
    QelTopNotices::RememberNeedle(message);
    QelMsgBus::DropRightTopChat();
    QelChatHud::StripRightTopLines();
  }
  // Remembering and forgetting texts needs no hud; the bars need one that has been bound.
  if (auto* hud = Instance(); hud && hud->_canvas) hud->ApplyRightTopNotice(action, title, message);
}

void QelServerChannelHud::Bind(const QelUifBuilder::BuildResult& index, int nation) {
  _nation = nation;
  if (auto stale = QelSafeArea::Find(node(), "ServerChannelHud")) Destroy(*stale);
  for (std::string_view id : {QelUiGroups::MaintopNotice.Ka, QelUiGroups::MaintopNotice.El})
    if (auto baked = index.Element(id)) baked->SetActive(false);
  _canvas = node().Child("HudCanvas");
  if (!_canvas) _canvas = node();
  _atlas = LoadAtlas();
  HideDetail();
  _detail.Destroy();
  _header.Destroy();
  // Comes after the canvas and the atlas are set, as CreateBar needs both.
  for (Row& row : _rows) MakeBar(row);
  _noticesOpen = Prefs::Int(kPrefsNoticesOpen) != 0;
  Relayout();
  // The layout just made may rest on sizes that are not final, so it is repeated over the next
  // frames.
  Settle();
}

// The camera's buttons hang below the stack on another canvas, and must follow when the screen or its scale changes.
void QelServerChannelHud::Update() {
  const UiRect* room = _canvas ? Room().node().rect : nullptr;
  // exchange stores the new size and gives back the old one, so a change is seen once.
  if (room && std::exchange(_roomSize, room->Local().size) != room->Local().size) Settle();
}

void QelServerChannelHud::Settle() {
  // Stopped first, so that only one run is under way.
  _settleCo.Stop();
  _settleCo = Start(*this, CoSettleNotices());
}

void QelServerChannelHud::ApplyNation(int nation) {
  _nation = nation;
  Relayout();
}

void QelServerChannelHud::SetChannel(uint32_t number) {
  if (number > 0) _channel = number;
}

// ---- Notices

void QelServerChannelHud::ApplyRightTopNotice(uint8_t action, const std::string& title, const std::string& message) {
  // A notice is known by its title, or by its message when the title is empty. With both empty it
  // is ignored, which keeps the empty key free to mean "none".
  const std::string& key = title.empty() ? message : title;
  if (key.empty() || (action != kAdd && action != kRemove)) return;
  action == kAdd ? AddOrUpdate(key, title, message) : RemoveRow(key);
  PublishTexts();
  Relayout();
}

void QelServerChannelHud::AddOrUpdate(const std::string& key, const std::string& title, const std::string& message) {
  Row* row = FindRow(key);
  if (!row) {
    // When full, the oldest notice makes room. The pointer is taken only after this, because
    // removing or adding may move the rows in memory.
    if (_rows.size() >= kMostBars) RemoveRow(_rows.front().key);
    row = &_rows.emplace_back(Row{.key = key});
    MakeBar(*row);
  }
  row->title = title;
  row->message = message;
}

// The bar reads the title, or the message of a notice that has none; the rest is in the detail panel.
void QelServerChannelHud::MakeBar(Row& row) {
  row.bar.Destroy();
  // The tap holds a copy of the key and not a pointer to the row, which may move or be gone by
  // then.
  row.bar = CreateBar(row.key, [this, key = row.key] { ToggleDetail(key); });
  row.bar.Show(row.key, NoticeBar::StripFor(row.key, row.key));
}

// The key comes by value because callers may pass a row's own key, which dies with the row while
// it is still needed.
void QelServerChannelHud::RemoveRow(std::string key) {
  Row* row = FindRow(key);
  if (!row) return;
  if (EqualFold(_detailOpenKey, key)) HideDetail();
  row->bar.Destroy();
  _rows.erase(_rows.begin() + (row - _rows.data()));
}

void QelServerChannelHud::ForgetNotices() {
  // The list is emptied before its bars are destroyed, and this happens even without a hud.
  for (Row& row : std::exchange(_rows, {})) row.bar.Destroy();
  QelTopNotices::SetShown({});
  auto* hud = Instance();
  if (!hud) return;
  hud->HideDetail();
  hud->_header.Destroy();
  hud->Relayout();
}

void QelServerChannelHud::PublishTexts() const {
  std::vector<std::string> texts;
  for (const Row& row : _rows) texts.insert(texts.end(), {row.title, row.message});
  QelTopNotices::SetShown(texts);
}

QelServerChannelHud::Row* QelServerChannelHud::FindRow(std::string_view key) {
  const auto found = std::ranges::find_if(_rows, [&](const Row& row) { return EqualFold(row.key, key); });
  return found == _rows.end() ? nullptr : &*found;
}

NoticeBar QelServerChannelHud::CreateBar(std::string_view key, std::function<void()> onTap) {
  if (_canvas && _atlas) return {Room(), _atlas, key, std::move(onTap)};
  LogError("[TopNotice] Missing canvas or by_zefo3 atlas");
  return {};
}

// The part of the canvas that a phone's case leaves free.
Panel QelServerChannelHud::Room() {
  // Needs _canvas to be set. A canvas without a rectangle serves as the room itself.
  return {_canvas->rect ? QelSafeArea::Bounds(*_canvas->rect).node() : *_canvas, *this};
}

// ---- Layout

void QelServerChannelHud::Relayout() {
  // y runs downwards from the top as a negative number, and each shown bar lowers it by its height
  // and the gap. _bottom ends as the lowest shown bar, or null without any.
  if (!_canvas) return;
  float y = RowStartY(PlaceGenie());
  _bottom = nullptr;
  const auto stack = [&](UiRect* bar, bool shown) {
    if (!bar) return;
    bar->node().SetActive(shown);
    if (!shown) return;
    PlaceTopRight(*bar, NoticeBar::kSize, y);
    y -= NoticeBar::kSize.y + kRowGap;
    _bottom = *bar;
  };
  SyncNoticeHeader();
  // The header stays while there are notices, even folded, since it is the way to unfold them.
  stack(_header.Root(), !_rows.empty());
  for (const Row& row : _rows) stack(row.bar.Root(), _noticesOpen);
  if (!_noticesOpen) HideDetail();
  // Showing the open details again moves the panel along with its bar and brings in changed text.
  // After HideDetail the key is empty and no row matches.
  if (const Row* row = FindRow(_detailOpenKey)) ShowDetail(*row);
  // Last, because the camera's buttons hang below the finished stack.
  QelQelmExportCameraControls::SnapUnderRealm();
}

UiRect* QelServerChannelHud::PlaceGenie() const {
  auto genie = FindElement(*_canvas, QelUiGroups::GenieSub(_nation));
  // Falls back to the other nation's element, so a layout that has just one of them still works.
  if (!genie) genie = FindElement(*_canvas, QelUiGroups::GenieSub(_nation == 2 ? 1 : 2));
  if (!genie || !genie->rect) return nullptr;
  PlaceTopRight(*genie->rect, kGenieSize, -kTopPad);
  return genie->rect;
}

float QelServerChannelHud::RowStartY(bool belowGenie) {
  // With the genie's box the start is -(4 + 38 + 2) = -44, without it -4.
  const float base = belowGenie ? -(kTopPad + kGenieSize.y + kRowGap) : -kTopPad;
  const auto* badge = QelSagUstYeniHud::Instance();
  const auto rows = badge ? badge->OccupiedRect() : nullptr;
  const UiRect* room = Room().node().rect;
  if (!rows || !rows->node().Active() || !room) return base;
  // The badge's texts may just have changed, so its sizes are brought up to date before they are
  // read.
  ui::Rebuild(*rows);
  float bottom = BottomFromTop(*room, *rows);
  for (const Node* row : rows->node().Children())
    if (row->ActiveSelf() && row->rect) bottom = std::min(bottom, BottomFromTop(*room, *row->rect));
  // The badge counts only if it reaches more than 1 below the base. From -44, a bottom at -90
  // moves the start to -92, while one at -44.5 leaves it.
  return bottom < base - 1 ? bottom - kRowGap : base;
}

void QelServerChannelHud::SyncNoticeHeader() {
  if (_rows.empty()) return;
  // Made at the first notice and then kept; Relayout hides it when the rows are gone.
  if (!_header.Root()) _header = CreateBar("NoticeHeader", [this] { ToggleFold(); });
  _header.Show(fmt::format("Notices  {}  ({})", _noticesOpen ? '-' : '+', _rows.size()), NoticeBar::Strip::Gold);
}

// The badge above takes some frames to find its size.
Step QelServerChannelHud::CoSettleNotices() {
  for (int frame = 0; frame < kSettleFrames; ++frame) {
    // Waits before laying out, as the caller's frame is too early for the badge's final size.
    co_await NextFrame();
    Relayout();
  }
}

// ---- Taps

void QelServerChannelHud::ToggleFold() {
  // While the HUD's layout is being edited, a tap must not fold the notices.
  if (QelHudLayout::Editing) return;
  _noticesOpen = !_noticesOpen;
  // Saved at once; Bind reads it back, so the fold outlasts the session.
  Prefs::SetInt(kPrefsNoticesOpen, _noticesOpen);
  Prefs::Save();
  HideDetail();
  Relayout();
}

void QelServerChannelHud::ToggleDetail(const std::string& key) {
  const Row* row = FindRow(key);
  if (QelHudLayout::Editing || !row) return;
  // A second tap on the same bar closes the panel; a tap on another moves it there.
  _detailOpenKey == row->key ? HideDetail() : ShowDetail(*row);
}

void QelServerChannelHud::ShowDetail(const Row& row) {
  if (!row.bar.Root()) return;
  // Blank texts are filled in: a notice with only a message shows it as title and body, one with
  // only a title repeats the title as body.
  const std::string& title = Blank(row.title) ? row.key : row.title;
  _detail.Show(Room(), *row.bar.Root(), title, Blank(row.message) ? title : row.message, [this] { HideDetail(); });
  _detailOpenKey = row.key;
}

void QelServerChannelHud::HideDetail() {
  _detail.Hide();
  // Must be cleared with the panel, or the next Relayout would open it again.
  _detailOpenKey.clear();
}
