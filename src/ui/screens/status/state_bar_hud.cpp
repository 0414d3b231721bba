/*
 * Shows the player's state in the HUD's bar and keeps it current. Bind() takes the two bars from
 * the layout and wires buttons, minimap and shortcut rows on both, while the values are written to
 * _root alone. Update() then copies the body's position into the shared player state each frame
 * and runs Refresh() and the clock's work on timers of their own. Bars are looked up at each
 * write, but labels are remembered in _labels until the next Bind().
 */
#include "ui/screens/status/state_bar_hud.h"

#include "boot/ui_fonts.h"
#include "engine/assets/fields.h"
#include "engine/base/format.h"
#include "engine/ui/text.h"
#include "kit/amount_text.h"
#include "model/units/player_state.h"
#include "model/units/user_status_state.h"
#include "net/records/rank_records.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/ui_groups.h"
#include "ui/core/uif/ui_element.h"
#include "ui/core/uif/ui_progress.h"
#include "ui/screens/events/rankings_hud.h"
#include "ui/screens/status/server_channel_hud.h"
#include "ui/screens/status/shortcut_row.h"
#include "world/world_bootstrap.h"

// The colour that a bar's filling had before its first tint.
class BarBaseColor : public Component {
 public:
  std::optional<Color> color;
};

namespace {

constexpr float kZoomStep = 0.15f, kLeastZoom = 0.5f, kMostZoom = 3;
constexpr int kFramesPerSample = 60;

// ---- Bars

// A layout may draw a bar with an image of its own.
Ref<Image> FindDesignedFill(Node& bar) {
  // Of several images named "fill" the last one with a sprite wins; one without a sprite is passed
  // over.
  Ref<Image> last;
  bar.Each<Image>([&](Image& image) {
    if (image.sprite && image.node().Named("fill", Case::Ignore)) last = image;
  });
  return last;
}

Ref<Image> FindFilledImage(const Node& bar) {
  const auto image = bar.Below<Image>();
  return image && image->kind == Image::Kind::Filled ? image : nullptr;
}

Ref<QelUiProgress> FindProgress(const Node& bar) {
  const auto progress = bar.Get<QelUiProgress>();
  return progress && progress->fill ? progress : nullptr;
}

void ApplyDesignedFill(Image& fill, float amount) {
  fill.kind = Image::Kind::Filled;
  fill.fillFrom = Image::FillFrom::Left;
  fill.fill = amount;
  // The images that it replaces would show through.
  for (const Node* above = fill.node().Parent(); above; above = above->Parent()) {
    if (const auto replaced = above->Get<TexImage>()) replaced->SetEnabled(false);
    // The check comes after the switching off, so the nearest layout element still loses its own
    // picture, but nothing above it does.
    if (above->Get<QelUiElement>()) break;
  }
}

// The filling that shows the amount; none when no element of this id is a bar.
Graphic* SetProgress(Node& root, std::string_view id, float amount) {
  amount = std::clamp(amount, 0.0f, 1.0f);
  // A designed fill goes before a progress component, and that before a plain filled image. The
  // first element that offers one of them ends the search, so further elements with the same id
  // stay untouched.
  for (const auto& bar : FindElements(root, id)) {
    if (const auto designed = FindDesignedFill(*bar)) {
      ApplyDesignedFill(*designed, amount);
      return designed.get();
    }
    if (const auto progress = FindProgress(*bar)) {
      progress->SetAmount(amount);
      return progress->fill.get();
    }
    if (const auto image = FindFilledImage(*bar)) {
      image->fill = amount;
      return image.get();
    }
  }
  return nullptr;
}

// The color is remembered before the first tint overwrites it; taken later, it would already be a
// tinted one. An empty tint brings it back.
void Tint(Graphic& fill, std::optional<Color> tint) {
  auto& base = fill.node().Need<BarBaseColor>().color;
  if (!base) base = fill.color;
  fill.color = tint.value_or(*base);
}

// ---- Labels

void MakeReadable(Text& text) {
  QelUifBuilder::EnsureTextOutline(text);
  text.color = QelUifBuilder::MakeReadableTextColor(text.color);
  QelUiFonts::Apply(text);
}

std::vector<Ref<Text>> FindLabels(Node& root, std::string_view id) {
  std::vector<Ref<Text>> labels;
  EachElement(root, id, [&](Node& element) {
    if (const auto text = element.Below<Text>()) labels.push_back(text);
  });
  if (!labels.empty()) return labels;
  // Only when no element of that id holds a text is the whole tree searched by name. For "Text_HP"
  // that also accepts a name such as "Bar_Text_HP".
  const std::string ending = fmt::format("_{}", id);
  root.Each<Text>([&](Text& text) {
    if (text.node().Named(id, Case::Ignore) || EndsFold(text.node().Name(), ending)) labels.emplace_back(text);
  });
  return labels;
}

// Elements built from a layout file carry the name as their id.
void SetNamedActive(Node& root, std::string_view name, bool active) {
  for (const auto& object : FindElements(root, name, {.by = By::IdOrName})) object->SetActive(active);
}

}  // namespace

// May be called again with a new layout. The remembered labels belong to the former one, so they
// are dropped before the first Write().
void QelStateBarHud::Bind(const QelUifBuilder::BuildResult& index) {
  _root = index.Element(QelUiGroups::StateBar.El);
  _unused = index.Element(QelUiGroups::StateBar.Ka);
  _bound = true;
  _labels.clear();
  HideMiniMap();
  for (const char* id : {"Progress_HP_slow", "Progress_HP_drop", "Progress_HP_lasting"})
    for (const auto& overlay : InBothBars(id)) overlay->SetActive(false);
  for (const auto& button : InBothBars("Btn_ZoomIn")) OnClick(*button, *this, [this] { AdjustZoom(kZoomStep); });
  for (const auto& button : InBothBars("Btn_ZoomOut")) OnClick(*button, *this, [this] { AdjustZoom(-kZoomStep); });
  WireShortcutButtons();
  // 1298 / 1000 gives "Ver. 1.298", with the decimal mark of the device's culture.
  Write("Text_Version", "Ver. " + ToText(ClientVersion / 1000.0f, "0.000", Culture::Device));
  for (std::string_view id :
       {"Text_Level", "Text_HP", "Text_MSP", "Text_ExpP", "Text_Position", "string_fps", "Text_Version"})
    for (const auto& words : InBothBars(id)) words->Need<HudPart>();  // the bars themselves stay beside a window
  ShowFrameRate();
  ShowClock();
  RefreshRankVisibility();
}

void QelStateBarHud::Refresh(const QelPlayerState& state) {
  if (!_root) return;
  Node& root = *_root;
  // SetProgress() hands back whichever graphic shows the amount, so the tint reaches it however
  // the layout draws the bar. Without a bar there is nothing to tint.
  if (Graphic* health = SetProgress(root, "Progress_HP", state.HpRatio())) Tint(*health, QelUserStatusState::HpTint());
  SetProgress(root, "Progress_MSP", state.MpRatio());
  SetProgress(root, "Progress_ExpP", state.ExpRatio());
  SetProgress(root, "Progress_ExpC", state.ExpRatio());
  Write("Text_HP", OutOf(state.Hp, state.HpMax));
  Write("Text_MSP", OutOf(state.Mp, state.MpMax));
  // A ratio of 0.4567 becomes "45.67%", again with the device's decimal mark.
  Write("Text_ExpP", ToText(state.ExpRatio() * 100, "0.00", Culture::Device) + "%");
  ShowPosition(state);
  Write("Text_Level", ToText(state.Level));
  SetNamedActive(root, "humanicon", state.Nation == 2);
  SetNamedActive(root, "kavaricon", state.Nation == 1);
}

// The position is synced first, so that a Refresh() in the same frame writes the current one.
// Frames are counted before the early return, or the rate would only count those in which the
// clock is due.
void QelStateBarHud::Update() {
  if (!_bound) return;
  const double now = Clock::Real();
  SyncPositionFromPlayer();
  if (_vitals.Due(now)) Refresh(QelPlayerState::Current());
  CountFrame();
  if (!_clock.Due(now)) return;
  ShowClock();
  RefreshRankVisibility();
}

// Writes into the shared state and not just the label, because Refresh() takes the position from
// there. Without a body the last position stays.
void QelStateBarHud::SyncPositionFromPlayer() {
  const Node* body = QelWorldBootstrap::OwnBody();
  if (!body) return;
  const Vec3 at = body->WorldPos();
  auto& state = QelPlayerState::Current();
  state.PosX = at.x;
  state.PosY = at.y;
  state.PosZ = at.z;
  ShowPosition(state);
}

void QelStateBarHud::ShowPosition(const QelPlayerState& state) {
  // Shows X and Z with one decimal each; PosY is left out. 12.34 and 7.89 read "12.3, 7.9".
  Write("Text_Position", Fill("{0:0.0}, {1:0.0}", state.PosX, state.PosZ));
}

// The first write of an id searches the tree and makes its labels readable, once. An empty result
// is remembered too, so a label added afterwards is not found until Bind() clears the map.
void QelStateBarHud::Write(std::string_view id, std::string_view text) {
  if (!_root) return;
  auto known = _labels.find(id);
  if (known == _labels.end()) {
    known = _labels.emplace(id, FindLabels(*_root, id)).first;
    for (const auto& label : known->second) MakeReadable(*label);
  }
  for (const auto& label : known->second)
    if (label) label->Set(text);
}

void QelStateBarHud::CountFrame() {
  _fpsSeconds += Clock::RealDelta();
  if (++_fpsFrames < kFramesPerSample) return;
  // An average over 60 frames: 1.2 seconds for them gives 50. The lower bound keeps a sum of zero
  // from dividing.
  _fpsDisplay = kFramesPerSample / std::max(_fpsSeconds, 0.0001);
  _fpsSeconds = 0;
  _fpsFrames = 0;
  ShowFrameRate();
}

void QelStateBarHud::ShowFrameRate() { Write("string_fps", Fill("FPS {0:0.0}", _fpsDisplay)); }

// The clock stands at the top right, so the layout's own stays dark.
void QelStateBarHud::ShowClock() {
  if (!_root) return;
  EachElement(*_root, "SystemTime", [](Node& element) {
    const auto text = element.Get<Text>();
    if (!text) return;
    text->Set("");
    text->SetEnabled(false);
  });
  if (auto* bars = QelServerChannelHud::Instance()) bars->SetServerClock(ToText(Clock::Local(), "HH:mm:ss"));
}

void QelStateBarHud::RefreshRankVisibility() {
  const int zone = QelPlayerState::Current().Zone;
  // Stores the zone and compares it with the former one in a single step. The first call finds no
  // former zone and so always goes on.
  if (std::exchange(_lastRankZone, zone) == zone) return;
  if (!QelRankZones::ShowsShortcut(zone)) QelRankingsHud::Hide();
  ShortcutRow::ArrangeAll();
}

// A bar that is bound again keeps its ShortcutRow, and Wire() copes with being repeated. A bar
// missing from the layout is passed over.
void QelStateBarHud::WireShortcutButtons() {
  for (const auto& bar : {_unused, _root})
    if (bar) bar->Need<ShortcutRow>().Wire();
}

void QelStateBarHud::SetMailAlert(bool on) { ShortcutRow::SetMailAlert(on); }

// ---- The minimap

std::vector<Ref<Node>> QelStateBarHud::InBothBars(std::string_view id) const {
  // Elements of _unused come before those of _root, which decides what front() is in
  // ToggleMiniMap().
  std::vector<Ref<Node>> elements;
  for (const auto& bar : {_unused, _root})
    if (bar) EachElement(*bar, id, [&](Node& element) { elements.emplace_back(element); });
  return elements;
}

void QelStateBarHud::HideMiniMap() {
  for (const auto& map : InBothBars(QelUiGroups::MiniMap)) map->SetActive(false);
}

void QelStateBarHud::ToggleMiniMap() {
  const auto maps = InBothBars(QelUiGroups::MiniMap);
  // The first map decides for all of them, so maps that differ are alike after one call. With no
  // map, nothing happens.
  const bool show = !maps.empty() && !maps.front()->ActiveSelf();
  for (const auto& map : maps) map->SetActive(show);
}

void QelStateBarHud::AdjustZoom(float delta) {
  // The zoom stays between 0.5 and 3: a step from 2.95 ends at 3, not at 3.1. Only the image
  // inside the map is scaled, not the map's own node.
  _miniMapZoom = std::clamp(_miniMapZoom + delta, kLeastZoom, kMostZoom);
  for (const auto& map : InBothBars(QelUiGroups::MiniMap))
    EachElement(*map, "Img_MiniMap", [this](Node& image) {
      if (image.rect) image.rect->SetScale(Vec2(_miniMapZoom));
    });
}

void QelStateBarHud::Fields(FieldList& f) { f.Call<&QelStateBarHud::ToggleMiniMap>("ToggleMiniMap"); }
