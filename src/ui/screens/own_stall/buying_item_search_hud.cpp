/*
 * Lets the player find an item for one slot of a buying stall and state quantity, unit price and
 * currency. The choice narrows in steps: typed text gives names, a name gives levels, and name,
 * level and grade tab together fill the item grid. Each step drops what was chosen further down,
 * so the chosen item fits what the grid shows. Register checks the input, hands the offer to
 * QelBuyingCreateHud and closes the window.
 */
#include "ui/screens/own_stall/buying_item_search_hud.h"

#include "engine/base/text.h"
#include "engine/ui/input_field.h"
#include "items/tooltip/item_tooltip_ui.h"
#include "kit/amount_text.h"
#include "model/chat/msg_bus.h"
#include "model/units/player_state.h"
#include "ui/core/kit/text_look.h"
#include "ui/core/ui_slot_icon.h"
#include "ui/screens/own_stall/buying_create_hud.h"

namespace {

constexpr SlotGrid kGrid{
    .prefix = "k", .count = BuyingCatalog::kMostItems, .columns = 10, .at = {16, 158}, .pitch = {46, 46}, .size = 42};
constexpr float kDropRow = 22, kDropPadding = 4;
constexpr size_t kDropVisible = 8;
// The refusal text in OnRegister spells this limit out, so the two change together.
constexpr uint32_t kMostWanted = 9999;

// Whatever is no digit is skipped, so that "1.000" is a thousand.
std::optional<uint32_t> TryAmount(const std::string& text, uint32_t max) {
  // The bound is one above the limit so that a number that is too large can be told from the limit
  // itself: with a limit of 9999, "12000" must not come back as 9999 and pass. An empty optional
  // compares as less than 1, so text without digits is refused as well.
  const auto value = BoundedAmount(DigitsOnly(text), max + 1);
  return value >= 1u && value <= max ? value : std::nullopt;
}

InputField& AddField(const Panel& window, const Place& place) {
  return window.AddInput("edit_search", place, "", look::Sized(look::kField, 13));
}

Text& AddWalletBox(const Panel& window, std::string_view name, float y, std::string_view caption) {
  const Panel box = window.AddBox(name, At(508, y, 252, 58), look::kList);
  box.AddLabel("Caption", At(8, 4, 236, 20), caption, look::Sized(look::kLabel, 13));
  return box.AddLabel("Value", At(8, 26, 236, 26), "", look::kCaption);
}

}  // namespace

QelBuyingItemSearchHud::QelBuyingItemSearchHud() : OwnStallWindow("BuyingItemSearch", Centred(780, 472), 5020) {}

void QelBuyingItemSearchHud::ApplyVisualScale() {
  if (auto* window = Instance()) window->ApplyScale();
}

// ---- The window

void QelBuyingItemSearchHud::Build(Panel window) {
  window.AddLabel("Title", At(30, 10, 446, 24), "Item Search", look::kTitle);
  window.AddButton("X", At(742, 8, 26, 26), "", look::kClose, [this] { Hide(); });
  BuildSearch(window);
  BuildOffer(window);
  _dropRows = window.AddList("NameDrop", {}, 0, kDropPadding);
  _drop = window.node().Child("NameDrop");
}

void QelBuyingItemSearchHud::BuildSearch(const Panel& window) {
  _query = AddField(window, At(16, 40, 360, 28));
  _query->onChange.Add(*this, &QelBuyingItemSearchHud::OnQueryEdited);
  window.AddButton("Search", At(384, 40, 100, 28), "Search", [this] { ShowNames(); });
  _name = AddField(window, At(16, 78, 280, 28));
  _level = AddField(window, At(336, 78, 120, 28));
  _name->readOnly = _level->readOnly = true;
  // A second press on the same arrow closes its list; if the other list is open, it is replaced,
  // since both share one drop-down.
  window.AddButton("Names", At(300, 78, 26, 28), "▼", look::Sized(look::kButton, 11),
                   [this] { _listed == Listed::Names ? HideDrop() : ShowNames(); });
  window.AddButton("Levels", At(460, 78, 26, 28), "▼", look::Sized(look::kButton, 11),
                   [this] { _listed == Listed::Levels ? HideDrop() : ShowGrades(); });
  _tabs.Build(
      window, At(12, 116, 474, 32), {"Basic", "Property", "Reverse"}, [this](int) { SetGrade(); }, 8);
  AddSlots(window, kGrid, *this, 0);
  _cells = CellsOf(window, kGrid);
  _chosenMark = window.AddBox("Chosen", At(0, 0, kGrid.size + 8, kGrid.size + 8), look::kChosen).node();
  // The mark lies over the cell it frames, so it must not take the taps meant for that cell.
  _chosenMark->Get<Image>()->hit = false;
}

void QelBuyingItemSearchHud::BuildOffer(const Panel& window) {
  window.AddLabel("QuantityCaption", At(508, 40, 252, 20), "Quantity");
  _count = AddField(window, At(508, 62, 252, 30));
  window.AddLabel("PriceCaption", At(508, 102, 252, 36), "Wish Price Amount to Purchase").wrap = true;
  _wish = AddField(window, At(508, 140, 252, 30));
  _count->content = _wish->content = InputField::Content::Amount;
  _weight = AddWalletBox(window, "Weight", 182, "Possession Amount Check");
  _money = AddWalletBox(window, "Money", 250, "Current Possession of Price");
  _currencies.Add(window, {508, 320}, "Balance", PriceType::Balance, 120);
  _currencies.Add(window, {508, 352}, "Game Cash", PriceType::Cash, 120);
  _currencies.Add(window, {508, 384}, "Coins", PriceType::Coins, 120);
  _currencies.onChosen = [this] { PaintWallet(); };
  window.AddButton("Register", At(508, 422, 120, 32), "Register", look::kMainButton, [this] { OnRegister(); });
  window.AddButton("Cancel", At(640, 422, 120, 32), "Cancel", [this] { Hide(); });
}

void QelBuyingItemSearchHud::Present(int slot) {
  _target = slot;
  Open();
}

void QelBuyingItemSearchHud::Opened() {
  ApplyScale();
  _tabs.Show(int(BuyingCatalog::Grade::Basic));
  _query->SetSilently("");
  HideDrop();
  // Clears name, level and item and repaints the grid, so that no item of the last visit can be
  // registered for the new slot.
  ForgetChoice();
  PaintWallet();
}

void QelBuyingItemSearchHud::Closed() {
  // Without a built window _drop is still null, and HideDrop would dereference it.
  if (!Window()) return;
  HideDrop();
  QelItemTooltipUi::HideAny();
}

// ---- Name and level

void QelBuyingItemSearchHud::ForgetChoice() {
  _org.reset();
  _upgrade.reset();
  _itemId = 0;
  _name->SetSilently("");
  _level->SetSilently("");
  PaintGrid();
}

void QelBuyingItemSearchHud::OnQueryEdited() {
  ForgetChoice();
  ShowNames();
}

void QelBuyingItemSearchHud::ShowNames() {
  const std::string query = Trim(_query->Value());
  if (query.empty()) return HideDrop();
  // The row callback is copied into every button of the list; the shared pointer lets these copies
  // use one result, whose order is that of the rows.
  const auto hits = std::make_shared<std::vector<BuyingCatalog::OrgEntry>>(BuyingCatalog::Current().Search(query));
  std::vector<std::string> names;
  for (const auto& hit : *hits) names.push_back(hit.Name);
  OpenDrop(Listed::Names, names, [this, hits](size_t row) { PickName((*hits)[row]); });
}

void QelBuyingItemSearchHud::PickName(const BuyingCatalog::OrgEntry& entry) {
  // The level chosen for the name before must go first, as it need not exist for this one. The
  // entry lies in the search result that the list's callbacks hold, and ShowGrades refills that
  // list, so entry must not be read after that call.
  ForgetChoice();
  _org = entry;
  _name->SetSilently(entry.Name);
  ShowGrades();
}

void QelBuyingItemSearchHud::ShowGrades() {
  if (!_org) return;
  const std::vector<int32_t> levels = _org->Levels();
  std::vector<std::string> numbers;
  for (const int32_t level : levels) numbers.push_back(std::to_string(level));
  OpenDrop(Listed::Levels, numbers, [this, levels](size_t row) { PickGrade(levels[row]); });
}

void QelBuyingItemSearchHud::PickGrade(int32_t level) {
  _upgrade = level;
  _itemId = 0;
  _level->SetSilently(std::to_string(level));
  HideDrop();
  PaintGrid();
}

void QelBuyingItemSearchHud::OpenDrop(Listed listed, const std::vector<std::string>& rows,
                                      const std::function<void(size_t)>& onPicked) {
  if (rows.empty()) return HideDrop();
  _listed = listed;
  const UiRect& field = *(listed == Listed::Names ? _name : _level)->node().rect;
  // At most eight rows count towards the height: 3 rows give 3 × 22 + 8 = 74, and 20 rows give 8 ×
  // 22 + 8 = 184.
  const float height = float(std::min(rows.size(), kDropVisible)) * kDropRow + 2 * kDropPadding;
  _drop->rect->SetPos(field.Pos() - Vec2(0, field.Size().y)).SetSize({field.Size().x, height});
  _dropRows.Fill(rows, "", [&](const Panel& list, const std::string& text, int row) {
    list.AddButton(fmt::format("row{}", row), Tall(kDropRow), text, look::Sized(look::kRow, 12),
                   [=] { onPicked(row); });
  });
  _dropRows.node().rect->SetPos({0, 0});
  _drop->SetActive(true);
}

void QelBuyingItemSearchHud::HideDrop() {
  _listed = Listed::Nothing;
  _drop->SetActive(false);
}

// ---- The item

void QelBuyingItemSearchHud::SetGrade() {
  // Name and level stay; only the item goes, because it belongs to the grade that was left.
  _itemId = 0;
  QelItemTooltipUi::HideAny();
  PaintGrid();
}

void QelBuyingItemSearchHud::PaintGrid() {
  _shown.clear();
  // Until both a name and a level are chosen the grid stays empty, and OnTap then finds no item
  // for any cell.
  if (_org && _upgrade)
    _shown = BuyingCatalog::Current().ItemsAt(*_org, *_upgrade, BuyingCatalog::Grade(_tabs.Chosen()));
  _chosenMark->SetActive(_itemId != 0);
  for (size_t i = 0; i < _cells.size(); ++i) {
    const uint32_t itemId = i < _shown.size() ? _shown[i] : 0;
    QelUiSlotIcon::Set(*_cells[i], itemId);
    // The mark is 8 larger than a cell, so it starts 4 further left and 4 higher to stand out
    // evenly on all sides; y grows upwards.
    if (itemId != 0 && itemId == _itemId) _chosenMark->rect->SetPos(_cells[i]->rect->Pos() + Vec2(-4, 4));
  }
}

void QelBuyingItemSearchHud::OnTap(SlotCell& cell, PointerEvent& event) {
  // Cells past the end of _shown are empty; a negative index turns into a huge size_t and is
  // refused too.
  if (size_t(cell.index) >= _shown.size()) return;
  _itemId = _shown[cell.index];
  PaintGrid();
  auto& tooltip = QelItemTooltipUi::Ensure(hudCanvas.get());
  if (!tooltip.IsPinned()) tooltip.Show({.itemId = _itemId}, event.pos);
}

// ---- The offer

void QelBuyingItemSearchHud::PaintWallet() {
  const QelPlayerState& player = QelPlayerState::Current();
  const uint8_t type = _currencies.Chosen();
  const uint32_t money = type == PriceType::Cash      ? player.TovrikCash
                         : type == PriceType::Balance ? player.TlBalance
                                                      : player.Gold;
  _weight->Set(OutOf(player.Weight, player.WeightMax));
  _money->Set(Grouped(money));
}

void QelBuyingItemSearchHud::OnRegister() {
  // Each refusal returns before Place, so the window stays open with the input as it was.
  if (_itemId == 0) return QelMsgBus::System("Select an item first.");
  const auto count = TryAmount(_count->Value(), kMostWanted);
  if (!count) return QelMsgBus::System("Enter a quantity from 1 to 9,999.");
  const auto price = TryAmount(_wish->Value(), kHighestPrice);
  if (!price) return QelMsgBus::System("Enter a unit price.");
  QelBuyingCreateHud::Ensure().Place(
      _target, {.ItemId = _itemId, .Count = int32_t(*count), .PriceType = _currencies.Chosen(), .Price = *price});
  Hide();
}
