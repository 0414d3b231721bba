// The chat window's three layouts and their controls.
#include "ui/screens/chat/chat_hud.h"

#include "boot/ui_fonts.h"
#include "engine/base/clock.h"
#include "engine/platform/input.h"
#include "engine/ui/canvas.h"
#include "net/records/chat_packet.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/optional_element.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/safe_area.h"
#include "ui/core/ui_groups.h"
#include "ui/core/uif/ui_button_visual.h"
#include "ui/core/uif/uif_log_scroll.h"
#include "ui/mobile/export_overlay.h"
#include "ui/mobile/hud_place.h"
#include "ui/screens/chat/chat_controls.h"
#include "ui/screens/chat/chat_log.h"
#include "ui/screens/chat/chat_size_adjuster.h"
#include "ui/screens/chat/last_notice.h"
#include "ui/screens/chat/log_toast.h"
#include "ui/screens/chat/pm_area_hud.h"
#include "ui/screens/chat/private_lines.h"
#include "ui/screens/chat/system_log.h"
#include "ui/screens/hotkeys/hud_layout_edit.h"

using namespace ChatControls;

namespace {

// The name of a control in the layout, and the chat type that pressing it selects for sending.
struct Channel {
  std::string_view control;
  uint8_t type;
};
constexpr Channel kTabs[] = {{"all", QelChatType::General},
                             {"pt", QelChatType::Party},
                             {"clan", QelChatType::Tovriks},
                             {"shout", QelChatType::Shout}};  // in the order of ChatLog::Tab
// The clan and tovriks buttons select the same type, so in a layout with both they light up
// together.
constexpr Channel kChannelButtons[] = {{"btn_normal", QelChatType::General},    {"btn_private", QelChatType::Private},
                                       {"btn_party_force", QelChatType::Party}, {"btn_shout", QelChatType::Shout},
                                       {"btn_clan", QelChatType::Tovriks},      {"btn_tovriks", QelChatType::Tovriks},
                                       {"btn_union", QelChatType::Alliance}};

// A pointer to member lets one loop wire every toggle to its own flag. Two ids in the table share
// the clan flag.
struct ListenToggle {
  std::string_view id;
  bool ChatLog::Listening::*flag;
};
constexpr ListenToggle kListenToggles[] = {
    {"btn_check_normal", &ChatLog::Listening::normal},     {"btn_check_private", &ChatLog::Listening::whispers},
    {"btn_check_party_force", &ChatLog::Listening::party}, {"btn_check_shout", &ChatLog::Listening::shout},
    {"btn_check_clan", &ChatLog::Listening::clan},         {"btn_check_union", &ChatLog::Listening::alliance},
    {"btn_check_tovriks", &ChatLog::Listening::clan}};

constexpr double kSubmitDelay = 0.2;  // after the focus, so that the key that gave it sends nothing
// The first of each pair is the least size accepted, the second the size given instead when a
// window is smaller.
constexpr Vec2 kSmallestChat{360, 160}, kChatSize{711.5f, 273.56f};
constexpr Vec2 kSmallestLogs{200, 120}, kLogsSize{426.5f, 285.5123f}, kLogsPos{11.125f, 0};

// Looks at direct children only. Names such as "Show" occur both in the chat panel and inside its
// logs panel, where a deeper search could return the wrong one.
Ref<Node> FindDirect(const Node& root, std::string_view name) {
  for (Node* child : root.Children())
    if (child->Named(name, Case::Ignore)) return *child;
  return nullptr;
}

bool Smaller(const UiRect& rect, Vec2 size) { return rect.Size().x < size.x || rect.Size().y < size.y; }

void ShowOn(Control& control, bool on) {
  if (auto visual = control.node().Get<QelUiButtonVisual>()) visual->SetOn(on);
}

}  // namespace

QelChatHud::~QelChatHud() = default;

// The binding functions use these components without checking them, so this has to run before any
// Bind.
void QelChatHud::Created() {
  _log = node().Add<ChatLog>();
  _systemLog = node().Add<SystemLog>();
  node().Add<LogToast>();
  _lastNotice = node().Add<LastNotice>();
}

// The first successful call chooses the layout: the exported one, else the nation's group, else
// the window built in code. Later calls keep that choice and only apply the nation, or restore the
// sizes of the exported panels.
void QelChatHud::Bind(const QelUifBuilder::BuildResult& build, int nation) {
  if (_bound) {
    ApplyNation(nation);
    if (_chatNew) RestoreChatNewPanels();
    return;
  }
  Node* canvas = build.Root ? &build.Root->node() : nullptr;
  const bool hasLayout = (canvas && TryBindChatNew(*canvas)) || TryBindUif(build, nation);
  if (!hasLayout && canvas) BindProcedural(*canvas);
  FinishBinding();
}

// Without a build result there are no nation groups to try, so only the exported and the
// code-built window remain.
void QelChatHud::Bind(Node& canvas) {
  if (_bound) return;
  if (!TryBindChatNew(canvas)) BindProcedural(canvas);
  FinishBinding();
}

// With no root the window stays unbound, so a later Bind tries again. Once bound, both Bind
// functions return before this point, which keeps Subscribe to a single call.
void QelChatHud::FinishBinding() {
  _bound = bool(_root);
  if (!_bound) return;
  Subscribe();
}

// ---- The exported layout

bool QelChatHud::TryBindChatNew(Node& canvas) {
  // Both tests that can fail come before any member is set, so that after a false the next layout
  // starts with no root.
  auto panel = QelQelmExportChatNew::Ensure(canvas);
  if (!panel || !panel->rect) return false;
  auto input = FindNamed<InputField>(panel, "InputField");
  auto full = FindNamed(panel, "ChatFull");
  // Either an input field or a place for the lines is enough; a panel with neither is of no use as
  // a chat.
  if (!input && !FindNamed(full ? full : panel, "Content")) return false;
  _root = *panel->rect;
  _chatNew = true;
  panel->SetActive(true);
  _chatPanel = FindNamed(panel, "ChatPanel");
  if (_chatPanel) _chatPanel->Need<HudPart>();
  _showButton = FindDirect(*panel, "Show");
  if (input) UseInput(*input);
  BindChatNewLines(full ? *full : *panel);
  BindChatNewButtons(*panel);
  BindLogsPanel(*panel);
  BindPmArea(*panel);
  if (auto strip = FindNamed(panel, "LastNotice")) _lastNotice->Bind(*strip);
  RestoreChatNewPanels();
  QelHudPlace::Bind(*_root, QelHudLayout::Chat);
  // Read after QelHudPlace::Bind, so that a position applied there counts as the home position.
  _rootHome = _root->Pos();
  panel->Each<ScrollView>(EnsureChatScrollbar);
  RefreshChatNewTabs();
  SetChatNewVisible(true);
  return true;
}

// Lines are shown as separate views here, unlike in the other layouts, which write into one text.
void QelChatHud::BindChatNewLines(Node& full) {
  constexpr float kAtTheTop = 0.98f;
  auto scroll = FindNamed<ScrollView>(full, "Scroll View");
  _log->ShowAsViews(FindNamed(full, "Content"), scroll, QelQelmExportChatNew::LoadLinePrefab());
  QelChatSizeAdjuster::Bind(FindNamed(full, "Adjuster"), _root.get());
  if (!scroll) return;
  scroll->onScroll.Clear();
  scroll->onScroll.Add(*this, [this](float position) {
    // Scrolling to 0.95 switches following off, while 0.99 leaves it on. Returning past the mark
    // does not switch it on again; that takes the Autoscroll button.
    if (position < kAtTheTop) _log->autoScroll = false;
  });
}

// Buttons that the panel lacks are passed over by WireButton, so a partial layout still binds.
void QelChatHud::BindChatNewButtons(Node& panel) {
  for (int tab = 0; tab < std::ssize(kTabs); ++tab)
    WireButton(PartBelow<Button>(FindNamed(panel, kTabs[tab].control)),
               [this, tab] { SetChatNewTab(tab, kTabs[tab].type); });
  // The logs panel has a "Hide" of its own, so the chat panel is searched first and the whole
  // panel only as a fallback.
  auto hide = FindNamed(_chatPanel, "Hide");
  WireButton(PartBelow<Button>(hide ? hide : FindNamed(panel, "Hide")), [this] { SetChatNewVisible(false); });
  WireButton(PartBelow<Button>(_showButton ? _showButton : FindNamed(panel, "Show")),
             [this] { SetChatNewVisible(true); });
  WireButton(PartBelow<Button>(FindNamed(panel, "Autoscroll")), [this] { ToggleAutoScroll(); });
  WireButton(PartBelow<Button>(FindNamed(panel, "ShowPM")), [] {
    if (auto* area = QelPmAreaHud::Instance()) area->Toggle();
  });
}

// The log text is sought in the whole panel when there is no logs panel. The buttons and the size
// adjuster need that panel, hence the early return between them.
void QelChatHud::BindLogsPanel(Node& panel) {
  _logsPanel = FindDirect(panel, "Logs");
  if (auto text = FindNamed<Text>(_logsPanel ? *_logsPanel : panel, "Text (Legacy)")) _systemLog->Bind(*text);
  if (!_logsPanel) return;
  _logsPanel->Need<HudPart>();
  WireButton(PartBelow<Button>(FindNamed(FindNamed(_logsPanel, "Full"), "Hide")), [this] { SetLogsVisible(false); });
  WireButton(PartBelow<Button>(FindDirect(*_logsPanel, "Show")), [this] { SetLogsVisible(true); });
  QelChatSizeAdjuster::Bind(FindNamed(_logsPanel, "Adjuster"), _logsPanel->rect);
}

void QelChatHud::BindPmArea(Node& panel) {
  auto button = FindNamed(panel, "ShowPM");
  QelPmAreaHud::Ensure(&node()).Bind(panel.Parent() ? *panel.Parent() : panel, PartBelow<Text>(button));
}

// The panel and the button that brings it back are never shown together, so one of the two stays
// within reach.
void QelChatHud::SetChatNewVisible(bool show) {
  SetActive(_chatPanel, show);
  SetActive(_showButton, !show);
}

// The logs panel itself must stay active, because its "Show" button is its child and would vanish
// with it. Only the "Full" part is hidden.
void QelChatHud::SetLogsVisible(bool show) {
  if (!_logsPanel) return;
  _logsPanel->SetActive(true);
  SetActive(FindNamed(_logsPanel, "Full"), show);
  SetActive(FindDirect(*_logsPanel, "Show"), !show);
}

// Changes both what is read and what is sent. The tab is stored first, since refreshing the
// markers compares against it.
void QelChatHud::SetChatNewTab(int tab, uint8_t sendType) {
  if (_chatNew) _log->tab = ChatLog::Tab(tab);
  RefreshChatNewTabs();
  _log->Repaint();
  SetChatMode(sendType);
}

// The index into kTabs is also the value of ChatLog::Tab, so a new entry has to keep both in step.
// Without a root the loop does not run.
void QelChatHud::RefreshChatNewTabs() {
  for (int tab = 0; _root && tab < std::ssize(kTabs); ++tab)
    if (auto button = FindNamed(_root->node(), kTabs[tab].control))
      SetActive(QelSafeArea::Find(*button, "Active"), ChatLog::Tab(tab) == _log->tab);
}

// Being too small in one direction replaces the whole size: 400 by 100 becomes 711.5 by 273.56.
// The logs then get their position back too. The logs are opened in any case, so a later Bind also
// reopens them after the player has hidden them.
void QelChatHud::RestoreChatNewPanels() {
  if (_root && Smaller(*_root, kSmallestChat)) _root->SetSize(kChatSize);
  if (UiRect* logs = _logsPanel ? _logsPanel->rect : nullptr; logs && Smaller(*logs, kSmallestLogs))
    logs->SetSize(kLogsSize).SetPos(kLogsPos);
  SetLogsVisible(true);
}

// Only switching on repaints; switching off leaves the view where it is.
void QelChatHud::ToggleAutoScroll() {
  _log->autoScroll = !_log->autoScroll;
  if (_log->autoScroll) _log->Repaint();
}

// ---- The nation's group, and the window built in code

bool QelChatHud::TryBindUif(const QelUifBuilder::BuildResult& build, int nation) {
  // Nation 2 gets the second group if it exists, and other nations get the first. If the first is
  // missing, the second serves whatever the nation. The group not chosen is hidden, and with
  // neither there is no root and the result is false.
  auto first = build.ById[QelUiGroups::Chat.Ka];
  auto second = build.ById[QelUiGroups::Chat.El];
  _root = !first || (nation == 2 && second) ? second : first;
  if (first) first->node().SetActive(first == _root);
  if (second) second->node().SetActive(second == _root);
  if (_root) RebindControls(_root->node());
  return bool(_root);
}

// Does nothing for the exported layout, which is shared by the nations. Otherwise it looks among
// the root's siblings for the nation's group and keeps the present root if there is none.
void QelChatHud::ApplyNation(int nation) {
  Node* parent = _root && !_chatNew ? _root->node().Parent() : nullptr;
  if (!parent) return;
  const auto find = [&](std::string_view id) { return FindElement(*parent, id, {.by = By::IdOrName}); };
  if (const auto own = find(QelUiGroups::Chat(nation)); own && own->rect) _root = *own->rect;
  for (std::string_view id : {QelUiGroups::Chat.Ka, QelUiGroups::Chat.El}) {
    const auto group = find(id);
    if (!group) continue;
    // The controls are rebound only in the group that stays, because the members must not end up
    // pointing into the hidden one.
    group->SetActive(group == &_root->node());
    if (group->ActiveSelf()) RebindControls(*group);
  }
}

// Runs again each time the nation is applied, perhaps on the same group. Each step therefore
// replaces what an earlier run left: handlers are cleared before they are added and the channel
// list is rebuilt.
void QelChatHud::RebindControls(Node& root) {
  auto& group = root.Need<CanvasGroup>();
  group.interactable = group.blocksHits = true;
  group.alpha = 1;
  InputField& input = EnsureEditInput(root);
  // Only once: a field that is narrowed at every entry into the game would dwindle.
  if (!input.node().Get<QelChatInputClick>()) ShrinkEditForSend(input);
  // This adds the QelChatInputClick whose absence was tested above, so it has to come after the
  // narrowing.
  UseInput(input);
  UseClassicLog(root, FindText(root, "text0"), 22);
  root.SetIndex(-1);

  // The old entries may belong to the other nation's group.
  _channels.clear();
  for (const Channel& channel : kChannelButtons) {
    auto button = FindButton(root, channel.control);
    if (button) _channels.push_back({button, channel.type});
    WireButton(button, [this, type = channel.type] { SetChatMode(type); });
  }
  for (const ListenToggle& toggle : kListenToggles) WireListenToggle(root, toggle.id, _log->listening.*toggle.flag);
  SetChatMode(_chatType);
  QelUiFonts::PolishRoot(&root);
}

// The last resort, which leaves an existing root alone so that no second window is built over it.
void QelChatHud::BindProcedural(Node& canvas) {
  if (_root) return;
  const PlainWindow window = BuildPlainWindow(canvas);
  _root = *window.root.rect;
  UseInput(window.input);
  UseClassicLog(window.root, window.log, 6);
}

// The handler reads _input at the time of the press, so it follows a field that is replaced later.
// A layout without a log text gets no scroll area, and the log is told so by a null.
void QelChatHud::UseClassicLog(Node& root, Ref<Text> log, float leftInset) {
  constexpr float kBottomInset = 42;
  WireButton(EnsureSendButton(root), [this] {
    if (_input) TrySendChat(_input->Value());
  });
  _log->ShowAsText(log, log ? &QelUifLogScroll::Ensure(root, *log, "scroll", kBottomInset, leftInset) : nullptr);
}

// Binds a listening flag to a toggle or, where the layout has none by that id, to a plain button.
// The handlers keep a reference to the flag, so it must outlive them; the caller passes one that
// lives in the log.
void QelChatHud::WireListenToggle(Node& root, std::string_view id, bool& flag) {
  const auto listen = [this, &flag](Control& control, bool on) {
    flag = on;
    ShowOn(control, on);
    _log->Repaint(false);
  };
  if (auto toggle = FindToggle(root, id)) {
    HardenSelectable(*toggle);
    toggle->onChange.Clear();
    // The old handlers are gone and the value is set silently, so showing the present state does
    // not count as a change and causes no repaint.
    toggle->SetSilently(flag);
    ShowOn(*toggle, flag);
    toggle->onChange.Add(*_log, [=](bool on) { listen(*toggle, on); });
  } else if (auto button = FindButton(root, id)) {
    ShowOn(*button, flag);
    // A button has no state of its own, so its handler carries one, starting from the flag. If the
    // flag is true, the first press stores false and the second true.
    WireButton(button, [=, on = flag]() mutable {
      on = !on;
      listen(*button, on);
    });
  }
}

void QelChatHud::RefreshChannelVisuals() {
  for (const ChannelButton& channel : _channels)
    if (channel.button) ShowOn(*channel.button, channel.type == _chatType);
}

// ---- Controls of any layout

void QelChatHud::WireButton(Ref<Button> button, std::function<void()> action) {
  // A missing button is no error. Clearing first leaves exactly one handler after repeated
  // binding, but it also drops handlers that others have added.
  if (!button) return;
  HardenSelectable(*button);
  button->onClick.Clear();
  button->onClick.Add(*this, std::move(action));
}

// Every layout's field passes through here. The submit handler is set rather than added, so
// binding the same field again does not send a line twice.
void QelChatHud::UseInput(InputField& input) {
  _input = input;
  HardenInput(input);
  input.node().Need<QelChatInputClick>().Owner = *this;
  input.onSubmit.Set(*this, &QelChatHud::OnSubmit);
}

// Hardens the field again, since its settings may have changed since binding. After a focus at
// 10.0 seconds, submits are to be ignored until 10.2.
void QelChatHud::FocusInput() {
  if (!_input) return;
  BringToFront();
  HardenInput(*_input);
  if (ui::Focused() != _input) _input->Focus();  // a tap has put the caret where it belongs
  _ignoreSubmitUntil = Clock::Real() + kSubmitDelay;
}

// Waits until Return is released and then one frame more, so that the press that opened the field
// is over before the field can receive it. The pending mark is cleared last, which keeps Update
// from starting a second wait.
Step QelChatHud::FocusAfterEnter() {
  while (Input::Down(Key::Return)) co_await NextFrame();
  co_await NextFrame();
  FocusInput();
  _focusPending = false;
}

void QelChatHud::Update() {
  // A field that has vanished while the window stands is found or built anew, before the key is
  // looked at below.
  if (_root && !_input) UseInput(EnsureEditInput(_root->node()));
  // A whisper request left unanswered too long is closed as a failure with no name.
  if (_whispers->Overdue()) ApplyChatTargetResult(false, "");
  // A Return that has ended a line in some field, or begun a new one, is not meant for the chat.
  if (!_input || !Input::Pressed(Key::Return) || _wasTyping || ui::Typing() || _focusPending) return;
  _focusPending = true;
  Start(*this, FocusAfterEnter());
}

// Records the typing state at the end of the frame, for the next Update to read. A Return that has
// just closed a field is thereby still recognised, though ui::Typing is already false.
void QelChatHud::LateUpdate() { _wasTyping = ui::Typing(); }

// Leaving the game ends the wait for the key.
void QelChatHud::Disabled() { _focusPending = false; }
