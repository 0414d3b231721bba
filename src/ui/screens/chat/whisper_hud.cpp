/*
 * Runs a window and a tab for each private conversation, both copied from hidden templates.
 * OpenOrFocus notes the name in _opening and hands a request to the chat's PrivateLines;
 * OnChatTargetResult later opens the window if the confirmed name was noted. HandlePrivateChat
 * brings in lines from the server. Both get their session from EnsureSession, which also routes
 * what the player types back to PrivateLines. Where QelPmAreaHud is ready, requests are ignored
 * here and lines are passed on to it.
 */
#include "ui/screens/chat/whisper_hud.h"

#include "boot/pack.h"
#include "engine/assets/assets.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "kit/guarded.h"
#include "kit/same_name.h"
#include "model/chat/msg_bus.h"
#include "model/units/player_state.h"
#include "net/session/net_session.h"
#include "ui/core/uif/uif_json.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/screens/chat/chat_hud.h"
#include "ui/screens/chat/pm_area_hud.h"
#include "ui/screens/chat/private_lines.h"
#include "ui/screens/chat/whisper_session.h"

namespace {

constexpr size_t kMostSessions = 40;

// Windows and tabs each lie in a fan.
struct Fan {
  Vec2 anchor, first, step;
};
constexpr Fan kWindows{.anchor = {0.5f, 0.5f}, .first = {140, -40}, .step = {28, -36}};
constexpr Fan kTabs{.anchor = {0, 0}, .first = {12, 200}, .step = {8, 24}};

void PutInFan(Node& window, const Fan& fan, int place) {
  window.rect->PinTo(fan.anchor).SetScale(Vec2(1));
  // Place 0 of the windows lies at (140, -40) from the anchor and place 1 at (168, -76); the first
  // two tabs lie at (12, 200) and (20, 224).
  window.rect->SetPos(fan.first + fan.step * float(place));
}

Ref<UiRect> LoadTemplate(const QelUifBuilder::BuildResult& build, Node* canvas, std::string_view group,
                         std::string_view path) {
  // The built screen may hold the group already; the packed layout is read only when it doesn't.
  if (auto there = build.ById[group]) return there;
  const auto text = canvas ? QelPack::Load<TextAsset>(path) : nullptr;
  if (!text) {
    LogWarning("[Whisper] Missing UI resource {}", path);
    return nullptr;
  }
  std::optional<QelUifFile> file;
  Guarded(fmt::format("[Whisper] {}", path), [&] { file = QelUifJson::ParseFile(text->text); });
  QelUifBuilder::BuildResult index;
  return file ? QelUifBuilder::AppendScreenGroup(*file, *canvas, index, group, true) : nullptr;
}

Node& CopyHidden(UiRect& source, Node& canvas, const std::string& name) {
  // The copy starts inactive, so neither window nor tab shows until the session expands or
  // minimizes.
  Node& copy = Copy(source.node(), &canvas, CopyAs::Inactive);
  copy.SetName(name);
  return copy;
}

PrivateLines* Whispers() {
  auto* chat = QelChatHud::Instance();
  return chat ? &chat->Whispers() : nullptr;
}

}  // namespace

void QelWhisperHud::Bind(const QelUifBuilder::BuildResult& build, Node& canvas) {
  _canvas = canvas;
  EnsureTemplates(build);
  if (QelPmAreaHud::Ready()) HideAll();
}

void QelWhisperHud::EnsureTemplates(const QelUifBuilder::BuildResult& build) {
  // A template is looked up only while it is missing, so EnsureSession can call this again with an
  // empty build and fall back on the pack.
  if (!_openTemplate)
    _openTemplate = LoadTemplate(build, _canvas.get(), "Group_Co_WhisperOpen", "UI/CoWhisperOpen/re_whisper_open");
  if (!_closeTemplate)
    _closeTemplate = LoadTemplate(build, _canvas.get(), "Group_Co_WhisperClose", "UI/CoWhisperClose/re_whisper_close");
  for (const Ref<UiRect>& source : {_openTemplate, _closeTemplate})
    if (source) source->node().SetActive(false);
}

void QelWhisperHud::HideAll() {
  // The list is emptied before the first session closes, so the Relayout inside CloseSession finds
  // nothing to place.
  for (const auto& session : std::exchange(_sessions, {}))
    if (session) CloseSession(*session);
}

void QelWhisperHud::OpenOrFocus(std::string_view name, bool, std::string_view firstMessage) {
  if (QelPmAreaHud::Ready() || Blank(name) || !GameClient(Gate::Gameplay) || !Whispers()) return;
  // The name goes in first: Request may ask the server at once, and an answer opens a window only
  // for names noted here.
  _opening.insert(Trim(name));
  Whispers()->Request({.partner = Trim(name), .text = Trim(firstMessage)});
}

void QelWhisperHud::OnChatTargetResult(bool ok, std::string_view name) {
  // Takes the name out as well as finding it, so one request opens the window once.
  const auto wasToOpen = [this](std::string_view partner) {
    return std::erase_if(_opening, [partner](const std::string& each) { return SameName(each, partner); }) > 0;
  };
  if (!ok || Blank(name)) {
    // A refusal is matched by the name asked for, so this has to run before PrivateLines::Answer,
    // which clears or replaces it.
    const std::string asked = Whispers() ? Whispers()->Asked() : "";
    if (wasToOpen(asked)) QelMsgBus::System("Whisper target not found: " + asked);
  } else if (wasToOpen(name)) {
    if (WhisperSession* session = EnsureSession(Trim(name))) session->Expand();
  }
}

void QelWhisperHud::HandlePrivateChat(std::string_view sender, std::string_view message, bool fromSelf) {
  if (QelPmAreaHud::Ready()) return QelPmAreaHud::Instance()->AddPrivate(sender, message, fromSelf);
  // For an own line the sender is the partner too: it picks the window, while the player's own
  // name is put before the text.
  const std::string peer = Trim(sender);
  if (peer.empty() || message.empty()) return;
  if (WhisperSession* session = EnsureSession(peer))
    session->Add(fromSelf ? QelPlayerState::Current().Name : sender, message, fromSelf);
}

WhisperSession* QelWhisperHud::EnsureSession(const std::string& name) {
  // Refs to destroyed sessions go first, because the loop below dereferences each one.
  std::erase(_sessions, nullptr);
  for (const auto& session : _sessions)
    if (SameName(session->PeerName(), name)) return session.get();
  EnsureTemplates({});
  if (!_canvas || !_openTemplate || !_closeTemplate) {
    LogWarning("[Whisper] Templates missing — bake HudCanvas with whisper UI.");
    return nullptr;
  }
  // The front is the oldest by creation, not by last use, as nothing reorders the list.
  if (_sessions.size() == kMostSessions) CloseSession(*_sessions.front());
  auto& session = CopyHidden(*_openTemplate, *_canvas, "WhisperOpen_" + name).Add<WhisperSession>();
  session.Bind(name, CopyHidden(*_closeTemplate, *_canvas, "WhisperClose_" + name));
  // Above the "Open" buttons over the heads of NPCs.
  QelMobilePanelLayout::RaiseOverlay(*session.node().rect, QelMobilePanelLayout::PanelSortAboveHud);
  session.onShown.Add(*this, &QelWhisperHud::Relayout);
  session.onClose.Add(*this, [this, &session] { CloseSession(session); });
  // The name is captured by copy, since the parameter's string may be gone when the player types.
  session.onSend.Add(*this, [name](const std::string& text) {
    if (Whispers() && GameClient(Gate::Gameplay)) Whispers()->Send({.partner = name, .text = text, .reply = true});
  });
  _sessions.push_back(session);
  return &session;
}

void QelWhisperHud::CloseSession(WhisperSession& session) {
  // The tab is a node of its own on the canvas, not a child of the window, so it needs its own
  // Destroy.
  if (auto tab = session.Tab()) Destroy(*tab);
  Destroy(session.node());
  Relayout();
}

// Places are counted anew in the order of _sessions, windows and tabs apart, so a closed one
// leaves no gap. With A open, B as a tab and C open, C gets window place 1 and B tab place 0. A
// session that shows neither takes no place.
void QelWhisperHud::Relayout() {
  std::erase(_sessions, nullptr);
  int windows = 0, tabs = 0;
  for (const auto& session : _sessions) {
    if (session->IsExpanded())
      PutInFan(session->node(), kWindows, windows++);
    else if (auto tab = session->Tab(); tab && tab->ActiveSelf())
      PutInFan(*tab, kTabs, tabs++);
  }
}

void QelWhisperHud::Update() {
  for (const auto& session : _sessions)
    if (session) session->Blink(float(Clock::RealDelta()));
}
