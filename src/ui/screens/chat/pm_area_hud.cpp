/*
 * Manages the private conversation windows: makes one per partner, places it, keeps a single one
 * expanded, and blinks those with unread lines along with the counter. Incoming and opened
 * conversations both pass through EnsureSlot, which finds or makes the window. The windows report
 * taps and typed text back through their callbacks. The logs live in a list outside the component
 * and are shared with the windows, so Bind can bring the windows back after the interface was
 * rebuilt.
 */
#include "ui/screens/chat/pm_area_hud.h"

#include "engine/assets/template.h"
#include "engine/base/clock.h"
#include "kit/same_name.h"
#include "net/records/game_scope.h"
#include "net/session/net_session.h"
#include "ui/core/kit/panel.h"
#include "ui/mobile/export_window.h"
#include "ui/mobile/hud_panel_drag.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/screens/chat/chat_hud.h"
#include "ui/screens/chat/pm_window.h"
#include "ui/screens/chat/private_lines.h"
#include "ui/screens/chat/whisper_hud.h"

namespace {

constexpr float BlinkInterval = 0.28f;
constexpr Color kCountAlert{1, 0.82f, 0.25f};
constexpr size_t kMostWindows = 40;

// What was said outlasts the windows, which end with the character as the whole interface does.
std::vector<std::pair<std::string, std::shared_ptr<PmWindow::Log>>> conversations;  // by partner, the oldest first
const EndsWith account{GameScope::Account, [] { conversations.clear(); }};

auto FindConversation(std::string_view peer) {
  return std::ranges::find_if(conversations, [=](const auto& known) { return SameName(known.first, peer); });
}

// The window writes into the very log that is listed here, so nothing has to be copied back when
// it ends.
std::shared_ptr<PmWindow::Log> LogWith(const std::string& peer) {
  const auto known = FindConversation(peer);
  if (known != conversations.end()) return known->second;
  return conversations.emplace_back(peer, std::make_shared<PmWindow::Log>()).second;
}

// The windows are placed freely.
void StopLayingOut(Node& list) {
  list.SetActive(true);
  if (auto stack = list.Get<Stack>()) stack->SetEnabled(false);
  if (auto fitter = list.Get<Fitter>()) fitter->SetEnabled(false);
}

}  // namespace

bool QelPmAreaHud::Ready() { return Instance() && Instance()->_root; }

void QelPmAreaHud::Bind(Node& overlay, Ref<Text> countLabel) {
  _pmCount = countLabel;
  if (_pmCount) _pmCountColor = _pmCount->color;
  _root = QelQelmExportPmArea::Ensure(overlay);
  if (!_root) return;
  constexpr float kInside = 4;  // what fills the canvas to its edges would reach under the notch, as backgrounds do
  Stretched(kInside, kInside, kInside, kInside).Put(_root->rect->SetScale(Vec2(1)));
  if (auto ground = _root->Get<Image>()) ground->hit = false;
  _template = QelQelmExportPmArea::LoadSlot();
  auto list = _root->Find("PMAreaSiralama", Case::Ignore);
  StopLayingOut(list ? *list : *_root);
  // Runs over a copy, because EnsureSlot can add to the list and, when the windows are full, erase
  // from it through Remove.
  for (const auto& [peer, log] : std::vector(conversations)) EnsureSlot(peer);
  SetOpen(false);
  WriteCount();
  if (auto* whisper = QelWhisperHud::Instance()) whisper->HideAll();
}

void QelPmAreaHud::Toggle() { SetOpen(_root && !_root->ActiveSelf()); }

void QelPmAreaHud::SetOpen(bool open) {
  if (_root) _root->SetActive(open);
}

void QelPmAreaHud::OpenPeer(std::string_view name) {
  if (Blank(name)) return;
  SetOpen(true);
  if (PmWindow* slot = EnsureSlot(Trim(name))) Expand(*slot);
}

void QelPmAreaHud::AddPrivate(std::string_view peer, std::string_view message, bool fromSelf) {
  if (Blank(peer) || message.empty()) return;
  // An own line doesn't open the area, so a whisper sent from elsewhere leaves it closed.
  if (!fromSelf) SetOpen(true);
  PmWindow* slot = EnsureSlot(Trim(peer));
  if (!slot) return;
  slot->Add(message, fromSelf);
  if (!slot->Alert()) return;
  // Starts the blink in its lit phase, so that a new line shows at once.
  _blinkOn = true;
  _blinkTimer = 0;
}

PmWindow* QelPmAreaHud::EnsureSlot(const std::string& peer) {
  // Clears out windows that were destroyed elsewhere; the loops below and in PlaceSlot rely on
  // there being no null entries.
  std::erase(_slots, nullptr);
  for (const auto& slot : _slots) {
    if (!SameName(slot->Peer(), peer)) continue;
    slot->DropBelowHp();
    return slot.get();
  }
  if (!_root || !_template) return nullptr;
  // The oldest window makes room, or the second oldest if the oldest is expanded. Its conversation
  // is forgotten with it.
  if (_slots.size() == kMostWindows) Remove(*_slots[_slots.front()->IsExpanded() ? 1 : 0]);
  Node& made = _template->Make(_root.get());
  made.SetName("PMSlot_" + peer);
  made.SetActive(true);
  made.Need<UiRect>();
  auto& slot = made.Add<PmWindow>();
  // Binding comes before placing, since the saved place is looked up by the partner's name.
  slot.Bind(peer, LogWith(peer));
  PlaceSlot(slot);
  slot.onExpand.Add(*this, [this, &slot] { Expand(slot); });
  slot.onRemove.Add(*this, [this, &slot] { Remove(slot); });
  slot.onSend.Add(*this, [this, &slot](const std::string& text) { SendPrivate(slot, text); });
  // Listed after it is placed, or PlaceSlot would count the new window's own row as taken.
  _slots.push_back(slot);
  WriteCount();
  return &slot;
}

// An expanded window would push the new bar up onto its own, where the two meet once it collapses.
void QelPmAreaHud::PlaceSlot(PmWindow& slot) {
  // Finds the lowest free row: with 0, 1 and 3 taken, the new window gets 2, so gaps left by
  // closed windows are filled.
  size_t row = 0;
  while (std::ranges::count(_slots, row, &PmWindow::Row) > 0) ++row;
  for (const auto& other : _slots) other->TakeRoomOfBarOnly(true);
  slot.PlaceInRow(row);
  for (const auto& other : _slots) other->TakeRoomOfBarOnly(false);
}

void QelPmAreaHud::Expand(PmWindow& slot) {
  for (const auto& other : _slots)
    if (other && other != &slot) other->Collapse();
  slot.Expand();
}

// One that was open when the trade began would lie over what the player has to see and press there.
void QelPmAreaHud::LieAboveTrade(bool above) {
  // Without a root the flag stays as it was, so a later call with the same value still takes
  // effect.
  if (!_root || std::exchange(_liesAboveTrade, above) == above) return;
  QelMobilePanelLayout::RaiseOverlay(*_root->rect, QelMobilePanelLayout::PanelSortAboveHud + 1);
  _root->Get<Canvas>()->ownOrder = above;
  if (above) CollapseAll();
}

bool QelPmAreaHud::CollapseAll() {
  bool wasSeen = false;
  for (const auto& slot : _slots) {
    if (!slot || !slot->IsExpanded()) continue;
    // Read before collapsing. A window that is expanded inside a closed area was not seen.
    wasSeen = slot->node().Active();
    slot->Collapse();
  }
  return wasSeen;
}

void QelPmAreaHud::SendPrivate(PmWindow& slot, const std::string& text) {
  // Shown at once, whether or not the request can go out. If the same line comes back while it is
  // still the last one, PmWindow::Add drops it.
  slot.Add(text, true);
  Expand(slot);
  auto* chat = QelChatHud::Instance();
  if (chat && GameClient(Gate::Gameplay))
    chat->Whispers().Request({.partner = slot.Peer(), .text = text, .shown = true, .reply = true});
}

void QelPmAreaHud::Remove(PmWindow& slot) {
  // The name is needed to find the log, so this comes before the window is destroyed. Closing a
  // window thus forgets what was said, and opening the partner again starts empty.
  if (const auto ended = FindConversation(slot.Peer()); ended != conversations.end()) conversations.erase(ended);
  QelHudPanelDrag::Unregister(*slot.node().rect);
  Destroy(slot.node());
  std::erase(_slots, nullptr);
  WriteCount();
  if (_slots.empty()) SetOpen(false);
}

void QelPmAreaHud::WriteCount() {
  if (_pmCount) _pmCount->Set(fmt::format("PM: {}", _slots.size()));
}

void QelPmAreaHud::Update() {
  // One timer drives all windows and the counter, so they blink in step: 0.28 seconds lit, then
  // 0.28 dark. Once no window has an alert, the counter gets back the colour that Bind stored.
  if (std::ranges::any_of(_slots, [](const auto& slot) { return slot && slot->Alert(); })) {
    _blinkTimer += float(Clock::RealDelta());
    if (_blinkTimer >= BlinkInterval) {
      _blinkTimer = 0;
      _blinkOn = !_blinkOn;
    }
    for (const auto& slot : _slots)
      if (slot) slot->ShowBlink(_blinkOn);
  } else {
    _blinkOn = false;
    _blinkTimer = 0;
  }
  if (_pmCount) _pmCount->color = _blinkOn ? kCountAlert : _pmCountColor;
}
