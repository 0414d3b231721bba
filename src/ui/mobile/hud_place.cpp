/*
 * Lets the player arrange the HUD. Binding a widget notes its present place as the default, gives
 * it a handle and applies the saved layout. While QelHudLayout::Editing is on, dragging the handle
 * moves the target and its followers; the release saves the place and tells the owner. Arrange
 * sends the bound widgets home and then to the places of a given layout, which serves both the
 * reset and a change of character. The defaults, the key of the bound layout and the offset at the
 * top right are shared by the handles and the functions of QelHudPlace.
 */
#include "ui/mobile/hud_place.h"

#include "engine/scene/scenes.h"
#include "ui/core/kit/panel.h"
#include "ui/core/kit/pixel_box.h"
#include "ui/core/root/game_ui.h"
#include "ui/mobile/free_drag.h"
#include "ui/screens/chat/chat_hud.h"
#include "ui/screens/hotkeys/hotkey_hud.h"
#include "ui/screens/hotkeys/hud_layout_edit.h"
#include "ui/screens/status/server_channel_hud.h"

namespace {

constexpr std::string_view kHandle = "PlaceHandle";
constexpr Color kAmber{1, 0.85f, 0.35f};

// By widget id. Arrange skips a widget whose id isn't in here.
std::map<std::string, Vec2, std::less<>> defaults;
std::string boundLayoutKey;
std::optional<Vec2> topRightOffset;  // none until it has been read
Ref<UiRect> topRightPanel;
Ref<Node> finishBar;

// Lays the handle over what is drawn of a bar, whose group may be as large as the screen.
void FitHandle(UiRect& handle, const UiRect& bar) {
  const PixelBox whole = PixelBox::Of(bar), drawn = PixelBox::Around(bar.node());
  // What is drawn is cut to the bar's own rectangle, and the offsets count from its corners. In a
  // bar from 0 to 1000 at a scale of 1, with drawings from 400 to 600, they are 400 and -400.
  const Vec2 min = bar.ToLocal(glm::max(drawn.min, whole.min)), max = bar.ToLocal(glm::min(drawn.max, whole.max));
  handle.SetOffsets(min - bar.Local().pos, max - bar.Local().Max());
}

// The chat and the panels at the top right keep their place themselves, so they must hear of a new
// one. Nothing is saved from here; OnEndDrag has done that before it calls this.
void TellOwner(const QelHudWidgetDrag& drag) {
  if (auto* chat = QelChatHud::Instance(); chat && drag.WidgetId == QelHudLayout::Chat)
    chat->AdoptPlace(drag.Target->Pos());
  if (drag.WidgetId == QelHudLayout::TopRight) QelHudPlace::SetTopRightOffset(drag.Target->Pos(), false);
}

void ApplySavedPlace(QelHudWidgetDrag& drag, const QelHudLayoutFile& layout) {
  const Vec2 before = drag.Target->Pos();
  QelHudLayout::Apply(layout, drag.WidgetId, drag.Target.get());
  // The followers have no entries of their own in the layout. They get the distance by which the
  // layout has moved the widget.
  drag.ShiftFollowers(drag.Target->Pos() - before);
}

// Every widget that has a default goes there, and then to its place in this layout.
void Arrange(const QelHudLayoutFile& layout) {
  All<QelHudWidgetDrag>([&](QelHudWidgetDrag& drag) {
    const auto home = defaults.find(drag.WidgetId);
    if (!drag.Target || home == defaults.end()) return;
    // Starting from home makes the result independent of where things were. A widget with its home
    // at 100 and its saved place at 130 shifts by 30, so a follower with its home at 110 ends at
    // 140.
    drag.Target->SetPos(home->second);
    for (const auto& follower : drag.Followers)
      if (follower.rect) follower.rect->SetPos(follower.home);
    ApplySavedPlace(drag, layout);
    TellOwner(drag);
  });
  QelHudWidgetDrag::RefreshRaycasts();
}

void FinishLayout() {
  if (auto* bar = QelHotkeyHud::Instance()) bar->FinishLayout();
}

void ResetLayout() {
  if (auto* bar = QelHotkeyHud::Instance()) bar->ResetLayout();
}

void AddFinishButton(const Panel& bar, std::string_view caption, float x, Color color, void (*action)()) {
  constexpr Look kCaption{.text = {1, 0.95f, 0.82f}, .size = 20, .style = FontStyle::Bold};
  Button& button = bar.AddButton(caption, Pinned({1, 0.5f}, {x, 0}, 112, 44), "", look::Framed(color), action);
  Panel(button.node(), button).AddLabel("Label", Stretched(), caption, kCaption);
}

Node& BuildFinishBar() {
  constexpr Look kGround = look::Framed({0.08f, 0.06f, 0.04f, 0.94f});
  constexpr Look kTitle{.text = {0.95f, 0.86f, 0.55f}, .size = 18, .style = FontStyle::Bold, .align = Align::Left};
  const QelGameUi* ui = QelGameUi::Instance();
  Node& layer = Node::Create("HudFinish", ui ? &ui->node() : nullptr);
  if (!ui) Scenes::Keep(layer);
  layer.Add<UiRect>().Stretch();
  Canvas& canvas = MakeLayer(layer, {.order = 9800});
  // A finger that misses the widgets neither selects anybody nor turns the camera.
  Panel(AddLayer(layer, "UnderHud", {.order = -1000}), canvas).AddBox("Ground", Stretched(), {.color = kClear});
  const Panel screen(layer, canvas);
  const Panel bar = screen.AddBox("Bar", Pinned({0.5f, 1}, {0, -8}, 460, 64), kGround);
  bar.AddLabel("Title", Stretched(12, 0, 250, 0), "Yerleştir", kTitle);
  AddFinishButton(bar, "Bitti", -12, {0.45f, 0.28f, 0.08f}, FinishLayout);
  // 120 units beside the other button: its width of 112 and a gap of 8.
  AddFinishButton(bar, "Sıfırla", -132, {0.22f, 0.16f, 0.10f}, ResetLayout);
  return layer;
}

Ref<Node> TopRightHost() {
  // The canvas of the server and channel bars comes first, the root of the game's UI is the
  // fallback. With neither there is no host, and EnsureTopRightPanel makes nothing.
  if (const auto* bars = QelServerChannelHud::Instance(); bars && bars->LayoutCanvas()) return bars->LayoutCanvas();
  const QelGameUi* ui = QelGameUi::Instance();
  return ui ? &ui->node() : nullptr;
}

}  // namespace

// ---- QelHudWidgetDrag

void QelHudWidgetDrag::RefreshRaycasts() {
  All<QelHudWidgetDrag>([](QelHudWidgetDrag& drag) {
    if (drag.Target) drag.RefreshLook();
  });
}

// Needs a target, which RefreshRaycasts checks. The handle's image is changed only if the handle
// is an element of its own; the target's image is handled below in either case.
void QelHudWidgetDrag::RefreshLook() {
  using namespace QelHudLayout;
  if (const auto handle = node().Get<Image>(); handle && &node() != &Target->node()) {
    handle->hit = Editing;
    handle->color = kAmber.WithAlpha(0);  // so that it isn't measured with the bar
    if (Editing && (WidgetId == StateBar || WidgetId == CmdBar)) FitHandle(*node().rect, *Target);
    if (Editing) handle->color.a = 0.16f;
    if (Editing) node().SetIndex(-1);
  }
  const auto image = Target->node().Get<Image>();
  if (!image) return;
  // These three take touches during play as well. Any other target with an image lets them through
  // unless the layout is being edited.
  image->hit = Editing || WidgetId == Joystick || WidgetId == QelHudLayout::Target || WidgetId == Settings;
  if (WidgetId == Cluster || WidgetId == CmdStrip) image->color = Editing ? kAmber.WithAlpha(0.12f) : kClear;
}

void QelHudWidgetDrag::ShiftFollowers(Vec2 delta) {
  constexpr float kShortest = 0.1f;
  if (glm::length(delta) < kShortest) return;
  for (const Follower& follower : Followers)
    if (follower.rect) follower.rect->SetPos(follower.rect->Pos() + delta);
}

void QelHudWidgetDrag::Created() {
  if (!Target) Target = node().rect;
  _room = QelFreeDrag::RoomAround(node());
}

// The player may unfold or turn the phone, or choose another size for the interface.
void QelHudWidgetDrag::Update() {
  const Vec2 room = QelFreeDrag::RoomAround(node());
  // The exchange stores the new room at once, so one change applies the layout once.
  if (!Target || std::exchange(_room, room) == room) return;
  const Vec2 before = Target->Pos();
  ApplySavedPlace(*this, QelHudLayout::Load());
  if (Target->Pos() != before) TellOwner(*this);
}

bool QelHudWidgetDrag::Movable() const { return QelHudLayout::Editing && Target; }

void QelHudWidgetDrag::OnInitializePotentialDrag(PointerEvent& event) {
  if (!Movable()) event.Decline();
}

void QelHudWidgetDrag::OnBeginDrag(PointerEvent& event) {
  if (Movable()) _grab.Begin(*Target, event.pos);
}

void QelHudWidgetDrag::OnDrag(PointerEvent& event) {
  if (!Movable()) return;
  const Vec2 before = Target->Pos();
  _grab.Move(*Target, event.pos);
  ShiftFollowers(Target->Pos() - before);
  // The panels at the top right are placed by this offset, so they are told at every step. The
  // chat hears of its place on release.
  if (WidgetId == QelHudLayout::TopRight) TellOwner(*this);
}

// Death may have ended the arranging meanwhile.
void QelHudWidgetDrag::OnEndDrag(PointerEvent&) {
  // Asks for the target and not for Movable(), so that a drag is still saved when editing has
  // ended before the release.
  if (!Target || WidgetId.empty()) return;
  const Vec2 dropped = Target->Pos();
  // The place of the top right panel is an offset for others, not a widget's own place, so it
  // isn't clamped.
  if (WidgetId != QelHudLayout::TopRight) QelFreeDrag::ClampToCanvas(*Target);
  // The followers take part in the correction: if the clamp moves the widget from 500 to 460, they
  // move by -40, too.
  ShiftFollowers(Target->Pos() - dropped);
  QelFreeDrag::SavePlace(WidgetId, *Target);
  TellOwner(*this);
}

// ---- QelHudPlace

void QelHudPlace::Bind(UiRect& widget, std::string_view id) { BindGroup(widget, id, {}); }

void QelHudPlace::BindGroup(UiRect& widget, std::string_view id, std::span<const Ref<UiRect>> followers) {
  if (id.empty()) return;
  // Must come before the saved place is applied, or that would become the default. try_emplace
  // keeps the first place when the id is bound again.
  defaults.try_emplace(std::string(id), widget.Pos());
  auto& drag = EnsureHandle(widget).Need<QelHudWidgetDrag>();
  drag.WidgetId = id;
  drag.Target = widget;
  drag.Followers.clear();
  // The homes, too, are read before ApplySavedPlace shifts the followers.
  for (const auto& follower : followers)
    if (follower) drag.Followers.push_back({.rect = follower, .home = follower->Pos()});
  ApplySavedPlace(drag, QelHudLayout::Load());
  // Lets ReloadForCharacter see that this character's layout is already in use.
  boundLayoutKey = QelHudLayout::PrefsKey();
}

Node& QelHudPlace::EnsureHandle(UiRect& widget) {
  // Found by its name, so a widget that is bound twice keeps one handle.
  if (const auto handle = widget.node().Child(kHandle)) {
    handle->SetIndex(-1);
    return *handle;
  }
  Node& handle = Panel(widget.node(), widget).AddBox(kHandle, Stretched(), {.color = kAmber.WithAlpha(0)}).node();
  // It takes no touches until RefreshLook runs while editing.
  handle.Get<Image>()->hit = false;
  return handle;
}

// An empty layout has no places, so what remains are the defaults.
void QelHudPlace::RestoreDefaults() { Arrange({}); }

void QelHudPlace::ReloadForCharacter() {
  const std::string key = QelHudLayout::PrefsKey();
  // With the same key nothing is moved. The new key is stored before arranging.
  if (std::exchange(boundLayoutKey, key) != key) Arrange(QelHudLayout::Load());
}

void QelHudPlace::SetFinishVisible(bool on) {
  if (!finishBar) finishBar = BuildFinishBar();
  finishBar->SetActive(on);
  if (on) finishBar->SetIndex(-1);
  // The handles go by QelHudLayout::Editing and not by `on`, so that flag has to be set before
  // this call.
  QelHudWidgetDrag::RefreshRaycasts();
}

Vec2 QelHudPlace::TopRightOffset() {
  if (topRightOffset) return *topRightOffset;
  const QelHudLayoutFile layout = QelHudLayout::Load();
  const auto saved = std::ranges::find(layout.widgets, QelHudLayout::TopRight, &QelHudWidgetPos::id);
  // Read from the layout once and then kept; without an entry the offset is zero.
  topRightOffset = saved == layout.widgets.end() ? Vec2(0) : Vec2(saved->x, saved->y);
  return *topRightOffset;
}

void QelHudPlace::SetTopRightOffset(Vec2 offset, bool save) {
  topRightOffset = offset;
  if (auto* bars = QelServerChannelHud::Instance()) bars->ApplyLayoutOffset();
  // What is saved is the panel's own place and not `offset`, so the panel has to be there already.
  if (save && topRightPanel) QelFreeDrag::SavePlace(QelHudLayout::TopRight, *topRightPanel);
}

void QelHudPlace::EnsureTopRightPanel() {
  // Does nothing while the panel lives. If it has gone, the reference is empty and a new one is
  // made.
  const auto host = topRightPanel ? nullptr : TopRightHost();
  if (!host) return;
  topRightPanel = Node::Create("TopRightPanel", host.get()).Add<UiRect>();
  // Pinned with no offset, so that the panel's position is itself the distance it has been moved.
  Pinned({1, 1}, {0, 0}, 380, 460).Put(*topRightPanel);
  Bind(*topRightPanel, QelHudLayout::TopRight);
}
