/*
 * Keeps one choice of model, pattern and colour, paints the cells and the character preview from
 * it, and orders it from the server. A valid pick goes through Changed, which repaints the cells
 * at once and marks the preview as out of date; Update dresses the preview later, when its avatar
 * is there. Opened must load the catalogue before anything else, since the picks are indices into
 * it. Buy keeps the order it sends and OnResult takes it back, so the cape worn is the one bought
 * even if the picks have since changed.
 */
#include "ui/screens/store/personal_cape_screen.h"

#include "boot/content.h"
#include "engine/base/text.h"
#include "model/chat/msg_bus.h"
#include "model/items/item_label.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "net/session/new_char_stats.h"
#include "ui/core/kit/border.h"
#include "ui/screens/login/chr_create_preview.h"
#include "world/ports.h"
#include "world/world_bootstrap.h"

namespace {

constexpr uint8_t kPersonalCape = 1, kBought = 1;
constexpr float kTurnDegrees = 40, kDarkestShade = 0.04f;
constexpr int kStripPixels = 64;

// Three columns take 2 * 78 + 70 = 226 and two rows 78 + 70 = 148, which is the size BuildChoice
// gives the grid; a new cell size needs new numbers there.
constexpr float kChoiceLeft = 236, kCellSize = 70, kCellPitch = kCellSize + 8;
constexpr Color kChosenFrame{0.85f, 0.72f, 0.28f};
constexpr Color kPatternFrame{0.35f, 0.28f, 0.16f}, kModelFrame{0.22f, 0.18f, 0.12f};

constexpr Look kButton{.sprite = "button_normal", .pressed = "button_down", .text = kWhite, .size = 16};
constexpr Look kSmallButton{.sprite = "button_normal", .pressed = "button_down", .text = kWhite, .size = 13};
constexpr Look kBuyButton{.sprite = "main_normal", .pressed = "main_down", .text = kWhite, .size = 16};
constexpr Look kHeading{.color = kClear, .text = look::kGold, .size = 16, .style = FontStyle::Bold};
constexpr Look kStatus{.color = kClear, .text = look::kGold, .align = Align::LowerLeft};

// Of full saturation.
Color FromHue(float hue, float value) {
  // A channel is full while its sector lies at 4 or above, and falls to nothing between 1 and 3.
  // Hue 0 puts red at sector 5, green at 3 and blue at 1, which gives pure red; hue 1 comes round
  // to the same sectors.
  const auto channel = [&](float offset) {
    const float sector = std::fmod(offset + hue * 6, 6.f);
    return value * (1 - std::clamp(std::min(sector, 4 - sector), 0.f, 1.f));
  };
  return {channel(5), channel(3), channel(1)};
}

std::array<Pixel, kStripPixels> Strip(auto colorAt) {
  std::array<Pixel, kStripPixels> pixels;
  // Divides by one less than the row count so that the last row reaches exactly 1: row 63 gives 63
  // / 63.
  for (size_t row = 0; row < pixels.size(); ++row) pixels[row] = ToPixel(colorAt(float(row) / (kStripPixels - 1)));
  return pixels;
}

void PutCloakTexture(TexImage& image, std::string_view file, int32_t number) {
  // The number is padded to two digits, so 3 with "Texture/cloak_c_" loads cloak_c_03.png. Without
  // a texture the image is switched off rather than drawn empty.
  image.texture = QelContent::Load<Texture>(fmt::format("Assets/Nodes/Item/Cloak/{}{:02}.png", file, number));
  image.SetEnabled(bool(image.texture));
}

// The hours matter to result 12 alone, the item and count to 13. Item 0 names nothing that could
// be looked up, so it gets a general wording.
std::string RefusalText(uint8_t result, uint32_t itemId, uint32_t count, uint16_t hours) {
  switch (result) {
    case 4:
    case 5: return "Cape change was rejected.";
    case 9: return "You need a personal cape voucher.";
    case 12: return fmt::format("Cape time extended by {} hours.", hours);
    case 13: return fmt::format("You need {} x{}.", itemId == 0 ? "the change item" : ItemLabel(itemId).name, count);
    default: return fmt::format("Cape change failed ({}).", result);
  }
}

}  // namespace

void OpenCapeShop() { QelPersonalCapeScreen::Ensure().Open(); }

struct QelPersonalCapeScreen::ChoiceNames {
  const char* caption;
  const char* page;
  const char* previous;
  const char* next;
};

QelPersonalCapeScreen::QelPersonalCapeScreen()
    : CodeWindow({.name = "CapePanel",
                  .place = Centred(700, 620),
                  .layer = {.order = 8600, .reference = {1280, 800}, .match = 0.5f},
                  .frame = look::kWindow}) {}

void QelPersonalCapeScreen::Hide() {
  if (auto* shop = Instance()) shop->Close();
}

void QelPersonalCapeScreen::Created() {
  node().SetName("PersonalCapeShop");
  // Bound once for the life of the screen and not in Opened, so that an answer arriving after the
  // window has closed still reaches OnResult.
  GameEvents().OnPersonalCapeResult.Set(*this, &QelPersonalCapeScreen::OnResult);
}

// ---- Building

void QelPersonalCapeScreen::Build(Panel window) {
  window.AddLabel("Title", At(0, 12, 700, 26), "PERSONAL CAPE", kHeading);
  window.AddButton("X", At(658, 8, 28, 28), "", look::kClose, [this] { Close(); });
  BuildPreview(window);
  BuildChoice(window, _patterns, {"Patterns", "PatternPage", "PatPrev", "PatNext"}, 46,
              [this](size_t slot) { PickPattern(slot); });
  BuildChoice(window, _models, {"Models", "ModelPage", "ModPrev", "ModNext"}, 262,
              [this](size_t slot) { PickModel(slot); });
  BuildPalette(window);
  _status = window.AddParagraph("Status", At(18, 556, 444, 50), "", kStatus);
  window.AddButton("Buy", At(470, 572, 100, 34), "Buy", kBuyButton, [this] { Buy(); });
  window.AddButton("Cancel", At(580, 572, 100, 34), "Cancel", kButton, [this] { Close(); });
}

void QelPersonalCapeScreen::BuildPreview(const Panel& window) {
  const Panel well = window.AddBox("Well", At(18, 46, 200, 460), look::Framed({0.03f, 0.025f, 0.02f}));
  _view = well.AddImage("View", Stretched(4, 4, 4, 4));
  const auto turnBy = [](float degrees) { return [degrees] { QelChrCreatePreview::Ensure().AddYaw(degrees); }; };
  window.AddButton("TurnLeft", At(18, 514, 96, 32), "<", kButton, turnBy(-kTurnDegrees));
  window.AddButton("TurnRight", At(122, 514, 96, 32), ">", kButton, turnBy(kTurnDegrees));
}

void QelPersonalCapeScreen::BuildChoice(const Panel& window, Choice& choice, const ChoiceNames& names, float top,
                                        std::function<void(size_t)> pick) {
  constexpr size_t kColumns = 3;
  window.AddLabel(names.caption, At(kChoiceLeft, top, 226, 22), names.caption, look::kTitle);
  const Panel grid = window.AddGroup(fmt::format("{}Grid", names.caption), At(kChoiceLeft, top + 24, 226, 148));
  for (size_t slot = 0; slot < PageSize; ++slot) {
    const Vec2 at = Vec2(slot % kColumns, slot / kColumns) * kCellPitch;
    Button& button = grid.AddButton(fmt::format("Cell{}", slot), At(at.x, at.y, kCellSize, kCellSize), "",
                                    look::Framed(kWhite), [pick, slot] { pick(slot); });
    const Panel cell(button.node(), *this);
    choice.cells[slot] = {.frame = button.node().Get<Image>(),
                          .cloth = cell.AddImage("Cloth", Stretched(6, 6, 6, 6)),
                          .overlay = cell.AddImage("Pattern", Stretched(6, 6, 6, 6)),
                          .glow = cell.AddBox("Glow", Stretched(-4, -4, -4, -4), look::kChosen).node()};
  }
  const float row = top + 178;
  const auto turnBy = [this, &choice](int step) {
    return [this, &choice, step] {
      // The count is asked for at the press, because Opened replaces the catalogue and a count
      // taken while building would go stale. The address of the choice tells which of the two
      // lists is meant.
      choice.pages.Turn(step, &choice == &_models ? _catalog.Models().size() : _catalog.Patterns().size());
      RefreshCells();
    };
  };
  window.AddButton(names.previous, At(292, row, 44, 26), "<", kButton, turnBy(-1));
  choice.pageText = window.AddLabel(names.page, At(336, row, 84, 26), "1 / 1", {.color = kClear});
  window.AddButton(names.next, At(420, row, 44, 26), ">", kButton, turnBy(+1));
}

void QelPersonalCapeScreen::BuildPalette(const Panel& window) {
  const auto addStrip = [&](std::string_view name, const Place& place, std::shared_ptr<Texture> texture) -> StripPick& {
    TexImage& strip = window.AddImage(name, place, std::move(texture));
    strip.hit = true;
    QelUiPanel::AddBorder(strip.node(), look::kGold, 1.5f);
    return strip.node().Add<StripPick>();
  };
  const auto hues = Texture::Make(1, kStripPixels, Strip([](float y) { return FromHue(1 - y, 1); }));
  // Kept as a member, unlike the hues, because PaintShade writes new pixels into it whenever the
  // hue changes. It has to exist before the first PaintShade.
  _shadeTex = Texture::Make(1, kStripPixels);
  PaintShade();
  addStrip("Hue", At(548, 70, 36, 360), hues).OnPick.Add(*this, &QelPersonalCapeScreen::OnHue);
  addStrip("Shade", At(596, 70, 22, 360), _shadeTex).OnPick.Add(*this, &QelPersonalCapeScreen::OnShade);
  window.AddButton("NoColor", At(548, 442, 70, 28), "Default", kSmallButton, [this] { PickColor(std::nullopt); });
}

// ---- Opening and closing

void QelPersonalCapeScreen::Opened() {
  _catalog = CapeCatalog(QelTovriksCapeTable::CopyPersonal());
  // An order from an earlier opening may still be under way; with _awaited cleared its answer goes
  // to the chat and does not close this window.
  _awaited = _dressed = false;
  _models.chosen = _models.pages.page = 0;
  // The colour goes back to the cloth's own, while _hue stays as the shade strip still shows it,
  // so a press on that strip gives the colour seen there.
  _color.reset();
  SyncPatternToModel();
  ShowPreview();
  Changed();
  _status->Set(_catalog.Models().empty() ? "Personal cape table is empty." : "");
}

void QelPersonalCapeScreen::Closed() {
  QelChrCreatePreview::HideIfPresent();
  _dressed = false;
}

void QelPersonalCapeScreen::Update() {
  if (!IsOpen()) return;
  // OnResult clears _awaited itself, so finding it set with the order no longer busy means that
  // the wait ended without an answer.
  if (_awaited && !_order.Busy()) {
    _awaited = false;
    _status->Set(kSilent);
  }
  UpdatePreview();
}

// ---- Choosing

void QelPersonalCapeScreen::PickModel(size_t slot) {
  // The slot counts from the start of the page: slot 2 of the second page is index 6 + 2 = 8.
  // Slots past the end of the list are ignored.
  if (_models.pages.First() + slot >= _catalog.Models().size()) return;
  _models.chosen = _models.pages.First() + slot;
  // A new model brings its own pattern and that pattern's page with it, whereas PickPattern leaves
  // the model alone.
  SyncPatternToModel();
  Changed();
}

void QelPersonalCapeScreen::PickPattern(size_t slot) {
  if (_patterns.pages.First() + slot >= _catalog.Patterns().size()) return;
  _patterns.chosen = _patterns.pages.First() + slot;
  Changed();
}

void QelPersonalCapeScreen::SyncPatternToModel() {
  _patterns.chosen = _catalog.PatternOf(_models.chosen);
  _patterns.pages.page = _patterns.chosen / PageSize;
}

void QelPersonalCapeScreen::StripPick::OnDrag(PointerEvent& event) {
  const UiRect& strip = *node().rect;
  const Rect local = strip.Local();
  // A drag can leave the strip, hence the clamp; a strip of no height yields 0 instead of a
  // division by zero.
  OnPick(local.size.y > 0 ? std::clamp((strip.ToLocal(event.pos).y - local.pos.y) / local.size.y, 0.f, 1.f) : 0.f);
}

void QelPersonalCapeScreen::OnHue(float y) {
  // Mirrors the strip, which BuildPalette paints with 1 - y. The shade returns to full so that a
  // dark shade picked earlier does not hide the new hue.
  _hue = 1 - y;
  _shade = 1;
  ApplyPalette();
}

void QelPersonalCapeScreen::OnShade(float y) {
  _shade = std::clamp(y, 0.f, 1.f);
  ApplyPalette();
}

void QelPersonalCapeScreen::ApplyPalette() {
  // The shade strip is painted down to black, but the picked colour stops at 0.04, so pure red at
  // the dark end still has about 0.04 * 255 = 10 of red and the hue is not lost.
  PickColor(FromHue(_hue, std::max(_shade, kDarkestShade)));
  PaintShade();
}

void QelPersonalCapeScreen::PaintShade() {
  _shadeTex->SetPixels(Strip([this](float y) { return FromHue(_hue, y); }));
}

void QelPersonalCapeScreen::PickColor(std::optional<Color> color) {
  _color = color ? std::optional(ToPixel(*color)) : std::nullopt;
  Changed();
}

void QelPersonalCapeScreen::Changed() {
  _capeDirty = true;
  RefreshCells();
}

// ---- Showing

void QelPersonalCapeScreen::Cell::Show(int32_t model, int32_t pattern, Color tint, Color frameColor) const {
  frame->color = frameColor;
  // The frame colour doubles as the mark of the chosen cell, so the frames of the other cells must
  // differ from kChosenFrame.
  glow->SetActive(frameColor == kChosenFrame);
  cloth->color = tint;
  PutCloakTexture(*cloth, "Texture/cloak_c_", model);
  if (pattern >= 1)
    PutCloakTexture(*overlay, "OverlayTexture/cloak_m_", pattern);
  else
    overlay->SetEnabled(false);
}

void QelPersonalCapeScreen::Choice::ShowPage(size_t count) {
  // Clamped first, since the text and the slots depend on the page. With 8 entries the second page
  // keeps slots 0 and 1, indices 6 and 7, and hides the other four.
  pages.Clamp(count);
  pageText->Set(fmt::format("{} / {}", pages.page + 1, pages.Count(count)));
  for (size_t slot = 0; slot < PageSize; ++slot) cells[slot].frame->node().SetActive(pages.First() + slot < count);
}

void QelPersonalCapeScreen::RefreshCells() {
  const auto& models = _catalog.Models();
  const auto& patterns = _catalog.Patterns();
  const Color tint = _color ? Color{_color->r / 255.f, _color->g / 255.f, _color->b / 255.f} : kWhite;
  _patterns.ShowPage(patterns.size());
  _models.ShowPage(models.size());
  // The pattern cells show the chosen model's cloth under each pattern, while the model cells show
  // each model with the pattern it comes with. The tint goes to the cloth alone.
  for (size_t slot = 0; slot < PageSize; ++slot) {
    if (const size_t index = _patterns.pages.First() + slot; index < patterns.size())
      _patterns.cells[slot].Show(models[_models.chosen].Model(), patterns[index], tint,
                                 index == _patterns.chosen ? kChosenFrame : kPatternFrame);
    if (const size_t index = _models.pages.First() + slot; index < models.size())
      _models.cells[slot].Show(models[index].Model(), models[index].Pattern(), tint,
                               index == _models.chosen ? kChosenFrame : kModelFrame);
  }
}

void QelPersonalCapeScreen::ShowPreview() {
  const QelPlayerState& player = QelPlayerState::Current();
  _avatarId = QelNewCharStats::ResolveAvatarId(player.Race, player.ClassId);
  if (_avatarId.empty()) return;
  auto& stage = QelChrCreatePreview::Ensure();
  stage.Show(*_view, _avatarId);
  stage.UseShopFrame();
}

void QelPersonalCapeScreen::UpdatePreview() {
  auto* stage = QelChrCreatePreview::Instance();
  if (!stage || !stage->HasAvatar(_avatarId)) return;
  // Dresses the avatar once per opening, on the first update that finds it, and then asks for the
  // cape again so that the choice goes on over the player's own outfit.
  if (!std::exchange(_dressed, true)) {
    stage->DressLikeLocal();
    stage->UseShopFrame();
    _capeDirty = true;
  }
  // While no cape is selected the flag stays set, so a later selection is still put on.
  if (!_capeDirty || SelectedId() == 0) return;
  const Pixel dye = _color.value_or(Pixel());
  stage->SetPersonalCape(SelectedId(), dye.r, dye.g, dye.b);
  _capeDirty = false;
}

// ---- Buying

void QelPersonalCapeScreen::Buy() {
  if (_order.Busy()) return;
  if (!_color && SelectedId() == 0) return _status->Set("Select a cape.");
  auto* game = GameClient(Gate::Connected);
  if (!game) return _status->Set("Not connected.");
  // Red is in the lowest byte and the top byte is full: red 255, green 128, blue 0 become
  // 0xFF0080FF. The full top byte keeps a black dye apart from 0, which stands for no dye.
  const uint32_t rgba = _color ? 0xFF000000u | uint32_t(_color->b << 16 | _color->g << 8 | _color->r) : 0;
  // Recorded before sending, with the values sent, because the player can go on picking while the
  // answer is awaited.
  _order.Begin({SelectedId(), rgba});
  _awaited = true;
  game->SendPersonalCape(SelectedId(), rgba);
  _status->Set("Buying…");
}

void QelPersonalCapeScreen::OnResult(uint8_t capeType, uint8_t result, uint32_t itemId, uint32_t count,
                                     uint16_t hours) {
  if (capeType != kPersonalCape) return;
  const auto order = _order.Take();
  // Cleared for either outcome, or Update would report silence afterwards. Only an answer awaited
  // by the open window closes it or writes to its status line; otherwise a refusal goes to the
  // chat.
  const bool awaited = std::exchange(_awaited, false) && IsOpen();
  if (result == kBought) {
    if (order) Wear(*order);
    QelMsgBus::System("Cape purchased.");
    if (awaited) Close();
  } else if (const std::string why = RefusalText(result, itemId, count, hours); awaited) {
    _status->Set(why);
  } else {
    QelMsgBus::System(why);
  }
}

void QelPersonalCapeScreen::Wear(const Order& bought) {
  // Buy lets an order with just a colour through, with id 0; there is no cape to put on for it, so
  // the player's state is left as it is.
  if (bought.id == 0) return;
  QelPlayerState& player = QelPlayerState::Current();
  player.CapeId = bought.id;
  player.CapeType = kPersonalCape;
  player.CapeColor = bought.rgba;
  if (auto* world = QelWorldBootstrap::Instance()) world->RefreshWornCape();
}
