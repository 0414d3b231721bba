/*
 * Shows a menu from a server packet or from local options on one of two HUD groups, and passes on
 * the row that was tapped. Open and OpenLocal choose the group with UseGroup, put the captions in
 * _labels, have Fill write them into the rows, and end in Show, which locks the buttons for a
 * moment. Select then calls the local callback if there is one, else answers the packet through
 * NpcMenu. _labels and the packet's button ids share the row index, so a row has to keep its
 * number from the menu to the tap.
 */
#include "ui/screens/npc/quest_select_msg_screen.h"

#include "engine/base/log.h"
#include "model/quests/quest_database.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/core/kit/optional_element.h"
#include "ui/core/kit/panel.h"
#include "ui/core/safe_area.h"
#include "ui/core/ui_groups.h"
#include "ui/core/uif/ui_element.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/screens/npc/npc_menu.h"
#include "ui/screens/npc/npc_portrait.h"
#include "ui/screens/npc/npc_ui_controller.h"

namespace {

constexpr int kMostRows = QelSelectMsgPacket::MaxButtons, kQuestRows = 14;
constexpr double kDebounceSeconds = 0.4;
constexpr std::string_view kRow = "group_menu_", kButton = "Btn_menu", kCaption = "str_menu", kQuestButton = "btn_";

std::string RowId(std::string_view prefix, int row) { return fmt::format("{}{}", prefix, row); }

// A text of nothing but stand-ins for lost letters is none.
std::string Clean(std::string_view text) {
  const std::string talk = QelQuestTexts::CleanQuestText(text);
  return Blank(Replace(Replace(talk, "?", ""), "♦", "")) ? "" : talk;
}

template <class F>
void EachText(Node& group, std::string_view id, F f) {
  EachElement(group, id, [&](Node& element) { element.Each<Text>(f); });
}

void SetCaption(Node& group, std::string_view id, std::string_view text, Align align = Align::Center) {
  EachText(group, id, [&](Text& label) {
    label.Set(text);
    label.align = align;
    label.wrap = label.cut = true;
    label.font = nullptr;
    label.hit = false;
    QelUifBuilder::EnsureTextOutline(label);
  });
}

// Has to run after the captions are set, because SetCaption turns cutting on and may centre the
// same texts.
void FitTalkTexts(Node& group) {
  for (const std::string_view id : {"txt_talk", "Text_Talk", "Text_Title"})
    EachText(group, id, [](Text& label) {
      label.align = Align::UpperLeft;
      label.cut = false;
      label.color = kWhite;
    });
}

void ShowFrameImages(Node& group) {
  group.Each<TexImage>([](TexImage& image) {
    const auto tag = image.node().Get<QelUiElement>();
    if (!image.texture || (tag && EqualFold(tag->id, "img_npc"))) return;
    image.SetEnabled(true);
    image.color = kWhite;
    image.node().SetActive(true);
  });
}

// A missing row, or one less than 1 high, counts as 41, so that rows placed by this height don't
// land on top of each other.
float RowHeight(Ref<Node> row) {
  constexpr float kUsual = 41;
  const float height = row ? std::abs(row->rect->Local().size.y) : 0;
  return height < 1 ? kUsual : height;
}

// A copied row still carries the model's number in its ids and names, so a lookup by id would mix
// the two up. From 6 to 8, the id group_menu_6 becomes group_menu_8, and the children are treated
// likewise.
void Renumber(Node& element, int from, int to) {
  const auto tag = element.Get<QelUiElement>();
  for (const std::string_view prefix : {kRow, kButton, kCaption, kQuestButton}) {
    if (tag && EqualFold(tag->id, RowId(prefix, from))) tag->id = RowId(prefix, to);
    if (prefix != kQuestButton) element.SetName(Replace(element.Name(), RowId(prefix, from), RowId(prefix, to)));
  }
  for (Node* child : element.Children()) Renumber(*child, from, to);
}

}  // namespace

void QelQuestSelectMsgScreen::Bind(const QelUifBuilder::BuildResult& hud) {
  // Only the address is kept, so the build result has to outlive its use here or be replaced by
  // another Bind.
  _build = &hud;
  // The groups and copies of an earlier HUD are let go first, so that BindMissingGroups looks both
  // groups up in the new one.
  _classic = _quest = nullptr;
  DestroyAll(_clonedRows);
  BindMissingGroups();
  Hide();
  LogInfo("[NpcUi] SelectMsg bind classic={} quest={}", _classic ? "True" : "False", _quest ? "True" : "False");
}

void QelQuestSelectMsgScreen::BindMissingGroups() {
  // Returns true just on the call that finds the group, so its rows are wired once per Bind,
  // however often UseGroup asks. A group that wasn't found is tried again at the next menu.
  const auto bind = [this](Ref<Node>& group, std::string_view id, int rows) {
    if (group || !_build) return false;
    group = _build->Element(id);
    if (!group) return false;
    EachElement(*group, "btn_close", [this](Node& close) { OnClick(close, *this, &QelQuestSelectMsgScreen::Hide); });
    for (int row = 0; row < rows; ++row) WireRow(*group, row, kButton);
    return true;
  };
  // Only the built-in rows 0 to 6 are wired here; CloneRows wires the copies as it makes them.
  if (bind(_classic, QelUiGroups::NpcMenu, ClassicBuiltIn)) AddCloseButton();
  if (bind(_quest, QelUiGroups::QuestNpcMenu, kMostRows))
    for (int row = 0; row < kMostRows; ++row) WireRow(*_quest, row, kQuestButton);
}

void QelQuestSelectMsgScreen::WireRow(Node& group, int row, std::string_view prefix) {
  EachElement(group, RowId(prefix, row),
              [&](Node& button) { OnClick(button, *this, [=, this] { Select(uint8_t(row)); }); });
}

void QelQuestSelectMsgScreen::AddCloseButton() {
  // Adds nothing where the layout has a close button of its own or an earlier Bind has already put
  // this one in.
  if (FindElement(*_classic, "btn_close") || QelSafeArea::Find(*_classic, "RuntimeClose")) return;
  Panel(*_classic, *this).AddButton("RuntimeClose", Pinned({1, 1}, {-8, -8}, 28, 28), "", look::kClose, [this] {
    Hide();
  });
}

void QelQuestSelectMsgScreen::Hide() {
  // The callback goes too, so that a closed local menu can't be answered later.
  _localSelect = nullptr;
  for (const Ref<Node>& group : {_classic, _quest})
    if (group) group->SetActive(false);
}

void QelQuestSelectMsgScreen::Open(const QelSelectMsgPacket& menu, std::string_view npcName) {
  _localSelect = nullptr;
  _pkt = menu;
  if (menu.Flag == NpcMenu::kCraftFlag) {
    if (auto* npcs = QelNpcUiController::Instance()) npcs->OpenCraftWindow();
    return Hide();
  }
  if (!UseGroup(false)) return LogError("[NpcUi] SelectMsg UI missing (CoQuestNpcMenu)");
  _labels.clear();
  // Empty labels are cut off at the end only, since a gap in the middle has to stay for the row to
  // match its button index. Of {"Buy", "", "Sell", "", ""} three are left, and row 1 is hidden.
  std::ranges::transform(menu.ButtonTextIds, std::back_inserter(_labels),
                         [](int32_t id) { return NpcTexts::ResolveSelectLabel(id, Clean); });
  while (!_labels.empty() && _labels.back().empty()) _labels.pop_back();
  LogInfo("[NpcUi] SelectMsg rows=[{}]", fmt::join(_labels, ", "));
  if (_labels.empty())
    LogWarning("[NpcUi] SelectMsg has 0 buttons npc='{}' quest={} headerId={} lua='{}'", npcName, menu.QuestId,
               menu.HeaderTextId, menu.LuaFilename);
  // The copies have to exist before Fill, which finds the rows by their ids.
  if (_root == _classic) CloneRows();
  Fill(npcName, Clean(QelQuestDatabase::ResolveHeader(menu.HeaderTextId)));
  Show();
}

void QelQuestSelectMsgScreen::OpenLocal(std::string_view npcName, std::string_view header,
                                        const std::vector<std::string>& options, std::function<void(uint8_t)> onSelect,
                                        bool preferQuestList) {
  // Without the old packet, a tap can't be answered with the button ids of an earlier server menu.
  _pkt.reset();
  _localSelect = nullptr;
  if (options.empty() || !UseGroup(preferQuestList))
    return LogError("[NpcUi] OpenLocal failed — menu UI missing or empty options");
  _localSelect = std::move(onSelect);
  _labels.clear();
  std::ranges::transform(options, std::back_inserter(_labels), Clean);
  Fill(npcName, Clean(header.empty() ? npcName : header));
  LogInfo("[NpcUi] OpenLocal npc='{}' options={}", npcName, options.size());
  Show();
}

bool QelQuestSelectMsgScreen::UseGroup(bool preferQuestList) {
  BindMissingGroups();
  // The quest group is taken if the caller prefers it and it exists, or if there is no classic
  // one. The result is null only when both are missing.
  _root = _classic && !(preferQuestList && _quest) ? _classic : _quest;
  if (const Ref<Node> other = _root == _classic ? _quest : _classic) other->SetActive(false);
  DestroyAll(_clonedRows);
  return bool(_root);
}

void QelQuestSelectMsgScreen::CloneRows() {
  constexpr int kModel = ClassicBuiltIn - 1;
  const Ref<Node> model = FindElement(*_classic, RowId(kRow, kModel));
  for (int row = ClassicBuiltIn; model && row < std::ssize(_labels); ++row) {
    Node& copy = Copy(*model, model->Parent());
    Renumber(copy, kModel, row);
    copy.SetName(RowId(kRow, row));
    // The model is the last built-in row, 6, and y falls downwards: row 8 sits 8 - 6 = 2 row
    // heights below it.
    copy.rect->SetPos(model->rect->Pos() - Vec2(0, RowHeight(model) * float(row - kModel)));
    WireRow(copy, row, kButton);
    _clonedRows.push_back(copy);
  }
}

void QelQuestSelectMsgScreen::Fill(std::string_view npcName, std::string_view header) {
  const bool classic = _root == _classic;
  const std::string name = Clean(npcName);
  if (classic) {
    SetCaption(*_root, "Text_Title", header.empty() ? name : header, Align::UpperLeft);
    QelNpcPortrait::Apply(*_root, npcName);
    ShowFrameImages(*_root);
  } else {
    for (const std::string_view id : {"txt_title", "Text_Title"}) SetCaption(*_root, id, name);
    for (const std::string_view id : {"txt_talk", "Text_Talk"}) SetCaption(*_root, id, header);
  }
  // Goes past the end of _labels on purpose: the rows beyond it get an empty label and are hidden,
  // so nothing of a longer menu before this one stays.
  for (int row = 0; row < kQuestRows; ++row) {
    const std::string label = row < kMostRows && row < std::ssize(_labels) ? _labels[row] : "";
    for (const std::string_view prefix : {kRow, kButton, kQuestButton})
      EachElement(*_root, RowId(prefix, row), [&](Node& element) { element.SetActive(!label.empty()); });
    // Cleared before the caption is written, because this also empties the texts below the button,
    // and the caption may be one of them.
    SetCaption(*_root, RowId(kButton, row), "");
    if (!classic) SetCaption(*_root, RowId(kQuestButton, row), label);
    SetCaption(*_root, RowId(kCaption, row), label);
  }
  if (classic) LayOutBottomBar();
  FitTalkTexts(*_root);
}

void QelQuestSelectMsgScreen::LayOutBottomBar() {
  constexpr float kAboveRows = 149, kBarHeight = 12;
  // Nine labels with two copies give last = 8. At 41 a row the window is then 9 * 41 + 149 + 12 =
  // 530 high. With no labels, room for one row stays.
  const int shown = std::min(int(_labels.size()), ClassicBuiltIn + int(_clonedRows.size()));
  const int last = std::max(shown - 1, 0);
  const Ref<Node> row = FindElement(*_classic, RowId(kRow, last));
  const float height = RowHeight(row);
  if (const Ref<Node> bar = FindElement(*_classic, "group_bottom"); bar && row)
    bar->rect->SetPos({bar->rect->Pos().x, row->rect->Pos().y - height});
  _classic->rect->SetLength(Axis::Y, height * float(last + 1) + kAboveRows + kBarHeight);
}

void QelQuestSelectMsgScreen::Show() {
  // Update unlocks the buttons once this countdown is over. Select checks the same countdown, so a
  // tap that comes through early is dropped as well.
  _debounce.Start(kDebounceSeconds);
  _locked = true;
  for (int row = 0; row < kMostRows; ++row) SetPressable(row, false);
  _root->SetActive(true);
  _root->SetIndex(-1);
  QelMobilePanelLayout::RaisePanel(*_root->rect);
}

void QelQuestSelectMsgScreen::Update() {
  if (!_locked || _debounce.Running()) return;
  _locked = false;
  // If the menu was hidden in the meantime nothing is unlocked; the next Show starts the lock
  // afresh.
  for (int row = 0; IsVisible() && row < kMostRows; ++row) SetPressable(row, row < std::ssize(_labels));
}

void QelQuestSelectMsgScreen::SetPressable(int row, bool pressable) {
  for (const std::string_view prefix : {kButton, kQuestButton})
    EachElement(*_root, RowId(prefix, row), [=](Node& element) {
      if (auto button = element.Get<Button>()) button->interactable = pressable;
    });
}

void QelQuestSelectMsgScreen::Select(uint8_t index) {
  if (_debounce.Running()) return LogInfo("[NpcUi] SelectMsg click ignored (debounce) index={}", index);
  // This is a copy because Hide clears _localSelect. Hiding comes before the call, so that a menu
  // which the callback opens isn't closed again.
  if (const auto choose = _localSelect) {
    if (index >= _labels.size()) return;
    LogInfo("[NpcUi] Local select index={}", index);
    Hide();
    return choose(index);
  }
  if (!_pkt || !GameClient(Gate::Gameplay)) return Hide();
  // The bound is tested first, as the index goes straight into the array. A button with a text id
  // below 1 can't be chosen, and the menu stays open for another tap.
  if (index >= kMostRows || _pkt->ButtonTextIds[index] < 1)
    return LogWarning("[NpcUi] SelectMsg invalid index={}", index);
  NpcMenu(*_pkt).Choose(index, 0);
  Hide();
}
